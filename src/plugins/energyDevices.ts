import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';

/** A meter: its first report reads utility data, and not water. */
export function isEnergyDevice(deviceId: string): boolean {
  const reports = entityCache.devicePluginByDeviceId.get(deviceId)?.supportedDevice?.Reports;
  const source = reports?.data?.[0]?.DataSource?.Data;
  return Boolean(source) && source !== staticConfig.generalStatic.utilityDeviceType.WATER;
}
