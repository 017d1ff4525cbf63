/*
 * Checks how `Homepage` combines entries of the user storage with its defaults, and what it writes
 * back. The entries live in `KeyPartitionTable`, which outlasts a `Homepage`, so it is emptied
 * before each test. Some tests write through the setters, others put JSON text straight into the
 * table to imitate what older or other apps have stored.
 */
import { beforeEach, expect, test } from 'vitest';
import { type CategoryOrder, Homepage, readStoredJson } from './homepage.ts';
import { KeyPartitionTable } from './keyPartitionTable.ts';

/**
 * `Homepage` also passes a fallback as second argument, which is ignored here: without a stored
 * entry the order is empty.
 */
const read = (key: string) => readStoredJson<CategoryOrder>(key, 'Category');
let homepage: Homepage;

beforeEach(() => {
  KeyPartitionTable.clearAll();
  homepage = new Homepage(['a', 'b'], read);
  // Replaces the whole default of `a`, while `b` keeps its empty lists and Index 1.
  homepage.setDefault({ a: { ShowDevices: ['lamp'], Visibility: true, Index: 0 } });
});

test('options are the stored ones, filled up with the defaults', () => {
  expect(homepage.categoryOrderAndVisibility).toEqual({});
  // `b` has no Index and stands first, so it reads as 0, its position; `a` keeps the 0 it was
  // given.
  homepage.categoryOrderAndVisibility = { b: { Visibility: false }, a: { Visibility: false, Index: 0 } };
  homepage.deviceVisibility = { b: { Show: ['door'] } };
  expect(homepage.categoryOrderAndVisibility).toEqual({
    b: { Visibility: false, Index: 0 },
    a: { Visibility: false, Index: 0 },
  });
  // A hidden category reads as its default here.
  expect(homepage.categoryOptions.a).toMatchObject({ ShowDevices: ['lamp'], Visibility: true, Index: 0 });
  // The default Index of `b` is 1, so the 0 shows that a stored zero counts as given.
  expect(homepage.categoryOptions.b).toMatchObject({ ShowDevices: ['door'], ShowScenarios: [], Index: 0 });
});

test('whoever changes what was read changes neither the defaults nor what is stored', () => {
  // Both getters work on deep copies of the defaults, so these pushes reach neither later reads
  // nor the table.
  homepage.categoryOptions.a!.ShowDevices.push('x');
  homepage.deviceVisibility.a!.Show.push('x');
  expect(homepage.deviceVisibility.a!.Show).toEqual(['lamp']);
  expect(KeyPartitionTable.save()).toEqual([]);
});

test('a category that only its plug-in knows has options, too', () => {
  homepage.setDefault({ garden: { ShowDevices: ['pump', 'lamp'] } });
  expect(homepage.categoryOptions.garden!.ShowDevices).toEqual(['pump', 'lamp']);
  // Without a `Hide` list the choice is taken literally, and `lamp` isn't added although it is
  // known.
  homepage.deviceVisibility = { garden: { Show: ['pump'] } };
  expect(homepage.categoryOptions.garden!.ShowDevices).toEqual(['pump']);
});

// The known devices are a, b and new. With `Hide` a, the known ones left are b and new, joined to
// `Show` b: b, new. Without `Show` the entry is dropped and the defaults apply.
test.each<[string, object, string[]]>([
  [
    'a choice shows what has come since, and not what it left out',
    { Show: ['b'], Hide: ['a'] },
    ['b', 'new'],
  ],
  ['an older one says only what it shows', { Show: ['b'] }, ['b']],
  ['one without any list is none', {}, ['a', 'b', 'new']],
])('%s', (_, stored, shown) => {
  KeyPartitionTable.set('a', 'HomepageDeviceVisibility', JSON.stringify(stored));
  homepage.setDefault({ a: { ShowDevices: ['a', 'b', 'new'] } });
  expect(homepage.categoryOptions.a!.ShowDevices).toEqual(shown);
});

test.each<[partition: string, key: string, stored: unknown]>([
  ['Category', 'CategoryOrderAndVisibility', ['a', 'b']],
  ['Category', 'CategoryOrderAndVisibility', { a: true }],
  ['HomepageDeviceVisibility', 'a', { Show: { lamp: true } }],
  ['HomepageScenarioVisibility', 'a', ['rule']],
  ['DefaultCamera', 'a', { Id: {} }],
  ['DefaultCategoryReport', 'a', { DeviceId: ['meter'] }],
  ['CategoryStatus', 'a', { StatusOption: { Active: true } }],
])('%s: an entry that another app stored in its own form counts as none', (partition, key, stored) => {
  // Read before the entry is stored, as the measure for the read after it.
  const defaults = homepage.categoryOptions;
  // The table takes the key first, the rows name the partition first.
  KeyPartitionTable.set(key, partition, JSON.stringify(stored));
  expect(homepage.categoryOptions).toEqual(defaults);
  expect(homepage.categoryOrderAndVisibility).toEqual({});
});

test('written options come back, and only for the categories given', () => {
  const options = {
    DefaultCamera: 'cam',
    ReportDeviceId: 'meter',
    ShowDevices: [],
    ShowScenarios: ['rule'],
    Status: { StatusOption: 'Active' },
    Visibility: true,
    Index: 3,
  };
  homepage.categoryOrderAndVisibility = { b: { Visibility: false, Index: 1 } };
  // `unknown` has no default, so the setter passes over it.
  homepage.categoryOptions = { a: options, unknown: options };
  // The empty `ShowDevices` holds against the default `lamp`: the setter writes no `Hide`, and an
  // empty list counts as given.
  expect(homepage.categoryOptions.a).toEqual(options);
  // The one entry left is the common order, into which the setter merged `a` beside the stored
  // `b`.
  expect(KeyPartitionTable.all().filter(({ key }) => key !== 'a')).toHaveLength(1);
  expect(homepage.categoryOrderAndVisibility.b).toEqual({ Visibility: false, Index: 1 });
});
