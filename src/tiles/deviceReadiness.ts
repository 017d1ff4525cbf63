import { staticConfig } from '../config/staticConfig.ts';
import { getStatesBehind, isWithoutSource } from '../data/domain/silentDevices.ts';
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

/** A lock that nobody has paired yet opens no door. */
export const isMultlockNotPaired = ({ product, config }: Device): boolean =>
  product === PRODUCT_TYPE.SMART_MULTLOCK && Boolean(config) && !config.isDevicePaired;

/** Whether the device cannot be used at the moment. */
export function hasDeviceError(device: Device, statesLoaded: boolean): boolean {
  // Before the first states have come, no device is known to answer.
  const isKnown = statesLoaded || getStatesBehind(device).some(Boolean);
  const own = entityCache.deviceConfigs.get(device.id);
  return (isKnown && isWithoutSource(device)) || !isDeviceReady(own) || isMultlockNotPaired(device);
}
