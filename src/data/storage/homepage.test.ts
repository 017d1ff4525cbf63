import { beforeEach, expect, test } from 'vitest';
import { type CategoryOrder, Homepage, readStoredJson } from './homepage.ts';
import { KeyPartitionTable } from './keyPartitionTable.ts';

const read = (key: string) => readStoredJson<CategoryOrder>(key, 'Category');
let homepage: Homepage;

beforeEach(() => {
  KeyPartitionTable.clearAll();
  homepage = new Homepage(['a', 'b'], read);
  homepage.setDefault({ a: { ShowDevices: ['lamp'], Visibility: true, Index: 0 } });
});

test('options are the stored ones, filled up with the defaults', () => {
  expect(homepage.categoryOrderAndVisibility).toEqual({});
  homepage.categoryOrderAndVisibility = { b: { Visibility: false }, a: { Visibility: false, Index: 0 } };
  homepage.deviceVisibility = { b: { Show: ['door'] } };
  expect(homepage.categoryOrderAndVisibility).toEqual({
    b: { Visibility: false, Index: 0 },
    a: { Visibility: false, Index: 0 },
  });
  // A hidden category reads as its default here.
  expect(homepage.categoryOptions.a).toMatchObject({ ShowDevices: ['lamp'], Visibility: true, Index: 0 });
  expect(homepage.categoryOptions.b).toMatchObject({ ShowDevices: ['door'], ShowScenarios: [], Index: 0 });
});

test('whoever changes what was read changes neither the defaults nor what is stored', () => {
  homepage.categoryOptions.a!.ShowDevices.push('x');
  homepage.deviceVisibility.a!.Show.push('x');
  expect(homepage.deviceVisibility.a).toEqual({ Show: ['lamp'] });
  expect(KeyPartitionTable.save()).toEqual([]);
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
  homepage.categoryOptions = { a: options, unknown: options };
  expect(homepage.categoryOptions.a).toEqual(options);
  expect(KeyPartitionTable.all().filter(({ key }) => key !== 'a')).toHaveLength(1);
  expect(homepage.categoryOrderAndVisibility.b).toEqual({ Visibility: false, Index: 1 });
});
