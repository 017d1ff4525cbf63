// All operations are @public: the back end offers them, whether the app asks for them or not.
import { staticConfig } from '../../config/staticConfig.ts';
import {
  answerOf,
  answersOf,
  readCapability,
  readDevice,
  readEntityState,
  readHash,
  readInteraction,
  readLocation,
  readMessage,
  readProduct,
  readStates,
  record,
  text,
} from '../../records/readRecords.ts';
import type { Capability, Device, Location, StateMap } from '../../records/records.ts';
import type { ActionDto, InteractionDto } from '../../records/ruleRecords.ts';
import type { CallerOptions } from './requestLayer.ts';
import { api, entity, formQuery, join, type Options } from './servers.ts';

/**
 * For the two actions at the end that set their own limit. Other calls take the caller's time-out
 * or the default of the request layer.
 */
const { MEDIUM_TIMEOUT } = staticConfig.generalStatic;
const API = staticConfig.endpoints.serviceApiEndPoint;
/**
 * Needed for one path only, in getAllCapabilityStatesByDevice.
 */
const DATA = staticConfig.endpoints.serviceDataEndPoint;

export interface ControllerStatus {
  gateway: { connected: boolean; configVersion?: number; appVersion?: string; controllerType?: string };
}
/**
 * Readers are named for the two text fields only; connected and configVersion have none here.
 */
const readStatus = record<ControllerStatus>({
  gateway: record<ControllerStatus['gateway']>({ appVersion: text, controllerType: text }),
});
/** `properties` holds the result of an action that asks for data. */
export type ActionAnswer = Record<string, any>;

/**
 * The options go through to the request as they are, so a caller can set its own time-out or
 * `stop`.
 */
export const getControllerStatus = (options?: CallerOptions) =>
  api.ask('GET', API.STATUS_PATH, undefined, options).then(answerOf(readStatus));

/**
 * Reads a record that is to be changed, with a change that is still on its way; or `asStored`, to learn whether that has
 * arrived.
 */
const one =
  <T extends object>(collection: string, read: (answer: unknown) => T | undefined) =>
  (id: string, asStored = false): Promise<T> => {
    // Both ways of reading share this address: fetchDevice('d1') and fetchDevice('d1', true) each
    // ask for /api/v1/device/d1.
    const path = entity(collection, id);
    // Only api.latest takes a pending change into account. To edit its result is right, but as
    // proof that a change was stored it would mislead; the plain GET serves for that.
    return (asStored ? api.ask('GET', path) : api.latest(path)).then(answerOf(read));
  };

// Devices
export const getAllDevices = () => api.ask('GET', API.DEVICE_PATH).then(answersOf(readDevice));
export const fetchDevice = one(API.DEVICE_PATH, readDevice);
/**
 * Sent with `tell`, which expects no answer to read, unlike `ask`. Whoever needs the stored record
 * has to fetch it.
 */
export const postDevice = (device: Device) => api.tell('POST', API.DEVICE_PATH, device);
/**
 * The id within the record chooses the address, and the whole record is the body.
 */
export const putDevice = (device: Device, options?: Options) =>
  api.tell('PUT', entity(API.DEVICE_PATH, device.id), device, options);
/**
 * An empty id sends nothing and rejects with missingArgument. Otherwise the address would shrink
 * to that of the whole collection.
 */
export const deleteDevice = (id: string) => api.tell('DELETE', entity(API.DEVICE_PATH, id));
export const getAllDeviceStates = () =>
  api.ask('GET', `${API.DEVICE_PATH}/states`).then(answersOf(readEntityState));
/**
 * The singular path for one device, /device/d1/state, gives its states; the plural /device/states
 * above gives a list with one record per entity.
 */
export const getDeviceState = (id: string) =>
  api.ask('GET', entity(API.DEVICE_PATH, id, 'state')).then(answerOf(readStates));

// Capabilities
export const getAllCapabilities = () => api.ask('GET', API.CAPABILITY_PATH).then(answersOf(readCapability));
export const fetchCapability = one(API.CAPABILITY_PATH, readCapability);
export const putCapability = (capability: Capability) =>
  api.tell('PUT', entity(API.CAPABILITY_PATH, capability.id), capability);
/**
 * The answer is handed on as it comes, without a reader. The id isn't sent; it is put beside the
 * data so that the caller knows which capability it belongs to. A failed request rejects the
 * whole.
 */
export const getConfigMetadata = async (path: string, capabilityId: string) => ({
  configData: await api.ask('GET', path),
  capabilityId,
});
export const getCapabilityState = (id?: string): Promise<StateMap> =>
  id
    ? api.ask('GET', entity(API.CAPABILITY_PATH, id, 'state')).then(answerOf(readStates))
    : api.ask('GET', API.CAPABILITY_PATH);
/** The polls of a restarting unit set `stop`: they repeat the call themselves. */
export const getAllCapabilityStates = (stop?: boolean) =>
  api.ask('GET', API.CAPABILITY_STATES_PATH, undefined, { stop }).then(answersOf(readEntityState));
/**
 * The device path comes from the data table, yet the call goes through `api`: 'd1' leads to
 * /api/v1/device/d1/capability/state.
 */
export const getAllCapabilityStatesByDevice = (deviceId: string) =>
  api
    .ask('GET', entity(DATA.DEVICE_PATH, deviceId, API.CAPABILITY_STATE_PATH))
    .then(answersOf(readEntityState));

// Rooms
export const getAllLocations = () => api.ask('GET', API.LOCATION_PATH).then(answersOf(readLocation));
export const fetchLocation = one(API.LOCATION_PATH, readLocation);
export const postLocation = (location: Location) => api.tell('POST', API.LOCATION_PATH, location);
/**
 * Like putDevice, it takes its target from the record, so the id must be that of the stored room.
 */
export const putLocation = (location: Location) =>
  api.tell('PUT', entity(API.LOCATION_PATH, location.id), location);
export const deleteLocation = (id: string) => api.tell('DELETE', entity(API.LOCATION_PATH, id));

// Rules
export const getAllScenarios = () => api.ask('GET', API.SCENARIO_PATH).then(answersOf(readInteraction));
/**
 * Made by `one` like the fetch functions, despite its name: it takes `asStored`, too, and without
 * it includes a change still on its way.
 */
export const getScenarioById = one(API.SCENARIO_PATH, readInteraction);
export const postScenario = (rule: InteractionDto) => api.tell('POST', API.SCENARIO_PATH, rule);
export const putScenario = (rule: InteractionDto) =>
  api.tell('PUT', entity(API.SCENARIO_PATH, rule.id), rule);
export const deleteScenario = (id: string) => api.tell('DELETE', entity(API.SCENARIO_PATH, id));

// Messages
export const getAllMessages = () => api.ask('GET', API.MESSAGE_PATH).then(answersOf(readMessage));
/**
 * The unit does the filtering, by the query for read = false. The answer is a list as in
 * getAllMessages and needs the same reader.
 */
export const getAllUnreadMessages = () =>
  api.ask('GET', `${API.MESSAGE_PATH}/?tkey=read&tval=false`).then(answersOf(readMessage));
/**
 * Not made by `one`: it is a plain GET and has no `asStored`.
 */
export const getMessage = (id: string) =>
  api.ask('GET', entity(API.MESSAGE_PATH, id)).then(answerOf(readMessage));
/** `changes` is JSON text. */
export const putMessage = (changes: string, id: string, timeout?: number) =>
  api.tell('PUT', entity(API.MESSAGE_PATH, id), changes, { timeout, isSilent: true });
/**
 * The id must not be empty, since the address without it is the one that deleteAllMessages uses.
 * Such a call rejects before anything is sent.
 */
export const deleteMessage = (id: string) => api.tell('DELETE', entity(API.MESSAGE_PATH, id));
/**
 * The bare collection address stands for every message.
 */
export const deleteAllMessages = () => api.tell('DELETE', API.MESSAGE_PATH);

// Products: add-ins, drivers and services, named by their type
export const getAvailableProducts = (Provisioned?: boolean, IsService?: boolean, ProductKind?: string) =>
  api
    .ask('GET', API.PRODUCT_PATH + formQuery({ Provisioned, IsService, ProductKind }))
    .then(answersOf(readProduct));
/** A list of one or none. */
export const fetchProduct = (type: string) =>
  api.ask('GET', entity(API.PRODUCT_PATH, type)).then(answersOf(readProduct));
/**
 * One hash for the whole product list, not for a single product.
 */
export const getProductHash = () => api.ask('GET', `${API.PRODUCT_PATH}/hash`).then(answerOf(readHash));
/**
 * A GET that has the unit do something, so it goes out with `tell` and no product comes back.
 * 'a.ORX' leads to /api/v1/product/provision/a.ORX; an empty type is rejected unsent.
 */
export const provisionProduct = (type: string) =>
  api.tell('GET', entity(`${API.PRODUCT_PATH}/${API.PROVISION_PRODUCT_PATH}`, type));
export const activateProduct = (type: string) =>
  api.tell('GET', entity(`${API.PRODUCT_PATH}/${API.ACTIVATE_PATH}`, type));
export const deActivateProduct = (type: string) =>
  api.tell('GET', entity(`${API.PRODUCT_PATH}/${API.DEACTIVATE_PATH}`, type));
/** Every product without a type. */
export const updateSHCWithNewVersionOfProduct = (type?: string) =>
  api.tell('GET', join(API.PRODUCT_PATH, API.UPDATE_PATH, type));
/**
 * The path names the removal as well as the method does: DELETE /api/v1/product/remove/a.ORX.
 */
export const removeProduct = (type: string) =>
  api.tell('DELETE', entity(`${API.PRODUCT_PATH}/${API.REMOVE_PATH}`, type));

// Actions. Text arguments are action records as JSON
export const postWriteAction = (action: string, timeout?: number) =>
  api.ask<ActionAnswer>('POST', API.ACTION_PATH, action, { timeout });
/** The same request, for actions that ask the unit for data. */
export const postReadAction = postWriteAction;
/**
 * Takes the action as a record, where postWriteAction takes JSON text; the body sent is the same.
 * The caller may pass all options here, not just a time-out.
 */
export const postAction = (action: ActionDto, options?: Options) =>
  api.ask<ActionAnswer>('POST', API.ACTION_PATH, action, options);
export const postTriggerRule = postAction;
/**
 * Expects no answer, so success says only that the request was accepted, not what was found.
 */
export const postDeviceDiscoveryAction = (action: ActionDto) =>
  api.tell('POST', API.ACTION_PATH, action, { timeout: MEDIUM_TIMEOUT });
/**
 * Has the same time limit as the discovery, but uses `ask`, because the caller needs the data in
 * the answer.
 */
export const takeSnapshotFromCamera = (action: ActionDto) =>
  api.ask<ActionAnswer>('POST', API.ACTION_PATH, action, { timeout: MEDIUM_TIMEOUT, isSilent: true });
