/*
 * Fills a home with its people: each gets a presence device, a member record that points to it,
 * and states with a time. The home's own states are set afterwards, because they name the first of
 * these members as their trigger.
 */
import type { Member, StateMap } from '../../src/records/records.ts';
import { idOf } from './chance.ts';
import type { Home } from './home.ts';
import { makeDevice, makeDeviceStates } from './newDevice.ts';
import { longAgo } from './signals.ts';

const presenceUid = 'Presence.ORX.PresenceDevice.1.0';

const household = [
  {
    accountName: 'anna.berg',
    name: 'Anna',
    role: 'Owner',
    phone: { deviceId: 'phone-of-anna', clientId: 'phone-of-anna', deviceInfo: 'Nordlicht 7' },
    states: { active: true, memberLocation: 1 },
  },
  {
    accountName: 'ben.berg',
    name: 'Ben',
    role: 'Friend',
    phone: { deviceId: 'phone-of-ben', clientId: 'phone-of-ben', deviceInfo: 'Nordlicht 6 Mini' },
    states: { active: true, memberLocation: 4 },
  },
  {
    accountName: 'clara.voss',
    name: 'Clara',
    role: 'Friend',
    phone: {},
    states: { active: false, memberLocation: 4 },
  },
];

function statesOf(values: Record<string, unknown>): StateMap {
  // The values of one call share one time, which lies longAgo milliseconds back.
  const lastChanged = new Date(Date.now() - longAgo).toISOString();
  return Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { value, lastChanged }]));
}

/** The people of the home, each with a phone that tells where they are. */
export function addMembers(home: Home): void {
  const ids = household.map(({ accountName, name, role, phone, states }) => {
    const id = idOf(`member ${accountName}`);
    // An empty phone, such as Clara's, gets no pairedSince either, so her presence device carries
    // no trace of a pairing.
    const config = 'deviceId' in phone ? { ...phone, pairedSince: '2025-05-02T16:40:00.000Z' } : phone;
    const device = makeDevice({ uid: presenceUid, name, config }, `presence ${accountName}`);
    home.install(device);
    home.deviceStates.set(device.id, makeDeviceStates(device));
    // This id is the link between a person and the presence device; the location itself is kept in
    // memberStates, not among the device's states.
    home.members.set(id, { id, config: { accountName, role, name, presenceDeviceId: device.id } });
    // Nobody comes or goes just now.
    home.memberStates.set(id, statesOf({ ...states, direction: 'Unknown' }));
    return id;
  });
  home.home.config = { resetTimeForDay: '06:00', resetTimeForNight: '22:00', timeOfDay: 'Day' };
  // The trigger happened ten minutes ago according to its value, while lastChanged of each entry,
  // this one included, is longAgo. The ids keep the order of the household, so the trigger is
  // Anna.
  home.homeState = statesOf({
    mode: 'Auto',
    somebodyAtHome: 'Yes',
    memberAtHome: 'Yes',
    deviceActivityDetected: 'Yes',
    triggerEntityType: 'Member',
    triggerEntityId: ids[0],
    triggerEntityTime: new Date(Date.now() - 600_000).toISOString(),
  });
}

/**
 * The records are keyed by id, so a name has to be searched for; undefined if nobody has it.
 */
export const memberOf = (home: Home, accountName: string): Member | undefined =>
  [...home.members.values()].find(({ config }) => config.accountName === accountName);
