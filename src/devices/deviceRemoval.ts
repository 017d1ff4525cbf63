import {
  dropChoices,
  refreshCategoryOptions,
  removeFromHomepage,
} from '../categories/categoryOptionDefaults.ts';
import { removeRecord } from '../data/domain/assure.ts';
import { waitForDeviceDeleted } from '../data/domain/eventWaiters.ts';
import { replaceLostEvent } from '../data/events/eventSequencer.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
// oxlint-disable-next-line no-restricted-imports -- sent by `removeRecord`
import { deleteDevice, fetchDevice } from '../data/transport/homeOperations.ts';

/** Completes once the home doesn't have the device any more. The event that tells it takes the device out of the app. */
export async function removeDeviceFromHome(id: string): Promise<void> {
  const { capabilities = [] } = entityCache.devices.get(id) ?? {};
  let isTold = false;
  const told = waitForDeviceDeleted(id).then(() => (isTold = true));
  await removeRecord(
    () => deleteDevice(id),
    () => fetchDevice(id, true),
    told,
  );
  if (!isTold) replaceLostEvent({ deleted: [`/device/${id}`, ...capabilities] });
}

export function removeDeviceFromCacheAndCategoryOptions(deviceIds: string[]): void {
  for (const deviceId of deviceIds) {
    systemActions.removeDevice(deviceId);
    removeFromHomepage(deviceId);
    dropChoices((id) => id === deviceId);
  }
  // Or an option that is empty now would fall back to the device.
  if (entityCache.devices.getAll().length > 0) refreshCategoryOptions();
}
