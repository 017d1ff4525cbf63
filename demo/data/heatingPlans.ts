import type { RoomKey } from './household.ts';

/** What holds from midnight on, and between the warm times. */
export const baseTemperature = 18;

/** By masks of days, on which Monday is the first bit: when the target changes. */
export type HeatingPlan = Record<number, [time: string, target: number][]>;

export const heatingPlans = {
  living: {
    31: [
      ['06:00:00', 21],
      ['08:00:00', baseTemperature],
      ['16:30:00', 21.5],
      ['22:00:00', baseTemperature],
    ],
    96: [
      ['08:30:00', 21.5],
      ['23:00:00', baseTemperature],
    ],
  },
  bedroom: {
    127: [
      ['06:30:00', 20],
      ['07:30:00', baseTemperature],
      ['21:00:00', 19.5],
      ['22:30:00', baseTemperature],
    ],
  },
} satisfies Partial<Record<RoomKey, HeatingPlan>>;

/** Rooms whose open windows turn a heating down, by the room that it heats. */
export const airedWith: Partial<Record<RoomKey, RoomKey[]>> = {
  living: ['living'],
  kitchen: ['kitchen'],
  bedroom: ['bedroom', 'mia'],
};
