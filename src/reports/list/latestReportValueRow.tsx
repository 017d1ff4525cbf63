import { currentFormats, toShcTime } from '../../data/domain/shcTimeHelpers.ts';
import type { Dayjs } from '../../data/domain/time.ts';
import { getReportForSelectedCapability } from '../../plugins/reportDefinitions.ts';
import type { Device } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { classes } from '../../ui/classes.ts';
import { getDeviceReportLocalizedText } from '../reportTexts.ts';
import './latestReportValueRow.css';

/** An entry of an activity log; or a time and a value of plug-ins that name them so. */
interface ReportedValue {
  eventTime?: string;
  dataValue?: string;
  ti?: string;
  st?: string;
}

export interface LatestReportValueRowProps {
  reportData?: ReportedValue;
  device: Device;
  /** When the present day began at home. A list asks once for all its rows. */
  today: number;
  /** Redraws the row when it changes. */
  language?: string;
  selectedCapability?: string;
  selectedStateName?: string;
  /** In a list by days: whether this one is the first of its day. */
  beginsDay?: boolean;
  /** Both: the row stands in another one. */
  inReportsPage?: boolean;
  inReportSummary?: boolean;
}

/** On the home's clock. Without it there is no row. */
export function getReportedTime({ ti, eventTime }: ReportedValue): Dayjs | undefined {
  const text = ti ?? eventTime;
  const time = text ? toShcTime(text) : undefined;
  return time?.valueOf() === 0 ? undefined : time;
}

/** When something was reported, and what. */
export function LatestReportValueRow({
  reportData = {},
  device,
  today,
  selectedCapability,
  selectedStateName,
  beginsDay,
  inReportsPage,
  inReportSummary,
}: LatestReportValueRowProps) {
  const time = getReportedTime(reportData);
  if (!time) return null;

  const { hour, timeWithoutAMPM } = currentFormats();
  const shown = time.isBefore(today)
    ? time.format(timeWithoutAMPM)
    : `${coreLocalise('TodayText')}, ${time.format(hour)}`;
  const clock = shown.lastIndexOf(' ');
  const report = selectedCapability
    ? getReportForSelectedCapability(device, selectedCapability, selectedStateName)
    : undefined;
  return (
    <div
      className={classes(
        'report_value',
        !inReportsPage && !inReportSummary && 'list_item',
        beginsDay !== undefined && 'of_day',
        beginsDay && 'first',
      )}
    >
      <span>
        <span className="report_value_day">{shown.slice(0, clock)}</span>
        {shown.slice(clock)}
      </span>
      <span className="report_value_text">
        {getDeviceReportLocalizedText(device, report, reportData.st ?? reportData.dataValue ?? '')}
      </span>
    </div>
  );
}
