/*
 * Runs `LocalDatabase` and the containers built on it against the browser's own IndexedDB, with a
 * map in place of the phone's key store. Tests get an account name of their own and so start with
 * an untouched database. A restart is played by evaluating the module anew: its pass phrase, queue
 * and stores are gone, while the databases and `keys` stay. Failures come from replaced methods of
 * the key store, of `DocumentStore` or of IndexedDB's prototypes.
 */
import { openDB } from 'idb';
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { SecureKeyValueStore } from '../../phone/phone.ts';
import { ConflictError, DocumentStore } from './documentStore.ts';
import { LocalDatabase } from './localDatabase.ts';
import { PersistentArray } from './persistentArray.ts';
import { PersistentBlock } from './persistentBlock.ts';

const keys = new Map<string, string>();
const secureStore = {
  get: vi.fn<SecureKeyValueStore['get']>(),
  set: vi.fn<SecureKeyValueStore['set']>(),
  remove: vi.fn<SecureKeyValueStore['remove']>(),
};
/**
 * Shared by account names and module addresses, so neither repeats: the first test gets
 * `account-0`, its restarts load `?run=1` and `?run=2`, and the next test gets `account-3`.
 */
let runs = 0;
let account: string;

/** What a restart of the app leaves: the databases and the phone's keys. */
async function restart(): Promise<typeof LocalDatabase> {
  // A new query makes a new module address, which the browser evaluates afresh. The module's own
  // imports keep their addresses and stay shared.
  const address = `./localDatabase.ts?run=${runs++}`;
  return (await import(/* @vite-ignore */ address)).LocalDatabase;
}

/**
 * Goes past `LocalDatabase` to show what is really stored, without deciphering it.
 */
const rawDocuments = async (name: string) => (await openDB(`BrivolaData-${name}`)).getAll('documents');

beforeEach(() => {
  // Only modules from `restart` notice this. The `LocalDatabase` imported above keeps the pass
  // phrase that it once obtained.
  keys.clear();
  secureStore.get.mockImplementation(async (key) => keys.get(key));
  secureStore.set.mockImplementation(async (key, value) => void keys.set(key, value));
  globalThis.nativePhone = { device: {} as any, secureStore };
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  account = `account-${runs++}`;
});

test('documents survive a restart, enciphered, each in the database of the account current at the call', async () => {
  const first = await restart();
  await Promise.all([first.open(account), first.set('before', 'x', false, account)]);
  // The partition is fixed when `set` is called, so this goes to the first account although the
  // next line makes another one current. Awaiting the last write covers this one too, because all
  // accounts share one queue.
  void first.set('home', { name: 'Grüne Höhe 7 🏡' });
  void first.open(`${account}-other`);
  await first.set('home', 'other');
  expect(keys.get('PassPhrase')).toMatch(/^[0-9a-f]{32}$/);
  // Three writes to two databases have needed only one pass phrase.
  expect(secureStore.set).toHaveBeenCalledTimes(1);
  expect(JSON.stringify(await rawDocuments(account))).not.toContain('Höhe');

  const second = await restart();
  await second.open(account);
  expect(await second.get('home')).toEqual({ name: 'Grüne Höhe 7 🏡' });
  expect(await second.get('home', `${account}-other`)).toBe('other');
  expect(await second.ids()).toEqual(['before', 'home']);
  expect(await second.get('missing')).toBeUndefined();
  await second.remove('home');
  expect(await second.ids()).toEqual(['before']);
});

test('after a lost pass phrase nothing is readable, and everything can be stored anew', async () => {
  const first = await restart();
  await first.set('home', 'old', false, account);
  keys.clear();
  const second = await restart();
  // The second module finds no key and makes a new phrase. Deciphering with it fails, which `read`
  // turns into undefined. The write below succeeds because it needs only the old document's
  // revision, not its content.
  expect(await second.get('home', account)).toBeUndefined();
  await second.set('home', 'new', false, account);
  expect(await second.get('home', account)).toBe('new');
});

test('a key store that fails for a while costs a reload, not the pass phrase', async () => {
  const first = await restart();
  await first.set('kept', 'old', false, account);
  await first.set('replaced', 'old', false, account);
  const phrase = keys.get('PassPhrase');

  const second = await restart();
  secureStore.get.mockRejectedValue(new Error('locked'));
  expect(await second.get('kept', account)).toBeUndefined();
  // Both attempts fail for want of the phrase, so `write` erases the old document, which takes no
  // phrase.
  await second.set('replaced', 'new', false, account);
  secureStore.get.mockImplementation(async (key) => keys.get(key));
  // The rejected read leaves `preparePassPhrase` before it makes a new phrase, so the stored one
  // isn't overwritten and 'kept' is readable again below.
  expect(keys.get('PassPhrase')).toBe(phrase);
  expect(await second.get('kept', account)).toBe('old');
  // The outdated document must not be served in place of what could not be written.
  expect(await second.get('replaced', account)).toBeUndefined();
});

test('a write that meets a newer revision leaves the document; a full or closed database harms nobody', async () => {
  await LocalDatabase.set('home', 'old', false, account);
  // After two conflicts `write` leaves the stored document alone. Any other failure makes it erase
  // the document, as the full database further down shows.
  const put = vi.spyOn(DocumentStore.prototype, 'put').mockRejectedValue(new ConflictError());
  await LocalDatabase.set('home', 'new', false, account);
  expect(put).toHaveBeenCalledTimes(2);
  expect(await LocalDatabase.get('home', account)).toBe('old');

  put.mockRestore();

  // An uncaught failure would fail the run.
  const breakOff = (method: 'put' | 'get') => {
    const original = IDBObjectStore.prototype[method];
    return vi.spyOn(IDBObjectStore.prototype, method).mockImplementation(function (
      this: IDBObjectStore,
      value: any,
    ) {
      const request = original.call(this, value);
      // The request has been made but its transaction is gone, so it ends in an error event, as
      // with a real failure of the database.
      this.transaction.abort();
      return request;
    });
  };
  const read = breakOff('get');
  expect(await LocalDatabase.get('home', account)).toBeUndefined();
  read.mockRestore();
  const full = breakOff('put');
  expect(await LocalDatabase.set('home', 'new', false, account)).toBe(false);
  expect(full).toHaveBeenCalledTimes(2);
  expect(await LocalDatabase.get('home', account)).toBeUndefined();
  full.mockRestore();

  // Another window that deletes the database closes ours.
  await new Promise((resolve) => (indexedDB.deleteDatabase(`BrivolaData-${account}`).onsuccess = resolve));
  // `LocalDatabase` still holds the same `DocumentStore` for this partition, so that one has to
  // get over the lost connection.
  await LocalDatabase.set('home', 'again', false, account);
  expect(await LocalDatabase.get('home', account)).toBe('again');
});

test('a database that does not open holds nobody up for long, and serves as soon as it does', async () => {
  const limit = vi.spyOn(staticConfig.generalStatic, 'SHORT_TIMEOUT', 'get' as never);
  limit.mockReturnValue(50 as never);
  // Bound before the spy is in place; otherwise the replacement would call itself.
  const open = indexedDB.open.bind(indexedDB);
  let request: IDBOpenDBRequest;
  let wake = () => {};
  vi.spyOn(IDBFactory.prototype, 'open').mockImplementation((...how) => {
    request = open(...how);
    const listen = request.addEventListener.bind(request);
    request.addEventListener = (...what: Parameters<typeof listen>) => {
      const [type, listener] = what;
      // Only the news of success is withheld, for `wake` to deliver later. Other events, such as
      // the one for creating the stores, still get through, so the database does open.
      if (type === 'success') wake = () => (listener as () => void)();
      else listen(...what);
    };
    return request;
  });
  const start = Date.now();
  await Promise.all(Array.from({ length: 200 }, () => LocalDatabase.get('home', account)));
  // One after the other they would take ten seconds.
  expect(Date.now() - start).toBeLessThan(5000);
  limit.mockRestore();
  // A busy machine may take longer than the limit to open it.
  await expect.poll(() => request.readyState).toBe('done');
  wake();
  // Repeated until it succeeds, since the store may take up the late connection only after `wake`
  // has returned.
  await expect.poll(() => LocalDatabase.set('home', 'new', false, account)).toBe(true);
  expect(await LocalDatabase.get('home', account)).toBe('new');
});

test('a database that hangs holds up one operation, and serves nothing outdated once it is well again', async () => {
  await LocalDatabase.set('home', 'old', false, account);
  const limit = vi.spyOn(staticConfig.generalStatic, 'SHORT_TIMEOUT', 'get' as never);
  limit.mockReturnValue(200 as never);
  // `count` is a real request, so the transaction can end, but with its `addEventListener` emptied
  // the code waiting for the result never gets it.
  const hanging = vi.spyOn(IDBObjectStore.prototype, 'get').mockImplementation(function (
    this: IDBObjectStore,
  ) {
    // Nobody hears of its success.
    return Object.assign(this.count(), { addEventListener() {} });
  });
  const start = Date.now();
  const written = Array.from({ length: 50 }, (_, index) => LocalDatabase.set(`${index}`, 1, false, account));
  expect(await LocalDatabase.set('home', 'new', false, account)).toBe(false);
  await Promise.all(written);
  // If all 50 writes waited out two attempts of 200 ms each, they would take 20 seconds.
  expect(Date.now() - start).toBeLessThan(5000);
  hanging.mockRestore();
  limit.mockRestore();

  const next = await restart();
  // If the removal failed like the write, 'old' is still in the database. The list of outdated
  // places outlives the module and hides it until a write succeeds.
  expect(await next.get('home', account)).toBeUndefined();
  await next.set('home', 'newest', false, account);
  expect(await next.get('home', account)).toBe('newest');
});

test.each([
  ['of a later version', 7, 'documents'],
  ['without its store', 1, 'other'],
])('a database %s gives way to a new one', async (_what, version, store) => {
  const upgrade = (database: { createObjectStore(name: string): unknown }) =>
    void database.createObjectStore(store);
  // Closed at once, because an open connection would block deleting or upgrading the database.
  (await openDB(`BrivolaData-${account}`, version, { upgrade })).close();
  expect(await LocalDatabase.set('home', 'new', false, account)).toBe(true);
  expect(await LocalDatabase.get('home', account)).toBe('new');
});

test('clear deletes all of one account in its turn, and only that', async () => {
  // More than `clear` removes in one go: 250 documents make bulks of 100, 100 and 50.
  const ids = Array.from({ length: 250 }, (_, index) => `document ${index}`);
  await Promise.all(ids.map((id) => LocalDatabase.set(id, id, true, account)));
  await LocalDatabase.set('kept', 1, true, `${account}-other`);
  void LocalDatabase.set('document 0', 'changed', true, account);
  const cleared = LocalDatabase.clear(account);
  // `clear` has emptied `waitingWrites`, so this isn't merged into the write of 'changed' but gets
  // its own place in the queue, behind the deletion.
  void LocalDatabase.set('document 0', 'later', true, account);
  expect(await cleared).toEqual({ ok: true });
  expect(await LocalDatabase.ids(account)).toEqual(['document 0']);
  expect(await LocalDatabase.get('document 0', account)).toBe('later');
  expect(await LocalDatabase.ids(`${account}-other`)).toEqual(['kept']);
});

test('a burst of changes to one container is written once, with the last state', async () => {
  const put = vi.spyOn(DocumentStore.prototype, 'put');
  await LocalDatabase.open(account);
  const rooms = new PersistentBlock<{ id: string }>('rooms');
  for (let index = 0; index < 50; index++) rooms.define(`${index}`, { id: `${index}` });
  // Takes its turn behind the pending writes, so the calls of `put` are counted after them.
  await LocalDatabase.ids();
  expect(put.mock.calls.length).toBeLessThan(3);
  expect(Object.keys((await LocalDatabase.get('rooms')) as object)).toHaveLength(50);
});

test('while a home loads writes are held back, until they are read or it takes too long', async () => {
  const put = vi.spyOn(DocumentStore.prototype, 'put');
  await LocalDatabase.open(account);
  const release = LocalDatabase.holdWrites();
  const written = LocalDatabase.set('home', 'old');
  void LocalDatabase.set('home', 'new');
  await new Promise((resolve) => setTimeout(resolve, 50));
  expect(put).not.toHaveBeenCalled();
  // Reading lets the held writes go first. The second `set` had only replaced the content of the
  // waiting one, so 'new' is written and the promise of the first call stands for both.
  expect(await LocalDatabase.get('home')).toBe('new');
  expect(await written).toBe(true);

  // The hold is still in force after that read, so this write waits for `release`.
  const later = LocalDatabase.set('home', 'newest');
  release();
  expect(await later).toBe(true);

  // Must precede `holdWrites`, whose timer of 10,000 ms then runs on the fake clock. The real
  // clock returns before the write is awaited.
  vi.useFakeTimers();
  LocalDatabase.holdWrites();
  const last = LocalDatabase.set('home', 'last');
  vi.advanceTimersByTime(10_000);
  vi.useRealTimers();
  expect(await last).toBe(true);
});

test('a container is filled by opening the account, unless it was changed meanwhile', async () => {
  await LocalDatabase.set('numbers', [1, 2], false, account);
  await LocalDatabase.set('rooms', {}, false, account);
  await LocalDatabase.set('wrong', { not: 'a list' }, false, account);

  const numbers = new PersistentArray<number>('numbers');
  const rooms = new PersistentBlock<{ id: string }>('rooms');
  const wrong = new PersistentArray<number>('wrong');
  await LocalDatabase.open(account);
  expect(numbers.all()).toEqual([1, 2]);
  // An empty map counts as loaded: `fromDb` tells it from a document that is missing or, like
  // 'wrong', has the wrong shape.
  expect([rooms.fromDb, rooms.getAll()]).toEqual([true, []]);
  expect([wrong.fromDb, wrong.all()]).toEqual([false, []]);

  const opening = LocalDatabase.open(account);
  // Set while the stored [1, 2] is still being read; the late result must not replace it.
  void numbers.set([3]);
  await opening;
  expect(numbers.all()).toEqual([3]);

  // What is stored right after a clear is neither hidden by the old content nor dropped with it.
  void numbers.clear();
  expect(numbers.all()).toEqual([]);
  void numbers.set([7]);
  expect(await LocalDatabase.get('numbers')).toEqual([7]);
});
