/*
 * Turns events of the home's central unit into promises that resolve with the confirming event or
 * reject with an error code. Every wait goes through `handleAsync`, which ties a handler, a
 * time-out and a watch on the stream together and lets go of all three when it settles.
 * Configuration waits look for an id in one of the event's lists, state waits for a name in its
 * source. Waits for a saved rule or device also recognise refusals, and the wait for a device's
 * inclusion can read the outcome from the home as well.
 */
import { isEqual } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import type { ErrorRecord } from '../../records/records.ts';
import { eventHandlerRegistry } from '../events/eventHandlerRegistry.ts';
import {
  getErrorOfDevice,
  getErrorOfInteraction,
  isEntityWithStatus,
  namesEntity,
} from '../events/eventPayloads.ts';
import { watchStream } from '../events/webSocketConnection.ts';
import type { WebSocketEvent } from '../events/webSocketEvent.ts';
import { entityCache } from '../storage/entityCache.ts';
import { getAllDeviceStates } from '../transport/homeOperations.ts';
import { expiry } from '../transport/promiseUtils.ts';
import { assure } from './assure.ts';
import { isShcQuorelOrVirtual } from './currentShc.ts';
import { getShc } from './shcDeviceHelpers.ts';

/**
 * Only the truthiness of the answer counts, so a test may hand on undefined or a text as it comes.
 */
type Test = (event: WebSocketEvent) => unknown;
/**
 * A record rejects the wait with just that record; undefined lets it go on.
 */
type ErrorTest = (event: WebSocketEvent) => ErrorRecord | undefined;

const DEFAULT_TIMEOUT = 120_000;
/**
 * Handlers are registered under the type in lower case, while `event.type` keeps its capitals, as
 * in the comparison with 'SaveConfigError' below.
 */
const CONFIGURATION = 'configurationchanged';
const { errorCodes } = staticConfig;

/**
 * The first event that the test accepts. Listens from the call on, so start it before the request it confirms. An event can
 * get lost, as in a pause of the phone: `assure` looks at what the home has then.
 */
export function handleAsync(
  type: string,
  accepts: Test,
  timeout: number,
  errorOf?: ErrorTest,
): Promise<WebSocketEvent> {
  const wait = new Promise<WebSocketEvent>((resolve, reject) => {
    // Runs before each settlement, so nothing stays registered. It uses constants that are
    // declared further down, so it must not be called while the promise is still being set up.
    const end = () => {
      cancelExpiry();
      eventHandlerRegistry.removeHandler(type, handler);
      stopWatching();
    };
    const stopWatching = watchStream();
    const handler = (event: WebSocketEvent) => {
      // Acceptance comes first: an event that both confirms and reports an error counts as a
      // success.
      if (accepts(event)) {
        end();
        return resolve(event);
      }
      const error = errorOf?.(event);
      if (!error) return;
      end();
      reject(error);
    };
    const giveUp = () => {
      end();
      reject({ errorcode: errorCodes.serviceTimeout, description: `Timeout of ${timeout}ms reached` });
    };
    const cancelExpiry = expiry(giveUp, timeout);
    eventHandlerRegistry.registerHandler(type, handler);
  });
  // Callers may have given up on it: its failure must not surface as an uncaught one.
  wait.catch(() => {});
  return wait;
}

/** A classic unit reports a refused configuration with an event of its own, which can only end the wait. */
function waitForSavedConfig(accepts: Test, timeout: number, errorOf: ErrorTest): Promise<WebSocketEvent> {
  // Both listeners get `errorOf`, as a refusal can also arrive as ConfigurationChanged. Whichever
  // settles first decides the outcome; the other keeps its handler until an event of its own or
  // its time-out.
  const saved = handleAsync(CONFIGURATION, accepts, timeout, errorOf);
  if (isShcQuorelOrVirtual()) return saved;
  const refused = handleAsync('saveconfigerror', () => false, timeout, errorOf);
  const outcome = Promise.race([saved, refused]);
  // The race is a promise of its own, which the silent catch in `handleAsync` does not cover.
  outcome.catch(() => {});
  return outcome;
}

const waitForListed =
  (list: string) =>
  (id: string, timeout: number = DEFAULT_TIMEOUT) =>
    handleAsync(CONFIGURATION, (event) => isEntityWithStatus(event, list, id), timeout);

/**
 * Deleted rules and devices come in the same list, so this wait and the next are one test by id.
 */
export const waitForInteractionDeleted = waitForListed('deleted');
export const waitForDeviceDeleted = waitForListed('deleted');
export const waitForHomeSetupConfigChange = waitForListed('homeSetups');
export const waitForCapabilityUpdated = waitForListed('capabilities');

export function waitForInteractionUpdated(id: string, timeout = DEFAULT_TIMEOUT): Promise<WebSocketEvent> {
  return waitForSavedConfig(
    (event) => isEntityWithStatus(event, 'interactions', id),
    timeout,
    (event) => {
      const description = getErrorOfInteraction(event, id);
      // Undefined when the event refuses nothing or another rule: the wait then goes on.
      return description ? { errorcode: errorCodes.invalidInteraction, description } : undefined;
    },
  );
}

export function waitForDeviceUpdated(id: string, timeout = DEFAULT_TIMEOUT): Promise<WebSocketEvent> {
  // Stands in for the details when a refusal names nothing, in the shape that callers get for a
  // named device.
  const invalidKey = { id, entityType: 'BaseDevice', errorCode: 'InvalidDeviceKey', errorParameters: [] };
  return waitForSavedConfig(
    (event) => isEntityWithStatus(event, 'devices', id),
    timeout,
    (event) => {
      // A refusal that names some entity is left to whoever waits for that one. One that names
      // none, such as an unreadable entry, is taken for this device, but only if
      // `getErrorOfDevice` finds nothing better.
      const isUnnamed = event.type === 'SaveConfigError' && !namesEntity(event);
      const data = getErrorOfDevice(event, id) ?? (isUnnamed ? invalidKey : undefined);
      return data && { errorcode: errorCodes.missingArgument, data };
    },
  );
}

export function waitForShcConfigChange(timeout = 60_000): Promise<WebSocketEvent> {
  // Looks the unit up at each event instead of once at the start, so one that becomes known during
  // the wait still counts. While there is none, no event is accepted.
  const isShcListed = (event: WebSocketEvent) => {
    const shc = getShc();
    return shc && isEntityWithStatus(event, 'devices', shc.id);
  };
  return handleAsync(CONFIGURATION, isShcListed, timeout);
}

/** The source is "/device/{id}" or "/product/{type}". */
const waitForState = (name: string, accepts: Test, timeout: number) =>
  handleAsync('statechanged', (event) => event.source?.split('/').includes(name) && accepts(event), timeout);

export const waitForProvisioning = (type: string, timeout: number = DEFAULT_TIMEOUT) =>
  waitForState(
    type,
    // Flags arrive as truth values or as texts.
    ({ properties }) => properties?.activeOnShc && properties.activeOnShc !== 'False',
    timeout,
  );

/**
 * Any state event whose source names the product ends this wait, whatever its properties say.
 */
export const waitForRemoval = (type: string, timeout: number = DEFAULT_TIMEOUT) =>
  waitForState(type, () => true, timeout);

/** Whether a device could be included. */
export async function waitForDeviceState(
  deviceId: string,
  timeout: number = DEFAULT_TIMEOUT,
): Promise<WebSocketEvent> {
  // Other values, such as 'Pending', are steps on the way and leave the wait open.
  const isOutcome = (value: unknown) => value === 'Included' || value === 'InclusionFailed';
  // An earlier try has left its own outcome.
  const before = entityCache.deviceConfigs.get(deviceId)?.deviceInclusionState;
  // Starts listening before the first read, so that an outcome arriving in between is not missed.
  const told = waitForState(
    deviceId,
    ({ properties }) => isOutcome(properties?.deviceInclusionState),
    timeout,
  );
  const states = await assure({
    // Nothing to send: the request is the caller's own.
    send: async () => {},
    told,
    read: async () => (await getAllDeviceStates()).find(({ id }) => id === deviceId)?.state,
    // Compares the whole record, not just its value. A second 'InclusionFailed' from 10:05 differs
    // from the one of 10:00 and counts; by value alone it would look like the old one. With
    // nothing remembered, any outcome counts.
    isIn: (now) => {
      const present = now?.deviceInclusionState;
      return isOutcome(present?.value) && !isEqual(present, before);
    },
  });
  // A state that was read is wrapped as an event with this single property, so callers can treat
  // both ways alike. Otherwise `told` gives its event or its rejection.
  return states ? { properties: { deviceInclusionState: states.deviceInclusionState!.value } } : told;
}

/**
 * Strict comparison: a text such as 'True' does not match here, unlike in `waitForProvisioning`.
 */
export const waitForControllerConnectivityChanged = (connected: boolean, timeout = 300_000) =>
  handleAsync(
    'controllerconnectivitychanged',
    ({ properties }) => properties?.isConnected === connected,
    timeout,
  );
