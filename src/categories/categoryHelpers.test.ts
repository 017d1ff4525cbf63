/*
 * Checks the order of the home categories and of devices, the split of a category's devices into
 * groups, and the lookup of icons by path. The tests share entityCache and fill only the parts
 * that they need.
 */
import { expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryOrder } from '../data/storage/homepage.ts';
import { log } from '../log/log.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';
import { getCategoryItems } from './categoryDeviceHelpers.ts';
import { getSortedCategories } from './categoryHelpers.ts';
import { getIcon, sortDevices } from './homeCategoryData.ts';

vi.mock('../data/storage/localDatabase.ts');

const category = (CategoryId: string, more = {}) => ({ CategoryId, ...more }) as unknown as CategoryRecord;
const [first, second, third] = staticConfig.generalStatic.allCategories as [string, string, string];

test('categories stand where the user put them, the others in the order of the app', () => {
  // The categories go in against the order of the app, so a result in that order was really
  // sorted. The extra fields follow the same positions: the first object belongs to the third
  // category.
  const order = (stored: CategoryOrder, ...more: object[]) =>
    getSortedCategories(
      [third, second, first].map((id, position) => category(id, more[position])),
      stored,
    ).map(({ id, visible }) => (visible ? id : `hidden ${id}`));
  expect(order({ [third]: { Index: 1 } })).toEqual([first, third, second]);
  // A place beyond the end is no error: the slots grow to eight, the gaps take first and second,
  // and what stays empty is filtered out.
  expect(order({ [third]: { Index: 7 } })).toEqual([first, second, third]);
  // Both claim place 0. The third comes first in the input and gets it; the second queues and
  // follows the first by the app's order.
  expect(order({ [third]: { Index: 0 }, [second]: { Index: 0 } })).toEqual([third, first, second]);
  expect(order({ [third]: { Index: 0 } }, { ShouldBeHidden: () => true })).toEqual([first, second]);
  // It takes its turn among the waiting, and leaves no gap.
  expect(order({ [third]: { Index: 1 } }, {}, { ShouldBeHidden: () => true })).toEqual([third, first]);
  // The user's Visibility wins both ways: the second category is shown although its plug-in says
  // Hidden, and the first stays in the list, marked as not visible.
  const hidden = { Visibility: false };
  expect(order({ [first]: hidden, [second]: { Visibility: true } }, {}, { Hidden: true })).toEqual([
    `hidden ${first}`,
    second,
    third,
  ]);
});

test('a plug-in whose test fails keeps its category', () => {
  vi.spyOn(log, 'error').mockImplementation(() => {});
  // A throwing test has to count as "not hidden", or one faulty plug-in would take its category
  // off the home screen.
  const ShouldBeHidden = () => {
    throw new Error('made to fail');
  };
  expect(getSortedCategories([category(first, { ShouldBeHidden })])).toHaveLength(1);
});

const device = (id: string, room: string, name: string): Device => ({
  id,
  product: 'P',
  type: 'T',
  version: '1',
  config: { name },
  location: `/location/${room}`,
});

test('devices stand by room, then by name, and never two rooms mixed', () => {
  void entityCache.locations.set({
    a: { id: 'a', config: { name: 'hall' } } as never,
    b: { id: 'b', config: { name: 'Hall' } } as never,
    c: { id: 'c', config: { name: 'attic' } } as never,
  });
  // Rooms a and b differ only in the case of their names. Were they taken for one room, device 2,
  // named "A", would stand before device 1, named "b".
  const devices = [device('1', 'a', 'b'), device('2', 'b', 'A'), device('3', 'c', 'Z')];
  void entityCache.devices.set(Object.fromEntries(devices.map((each) => [each.id, each])));
  entityCache.devicePluginByDeviceId.set({ 1: {}, 2: {}, 3: {} });
  expect(sortDevices(devices).map(({ id }) => id)).toEqual(['3', '1', '2']);
});

test('the climate has the rooms first and what stands behind them second; cameras go by themselves', () => {
  const warn = vi.spyOn(log, 'warn').mockImplementation(() => {});
  const plugin = (Type: string) => ({ plugin: { type: 'device', Type } as unknown as PluginRecord });
  entityCache.devicePluginByDeviceId.set({
    room: plugin('Virtual'),
    sensor: plugin('Device'),
    camera: { ...plugin('AddIn'), supportedDevice: { DeviceUid: 'C', IsCamera: true } },
  });
  const devices = ['room', 'sensor', 'camera', 'stranger'].map((id) => device(id, 'a', id));
  const groups = (of: CategoryRecord) =>
    Object.values(getCategoryItems(of, [undefined, ...devices])).map((list: Device[]) =>
      list.map(({ id }) => id),
    );
  // The stranger has no plug-in: the climate drops it with the one warning, the other category
  // keeps it. The undefined entry is skipped in both.
  expect(groups(category('ClimateId'))).toEqual([['room'], ['sensor', 'camera'], []]);
  expect(warn).toHaveBeenCalledOnce();
  expect(groups(category('SecurityId', { IsCameraModule: true }))).toEqual([
    ['room', 'sensor', 'stranger'],
    [],
    ['camera'],
  ]);
});

test('texts name icons by their path in the configuration', () => {
  expect(getIcon('@generalStatic.System.Check')).toBe(staticConfig.generalStatic.System.Check);
  expect([getIcon('System.Check'), getIcon('@generalStatic.None.Check')]).toEqual([undefined, undefined]);
});
