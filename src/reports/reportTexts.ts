import type { TextTag } from '../config/laterTexts.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { getLocalisationMetaData } from '../data/domain/deviceMetadataHelpers.ts';
import { callPlugin } from '../data/domain/pluginCalls.ts';
import { minute } from '../data/domain/time.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { getDefaultReportForDevice, isUtilityDevice } from '../plugins/deviceReports.ts';
import {
  getCustomUnitData,
  getReportForSelectedCapability,
  getUnitFromLegendData,
} from '../plugins/reportDefinitions.ts';
import type { CapabilityState, Device } from '../records/records.ts';
import type { DeviceActivity, ReportDefinition, ReportKind } from '../records/reportRecords.ts';
import type { Wording } from '../records/wording.ts';
import { getEntityIdFromDevice } from '../text/linkHelpers.ts';
import { localise } from '../text/localisationHelpers.ts';
import { readingText } from '../text/localizedNumbers.ts';

const { SystemReports, EVENT_TYPE_STATE_TYPE } = staticConfig.generalStatic;

const isNumeric = (value: string | number): boolean =>
  String(value).trim() !== '' && !Number.isNaN(Number(value));

// Values

/** The text that stands for a value. With `numericFlags`, 1 and 0 count as true and false. */
export function getDisplayText(
  displayValues: Record<string, string>,
  wording: Wording | undefined,
  value: string | number,
  numericFlags: boolean,
  valueOrder?: ReportDefinition['IndexOfValues'],
): string | undefined {
  const textOf = (key: string | undefined) =>
    key === undefined || displayValues[key] === undefined
      ? undefined
      : localise(wording, displayValues[key], true);
  if (valueOrder && typeof value === 'number') return textOf(valueOrder[value]?.toString());

  const searched = typeof value === 'string' ? value.toLowerCase() : value;
  const flag = numericFlags && { 1: 'true', 0: 'false' }[Number(searched)];
  const fits = (key: string) =>
    key === searched ||
    (flag && key === flag) ||
    (isNumeric(key) && isNumeric(searched) && Number(key) === Number(searched));
  return textOf(Object.keys(displayValues).find((key) => fits(key.toLowerCase())));
}

/** For the labels of an axis, or else for the rows of a list. */
export function getDeviceReportLocalizedText(
  device: Device,
  report: ReportDefinition | undefined,
  value: string | number,
  forAxis = false,
): string {
  const wording = getLocalisationMetaData(device);
  const definition = report ?? getDefaultReportForDevice(device);
  const { DisplayValues, IndexOfValues, Display } = definition ?? {};
  if (DisplayValues) {
    const text = getDisplayText(DisplayValues, wording, value, forAxis, IndexOfValues);
    if (text) return text;
    if (forAxis && isNumeric(value)) return '';
  }
  if (!forAxis && Display) return localise(wording, Display) ?? '';
  const shown = isNumeric(value) ? readingText(value) : String(value);
  // The legend is that of a meter's readings. A list shows the activity log.
  const unit = getUnit(device, definition && { ...definition, Legend: undefined }, wording);
  return unit ? `${shown} ${unit}` : shown;
}

export function getUnit(device: Device, report: ReportDefinition | undefined, wording?: Wording): string {
  const custom = report?.CustomUnits && device.tags ? getCustomUnitData(device, report)?.Unit : undefined;
  if (custom) return localise(wording, custom) ?? '';
  const ofMeter = isUtilityDevice(device, report) ? getUnitFromLegendData(report, 'vl') : '';
  return ofMeter || report?.Unit || '';
}

/** One report for each unit, in the order of the selections. */
export function getSelectedCapabilitiesHasDifferentUnit(
  deviceId: string,
  selections: readonly { capabilityId: string; stateName?: string }[],
): ReportDefinition[] {
  const device = entityCache.devices.get(deviceId);
  if (!device) return [];
  const wording = getLocalisationMetaData(device);
  const byUnit = new Map<string, ReportDefinition>();
  for (const { capabilityId, stateName } of selections) {
    const report = getReportForSelectedCapability(device, capabilityId, stateName);
    if (!report) continue;
    const unit = getUnit(device, report, wording);
    if (!byUnit.has(unit)) byUnit.set(unit, report);
  }
  return [...byUnit.values()];
}

// Kinds

const namedKinds = ['list', 'area', 'column', 'event'] as const;

/** The kind that an entry of a report's `Type` describes. */
export const getReportTypeName = (
  entry: Partial<Record<ReportKind, unknown>>,
): (typeof namedKinds)[number] | undefined => namedKinds.find((kind) => entry[kind]);

export const getReportsTypeIconName = (kind: string): string | undefined =>
  (SystemReports as Record<string, string>)[kind];

const altTexts: Record<string, TextTag> = {
  list: 'SvgAlt_ReportList',
  event: 'SvgAlt_ReportLine',
  area: 'SvgAlt_ReportLine',
  column: 'SvgAlt_ReportBar',
};
export const getAltTextForTypeIcon = (kind: string): string => altTexts[kind] ?? '';

// Activities

/** What a capability is worth now, in the form of its activity log. Nothing for an empty value. */
export function convertLastActivityToReportData(
  { stateEntity }: Pick<CapabilityState, 'stateEntity'>,
  report: ReportDefinition,
  device: Device,
): DeviceActivity[] | undefined {
  const dataName = report.StateName ?? Object.keys(stateEntity)[0];
  const { value, lastChanged } = (dataName && stateEntity[dataName]) || {};
  const dataValue = String(value ?? '');
  if (!dataValue) return undefined;
  if (dataValue === 'false' && report.Display) return [];
  return [
    {
      eventTime: lastChanged ?? '',
      dataValue,
      eventType: EVENT_TYPE_STATE_TYPE,
      entityId: getEntityIdFromDevice(device),
      dataName,
    },
  ];
}

/** Leaves out the ends of events, and lets the plug-in have its say: it may leave holes in the list. */
export function changeDataWithJsFunction(
  report: ReportDefinition | undefined,
  activities: DeviceActivity[],
): DeviceActivity[] {
  const shown = report?.Display ? activities.filter(({ dataValue }) => dataValue !== 'false') : activities;
  return callPlugin(() => report?.DataFunction?.(shown)?.filter(Boolean)) ?? shown;
}

// Waiting

/** Replaces the timer before. */
export function setTimeoutForActivities(
  callback: () => void,
  previous?: ReturnType<typeof setTimeout>,
): ReturnType<typeof setTimeout> {
  cancelTimeout(previous);
  return setTimeout(callback, staticConfig.generalStatic.MEDIUM_TIMEOUT);
}

/** Any chart grows with the day, also on a screen that stays on; a live one grows while somebody looks. */
export function setTimeoutForRefresh(
  refresh: () => void,
  isLive: boolean,
  previous?: ReturnType<typeof setTimeout>,
): ReturnType<typeof setTimeout> {
  cancelTimeout(previous);
  return setTimeout(refresh, isLive ? staticConfig.generalStatic.MEDIUM_TIMEOUT : 15 * minute);
}

export const cancelTimeout = (timer?: ReturnType<typeof setTimeout>): void => clearTimeout(timer);
