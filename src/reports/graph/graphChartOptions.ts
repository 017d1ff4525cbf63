/*
 * Turns the records of one or more reports into the options of a single chart. toDataItem prepares
 * an item per report, with finished points for a plain series or only the raw readings for stacked
 * columns. getGraphChartOptions then joins the items, and getValueAxis and getValueTexts supply
 * its axes and wording. Both steps judge stacking by the same rule, grouped properties together
 * with the kind 'column', so a change to one has to reach the other. The first item sets the base
 * unit, which decides the axis of each series.
 */
import { getLocalisationMetaData } from '../../data/domain/deviceMetadataHelpers.ts';
import { isSilent } from '../../data/domain/silentDevices.ts';
import {
  convertVRCCTemperatureDataValues,
  getCustomUnitData,
  getReportDataWithType,
  isSupportedGroupedProperties,
} from '../../plugins/reportDefinitions.ts';
import type { Device } from '../../records/records.ts';
import type {
  ChartPoint,
  DeviceActivity,
  ReportDefinition,
  UtilityReading,
} from '../../records/reportRecords.ts';
import type { ReportChartOptions, YAxisOptions } from '../chart/chartOptions.ts';
import {
  type ChartSeries,
  getActivityDataFormatted,
  getExtraDataForMultipleCapability,
  getExtraDataUnit,
  getSeries,
  getSeriesForStackingColumn,
  getSeriesNamesList,
  holdValues,
  pointRangeOf,
  type ReportDataItem,
} from '../reportSeries.ts';
import {
  changeDataWithJsFunction,
  getDeviceReportLocalizedText,
  getSelectedCapabilitiesHasDifferentUnit,
  getUnit,
} from '../reportTexts.ts';
import { getTimeAxis } from '../timeAxis.ts';
import type { Selection } from './reportOverlays.ts';

/** The plug-in's function gets the records: in chart points it would find no "false". */
export function toDataItem(
  device: Device,
  { capabilityId, stateName }: Selection,
  report: ReportDefinition,
  allData: (DeviceActivity | UtilityReading)[],
  seriesName: string,
  kind?: string,
): ReportDataItem {
  // Whoever has one tariff has the first, which is no night.
  const hasTariffs = (allData as UtilityReading[]).some(({ tt }) => tt);
  // Readings whose tt is 0 or absent throughout stay ungrouped: tariffs [0] give false here, while
  // [2, 1, 0] leave the answer to the report definitions.
  const groupedProperties = hasTariffs && isSupportedGroupedProperties(report.PropertyType, device);
  const records = changeDataWithJsFunction(report, allData as DeviceActivity[]);
  const isMeter = report.DataSource !== undefined;
  const points = getActivityDataFormatted(records, isMeter, groupedProperties, kind, report);
  const isStacked = groupedProperties && kind === 'column';
  return {
    capabilityId,
    stateName,
    allData,
    data: isStacked ? [] : convertVRCCTemperatureDataValues(points as ChartPoint[], capabilityId, report),
    groupedProperties,
    seriesName,
    report,
  };
}

/** An axis for the values of a report, on the right. */
export function getValueAxis(device: Device, report: ReportDefinition): YAxisOptions {
  const Unit = getUnit(device, report, getLocalisationMetaData(device));
  return {
    Unit,
    formatter: (value) => getDeviceReportLocalizedText(device, report, value, true),
    opposite: true,
    enabled: !report.DisableYAxis,
    findMin: true,
    // Between two words there is nothing.
    ...(report.DisplayValues
      ? { allowDecimals: false }
      : { numberOfDecimals: getCustomUnitData(device, report)?.NumberOfDecimals }),
  };
}

/** How the values of each series are told: lists that follow the names of the series. */
export const getValueTexts = (reports: readonly ReportDefinition[]) => ({
  display: reports.map(({ Display }) => Display),
  displayValues: reports.map(({ DisplayValues }) => DisplayValues),
  sequenceOfValues: reports.map(({ IndexOfValues }) => IndexOfValues),
});

interface GraphData {
  device: Device;
  /** The base report comes first. */
  items: ReportDataItem[];
  /**
   * Used only to find the units in play; the series themselves come from the items.
   */
  selections: Selection[];
  kind: string;
  period: string;
  start: number;
  end: number;
}

export function getGraphChartOptions(graph: GraphData): ReportChartOptions | undefined {
  const { device, items, selections, kind, period, start, end } = graph;
  const base = items[0]?.report;
  // Without a base report there is neither a base unit nor an axis, so an empty list of items
  // gives no chart.
  if (!base) return undefined;
  const wording = getLocalisationMetaData(device);
  const unitOf = (report: ReportDefinition) => getUnit(device, report, wording);
  const baseUnit = unitOf(base);
  // A list of reports: as soon as it holds more than one, each of them gets an axis of its own.
  const units = getSelectedCapabilitiesHasDifferentUnit(device.id, selections);
  const isStacked = ({ groupedProperties }: ReportDataItem) => groupedProperties && kind === 'column';

  // Made before the series, because holdValues needs it to carry values on in time.
  const timeAxis = getTimeAxis(period, start, end);
  const series = items.flatMap((item): ChartSeries[] => {
    const { seriesName, report, allData, data } = item;
    const steps = getReportDataWithType(report, kind)?.ApplySteps;
    const unit = unitOf(report);
    const width = pointRangeOf(report, kind, period);
    const points = holdValues(data, report, kind, timeAxis, isSilent(device));
    // A stacked item has empty data, so its series have to be made from allData.
    const drawn = isStacked(item)
      ? getSeriesForStackingColumn(seriesName, kind, steps, allData as UtilityReading[], width, unit)
      : [getSeries(seriesName, kind, steps, points, width, unit, 0)];
    // With a base in °C and a second report in %, the first gets 0 and the second 1. The number is
    // an index into yAxisOptions, so the units must begin with that of the base, and a third unit
    // would land on the axis of the second.
    return drawn.map((each) => ({ ...each, yAxis: units.length > 1 && unit !== baseUnit ? 1 : 0 }));
  });
  // The value texts repeat the report of a stacked item three times and that of another item once:
  // one of each makes four entries, in step with the series. With several units each axis is
  // shown, even if its report disables it, and the base unit stands on the right with the other on
  // the left.
  return {
    chart: { height: 300, marginBottom: base.DisplayValues ? 15 : 0 },
    series,
    filter: period,
    ...getValueTexts(items.flatMap((item) => (isStacked(item) ? [0, 1, 2] : [0]).map(() => item.report))),
    xAxisOptions: [timeAxis],
    yAxisOptions:
      units.length > 1
        ? units.map((report) => ({
            ...getValueAxis(device, report),
            enabled: true,
            opposite: unitOf(report) === baseUnit,
          }))
        : [getValueAxis(device, base)],
    deviceLocalisation: wording,
    extraData: getExtraDataForMultipleCapability(
      items,
      items.some(({ report }) => report.DataSource),
      kind,
    ),
    extraDataUnit: getExtraDataUnit(items, kind),
    seriesNames: getSeriesNamesList(items, kind),
    groupedProperties: items.some(isStacked),
    buttonChart: true,
    numberOfDecimals: getCustomUnitData(device, base)?.NumberOfDecimals,
  };
}
