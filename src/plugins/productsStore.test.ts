/*
 * Drives a products store through the shared system actions and compares its state with the
 * product cache underneath it. One long test runs in order, and each step builds on the products
 * left by the one before: a change to a cached product, a fetch of an unknown one, an empty
 * answer, and an account change during a request.
 */
import { expect, test, vi } from 'vitest';
import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { fetchProduct } from '../data/transport/homeOperations.ts';
import { ProductsStore } from './productsStore.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/homeOperations.ts', { spy: true });

const products = new ProductsStore();
/**
 * A timer fires after the pending promise callbacks, so mocked answers have been handled by the
 * time this resolves.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve));

test('a product event changes the cached product, whatever the case of its name, or fetches a new one once', async () => {
  systemActions.addProduct({ type: 'Alarm.ORX', version: '1', config: { activated: false, limit: 3 } });
  systemActions.updateProductState('alarm.orx', { limit: 5 });
  expect(products.state.products[0]!.config!.limit).toBe(5);
  // The next load reads the stored copy when the list is the same.
  await entityCache.products.load();
  expect(entityCache.products.at(0)!.config!.limit).toBe(5);

  const fetched = { type: 'New.ORX', version: '1' };
  const request = vi.mocked(fetchProduct).mockResolvedValue([fetched]);
  systemActions.updateProductState('New.ORX', {});
  systemActions.updateProductState('New.ORX', {});
  await settle();
  expect(products.state.products.map(({ type }) => type)).toEqual(['Alarm.ORX', 'New.ORX']);

  request.mockResolvedValueOnce([]);
  systemActions.updateProductState('Gone.ORX', {});
  await settle();
  request.mockResolvedValueOnce([{ ...fetched, type: 'Foreign.ORX' }]);
  systemActions.updateProductState('Foreign.ORX', {});
  // The request for Foreign.ORX is still open here, and its answer must not reach the emptied
  // cache.
  Credentials.setCredentials();
  products.reset();
  await settle();
  expect(entityCache.products.all()).toEqual([]);
});
