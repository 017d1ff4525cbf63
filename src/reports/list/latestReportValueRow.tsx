import { currentFormats, toShcTime } from '../../data/domain/shcTimeHelpers.ts';
import { dayjs } from '../../data/domain/time.ts';
import { getReportForSelectedCapability } from '../../plugins/reportDefinitions.ts';
import type { Device } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { MainContentWithSides } from '../../ui/pages/pageElements.tsx';
import { getDeviceReportLocalizedText } from '../reportTexts.ts';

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
  const text = ti ?? eventTime;
  const time = text ? toShcTime(text) : undefined;
  if (!time || time.valueOf() === 0) return null;

  const { hour, timeWithoutAMPM } = currentFormats();
  const isToday = !time.isBefore(dayjs().startOf('day'));
  const report = selectedCapability
    ? getReportForSelectedCapability(device, selectedCapability, selectedStateName)
    : undefined;
  return (
    <MainContentWithSides
      className={inReportsPage || inReportSummary ? undefined : 'list_item report_value'}
      action={
        <span className="report_value_text">
          {getDeviceReportLocalizedText(device, report, st ?? dataValue ?? '')}
        </span>
      }
    >
      {isToday ? `${coreLocalise('TodayText')}, ${time.format(hour)}` : time.format(timeWithoutAMPM)}
    </MainContentWithSides>
  );
}
