/*
 * Draws the settings and support pages in a browser and compares the links they show with the
 * expected ones. Two small stores play the user and the unit; the tests change them, the
 * credentials or the kind of unit, then read the document. The expected menus come from the same
 * configuration as the page's own, so the tests check which menu is chosen, not what is written in
 * it.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { setCurrentShc } from '../data/domain/currentShc.ts';
import { Store } from '../data/stores/store.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { SettingsPage } from './settingsPage.tsx';
import { SupportPage } from './supportPage.tsx';

const { settingsMenu, SHC_TYPE, fullOwner } = staticConfig.generalStatic;
/**
 * Starts as a plain guest of one connected unit; a test sets only what differs from that.
 */
const user = new Store(() => ({ relationships: [{}], owner: false, friend: false }));
const shc = new Store(() => ({ connected: true }));
registerStore('user', user as never);
registerStore('shc', shc as never);

/**
 * Drops the first character of each href, so that the rest can be compared with the paths in the
 * menu configuration.
 */
const shownLinks = () =>
  [...document.querySelectorAll('a.list_item_tap')].map((link) => link.getAttribute('href')!.slice(1));
const linksOf = (menu: keyof typeof settingsMenu) => settingsMenu[menu].map(({ link }) => link);
const hasMenuButton = () => document.querySelector('.show_menu') !== null;

afterEach(() => {
  // The page goes first, so resetting the stores does not redraw it.
  clearDrawing();
  for (const store of [user, shc]) store.reset();
  Credentials.setCredentials();
});

const away = { connected: false };
const noUnit = { relationships: [] };
const owner = { owner: true };
const toNewUnit = '/firstTimeUse/migrate';

// Columns: description, kind of unit, user state, unit state, expected menu, links after it, menu
// button or not.
test.each<[string, string, object, object, keyof typeof settingsMenu, string[], boolean]>([
  ['an owner', SHC_TYPE.QUOREL, owner, {}, 'full', [], true],
  ['an owner whose unit is away', SHC_TYPE.QUOREL, owner, away, 'restricted', [], false],
  ['the owner of a classic unit', SHC_TYPE.CLASSIC, owner, {}, 'full', ['/migrate'], true],
  ['the owner of a classic unit away', SHC_TYPE.CLASSIC, owner, away, 'restricted', [toNewUnit], false],
  ['a guest who may configure', SHC_TYPE.CLASSIC, { friend: true }, {}, 'user', [], true],
  ['a guest', SHC_TYPE.QUOREL, {}, {}, 'friends', [], true],
  ['a guest whose unit is away', SHC_TYPE.QUOREL, { friend: true }, away, 'restrictedFriends', [], false],
  ['somebody without a unit', '', noUnit, {}, 'restrictedFriends', [], false],
])('%s gets his menu', (_, kind, userState, shcState, menu, more, isAtHome) => {
  setCurrentShc('1.0', kind);
  user.setState(userState);
  shc.setState(shcState);
  draw(<SettingsPage />);
  expect(shownLinks()).toEqual([...linksOf(menu), ...more]);
  expect(hasMenuButton()).toBe(isAtHome);
});

test('the token tells the owner early, and a virtual unit has nothing to reset or to connect', () => {
  // The user store still says that he is no owner, so the full menu can come only from the
  // permission.
  Credentials.setCredentials({ permissions: fullOwner } as never);
  setCurrentShc('1.0', SHC_TYPE.VIRTUAL);
  const physical = ['/factoryReset', '/manageNetworkSettings'];
  for (const [connected, menu] of [
    [true, 'full'],
    [false, 'restricted'],
  ] as const) {
    shc.setState({ connected });
    draw(<SettingsPage />);
    expect(shownLinks()).toEqual(linksOf(menu).filter((link) => !physical.includes(link)));
    // Needed inside the loop, since the clean-up after a test comes too late for the second round.
    clearDrawing();
  }
});

test('a guest whose unit is away is not asked to register one', () => {
  vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue('7');
  shc.setState({ connected: false });
  draw(<SettingsPage />);
  expect(shownLinks()).toEqual(linksOf('restrictedFriends').filter((link) => link !== '/registerShc'));
});

test('who loses the right to configure loses the way to the troubleshooting', async () => {
  user.setState({ friend: true });
  draw(<SupportPage />);
  expect(shownLinks()).toEqual(['/advanceTroubleShooting']);
  user.setState({ friend: false });
  // The redraw after a store change need not be immediate, hence the polling.
  await expect.poll(shownLinks).toEqual([]);
});
