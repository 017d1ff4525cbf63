import { twoDigits } from '../text/localizedNumbers.ts';

// Wizards count the time of day in hours, with the minutes as a fraction.

/** 6.5 → "06:30" */
export const getTimeAndHour = (hours: number): string =>
  `${twoDigits(hours)}:${twoDigits((hours - Math.trunc(hours)) * 60)}`;

/** "06:30" → 6.5; "06:20" → 6.33 */
export function getPointInTime(time: string): number {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return hours + Math.floor((minutes / 60) * 100) / 100;
}
