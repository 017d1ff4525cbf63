import { staticConfig } from '../config/staticConfig.ts';
import { getUnderlyingDeviceIds, isVrcc } from '../data/domain/deviceHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { Device, StateMap } from '../records/records.ts';

const { DeviceReadyStates, PRODUCT_TYPE } = staticConfig.generalStatic;
const { InclusionState, ConfigurationState, Reachability } = DeviceReadyStates;

/** Without states, or before its inclusion is known, a device counts as ready. */
export function isDeviceReady(states: StateMap | undefined): boolean {
  if (!states?.[InclusionState.name]) return true;
  return [InclusionState, ConfigurationState, Reachability].every(
    ({ name, value }) => !states[name] || states[name].value === value,
  );
}

const isWorking = (states: StateMap | undefined): boolean =>
  Boolean(states?.[Reachability.name]?.value) && states?.[InclusionState.name]?.value !== 'FactoryReset';

/** A lock that nobody has paired yet opens no door. */
export const isMultlockNotPaired = ({ product, config }: Device): boolean =>
  product === PRODUCT_TYPE.SMART_MULTLOCK && Boolean(config) && !config.isDevicePaired;

/** The states that decide on the tile's error mark: the device's own, then those of the devices that it controls. */
export const getStatesBehind = (device: Device): (StateMap | undefined)[] => {
  const ids = isVrcc(device) ? [device.id, ...getUnderlyingDeviceIds(device)] : [device.id];
  return ids.map((id) => entityCache.deviceConfigs.get(id));
};

/** Whether the device cannot be used at the moment. */
export function hasDeviceError(device: Device, statesLoaded: boolean): boolean {
  const [own, ...controlled] = getStatesBehind(device);
  // Before the first states have come, no device is known to answer.
  const isKnown = statesLoaded || controlled.some(Boolean);
  const isIdleClimate = isVrcc(device) && isKnown && !controlled.some(isWorking);
  return isIdleClimate || !isDeviceReady(own) || isMultlockNotPaired(device);
}
