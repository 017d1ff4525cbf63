import { staticConfig } from '../../config/staticConfig.ts';
import { waitForShcConfigChange } from '../events/eventWaiters.ts';
import { createShcAction } from '../transport/actionRecords.ts';
import { postWriteAction } from '../transport/homeOperations.ts';

/** Completes when the central unit reports its changed configuration. */
export async function setTimeZone(zoneId: string): Promise<unknown> {
  const action = JSON.stringify(createShcAction('SetTimeZone', { timeZone: zoneId }));
  // The event may come before the answer.
  const changed = waitForShcConfigChange();
  await postWriteAction(action, staticConfig.generalStatic.MEDIUM_TIMEOUT);
  return changed;
}
