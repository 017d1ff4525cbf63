import { getCategoryById } from '../categories/categoryDeviceHelpers.ts';
import { refreshCategoryOptions, removeDeviceFromHomepage } from '../categories/categoryOptionDefaults.ts';
import { noCamera, setUserOptions } from '../categories/homepageUserOptions.ts';
import { removeRecord } from '../data/domain/assure.ts';
import { getDefaultVariableActuator } from '../data/domain/variableActuators.ts';
import { replaceLostEvent } from '../data/events/eventSequencer.ts';
import { waitForDeviceDeleted } from '../data/events/eventWaiters.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { deleteDevice, getDevice } from '../data/transport/homeOperations.ts';

/** Completes once the home doesn't have the device any more. The event that tells it takes the device out of the app. */
export async function removeDeviceFromHome(id: string): Promise<void> {
  const { capabilities = [] } = entityCache.devices.get(id) ?? {};
  let isTold = false;
  const told = waitForDeviceDeleted(id).then(() => (isTold = true));
  await removeRecord(
    () => deleteDevice(id),
    () => getDevice(id, true),
    told,
  );
  if (!isTold) replaceLostEvent({ deleted: [`/device/${id}`, ...capabilities] });
}

function isGone(cameraId: string, removedId: string): boolean {
  const { devices } = entityCache;
  // In caches that were just emptied no device is known, and none of them is gone for that.
  return cameraId === removedId || (devices.getAll().length > 0 && !devices.has(cameraId));
}

/** Drops a device from what the home page shows, features and reports. */
function forgetOnHomepage(deviceId: string): void {
  const options = entityCache.homepage.categoryOptions;
  removeDeviceFromHomepage(deviceId);

  const categories = Object.entries(options);
  const cameras = categories
    .filter(([, { DefaultCamera: camera }]) => camera && camera !== noCamera && isGone(camera, deviceId))
    .map(([categoryID]) => ({ categoryID, cameraDeviceID: noCamera }));
  const status = categories
    .filter(([, { Status }]) => Status?.DeviceId === deviceId)
    .map(([categoryID]) => ({
      categoryID,
      statusOption: {
        StatusOption: getCategoryById(categoryID)?.StatusOptions?.Default,
        DeviceId: categoryID === 'StatesId' ? getDefaultVariableActuator()?.id : undefined,
      },
    }));
  setUserOptions(undefined, cameras, status, options.EnergyId?.ReportDeviceId === deviceId ? '' : undefined);
}

export function removeDeviceFromCacheAndCategoryOptions(deviceIds: string[]): void {
  for (const deviceId of deviceIds) {
    systemActions.removeDevice(deviceId);
    forgetOnHomepage(deviceId);
  }
  // Or an option that is empty now would fall back to the device.
  if (entityCache.devices.getAll().length > 0) refreshCategoryOptions();
}
