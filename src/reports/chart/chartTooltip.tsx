/*
 * Turns the points read from a chart into a table, with the time as its heading and a row for each
 * series. Lists in the options are looked up by the position of a series, which points and rows
 * carry along. The rows are plain text, built before anything is rendered; the component adds
 * colours, marks and spacing.
 */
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
  /**
   * Rows can be left out, so the place in the table isn't always the position that colour and mark
   * go by.
   */
  series: number;
  /** The value, and perhaps its cost, or how far it went on its day. */
  parts: string[];
}

function withUnit(value: number | undefined, decimals: number, unit: string): string {
  // Without a value there is no unit either. An empty unit leaves no blank behind: 3 with two
  // decimals gives "3,00" in German.
  const text = value === undefined || Number.isNaN(value) ? undefined : formatDecimal(value, decimals);
  return text === undefined ? '' : `${text} ${unit}`.trim();
}

/**
 * The first that applies wins: the text of an event, a text for the value, then the number. Texts
 * stand alone, without cost or range.
 */
function partsOf(options: ReportChartOptions, { series, point: [time, value], day }: ShownPoint): string[] {
  const { display, displayValues, sequenceOfValues, deviceLocalisation } = options;
  const event = display?.[series];
  if (event) return [localise(deviceLocalisation, event) ?? ''];
  const texts = displayValues?.[series];
  const text = texts && getDisplayText(texts, deviceLocalisation, value, true, sequenceOfValues?.[series]);
  if (text) return [text];

  const { extraData, extraDataUnit, numberOfDecimals = 2 } = options;
  const { valueSuffix } = options.series[series]!.tooltip;
  const parts = [withUnit(value, numberOfDecimals, valueSuffix)];
  const cost = extraData?.[series]?.find(({ ti }) => ti === time)?.cv;
  // A missing cost and one of zero are both left out.
  if (cost) parts.push(withUnit(cost, numberOfDecimals, extraDataUnit?.[series] ?? ''));
  // What the band shows. On a small phone there is no room for that of several curves.
  if (day && options.series.length === 1) {
    // The unit is written once, behind the highest value, as in "1,00 – 2,50 kWh".
    const lowest = withUnit(day.lowest, numberOfDecimals, '');
    parts.push(`${lowest} – ${withUnit(day.highest, numberOfDecimals, valueSuffix)}`);
  }
  return parts;
}

/** One for each series. Tariffs that tell nothing have none. */
export const getTooltipRows = (options: ReportChartOptions, points: readonly ShownPoint[]): TooltipRow[] =>
  options.seriesNames.flatMap((name, series) => {
    const shown = points.find((each) => each.series === series);
    if (!shown && options.groupedProperties) return [];
    // Outside tariffs, a series without a point keeps its name beside an empty cell.
    return [{ name: `${name}:`, series, parts: shown ? partsOf(options, shown) : [] }];
  });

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
  // Looks at all costs, not just those of these points, so the layout doesn't change between a
  // point with a cost and one without.
  const hasCosts = extraData.some((costs) => costs?.some(({ cv }) => cv));
  // Colours are names of custom properties and start again after the last: of three, the fourth
  // series takes the first.
  const colourOf = (series: number) => `var(${colours[series % colours.length]})`;
  const markOf = (index: number) => {
    const series = all[index];
    // By the same rules as the drawing: of two areas that aren't stacked, the first gets neither
    // class, the second both.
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
        {getTooltipRows(options, points).map(({ name, series, parts: [value, second] }) => (
          <tr key={series}>
            <th scope="row">
              {seriesNames.length > 1 && (
                <i className={classes('report_colour', markOf(series))} style={{ color: colourOf(series) }} />
              )}
              {spaced(name)}
            </th>
            <td>
              <span style={{ color: colourOf(series) }}>
                {/* Also without a cost: the values stand in line. */}
                {hasCosts || second ? (
                  <>
                    {value} <small>{second}</small>
                  </>
                ) : (
                  value
                )}
              </span>
            </td>
          </tr>
        ))}
      </tbody>
    </table>
  );
}
