import { staticConfig } from '../config/staticConfig.ts';
import { dayjs } from '../data/domain/time.ts';
import { getUtilityId } from '../data/domain/utilityId.ts';
import {
  getDeviceActivities,
  getUtilityActivities,
  getUtilityDataSurvey,
} from '../data/transport/dataOperations.ts';
import { askOnce } from '../data/transport/requestLayer.ts';
import type { CapabilityConfig, Device } from '../records/records.ts';
import type { DeviceActivity, ReportDefinition, UtilityReading } from '../records/reportRecords.ts';
import {
  getAggregationLevel,
  getNetworkDate,
  getPeriodLabel,
  startOfUnit,
  toCalendarTime,
} from './reportPeriods.ts';
import { isHeld, longestTrust } from './reportSeries.ts';

const { MAX_PAGE_SIZE, MAX_PAGE_SIZE_FOR_UTILITY, SHORT_TIMEOUT } = staticConfig.generalStatic;

/** What tells the capability from others of its type. As text: 0 is one, too, and a request leaves out the number. */
export const discriminantOf = (
  capability: CapabilityConfig | undefined,
  report: ReportDefinition | undefined,
): string | undefined =>
  report?.DiscriminantName && capability?.config?.[report.DiscriminantName]?.toString();

/** Thrown by a load whose data are no longer wanted; nothing has failed. */
export const canceled = { canceled: true };

/** Asks until a page comes that is not full. Ends early when the pages are no longer wanted. */
export async function loadPages<T>(
  pageSize: number,
  load: (page: number, before: T[]) => Promise<T[]>,
  isWanted: () => boolean,
): Promise<T[]> {
  const all: T[] = [];
  for (let page = 1; ; page++) {
    const entries = await load(page, all);
    if (!isWanted()) throw canceled;
    all.push(...entries);
    if (entries.length !== pageSize) return all;
  }
}

export interface ReportRequest {
  device: Device;
  capability: CapabilityConfig;
  report: ReportDefinition;
  /** "area", "column" or "event" */
  kind: string;
  period: string;
  start: number;
  end: number;
  /** Of a meter that has several series. */
  typeIndex?: number;
}

/** Whether a curve needs what was told before its window. One that was measured may begin a little late. */
function beginsLate(
  records: readonly DeviceActivity[],
  report: ReportDefinition,
  kind: string,
  from: number,
  to: number,
): boolean {
  if (kind !== 'area' || records.length >= MAX_PAGE_SIZE) return false;
  const isSet = isHeld(report, kind);
  // The plug-in may add up what it gets.
  if (!isSet && report.DataFunction) return false;
  const first = records.at(-1);
  return !first || dayjs.utc(first.eventTime).valueOf() - from > (isSet ? 0 : (to - from) / 50);
}

/** Everything that a report shows of one window, newest first; at last what may still have held when it began. */
export async function loadReportRecords(
  { device, capability, report, kind, period, start, end, typeIndex }: ReportRequest,
  isWanted: () => boolean,
): Promise<(DeviceActivity | UtilityReading)[]> {
  const bounds = [getNetworkDate(start, period), getNetworkDate(end, period)] as const;
  const { DataSource, StateName } = report;
  if (DataSource) {
    const size = MAX_PAGE_SIZE_FOR_UTILITY;
    const meterId = getUtilityId(device) ?? '';
    const aggregation = getAggregationLevel(period);
    const load = async (page: number): Promise<UtilityReading[]> => {
      const answer = await getUtilityActivities(
        { DataSource },
        meterId,
        aggregation,
        ...bounds,
        page,
        size,
        typeIndex,
      );
      return answer?.[0]?.data ?? [];
    };
    return loadPages(size, load, isWanted);
  }
  const history = {
    device,
    capabilityType: capability.type,
    qualifier: discriminantOf(capability, report),
    dataName: StateName,
  };
  const load = async (start: string | undefined, end: string, page: number, pagesize: number) => {
    const answer = await getDeviceActivities({ ...history, start, end, page, pagesize });
    return (answer ?? []) as DeviceActivity[];
  };
  const records = await loadPages(MAX_PAGE_SIZE, (page) => load(...bounds, page, MAX_PAGE_SIZE), isWanted);
  const [from, to] = bounds.map((bound) => Date.parse(bound)) as [number, number];
  if (!beginsLate(records, report, kind, from, to)) return records;
  const earliest = isHeld(report, kind) ? undefined : new Date(from - longestTrust).toISOString();
  const lookBack = () => load(earliest, new Date(from - 1).toISOString(), 1, 1);
  const former = await (records.length === 0
    ? // It alone can tell that there is nothing.
      lookBack()
    : // The chart can do without it, and waits neither for long nor for another try.
      askOnce(lookBack, SHORT_TIMEOUT).catch(() => []));
  if (!isWanted()) throw canceled;
  return [...records, ...former];
}

/** The first period with data of any of the meters; `null` for other reports: the back end doesn't tell theirs. */
export async function findFirstDate(
  device: Device,
  reports: readonly ReportDefinition[],
  period: string,
): Promise<number | null> {
  if (reports.some(({ DataSource }) => !DataSource)) return null;
  const meterId = getUtilityId(device) ?? '';
  const aggregation = getAggregationLevel(period);
  const unit = getPeriodLabel(period, true);
  const dates: number[] = [];
  for (const { DataSource } of reports) {
    const types = Array.isArray(DataSource!.Type) ? DataSource!.Type : [undefined];
    for (const index of types.keys()) {
      const { minDate } = await getUtilityDataSurvey(
        { DataSource: DataSource! },
        meterId,
        aggregation,
        index,
      );
      if (!minDate || !unit) continue;
      const first = toCalendarTime(dayjs.utc(minDate).valueOf(), period);
      dates.push(startOfUnit(dayjs.utc(first), unit).valueOf());
    }
  }
  return dates.length > 0 ? Math.min(...dates) : null;
}
