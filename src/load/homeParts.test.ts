/*
 * Runs the `ask` of each home part against a stubbed `fetch` and fails if a request reaches the
 * error handlers without the mark `isAskedOnce`. A second test checks which tags `take` leaves on
 * devices. Both use the one `entityCache` opened in `beforeAll`, and what it holds decides which
 * requests a part makes. Timers are faked, so waits inside a part end only when a test advances
 * them.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import type { PartName } from '../data/domain/unreadParts.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { errorHandlerRegistry } from '../data/transport/errorHandlerRegistry.ts';
import { askOnce } from '../data/transport/requestLayer.ts';
import { log } from '../log/log.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { homeParts } from './homeParts.ts';

vi.mock('../data/storage/localDatabase.ts');

const { all, entityNotFound, serviceBusy } = staticConfig.errorCodes;
const refuse = async (errorcode: number) => Response.json({ errorcode }, { status: 500 });
const record = { id: 'any', hash: 'any', type: 'any', version: '1', config: {} };

/** What becomes of the first request. A part that asks for more does so after one of these. */
const beginnings = {
  'is answered by a record': async () => Response.json(record),
  'is answered by a list': async () => Response.json([record]),
  'is refused': () => refuse(entityNotFound),
  'gets lost': () => new Promise<never>(() => {}),
};

beforeAll(async () => {
  storeRegistration();
  await entityCache.open('anna');
  // Without an index `askBundles` returns an empty list before any request, and `fetch` would
  // never be called for `bundles`.
  const plugin = { type: 'device', versions: { 1: {} } };
  void entityCache.pluginMetadata.set({ Lamp: plugin, Plug: plugin });
});
beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockImplementation(() => {});
});
afterEach(() => void vi.useRealTimers());

test.each(Object.keys(homeParts) as PartName[])(
  'no error handler repeats what is asked for "%s": whoever reads it decides when to ask again',
  async (name) => {
    const repeated: string[] = [];
    errorHandlerRegistry.withHandler(all, async ({ url, options }, error) => {
      if (!options.isAskedOnce) repeated.push(url);
      throw error;
    });
    for (const [beginning, answer] of Object.entries(beginnings)) {
      // Later requests are all refused, so a follow-up reaches the handler too: for `products` the
      // hash is asked for first, the list second.
      const fetch = vi.fn(() => refuse(serviceBusy)).mockImplementationOnce(answer);
      vi.stubGlobal('fetch', fetch);
      // Not awaited, because a lost request may leave the question pending for good.
      askOnce(() => homeParts[name].ask(askOnce) as Promise<unknown>).catch(() => {});
      await vi.advanceTimersByTimeAsync(300_000);
      expect(fetch).toHaveBeenCalled();
      expect(repeated, `"send" is forgotten after a request that ${beginning}`).toEqual([]);
    }
  },
);

test('devices that are read have a use, also those for which nobody has chosen one', () => {
  const supportedDevice = {
    DeviceUid: 'P.Lamp.1.0',
    TypeCategories: [{ Id: 'Light', Types: [{ Id: 'Desk' }] }],
  };
  entityCache.devicePluginByUid.set({ 'P.Lamp.1.0': { supportedDevice } });
  const lamp = { id: 'lamp', product: 'P', type: 'Lamp', version: '1.0', config: {} };
  const chosen = { typeCategory: 'Light', type: 'Ceiling' };
  // The untagged lamp gets Light and Desk from its product; the other keeps Ceiling, which the
  // product does not list.
  homeParts.devices.take([lamp, { ...lamp, id: 'other', tags: chosen }]);
  expect(entityCache.devices.getAll().map(({ tags }) => tags)).toEqual([
    { typeCategory: 'Light', type: 'Desk' },
    chosen,
  ]);
});
