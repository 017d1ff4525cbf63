/*
 * Finds the devices that can serve as fan, sensor, state or sender of the notification. The search
 * starts from the capabilities that rules offer, gathers them by device in `devicesWith`, and then
 * narrows the result by category, use or id. Nothing is cached here: a call reads the current
 * devices again, so the results are new objects that should be compared by id.
 */
import { getCapabilityByDeviceIdAndCapabilityType } from '../../data/domain/capabilityHelpers.ts';
import { getDevicesForCategory } from '../../data/domain/deviceCategoryHelpers.ts';
import { getSupportedDeviceTypeCategory } from '../../data/domain/deviceMetadataHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { Device } from '../../records/records.ts';
import type { CapabilityModel, ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import {
  getDevices,
  getThenCapabilities,
  getWhenCapabilities,
} from '../../rules/offer/scenarioCapabilityQueries.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { byName } from '../../text/nameOrder.ts';

/** What rules can ask of a device or do with it, with the device's own capability behind it. */
export interface DeviceCapabilityModel extends CapabilityModel {
  /**
   * The id that triggers and actions in rules refer to, as opposed to the class of the capability.
   */
  deviceCapabilityId: string;
}

export interface MouldProtectionDevice extends ScenarioDeviceModel {
  capabilities: DeviceCapabilityModel[];
  /** A link. Only fans have it. */
  location?: string;
}

export interface MouldProtectionNotification {
  id: string;
  label: string;
}

/** Classes of capabilities in rules, with the types that devices have for them. */
type CapabilityTypes = Record<string, string>;
/**
 * The keys are what the rule queries are asked for, the values are what is then looked up on the
 * device itself. Both have to fit together.
 */
const fanTypes: CapabilityTypes = { OnOffSwitch: 'SwitchActuator' };
const insideTypes: CapabilityTypes = {
  Humidity: 'RoomHumidity',
  TargetTemperature: 'RoomSetpoint',
  ActualTemperature: 'RoomTemperature',
};
const outsideTypes: CapabilityTypes = {
  Humidity: 'HumiditySensor',
  ActualTemperatureOutside: 'TemperatureSensor',
};
const stateTypes: CapabilityTypes = { BooleanState: 'BooleanStateActuator' };

/** The devices that have at least one of the types. */
function devicesWith(
  types: CapabilityTypes,
  getCapabilities: (classes: readonly string[]) => CapabilityModel[],
): MouldProtectionDevice[] {
  // Keyed by device id, so that a device found through several capabilities is listed once. A
  // sensor with humidity and temperature gives one entry with two capabilities.
  const found = new Map<string, MouldProtectionDevice>();
  for (const capability of getCapabilities(Object.keys(types))) {
    for (const model of getDevices(capability)) {
      const own = getCapabilityByDeviceIdAndCapabilityType(model.id, types[capability.nameId]!);
      // The offer of the rules alone is not enough: without a capability of its own the device
      // would give a rule no id to refer to.
      if (!own) continue;
      const device = found.get(model.id) ?? { ...model, capabilities: [] };
      device.capabilities.push({ ...capability, deviceCapabilityId: own.capabilityId });
      found.set(model.id, device);
    }
  }
  // The order matters beyond the display, for the sensor pages preselect the first entry.
  return [...found.values()].toSorted(byName(({ label }) => label));
}

const devicesOfCategory = (categoryId: string, includeDisabledTypes = false): Map<string, Device> =>
  new Map(
    getDevicesForCategory(entityCache.devices.getAll(), categoryId, includeDisabledTypes).map((device) => [
      device.id,
      device,
    ]),
  );

/**
 * An id that is not found gives an empty list, not all devices.
 */
const withId = <D extends { id: string }>(devices: D[], deviceId: string | undefined): D[] =>
  deviceId ? devices.filter(({ id }) => id === deviceId) : devices;

/**
 * A device without a category or without use cases is no fan, as the comparison with `true` turns
 * the missing value into `false`.
 */
const isUsedAsFan = (device: Device | undefined): device is Device =>
  device !== undefined && getSupportedDeviceTypeCategory(device)?.UseCaseType?.includes('fan') === true;

/** Whatever may send the notification. */
export const getSenders = (): ScenarioDeviceModel[] =>
  getDevices(getThenCapabilities(['NotificationMessage'])[0]);

/** The devices that can take a part in the protection from mould. Without an id: all of them. */
export const mouldProtectionHelpers = {
  getFans(deviceId?: string): MouldProtectionDevice[] {
    // Disabled types are asked for as well here, unlike for the sensors.
    const climate = devicesOfCategory('ClimateId', true);
    // Filters and adds the location in one pass, since the location comes from the device record
    // and not from the model.
    const fans = devicesWith(fanTypes, getThenCapabilities).flatMap((fan) => {
      const device = climate.get(fan.id);
      return isUsedAsFan(device) ? [{ ...fan, location: device.location }] : [];
    });
    return withId(fans, deviceId);
  },

  getNotification(): MouldProtectionNotification | undefined {
    // With no sender the result is undefined, which callers take as a sign that the way without a
    // fan is not available.
    const [sender] = getSenders();
    return sender && { id: sender.id, label: coreLocalise('MouldReductionSetUpNotificationMessageBoxTag') };
  },

  /** With a location, devices without any room are left out. Those of other rooms stay on offer. */
  getInsideDevices(location?: string, deviceId?: string): MouldProtectionDevice[] {
    const climate = devicesOfCategory('ClimateId');
    const devices = devicesWith(insideTypes, getWhenCapabilities).filter(({ id }) => {
      const device = climate.get(id);
      return device && (!location || device.location);
    });
    return withId(devices, deviceId);
  },

  getOutsideDevices(deviceId?: string): MouldProtectionDevice[] {
    const outside = devicesOfCategory('OutsideId');
    return withId(
      devicesWith(outsideTypes, getWhenCapabilities).filter(({ id }) => outside.has(id)),
      deviceId,
    );
  },

  // Differs from the others: without an id it finds nothing, since no device has an undefined id.
  getVariableActuators: (deviceId: string | undefined): MouldProtectionDevice[] =>
    devicesWith(stateTypes, getWhenCapabilities).filter(({ id }) => id === deviceId),
};
