/*
 * Tests saving devices, adding and removing rooms, the filters by room and missing type, and the
 * figures of the temperature slider. The calls to the home are mocked, so each case decides how
 * they answer, while the system actions really run: `arrived` records the devices they announce,
 * and the `LocationsStore` is created so that announced rooms reach the cache. Both are set up
 * once for all cases, and `beforeEach` resets the mocks and empties the devices, the rooms and the
 * plug-in entries by device id.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { PluginRecord } from '../../records/pluginRecord.ts';
import type { Device } from '../../records/records.ts';
import { languageService } from '../../text/languageService.ts';
import { LocationsStore } from '../homeStores/locationsStore.ts';
import { entityCache } from '../storage/entityCache.ts';
import { listenTo } from '../stores/actionSet.ts';
import { actions, systemActions } from '../stores/actionSets.ts';
import { deleteLocation, fetchDevice, postLocation, putDevice } from '../transport/homeOperations.ts';
import {
  addLocation,
  removeLocation,
  filterDevicesForLocation,
  getLocationNameForDevice,
} from './deviceLocationHelpers.ts';
import { getDevicesWithoutType, saveDevice } from './deviceOperations.ts';
import { getLocationName, isLocationNameUnique, sortLocations } from './locationHelpers.ts';
import {
  getSliderRangeFromVrccTemperatureConfig,
  getSliderValueTagsFromVrccTemperatureConfig,
} from './vrccTemperature.ts';

vi.mock('../storage/localDatabase.ts');
vi.mock('../transport/homeOperations.ts');

const { deviceType, deviceUIds, vrccSliderOptions } = staticConfig.generalStatic;
const { brokenPipe, invalidParameter } = staticConfig.errorCodes;

const device = (id: string, more: Partial<Device> = {}): Device => ({
  id,
  product: 'Demo.ORX',
  type: 'Plug',
  version: '1.0',
  config: { name: id },
  ...more,
});
/**
 * `deviceUIds.VRCC` has no version, so taking off its last part leaves the product. Product and
 * type must both fit for `isVrcc` to recognise the device.
 */
const vrcc = (id: string, more: Partial<Device> = {}) =>
  device(id, { product: deviceUIds.VRCC.replace('.VRCC', ''), type: deviceType.VRCC, ...more });

const arrived = vi.fn();
// Registered outside the cases: resetting the mock forgets its calls but does not end the
// listening.
listenTo({ onAddOrUpdateDevice: arrived }, systemActions);
new LocationsStore();

beforeEach(() => {
  // Has to come before the spies on `log`, since a reset after them would take away their silent
  // implementations.
  vi.resetAllMocks();
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  vi.spyOn(log, 'error').mockImplementation(() => {});
  languageService.setLanguage('en');
  void entityCache.devices.set({});
  void entityCache.locations.set({});
  entityCache.devicePluginByDeviceId.set({});
});

test('a saved device is stored without what is sent only once; a failed save changes nothing, and is told', async () => {
  const camera = device('camera', { volatile: { password: 'secret' } });
  await saveDevice(camera);
  expect(putDevice).toHaveBeenCalledWith(camera);
  expect(arrived).toHaveBeenCalledExactlyOnceWith(device('camera'));
  const told = vi.fn();
  const stopListening = listenTo({ onNewTakeOver: told }, actions);
  vi.mocked(putDevice).mockRejectedValue({ errorcode: brokenPipe });
  // The home has more to say about it.
  vi.mocked(fetchDevice).mockResolvedValue(device('camera', { manufacturer: 'ORX' }));
  // The record read back has a `manufacturer` more, but what was to be stored is the same in it,
  // so the save counts as done despite the error. The password is not part of that comparison.
  await saveDevice(camera);
  expect(told).not.toHaveBeenCalled();
  arrived.mockClear();
  // `fetchDevice` would still answer with a fitting record, yet this error counts as a refusal and
  // the save as failed.
  vi.mocked(putDevice).mockRejectedValue({ errorcode: invalidParameter });
  await saveDevice(camera);
  expect(arrived).not.toHaveBeenCalled();
  expect(told).toHaveBeenCalledExactlyOnceWith('SaveConfigError');
  // Otherwise this listener would go on hearing the actions of later cases.
  stopListening();
});

test('a device that is saved as it was found keeps the capabilities that the home has given it since', async () => {
  const capabilities = ['/capability/switch'];
  entityCache.devices.define('plug', device('plug', { capabilities }));
  // The empty list handed in gives way to the capabilities in the cache, both in what is sent and
  // in what is announced.
  await saveDevice(device('plug', { capabilities: [], config: { delay: 5 } }));
  const saved = device('plug', { capabilities, config: { delay: 5 } });
  expect(putDevice).toHaveBeenCalledExactlyOnceWith(saved);
  expect(arrived).toHaveBeenCalledExactlyOnceWith(saved);
});

test('a save that ends after a newer one does not bring its record back', async () => {
  const [older, newer] = [Promise.withResolvers<string>(), Promise.withResolvers<string>()];
  // The first save waits for `older` and the second for `newer`, which lets the case end them in
  // reverse order.
  vi.mocked(putDevice).mockReturnValueOnce(older.promise).mockReturnValueOnce(newer.promise);
  // Both saves are under way before either gets its answer, and the second has made itself the
  // last one for device 'd'.
  const saves = ['Plug', 'Lamp'].map((name) => saveDevice(device('d', { config: { name } })));
  newer.resolve('');
  await saves[1];
  older.resolve('');
  await saves[0];
  // Exactly one announcement: when the first save ends, it finds itself overtaken and stays
  // silent.
  expect(arrived.mock.calls).toMatchObject([[{ config: { name: 'Lamp' } }]]);
});

test('a device is without type as long as nobody chose one and its plug-in offers some', () => {
  const TypeCategories = [{ Id: 'TCLightId', Types: [{ Id: 'Lamp' }] }];
  const DeviceUid = 'Demo.ORX.Plug.1.0';
  // Types are on offer for this one UID only. 'no choice' is a Sensor with another UID, so it is
  // not listed although it has no tags.
  entityCache.devicePluginByUid.set({ [DeviceUid]: { supportedDevice: { DeviceUid, TypeCategories } } });
  const list = [
    device('none'),
    device('empty category', { tags: { typeCategory: '', type: 'X' } }),
    device('other', { tags: { typeCategory: 'TCOtherId', type: 'TOtherId' } }),
    device('type alone', { tags: { type: 'X' } }),
    device('chosen', { tags: { typeCategory: 'TCLightId', type: 'Lamp' } }),
    device('no choice', { type: 'Sensor' }),
  ];
  // An empty category counts as open even beside a type, whereas a type without any category
  // counts as chosen.
  expect(getDevicesWithoutType(list).map(({ id }) => id)).toEqual(['none', 'empty category', 'other']);
});

test('off and hi stand one jump beyond the temperature range', () => {
  const { offTemp, hiTemp, step } = vrccSliderOptions;
  const range = { minTemperature: 6, maxTemperature: 30, isOffSupported: false, isHiSupported: false };
  expect(getSliderRangeFromVrccTemperatureConfig(range)).toEqual({ min: [6], max: [30] });
  expect(getSliderValueTagsFromVrccTemperatureConfig(range)).toEqual({});
  const full = { ...range, isOffSupported: true, isHiSupported: true };
  // Each pair is a value and the step that leads on from it. From `offTemp` the step is 6 -
  // `offTemp`, so one move lands on 6, and from 30 one move lands on `hiTemp`. In between the
  // handle moves by `step`.
  expect(getSliderRangeFromVrccTemperatureConfig(full)).toEqual({
    min: [offTemp, 6 - offTemp],
    '1%': [6, step],
    '99%': [30, hiTemp - 30],
    max: [hiTemp],
  });
  expect(getSliderValueTagsFromVrccTemperatureConfig(full)).toEqual({ [offTemp]: 'OFF', [hiTemp]: 'HIGH' });
});

test('devices of a room, with and without its climate control', () => {
  const hall = { location: '/location/hall' };
  const list = [
    device('plug', hall),
    vrcc('climate', hall),
    device('loose'),
    device('far', { location: '/location/attic' }),
  ];
  const ids = (...rest: [location?: { id: string }, withoutVrccs?: boolean]) =>
    filterDevicesForLocation(list, rest[0], rest[1]).map(({ id }) => id);
  // `ids()` passes no location, which asks for the devices that are in no room.
  expect([ids({ id: 'hall' }), ids({ id: 'hall' }, true), ids()]).toEqual([
    ['plug', 'climate'],
    ['plug'],
    ['loose'],
  ]);
});

test('rooms are added and removed here only once the back end has done it', async () => {
  await addLocation({ id: 'k', name: 'Kitchen', type: 'Kitchen' });
  expect(entityCache.locations.get('k')).toEqual({
    id: 'k',
    config: { name: 'Kitchen', type: 'Kitchen' },
    tags: {},
  });
  // The space at the end is ignored, so 'Kitchen ' is taken, but letter case counts, so 'kitchen'
  // is still free.
  expect([isLocationNameUnique('Kitchen '), isLocationNameUnique('kitchen')]).toEqual([false, true]);
  const refusal = { errorcode: staticConfig.errorCodes.accessNotAllowed };
  vi.mocked(postLocation).mockRejectedValue(refusal);
  // Refused just once, so that the second removal below goes through.
  vi.mocked(deleteLocation).mockRejectedValueOnce(refusal);
  // `toBe` demands the very same error object: the caller gets the home's refusal unwrapped.
  await expect(addLocation({ id: 'h', name: 'Hall', type: 'Hall' })).rejects.toBe(refusal);
  await expect(removeLocation({ id: 'k' })).rejects.toBe(refusal);
  // 'h' was not added and 'k' is still there, so neither refusal touched the cache.
  expect(entityCache.locations.keys()).toEqual(['k']);
  await removeLocation({ id: 'k' });
  expect(entityCache.locations.keys()).toEqual([]);
});

test('names of rooms', () => {
  const room = (name?: string) => ({ id: name ?? '-', config: { name } });
  // No room at all has a wording of its own, while a room that lacks a name gives undefined.
  expect([getLocationName(undefined), getLocationName(room())]).toEqual(['No room', undefined]);
  const rooms = [room(), room('Zimmer'), room('Ölkeller'), room('bad'), room('Pool'), room('Ofen')];
  // Case does not count and 'Ö' sorts like 'O', which puts 'Ölkeller' between 'Ofen' and 'Pool'.
  // The room without a name comes last.
  const inOrder = ['bad', 'Ofen', 'Ölkeller', 'Pool', 'Zimmer', '-'];
  expect(sortLocations(rooms).map(({ id }) => id)).toEqual(inOrder);

  const plugin = { localization: { en: { StateTag: 'State' } } } as Partial<PluginRecord> as PluginRecord;
  void entityCache.devices.set({
    plug: device('plug', { location: '/location/Hall' }),
    vacation: device('vacation', { type: 'VariableActuator' }),
  });
  entityCache.locations.define('Hall', room('Hall'));
  entityCache.devicePluginByDeviceId.set({ plug: {}, vacation: { plugin } });
  // The empty entry of 'plug' is enough to get its room's name. 'vacation' is a variable actuator
  // and takes the plug-in's 'StateTag', and 'unknown' has neither device nor entry.
  expect(['plug', 'vacation', 'unknown'].map(getLocationNameForDevice)).toEqual(['Hall', 'State', undefined]);
});
