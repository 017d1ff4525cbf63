/*
 * Connects incoming events with the code that reacts to them. A table pairs event types with
 * handlers, and one function enters each pair in the shared registry, then subscribes `catchUp` to
 * the socket's notice of missed events. Until that function has run, the table has no effect.
 */
import { type EventHandler, eventHandlerRegistry } from '../data/events/eventHandlerRegistry.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { socketActions } from '../data/stores/actionSets.ts';
import { catchUp } from './catchUp.ts';
import { handleConfigurationChanged } from './configurationEvents.ts';
import {
  handleConnectivityChanged,
  handleDeviceFound,
  handleDisconnect,
  handleDiscoveryFailure,
  handleDiscoveryStatus,
  handleHeartbeat,
  handleImageCaptured,
  handleMessageCreated,
  handleMessageDeleted,
  handleMessageUpdated,
  handleStateChanged,
  handleUserDataChanged,
} from './eventHandlers.ts';

/**
 * Keys are in lower case, although events come as 'StateChanged' or 'NewMessageReceived'. Several
 * types may share a handler: 'userdatachanged' and 'userdatadeleted' both end in a refresh of the
 * user storage.
 */
const table: [type: string, handler: EventHandler][] = [
  ['newmessagereceived', handleMessageCreated],
  ['messagestatechanged', handleMessageUpdated],
  ['messagecreated', handleMessageCreated],
  ['messageupdated', handleMessageUpdated],
  ['configurationchanged', handleConfigurationChanged],
  ['controllerconnectivitychanged', handleConnectivityChanged],
  ['devicefound', handleDeviceFound],
  ['disconnect', handleDisconnect],
  ['imagecaptured', handleImageCaptured],
  ['messagedeleted', handleMessageDeleted],
  ['devicediscoveryfailure', handleDiscoveryFailure],
  ['devicediscoverystatuschanged', handleDiscoveryStatus],
  ['statechanged', handleStateChanged],
  ['eventstatechanged', handleStateChanged],
  ['userdatachanged', handleUserDataChanged],
  ['userdatadeleted', handleUserDataChanged],
  ['heartbeat', handleHeartbeat],
];

/** Once, at the start of the app. */
export function eventHandlerRegistration(): void {
  for (const [type, handler] of table) eventHandlerRegistry.registerHandler(type, handler);
  listenTo({ onEventsMissed: catchUp }, socketActions);
}
