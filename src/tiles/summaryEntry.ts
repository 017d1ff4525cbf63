import { getDeviceSummaryInfo } from '../data/domain/deviceCategoryHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { SummaryEntry } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';
import { isServedBy } from '../rules/offer/scenarioCapability.ts';
import { ScenarioCapabilityList } from '../rules/offer/scenarioCapabilityList.ts';

/** What the device can really show. An entry for a capability counts only if rules may ask about that capability. */
export function getAvailableDeviceSummaryInfo(device: Device): SummaryEntry[] {
  // The device itself may have been updated beyond its plug-in.
  const { supportedDevice } = entityCache.devicePluginByDeviceId.get(device.id) ?? {};
  const plugin = ScenarioCapabilityList.plugins.find(
    ({ deviceUid }) => deviceUid === supportedDevice?.DeviceUid,
  );
  if (!plugin) return [];
  const entries = getDeviceSummaryInfo(device.id) ?? [];
  const types = new Set(
    plugin.conditionCapabilities
      .filter((capability) => isServedBy(capability, device))
      .map(({ capabilityType }) => capabilityType),
  );
  return entries.filter(({ CapabilityType }) => !CapabilityType || types.has(CapabilityType));
}

export const isShownIn = (
  { ExtendedView, ShowWhen }: SummaryEntry,
  device: Device,
  extendedViewTag: string | undefined,
): boolean =>
  (!ExtendedView || ExtendedView === extendedViewTag) &&
  (!ShowWhen || ShowWhen.every(({ ConfigName, Value }) => device.tags && device.tags[ConfigName] === Value));
