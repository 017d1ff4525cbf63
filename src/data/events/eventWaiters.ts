import { staticConfig } from '../../config/staticConfig.ts';
import type { ErrorRecord } from '../../records/records.ts';
import { isShcQuorelOrVirtual } from '../domain/currentShc.ts';
import { getShc } from '../domain/shcDeviceHelpers.ts';
import { eventHandlerRegistry } from './eventHandlerRegistry.ts';
import {
  getErrorOfDevice,
  getErrorOfInteraction,
  getHomeSource,
  isEntityWithStatus,
} from './eventPayloads.ts';
import type { WebSocketEvent } from './webSocketEvent.ts';

type Test = (event: WebSocketEvent) => unknown;
type ErrorTest = (event: WebSocketEvent) => ErrorRecord | undefined;

const DEFAULT_TIMEOUT = 120_000;
const CONFIGURATION = 'configurationchanged';
const { errorCodes } = staticConfig;

/** The first event that the test accepts. Listens from the call on, so start it before the request it confirms. */
export function handleAsync(
  type: string,
  accepts: Test,
  timeout: number,
  errorOf?: ErrorTest,
): Promise<WebSocketEvent> {
  const wait = new Promise<WebSocketEvent>((resolve, reject) => {
    const end = () => {
      clearTimeout(timer);
      eventHandlerRegistry.removeHandler(type, handler);
    };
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
    const timer = setTimeout(() => {
      end();
      reject({ errorcode: errorCodes.serviceTimeout, description: `Timeout of ${timeout}ms reached` });
    }, timeout);
    eventHandlerRegistry.registerHandler(type, handler);
  });
  // Callers may have given up on it: its failure must not surface as an uncaught one.
  wait.catch(() => {});
  return wait;
}

/** A classic unit reports a refused configuration with an event of its own, which can only end the wait. */
function waitForSavedConfig(accepts: Test, timeout: number, errorOf: ErrorTest): Promise<WebSocketEvent> {
  const saved = handleAsync(CONFIGURATION, accepts, timeout, errorOf);
  if (isShcQuorelOrVirtual()) return saved;
  const outcome = Promise.race([saved, handleAsync('saveconfigerror', () => false, timeout, errorOf)]);
  outcome.catch(() => {});
  return outcome;
}

const waitForListed =
  (list: string) =>
  (id: string, timeout: number = DEFAULT_TIMEOUT) =>
    handleAsync(CONFIGURATION, (event) => isEntityWithStatus(event, list, id), timeout);

export const waitForInteractionDeleted = waitForListed('deleted');
export const waitForDeviceDeleted = waitForListed('deleted');
export const waitForCapabilityUpdated = waitForListed('capabilities');
export const waitForHomeSetupConfigChange = waitForListed('homeSetups');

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
      const data = getErrorOfDevice(event, id) ?? (event.type === 'SaveConfigError' ? invalidKey : undefined);
      return data && { errorcode: errorCodes.missingArgument, data };
    },
  );
}

export function waitForShcConfigChange(timeout = 60_000): Promise<WebSocketEvent> {
  const isShcListed = (event: WebSocketEvent) => {
    const shc = getShc();
    return shc && isEntityWithStatus(event, 'devices', shc.id);
  };
  return handleAsync(CONFIGURATION, isShcListed, timeout);
}

const waitForState = (text: string, accepts: Test, timeout: number) =>
  handleAsync('statechanged', (event) => event.source?.includes(text) && accepts(event), timeout);

export const waitForProvisioning = (text: string, timeout: number = DEFAULT_TIMEOUT) =>
  waitForState(text, ({ properties }) => properties?.activeOnShc, timeout);

export const waitForRemoval = (text: string, timeout: number = DEFAULT_TIMEOUT) =>
  waitForState(text, () => true, timeout);

export const waitForDeviceState = (deviceId: string, timeout: number = DEFAULT_TIMEOUT) =>
  waitForState(
    deviceId,
    ({ properties }) => ['Included', 'InclusionFailed'].includes(properties?.deviceInclusionState),
    timeout,
  );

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
