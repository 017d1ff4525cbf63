import type { Device } from '../../records/records.ts';
import { getAllVrccs, getThermostatDeviceTypeFilter, getUnderlyingDeviceIds } from './deviceHelpers.ts';

/** The room climate control that groups a climate device. */
export const getVRCCByUnderlyingDeviceID = (deviceId: string | undefined): Device | undefined =>
  deviceId
    ? getAllVrccs(getThermostatDeviceTypeFilter()).find((vrcc) =>
        getUnderlyingDeviceIds(vrcc).includes(deviceId),
      )
    : undefined;
