/*
 * Draws the devices screen in a browser and reads panels, tiles and links back from the page.
 * Stores and device cache are filled before drawing, and again while the screen is up; after such
 * a change the tests poll, since the page need not have followed yet. What the user opens or picks
 * is kept in the scroll state, so it outlives a drawing until that state is reset.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { noteUnread } from '../data/domain/unreadParts.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { getStore, resetStores } from '../data/stores/storeRegistry.ts';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import type { Device } from '../records/records.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { languageService } from '../text/languageService.ts';
import { DevicesScreen } from './devicesScreen.tsx';

storeRegistration();

const plugin = { id: 'p', localization: { en: { TCLight: 'Light', TCState: 'States' } } } as never;

/**
 * The fields in `more` are spread last and replace whole values: the tags of the party displace
 * those of the lamp, they are not merged.
 */
function install(id: string, room: string, supported: object = {}, more: Partial<Device> = {}): void {
  const TypeCategories = [{ Id: 'TCLight', Types: [] }, { Id: 'TCState' }];
  // Defined ahead of the device, so that the plug-in is known when adding the device updates a
  // screen already drawn, as with lamp D.
  entityCache.devicePluginByDeviceId.define(id, {
    plugin,
    supportedDevice: { DeviceUid: 'x', TypeCategories, ...supported },
  });
  systemActions.addOrUpdateDevice({
    id,
    product: 'Demo.ORX',
    type: 'Lamp',
    version: '1.0',
    config: { name: id },
    tags: { typeCategory: 'TCLight', type: 'TLamp' },
    location: `/location/${room}`,
    ...more,
  });
}

const makeRooms = (...names: string[]) =>
  names.forEach((name) => systemActions.addLocation({ id: name, config: { name } }));
/**
 * Keeps the order of the page, so comparing the list checks the sorting too: A, b, C, whatever the
 * case.
 */
const panels = () =>
  [...document.querySelectorAll('.panel_header')].map(
    (header) =>
      `${header.textContent} ${header.getAttribute('aria-expanded') === 'true' ? 'open' : 'closed'}`,
  );
const tiles = () => [...document.querySelectorAll('.notify h3')].map(({ textContent }) => textContent);

beforeEach(() => {
  languageService.setLanguage('en');
  resetStores();
});
afterEach(clearDrawing);

test('three rooms with devices stand open, more of them only as the user has left them', async () => {
  makeRooms('b', 'A', 'C', 'D', 'empty', 'hidden');
  for (const room of ['b', 'A', 'C']) install(`lamp ${room}`, room);
  // Neither of the last two rooms gets a panel: one has no device, the other only one that is kept
  // off this page. That leaves three, few enough to stand open.
  install('helper', 'hidden', { HideOnDevicesPage: true });
  draw(<DevicesScreen />);
  expect(panels()).toEqual(['A open', 'b open', 'C open']);

  await page.getByRole('button', { name: 'C' }).click();
  expect(panels()).toEqual(['A open', 'b open', 'C closed']);
  // With a fourth room to show, A and b close, though nobody touched them: they were open by
  // default, not by choice.
  install('lamp D', 'D');
  await expect.poll(panels).toEqual(['A closed', 'b closed', 'C closed', 'D closed']);
  expect(tiles()).toEqual([]);
  await page.getByRole('button', { name: 'C' }).click();
  expect(tiles()).toEqual(['lamp C']);

  // Component state is lost with the drawing, so C can be open afterwards only because the click
  // was stored.
  clearDrawing();
  draw(<DevicesScreen />);
  expect(panels()).toEqual(['A closed', 'b closed', 'C open', 'D closed']);
  // Without the stored click C falls back to the default, which is closed for four rooms.
  actions.resetScrollState();
  await expect.poll(panels).toEqual(['A closed', 'b closed', 'C closed', 'D closed']);
});

test('by use there is no group for states, and the chosen tab stays', async () => {
  makeRooms('A');
  install('lamp', 'A');
  install('party', '', {}, { type: 'VariableActuator', tags: { typeCategory: 'TCState', type: 'TState' } });
  draw(<DevicesScreen />);
  await page.getByRole('tab', { name: 'Use' }).click();
  expect(panels()).toEqual(['Light open']);
  expect(getStore('scrollState').state.tab).toBe('deviceType');
});

test('nothing to list is said once it is known, and only those who may add devices see how', async () => {
  const heading = (name: string) => page.getByRole('heading', { name });
  const links = () => page.getByRole('link').elements();
  noteUnread('locations', true);
  draw(<DevicesScreen />);
  await expect.element(page.getByRole('progressbar')).toBeVisible();
  // Looked for only after the progress bar is visible, so the heading is missing from a drawn page
  // and not from an empty one.
  expect(heading('No room').elements()).toEqual([]);
  noteUnread('locations', false);
  await expect.element(heading('No room')).toBeVisible();
  expect(links()).toEqual([]);
  // This makes the user one who may configure, which the link in the header depends on as well.
  getStore('user').setState({ friend: true });
  await expect.element(page.getByText('You add a room together with its first device.')).toBeVisible();

  makeRooms('A');
  await expect.element(heading('No devices yet')).toBeVisible();
  await page.getByRole('tab', { name: 'Use' }).click();
  await expect.element(heading('No devices yet')).toBeVisible();
  // One link is the header's, which is there on both tabs; the other comes with the message about
  // the empty list.
  expect(links().map((link) => link.getAttribute('href'))).toEqual(['#/addDevice', '#/addDevice']);
});
