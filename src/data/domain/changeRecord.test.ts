/*
 * Plays savings and removals against a mocked home: `stored` is what the home has, while the
 * entity cache is what the app knows. The tables swap in a different answer to the sending, and
 * `outcomeOf` moves the fake clock until the promise settles, giving the result and the seconds it
 * took. `kept` hears of device events and changed locations, which shows what reaches the app.
 * Since `stored`, the cache and the mocks are shared, they are set up anew before each test.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import type { Device, Location } from '../../records/records.ts';
import { eventHandlerRegistry } from '../events/eventHandlerRegistry.ts';
import { processMessage } from '../events/eventSequencer.ts';
import { isConnectionOpen } from '../events/webSocketConnection.ts';
import { entityCache } from '../storage/entityCache.ts';
import { listenTo } from '../stores/actionSet.ts';
import { socketActions, systemActions } from '../stores/actionSets.ts';
import { Credentials } from '../transport/credentials.ts';
import {
  deleteDevice,
  fetchDevice,
  fetchLocation,
  putDevice,
  putLocation,
} from '../transport/homeOperations.ts';
import { removeRecord } from './assure.ts';
import { changeRecord } from './changeRecord.ts';

vi.mock('../storage/localDatabase.ts');
vi.mock('../transport/homeOperations.ts');
vi.mock('../events/webSocketConnection.ts', { spy: true });

const { accessNotAllowed, brokenPipe, entityNotFound, missingArgument, serviceTimeout } =
  staticConfig.errorCodes;

const lamp = (name: string, more: object = {}): Device => ({
  id: 'd',
  product: 'Demo.ORX',
  type: 'Lamp',
  version: '1.0',
  config: { name, ...more },
});
/** What the home has stored. */
let stored: Device | undefined;
const kept = vi.fn();
listenTo({ onChangeLocation: kept }, systemActions);
// `forEach` also passes the index and the array, so the tests look at the first argument of a call
// only.
eventHandlerRegistry.registerHandler('configurationchanged', ({ data }) => data!.devices.forEach(kept));

const notFound = () => Promise.reject({ errorcode: entityNotFound });
const store = async (device: Device) => {
  // A copy, so that a later change to the sent object can't alter what the home has.
  stored = structuredClone(device);
  return '';
};
const tell = (data: object) => processMessage({ type: 'ConfigurationChanged', data });
const rename = () => changeRecord('device', 'd', ({ config }) => void (config.name = 'Lantern'));

beforeEach(() => {
  // This replaces `Date` as well as the timers, and `outcomeOf` relies on both moving together.
  vi.useFakeTimers();
  // The reset also drops implementations, so the defaults below have to come after it.
  vi.resetAllMocks();
  vi.mocked(isConnectionOpen).mockReturnValue(true);
  vi.mocked(fetchDevice).mockImplementation(async () => (stored ? structuredClone(stored) : notFound()));
  vi.mocked(putDevice).mockImplementation(store);
  stored = lamp('Lamp');
  entityCache.devices.define('d', lamp('Lamp'));
});
afterAll(() => void vi.useRealTimers());

/** How the saving ends, and when. */
async function outcomeOf(saving: Promise<unknown>): Promise<[result: unknown, seconds: number]> {
  const begun = Date.now();
  // Success and failure both become plain values, so one table column can hold a name, an error
  // code or a message.
  const outcome = saving.then(
    (record: any) => record?.config?.name,
    (error: any) => error.errorcode ?? error.message,
  );
  // The promise itself marks "not settled yet": `undefined` wouldn't do, as it is the proper
  // result of a removal.
  let result: unknown = saving;
  void outcome.then((value) => (result = value));
  // The clock moves in whole seconds, so what ends without any waiting still counts as 1.
  while (result === saving) await vi.advanceTimersByTimeAsync(1000);
  return [result, Math.round((Date.now() - begun) / 1000)];
}

/** Each plays its part once the change is sent. */
test.each<[string, () => Promise<string>, result: unknown, seconds: number]>([
  [
    'is confirmed',
    async () => {
      await store(lamp('Lantern'));
      // The event brings the record to `kept`, so `changeRecord` must not hand it out a second
      // time.
      tell({ devices: [stored] });
      return '';
    },
    'Lantern',
    1,
  ],
  ['is refused', () => Promise.reject({ errorcode: accessNotAllowed }), accessNotAllowed, 1],
  [
    'is refused by the unit later',
    async () => {
      // The entry is JSON text inside the message. The saving fails with `missingArgument`, not
      // with the entry's own code.
      const errorEntry = JSON.stringify({ entityType: 'BaseDevice', id: 'd', errorCode: 'Full' });
      setTimeout(() => processMessage({ type: 'SaveConfigError', properties: { errorEntry } }), 3000);
      return '';
    },
    missingArgument,
    3,
  ],
  [
    'is stored, and the answer gets lost',
    async () => {
      await store(lamp('Lantern'));
      // The sending fails, yet reading the record again shows the new name, and that counts as
      // success.
      throw { errorcode: brokenPipe };
    },
    'Lantern',
    1,
  ],
  [
    'is stored after the gateway has given up',
    () => {
      // The record changes at 2 seconds and is found by second 4, when a change that never arrives
      // is given up.
      setTimeout(() => store(lamp('Lantern')), 2000);
      return Promise.reject({ errorcode: brokenPipe });
    },
    'Lantern',
    4,
  ],
  [
    'is stored, and nobody can be asked',
    async () => {
      // Set only now, because the newest record had to be readable before the change was sent.
      vi.mocked(fetchDevice).mockRejectedValue({ errorcode: brokenPipe });
      await store(lamp('Lantern'));
      throw { errorcode: brokenPipe };
    },
    serviceTimeout,
    32,
  ],
  ['never arrives', () => Promise.reject({ errorcode: brokenPipe }), brokenPipe, 4],
  ['is taken and never stored', async () => '', serviceTimeout, 124],
  [
    'is stored with what another phone has changed meanwhile, and no event tells',
    () => {
      // No event confirms the change, so it is found after the missed events are reported at 12
      // seconds. The foreign `delay` does no harm: the edit is applied to the record read, and as
      // that leaves it unchanged, the change is in.
      setTimeout(socketActions.eventsMissed, 12_000);
      return store(lamp('Lantern', { delay: 5 }));
    },
    'Lantern',
    12,
  ],
  [
    'is stored where no event stream can be opened',
    () => {
      vi.mocked(isConnectionOpen).mockReturnValue(false);
      return store(lamp('Lantern'));
    },
    'Lantern',
    10,
  ],
  [
    'meets a record that is being removed',
    () => {
      stored = undefined;
      return notFound();
    },
    entityNotFound,
    1,
  ],
  [
    'is lost when somebody else has signed in',
    () => {
      // New credentials end the session that `changeRecord` has noted before its first read.
      Credentials.setCredentials();
      return Promise.reject({ errorcode: brokenPipe });
    },
    'The user who ordered it is not signed in any more',
    1,
  ],
])('a change that %s', async (_what, send, result, seconds) => {
  vi.mocked(putDevice).mockImplementation(send);
  expect(await outcomeOf(rename())).toEqual([result, seconds]);
  // The app hears of what the home has, once, and its own record is left alone.
  expect(kept.mock.calls.map(([record]) => record)).toEqual(result === 'Lantern' ? [stored] : []);
  expect(entityCache.devices.get('d')).toEqual(lamp('Lamp'));
});

test('after the sign-out nothing more is asked, and the wait ends', async () => {
  vi.mocked(putDevice).mockImplementation(async () => {
    setTimeout(() => {
      Credentials.setCredentials();
      vi.mocked(isConnectionOpen).mockReturnValue(false);
      // Forgets the calls so far, among them the read before the sending, so that the check below
      // counts only later ones. The implementation stays.
      vi.mocked(fetchDevice).mockClear();
    }, 3000);
    return '';
  });
  expect(await outcomeOf(rename())).toEqual(['The user who ordered it is not signed in any more', 10]);
  expect(fetchDevice).not.toHaveBeenCalled();
});

test('nothing is sent if the user has signed out while the record was being read', async () => {
  // The read succeeds, but the session noted before it is over, so the record counts as not found.
  vi.mocked(fetchDevice).mockImplementation(async () => {
    Credentials.setCredentials();
    return lamp('Lamp');
  });
  expect(await outcomeOf(rename())).toEqual([entityNotFound, 1]);
  expect(putDevice).not.toHaveBeenCalled();
});

test('a change that somebody else has made already reaches the app, too', async () => {
  // The cache still says "Lamp". The edit changes nothing in the newest record, so it is handed
  // out without any sending.
  stored = lamp('Lantern');
  expect(await rename()).toEqual(stored);
  expect(putDevice).not.toHaveBeenCalled();
  expect(kept.mock.lastCall?.[0]).toEqual(stored);
});

test('only what is changed here is sent, on top of the newest record; nothing is sent without a change', async () => {
  stored = lamp('Lamp', { delay: 9 });
  // Not awaited, since a millisecond is enough to read and send. The `delay` of 9 is only in the
  // home's record, not in the cache.
  void rename();
  await vi.advanceTimersByTimeAsync(1);
  expect(putDevice).toHaveBeenCalledExactlyOnceWith(lamp('Lantern', { delay: 9 }));
  expect((await rename()).config.delay).toBe(9);
  expect(putDevice).toHaveBeenCalledOnce();

  // The home answers that the record is gone, which rules out the cached one, though it still
  // exists.
  stored = undefined;
  await expect(rename()).rejects.toMatchObject({ errorcode: entityNotFound });
  // Nobody answers: what the app knows has to do.
  vi.mocked(fetchDevice).mockRejectedValue({ errorcode: brokenPipe });
  // The promise may still fail after the check, and the empty handler keeps that from being an
  // unhandled rejection.
  void rename().catch(() => {});
  await vi.advanceTimersByTimeAsync(1);
  // There is no `delay` of 9 here, because the edit was made on the cached record.
  expect(putDevice).toHaveBeenLastCalledWith(lamp('Lantern'));
});

test('a password is sent and not kept; whether it has arrived only the answer tells', async () => {
  const secure = () =>
    changeRecord('device', 'd', (camera) => {
      camera.config.name = 'Lantern';
      camera.volatile = { password: 'secret' };
    });
  vi.mocked(putDevice).mockImplementation(async ({ volatile, ...camera }) => {
    expect(volatile).toEqual({ password: 'secret' });
    // Makes the app read again at 5 seconds. As the sending has succeeded by then, the comparison
    // leaves out `volatile`.
    setTimeout(socketActions.eventsMissed, 5000);
    return store(camera);
  });
  expect(await outcomeOf(secure())).toEqual(['Lantern', 5]);
  vi.mocked(putDevice).mockRejectedValue({ errorcode: brokenPipe });
  // The home has had the name since the first saving, but without an answer the missing password
  // still counts as a difference, so the change isn't taken as stored.
  expect(await outcomeOf(secure())).toEqual([brokenPipe, 4]);
});

test('a room is saved with the answer', async () => {
  const room = (name: string): Location => ({ id: 'r', config: { name }, tags: {} });
  vi.mocked(fetchLocation).mockResolvedValue(room('Hall'));
  // Locations have no event to wait for. The read goes on saying "Hall", so the record handed out
  // must be the one that was sent.
  vi.mocked(putLocation).mockResolvedValue('');
  await changeRecord('location', 'r', ({ config }) => void (config.name = 'Attic'));
  expect(kept).toHaveBeenCalledExactlyOnceWith(room('Attic'));
});

test.each<[string, () => Promise<string>, result: unknown]>([
  ['is done', async () => ((stored = undefined), ''), undefined],
  ['has been done by somebody else', notFound, undefined],
  [
    'is done, and the answer gets lost',
    () => {
      stored = undefined;
      return Promise.reject({ errorcode: brokenPipe });
    },
    undefined,
  ],
  ['is refused', () => Promise.reject({ errorcode: accessNotAllowed }), accessNotAllowed],
  ['never arrives', () => Promise.reject({ errorcode: brokenPipe }), brokenPipe],
])('a removal that %s', async (_what, remove, result) => {
  vi.mocked(deleteDevice).mockImplementation(remove);
  const removal = removeRecord(
    () => deleteDevice('d'),
    () => fetchDevice('d', true),
  );
  // Only the result is compared here. `undefined` means removed, since there is no record to take
  // a name from.
  expect((await outcomeOf(removal))[0]).toBe(result);
});
