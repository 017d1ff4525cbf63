/*
 * Checks that removing a device resets the homepage settings that name it and leaves the others
 * alone. `beforeEach` builds the same start for both tests, with settings that name a removed
 * device, a present one and one that is in no list. The second test resets the device store before
 * the removal, which changes what happens to the last kind.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { DevicePluginStore } from '../data/homeStores/devicesStore.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { KeyPartitionTable } from '../data/storage/keyPartitionTable.ts';
import type { Device } from '../records/records.ts';
import { removeDeviceFromCacheAndCategoryOptions } from './deviceRemoval.ts';

// Mocked so that filling the caches does not touch a real database.
vi.mock('../data/storage/localDatabase.ts');

const devices = new DevicePluginStore();
const device = (id: string, more: Partial<Device> = {}): Device => ({
  id,
  product: 'Demo.ORX',
  type: 'Thing',
  version: '1.0',
  config: {},
  ...more,
});
const category = (CategoryId: string) => ({ CategoryId, StatusOptions: { Default: 'Usual' } }) as never;

beforeEach(() => {
  KeyPartitionTable.clearAll();
  devices.reset();
  entityCache.homepage.clearDefault();
  entityCache.categories.set(['SecurityId', 'StatesId', 'EnergyId'].map(category));
  // 'holiday' is what the category 'StatesId' falls back to when its own device goes.
  for (const each of [
    device('gone'),
    device('left'),
    device('holiday', { type: 'VariableActuator', tags: { internalStateId: 'Vacation' } }),
  ]) {
    entityCache.devices.define(each.id, each);
  }
  const { homepage } = entityCache;
  // One case each: the device about to be removed, an id that no device has, and a device that
  // stays.
  homepage.defaultCamera = {
    SecurityId: { Id: 'gone' },
    StatesId: { Id: 'long gone' },
    EnergyId: { Id: 'left' },
  };
  homepage.categoryStatus = {
    SecurityId: { StatusOption: 'Device', DeviceId: 'gone' },
    StatesId: { StatusOption: 'Device', DeviceId: 'gone' },
    EnergyId: { StatusOption: 'Device', DeviceId: 'left' },
  };
  homepage.categoryReport = { EnergyId: { DeviceId: 'gone' } };
});

test('what named a removed device goes back to what is usual', () => {
  entityCache.homepage.setDefault({ EnergyId: { ReportDeviceId: 'gone' } });
  removeDeviceFromCacheAndCategoryOptions(['gone']);
  expect(entityCache.devices.has('gone')).toBe(false);
  const { defaultCamera, categoryStatus, categoryReport, categoryOptions } = entityCache.homepage;
  // 'long gone' was not removed here, yet it is reset too, because the known devices do not
  // include it.
  expect(defaultCamera).toMatchObject({
    SecurityId: { Id: 'cameraId' },
    StatesId: { Id: 'cameraId' },
    EnergyId: { Id: 'left' },
  });
  expect(categoryStatus).toMatchObject({
    SecurityId: { StatusOption: 'Usual' },
    StatesId: { StatusOption: 'Usual', DeviceId: 'holiday' },
    EnergyId: { StatusOption: 'Device', DeviceId: 'left' },
  });
  // `toMatchObject` overlooks additional keys, so the absence of the old id needs a check of its
  // own.
  expect(categoryStatus.SecurityId!.DeviceId).toBeUndefined();
  expect(categoryReport.EnergyId).toEqual({ DeviceId: '' });
  expect(categoryOptions.EnergyId!.ReportDeviceId).toBeFalsy();
});

test('while the home is loaded anew, only the removed device counts as gone', () => {
  devices.reset();
  removeDeviceFromCacheAndCategoryOptions(['gone']);
  // With the store reset, a missing device may simply not be loaded yet. 'long gone' therefore
  // keeps its setting, and only the id passed in is replaced.
  expect(entityCache.homepage.defaultCamera).toMatchObject({
    SecurityId: { Id: 'cameraId' },
    StatesId: { Id: 'long gone' },
    EnergyId: { Id: 'left' },
  });
});
