import { staticConfig } from '../../config/staticConfig.ts';
import { waitForShcConfigChange } from '../events/eventWaiters.ts';
import { systemActions } from '../stores/actionSets.ts';
import { cachedShc, createShcAction } from '../transport/actionRecords.ts';
import { askBriefly } from '../transport/askBriefly.ts';
import { Credentials } from '../transport/credentials.ts';
import { getDevice, postWriteAction } from '../transport/homeOperations.ts';

/** Completes when the central unit reports its changed configuration. If that event gets lost, its record tells. */
export async function setTimeZone(zoneId: string): Promise<void> {
  const { session } = Credentials;
  const { id } = cachedShc();
  const action = JSON.stringify(createShcAction('SetTimeZone', { timeZone: zoneId }));
  // The event may come before the answer.
  const changed = waitForShcConfigChange();
  await postWriteAction(action, staticConfig.generalStatic.MEDIUM_TIMEOUT);
  try {
    await changed;
  } catch (error) {
    const stored = await askBriefly(getDevice(id));
    if (stored?.config?.timeZone !== zoneId || session !== Credentials.session) throw error;
    systemActions.addOrUpdateDevice(stored);
  }
}
