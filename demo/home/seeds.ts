/*
 * Makes the homes that the demo can begin with, each chosen by a name. The name leads to a seed, a
 * unit with perhaps devices and messages, and `makeHome` builds the home from it: first the unit
 * and the products, then rooms, devices, rules, members and messages, and at last the followers
 * that keep the home going. A seed without devices stays bare, without rooms or rules.
 */
import { generalStatic } from '../../src/config/generalStatic.ts';
import {
  classicDevices,
  type DeviceEntry,
  householdDevices,
  linkOfRoom,
  rooms,
  waitingDevices,
} from '../data/household.ts';
import { messages as messageEntries } from '../data/messages.ts';
import { makeProducts } from '../data/products.ts';
import { makeRules } from '../data/rules.ts';
import { Refusal } from '../server/answers.ts';
import type { Schedule } from '../server/schedule.ts';
import { idOf } from './chance.ts';
import { followHeating, followSetpoints, updateClimateControl } from './climateControl.ts';
import { Home, idOfLink } from './home.ts';
import { followClockChanges } from './localTime.ts';
import { addMembers } from './members.ts';
import { addMessages } from './messages.ts';
import { makeDevice, makeDeviceStates } from './newDevice.ts';
import { tagsWithoutType } from './restoring.ts';
import { followRules } from './rules.ts';
import { hour } from './timeSpans.ts';
import { householdConfig, type UnitKind, unitDevice, unitKinds, unitStates } from './unitKinds.ts';
import { followWashing } from './washingMachine.ts';
import { followWindows } from './windowReduction.ts';

interface Seed {
  unit: UnitKind;
  devices?: DeviceEntry[];
  messages?: number;
  /** Rooms and devices come from an old unit that knew no types. */
  untyped?: boolean;
}

/**
 * Goes round the list until there are enough, or cuts it short. From the second round on the index
 * joins the name to keep names apart: of three devices, number 4 is the second one again, with "
 * 4" after its name.
 */
const repeated = (devices: DeviceEntry[], count: number) =>
  Array.from({ length: count }, (_, index) => {
    const entry = devices[index % devices.length]!;
    return index < devices.length ? entry : { ...entry, name: `${entry.name} ${index}` };
  });

const seeds: Record<string, Seed> = {
  lived: { unit: unitKinds.quorel, devices: householdDevices, messages: 12 },
  empty: { unit: unitKinds.quorel },
  emptyVirtual: { unit: unitKinds.virtual },
  emptyClassic: { unit: unitKinds.classic30 },
  emptyClassic21: { unit: unitKinds.classic21 },
  virtual: {
    unit: unitKinds.virtual,
    devices: householdDevices.filter(({ uid }) => !uid.startsWith('Wenra')),
  },
  classic21: { unit: unitKinds.classic21, devices: classicDevices, messages: 4 },
  classic30: { unit: unitKinds.classic30, devices: classicDevices, messages: 4 },
  migrated: { unit: unitKinds.quorel, devices: householdDevices, untyped: true },
  full: { unit: unitKinds.quorel, devices: repeated(householdDevices, 60), messages: 100 },
};

const thermostat = { uid: `${generalStatic.deviceUIds.KLN}.1.0`, name: 'Thermostat' };

/**
 * "full:1000" has the devices of a household as often as it takes. "devices:1000" is for the benchmark: so many
 * thermostats, which stand in no room.
 */
function seedNamed(name: string): Seed {
  // Without a match `kind` is undefined and the name is looked up in the table, so plain "full"
  // gives the 60 devices listed there.
  const [, kind, count] = /^(devices|full):(\d+)$/.exec(name) ?? [];
  if (kind) {
    const devices = kind === 'full' ? householdDevices : [thermostat];
    return { unit: unitKinds.quorel, devices: repeated(devices, Number(count)) };
  }
  // Only own keys count; a name such as "toString" would otherwise find something inherited.
  if (!Object.hasOwn(seeds, name)) {
    const known = Object.keys(seeds).join(', ');
    throw new Refusal('invalidParameter', `There is no home "${name}". There are: ${known}, full:{number}.`);
  }
  return seeds[name]!;
}

/** What does not answer any more has told nothing since. */
const hoursSilent = (name: string): number =>
  messageEntries.find(({ type, device }) => type === 'DeviceUnreachable' && device === name)?.hoursAgo ?? 0;

/**
 * The order matters: `makeRules` is handed the home once its rooms and devices are there.
 */
function furnish(home: Home, { devices = [], messages = 0, untyped }: Seed): void {
  for (const [key, [name, type]] of Object.entries(rooms)) {
    const id = idOfLink(linkOfRoom(key));
    home.locations.set(id, { id, config: untyped ? { name } : { name, type }, tags: {} });
  }
  for (const [index, entry] of devices.entries()) {
    // The index keeps the texts different where devices share a uid, as the thermostats of
    // "devices:1000" do.
    const device = makeDevice(entry, `${index} ${entry.uid}`);
    if (entry.room) device.location = linkOfRoom(entry.room);
    if (untyped) device.tags = tagsWithoutType(device);
    // A device with a `DeviceUnreachable` message gets its states dated back to that message; for
    // others the silence is 0 hours, which means now.
    const capabilities = home.install(device, Date.now() - hoursSilent(entry.name) * hour);
    if (entry.unlogged) for (const { config } of capabilities) config.activityLogActive = false;
    home.deviceStates.set(device.id, makeDeviceStates(device, entry.states));
    // Needs the device as the home holds it, so it comes after `install`.
    updateClimateControl(home, home.devices.get(device.id)!);
  }
  // After a move the app asks for it again.
  if (!untyped) home.homeSetup.config = { ...householdConfig };
  for (const rule of makeRules(home)) home.interactions.set(rule.id, rule);
  addMembers(home);
  addMessages(home, messages);
}

export function makeHome(name: string, serialNumber: string, schedule: Schedule): Home {
  const seed = seedNamed(name);
  const home = new Home(serialNumber, seed.unit, schedule);
  const unit = unitDevice(seed.unit, idOf(`unit ${serialNumber}`), serialNumber);
  home.install(unit);
  home.deviceStates.set(unit.id, unitStates(seed.unit, home.configVersion));
  if (seed.untyped) home.endMove();
  home.home = { id: idOf(`home ${serialNumber}`), config: {} };
  // Has to stand before `furnish`, which fills in its `config`.
  home.homeSetup = { id: idOf(`setup ${serialNumber}`), config: {} };
  for (const product of makeProducts()) home.products.set(product.type, product);
  // An empty list counts too: "devices:0" still gets rooms, rules and members.
  if (seed.devices) furnish(home, seed);

  // The followers join a home that is already furnished. `tellOpenWindows` comes after them, so
  // that they hear of a door that was open from the beginning and the heating goes down.
  followClockChanges(home);
  followSetpoints(home);
  followHeating(home);
  followRules(home);
  followWindows(home);
  followWashing(home);
  home.tellOpenWindows();
  // Devices that wait to be found are not installed, and which ones there are depends on whether
  // the unit is a classic one.
  const waiting = waitingDevices(seed.unit.type === generalStatic.SHC_CLASSIC);
  home.undiscovered.push(...waiting.map((entry, index) => makeDevice(entry, `waiting ${index}`)));
  return home;
}
