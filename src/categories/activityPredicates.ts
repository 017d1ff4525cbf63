import { staticConfig } from '../config/staticConfig.ts';
import { getDeviceSummaryInfo } from '../data/domain/deviceCategoryHelpers.ts';
import { getStatesForDevice } from '../data/homeStores/capabilityState.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';

const { EVENT_TYPE_BUTTON } = staticConfig.generalStatic;
const { devicePluginByDeviceId } = entityCache;

/** Nothing for a value that it doesn't understand, such as a word of the device's own. */
type Test = (value: any, capabilityType?: string) => boolean | undefined;
/** State name → test of its value. */
type Tests = Record<string, Test>;
type Says = Tests | ((deviceId: string) => Tests);

const isTrue: Test = (value) => (typeof value === 'boolean' ? value : undefined);
const isFalse: Test = (value) => (typeof value === 'boolean' ? !value : undefined);
/** A number may arrive as text. */
const isPositive: Test = (value) => (Number.isNaN(Number(value)) ? undefined : value > 0);
/** 0 counts, not-a-number doesn't. */
const isPresent: Test = (value) => value === 0 || Boolean(value);
const isAbove =
  (limit: number): Test =>
  (value) =>
    value > limit;
/** Of an appliance. A lamp may also say "OFF" here, and keep its level. */
const isRunning: Test = (value) =>
  value === 'Active' || (/^(inactive|off)$/i.test(value) ? false : undefined);

const switches: Tests = { onState: isTrue, onOff: isTrue, isOn: isTrue, value: isTrue };
const levels: Tests = { dimLevel: isPositive, brightness: isPositive, shutterLevel: isPositive };

/** The switch on the device's tile may turn a state by a name of its own. One for a child lock says nothing. */
function ownSwitch(deviceId: string): Tests {
  const entry = getDeviceSummaryInfo(deviceId)?.find(
    ({ DisplayType, Property = '' }) =>
      ['Switch', 'IconSwitch'].includes(DisplayType) && !/lock/i.test(Property),
  );
  const { Property = '', CapabilityType = '' } = entry ?? {};
  return { [Property]: (value, type) => (type?.startsWith(CapabilityType) ? isPositive(value) : undefined) };
}

/**
 * By any name an appliance may say "Heating up", which only its plug-in understands. A sensor tells numbers, and a wall button
 * how it was pressed last.
 */
function ownWords(deviceId: string): Tests {
  const declared = devicePluginByDeviceId.get(deviceId)?.supportedDevice?.InteractionCapabilities ?? [];
  const buttons = declared.filter(({ EventType }) => EventType === EVENT_TYPE_BUTTON);
  const told = getStatesForDevice(deviceId)
    .filter(({ capabilityType }) => !buttons.some((button) => button.CapabilityType === capabilityType))
    .flatMap(({ state }) => state.flatMap(({ stateEntity }) => Object.entries(stateEntity)));
  const words = told.filter(
    ([, state]) => typeof state?.value === 'string' && Number.isNaN(Number(state.value)),
  );
  return Object.fromEntries(words.map(([name]) => [name, () => undefined]));
}

/** Only its plug-in knows what the position of a blind means: for some makers 0 is open, for others an awning that is in. */
function ownPosition(deviceId: string): Tests {
  const entry = getDeviceSummaryInfo(deviceId)?.find(({ DisplayType }) => DisplayType === 'UpDownButtons');
  return entry?.Property ? { [entry.Property]: () => undefined } : {};
}

/** The blind of a closed roof window may be up. */
const Opening: Says[] = [{ isOpen: isTrue }, { value: isTrue, shutterLevel: isPositive }, ownPosition];

/**
 * When a device counts as active. It speaks by the first of the things that it can say: a plug that is off may measure a
 * temperature, too. Categories name the sets in their options.
 */
const activityPredicates = {
  DeviceActive: [
    { motionDetectedCount: isPresent, temperature: isPresent },
    switches,
    levels,
    { isOpen: isTrue, lockState: isTrue },
  ],
  // A lamp that is off keeps the level that it had, and will have again.
  SwitchedOn: [{ ...switches, state: isRunning }, ownSwitch, levels, ownWords],
  Opening,
  OpenOrUnlocked: [...Opening, { lockState: isFalse }],
  Unlocked: [{ lockState: isFalse }],
  SunriseSunsetSensor: [{ nextTimeEvent: isPresent }],
  FrostWarning: [{ temperature: (value) => value < 0 }],
  MoldWarning: [{ humidity: isAbove(70) }],
  CO2Warning: [{ carbonDioxideLevel: isAbove(1000) }],
  NoiseWarning: [{ noiseLevel: isAbove(80) }],
} satisfies Record<string, Says[]>;

export type ActivitySet = keyof typeof activityPredicates;

export function predicatesOf(set: string, deviceId: string): Tests[] {
  const found: Says[] = Object.hasOwn(activityPredicates, set)
    ? activityPredicates[set as ActivitySet]
    : activityPredicates.DeviceActive;
  return found.map((says) => (typeof says === 'function' ? says(deviceId) : says));
}

/** Of a door or window, whatever its category says: to that, a lock is active while it is locked. */
export const isOpenOrUnlocked = (state: string, value: unknown): boolean =>
  (state === 'isOpen' && value === true) || (state === 'lockState' && value === false);

/** In these a device is open or closed, in all others on or off. */
export const isAboutOpenings = ({ CategoryId }: CategoryRecord): boolean =>
  ['DoorsId', 'OutsideId'].includes(CategoryId);

const sets: Record<string, ActivitySet> = {
  DoorsId: 'OpenOrUnlocked',
  // What is unlocked there isn't open.
  OutsideId: 'Opening',
  // In these two, one wants to see what a device measures.
  ClimateId: 'DeviceActive',
  SecurityId: 'DeviceActive',
};

export const activitySetOf = ({ CategoryId }: CategoryRecord): ActivitySet =>
  sets[CategoryId] ?? 'SwitchedOn';
