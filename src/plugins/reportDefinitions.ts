/*
 * Finds the report that a device's plug-in declares for a capability and answers questions about
 * it: title, kinds, periods and units. The lookups by capability end in the step that adds the
 * "Hi" and "Off" tags, so callers get a copy that they may change. The data of a chart or an
 * activity log goes through a separate conversion, which has to compute the same marker positions
 * as the tags, or the labels would no longer meet their points.
 */
import { cloneDeep } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { getCapability, getCapabilityForCapabilityId } from '../data/domain/capabilityHelpers.ts';
import { getLocalisationMetaData } from '../data/domain/deviceMetadataHelpers.ts';
import { log } from '../log/log.ts';
import type { CapabilityConfig, Device } from '../records/records.ts';
import type {
  ChartPoint,
  CustomUnit,
  DeviceActivity,
  DeviceReports,
  ReportDefinition,
  ReportKind,
  ReportKindSettings,
} from '../records/reportRecords.ts';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import { getDefaultReportForDevice, getReportsForDevice } from './deviceReports.ts';

const { vrccSliderOptions } = staticConfig.generalStatic;

// The reports of a device

/** A new copy at every call. */
export function getReportForSelected(
  device: Device,
  capability: Pick<CapabilityConfig, 'capabilityId' | 'type'> | undefined,
  stateName?: string,
): ReportDefinition | undefined {
  // The state name narrows the choice only when both sides have one; otherwise the type decides
  // and the first declared report wins. With reports for "mode" and "point", no state name gives
  // "mode", and "other" gives nothing.
  const report = getReportsForDevice(device)?.data?.find(
    ({ PropertyType, StateName }) =>
      PropertyType === capability?.type && (!stateName || !StateName || StateName === stateName),
  );
  return report && setHiOffDisplayValueTags(report, capability!.capabilityId);
}

/** A new copy at every call. */
export const getReportForSelectedCapability = (
  device: Device,
  capabilityId: string,
  stateName?: string,
): ReportDefinition | undefined =>
  getReportForSelected(device, getCapabilityForCapabilityId(device.id, capabilityId), stateName);

export const getReportTitle = (report: ReportDefinition | undefined, device: Device): string =>
  report?.Name ? metadataLocalise(getLocalisationMetaData(device), report.Name) : '';

// Kinds and periods

export const getAllReportTypes = (
  device: Device,
  capabilityId?: string,
  stateName?: string,
): ReportDefinition['Type'] =>
  (capabilityId
    ? getReportForSelectedCapability(device, capabilityId, stateName)
    : getDefaultReportForDevice(device)
  )?.Type;

/**
 * Without a declared default the first key of the first entry counts, so the order in the
 * declaration matters.
 */
export const findDefaultReportType = (report: ReportDefinition | undefined): string | undefined =>
  report && (report.DefaultType || Object.keys(report.Type?.[0] ?? {})[0]);

/** Which entries of a report's kinds answer to a kind that was asked for, the best first. */
const answering: Record<string, ReportKind[]> = {
  list: ['list'],
  area: ['area'],
  event: ['event'],
  // Events are drawn as columns.
  column: ['column', 'event'],
};

export function getReportDataWithType(
  report: ReportDefinition | undefined,
  kind: string,
): ReportKindSettings | undefined {
  // The check for an own key keeps a kind such as "toString" from finding an inherited function,
  // which could not be iterated.
  for (const name of Object.hasOwn(answering, kind) ? answering[kind]! : []) {
    // The outer loop runs over the names, so for "column" every entry is searched for real columns
    // before events are considered.
    const settings = report?.Type?.find((entry) => entry[name])?.[name];
    if (settings) return settings;
  }
  return undefined;
}

export const isReportTypeSupported = (report: ReportDefinition | undefined, kind: string): boolean =>
  getReportDataWithType(report, kind) !== undefined;

export const isSelectedPeriodSupported = (
  report: ReportDefinition | undefined,
  kind: string,
  period: string,
): boolean => getReportDataWithType(report, kind)?.Periods?.some((each) => each === period) ?? false;

/**
 * The declared default period holds only for the declared default kind, and the comparison is with
 * the kind asked for, not with the settings that answer to it. With default "event" and "week",
 * "column" still takes the first period of the event settings.
 */
export const getDefaultPeriod = (report: ReportDefinition | undefined, kind: string): string =>
  (kind === report?.DefaultType && report.DefaultPeriod) ||
  getReportDataWithType(report, kind)?.Periods?.[0] ||
  'None';

// Meters

export const getUnitFromLegendData = (report: ReportDefinition | undefined, propertyName: string): string =>
  report?.Legend?.find(({ PropertyName }) => PropertyName === propertyName)?.Unit ?? '';

export const getGroupedProperties = (device: Device): DeviceReports['GroupedProperties'] =>
  getReportsForDevice(device)?.GroupedProperties;

/** Whether the readings come per tariff. */
export const isSupportedGroupedProperties = (propertyType: string | undefined, device: Device): boolean =>
  getGroupedProperties(device)?.PropertyTypes?.includes(propertyType ?? '') ?? false;

/** The unit that the user has chosen for the device by its tags. */
export function getCustomUnitData(
  device: Device,
  report: ReportDefinition | undefined,
): CustomUnit | undefined {
  const units = report?.CustomUnits ?? [];
  // A lone unit without conditions needs no tags, so this has to come before the check for them.
  if (units.length === 1 && !units[0]!.ShowWhen) return units[0];
  const { usage, units: chosen } = device.tags ?? {};
  if (!usage || !chosen) return undefined;
  // The conditions must be exactly two, usage first and units second. A unit without conditions
  // among several others never matches.
  return units.find(({ ShowWhen = [] }) => {
    const [first, second, ...others] = ShowWhen;
    return (
      first?.ConfigName === 'usage' &&
      first.Value === usage &&
      second?.ConfigName === 'units' &&
      second.Value === chosen &&
      others.length === 0
    );
  });
}

// Room climate: a set point is "Hi" or "Off" by a marker beyond the range of temperatures

export function setHiOffDisplayValueTags(report: ReportDefinition, capabilityId: string): ReportDefinition {
  // The definition is shared with later lookups, so the tags go into a copy. A deep copy by
  // es-toolkit keeps functions such as DataFunction, on which structuredClone would throw.
  const copy = cloneDeep(report);
  const config = copy.TempCapabilityConfig ?? getCapability(capabilityId)?.config;
  const { HiDisplayValueTag, OffDisplayValueTag } = copy;
  const { step } = vrccSliderOptions;
  // The number becomes a text key: a highest temperature of 30 and a step of 0.5 give the key
  // "30.5". Display values that the report already has are kept.
  const add = (marker: number, tag: string) => {
    copy.DisplayValues = { ...copy.DisplayValues, [marker]: tag };
  };
  // The highest temperature may be text, and "30" + 0.5 would be "300.5". The subtraction for
  // "Off" below converts text by itself.
  if (config?.isHiSupported && HiDisplayValueTag)
    add(Number(config.maxTemperature) + step, HiDisplayValueTag);
  if (config?.isOffSupported && OffDisplayValueTag) add(config.minTemperature - step, OffDisplayValueTag);
  return copy;
}

/** Moves the markers beside the range, where a chart can draw them. */
export function convertVRCCTemperatureDataValues<T extends ChartPoint | DeviceActivity>(
  data: readonly T[],
  capabilityId: string,
  report?: ReportDefinition,
): T[] {
  // A configuration in the report goes before that of the capability, as it does for the tags.
  const config = report?.TempCapabilityConfig ?? getCapability(capabilityId)?.config;
  if (!config) log.warn(`No capability found for capabilityId: ${capabilityId}`);
  const { isHiSupported, isOffSupported, maxTemperature, minTemperature } = config ?? {};
  // With neither flag present there are no markers to move, and this is also the way out after the
  // warning above. One flag is enough to go on; the missing one then counts as not supported.
  if (isHiSupported === undefined && isOffSupported === undefined) return cloneDeep([...data]);
  // What somebody has typed into a device's settings may be stored as text.
  const lowest = Number(minTemperature);
  const highest = Number(maxTemperature);

  const { step, hiTemp, offTemp } = vrccSliderOptions;
  // Only the exact marker values are moved; other values pass through, even outside the range. For
  // a range of 6 to 30 and a step of 0.5, "Hi" becomes 30.5 if supported and 30 if not, "Off" 5.5
  // or 6.
  const drawable = (value: number) => {
    if (value === hiTemp) return isHiSupported ? highest + step : highest;
    if (value === offTemp) return isOffSupported ? lowest - step : lowest;
    return value;
  };
  const convert = (entry: ChartPoint | DeviceActivity): ChartPoint | DeviceActivity => {
    // A chart point is a pair of which only the second value is a temperature.
    if (Array.isArray(entry)) return [entry[0], drawable(entry[1])];
    const { dataValue } = entry;
    // The states of these capabilities are not all temperatures.
    const isNumber = dataValue?.trim() && !Number.isNaN(Number(dataValue));
    // Blank text is ruled out first because Number("") is 0. Text that is no number stays as it
    // is, while a number is written anew, so "21.50" becomes "21.5".
    return { ...entry, ...(isNumber && { dataValue: String(drawable(Number(dataValue))) }) };
  };
  return data.map((entry) => convert(entry) as T);
}
