import { isEqual } from 'es-toolkit';
import { getCapability } from '../data/domain/capabilityHelpers.ts';
import type { WebSocketEvent } from '../data/events/webSocketEvent.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { idsHeardOf, tellPlugins } from '../pluginApi/pluginEventNotifications.ts';
import type { StateMap } from '../records/records.ts';

/** What events can tell of one thing in the home. */
interface Known {
  link: string;
  /** The list of an event that would hold its record. */
  list: string;
  record: object;
  state?: StateMap;
}

function lookUp(id: string): Known | undefined {
  const { deviceConfigs, deviceStates, devices, homeMembers, locations, scenarios } = entityCache;
  const found = (list: string, kind: string, record: object | undefined, state?: StateMap) =>
    record && { link: `/${kind}/${id}`, list, record, state };
  const { device, type, config } = getCapability(id) ?? {};
  const properties = deviceStates.firstBy('capabilityId', id)?.state.map(({ stateEntity }) => stateEntity);
  return (
    found('devices', 'device', devices.get(id), deviceConfigs.get(id)) ??
    found(
      'capabilities',
      'capability',
      device ? { id, device, type, config } : undefined,
      properties && Object.assign({}, ...properties),
    ) ??
    found('interactions', 'interaction', scenarios.get(id)) ??
    found('locations', 'location', locations.get(id)) ??
    found(
      'homeMembers',
      'home/member',
      homeMembers.first((member) => member.id === id),
    )
  );
}

function changeOfRecord(before: Known | undefined, now: Known | undefined): WebSocketEvent[] {
  if (isEqual(before?.record, now?.record)) return [];
  const data = now ? { [now.list]: [now.record] } : { deleted: [before!.link] };
  return [{ type: 'ConfigurationChanged', data }];
}

function changesOfState(before: Known | undefined, now: Known | undefined): WebSocketEvent[] {
  const old = before?.state;
  if (!old) return [];
  return Object.entries(now?.state ?? {})
    .filter(([name, told]) => !isEqual(told, old[name]))
    .map(([name, { value, lastChanged: timestamp }]) => ({
      type: 'StateChanged',
      source: now!.link,
      timestamp,
      properties: { [name]: value },
    }));
}

/**
 * Plug-ins hear of changes by events alone. What is read in place of missed ones is told to them in the same form: by the
 * function that this returns, once it has been read. A home that was not known before has no news.
 */
export function newsForPlugins(): () => void {
  if (entityCache.devices.keys().length === 0) return () => {};
  const before = idsHeardOf().map((id) => [id, lookUp(id)] as const);
  return () => {
    for (const [id, known] of before) {
      const now = lookUp(id);
      for (const event of [...changeOfRecord(known, now), ...changesOfState(known, now)])
        tellPlugins(id, event);
    }
  };
}

/** Takes the answer, and tells the plug-ins what that has changed. */
export const andTellPlugins =
  <T>(take: (answer: T) => void) =>
  (answer: T): void => {
    const tell = newsForPlugins();
    take(answer);
    tell();
  };
