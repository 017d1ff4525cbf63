/*
 * Reads a small home twice through `andTellPlugins` and compares the events that registered
 * listeners receive with the difference between both readings. The wrapper looks up each listened
 * id before and after the cache is filled, so the listeners must be registered before the second
 * reading. The cache carries over from one reading to the next.
 */
import { expect, test, vi } from 'vitest';
import { entityCache } from '../data/storage/entityCache.ts';
import { createEventNotifications } from '../pluginApi/pluginEventNotifications.ts';
import { PluginRun } from '../pluginApi/pluginRun.ts';
import type { Device } from '../records/records.ts';
import { andTellPlugins } from './missedChanges.ts';

vi.mock('../data/storage/localDatabase.ts');

const told = vi.fn();
const { registerEventNotification } = createEventNotifications(new PluginRun('any'));
// `new` is listened to before it exists, so its later arrival counts as a change. Events come in
// this order of ids.
for (const id of ['lamp', 'plug', 'new', 'switch', 'meter']) {
  for (const [type, status] of [
    ['StateChanged', ''],
    ['ConfigurationChanged', 'Updated'],
    ['ConfigurationChanged', 'Deleted'],
  ] as const) {
    registerEventNotification(id, type, status, (event) => told(id, status, event));
  }
}

/**
 * `second` must be a single digit, as the zero before it is fixed.
 */
const at = (second: number, value: unknown) => ({ value, lastChanged: `2026-01-05T08:00:0${second}.000Z` });
const read = andTellPlugins(({ names, on }: { names: Record<string, string>; on: ReturnType<typeof at> }) => {
  const devices = Object.entries(names).map(([id, name]) => ({ id, config: { name } }) as unknown as Device);
  entityCache.devices.setWith(devices, ({ id }) => id);
  entityCache.deviceStates.set(
    [
      { capabilityId: 'switch', on },
      { capabilityId: 'meter', on: at(1, 5) },
    ].map(({ capabilityId, on: state }) => ({
      id: 'lamp',
      capabilityId,
      state: [{ pending: false, stateEntity: { on: state }, targetValue: state.value }],
    })),
  );
});

// `lookUp` finds a capability only if it has a device. These configs stay the same, so only states
// can differ.
void entityCache.capabilityConfigs.set(
  ['switch', 'meter'].map((capabilityId) => ({
    id: 'lamp',
    capabilityId,
    device: '/device/lamp',
    type: 'Any',
    config: {},
  })),
);

test('plug-ins are told what others changed in a pause, as its event would have told them', () => {
  // The cache holds no devices yet, so there is nothing to compare with and nobody is told.
  read({ names: { lamp: 'Lamp', plug: 'Plug' }, on: at(1, false) });
  expect(told).not.toHaveBeenCalled();
  read({ names: { lamp: 'Desk lamp', new: 'New' }, on: at(2, true) });
  const changed = (data: object) => ({ type: 'ConfigurationChanged', data });
  // `meter` is missing here because its value 5 and its time are equal in both readings.
  expect(told.mock.calls).toEqual([
    ['lamp', 'Updated', changed({ devices: [{ id: 'lamp', config: { name: 'Desk lamp' } }] })],
    ['plug', 'Deleted', changed({ deleted: ['/device/plug'] })],
    ['new', 'Updated', changed({ devices: [{ id: 'new', config: { name: 'New' } }] })],
    [
      'switch',
      '',
      {
        type: 'StateChanged',
        source: '/capability/switch',
        timestamp: at(2, true).lastChanged,
        properties: { on: true },
      },
    ],
  ]);
});
