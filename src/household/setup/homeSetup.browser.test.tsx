/*
 * Runs steps of the home setup, the welcome screens and the menu in a browser, with navigation,
 * the illustration and the save replaced by recorders. A test sets what is stored with keep, shows
 * a screen with draw, answers it with clicks and keys, and then compares the calls to save, the
 * store's state, moves or played. The welcome screen store and shc outlive a test and are reset
 * after it.
 */
import type { ComponentType } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { entityCache } from '../../data/storage/entityCache.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { actions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import { platformAdapter } from '../../signIn/platformAdapter.ts';
import { RestingPage } from '../../ui/pages/restingPage.tsx';
import { createUpdateDto } from '../homeSetupDto.ts';
import { homeSetupModel, type HomeSetupView } from '../homeSetupModel.ts';
import { GeoLocationStore } from '../map/geoLocationStore.ts';
import { WelcomeScreenStore } from '../welcomeScreenStore.ts';
import { Menu } from './homeSetupMenu.tsx';
import {
  HomeSetupHouseSettings,
  HomeSetupPeopleSettings,
  HomeSetupSizeSettings,
  LocationMapSettings,
} from './homeSetupSettings.tsx';
import { FinishFTU, HomeSetupFloorsFTU, LocationMapFTU } from './welcomeScreens.tsx';

const store = new WelcomeScreenStore();
registerStore('welcomeScreen', store);
const shc = new Store<{ settings?: object }>(() => ({ settings: undefined }));
registerStore('shc', shc as never);
const home = new Store(() => ({ setup: {} }));
registerStore('home', home as never);
registerStore('error', new Store(() => ({ data: {} })) as never);

const moves: string[] = [];
const played: string[] = [];
const button = (name: string) => page.getByRole('button', { name, exact: true });
const save = vi.fn<(view: HomeSetupView) => Promise<boolean>>();
let config = {};
/**
 * The mocked get reads config anew at each call, so a test can change what is stored while a
 * screen is drawn.
 */
const keep = (stored: object) => {
  config = stored;
};

beforeEach(() => {
  for (const way of ['goTo', 'goInto', 'goBack'] as const) {
    vi.spyOn(NavigationHistoryCache, way).mockImplementation((path?: unknown) => {
      moves.push(typeof path === 'string' ? `${way} ${path}` : way);
    });
  }
  const illustration = new Proxy(
    {},
    {
      // Whatever function a screen calls on the picture is recorded with its argument: mStop(0)
      // becomes 'mStop 0', as only undefined is filtered out, and a call without an argument
      // leaves just the name.
      get: (_, name) => (time?: number) =>
        played.push([name, time].filter((part) => part !== undefined).join(' ')),
    },
  );
  vi.spyOn(platformAdapter, 'currentAnimationFrame').mockReturnValue(illustration as Window);
  vi.spyOn(homeSetupModel, 'update').mockImplementation(save);
  // The reset also drops one-time answers that an earlier test queued and did not use.
  save.mockReset().mockResolvedValue(true);
  vi.spyOn(log, 'error').mockReturnValue();
  vi.spyOn(entityCache.homeSetup, 'get').mockImplementation(() => ({ id: 'setup', config }));
  keep({});
});
afterEach(() => {
  clearDrawing();
  store.reset();
  shc.reset();
  // The arrays are emptied in place because the mocks push into these same objects.
  moves.length = 0;
  played.length = 0;
});

test('a save stores what the step shows, once, and then steps back', async () => {
  draw(<HomeSetupHouseSettings />);
  // The first animation has to be on record before the click, or the order below would be left to
  // chance.
  await expect.poll(() => played).toEqual(['myFunction02']);
  await page.getByText('In an apartment').click();
  expect(played).toEqual(['myFunction02', 'myFunction01']);

  // The promise stays open, so the second click falls into a running save, and no step back may
  // come before it is resolved.
  const saved = Promise.withResolvers<boolean>();
  save.mockReturnValue(saved.promise);
  await button('Save').click();
  await button('Save').click();
  expect(save).toHaveBeenCalledOnce();
  expect(save.mock.lastCall![0].type).toBe('Appartment');
  expect(moves).toEqual([]);
  saved.resolve(true);
  await expect.poll(() => moves).toEqual(['goBack']);
  expect(store.state.pending).toBe(false);
});

test('a save that fails says so until the next one works, and keeps the answer on its screen', async () => {
  const [told, withdrawn] = [vi.fn(), vi.fn()];
  const stopListening = listenTo({ onNewTakeOver: told, onDeleteTakeOver: withdrawn }, actions);
  draw(<HomeSetupHouseSettings />);
  // Only the first save fails; the next falls back to the default, true.
  save.mockResolvedValueOnce(false);
  await button('Save').click();
  await expect.poll(() => told.mock.calls).toEqual([['HomeSetupNotSaved']]);
  await button('Save').click();
  await expect.poll(() => moves).toEqual(['goBack']);
  expect(withdrawn.mock.calls).toEqual([['HomeSetupNotSaved']]);
  stopListening();
});

test('where the map begins is not taken for the place of the home', async () => {
  const place = new GeoLocationStore();
  registerStore('geoLocation', place);
  // Without this the map would ask for the user's location by itself and could leave its starting
  // point.
  vi.spyOn(place, 'onLoadUserLocation').mockReturnValue();
  draw(<LocationMapSettings />);
  await button('Save').click();
  expect(save.mock.lastCall![0].location).toBeUndefined();
  place.onSetLocationDetails({ lat: 52, lng: 13 }, { text: '', postCode: '1', country: 'DE' });
  await expect.poll(() => store.state.geoLocation).toEqual({ lat: 52, lng: 13 });
});

test('an address that was typed is looked for before it is saved', async () => {
  const place = new GeoLocationStore();
  registerStore('geoLocation', place);
  vi.spyOn(place, 'onLoadUserLocation').mockReturnValue();
  const location = { lat: 52, lng: 13 };
  const results = [{ formattedAddress: 'Lindenweg 7, Berlin', components: [], location }];
  // Every request gets the same single result, whose formatted address is longer than the typed
  // one.
  vi.stubGlobal('fetch', async () => ({ json: async () => ({ status: 'OK', results }) }));
  draw(<LocationMapSettings />);
  const field = page.getByRole('combobox');
  await field.fill('Lindenweg 7');
  await button('Save').click();
  await expect.element(field).toHaveValue('Lindenweg 7, Berlin');
  // The first click only finds the address, so the user sees the result; the second click saves
  // it.
  expect(save).not.toHaveBeenCalled();
  await button('Save').click();
  await expect.poll(() => moves).toEqual(['goBack']);
  expect(save.mock.lastCall![0].location).toEqual(location);
});

// Each row gives what is stored, the label on the handle and what an untouched step saves. A
// stored 0 counts as no answer and starts at 2 like nothing at all, while 132 is kept and not
// rounded to a step.
test.each<[string, ComponentType, object, string, object]>([
  ['nothing stored', HomeSetupPeopleSettings, {}, '2', { persons: 2 }],
  ['an empty value', HomeSetupPeopleSettings, { numberOfPersons: 0 }, '2', { persons: 2 }],
  ['the most', HomeSetupPeopleSettings, { numberOfPersons: 5 }, '5 +', { persons: 5 }],
  ['a value between two steps', HomeSetupSizeSettings, { livingArea: 132 }, '132', { area: 132 }],
])('a question begins with %s', async (_, Step, stored, label, expected) => {
  keep(stored);
  draw(<Step />);
  expect(document.querySelector('.noUi-handle .top_slider_label')!.textContent).toBe(label);
  await button('Save').click();
  expect(save.mock.lastCall![0]).toMatchObject(expected);
});

test('the picture counts along with the slider', async () => {
  keep({ numberOfPersons: 3, livingArea: 20 });
  draw(<HomeSetupPeopleSettings />);
  await expect.poll(() => played).toEqual(['myFunction02']);
  const handle = page.getByRole('slider', { name: 'How many people live there?' });
  (handle.element() as HTMLElement).focus();
  await userEvent.keyboard('{ArrowRight}{ArrowLeft}{End}');
  // Three keys, three animations: going up from 3, coming back and jumping to the end each play
  // their own.
  expect(played.slice(1)).toEqual(['myFunction03', 'myFunction06', 'myFunction04']);
  expect(store.state.numberOfPersons).toBe(5);

  clearDrawing();
  played.length = 0;
  draw(<HomeSetupSizeSettings />);
  await expect.poll(() => played).toEqual(['mStop 0', 'myFunction01 0']);
  (page.getByRole('slider').element() as HTMLElement).focus();
  await userEvent.keyboard('{End}');
  expect(played.at(-1)).toBe('myFunction01 950');
});

test('an answer outlasts a pause, and the last screen saves until it has worked', async () => {
  const visit = (Page: ComponentType, isAway = false) => (
    <RestingPage path="/" instead={isAway && <p>away</p>}>
      <Page />
    </RestingPage>
  );
  keep({ numberOfPersons: 3 });
  const redraw = draw(visit(HomeSetupPeopleSettings));
  const label = () => document.querySelector('.noUi-handle .top_slider_label')!.textContent;
  // Changing the home store is what makes a drawn step look at the stored config again.
  const answerElsewhere = (numberOfPersons: number) => {
    keep({ numberOfPersons });
    home.setState({ setup: {} });
  };
  answerElsewhere(4);
  await expect.poll(label).toBe('4');
  (page.getByRole('slider').element() as HTMLElement).focus();
  // From here the answer is the user's own, so the 1 that is stored during the pause must not
  // replace it.
  await userEvent.keyboard('{End}');
  redraw(visit(HomeSetupPeopleSettings, true));
  answerElsewhere(1);
  redraw(visit(HomeSetupPeopleSettings));
  expect(store.state.numberOfPersons).toBe(5);
  expect(label()).toBe('5 +');

  clearDrawing();
  save.mockResolvedValueOnce(false);
  const redrawLast = draw(visit(FinishFTU));
  // The save must have ended before the screen returns, as its result decides whether to save
  // again.
  const ended = () => expect.poll(() => store.state.pending).toBe(false);
  // The count is checked before each return: 1 after the failed save, 2 after the first return has
  // tried again, and still 2 because that one worked.
  for (const saves of [1, 2, 2]) {
    redrawLast(visit(FinishFTU, true));
    expect(save).toHaveBeenCalledTimes(saves);
    await ended();
    redrawLast(visit(FinishFTU));
  }
});

test('a skipped question leaves an empty answer', async () => {
  draw(<HomeSetupFloorsFTU />);
  await button('Skip').click();
  expect(store.state.numberOfFloors).toBe(0);
  expect(moves).toEqual(['goTo welcomeScreen/size']);
});

test('whoever skips the map keeps the place that is stored, with its post code', async () => {
  keep({ geoLocation: '52,13', postCode: '10115', country: 'DE' });
  draw(<LocationMapFTU />);
  await button('Skip').click();
  // Checks the store through the update that is built from it: the stored text '52,13' comes out
  // as two numbers.
  expect(createUpdateDto(store.state)).toMatchObject({
    location: { lat: 52, lng: 13 },
    address: { postCode: '10115', country: 'DE' },
  });
});

test('the menu removes one thing, and shows what is stored when the save has ended', async () => {
  keep({ geoLocation: '52,13', postCode: '1', numberOfPersons: 3 });
  // Left over from a step that was left by the phone's own back key.
  store.setState({ numberOfFloors: 4 });
  draw(<Menu />);
  const additions = () => page.getByRole('button', { name: 'Add' }).elements().length;
  // Place and persons are stored and three questions are open, so the 4 floors left in the store
  // do not count as an answer.
  expect(additions()).toBe(3);
  const answers = () => [...document.querySelectorAll('strong')].map(({ textContent }) => textContent);
  expect(answers()).toEqual(['Postcode 1', '3']);
  // Answered on another phone, and taken back there.
  for (const livingArea of [80, 0]) {
    keep({ geoLocation: '52,13', postCode: '1', numberOfPersons: 3, livingArea });
    home.setState({ setup: {} });
    await expect.poll(additions).toBe(livingArea ? 2 : 3);
  }
  const remove = async () => {
    await page.getByRole('button', { name: 'Remove' }).first().click();
    await page.getByRole('dialog').getByRole('button', { name: 'Remove' }).click();
  };
  await remove();
  const [view] = save.mock.lastCall!;
  // Removing the place empties location, post code and country together and leaves the persons as
  // they were.
  expect(view).toMatchObject({ location: {}, address: { postCode: '', country: '' }, persons: 3 });
  expect(view.floors).toBeUndefined();
  // It was refused.
  await expect.element(page.getByRole('button', { name: 'Remove' }).first()).toBeVisible();
  expect(page.getByRole('button', { name: 'Add' }).elements()).toHaveLength(3);
  expect(store.state.postCode).toBeUndefined();

  // This time the stored config changes during the save, so a fourth Add button shows that the
  // menu reads it afresh.
  save.mockImplementation(async () => {
    keep({ numberOfPersons: 3 });
    return true;
  });
  await remove();
  await expect.poll(() => page.getByRole('button', { name: 'Add' }).elements()).toHaveLength(4);
});

test('the last screen saves, but for a migrated unit leads on to its rooms', async () => {
  draw(<FinishFTU />);
  expect(save).toHaveBeenCalledOnce();
  clearDrawing();
  shc.setState({ settings: { configState: 'Migrated' } });
  draw(<FinishFTU />);
  await expect.poll(() => moves).toEqual(['goInto /migrationLocations']);
  // Still the one call of the first screen: the migrated unit moved on without a save.
  expect(save).toHaveBeenCalledOnce();
});
