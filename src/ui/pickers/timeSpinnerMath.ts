import { around } from './dateSpinnerMath.ts';

export interface TimeOfDay {
  hour: number;
  minute: number;
  /** 24 hours, without AM and PM. */
  fullClock: boolean;
}

/** As the spinners show it: on a 12-hour clock `hour` runs from 1 to 12, and `meridiem` is 0 for AM, 1 for PM. */
export interface SpinnerTime extends TimeOfDay {
  meridiem: number;
}

const steps = (count: number, first = 0) => ({
  next: (value: number) => around(value, 1, count, first),
  previous: (value: number) => around(value, -1, count, first),
});

export const timeSpinnerMath = {
  /** Never switches AM and PM: an hour after 11 PM comes 12 PM, which is noon. */
  hour: (fullClock: boolean) => (fullClock ? steps(24) : steps(12, 1)),
  minute: steps(60),
  meridiem: steps(2),

  outsideTime({ hour, minute, fullClock }: TimeOfDay): SpinnerTime {
    if (fullClock) return { hour, minute, meridiem: 0, fullClock };
    return { hour: hour % 12 || 12, minute, meridiem: hour >= 12 ? 1 : 0, fullClock };
  },

  userTime({ hour, minute, meridiem, fullClock }: SpinnerTime): Pick<TimeOfDay, 'hour' | 'minute'> {
    return { hour: fullClock ? hour : (hour % 12) + (meridiem ? 12 : 0), minute };
  },
};
