import type { Device } from '../../records/records.ts';

/** The id under which the data server files a meter's readings. */
export const getUtilityId = (device: Device): string | undefined =>
  device.config?.meterId || device.serialNumber;
