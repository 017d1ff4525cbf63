import { isNil } from 'es-toolkit';
import type { CapabilityConfig } from '../../records/records.ts';
import { getDeviceCapabilityArray } from './capabilityHelpers.ts';

/** Also handed to plug-ins. */
export const getAllConfigs = getDeviceCapabilityArray;

export const hasSetting = ({ config }: Pick<CapabilityConfig, 'config'>, name: string): boolean =>
  !isNil(config?.[name]);

/** The device's first setting of that name that is true in a test. */
export function getConfigByName(
  deviceId: string,
  name: string,
): { config: Record<string, any>; capabilityId: string } | undefined {
  const found = getAllConfigs(deviceId).find(({ config }) => config?.[name]);
  return found && { config: { [name]: found.config[name] }, capabilityId: found.capabilityId };
}
