import { currentFormats, toShcTime } from '../../data/domain/shcTimeHelpers.ts';
import { getReportForSelectedCapability } from '../../plugins/reportDefinitions.ts';
import type { Device } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { classes } from '../../ui/classes.ts';
import { useToday } from '../../ui/today.ts';
import { getDeviceReportLocalizedText } from '../reportTexts.ts';
import './latestReportValueRow.css';

export interface LatestReportValueRowProps {
  /** Of an activity log; or a time and a value of plug-ins that name them so. */
  reportData?: { eventTime?: string; dataValue?: string; ti?: string; st?: string };
  device: Device;
  /** Redraws the row when it changes. */
  language?: string;
  selectedCapability?: string;
  selectedStateName?: string;
  /** Both: the row stands in another one. */
  inReportsPage?: boolean;
  inReportSummary?: boolean;
}

/** When something was reported, and what. */
export function LatestReportValueRow({
  reportData: { eventTime, dataValue, ti, st } = {},
  device,
  selectedCapability,
  selectedStateName,
  inReportsPage,
  inReportSummary,
}: LatestReportValueRowProps) {
  const today = useToday();
  const text = ti ?? eventTime;
  const time = text ? toShcTime(text) : undefined;
  if (!time || time.valueOf() === 0) return null;

  const { hour, timeWithoutAMPM } = currentFormats();
  const isToday = !time.isBefore(today);
  const report = selectedCapability
    ? getReportForSelectedCapability(device, selectedCapability, selectedStateName)
    : undefined;
  return (
    <div className={classes('report_value', !inReportsPage && !inReportSummary && 'list_item')}>
      <span>
        {isToday ? `${coreLocalise('TodayText')}, ${time.format(hour)}` : time.format(timeWithoutAMPM)}
      </span>
      <span className="report_value_text">
        {getDeviceReportLocalizedText(device, report, st ?? dataValue ?? '')}
      </span>
    </div>
  );
}
