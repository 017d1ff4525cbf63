/*
 * Turns each kind of event into actions on the stores. Most handlers read a few fields of the
 * event and raise an action at once. Some start a read instead, because the event says merely that
 * something changed: the state of the home or a member, or the product a message is about. Those
 * reads are not awaited, so a handler returns before their result is there. Missing fields are
 * expected and lead to a default, a log entry or no action.
 */
import { getShc } from '../data/domain/shcDeviceHelpers.ts';
import { getHomeSource } from '../data/events/eventPayloads.ts';
import type { WebSocketEvent } from '../data/events/webSocketEvent.ts';
import {
  actions,
  deviceDetectionActions,
  errorActions,
  socketActions,
  systemActions,
} from '../data/stores/actionSets.ts';
import { log } from '../log/log.ts';
import { processMessageAndUpdateStores } from '../messages/messageProcessing.ts';
import { loadProduct } from '../plugins/productsStore.ts';
import { flag, readMessage } from '../records/readRecords.ts';
import type { Message, StateMap } from '../records/records.ts';
import { getIdFromLinkPath } from '../text/linkHelpers.ts';
import { readMemberState, readPart } from './homeParts.ts';

/**
 * Gives each property the time of the event: `{ on: true }` becomes `{ on: { value: true,
 * lastChanged: timestamp } }`. Without properties the map is empty.
 */
const stateMapOf = ({ properties, timestamp }: WebSocketEvent): StateMap =>
  Object.fromEntries(
    Object.entries(properties ?? {}).map(([name, value]) => [name, { value, lastChanged: timestamp }]),
  );

/** By the first segment of the event's source. */
const stateHandlers: Record<string, (id: string, event: WebSocketEvent) => void> = {
  capability: (id, event) => actions.capabilityStateChanged(id, stateMapOf(event)),
  device: (id, event) => systemActions.updateDeviceState(id, stateMapOf(event)),
  // The assertion holds because `handleStateChanged` calls these handlers only for an event with
  // properties.
  product: (type, { properties }) => systemActions.updateProductState(type, properties!),
};

/**
 * `getHomeSource` has three outcomes: an id means a member, the empty string the home itself, and
 * anything else a source to be split here. The comparison with '' therefore must stay strict.
 */
export function handleStateChanged(event: WebSocketEvent): void {
  const memberId = getHomeSource(event.source);
  if (memberId) {
    readMemberState(memberId);
  } else if (memberId === '') {
    void readPart('homeState');
  } else if (event.source && event.properties) {
    // '/device/d1' splits into '', 'device' and 'd1'; the leading slash causes the empty first
    // item.
    const [, kind = '', id = ''] = event.source.split('/');
    // A plain lookup would also find inherited names such as 'constructor' and call them.
    if (Object.hasOwn(stateHandlers, kind)) stateHandlers[kind]!(id, event);
  }
}

export function handleConnectivityChanged({ properties }: WebSocketEvent): void {
  const shc = getShc();
  const serialNumber = properties?.serialNumber;
  // As long as no central unit is known, there is nothing to compare and the event is accepted.
  // Any `isConnected` other than `true` then counts as disconnected.
  if (shc && shc.serialNumber !== serialNumber) {
    log.warn(`Serial number [${serialNumber}] is different from the shc serial number [${shc.serialNumber}]`);
  } else if (properties?.isConnected === true) {
    systemActions.shcConnected();
    actions.checkShc();
  } else {
    log.warn('SHC not connected');
    systemActions.shcDisconnected();
  }
}

const disconnectReasons = new Set(['SoftwareUpdate', 'DeviceReboot', 'CommunicationBreakdown']);

export function handleDisconnect({ properties }: WebSocketEvent): void {
  const reason = properties?.reason;
  log.warn(`Disconnect message is triggered from backend (reason: ${reason})`);
  // Other reasons, or none, are logged and leave the connection state as it is.
  if (disconnectReasons.has(reason)) systemActions.shcDisconnected();
}

export const handleDeviceFound = (event: WebSocketEvent): void =>
  deviceDetectionActions.deviceDetected(event);

export function handleDiscoveryStatus({ properties }: WebSocketEvent): void {
  if (properties?.active === true) deviceDetectionActions.deviceDiscoveryStarted();
  else deviceDetectionActions.deviceDiscoveryEnded();
}

export function handleDiscoveryFailure({ properties }: WebSocketEvent): void {
  const { failureCode = '', type = '', manufacturer = '' } = properties ?? {};
  errorActions.deviceDiscoveryFailure(failureCode, type, manufacturer);
}

export const handleImageCaptured = (event: WebSocketEvent): void =>
  actions.newImageCaptured({ capabilityId: getIdFromLinkPath(event.source), data: event });

export const handleUserDataChanged = (): void => systemActions.refreshUserStorage();
export const handleHeartbeat = (): void => socketActions.heartbeat();

function updateProductOf({ properties }: Message): void {
  const type = getIdFromLinkPath(properties?.product);
  if (!type) {
    log.warn('A warning occurred when getting the product, type is missing.');
    return;
  }
  void loadProduct(type);
}

const createdMessageHandlers = new Map<string, (message: Message) => void>([
  ['AppAddedToShc', updateProductOf],
  ['AppUpdatedOnShc', updateProductOf],
]);

export function handleMessageCreated({ data }: WebSocketEvent): void {
  const message = readMessage(data);
  if (!message) return;
  // The product is requested first, but the message is processed without waiting for it. Types
  // without an entry go straight to the processing.
  createdMessageHandlers.get(getIdFromLinkPath(message.type))?.(message);
  processMessageAndUpdateStores(message);
}

export function handleMessageUpdated({ data }: WebSocketEvent): void {
  if (!data?.id) return;
  if (flag(data.read)) actions.markMessageAsRead(data.id);
  else actions.markMessageAsUnread(data.id);
}

export function handleMessageDeleted({ data }: WebSocketEvent): void {
  if (data?.id) actions.deleteMessage(data.id);
}
