/*
 * Checks how `UserStorageSyncStore` keeps the homepage settings in step with a back end that an
 * array stands in for. The mocked read and upload functions work on `server`, which tests also
 * change directly to act as another phone. What decides about a reload is the version number in
 * the account's slot compared with the one at the server, and an upload brings the next number as
 * its last entry. Fake timers drive the waits. Store and caches are shared by the tests, so they
 * are reset after each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { errorCodes } from '../../config/errorCodes.ts';
import { log } from '../../log/log.ts';
import type { UserStorageEntry } from '../../records/records.ts';
import { isConnectionOpen } from '../events/webSocketConnection.ts';
import { entityCache } from '../storage/entityCache.ts';
import { KeyPartitionTable } from '../storage/keyPartitionTable.ts';
import { systemActions } from '../stores/actionSets.ts';
import { Credentials } from '../transport/credentials.ts';
import { getUserStorageData, putUserStorageData } from '../transport/dataOperations.ts';
import { UserStorageSyncStore } from './userStorageSync.ts';

vi.mock('../storage/localDatabase.ts');
vi.mock('../events/webSocketConnection.ts');
vi.mock('../transport/dataOperations.ts', { spy: true });

/** The user storage at the back end. */
let server: UserStorageEntry[];
const store = new UserStorageSyncStore();
const { homepage } = entityCache;
const order = (Index: number) => ({ ClimateId: { Index, Visibility: true } });
const orderEntry = (Index: number) => ({
  partition: 'Category',
  key: 'CategoryOrderAndVisibility',
  value: JSON.stringify(order(Index)),
});
const shown = (key: string, Show: string[]) => ({
  partition: 'HomepageDeviceVisibility',
  key,
  value: JSON.stringify({ Show }),
});
const versionEntry = (version: number) => ({ partition: 'Version', key: 'UserData', value: String(version) });
/**
 * Reads the slot of account "a", the name that the mocked `accountName` returns. The two must
 * match.
 */
const localVersion = () => entityCache.slots.get()!.a!.userDataVersion;
/**
 * The entries of each call, those of failed uploads included, so a count here means attempts and
 * not successes.
 */
const uploads = () => vi.mocked(putUserStorageData).mock.calls.map(([entries]) => entries);
/**
 * A function rather than a promise: the rejection comes into being only when the store asks, so
 * none lies about unhandled.
 */
const offline = () => Promise.reject({ errorcode: 1 });

/**
 * Looks at `server` at the time of the call, so a test may assign a new array at any moment.
 * Without a partition, everything is returned.
 */
const read = async (partition?: string, key?: string) =>
  server.filter((entry) => !partition || (entry.partition === partition && entry.key === key));
async function write(entries: UserStorageEntry[]): Promise<any> {
  const isReplaced = (old: UserStorageEntry) =>
    entries.some(({ partition, key }) => old.partition === partition && old.key === key);
  // A replaced entry moves to the end, in the order of the upload. Comparisons with the whole
  // array rely on that.
  server = [...server.filter((old) => !isReplaced(old)), ...entries];
}

beforeEach(() => {
  vi.useFakeTimers();
  vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('a');
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  vi.mocked(getUserStorageData).mockReset().mockImplementation(read);
  vi.mocked(putUserStorageData).mockReset().mockImplementation(write);
  // Version 0 differs from the 4 at the server, so the first load of a test has to read
  // everything.
  entityCache.slots.set({ a: { config: 1, serial: '1', seen: '', userDataVersion: 0 } });
  server = [orderEntry(1), versionEntry(4)];
});

afterEach(() => {
  // Reset comes while the fake clock still runs, so a pending upload cannot pass into the next
  // test on real timers.
  store.reset();
  entityCache.close();
  vi.useRealTimers();
});

test('a first load fetches everything, a later one only when the versions differ', async () => {
  await store.load();
  expect([localVersion(), homepage.categoryOrderAndVisibility]).toEqual([4, order(1)]);
  vi.mocked(getUserStorageData).mockClear();
  await store.load();
  expect(vi.mocked(getUserStorageData).mock.calls).toEqual([['Version', 'UserData']]);
  // The new version is lower than the noted 4, and is still loaded: any difference counts, not
  // just a higher number.
  server = [orderEntry(2), versionEntry(3)];
  await store.load();
  expect([localVersion(), homepage.categoryOrderAndVisibility]).toEqual([3, order(2)]);
});

test('changes made together go in one upload, those made meanwhile in one more', async () => {
  await store.load();
  homepage.categoryOptions = { ClimateId: { ShowDevices: ['d'], Index: 5 } };
  await vi.advanceTimersByTimeAsync(999);
  expect(uploads()).toEqual([]);
  // The change to '2' is made inside the upload call, after its entries were gathered. It must be
  // neither lost nor counted as sent.
  vi.mocked(putUserStorageData).mockImplementationOnce(async (entries) => {
    homepage.dataStructureVersion = '2';
    return write(entries);
  });
  await vi.advanceTimersByTimeAsync(1);
  expect(uploads()).toHaveLength(1);
  expect(uploads()[0]!.at(-1)).toMatchObject(versionEntry(5));
  // Six entries for the options of the categories, plus the version.
  expect(uploads()[0]).toHaveLength(7);
  expect(new Set(uploads()[0]!.map(({ modifiedTime }) => modifiedTime)).size).toBe(1);
  // The next upload starts 5000 ms after the first, not 1000: nothing at 4999, then '2' with
  // version 5 + 1 = 6.
  await vi.advanceTimersByTimeAsync(4999);
  expect(uploads()).toHaveLength(1);
  await vi.advanceTimersByTimeAsync(1);
  expect(uploads()[1]!.map(({ value }) => value)).toEqual(['2', '6']);
  expect([localVersion(), store.state.pending]).toEqual([6, false]);
});

test.each([{ errorcode: errorCodes.entityNotFound }, { errorcode: errorCodes.brokenPipe, status: 404 }])(
  'what somebody arranges first is sent although "not found" stands for an empty place: %j',
  async (answer) => {
    server = [];
    vi.mocked(getUserStorageData).mockImplementation(async (partition, key) => {
      const found = await read(partition, key);
      // Only a read of a single place fails as "not found"; a read of everything gives an empty
      // list. The noted 0 then leads to version 1.
      return partition && !found.length ? Promise.reject(answer) : found;
    });
    await store.load();
    homepage.categoryOrderAndVisibility = order(7);
    await vi.advanceTimersByTimeAsync(1000);
    expect(server).toMatchObject([orderEntry(7), versionEntry(1)]);
  },
);

test('a phone that has never read the settings sends none: it would replace those of other phones', async () => {
  vi.mocked(getUserStorageData).mockImplementation(offline);
  await expect(store.load()).rejects.toEqual({ errorcode: 1 });
  homepage.categoryOrderAndVisibility = order(7);
  await vi.advanceTimersByTimeAsync(1000);
  expect(uploads()).toEqual([]);
});

test('of two choices the later one counts when all is read anew during the upload of the first, which then fails', async () => {
  await store.load();
  // The first upload stays open until the test rejects it, so both reloads fall into its time.
  const { promise, reject } = Promise.withResolvers<never>();
  vi.mocked(putUserStorageData).mockReturnValueOnce(promise);
  for (const choice of [7, 8]) {
    homepage.categoryOrderAndVisibility = order(choice);
    await vi.advanceTimersByTimeAsync(1000);
    // The choice serves as the version, too: 7, then 8. Each differs from the noted one, so
    // `order(2)` is really read and must still not cover the local choice.
    server = [orderEntry(2), versionEntry(choice)];
    await store.onRefreshUserStorage();
    expect(homepage.categoryOrderAndVisibility).toEqual(order(choice));
  }
  reject({ errorcode: 1 });
  await vi.advanceTimersByTimeAsync(5000);
  // Version 8 was read last, so the retry carries 9. It sends only the later choice, `order(8)`.
  expect(server).toMatchObject([orderEntry(8), versionEntry(9)]);
  // Another phone has the last word.
  server = [orderEntry(3), versionEntry(10)];
  await store.onRefreshUserStorage();
  expect(homepage.categoryOrderAndVisibility).toEqual(order(3));
});

test('a failed upload goes with the next pass, with what was changed since', async () => {
  await store.load();
  vi.mocked(putUserStorageData).mockImplementationOnce(offline);
  homepage.categoryOrderAndVisibility = order(7);
  await vi.advanceTimersByTimeAsync(1000);
  // A failure uses up no version: 4 stays noted, and the next upload carries 5 again. It also
  // contains the entry that failed before.
  expect([localVersion(), store.state.pending]).toEqual([4, false]);
  homepage.dataStructureVersion = '3';
  await vi.advanceTimersByTimeAsync(1000);
  expect(server).toContainEqual(expect.objectContaining(orderEntry(7)));
  expect(
    uploads()
      .at(-1)!
      .map(({ value }) => value),
  ).toEqual([JSON.stringify(order(7)), '3', '5']);
});

test('a failed upload is sent again by itself, when the stream is open again at the latest', async () => {
  // The waits differ by chance: with some, an upload would just be due when the stream closes.
  const chance = vi.spyOn(Math, 'random').mockReturnValue(0.5);
  await store.load();
  vi.mocked(isConnectionOpen).mockReturnValue(true);
  vi.mocked(putUserStorageData).mockImplementation(offline);
  homepage.categoryOrderAndVisibility = order(7);
  await vi.advanceTimersByTimeAsync(100_000);
  // The waits grow.
  expect(uploads().length).toBeGreaterThan(3);
  // Without growing waits, a retry every 5 s would make about 20 attempts in these 100 s.
  expect(uploads().length).toBeLessThan(9);

  vi.mocked(isConnectionOpen).mockReturnValue(false);
  vi.mocked(putUserStorageData).mockClear().mockImplementation(write);
  await vi.advanceTimersByTimeAsync(1_000_000);
  expect(uploads()).toEqual([]);
  // The mock still reports a closed stream, so it is this refresh alone that gets the upload
  // going. Exactly one must follow, even in 1000 s.
  await store.onRefreshUserStorage();
  await vi.advanceTimersByTimeAsync(1_000_000);
  expect(uploads()).toEqual([
    [orderEntry(7), versionEntry(5)].map((entry) => expect.objectContaining(entry)),
  ]);
  // `afterEach` restores no spies, so the fixed `Math.random` would otherwise stay for the tests
  // below.
  chance.mockRestore();
});

test('an upload leaves alone what another phone changed while this one was not told', async () => {
  server.push(shown('ClimateId', ['a']), shown('LightingId', ['b']));
  await store.load();
  // Written straight to `server`, without a refresh: the store still notes version 4 when it is
  // about to upload.
  await write([shown('LightingId', ['b', 'other']), versionEntry(5)]);
  // Leaves out LightingId, which must not count as deleting it. The upload holds ClimateId alone,
  // with version 5 + 1 = 6, so the newer settings were read first.
  homepage.deviceVisibility = { ClimateId: { Show: ['a', 'mine'] } };
  await vi.advanceTimersByTimeAsync(1000);
  expect(homepage.deviceVisibility).toMatchObject({
    ClimateId: { Show: ['a', 'mine'] },
    LightingId: { Show: ['b', 'other'] },
  });
  expect(uploads()).toEqual([
    [shown('ClimateId', ['a', 'mine']), versionEntry(6)].map((entry) => expect.objectContaining(entry)),
  ]);
});

test('edits survive reloads and a restart until the back end has them', async () => {
  await store.load();
  homepage.categoryOrderAndVisibility = order(7);
  server = [orderEntry(2), versionEntry(9)];
  await store.onRefreshUserStorage();
  expect(homepage.categoryOrderAndVisibility).toEqual(order(7));

  // The app ends before the upload: only the stored copy is left.
  store.reset();
  // Empties the copy in memory, as a restart does. The edit can now come only from `entityCache`,
  // and the load alone has to get it sent.
  KeyPartitionTable.clearAll();
  await store.load();
  expect(homepage.categoryOrderAndVisibility).toEqual(order(7));
  await vi.advanceTimersByTimeAsync(1000);
  expect(server).toContainEqual(expect.objectContaining(orderEntry(7)));
  // Version 9 was read before the upload, hence 10. With nothing unconfirmed left, later reloads
  // may replace the value.
  expect([localVersion(), KeyPartitionTable.unconfirmed()]).toEqual([10, []]);
});

test('a copy that is older than the noted version is loaded anew', async () => {
  await store.load();
  // The app ends before the entries of the new version are written.
  const written = [...entityCache.userStorage.all()];
  server = [orderEntry(2), versionEntry(9)];
  await store.onRefreshUserStorage();
  // Puts back the entries of version 4 while the slot notes 9. The server has 9 as well, so
  // comparing those two numbers alone would keep `order(1)`.
  void entityCache.userStorage.set(written);
  await store.load();
  expect([localVersion(), homepage.categoryOrderAndVisibility]).toEqual([9, order(2)]);
});

test('after a failed reload the old copy stays, and nothing is sent before a reload succeeds', async () => {
  await store.load();
  server = [orderEntry(2), versionEntry(9)];
  // The version can still be read, but the full read fails: the store learns of version 9 without
  // getting its entries.
  vi.mocked(getUserStorageData).mockImplementation((partition) =>
    partition ? read(partition, 'UserData') : offline(),
  );
  void store.onRefreshUserStorage();
  // Lets the pending promises go on without any time passing, so no upload falls due yet.
  await vi.advanceTimersByTimeAsync(0);
  expect([localVersion(), homepage.categoryOrderAndVisibility]).toEqual([4, order(1)]);

  homepage.dataStructureVersion = '2';
  await vi.advanceTimersByTimeAsync(1000);
  expect(uploads()).toEqual([]);
  vi.mocked(getUserStorageData).mockImplementation(read);
  homepage.dataStructureVersion = '3';
  await vi.advanceTimersByTimeAsync(1000);
  // '3' has replaced '2' under the same key, so one entry goes with version 9 + 1 = 10. The reload
  // before it also brings `order(2)`.
  expect(uploads()[0]!.map(({ value }) => value)).toEqual(['3', '10']);
  expect(homepage.categoryOrderAndVisibility).toEqual(order(2));
});

test('nothing of an account is sent or stored after its sign-out', async () => {
  await store.load();
  homepage.categoryOrderAndVisibility = order(7);
  store.reset();
  await vi.advanceTimersByTimeAsync(10_000);
  expect(uploads()).toEqual([]);

  server = [orderEntry(8), versionEntry(11)];
  // Not awaited yet: the sign-out below comes while the answers are still on their way. They must
  // then change neither the tables nor the noted version, which stays 4.
  const refresh = store.onRefreshUserStorage();
  store.reset();
  entityCache.close();
  await refresh;
  expect([KeyPartitionTable.all(), entityCache.userStorage.all(), localVersion()]).toEqual([[], [], 4]);
});

test('an equal version reloads nothing; a broken entry reads as its default', async () => {
  await store.load();
  vi.mocked(getUserStorageData).mockClear();
  // Goes through the action instead of calling the store, so its subscription is checked, too. The
  // one call is the read of the version.
  systemActions.refreshUserStorage();
  await vi.advanceTimersByTimeAsync(0);
  expect(getUserStorageData).toHaveBeenCalledTimes(1);

  const error = vi.spyOn(log, 'error').mockImplementation(() => {});
  // Cut-off JSON. The getter must log the error and return the default instead of throwing.
  KeyPartitionTable.set('Guidance', 'Tips', '{broken');
  expect(homepage.categoryTips).toEqual({ CurrentTip: 0, DisplayCounter: 0 });
  expect(error).toHaveBeenCalledWith('[Userstorage] Parse error', expect.anything());
});
