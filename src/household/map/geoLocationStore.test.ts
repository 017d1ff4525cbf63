/*
 * Drives the store and the geocoding functions against a faked phone and a faked map service. Both
 * stay silent until a test speaks for them: the phone's callbacks are taken from the mock's last
 * call, and a fetch leaves an open question in `asked`, which `reply` or the test itself answers.
 * So answers can come late or in the wrong order. Before a test starts, the account 'anna' is
 * opened and its home setup emptied.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { log } from '../../log/log.ts';
import type { Coordinates } from '../../records/records.ts';
import { currentPosition, geocodeAddress, geocodePosition, type Place } from './geocoding.ts';
import { GeoLocationStore } from './geoLocationStore.ts';

// Vitest moves this above the imports, so the storage modules load with the mocked database from
// the start.
vi.mock('../../data/storage/localDatabase.ts');

const at = (lat: number): Coordinates => ({ lat, lng: 10 });
const address = (text: string) => ({ text, postCode: '1', country: 'DE' });
/**
 * The location is 0.001 degrees off the place asked about, so a test expecting `at(lat)` fails if
 * the service's location is taken over.
 */
const answer = (lat: number, status = 'OK') => ({
  status,
  results: [
    {
      formattedAddress: `Street ${lat}`,
      // Across the street.
      location: at(lat + 0.001),
      components: [
        { types: ['postal_code'], longName: '1' },
        { types: ['x', 'country'], longName: 'DE' },
      ],
    },
  ],
});
/** The open questions to the map service, by the place or text asked for. */
const asked = new Map<string, (answer: unknown) => void>();
/**
 * A timer runs only after the waiting promise callbacks, so the chain from an answer to the new
 * state is through by then.
 */
const nextTask = () => new Promise((resolve) => setTimeout(resolve));
async function reply(lat: number, body: unknown): Promise<void> {
  asked.get(`${lat},10`)!(body);
  await nextTask();
}
const phone = vi.fn<(found: (place: unknown) => void, failed: (error: unknown) => void) => void>();

beforeEach(async () => {
  for (const level of ['warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  phone.mockReset();
  asked.clear();
  vi.stubGlobal('navigator', { geolocation: { getCurrentPosition: phone } });
  vi.stubGlobal('fetch', (url: string) => {
    const { text, lat, lng } = Object.fromEntries(new URL(url).searchParams);
    const { promise, resolve } = Promise.withResolvers();
    // Address questions are kept by their text. Reverse ones have none and become, say, '45,10',
    // the key that `reply` looks for.
    asked.set(text ?? `${lat},${lng}`, resolve);
    return Promise.resolve({ json: () => promise });
  });
  await entityCache.open('anna');
  await entityCache.homeSetup.clear();
});

const foundPhone = (lat: number) =>
  phone.mock.lastCall![0]({ coords: { latitude: lat, longitude: 10, accuracy: 1 } });

test('only the latest question counts', async () => {
  const store = new GeoLocationStore();
  expect(store.state.center).toEqual(staticConfig.generalStatic.defaultMapCenter);
  store.onLoadUserLocation();
  foundPhone(45);
  await nextTask();
  await reply(45, answer(45));
  expect(store.state.center).toEqual(at(45));
  // Leaves the count below to questions asked from here on.
  asked.clear();

  store.onLoadUserLocation();
  // This takes a newer turn than the load, so the phone's 40 is dropped before the map service is
  // asked.
  store.onSetLocationDetails(at(50), address('Chosen'));
  foundPhone(40);
  await nextTask();
  expect(asked.size).toBe(0);

  store.onGetLocationDetailsFromCoordinates(at(1));
  store.onGetLocationDetailsFromCoordinates(at(2));
  // The newer question is answered first; the late answer for 1 must not replace it.
  await reply(2, answer(2));
  await reply(1, answer(1));
  expect(store.state).toEqual({ center: at(2), address: address('Street 2'), isUnknown: false });

  store.onGetLocationDetailsFromCoordinates(at(4));
  // The user chose this place, so the failure marks it unknown, while centre and address stay
  // those of 2.
  await reply(4, { status: 'ZERO_RESULTS', results: [] });
  expect(store.state).toEqual({ center: at(2), address: address('Street 2'), isUnknown: true });

  store.onGetLocationDetailsFromCoordinates(at(3));
  store.reset();
  await reply(3, answer(3));
  expect(store.state.center).toEqual(staticConfig.generalStatic.defaultMapCenter);
});

test('the stored place comes first, and stays when the map service finds nothing', async () => {
  const store = new GeoLocationStore();
  void entityCache.homeSetup.set({ id: 'setup', config: { geoLocation: '52,10', postCode: '7' } });
  store.onLoadUserLocation();
  expect(store.state.center).toEqual(at(52));
  expect(store.state.address.postCode).toBe('7');
  // Subscribed after the load, so the one call counted below is that of the failed lookup.
  const announced = vi.fn();
  store.subscribe(announced);
  await reply(52, { status: 'ZERO_RESULTS', results: [] });
  expect(store.state.center).toEqual(at(52));
  // A marker that was dragged goes back by this.
  expect(announced).toHaveBeenCalledOnce();
  expect(store.state.isUnknown).toBe(false);
  expect(phone).not.toHaveBeenCalled();
});

test('a place that is no longer stored is not offered again, nor to the next account', async () => {
  void entityCache.homeSetup.set({ id: 'setup', config: { geoLocation: '52,10', postCode: '7' } });
  // Made while anna's place is stored, so that a place kept from then on would show up below.
  const store = new GeoLocationStore();
  store.reset();
  await entityCache.open('ben');
  store.onLoadUserLocation();
  phone.mock.lastCall![1]({ code: 1 });
  await nextTask();
  expect(store.state.center).toBe(staticConfig.generalStatic.defaultMapCenter);
  expect(store.state.address.postCode).toBeUndefined();
});

test('a phone that has refused its position once is not asked again', async () => {
  const store = new GeoLocationStore();
  store.onLoadUserLocation();
  phone.mock.lastCall![1]({ code: 1 });
  await nextTask();
  // Clears the state, but not the store's note that the phone failed.
  store.reset();
  store.onLoadUserLocation();
  expect(phone).toHaveBeenCalledOnce();
});

/**
 * A fulfilled promise gives its value as text, which matches no expected message, so a missing
 * failure is noticed.
 */
const messageOf = (attempt: Promise<unknown>) => attempt.then(String, (error: Error) => error.message);

test('a phone that never answers is given up', async () => {
  // Must come before `currentPosition`, whose timeout would otherwise run on the real clock.
  vi.useFakeTimers();
  const message = messageOf(currentPosition());
  await vi.advanceTimersByTimeAsync(staticConfig.generalStatic.MEDIUM_TIMEOUT);
  vi.useRealTimers();
  expect(await message).toBe('The request to get user location timed out.');
});

test('a failure of the map service names its status, and no address', async () => {
  const found: Promise<Place> = geocodePosition(at(5));
  await nextTask();
  await reply(5, answer(5));
  expect(await found).toEqual({ location: at(5), address: address('Street 5') });

  // With empty results the status has been read before the failure; a body of null fails earlier
  // and leaves the initial 'ERROR'.
  for (const [body, status] of [
    [{ status: 'REQUEST_DENIED', results: [] }, 'REQUEST_DENIED'],
    [null, 'ERROR'],
  ] as const) {
    const message = messageOf(geocodeAddress('Secret street'));
    await nextTask();
    asked.get('Secret street')!(body);
    expect(await message).toBe(`Address Geocoding failed with status ${status}`);
  }
});
