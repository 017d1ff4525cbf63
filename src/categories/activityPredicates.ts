type Test = (value: any) => boolean;

const isTrue: Test = (value) => value === true;
const isPositive: Test = (value) => value > 0;
/** 0 counts, not-a-number doesn't. */
const isPresent: Test = (value) => value === 0 || Boolean(value);
const isAbove =
  (limit: number): Test =>
  (value) =>
    value > limit;

/** When a device counts as active: state name → test of its value. Categories name the sets in their options. */
const activityPredicates: Record<string, Record<string, Test>> = {
  DeviceActive: {
    onState: isTrue,
    onOff: isTrue,
    dimLevel: isPositive,
    brightness: isPositive,
    value: isTrue,
    isOpen: isTrue,
    shutterLevel: isPositive,
    motionDetectedCount: isPresent,
    temperature: isPresent,
    lockState: isTrue,
    isOn: isTrue,
  },
  SunriseSunsetSensor: { nextTimeEvent: isPresent },
  FrostWarning: { temperature: (value) => value < 0 },
  MoldWarning: { humidity: isAbove(70) },
  CO2Warning: { carbonDioxideLevel: isAbove(1000) },
  NoiseWarning: { noiseLevel: isAbove(80) },
};

export const predicatesOf = (set: string): Record<string, Test> =>
  Object.hasOwn(activityPredicates, set) ? activityPredicates[set]! : activityPredicates.DeviceActive!;
