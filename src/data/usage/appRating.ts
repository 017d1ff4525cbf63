import type { UsageCounters } from '../storage/entityCache.ts';

interface RatingRecord {
  /** When the prompt was last found due, ISO time. */
  lastShown?: string;
}

const minimumMinutes = 300;
const minimumDays = 10_000;
const dayLength = 86_400_000;
/** Of the minutes of use; the count must stay below its share. */
const shares = { errors: 0.03, warnings: 0.1, exceptions: 0.01 };

export const getDaysBetween = (later: Date, earlier?: Date): number | undefined =>
  earlier && Math.floor((later.getTime() - earlier.getTime()) / dayLength);

export function compareStats(usage: UsageCounters, daysSinceLast = minimumDays): boolean {
  return (
    usage.time >= minimumMinutes &&
    daysSinceLast >= minimumDays &&
    usage.errors < shares.errors * usage.time &&
    usage.warnings < shares.warnings * usage.time &&
    usage.exceptions < shares.exceptions * usage.time
  );
}

export const evaluateDisplayConditions = (usage: UsageCounters, now: Date, lastShown?: string): boolean =>
  compareStats(usage, getDaysBetween(now, lastShown ? new Date(lastShown) : undefined));

/** Whether the user has seen enough of the app, and little enough trouble, to be asked for a rating. */
export const checkAppRating = (record: RatingRecord | undefined, usage: UsageCounters): boolean =>
  evaluateDisplayConditions(usage, new Date(), record?.lastShown);
