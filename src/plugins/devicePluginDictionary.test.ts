/*
 * Tests how devices are matched with the plug-in that serves them, by a UID made of product, type
 * and version. The first test rebuilds the whole dictionary, the second mostly updates a single
 * device. Both work on the same entity cache, so the second replaces the plug-ins and empties the
 * dictionary before it starts.
 */
import { expect, test, vi } from 'vitest';
import { getDeviceCategoryList } from '../data/domain/deviceCategoryHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { log } from '../log/log.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';
import {
  addDevicePluginInStorage,
  createDevicePluginDictionary,
  forgetDeviceUids,
} from './devicePluginDictionary.ts';

vi.mock('../data/storage/localDatabase.ts');

test('every device has an entry, and none of the former account is left', () => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  const store = (id: string, type: string) =>
    entityCache.devices.set({
      [id]: { id, product: 'Demo.ORX', type, version: '1.0', config: {} } as Device,
    });
  const supportedDevice = { DeviceUid: 'Demo.ORX.Plug.1.0' };
  const plugin = { id: 'Plug', SupportedDevices: [supportedDevice] } as PluginRecord;
  entityCache.plugins.set([plugin]);

  void store('plug', 'Plug');
  createDevicePluginDictionary();
  expect(entityCache.devicePluginByDeviceId.value()).toEqual({ plug: { plugin, supportedDevice } });

  // Without this the UID of "plug" would still be remembered, and the next dictionary would list
  // it beside "stranger".
  forgetDeviceUids();
  void store('stranger', 'Unknown');
  createDevicePluginDictionary();
  expect(entityCache.devicePluginByDeviceId.value()).toEqual({ stranger: {} });
});

test('a device gets the controls for its version, and keeps them when no plug-in knows a newer one', () => {
  const device = (version: string) =>
    ({ id: 'plug', product: 'Demo.ORX', type: 'Plug', version, config: {} }) as Device;
  const TypeCategories = [{ Id: 'TC', Types: [{ Id: 'T', Categories: ['HouseholdId'] }] }];
  const SupportedDevices = [
    { DeviceUid: 'Demo.ORX.Plug.1.0' },
    { DeviceUid: 'Demo.ORX.Plug.1.1', TypeCategories },
  ];
  entityCache.plugins.set([{ id: 'Plug', SupportedDevices } as PluginRecord]);
  entityCache.devicePluginByDeviceId.set({});
  const served = () => entityCache.devicePluginByDeviceId.get('plug')?.supportedDevice?.DeviceUid;
  // The order of the rows counts: no plug-in knows "2.0", so it falls back on the entry for "1.1"
  // that the row before has left. As the first row it would get an empty entry.
  for (const [version, known] of [
    ['1.0', '1.0'],
    ['1.1', '1.1'],
    ['2.0', '1.1'],
  ] as const) {
    addDevicePluginInStorage(device(version));
    expect(served()).toBe(`Demo.ORX.Plug.${known}`);
  }
  void entityCache.devices.set({ plug: device('2.0') });
  // A full rebuild has to fall back in the same way, from the former dictionary, which is replaced
  // only at its end.
  createDevicePluginDictionary();
  expect(served()).toBe('Demo.ORX.Plug.1.1');
  expect(getDeviceCategoryList(device('2.0'))).toEqual(['HouseholdId']);
});
