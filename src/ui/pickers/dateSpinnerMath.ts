/** `month` counts from 1. */
export interface DayOfYear {
  day: number;
  month: number;
  year: number;
}

const isLeapYear = (year: number): boolean => (year % 4 === 0 && year % 100 !== 0) || year % 400 === 0;

function daysOfMonth({ month, year }: Omit<DayOfYear, 'day'>): number {
  if (month === 2) return isLeapYear(year) ? 29 : 28;
  return [4, 6, 9, 11].includes(month) ? 30 : 31;
}

/** A month's last day stays the last day, which no date library does. */
function moveTo(date: DayOfYear, target: Omit<DayOfYear, 'day'>): DayOfYear {
  const last = daysOfMonth(target);
  return { ...target, day: date.day === daysOfMonth(date) ? last : Math.min(date.day, last) };
}

/** Around the circle of `count` numbers from `first` on. */
export const around = (value: number, step: 1 | -1, count: number, first = 0): number =>
  ((value - first + step + count) % count) + first;

/** What the arrows do. Each field turns on its own: the others don't carry over. */
export const dateSteps: Record<keyof DayOfYear, (date: DayOfYear, step: 1 | -1) => DayOfYear> = {
  day: (date, step) => ({ ...date, day: around(date.day, step, daysOfMonth(date), 1) }),
  month: (date, step) => moveTo(date, { month: around(date.month, step, 12, 1), year: date.year }),
  year: (date, step) => moveTo(date, { month: date.month, year: date.year + step }),
};
