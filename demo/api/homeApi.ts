/*
 * Serves the unit's status and the devices, capabilities, rooms, rules and actions of a home.
 * Reads take records straight from the maps of the home, while writes first change the map and
 * then tell the home through configure or the functions for inclusion. Rooms and rules share one
 * set of handlers, made by records. The wrappers online, configuring and acting stand around those
 * handlers that depend on them; plain handlers, such as the status, do without.
 */
import { endpoints } from '../../src/config/endpoints.ts';
import type { Device, Location } from '../../src/records/records.ts';
import type { InteractionDto } from '../../src/records/ruleRecords.ts';
import { runAction } from '../home/actions.ts';
import { findIn, type Home } from '../home/home.ts';
import { changeDevice, checkPinAgain, includeDevice, refuseWrite, removeDevice } from '../home/inclusion.ts';
import { acting, configuring, online, type UserRequest } from '../home/world.ts';
import { Refusal } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';

const api = endpoints.serviceApiEndPoint;

/**
 * Turns a map into a list, as the id is only the key there and would be lost in the answer.
 */
const statesOf = (map: Home['deviceStates']) => [...map].map(([id, state]) => ({ id, state }));

function capabilityStates({ home }: UserRequest) {
  // A unit can be reached and still not answer for its states, so this is checked on top of
  // online.
  if (!home.answering) throw new Refusal('statesNotAvailable', 'The unit cannot serve states yet');
  return statesOf(home.capabilityStates);
}

/**
 * New records come with an id chosen by the sender, which becomes the key in the map. An empty one
 * or one that is no text is refused before anything is stored.
 */
function requireId(body: any): void {
  if (typeof body?.id !== 'string' || !body.id) throw new Refusal('requestContentInvalid', 'No id given');
}

/** Reading and writing of the two kinds that the app sends whole. */
function records(list: 'locations' | 'interactions', entityType?: string) {
  // Creates or replaces: the body is stored whole, so a field that was not sent is gone
  // afterwards.
  const put = ({ home, body }: UserRequest) => {
    requireId(body);
    // Ends without storing or announcing anything, and without an error thrown from here.
    if (entityType && refuseWrite(home, entityType, body.id)) return;
    const record = body as Location & InteractionDto;
    home[list].set(record.id, record);
    home.configure({ [list]: [record] });
  };
  return {
    getAll: ({ home }: UserRequest) => [...home[list].values()],
    post: configuring(put),
    put: configuring((request) => {
      // Called for its check alone, as the result is unused: a PUT changes what exists, and only a
      // POST may create.
      findIn<unknown>(request.home[list], request.params.id, list);
      // The id of the path wins over one in the body, so a record cannot be stored under another
      // key than the one just checked.
      request.body = { ...request.body, id: request.params.id };
      put(request);
    }),
    remove: configuring(({ home, params }) => home.remove(list, params.id)),
  };
}

const locations = records('locations');
/**
 * Rules name an entity type and so pass through refuseWrite; rooms name none and skip it.
 */
const interactions = records('interactions', 'Interaction');

function putDevice({ home, params, body }: UserRequest): void {
  const device = findIn(home.devices, params.id, 'device');
  // The volatile part is split off so that it is not stored with the device; it only goes to
  // checkPinAgain.
  const { volatile, ...sent } = body as Device;
  const isUnit = device === home.unitDevice;
  // The unit's own device is exempt, so its settings can be changed even where other devices would
  // be refused.
  if (!isUnit && refuseWrite(home, 'LogicalDevice', device.id)) return;
  // The app sends only the changed settings of a unit.
  const config = isUnit ? { ...device.config, ...sent.config } : sent.config;
  // A device that has left its room is sent without one.
  changeDevice(home, device, { ...device, location: undefined, ...sent, id: device.id, config });
  // Comes after the change, so the check meets a device that has its new settings.
  checkPinAgain(home, device, volatile);
}

function putCapability({ home, params, body }: UserRequest): void {
  // Merged over the stored record, so fields that were not sent stay. The id stands last and
  // cannot be changed by the body.
  const capability = { ...findIn(home.capabilities, params.id, 'capability'), ...body, id: params.id };
  home.capabilities.set(params.id, capability);
  home.configure({ capabilities: [capability] });
}

/** Status, devices, capabilities, rooms, rules and actions. */
export const homeApi: Record<string, Handler<UserRequest>> = {
  // Not wrapped in online, because connected is itself part of the answer.
  [`GET ${api.STATUS_PATH}`]: ({ home }) => ({
    gateway: {
      connected: home.connected,
      configVersion: home.configVersion,
      appVersion: home.unit.appVersion,
      controllerType: home.unit.controllerType,
    },
  }),

  [`GET ${api.DEVICE_PATH}`]: ({ home }) => [...home.devices.values()],
  [`GET ${api.DEVICE_PATH}/:id`]: ({ home, params }) => findIn(home.devices, params.id, 'device'),
  [`POST ${api.DEVICE_PATH}`]: configuring(({ home, body }) => {
    requireId(body);
    includeDevice(home, body);
  }),
  [`PUT ${api.DEVICE_PATH}/:id`]: configuring(putDevice),
  [`DELETE ${api.DEVICE_PATH}/:id`]: configuring(({ home, params }) => removeDevice(home, params.id)),
  [`GET ${api.DEVICE_PATH}/states`]: online(({ home }) => statesOf(home.deviceStates)),
  [`GET ${api.DEVICE_PATH}/:id/${api.CAPABILITY_STATE_PATH}`]: online(({ home, params }) => {
    // Without this check an unknown device would look like one that has no capabilities.
    findIn(home.devices, params.id, 'device');
    // Capabilities point to their device by link, so the id has to be written as "/device/…" for
    // the comparison.
    return [...home.capabilities.values()]
      .filter(({ device }) => device === `/device/${params.id}`)
      .map(({ id, type }) => ({ id, type, state: home.capabilityStates.get(id) }));
  }),

  [`GET ${api.CAPABILITY_PATH}`]: online(({ home }) => [...home.capabilities.values()]),
  [`GET ${api.CAPABILITY_STATES_PATH}`]: online(capabilityStates),
  [`GET ${api.CAPABILITY_PATH}/:id`]: online(({ home, params }) =>
    findIn(home.capabilities, params.id, 'capability'),
  ),
  [`GET ${api.CAPABILITY_PATH}/:id/state`]: online(({ home, params }) =>
    findIn(home.capabilityStates, params.id, 'capability'),
  ),
  [`PUT ${api.CAPABILITY_PATH}/:id`]: configuring(putCapability),

  [`GET ${api.LOCATION_PATH}`]: locations.getAll,
  [`GET ${api.LOCATION_PATH}/:id`]: ({ home, params }) => findIn(home.locations, params.id, 'room'),
  [`POST ${api.LOCATION_PATH}`]: locations.post,
  [`PUT ${api.LOCATION_PATH}/:id`]: locations.put,
  [`DELETE ${api.LOCATION_PATH}/:id`]: locations.remove,

  [`GET ${api.SCENARIO_PATH}`]: interactions.getAll,
  [`GET ${api.SCENARIO_PATH}/:id`]: ({ home, params }) => findIn(home.interactions, params.id, 'rule set'),
  [`POST ${api.SCENARIO_PATH}`]: interactions.post,
  [`PUT ${api.SCENARIO_PATH}/:id`]: interactions.put,
  [`DELETE ${api.SCENARIO_PATH}/:id`]: interactions.remove,

  [`POST ${api.ACTION_PATH}`]: acting(({ home, body }) => runAction(home, body)),
};
