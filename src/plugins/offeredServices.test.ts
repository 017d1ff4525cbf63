/*
 * Runs the filter for offered services over one list, before and after a meter joins the device
 * cache.
 */
import { expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { Product } from '../records/records.ts';
import { filterServices } from './offeredServices.ts';

vi.mock('../data/storage/localDatabase.ts');

const { deviceType, PRODUCT_TYPE } = staticConfig.generalStatic;

test('a paid storage extension is on offer only with an energy device', () => {
  const product = (type: string, productKind?: string): Product => ({
    type,
    version: '1',
    config: { productKind },
  });
  const paid = product(PRODUCT_TYPE.DATA_STORAGE_EXTENSION, 'Paid');
  const free = product(PRODUCT_TYPE.DATA_STORAGE_EXTENSION, 'Free');
  const list = [paid, product('Weather.ORX'), free];
  // No device is there yet: the paid extension goes, while the free one and the product of another
  // type stay in their order.
  expect(filterServices(list)).toEqual([list[1], free]);
  entityCache.devices.define('meter', {
    id: 'meter',
    product: 'Demo.ORX',
    type: deviceType.Orbelix,
    version: '1.0',
    config: {},
  });
  expect(filterServices(list)).toEqual(list);
  // The products are deep copies, so a caller can change them without touching the list passed in.
  expect(filterServices(list)[0]).not.toBe(paid);
});
