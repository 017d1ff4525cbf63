import type { ChartPoint } from '../../records/reportRecords.ts';
import { formatDecimal, localise } from '../../text/localisationHelpers.ts';
import { classes } from '../../ui/classes.ts';
import { getDisplayText } from '../reportTexts.ts';
import type { CurveDay } from './chartDays.ts';
import type { ReportChartOptions } from './chartOptions.ts';
import { isDashed, isSolid } from './chartPoints.ts';

/** A point under the finger, with the position of its series. */
export interface ShownPoint {
  series: number;
  point: ChartPoint;
  /** That it stands for. */
  day?: CurveDay;
}

interface TooltipRow {
  name: string;
  /** Of the first series with this name. */
  series: number;
  /** Each with a value, and perhaps its cost, or how far it went on its day. */
  cells: { parts: string[]; series: number }[];
}

function withUnit(value: number | undefined, decimals: number, unit: string): string {
  const text = value === undefined || Number.isNaN(value) ? undefined : formatDecimal(value, decimals);
  return text === undefined ? '' : `${text} ${unit}`.trim();
}

function partsOf(
  options: ReportChartOptions,
  { series, point: [time, value], day }: ShownPoint,
  position: number,
): string[] {
  const { seriesNames, display, displayValues, sequenceOfValues, deviceLocalisation } = options;
  const event = display?.[position];
  if (event) return [localise(deviceLocalisation, event) ?? ''];
  const texts = displayValues?.[position];
  const text = texts && getDisplayText(texts, deviceLocalisation, value, true, sequenceOfValues?.[position]);
  if (text) return [text];

  const { name, tooltip } = options.series[series]!;
  const { extraData, extraDataUnit, groupedProperties, numberOfDecimals = 2 } = options;
  const place = seriesNames.lastIndexOf(name);
  const set = groupedProperties
    ? extraData?.find((each) => each && `${each.seriesName}${each.typeName}` === name)
    : extraData?.[place];
  const second = set?.data.find(({ ti }) => ti === time);
  const first = (groupedProperties && second?.cv && second.vl) || value;
  const parts = [withUnit(first, numberOfDecimals, tooltip.valueSuffix)];
  if (second?.cv) parts.push(withUnit(second.cv, numberOfDecimals, extraDataUnit?.[place] ?? ''));
  // What the band shows. On a small phone there is no room for that of several curves.
  if (day && options.series.length === 1) {
    const lowest = withUnit(day.lowest, numberOfDecimals, '');
    parts.push(`${lowest} – ${withUnit(day.highest, numberOfDecimals, tooltip.valueSuffix)}`);
  }
  return parts;
}

/** A row for each series name, or for each tariff. */
export function getTooltipRows(options: ReportChartOptions, points: readonly ShownPoint[]): TooltipRow[] {
  const { seriesNames, series, groupedProperties } = options;
  return seriesNames.flatMap((name, position) => {
    const cells = points
      .filter((shown) => series[shown.series]!.name === name)
      .map((shown) => ({ parts: partsOf(options, shown, position), series: shown.series }));
    const named = `${name}:`;
    return groupedProperties
      ? cells.map((cell) => ({ name: named, series: cell.series, cells: [cell] }))
      : [{ name: named, series: series.findIndex((each) => each.name === name), cells }];
  });
}

/** A tariff follows its series without a blank. */
export const spaced = (name: string): string => name.replace(/(?<=\S)\((?=[^(]*\):$)/, ' (');

interface ChartTooltipProps {
  options: ReportChartOptions;
  points: readonly ShownPoint[];
  time: string;
  colours: readonly string[];
}

export function ChartTooltip({ options, points, time, colours }: ChartTooltipProps) {
  const { seriesNames, series: all, extraData = [] } = options;
  const hasCosts = extraData.some((set) => set?.data.some(({ cv }) => cv));
  const colourOf = (series: number) => `var(${colours[series % colours.length]})`;
  const markOf = (index: number) => {
    const series = all[index];
    return series && classes(!isSolid(series, all) && 'line', isDashed(series, all) && 'dashed');
  };
  return (
    <table className="report_table">
      <thead>
        <tr>
          <th colSpan={2}>{time}</th>
        </tr>
      </thead>
      <tbody>
        {getTooltipRows(options, points).map((row, index) => (
          <tr key={`${row.name} ${index}`}>
            <th scope="row">
              {seriesNames.length > 1 && (
                <i
                  className={classes('report_colour', markOf(row.series))}
                  style={{ color: colourOf(row.series) }}
                />
              )}
              {spaced(row.name)}
            </th>
            <td>
              {row.cells.map(({ parts: [value, second], series }) => (
                <span key={series} style={{ color: colourOf(series) }}>
                  {/* Also without a cost: the values stand in line. */}
                  {hasCosts || second ? (
                    <>
                      {value} <small>{second}</small>
                    </>
                  ) : (
                    value
                  )}
                </span>
              ))}
            </td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}
