import { beforeEach, expect, test, vi } from 'vitest';
import type { Device } from '../records/records.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { KeyPartitionTable } from '../data/storage/keyPartitionTable.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import { removeDeviceFromCacheAndCategoryOptions } from '../devices/deviceRemoval.ts';
import { addScenario, updateUserStorageCategoryOptionsForDevice } from './homepageUserOptions.ts';

vi.mock('../data/storage/localDatabase.ts');

const plugin = { id: 'p' } as PluginRecord;
const Reports = {
  DefaultPropertyType: 'Meter',
  data: [{ PropertyType: 'Meter', DataSource: { Data: 'power' } }],
};
/** A camera measures, too. */
const device = (type: string, Categories: string[]): Device => {
  const supportedDevice = {
    DeviceUid: `Demo.ORX.${type}.1.0`,
    ...(type === 'Camera' && { IsCamera: true, Reports }),
    TypeCategories: [{ Id: 'category', Types: [{ Id: 'type', Categories }] }],
  };
  const entry = { plugin, supportedDevice };
  entityCache.devicePluginByUid.set({ [supportedDevice.DeviceUid]: entry });
  entityCache.devicePluginByDeviceId.set({ new: entry });
  return { id: 'new', product: 'Demo.ORX', type, version: '1.0', config: {} };
};
const written = () =>
  KeyPartitionTable.save()
    .map(({ partition, key }) => `${partition} ${key}`)
    .toSorted();

beforeEach(() => {
  KeyPartitionTable.clearAll();
  entityCache.plugins.set([plugin]);
});

test.each([
  ['Camera', 'EnergyId', ['DefaultCamera', 'DefaultCategoryReport', 'HomepageDeviceVisibility']],
  ['VariableActuator', 'StatesId', ['CategoryStatus', 'HomepageDeviceVisibility']],
])('a %s that comes and goes changes the entries of its own category alone', (type, category, partitions) => {
  const own = partitions.map((partition) => `${partition} ${category}`);
  updateUserStorageCategoryOptionsForDevice(device(type, [category]));
  expect(written()).toEqual(own);
  removeDeviceFromCacheAndCategoryOptions(['new']);
  expect(written()).toEqual(own);
});

test('so does a rule', () => {
  addScenario('ClimateId', 'rule');
  expect(written()).toEqual(['HomepageScenarioVisibility ClimateId']);
});
