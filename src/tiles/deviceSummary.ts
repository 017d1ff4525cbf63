import { partition } from 'es-toolkit';
import { isShc } from '../data/domain/shcDeviceHelpers.ts';
import { getAllIntegratedDevices } from '../data/domain/deviceHelpers.ts';
import { getIdFromLinkPath } from '../data/domain/linkHelpers.ts';
import { sortLocations } from '../data/domain/locationHelpers.ts';
import type { CapabilityState, Device, Location } from '../records/records.ts';
import { getAllDeviceStates, getCapabilityStateWithIdByName } from '../data/stores/capabilityState.ts';
import { coreLocalise, formatDecimal } from '../text/localisationHelpers.ts';

/** Properties that can be switched, with the value that stands for "on" and "off". */
const switchable = {
  onState: { on: true, off: false },
  dimLevel: { on: 100, off: 0 },
  brightness: { on: 100, off: 0 },
} as const;

const either = (ifTrue: string, ifFalse: string) => (value: unknown) =>
  coreLocalise(value ? ifTrue : ifFalse);
const percent = (value: unknown) => `${Math.round(Number(value))} %`;
/** Few know which end of the scale of a shutter is which. */
const openness = (value: unknown) => {
  if (Number(value) === 0) return coreLocalise('StateClosedTag');
  const open = coreLocalise('StateOpenTag');
  return Number(value) === 100 ? open : `${percent(value)} ${open.toLowerCase()}`;
};
const named = (tag: string) => (value: unknown) => `${coreLocalise(tag)} ${percent(value)}`;
const degrees = (value: unknown) => `${formatDecimal(Number(value), 1)} °C`;

/** What a device tells about itself in a word; the first property it has counts. */
const readings: Record<string, (value: unknown) => string> = {
  isSmokeAlarm: either('StateAlarmTag', 'StateQuietTag'),
  isOpen: either('StateOpenTag', 'StateClosedTag'),
  shutterLevel: openness,
  temperature: degrees,
  humidity: named('HumidityTag'),
  luminance: named('BrightnessTag'),
};

interface DeviceSwitch {
  isOn: boolean;
  isPending: boolean;
  state: CapabilityState;
  /** What to request to turn it over. */
  next: unknown;
}

const knownState = (device: Device, name: string): CapabilityState | undefined => {
  const state = getCapabilityStateWithIdByName(device.id, name);
  return state?.capabilityId && state.stateEntity[name]?.value !== undefined ? state : undefined;
};

export function switchOf(device: Device): DeviceSwitch | undefined {
  for (const [name, { on, off }] of Object.entries(switchable)) {
    const state = knownState(device, name);
    if (!state) continue;
    const isOn = state.targetValue !== off;
    return { isOn, isPending: state.pending, state, next: isOn ? off : on };
  }
  return undefined;
}

export function readingOf(device: Device): string | undefined {
  for (const [name, show] of Object.entries(readings)) {
    const state = knownState(device, name);
    if (state) return show(state.stateEntity[name]!.value);
  }
  return undefined;
}

export interface Room {
  /** None for the devices that stand in no room. */
  location?: Location;
  /** Those that can be switched come first. */
  devices: Device[];
}

/** The back end told nothing about it, or could not be asked. */
const isUnknown = ({ id, capabilities }: Device): boolean =>
  Boolean(capabilities?.length) && getAllDeviceStates(id).length === 0;

/**
 * The rooms that have something to show, in order. A device that works inside another one is left to that one, one
 * without any states has its place once they should be there.
 */
export function roomsWithDevices(devices: Device[], locations: Location[], statesLoaded: boolean): Room[] {
  const integrated = new Set(getAllIntegratedDevices().map(({ id }) => id));
  const own = devices.filter((device) => !isShc(device) && !integrated.has(device.id));
  const isShown = (device: Device) => readingOf(device) || (statesLoaded && isUnknown(device));
  const known = new Set(locations.map(({ id }) => id));
  const byRoom = Map.groupBy(own, ({ location }) => {
    const id = location && getIdFromLinkPath(location);
    return id && known.has(id) ? id : undefined;
  });
  return [...sortLocations(locations), undefined]
    .map((location) => {
      const inRoom = byRoom.get(location?.id) ?? [];
      const [switches, others] = partition(inRoom, (device) => Boolean(switchOf(device)));
      return { location, devices: [...switches, ...others.filter(isShown)] };
    })
    .filter(({ devices: shown }) => shown.length > 0);
}
