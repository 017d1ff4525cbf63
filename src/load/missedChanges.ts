import { isEqual, mapValues, pickBy } from 'es-toolkit';
import type { WebSocketEvent } from '../data/events/webSocketEvent.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { tellPlugins } from '../pluginApi/pluginEventNotifications.ts';
import type { Capability, CapabilityConfig, StateMap } from '../records/records.ts';

type Records = ReadonlyMap<string, { id: string }>;

interface KnownHome {
  /** By the source that their events name. */
  states: ReadonlyMap<string, StateMap>;
  /** By the name of their list in an event. */
  records: Record<string, Records>;
}

/** How the links of deleted records begin. */
const links: Record<string, string> = {
  devices: '/device',
  capabilities: '/capability',
  locations: '/location',
  interactions: '/interaction',
  homeMembers: '/home/member',
};

const byId = (records: readonly { id: string }[]): Records =>
  new Map(records.map((record) => [record.id, record]));

export function getKnownHome(): KnownHome {
  const { capabilityConfigs, deviceConfigs, deviceStates, devices, homeMembers, locations, scenarios } =
    entityCache;
  const states = new Map(
    Object.entries(deviceConfigs.value()).map(([id, state]) => [`/device/${id}`, state]),
  );
  for (const { capabilityId, state } of deviceStates.all()) {
    const properties = state.map(({ stateEntity }) => stateEntity);
    states.set(`/capability/${capabilityId}`, Object.assign({}, ...properties));
  }
  const asCapability = ({ capabilityId: id, device, type, config }: CapabilityConfig): Capability => ({
    id,
    device,
    type,
    config,
  });
  return {
    states,
    records: {
      devices: byId(devices.getAll()),
      capabilities: byId(capabilityConfigs.map(asCapability)),
      locations: byId(locations.getAll()),
      interactions: byId(scenarios.getAll()),
      homeMembers: byId(homeMembers.all()),
    },
  };
}

function missedStates(before: KnownHome, now: KnownHome): WebSocketEvent[] {
  const events: WebSocketEvent[] = [];
  for (const [source, state] of now.states) {
    const old = before.states.get(source);
    if (!old) continue;
    for (const [name, told] of Object.entries(state)) {
      if (isEqual(told, old[name])) continue;
      const { value, lastChanged: timestamp } = told;
      events.push({ type: 'StateChanged', source, timestamp, properties: { [name]: value } });
    }
  }
  return events;
}

function missedConfiguration(before: KnownHome, now: KnownHome): WebSocketEvent[] {
  const changed = mapValues(now.records, (records, list) =>
    [...records.values()].filter((record) => !isEqual(record, before.records[list]!.get(record.id))),
  );
  const deleted = Object.entries(before.records).flatMap(([list, records]) =>
    [...records.keys()].filter((id) => !now.records[list]!.has(id)).map((id) => `${links[list]}/${id}`),
  );
  const data = pickBy({ ...changed, deleted }, (entries) => entries.length > 0);
  return Object.keys(data).length > 0 ? [{ type: 'ConfigurationChanged', data }] : [];
}

/**
 * Plug-ins hear of changes by events alone. What was read in place of missed ones is told to them in the same form. A
 * home that was not known before has no news.
 */
export function tellPluginsOfChanges(before: KnownHome): void {
  if (before.records['devices']!.size === 0) return;
  const now = getKnownHome();
  for (const event of [...missedConfiguration(before, now), ...missedStates(before, now)]) tellPlugins(event);
}

/** Takes the answer, and tells the plug-ins what that has changed. */
export const andTellPlugins =
  <T>(take: (answer: T) => void) =>
  (answer: T): void => {
    const before = getKnownHome();
    take(answer);
    tellPluginsOfChanges(before);
  };
