import { staticConfig } from '../../config/staticConfig.ts';
import { dayjs } from '../../data/domain/time.ts';
import { getEndDate, getPeriodLabel, getPeriodTime, getStartDate } from '../reportPeriods.ts';

export interface Period {
  start: number;
  end: number;
}

export const batchSize = 20;
const short = ['1hour', '4hour', '24hour'];

export const presentPeriod = (kind: string): Period => ({ start: getStartDate(kind), end: getEndDate(kind) });

function periodBefore(kind: string, { start, end }: Period): Period {
  const earlier = (time: number) =>
    dayjs.utc(time).subtract(getPeriodTime(kind), getPeriodLabel(kind)).valueOf();
  return { start: earlier(start), end: earlier(end) };
}

/** A period and those before it, newest first; short ones don't go back for ever. */
export function periodsFrom(kind: string, first: Period): Period[] {
  const oldest = dayjs
    .utc(getStartDate(kind, first.start))
    .subtract(staticConfig.generalStatic.MAX_REPORT_INTERVAL, 'day')
    .valueOf();
  const periods = [first];
  while (periods.length < batchSize) {
    const last = periods.at(-1)!;
    if (short.includes(kind) && last.start <= oldest) break;
    periods.push(periodBefore(kind, last));
  }
  return periods;
}
