/*
 * Turns a found device into the texts of its row, mixing the device's own data with what the
 * plug-in cached for its UID offers.
 */
import { getDeviceUid } from '../data/domain/deviceHelpers.ts';
import { callPlugin } from '../data/domain/pluginCalls.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { getPluginManufacturer } from '../plugins/deviceCatalogue.ts';
import type { DevicePluginEntry } from '../records/pluginRecord.ts';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import type { DetectedDevice } from './deviceDetectionStore.ts';

/**
 * An unknown UID gives an empty entry, so the callers fall through to the device's own values.
 */
const entryOf = ({ data }: DetectedDevice): DevicePluginEntry =>
  entityCache.devicePluginByUid.get(getDeviceUid(data)) ?? {};

/** "" when there is nothing to call it by. */
export function getDetectedDeviceName(found: DetectedDevice): string {
  const { config } = found.data;
  const { plugin, supportedDevice } = entryOf(found);
  // Used only where the plug-in has localization; otherwise config.name follows, not the bare tag.
  const tag = supportedDevice?.Description;
  return (
    config?.friendlyName ||
    (tag && plugin?.localization && metadataLocalise(plugin.localization, tag)) ||
    config?.name ||
    ''
  );
}

export const getDeviceManufacturer = (found: DetectedDevice): string =>
  found.data.config?.companyName || getPluginManufacturer(entryOf(found).plugin);

/** What tells it from others of its kind. */
export function getPropertyOfDeviceToDisplay(found: DetectedDevice): string | undefined {
  const { plugin, supportedDevice } = entryOf(found);
  // The product's own info goes before the plug-in's; an empty result leads to the serial number.
  const info = [supportedDevice?.PluginInfo, plugin?.Info].find((each) => each?.GetFriendlyName);
  return callPlugin(() => info?.GetFriendlyName?.(found.data.config)) || found.data.serialNumber;
}
