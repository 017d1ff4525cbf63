import { staticConfig } from '../config/staticConfig.ts';
import { day, dayjs, minute } from '../data/domain/time.ts';
import { getReportDataWithType, getUnitFromLegendData } from '../plugins/reportDefinitions.ts';
import type {
  ChartPoint,
  DeviceActivity,
  ReportDefinition,
  UtilityReading,
} from '../records/reportRecords.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { getPointRange } from './reportPeriods.ts';

/** One line or row of columns, as the chart takes it. */
export interface ChartSeries {
  name: string;
  /** "area", "column" or another kind. */
  type: string;
  data: ChartPoint[];
  step: boolean;
  /** Milliseconds that one point covers. */
  pointRange: number;
  xAxis: number;
  yAxis?: number;
  stacking?: 'normal';
  tooltip: { valueSuffix: string };
}

/** The second values of one series, oldest first. */
export type ExtraData = { ti: number; cv?: number }[];

/** What was loaded for one selected capability. */
export interface ReportDataItem {
  capabilityId: string;
  stateName?: string;
  data: ChartPoint[];
  allData: (DeviceActivity | UtilityReading)[];
  groupedProperties?: boolean;
  seriesName: string;
  report: ReportDefinition;
}

const tariffs = [0, 1, 2];
const quarterHour = 15 * minute;
const timeOf = (text: string): number => dayjs.utc(text).valueOf();
const tariffName = (tariff: number): string =>
  `(${coreLocalise(staticConfig.generalStatic.tariffTypeTitle[tariff])})`;
const isStacked = (grouped: boolean | undefined, kind: string | undefined): boolean =>
  grouped === true && kind === 'column';

// Points

/** NaN where nothing can be drawn. */
export function getValueFromData(text: string | undefined, report?: ReportDefinition): number {
  const flag = text?.toLowerCase();
  if (flag === 'true') return 1;
  if (flag === 'false') return 0;
  if (report?.DisplayValues && report.IndexOfValues) {
    const position = report.IndexOfValues.indexOf(text ?? '');
    return position < 0 ? NaN : position;
  }
  return text?.trim() ? Number(text) : NaN;
}

/** Adds up the tariffs of one time. The readings themselves stay: they are summed again at every redraw. */
export function getSumActivityList(readings: readonly UtilityReading[]): UtilityReading[] {
  const sums: UtilityReading[] = [];
  for (let index = 0; index < readings.length; index++) {
    const sum = { ...readings[index]! };
    for (let merged = 1; merged < tariffs.length && readings[index + 1]?.ti === sum.ti; merged++) {
      const { vl, cv } = readings[++index]!;
      sum.vl += vl;
      sum.cv = (sum.cv ?? 0) + (cv ?? 0);
    }
    sums.push(sum);
  }
  return sums;
}

/** Oldest first. Grouped columns are drawn from the readings themselves, so these come back as they are. */
export function getActivityDataFormatted<T extends DeviceActivity | UtilityReading>(
  list: T[],
  useUtility: boolean,
  grouped?: boolean,
  kind?: string,
  report?: ReportDefinition,
): ChartPoint[] | T[];
export function getActivityDataFormatted<T extends DeviceActivity | UtilityReading>(
  list: T[] | undefined,
  useUtility: boolean,
  grouped?: boolean,
  kind?: string,
  report?: ReportDefinition,
): ChartPoint[] | T[] | undefined {
  if (!list || isStacked(grouped, kind)) return list;
  if (!useUtility) {
    const activities = list as DeviceActivity[];
    return activities
      .map(({ eventTime, dataValue }): ChartPoint => [timeOf(eventTime), getValueFromData(dataValue, report)])
      .toReversed();
  }
  const readings = list as UtilityReading[];
  return (grouped ? getSumActivityList(readings) : readings)
    .map(({ ti, vl }): ChartPoint => [timeOf(ti), Number(vl)])
    .toReversed();
}

/** Something that is set holds until it is set again. Columns tell of the changes alone. */
export const isHeld = (report: ReportDefinition | undefined, kind: string): boolean =>
  kind === 'area' && getReportDataWithType(report, kind)?.ApplySteps === 'True';

/** Without any news for longer than this, a sensor may have been silent. */
export const longestTrust = day;

/**
 * A curve begins with its window, where the value before it may still hold, and goes on to its end or the present: no news
 * means no change, unless the device has fallen silent.
 */
export function holdValues(
  points: ChartPoint[],
  report: ReportDefinition,
  kind: string,
  { min, max }: { min: number; max: number },
  isSilent: boolean,
): ChartPoint[] {
  const isSet = isHeld(report, kind);
  const [first, next] = points;
  if (!first || !(isSet || (kind === 'area' && !report.DataSource))) return points;
  const goesOn = isSet || !isSilent;
  // Midnight is the next day.
  const end = Math.min(max - 1, Date.now());
  const news = next?.[0] ?? (goesOn ? end : Infinity);
  const isOutdated = !isSet && first[0] < min && news - first[0] > longestTrust;
  const held = points
    .slice(isOutdated ? 1 : 0)
    .map(([time, value]): ChartPoint => [Math.max(time, min), value]);
  const last = held.at(-1);
  return goesOn && last && end > last[0] ? [...held, [end, last[1]]] : held;
}

// Series

const { ENERGY, WATER } = staticConfig.generalStatic.utilityDeviceType;

/** What a meter counts is summed; anything else it measures in a moment. The columns of these still need some width. */
export function pointRangeOf({ DataSource }: ReportDefinition, kind: string, period: string): number {
  if (!DataSource) return 1;
  if ([ENERGY, WATER].includes(DataSource.Data)) return getPointRange(period);
  return kind === 'column' ? quarterHour : 1;
}

const readingsOfTariff = (readings: readonly UtilityReading[], tariff: number): UtilityReading[] =>
  readings.filter(({ tt }) => tt === tariff).toReversed();

export const getSeries = (
  name: string,
  kind: string,
  applySteps: string | undefined,
  data: ChartPoint[],
  pointRange: number,
  unit: string | undefined,
  xAxis: number,
): ChartSeries => ({
  name,
  type: kind === 'event' ? 'column' : kind,
  data,
  step: applySteps === 'True',
  pointRange,
  xAxis,
  tooltip: { valueSuffix: unit ?? '' },
});

export const getSeriesForStackingColumn = (
  name: string,
  kind: string,
  applySteps: string | undefined,
  readings: UtilityReading[],
  pointRange: number,
  unit: string | undefined,
): ChartSeries[] =>
  tariffs.map((tariff) => {
    const points = readingsOfTariff(readings, tariff).map(({ ti, vl }): ChartPoint => [timeOf(ti), vl]);
    const series = getSeries(name + tariffName(tariff), kind, applySteps, points, pointRange, unit, 0);
    return { ...series, stacking: 'normal' };
  });

export const getSeriesNamesList = (items: readonly ReportDataItem[], kind: string | undefined): string[] =>
  items.flatMap(({ seriesName, groupedProperties }) =>
    isStacked(groupedProperties, kind)
      ? tariffs.map((tariff) => seriesName + tariffName(tariff))
      : [seriesName],
  );

/** Percentages begin at 0; all other values get some room below them. */
export function getMinValue(series: readonly ChartSeries[], axisIndex: number): number {
  const onAxis = series.filter(({ yAxis = 0 }) => yAxis === axisIndex);
  if (onAxis.some(({ tooltip }) => tooltip.valueSuffix === '%')) return 0;
  let lowest = Infinity;
  let highest = -Infinity;
  for (const { data } of onAxis) {
    for (const point of data) {
      const value = point[1];
      // Comparisons leave out points without a value.
      if (value < lowest) lowest = value;
      if (value > highest) highest = value;
    }
  }
  return lowest <= highest ? lowest - 0.2 * (highest - lowest) : 0;
}

// Second values

/** Nothing for a meter without second values; where some readings cost nothing, the others still do. */
export function getExtraData(
  readings: readonly (DeviceActivity | UtilityReading)[],
  useUtility: boolean,
): ExtraData | undefined {
  const list = readings as readonly UtilityReading[];
  if (!useUtility || !list.some(({ cv }) => cv)) return undefined;
  return list.map(({ ti, cv }) => ({ ti: timeOf(ti), cv })).toReversed();
}

/** A place for each series. */
export function getExtraDataForMultipleCapability(
  items: readonly ReportDataItem[],
  useUtility: boolean,
  kind?: string,
): (ExtraData | undefined)[] {
  return items.flatMap(({ allData, groupedProperties }) => {
    const readings = allData as UtilityReading[];
    const ofEach = isStacked(groupedProperties, kind)
      ? tariffs.map((tariff) => readings.filter(({ tt }) => tt === tariff))
      : [groupedProperties ? getSumActivityList(readings) : readings];
    return ofEach.map((each) => getExtraData(each, useUtility));
  });
}

/** Without a kind a grouped item has three places. */
export const getExtraDataUnit = (items: readonly ReportDataItem[], kind = 'column'): string[] =>
  items.flatMap(({ groupedProperties, report }) => {
    const unit = getUnitFromLegendData(report, 'cv');
    return isStacked(groupedProperties, kind) ? tariffs.map(() => unit) : [unit];
  });
