import { staticConfig } from '../config/staticConfig.ts';
import { dayjs } from '../data/domain/time.ts';
import { getUtilityId } from '../data/domain/utilityId.ts';
import {
  getDeviceActivities,
  getUtilityActivities,
  getUtilityDataSurvey,
} from '../data/transport/dataOperations.ts';
import { log } from '../log/log.ts';
import type { CapabilityConfig, Device } from '../records/records.ts';
import type { DeviceActivity, ReportDefinition, UtilityReading } from '../records/reportRecords.ts';
import {
  getAggregationLevel,
  getNetworkDate,
  getPeriodLabel,
  startOfUnit,
  toCalendarTime,
  toWindowBound,
} from './reportPeriods.ts';
import { isHeld } from './reportSeries.ts';

const { MAX_PAGE_SIZE, MAX_PAGE_SIZE_FOR_UTILITY } = staticConfig.generalStatic;

/** What tells the capability from others of its type. */
export const discriminantOf = (
  capability: CapabilityConfig | undefined,
  report: ReportDefinition | undefined,
): string | undefined =>
  report?.DiscriminantName ? capability?.config?.[report.DiscriminantName] : undefined;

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

/** Everything that a report shows of one window, newest first; at last what still held when it began. */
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
  const qualifier = discriminantOf(capability, report);
  const load = async (from: string | undefined, to: string, page: number, size: number) => {
    const { type } = capability;
    const answer = await getDeviceActivities(device, type, qualifier, from, to, page, size, StateName);
    return (answer ?? []) as DeviceActivity[];
  };
  const loadFormer = () =>
    load(undefined, new Date(toWindowBound(start, period) - 1).toISOString(), 1, 1).catch(
      (error: unknown) => {
        log.debug('What held before a period is unknown', error);
        return [];
      },
    );
  const [records, former] = await Promise.all([
    loadPages(MAX_PAGE_SIZE, (page) => load(...bounds, page, MAX_PAGE_SIZE), isWanted),
    isHeld(report, kind) ? loadFormer() : [],
  ]);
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
