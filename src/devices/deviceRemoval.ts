import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';

/** Drops a device from what the home page shows, features and reports. */
function forgetOnHomepage(deviceId: string): void {
  const { homepage } = entityCache;
  const affected = <T>(
    map: Record<string, T>,
    names: (value: T) => boolean,
    change: (value: T) => NoInfer<T>,
  ) => {
    const entries = Object.entries(map).filter(([, value]) => names(value));
    return entries.length ? Object.fromEntries(entries.map(([id, value]) => [id, change(value)])) : undefined;
  };

  const devices = affected(
    homepage.deviceVisibility,
    ({ Show }) => Show?.includes(deviceId),
    ({ Show }) => ({ Show: Show.filter((id: string) => id !== deviceId) }),
  );
  if (devices) homepage.deviceVisibility = devices;

  const cameras = affected(
    homepage.defaultCamera,
    ({ Id }) => Id === deviceId,
    () => ({ Id: 'cameraId' }),
  );
  if (cameras) homepage.defaultCamera = cameras;

  const status = affected(
    homepage.categoryStatus,
    (value) => value?.DeviceId === deviceId,
    (value) => ({ ...value, DeviceId: undefined }),
  );
  if (status) homepage.categoryStatus = status;

  const reports = affected(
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
