import { staticConfig } from '../../config/staticConfig.ts';
import { day } from '../../data/domain/time.ts';
import { getEndDate, getStartDate, isShort } from '../reportPeriods.ts';

export interface Period {
  start: number;
  end: number;
}

export const batchSize = 20;

/** The present period and those before it, newest first; short ones don't go back for ever. */
export function latestPeriods(kind: string, count = batchSize): Period[] {
  const periods = [{ start: getStartDate(kind), end: getEndDate(kind) }];
  const oldest = getStartDate(kind, periods[0]!.start) - staticConfig.generalStatic.MAX_REPORT_INTERVAL * day;
  while (periods.length < count) {
    const { start } = periods.at(-1)!;
    if (isShort(kind) && start <= oldest) break;
    periods.push({ start: getStartDate(kind, start), end: start });
  }
  return periods;
}
