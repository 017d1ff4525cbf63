import type { ReportDefinition } from '../../records/reportRecords.ts';
import type { Wording } from '../../records/wording.ts';
import type { ChartSeries, ExtraData } from '../reportSeries.ts';

export interface XAxisOptions {
  type?: 'datetime';
  min: number;
  max: number;
  /** Of the period, if the axis goes on beyond it. */
  end?: number;
  /** Milliseconds; where the period is known, ticks follow its calendar. */
  tickInterval?: number;
  categories?: readonly string[];
  formatter?: (tick: { value: number; isLast: boolean }) => string;
  hidden?: boolean;
}

export interface YAxisOptions {
  /** Written behind each label, which then does without the formatter. */
  Unit?: string;
  formatter?: (value: number) => string;
  /** On the right. */
  opposite?: boolean;
  /** With labels. */
  enabled?: boolean;
  /** Takes the lower bound from the data. */
  findMin?: boolean;
  /** 0 counts as none, for both. */
  min?: number;
  max?: number;
  allowDecimals?: boolean;
  /** Of the values. In a curve no label has more, and a change of the last one is no mountain. */
  numberOfDecimals?: number;
}

/** All that a chart is drawn from. Lists about series are in the order of these. */
export interface ReportChartOptions {
  themeType?: string;
  chart?: { height?: number; marginBottom?: number };
  series: ChartSeries[];
  xAxisOptions: XAxisOptions[];
  yAxisOptions: YAxisOptions[];
  /** In the order of the tooltip. */
  seriesNames: string[];
  display?: (string | undefined)[];
  displayValues?: (Record<string, string> | undefined)[];
  sequenceOfValues?: ReportDefinition['IndexOfValues'][];
  /** The wording of the device's plug-in. */
  deviceLocalisation?: Wording;
  extraData?: (ExtraData | undefined)[];
  extraDataUnit?: string[];
  /** The series are tariffs. */
  groupedProperties?: boolean;
  numberOfDecimals?: number;
  hideTooltip?: boolean;
  /** With the strip below the chart, on which a finger finds the values. */
  buttonChart?: boolean;
  /** The period. */
  filter?: string;
}
