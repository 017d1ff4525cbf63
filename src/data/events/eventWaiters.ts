import { cloneDeep, isEqual } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import type { ErrorRecord, StateMap } from '../../records/records.ts';
import { isShcQuorelOrVirtual } from '../domain/currentShc.ts';
import { getShc } from '../domain/shcDeviceHelpers.ts';
import { entityCache } from '../storage/entityCache.ts';
import { listenTo } from '../stores/actionSet.ts';
import { systemActions } from '../stores/actionSets.ts';
import { askBriefly } from '../transport/askBriefly.ts';
import { getDeviceState } from '../transport/homeOperations.ts';
import { expiry } from '../transport/promiseUtils.ts';
import { eventHandlerRegistry } from './eventHandlerRegistry.ts';
import {
  getErrorOfDevice,
  getErrorOfInteraction,
  getHomeSource,
  isEntityWithStatus,
  namesEntity,
} from './eventPayloads.ts';
import { watchStream } from './webSocketConnection.ts';
import type { WebSocketEvent } from './webSocketEvent.ts';

type Test = (event: WebSocketEvent) => unknown;
type ErrorTest = (event: WebSocketEvent) => ErrorRecord | undefined;

const DEFAULT_TIMEOUT = 120_000;
const CONFIGURATION = 'configurationchanged';
const { errorCodes, generalStatic } = staticConfig;

/**
 * The first event that the test accepts. Listens from the call on, so start it before the request it confirms. What
 * happens while the phone is paused or offline comes without an event: `isLoaded` looks for it in the home that is loaded
 * again.
 */
export function handleAsync(
  type: string,
  accepts: Test,
  timeout: number,
  errorOf?: ErrorTest,
  isLoaded?: () => boolean,
): Promise<WebSocketEvent> {
  const wait = new Promise<WebSocketEvent>((resolve, reject) => {
    const end = () => {
      cancelExpiry();
      eventHandlerRegistry.removeHandler(type, handler);
      stopListening();
      stopWatching();
    };
    const onInitialized = () => {
      if (!isLoaded?.()) return;
      end();
      resolve({});
    };
    const stopListening = listenTo({ onInitialized }, systemActions);
    const stopWatching = watchStream();
    const handler = (event: WebSocketEvent) => {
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
    const cancelExpiry = expiry(giveUp, timeout, isLoaded && generalStatic.MEDIUM_TIMEOUT);
    eventHandlerRegistry.registerHandler(type, handler);
  });
  // Callers may have given up on it: its failure must not surface as an uncaught one.
  wait.catch(() => {});
  return wait;
}

/** A classic unit reports a refused configuration with an event of its own, which can only end the wait. */
function waitForSavedConfig(
  accepts: Test,
  timeout: number,
  errorOf: ErrorTest,
  isLoaded?: () => boolean,
): Promise<WebSocketEvent> {
  const saved = handleAsync(CONFIGURATION, accepts, timeout, errorOf, isLoaded);
  if (isShcQuorelOrVirtual()) return saved;
  const refused = handleAsync('saveconfigerror', () => false, timeout, errorOf, isLoaded);
  const outcome = Promise.race([saved, refused]);
  outcome.catch(() => {});
  return outcome;
}

const { capabilityConfigs, devices, homeSetup, products, scenarios } = entityCache;

/** Whether the record is another one than at the call. */
function isChanged(read: () => unknown): () => boolean {
  const before = cloneDeep(read());
  return () => !isEqual(read(), before);
}

const waitForListed =
  (list: string, loadedTestFor: (id: string) => () => boolean) =>
  (id: string, timeout: number = DEFAULT_TIMEOUT) =>
    handleAsync(
      CONFIGURATION,
      (event) => isEntityWithStatus(event, list, id),
      timeout,
      undefined,
      loadedTestFor(id),
    );

export const waitForInteractionDeleted = waitForListed('deleted', (id) => () => !scenarios.has(id));
export const waitForDeviceDeleted = waitForListed('deleted', (id) => () => !devices.has(id));
export const waitForHomeSetupConfigChange = waitForListed('homeSetups', () =>
  isChanged(() => homeSetup.get()),
);
/** The cache already holds the settings that are being saved: loaded again, they must be the same. */
export const waitForCapabilityUpdated = waitForListed('capabilities', (id) => {
  const isOther = isChanged(() => capabilityConfigs.first(({ capabilityId }) => capabilityId === id)?.config);
  return () => !isOther();
});

export function waitForInteractionUpdated(id: string, timeout = DEFAULT_TIMEOUT): Promise<WebSocketEvent> {
  return waitForSavedConfig(
    (event) => isEntityWithStatus(event, 'interactions', id),
    timeout,
    (event) => {
      const description = getErrorOfInteraction(event, id);
      return description ? { errorcode: errorCodes.invalidInteraction, description } : undefined;
    },
  );
}

export function waitForDeviceUpdated(id: string, timeout = DEFAULT_TIMEOUT): Promise<WebSocketEvent> {
  const invalidKey = { id, entityType: 'BaseDevice', errorCode: 'InvalidDeviceKey', errorParameters: [] };
  return waitForSavedConfig(
    (event) => isEntityWithStatus(event, 'devices', id),
    timeout,
    (event) => {
      const isUnnamed = event.type === 'SaveConfigError' && !namesEntity(event);
      const data = getErrorOfDevice(event, id) ?? (isUnnamed ? invalidKey : undefined);
      return data && { errorcode: errorCodes.missingArgument, data };
    },
    isChanged(() => devices.get(id)),
  );
}

export function waitForShcConfigChange(timeout = 60_000): Promise<WebSocketEvent> {
  const isShcListed = (event: WebSocketEvent) => {
    const shc = getShc();
    return shc && isEntityWithStatus(event, 'devices', shc.id);
  };
  return handleAsync(CONFIGURATION, isShcListed, timeout, undefined, isChanged(getShc));
}

/** The source is "/device/{id}" or "/product/{type}". */
const waitForState = (name: string, accepts: Test, timeout: number, isLoaded?: () => boolean) =>
  handleAsync(
    'statechanged',
    (event) => event.source?.split('/').includes(name) && accepts(event),
    timeout,
    undefined,
    isLoaded,
  );

const isProvisioningChanged = (type: string) =>
  isChanged(() => products.first((product) => product.type === type)?.provisioned);

export const waitForProvisioning = (type: string, timeout: number = DEFAULT_TIMEOUT) =>
  waitForState(
    type,
    // Flags arrive as truth values or as texts.
    ({ properties }) => properties?.activeOnShc && properties.activeOnShc !== 'False',
    timeout,
    isProvisioningChanged(type),
  );

export const waitForRemoval = (type: string, timeout: number = DEFAULT_TIMEOUT) =>
  waitForState(type, () => true, timeout, isProvisioningChanged(type));

/**
 * Whether a device could be included. What the unit decides while the phone is paused comes without an event: the states
 * that are loaded again tell it, too, and a wait that ends with the pause asks for it.
 */
export async function waitForDeviceState(
  deviceId: string,
  timeout: number = DEFAULT_TIMEOUT,
): Promise<WebSocketEvent> {
  const isOutcome = (value: unknown) => value === 'Included' || value === 'InclusionFailed';
  // An earlier try has left its own outcome.
  const before = entityCache.deviceConfigs.get(deviceId)?.deviceInclusionState;
  const newsIn = (states?: StateMap): WebSocketEvent | undefined => {
    const present = states?.deviceInclusionState;
    if (!isOutcome(present?.value) || isEqual(present, before)) return undefined;
    return { properties: { deviceInclusionState: present?.value } };
  };

  const loaded = Promise.withResolvers<WebSocketEvent>();
  const onSetDeviceStates = (all: { id: string; state: StateMap }[]) => {
    const news = newsIn(all.find(({ id }) => id === deviceId)?.state);
    if (news) loaded.resolve(news);
  };
  const stopListening = listenTo({ onSetDeviceStates }, systemActions);
  const told = waitForState(
    deviceId,
    ({ properties }) => isOutcome(properties?.deviceInclusionState),
    timeout,
  );
  try {
    return await Promise.race([told, loaded.promise]);
  } catch (error) {
    const news = newsIn(await askBriefly(getDeviceState(deviceId)));
    if (news) return news;
    throw error;
  } finally {
    stopListening();
  }
}

export const waitForMemberUpdated = (id: string, timeout: number = DEFAULT_TIMEOUT) =>
  handleAsync(
    'statechanged',
    (event) => getHomeSource(event.source) === id && isEntityWithStatus(event, 'homeMembers', id),
    timeout,
  );

export const waitForControllerConnectivityChanged = (connected: boolean, timeout = 300_000) =>
  handleAsync(
    'controllerconnectivitychanged',
    ({ properties }) => properties?.isConnected === connected,
    timeout,
  );
