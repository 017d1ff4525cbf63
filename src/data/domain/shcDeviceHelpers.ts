import { staticConfig } from '../../config/staticConfig.ts';
import type { Device } from '../../records/records.ts';
import { entityCache } from '../storage/entityCache.ts';
import { indexBy } from './cacheIndex.ts';

const { SHC_CLASSIC, SHC_QUOREL, SHC_VIRTUAL } = staticConfig.generalStatic;
const shcDeviceTypes = new Set<string>([SHC_CLASSIC, SHC_QUOREL, SHC_VIRTUAL]);

export const isShc = (device: Device): boolean => shcDeviceTypes.has(device.type);

const centralUnits = indexBy(entityCache.devices, (device) => (isShc(device) ? 'shc' : undefined));

/** Nothing while the central unit isn't cached. */
export const getShc = (): Device | undefined => centralUnits('shc')[0];

/** The target of central unit actions. Only to be used while the unit is cached. @public */
export const getShcDeviceTarget = (): string => `/device/${getShc()!.id}`;

export const getShcConfig = (): Device['config'] | undefined => getShc()?.config;

export const getShcUtcOffsetAsMinutes = (): number => entityCache.utcOffset.get() ?? 0;
