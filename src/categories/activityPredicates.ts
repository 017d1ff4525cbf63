import type { CategoryRecord } from '../records/categoryRecord.ts';

type Test = (value: any) => boolean;

const isTrue: Test = (value) => value === true;
const isFalse: Test = (value) => value === false;
const isPositive: Test = (value) => value > 0;
/** 0 counts, not-a-number doesn't. */
const isPresent: Test = (value) => value === 0 || Boolean(value);
const isAbove =
  (limit: number): Test =>
  (value) =>
    value > limit;

/** On, open or unlocked. */
const Opening = {
  onState: isTrue,
  onOff: isTrue,
  dimLevel: isPositive,
  brightness: isPositive,
  value: isTrue,
  isOpen: isTrue,
  shutterLevel: isPositive,
  lockState: isFalse,
  isOn: isTrue,
};

/** When a device counts as active: state name → test of its value. Categories name the sets in their options. */
const activityPredicates: Record<string, Record<string, Test>> = {
  DeviceActive: { ...Opening, lockState: isTrue, motionDetectedCount: isPresent, temperature: isPresent },
  Opening,
  SunriseSunsetSensor: { nextTimeEvent: isPresent },
  FrostWarning: { temperature: (value) => value < 0 },
  MoldWarning: { humidity: isAbove(70) },
  CO2Warning: { carbonDioxideLevel: isAbove(1000) },
  NoiseWarning: { noiseLevel: isAbove(80) },
};

export const predicatesOf = (set: string): Record<string, Test> =>
  Object.hasOwn(activityPredicates, set) ? activityPredicates[set]! : activityPredicates.DeviceActive!;

/** Of a door or window, whatever its category says: to that, a lock is active while it is locked. */
export const isOpenOrUnlocked = (state: string, value: unknown): boolean =>
  (state === 'isOpen' && value === true) || (state === 'lockState' && value === false);

/** In these a device is open or closed, and what only measures is neither. */
const openingCategories = ['DoorsId', 'OutsideId'];

export const activitySetOf = ({ CategoryId }: CategoryRecord): 'Opening' | 'DeviceActive' =>
  openingCategories.includes(CategoryId) ? 'Opening' : 'DeviceActive';
