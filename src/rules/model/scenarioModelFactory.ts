/*
 * Reduces plug-in capabilities and devices to the small records that an interaction keeps. A
 * capability gets its texts from its plug-in's wording at the moment of conversion; a device gets
 * its label and, in some cases, its location. Lists are mapped one to one, so order and length
 * stay the same.
 */
import { getCustomNameOf, getDeviceUid } from '../../data/domain/deviceHelpers.ts';
import { getLocationNameOf } from '../../data/domain/locationHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { getPlugInLocalisation } from '../../plugins/pluginLookup.ts';
import type { Device } from '../../records/records.ts';
import { localise } from '../../text/localisationHelpers.ts';
import type { CapabilityModel, ScenarioDeviceModel } from './scenarioModels.ts';

/** What a plug-in's capability says of itself: its class as `name`, its texts as tags. */
export interface CapabilityRecord extends Omit<CapabilityModel, 'nameId' | 'filterTypeCategory'> {
  name: string;
  plugInName: string;
}

/** What an interaction keeps of capabilities and devices. */
export const ScenarioModelFactory = {
  // `map` calls the bare function, so `fromCapability` must not rely on `this`.
  fromCapabilities: (capabilities: readonly CapabilityRecord[]): CapabilityModel[] =>
    capabilities.map(ScenarioModelFactory.fromCapability),

  fromCapability(capability: CapabilityRecord): CapabilityModel {
    const { plugInName, name, description, stateName, capabilityType, deviceUid } = capability;
    const { action, eventType, stateSuffix, vrccRequiredDevices } = capability;
    const wording = getPlugInLocalisation(plugInName);
    // Without wording the tag itself is the text. `name` may thus equal the class, while `nameId`
    // holds the class in either case, for comparisons.
    const textOf = (tag: string | undefined) => (tag && wording ? localise(wording, tag) : tag);
    return {
      name: textOf(name),
      nameId: name,
      description: textOf(description),
      stateName,
      capabilityType,
      deviceUid,
      action,
      eventType,
      stateSuffix,
      vrccRequiredDevices,
    };
  },

  fromDevices: (devices: readonly Device[]): ScenarioDeviceModel[] =>
    devices.map((device) => {
      const plugin = entityCache.devicePluginByDeviceId.get(device.id)?.plugin;
      // A device without a known plug-in is treated like one of a `service` plug-in: it gets no
      // `locationName` key at all.
      const isInRoom = plugin && plugin.type !== 'service';
      return {
        id: device.id,
        label: getCustomNameOf(device),
        deviceUid: getDeviceUid(device),
        ...(isInRoom && { locationName: getLocationNameOf(device) }),
      };
    }),
};
