import { log } from '../../log/log.ts';
import type { Device } from '../../records/records.ts';

/** Changes the given record; one without tags stays as it is. @public */
export function updateDeviceTag(device: Device, tag: string, value: unknown): Device {
  if (device.tags) device.tags[tag] = value;
  else log.warn('an error occured when updating a tag for a device in memorycache');
  return device;
}

export const hasTag = (device: Device, tag: string, value: unknown): boolean =>
  device.tags !== undefined && device.tags[tag] === value;
