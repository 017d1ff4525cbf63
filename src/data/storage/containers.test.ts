/*
 * Checks how the data containers behave at their edges: full lists, several matches for one
 * record, and changes that arrive while a stored copy is being read. The tests of secure values
 * put a fake `secureStore` on a stubbed `nativePhone` and create further containers with the same
 * key, which find what the earlier one left, as after a restart. Fake timers let slow writes and
 * long waits pass at once.
 */
import { expect, test, vi } from 'vitest';
import { log } from '../../log/log.ts';
import { GlobalValue } from '../../phone/globalValue.ts';
import { Scenario } from '../../rules/model/scenario.ts';
import { CryptoValue } from './cryptoValue.ts';
import { IndexedArray } from './indexedArray.ts';
import { LocalDatabase } from './localDatabase.ts';
import { PersistentArray } from './persistentArray.ts';
import { ScenarioData } from './scenarioData.ts';
import { VolatileArray } from './volatileArray.ts';
import { VolatileBlock } from './volatileBlock.ts';
import { VolatileValue } from './volatileValue.ts';

test('a full list drops its oldest records, but keeps everything that is added at once', () => {
  const list = new VolatileArray<number>('list', 5);
  list.pushAll([1, 2, 3, 4, 5]);
  list.push(6);
  expect(list.all()).toEqual([2, 3, 4, 5, 6]);
  // Nothing matches 7, so it is added at the end and 2 makes room.
  list.replaceOrPush(7, (record) => record === 7);
  expect(list.all()).toEqual([3, 4, 5, 6, 7]);
  // Room is made before the insertion: 3 goes, then 8 takes index 1 of [4, 5, 6, 7]. The other
  // order would give [8, 4, 5, 6, 7].
  list.insert(1, 8);
  expect(list.all()).toEqual([4, 8, 5, 6, 7]);
  // Six records exceed the limit of five, yet none of them is cut; only the former ones go.
  list.pushAll([10, 11, 12, 13, 14, 15]);
  expect(list.all()).toEqual([10, 11, 12, 13, 14, 15]);
});

test('of several matches only the last is replaced', () => {
  const list = new VolatileArray<{ id: number; name: string }>('list');
  list.set([
    { id: 1, name: 'a' },
    { id: 1, name: 'b' },
  ]);
  list.replaceOrPush({ id: 1, name: 'c' }, ({ id }) => id === 1);
  expect(list.map(({ name }) => name)).toEqual(['a', 'c']);
});

test('an indexed list answers like a walked one after every kind of write', () => {
  interface Entry {
    id: string;
    part: string;
    value: number;
  }
  const list = new IndexedArray<Entry, 'id' | 'part'>('indexed', ['id', 'part']);
  const entry = (id: string, part: string, value = 0) => ({ id, part, value });
  const writes: (() => void)[] = [
    () => list.set([entry('a', '1'), entry('b', '2'), entry('a', '3')]),
    () => list.push(entry('b', '4')),
    () => list.replaceOrPushBy('part', entry('a', '3', 7)),
    () => list.replaceOrPushBy('part', entry('b', '1', 8)),
    () => list.replaceOrPushBy('part', entry('c', '5', 9)),
    () => list.removeAll(({ part }) => part === '2'),
    () => list.insert(0, entry('c', '6')),
    () => list.replaceOrPush(entry('a', '9'), ({ id }) => id === 'c'),
    () => list.clear(),
    () => list.push(entry('a', '1')),
  ];
  for (const write of writes) {
    const before = list.revision;
    write();
    expect(list.revision).toBeGreaterThan(before);
    for (const id of ['a', 'b', 'c']) {
      expect(list.filterBy('id', id)).toEqual(list.filter((each) => each.id === id));
    }
    // Parts 7 and 8 never occur, so a miss is compared as well. `toBe` asks for the same object,
    // not an equal one.
    for (const part of '123456789') {
      expect(list.firstBy('part', part)).toBe(list.first((each) => each.part === part));
    }
  }
});

test('a map keeps the last record of an id and knows no inherited names', () => {
  const map = new VolatileBlock<{ id: string; value: number }>('map');
  const list = [
    { id: 'a', value: 1 },
    { id: 'a', value: 2 },
    { id: 'b', value: 3 },
  ];
  map.setWith(list, ({ id }) => id);
  expect(map.value()).toEqual({ a: list[1], b: list[2] });
  // A plain object would inherit both names and seem to hold them as records.
  expect([map.has('constructor'), map.get('toString')]).toEqual([false, undefined]);
  const copy = map.withOut(({ id }) => id === 'a');
  // The copy has records of its own: writing 9 into it leaves the 3 in the map.
  copy.b!.value = 9;
  expect(map.get('b')!.value).toBe(3);
  map.setWith(undefined, ({ id }) => id);
  expect(map.getAll()).toEqual([]);
});

test('what comes in while the stored copy is being read stays, and what is forgotten then does not come back', async () => {
  const list = new PersistentArray<string>('stored list');
  vi.spyOn(LocalDatabase, 'set').mockResolvedValue(true);
  const loadDuring = async (change: () => unknown) => {
    vi.spyOn(LocalDatabase, 'get').mockImplementation(async () => {
      // Runs when `load` has begun to read but has not yet received the old content, the gap in
      // which a late result could overwrite a newer change.
      void change();
      return ['old'];
    });
    await list.load();
    return list.all();
  };
  expect(await loadDuring(() => list.set(['new']))).toEqual(['new']);
  expect(await loadDuring(() => list.unload())).toEqual([]);
});

test('a value in memory falls back on its default for whatever tests false; one in local storage does not', () => {
  const value = new VolatileValue<unknown>('value');
  value.setDefault('default');
  const stored = new GlobalValue<unknown>('stored');
  stored.setDefault('first');
  for (const empty of [0, false, '']) {
    value.set(empty);
    expect(value.get()).toBe('default');
    stored.set(empty);
    expect(new GlobalValue('stored').get()).toBe(empty);
  }
  localStorage.setItem('stored', 'null');
  const none = new GlobalValue('stored');
  // A stored null counts as no value, so the default is written to local storage, where the next
  // instance, which is given no default, finds it.
  none.setDefault('again');
  expect(new GlobalValue('stored').get()).toBe('again');
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  localStorage.setItem('stored', '{broken');
  expect(new GlobalValue('stored').get()).toBeUndefined();
});

test('a secure value survives in the key store only, and its text never reaches the log', async () => {
  const warn = vi.spyOn(log, 'warn').mockImplementation(() => {});
  const keys = new Map<string, string>([['token', 'broken secret']]);
  const secureStore = {
    get: async (key: string) => keys.get(key),
    set: async (key: string, text: string) => void keys.set(key, text),
    remove: async (key: string) => void keys.delete(key),
  };
  vi.stubGlobal('nativePhone', { secureStore });
  const token = new CryptoValue<string>('token', { to: JSON.stringify, from: JSON.parse });
  await token.load();
  expect(token.get()).toBeUndefined();
  // As an upload writes it: in JSON an error says nothing.
  expect(String(warn.mock.calls)).not.toContain('secret');

  token.set('new');
  const again = new CryptoValue<string>('token', token.transform);
  await again.load();
  // Evaluated from left to right: `pop` returns the value and clears it, so `get` finds none and
  // the key store is already empty when its size is read.
  expect([again.pop(), again.get(), keys.size]).toEqual(['new', undefined, 0]);

  keys.set('token', '"old"');
  const loading = token.load();
  // Raises the count of changes that `load` noted before reading, so the old text is dropped when
  // it arrives.
  token.set('signed in meanwhile');
  await loading;
  expect(token.get()).toBe('signed in meanwhile');
});

test('what the key store refuses, as while the phone is being locked, is stored later, unless it is outdated', async () => {
  vi.useFakeTimers();
  vi.spyOn(log, 'error').mockImplementation(() => {});
  const written: string[] = [];
  let isLocked = true;
  const set = async (_key: string, text: string) => {
    if (isLocked) throw new Error('locked');
    written.push(text);
  };
  vi.stubGlobal('nativePhone', { secureStore: { set } });
  const token = new CryptoValue<string>('renewed', { to: String, from: String });
  token.set('first');
  // Waits behind `first`. Both fail while the store is locked, but when the repeat of `first` is
  // due, it is no longer the newest change and is dropped. Only `second` is tried until it
  // succeeds.
  token.set('second');
  await vi.advanceTimersByTimeAsync(60_000);
  isLocked = false;
  await vi.advanceTimersByTimeAsync(600_000);
  expect(written).toEqual(['second']);
  vi.useRealTimers();
});

test('a sign-out holds, and a later sign-in too, with a key store that is slow or hangs', async () => {
  vi.useFakeTimers();
  vi.spyOn(log, 'error').mockImplementation(() => {});
  const keys = new Map<string, string>();
  // Read when an operation starts, so a new pause affects only operations that start afterwards.
  let pause = 2000;
  const later = (work: () => void) =>
    pause === Infinity
      ? new Promise<void>(() => {})
      : new Promise<void>((resolve) => setTimeout(() => resolve(work()), pause));
  const secureStore = {
    get: async (key: string) => keys.get(key),
    set: (key: string, text: string) => later(() => void keys.set(key, text)),
    remove: (key: string) => later(() => void keys.delete(key)),
  };
  vi.stubGlobal('nativePhone', { secureStore });
  const start = async () => {
    const token = new CryptoValue<string>('account', { to: String, from: String });
    await token.load();
    return token;
  };

  const first = await start();
  first.set('ann');
  // Makes the removal far quicker than the write of `ann` under way. Started at once, it would end
  // first and the write would bring `ann` back; it has to wait its turn.
  pause = 1;
  first.clear();
  await vi.advanceTimersByTimeAsync(5000);
  expect(keys.size).toBe(0);

  first.set('ann');
  await vi.advanceTimersByTimeAsync(1);
  pause = Infinity;
  first.clear();
  first.set('ben');
  await vi.advanceTimersByTimeAsync(60_000);
  pause = 1;
  // Stands for the next start of the app. The removal never ended, so the mark set by `clear` is
  // still there, and `load` removes the stored `ann` instead of reading it.
  const next = await start();
  expect(next.get()).toBeUndefined();
  next.set('ben');
  await vi.advanceTimersByTimeAsync(10);
  expect((await start()).get()).toBe('ben');

  // The app ends while the removal waits for a sign-in that is still being stored.
  next.set('cleo');
  // The write of `cleo` has already started with a pause of 1 and ends; the removal behind it
  // hangs. The text therefore stays in the key store, and only the mark keeps the next start from
  // reading it.
  pause = Infinity;
  next.clear();
  await vi.advanceTimersByTimeAsync(10);
  expect(keys.get('account')).toBe('cleo');
  expect((await start()).get()).toBeUndefined();
  vi.useRealTimers();
});

test('working data of the rule editor is gone once it is cleared', () => {
  const data = new ScenarioData();
  expect(data.popObject('draft')).toBeUndefined();
  data.scenarios.push(new Scenario());
  data.addOrUpdateObject('draft', { name: 'x' });
  expect(data.popObject('draft')).toEqual({ name: 'x' });
  expect(data.getObject('draft')).toBeUndefined();
  data.currentInteraction = { id: 2 };
  data.clear();
  expect([data.currentInteraction, data.scenarios]).toEqual([undefined, []]);
});
