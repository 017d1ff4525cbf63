import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';

/** Drops a device from what the home page shows, features and reports. */
function forgetOnHomepage(deviceId: string): void {
  const { homepage } = entityCache;
  const without = <T>(
    map: Record<string, T>,
    names: (value: T) => boolean,
    change: (value: T) => NoInfer<T>,
  ) => {
    const affected = Object.entries(map).filter(([, value]) => names(value));
    if (!affected.length) return undefined;
    return { ...map, ...Object.fromEntries(affected.map(([id, value]) => [id, change(value)])) };
  };

  const devices = without(
    homepage.deviceVisibility,
    ({ Show }) => Show?.includes(deviceId),
    ({ Show }) => ({ Show: Show.filter((id: string) => id !== deviceId) }),
  );
  if (devices) homepage.deviceVisibility = devices;

  const cameras = without(
    homepage.defaultCamera,
    ({ Id }) => Id === deviceId,
    () => ({ Id: 'cameraId' }),
  );
  if (cameras) homepage.defaultCamera = cameras;

  const status = without(
    homepage.categoryStatus,
    (value) => value?.DeviceId === deviceId,
    (value) => ({ ...value, DeviceId: undefined }),
  );
  if (status) homepage.categoryStatus = status;

  const reports = without(
    homepage.categoryReport,
    ({ DeviceId }) => DeviceId === deviceId,
    () => ({ DeviceId: '' }),
  );
  if (reports) homepage.categoryReport = reports;
}

export function removeDeviceFromCacheAndCategoryOptions(deviceIds: string[]): void {
  for (const deviceId of deviceIds) {
    systemActions.removeDevice(deviceId);
    forgetOnHomepage(deviceId);
  }
}
