import { twoDigits } from '../text/localizedNumbers.ts';

// Wizards count the time of day in hours, with the minutes as a fraction.

/** 6.5 → "06:30" */
export function getTimeAndHour(hours: number): string {
  // 20 minutes are no exact fraction: cut off, they would be 19.
  const minutes = Math.round(hours * 60);
  return `${twoDigits(minutes / 60)}:${twoDigits(minutes % 60)}`;
}

/** "06:30" → 6.5 */
export function getPointInTime(time: string): number {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return hours + minutes / 60;
}
