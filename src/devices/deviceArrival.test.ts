/*
 * Follows one room climate control through `addOrUpdateDevice` and checks the order of the steps
 * as well as the ids that reach the stores. The last step is mocked, and the order is checked from
 * inside that mock.
 */
import { expect, test, vi } from 'vitest';
import { updateUserStorageCategoryOptionsForDevice } from '../categories/homepageUserOptions.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import type { Device } from '../records/records.ts';
import { addOrUpdateDevice } from './deviceArrival.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../categories/homepageUserOptions.ts');

const arrived = vi.fn();
listenTo({ onAddOrUpdateDevice: arrived }, systemActions);

test('a device is taken in with plain ids, and with its plug-in entry before the home screen asks for it', () => {
  // Afterwards all steps are done and their order can no longer be seen, so the checks run at the
  // moment of the call.
  vi.mocked(updateUserStorageCategoryOptionsForDevice).mockImplementation((seen) => {
    expect(entityCache.devicePluginByDeviceId.has(seen!.id)).toBe(true);
    expect(arrived).toHaveBeenCalledOnce();
  });
  const living: Device = {
    id: 'living',
    product: 'Demo.ORX',
    type: staticConfig.generalStatic.deviceType.VRCC,
    version: '1.0',
    config: { underlyingDeviceIds: '/device/a,b' },
  };
  addOrUpdateDevice(living);
  // The link prefix of `/device/a,b` is gone and both ids are left.
  expect(arrived.mock.lastCall![0].config.underlyingDeviceIds).toBe('a,b');
  // Also proves that the checks inside the mock have run.
  expect(updateUserStorageCategoryOptionsForDevice).toHaveBeenCalledOnce();
});
