import { callPlugin } from '../data/domain/pluginCalls.ts';
import { type EventHandler, eventHandlerRegistry } from '../data/events/eventHandlerRegistry.ts';
import { getEventType, type WebSocketEvent } from '../data/events/webSocketEvent.ts';
import { getIdFromLinkPath } from '../text/linkHelpers.ts';
import type { PluginRun } from './pluginRun.ts';

interface Subscription {
  run: PluginRun;
  id: string;
  messageType: string;
  status: string;
  handler: EventHandler;
}

let subscriptions: Subscription[] = [];

/** Which entities an event is about, and what has become of them, where the event says it. */
interface Concern {
  ids: string[];
  isDeletion?: boolean;
}

const idsOf = (entities: unknown): string[] =>
  [entities].flat().flatMap((entity) => (entity as { id?: string } | undefined)?.id ?? []);

const changedLists = ['devices', 'capabilities', 'locations', 'interactions', 'homeMembers', 'home'];

/** One event may delete one thing and change another. */
function concernsOfChange(data: Record<string, any>, dataKey?: string): Concern[] {
  if (dataKey) return [{ ids: idsOf(data[dataKey]), isDeletion: false }];
  const deleted = ((data.deleted ?? []) as string[]).map(getIdFromLinkPath);
  const changed = changedLists.flatMap((list) => idsOf(data[list])).filter((id) => !deleted.includes(id));
  return [
    { ids: changed, isDeletion: false },
    { ids: deleted, isDeletion: true },
  ];
}

/** "/product/core.ORX/1.0" is about "core.ORX.1.0". */
function idOfSource({ source = '', type = '' }: WebSocketEvent): string {
  if (source.includes('/product')) return source.replace('/product/', '').replace('/', '.');
  const id = getIdFromLinkPath(source);
  return /^0*$/.test(id) ? type : id;
}

function concernsOf(event: WebSocketEvent, dataKey?: string): Concern[] {
  const { data, source } = event;
  const type = getEventType(event.type);
  if (type === 'configurationchanged' && data) return concernsOfChange(data, dataKey);
  if (type === 'statechanged') return [{ ids: [getIdFromLinkPath(source)] }];
  if (type === 'devicefound') return [{ ids: [data?.id, `${data?.product}.${data?.version}`] }];
  return [{ ids: [idOfSource(event)] }];
}

/** The events of the back end, for a plug-in. */
export function createEventNotifications(run: PluginRun) {
  run.onEnd(() => remove((entry) => entry.run === run));
  return {
    /** The status "Deleted" asks for deletions, any other one for changes. Events that are neither count for all. */
    registerEventNotification(
      id: string,
      eventType: string,
      status: string,
      notify: (event: WebSocketEvent) => void,
      dataKey?: string,
    ): void {
      if (run.hasEnded) return;
      const messageType = eventType.toLowerCase();
      const isDeletionWanted = status === 'Deleted';
      const handler: EventHandler = (event) => {
        const isConcerned = concernsOf(event, dataKey).some(
          ({ ids, isDeletion = isDeletionWanted }) => ids.includes(id) && isDeletion === isDeletionWanted,
        );
        if (isConcerned) callPlugin(() => notify(event));
      };
      subscriptions.push({ run, id, messageType, status, handler });
      eventHandlerRegistry.registerHandler(messageType, handler);
    },

    unregisterEventNotification(id: string, eventType: string, status: string): void {
      const messageType = eventType.toLowerCase();
      // Another plug-in may wait for the same, such as an alarm system for a door.
      remove(
        (entry) =>
          entry.run === run &&
          entry.id === id &&
          entry.messageType === messageType &&
          entry.status === status,
      );
    },
  };
}

/** Each once. */
export const idsHeardOf = (): string[] => [...new Set(subscriptions.map(({ id }) => id))];

/** An event about one entity that plug-ins have missed; the app itself has taken over what it tells. */
export function tellPlugins(entityId: string, event: WebSocketEvent): void {
  const type = getEventType(event.type);
  // Only those that wait for this entity: after a pause there may be news of a thousand.
  for (const { id, messageType, handler } of subscriptions) {
    if (id === entityId && messageType === type) handler(event);
  }
}

function remove(isOver: (subscription: Subscription) => boolean): void {
  for (const { messageType, handler } of subscriptions.filter(isOver)) {
    eventHandlerRegistry.removeHandler(messageType, handler);
  }
  subscriptions = subscriptions.filter((subscription) => !isOver(subscription));
}
