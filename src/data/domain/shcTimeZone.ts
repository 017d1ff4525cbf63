/*
 * Sends the action that sets the unit's time zone and leaves it to `assure` to find out whether
 * the unit has taken it over. A device that comes back goes into the store.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { systemActions } from '../stores/actionSets.ts';
import { fetchDevice, postWriteAction } from '../transport/homeOperations.ts';
import { cachedShc, createShcAction } from './actionRecords.ts';
import { assure } from './assure.ts';
import { waitForShcConfigChange } from './eventWaiters.ts';

/** Completes once the central unit goes by the zone. */
export async function setTimeZone(zoneId: string): Promise<void> {
  const { id } = cachedShc();
  const action = JSON.stringify(createShcAction('SetTimeZone', { timeZone: zoneId }));
  const stored = await assure({
    send: () => postWriteAction(action, staticConfig.generalStatic.MEDIUM_TIMEOUT),
    told: waitForShcConfigChange(),
    read: () => fetchDevice(id, true),
    isIn: (shc) => shc?.config.timeZone === zoneId,
  });
  if (stored) systemActions.addOrUpdateDevice(stored);
}
