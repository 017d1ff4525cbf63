/*
 * Serves the household: the home and its set-up, its members, who is there, and the phones paired
 * with members. State writes go through storeItem, which changes the stored state and returns the
 * same change as properties for the message to the app. Settings are instead announced through
 * configure. Pairing does both, since a member's phone is a device of the home that the member
 * record points to.
 */
import { deviceVocabulary } from '../../src/config/deviceVocabulary.ts';
import { endpoints } from '../../src/config/endpoints.ts';
import type { Member, StateMap } from '../../src/records/records.ts';
import { isOwner } from '../home/accounts.ts';
import { findIn, type Home } from '../home/home.ts';
import { memberOf } from '../home/members.ts';
import { managing, owning, type UserRequest } from '../home/world.ts';
import { Refusal } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';

const api = endpoints.serviceApiEndPoint;
const { internalStateId, internalStates } = deviceVocabulary;

/** A state item of a write: {name, type, constant {value}}. */
function storeItem(states: StateMap, item: any): Record<string, unknown> {
  // Checked before the write, as the name becomes the key in the state map.
  if (typeof item?.name !== 'string') throw new Refusal('requestContentInvalid', 'A state item needs a name');
  const value = item.constant?.value;
  // Changes the given map in place, so the caller must pass the map that the home really holds.
  states[item.name] = { value, lastChanged: new Date().toISOString() };
  return { [item.name]: value };
}

/**
 * Sends the whole member along with the changed states; pairing passes no states and uses it just
 * to announce the member.
 */
function memberChanged(home: Home, member: Member, properties: Record<string, unknown>): void {
  home.send({
    type: 'StateChanged',
    source: `/homes/member/${member.id}`,
    properties,
    data: { homeMembers: [member] },
  });
}

function setPairing(request: UserRequest, config: Record<string, unknown>): void {
  const { home, account } = request;
  const member = memberOf(home, account.accountName);
  const device = home.devices.get(member?.config.presenceDeviceId ?? '');
  // A member without a phone record is refused in the same way as somebody who is no member.
  if (!member || !device) throw new Refusal('entityNotFound', 'The account is no member of the household');
  // Merged, so the other settings of the phone stay and a pairing value goes away only when it is
  // overwritten.
  device.config = { ...device.config, ...config };
  home.configure({ homeMembers: [member], devices: [device] });
  memberChanged(home, member, {});
}

/** The household: its home, its people and who is there. */
export const householdApi: Record<string, Handler<UserRequest>> = {
  [`GET ${api.HOME_PATH}`]: ({ home }) => home.home,
  [`PUT ${api.HOME_PATH}/:id`]: managing(({ home, body }) => {
    // Only the config is taken from the body, and it replaces the old one as a whole; the id
    // stays.
    home.home = { ...home.home, config: body?.config ?? {} };
    home.configure({ home: home.home });
  }),
  [`GET ${api.HOME_SETUP_PATH}`]: ({ home }) => home.homeSetup,
  [`PUT ${api.HOME_SETUP_PATH}/:id`]: owning(({ home, body }) => {
    home.homeSetup = { ...home.homeSetup, config: body?.config ?? {} };
    // Stored at once but announced later, so a GET in between already gives the new set-up.
    home.schedule.after(400, () => home.configure({ homeSetups: [home.homeSetup] }));
  }),
  [`GET ${api.HOME_STATE_PATH}`]: ({ home }) => home.homeState,
  [`PUT ${api.HOME_STATE_PATH}`]: ({ home, body }) => {
    const properties = storeItem(home.homeState, body);
    // Back in automatic mode, presence follows the members again. If memberAtHome is "No", the
    // properties become mode "Auto" and somebodyAtHome "No", and the device below is switched to
    // false. Both changes travel in one message.
    if (properties.mode === 'Auto') {
      const found = { name: 'somebodyAtHome', constant: home.homeState.memberAtHome };
      Object.assign(properties, storeItem(home.homeState, found));
    }
    home.send({ type: 'StateChanged', source: `/homes/${home.home.id}`, properties });
    // The home screen shows the state "At home".
    const atHome = [...home.devices.values()].find(
      ({ tags }) => tags?.[internalStateId] === internalStates.homeAway,
    );
    // Writes that do not touch somebodyAtHome leave the device alone.
    if (atHome && properties.somebodyAtHome)
      home.operate(atHome.id, { value: properties.somebodyAtHome === 'Yes' });
  },
  // Whoever has left keeps their record, and finds it again when invited once more.
  [`GET ${api.MEMBER_PATH}`]: ({ home, world }) =>
    [...home.members.values()].filter(({ config }) => world.homeOf(config.accountName ?? '') === home),
  [`GET ${api.MEMBER_PATH}/states`]: ({ home }) =>
    [...home.memberStates].map(([id, state]) => ({ id, state })),
  [`GET ${api.MEMBER_PATH}/:id/state`]: ({ home, params }) => findIn(home.memberStates, params.id, 'member'),
  [`PUT ${api.MEMBER_PATH}/:id/state`]: ({ home, account, params, body }) => {
    const member = findIn(home.members, params.id, 'member');
    // Members may change their own state only, the owner that of everybody.
    if (member.config.accountName !== account.accountName && !isOwner(account)) {
      throw new Refusal('accessNotAllowed', 'This is somebody else');
    }
    const states = home.memberStates.get(member.id) ?? {};
    // Puts a newly made map in its place; without this the first state of a member would be lost.
    home.memberStates.set(member.id, states);
    memberChanged(home, member, storeItem(states, body));
  },
  [`PUT ${api.PAIR_DEVICE_PATH}`]: (request) => {
    const { deviceId, deviceInfo } = request.body ?? {};
    if (!deviceId) throw new Refusal('missingArgument', 'A phone needs an id');
    const pairedSince = new Date().toISOString();
    setPairing(request, { deviceId, deviceInfo, clientId: deviceId, pairedSince });
  },
  [`PUT ${api.UNPAIR_DEVICE_PATH}`]: (request) => {
    // Blank values have to be sent, because setPairing merges: keys left out would keep the old
    // phone paired.
    setPairing(request, { deviceId: '', clientId: '', deviceInfo: '', pairedSince: '' });
  },
};
