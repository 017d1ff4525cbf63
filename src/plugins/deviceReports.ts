/*
 * Picks a device's default report from those that its plug-in declares, and tells by that report's
 * data source whether the device is a meter. The checks take a report from the caller or else find
 * the default one themselves.
 */
import { staticConfig } from '../config/staticConfig.ts';
import {
  filterCapabilityByDeviceUnderlyingIds,
  getDeviceCapabilityArray,
} from '../data/domain/capabilityHelpers.ts';
import { getPluginEntry } from '../data/domain/deviceHelpers.ts';
import type { Device } from '../records/records.ts';
import type { DeviceReports, ReportDefinition } from '../records/reportRecords.ts';

const { utilityDeviceType } = staticConfig.generalStatic;

export const getReportsForDevice = (device: Device | undefined): DeviceReports | undefined =>
  device && getPluginEntry(device).supportedDevice?.Reports;

/** As the plug-in holds it: without the texts for "Hi" and "Off". */
export function getDefaultReportForDevice(device: Device): ReportDefinition | undefined {
  const { data, DefaultPropertyType } = getReportsForDevice(device) ?? {};
  if (!data || !DefaultPropertyType) return undefined;
  const capabilities = getDeviceCapabilityArray(device.id);
  const types = filterCapabilityByDeviceUnderlyingIds(capabilities, device).map(({ type }) => type);
  // Without any capabilities all reports stay candidates. Otherwise, with reports for A and B, a
  // default of B and a capability for A alone, the result is the report for A.
  const candidates = capabilities.length
    ? data.filter(({ PropertyType }) => types.includes(PropertyType))
    : data;
  return candidates.find(({ PropertyType }) => PropertyType === DefaultPropertyType) ?? candidates[0];
}

/**
 * A default parameter also steps in for an explicit undefined, so the checks can pass on their
 * optional `report` as it is.
 */
const dataSourceOf = (device: Device, report = getDefaultReportForDevice(device)) => report?.DataSource;

export const isUtilityDevice = (device: Device, report?: ReportDefinition): boolean =>
  dataSourceOf(device, report) !== undefined;

/** A meter, but not of water. */
export const isEnergyDevice = (device: Device, report?: ReportDefinition): boolean =>
  isUtilityDevice(device, report) && dataSourceOf(device, report)?.Data !== utilityDeviceType.WATER;
