import { getDeviceUid } from '../data/domain/deviceHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { onDeInitialize } from '../data/stores/cleanUps.ts';
import { log } from '../log/log.ts';
import type { DevicePluginEntry } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';

const uidByDeviceId = new Map<string, string>();

/** They belong to the signed-in account. */
export const forgetDeviceUids = (): void => uidByDeviceId.clear();
onDeInitialize(forgetDeviceUids);

export function addItemInDeviceIDAndUID(device: Device): void {
  uidByDeviceId.set(device.id, getDeviceUid(device));
}

function entriesByUid(): Map<string, DevicePluginEntry> {
  const entryByUid = new Map<string, DevicePluginEntry>();
  for (const plugin of entityCache.plugins.all()) {
    for (const supportedDevice of plugin.SupportedDevices ?? []) {
      if (entryByUid.get(supportedDevice.DeviceUid)?.plugin !== plugin) {
        entryByUid.set(supportedDevice.DeviceUid, { plugin, supportedDevice });
      }
    }
  }
  return entryByUid;
}

/** A device whose version is beyond the plug-ins that are here keeps the controls that it had. */
function entryFor(id: string, uid: string, entryByUid = entriesByUid()): DevicePluginEntry | undefined {
  const { supportedDevice } = entityCache.devicePluginByDeviceId.get(id) ?? {};
  return entryByUid.get(uid) ?? (supportedDevice && entryByUid.get(supportedDevice.DeviceUid));
}

/** Finds the plug-in of every device; a device that none serves gets an empty entry. */
export function createDevicePluginDictionary(): void {
  entityCache.devices.getAll().forEach(addItemInDeviceIDAndUID);
  const entryByUid = entriesByUid();
  const dictionary: Record<string, DevicePluginEntry> = {};
  for (const [id, uid] of uidByDeviceId) {
    const entry = entryFor(id, uid, entryByUid);
    if (!entry) log.warn(`Plugin for ${id} not found in: `, uidByDeviceId);
    dictionary[id] = entry ?? {};
  }
  entityCache.devicePluginByDeviceId.set(dictionary);
  log.debug('Created Dict "devicePluginByDeviceId": ', dictionary);
}

/** For a device that is new, or has another version since its update. */
export function addDevicePluginInStorage(device: Device): void {
  const { devicePluginByDeviceId } = entityCache;
  const uid = getDeviceUid(device);
  if (devicePluginByDeviceId.get(device.id)?.supportedDevice?.DeviceUid === uid) return;
  devicePluginByDeviceId.define(device.id, entryFor(device.id, uid) ?? {});
}
