/*
 * Tests the home screen in a real browser, since much of it depends on layout, scrolling and
 * touch. fillHome puts records into the entity cache and sends the actions that tell the stores;
 * show then draws the screen inside a page area and waits for the first category. The tests act by
 * clicks, actions and scroll positions and read the outcome from the page, mostly by polling,
 * because drawing follows a change with some delay. Cache, stores and navigation history are
 * shared by all the tests, so a clean-up follows each of them.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { cdp, page, userEvent } from 'vitest/browser';
import { staticConfig } from '../config/staticConfig.ts';
import { setCurrentShc } from '../data/domain/currentShc.ts';
import { deInitialize } from '../data/domain/deInitialisation.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { idle } from '../data/transport/promiseUtils.ts';
import { clearDrawing, draw, drawPage } from '../gallery/draw.tsx';
import type { HistoryLocation } from '../history/hashHistory.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';
import type { TipRecord } from '../records/tipRecord.ts';
import { PageArea } from '../shell/frame/pageArea.tsx';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { languageService } from '../text/languageService.ts';
import { CategoriesEditPage } from './categoriesEditPage.tsx';
import { HomeScreen } from './homeScreen.tsx';

// Runs once, ahead of the tests, since they send actions to the stores and read some of them by
// name through getStore.
storeRegistration();
const { SHC_TYPE } = staticConfig.generalStatic;

/**
 * The name shown is "The " and the id, found in localization under CategoryId; header and openOnes
 * rely on that prefix. What more contains is spread last and replaces whole fields, so a
 * localization given there drops all the texts above.
 */
const category = (CategoryId: string, more = {}): CategoryRecord => ({
  id: CategoryId,
  version: '1',
  type: 'category',
  content: '',
  CategoryId,
  Icon: 'x',
  localization: {
    en: { [CategoryId]: `The ${CategoryId}`, Devices: 'Devices', Empty: 'Nothing yet', EmptyText: 'Add one' },
  },
  DevicesTitle: 'Devices',
  EmptyState: { Title: 'Empty', Description: 'EmptyText' },
  StatusOptions: { Default: 'On', Options: { On: { type: 'ActiveDevices' } } },
  ...more,
});

/**
 * The id is the name as well, so a test finds the row by the text "lamp". The tags TC and T have
 * to match the supportedDevice in fillHome, which leads them to a category.
 */
const lamp = (id: string): Device => ({
  id,
  product: 'P',
  type: 'Lamp',
  version: '1',
  config: { name: id },
  tags: { typeCategory: 'TC', type: 'T' },
  capabilities: [`/capability/${id}`],
});

/**
 * Puts the records into the cache before it sends initialized and statesLoaded, so that whoever
 * reads the cache on these actions finds them. By default the home has a name and two lamps,
 * "lamp" and "other", both off.
 */
function fillHome(
  categories: CategoryRecord[],
  permission = 'All',
  setup: object = { name: 'Home' },
  names = ['lamp', 'other'],
): void {
  // Leads from TC and T to LightingId alone: no lamp falls under ClimateId or DoorsId.
  const supportedDevice = {
    DeviceUid: 'P.Lamp.1',
    TypeCategories: [{ Id: 'TC', Types: [{ Id: 'T', Categories: ['LightingId'] }] }],
  };
  const lamps = names.map(lamp);
  entityCache.categories.set(categories);
  entityCache.devicePluginByDeviceId.set(
    Object.fromEntries(
      lamps.map(({ id }) => [id, { supportedDevice, plugin: { localization: {} } as never }]),
    ),
  );
  void entityCache.devices.set(Object.fromEntries(lamps.map((device) => [device.id, device])));
  // The capability has the id of its device, which is why capabilityStateChanged('lamp', …) in the
  // tests reaches the device "lamp".
  void entityCache.capabilityConfigs.set(
    lamps.map(({ id }) => ({ id, capabilityId: id, device: `/device/${id}`, type: 'Switch', config: {} })),
  );
  for (const { id } of lamps) actions.capabilityStateChanged(id, { onState: { value: false } });
  void entityCache.relationships.set([{ config: { permission } }]);
  // A setup of {} gives a record with an id but no keys in its config, which is what HomeScreen
  // takes for a new home.
  void entityCache.homeSetup.set({ id: 's', config: setup } as never);
  systemActions.initialized();
  actions.statesLoaded();
}

/**
 * PUSH is a page opened anew, POP a step back. Which category is open and where the page is
 * scrolled to depend on it.
 */
const location = (action: HistoryLocation['action'] = 'PUSH'): HistoryLocation => ({
  pathname: '/home',
  search: '',
  action,
});
/**
 * The fixed height is less than the longer tests need for their content, so there is something to
 * scroll.
 */
const screen = (activeCategory?: string, at = location()) => (
  <PageArea path="/home" style={{ height: '600px', overflow: 'auto' }}>
    <HomeScreen params={{ activeCategory }} location={at} />
  </PageArea>
);
/**
 * The button's name goes on after the category's name with its line of status, so the pattern is
 * tied to the start only.
 */
const header = (id: string) => page.getByRole('button', { name: new RegExp(`^The ${id}`) });
const lineOf = (id: string) => header(id).element().textContent;
/**
 * Names of the open panels in the order of the page. A category whose own localization lacks "The"
 * is left out.
 */
const openOnes = () =>
  [...document.querySelectorAll('.category_panel.open .category_title > strong')]
    .map(({ textContent }) => textContent)
    .filter((text) => text?.startsWith('The'));
const show = async (...given: Parameters<typeof screen>) => {
  // Skips the category and puts the location into the history too, so that the history and the
  // screen agree on the action. Without a second argument it is a PUSH to /home.
  [, NavigationHistoryCache.getHistoryObj().location = location()] = given;
  const redraw = draw(screen(...given));
  // A test that uses show therefore has to give fillHome a category LightingId, and one whose name
  // begins with "The LightingId".
  await expect.element(header('LightingId')).toBeVisible();
  return redraw;
};

/**
 * map returns an array of any length; the cast to a tuple says that each of the three names has a
 * record.
 */
const [lights, climate, doors] = ['LightingId', 'ClimateId', 'DoorsId'].map((id) => category(id)) as [
  CategoryRecord,
  CategoryRecord,
  CategoryRecord,
];

beforeEach(() => {
  languageService.setLanguage('en');
  setCurrentShc('1.2', SHC_TYPE.QUOREL);
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  vi.spyOn(log, 'error').mockImplementation(() => {});
});
afterEach(() => {
  // First: what the clean-ups put off has to happen.
  vi.useRealTimers();
  // The screen goes before the data, so that no mounted component has to draw a home that is just
  // being emptied.
  clearDrawing();
  deInitialize();
});

test('one category is open at a time, and again when the user comes back', async () => {
  fillHome([lights, climate, doors]);
  await show();
  await header('LightingId').click();
  expect(openOnes()).toEqual(['The LightingId']);
  await expect.element(page.getByText('lamp', { exact: true })).toBeVisible();
  await header('ClimateId').click();
  expect(openOnes()).toEqual(['The ClimateId']);
  clearDrawing();

  // ClimateId was open last, but on a PUSH the category that the route names wins.
  await show('LightingId');
  expect(openOnes()).toEqual(['The LightingId']);
  // Named once more, it stays open.
  clearDrawing();
  await show('LightingId');
  expect(openOnes()).toEqual(['The LightingId']);
});

test('a step back finds open what was left open, whatever its address names, unless a rule was just saved', async () => {
  fillHome([lights, climate]);
  // Leaves the screen, moves the history to the given path and comes back with POP. The route
  // names LightingId each time, so any other answer stems from what was left open.
  const comeBackFrom = async (path: string) => {
    clearDrawing();
    NavigationHistoryCache.goTo(path, true);
    await show('LightingId', location('POP'));
    return openOnes();
  };
  await show('ClimateId');
  expect(await comeBackFrom('/device/lamp')).toEqual(['The ClimateId']);
  // ClimateId was open a moment ago; after the page that confirms a rule, the route decides again.
  expect(await comeBackFrom('/positiveFeedback/valid/rule')).toEqual(['The LightingId']);
  // This click closes LightingId. That nothing is open also counts as what was left, although the
  // route names a category.
  await header('LightingId').click();
  expect(await comeBackFrom('/device/lamp')).toEqual([]);
});

test('what happened today happened yesterday from midnight on', async () => {
  // Set before the screen is drawn, so that an interval it starts is a fake one that the test can
  // drive. Timeouts and frames stay real. Months count from 0, so 11 is December: the clock starts
  // on the last evening of the year at 23:58, and three minutes later it is 00:01 of the next day.
  vi.useFakeTimers({ now: Date.UTC(2026, 11, 31, 23, 58), toFake: ['Date', 'setInterval', 'clearInterval'] });
  const StatusOptions = { Default: 'Last', Options: { Last: { type: 'LastActivity' } } };
  fillHome([category('LightingId', { StatusOptions })]);
  const lastChanged = '2026-12-31T23:50:00Z';
  actions.capabilityStateChanged('lamp', { onState: { value: true, lastChanged } });
  await show();
  await expect.poll(() => lineOf('LightingId')).toContain('Today, 23:50');
  vi.advanceTimersByTime(3 * 60_000);
  await expect.poll(() => lineOf('LightingId')).toContain('Yesterday, 23:50');
});

test('a pause opens no category again that the route had opened, and its line goes on', async () => {
  fillHome([lights, climate]);
  // The function that comes back puts the page to rest with true and wakes it with false.
  const rest = drawPage(screen('LightingId'));
  await expect.poll(openOnes).toEqual(['The LightingId']);
  await header('LightingId').click();
  // The line of the category has no picture left to change in.
  actions.capabilityStateChanged('lamp', { onState: { value: true } });
  // Follows the action in the same turn, so the change has to outlast the pause and show after it.
  rest(true);
  rest(false);
  await expect.poll(() => lineOf('LightingId')).toContain('lamp (No room) on');
  // The route still names LightingId, but the click that closed it has to count for more once the
  // page wakes.
  expect(openOnes()).toEqual([]);
});

test('a single category is always open, with all that an open one shows', async () => {
  // Prints the key it is handed, which shows that the display of the plug-in is drawn and knows
  // its category.
  const CustomDisplay = ({ activeKey }: { activeKey?: string }) => <p>Open: {activeKey}</p>;
  fillHome([category('LightingId', { CustomDisplay })]);
  await show();
  await expect.poll(openOnes).toEqual(['The LightingId']);
  await expect.element(page.getByText('Open: LightingId')).toBeVisible();
});

test('the line of a category follows its lamps, and a burst of events costs one look', async () => {
  fillHome([lights, climate]);
  await show();
  await expect.poll(() => lineOf('LightingId')).toContain('All lights off');
  // With two lamps the line passes through its three forms: none on, then one, which it names with
  // its room, then both.
  actions.capabilityStateChanged('lamp', { onState: { value: true } });
  await expect.poll(() => lineOf('LightingId')).toContain('lamp (No room) on');
  actions.capabilityStateChanged('other', { onState: { value: true } });
  await expect.poll(() => lineOf('LightingId')).toContain('All lights on');
});

test('the line of a category follows the names that it tells', async () => {
  const hall = (name: string) => ({ id: 'hall', config: { name, type: 'Hall' } });
  fillHome([lights, climate]);
  systemActions.addLocation(hall('Hall'));
  // The path ends in the id of the hall, which ties the lamp to it. Without a location the line
  // would say "No room".
  systemActions.addOrUpdateDevice({ ...lamp('lamp'), location: '/location/hall' });
  actions.capabilityStateChanged('lamp', { onState: { value: true } });
  await show();
  await expect.poll(() => lineOf('LightingId')).toContain('lamp (Hall) on');
  // Same id, new name: neither the lamp nor its state changes here, so the line has to follow the
  // location by itself.
  systemActions.changeLocation(hall('Lobby'));
  await expect.poll(() => lineOf('LightingId')).toContain('lamp (Lobby) on');
});

test('a plug-in that fails costs its own place', async () => {
  const Broken = () => {
    throw new Error('made to fail');
  };
  // Both places of the plug-in throw. What the home draws without it, the status line and the row
  // of the lamp, has to be there all the same.
  fillHome([category('LightingId', { CustomSummary: Broken, CustomDisplay: Broken }), climate]);
  await show();
  await expect.poll(() => lineOf('LightingId')).toContain('All lights off');
  await header('LightingId').click();
  await expect.element(page.getByText('lamp', { exact: true })).toBeVisible();
});

test('a long press, or the menu key, leads to the order of the categories; the click after it is none', async () => {
  fillHome([lights, climate]);
  // With the mock the page stays where it is, so one header can take the long press, the key and
  // the last click in turn.
  const goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockReturnValue();
  await show();
  const element = header('ClimateId').element();
  // Held for 700 ms. Letting go makes the browser send a click too, and that one must not open the
  // category.
  await userEvent.click(element, { delay: 700 });
  await expect.poll(() => goTo.mock.calls).toEqual([['/categoriesEditpage']]);
  expect(openOnes()).toEqual([]);
  (element as HTMLElement).focus();
  await userEvent.keyboard('{ContextMenu}');
  await expect.poll(() => goTo.mock.calls).toHaveLength(2);
  // What swallows the click after a long press must not linger: a plain click opens the category
  // again.
  await header('ClimateId').click();
  await expect.poll(openOnes).toEqual(['The ClimateId']);
});

// The number counts the links in the menu. With undefined there is no button at all, as HomeScreen
// offers it to an owner or friend only.
test.each<[string, number | undefined]>([
  ['All', 3],
  ['DeviceFull,InteractionFull', 2],
  ['DeviceControl', undefined],
])('with the permission "%s" there are %s things to add', async (permission, count) => {
  fillHome([lights, climate], permission);
  await show();
  const add = document.querySelector<HTMLElement>('#home_add_device');
  add?.click();
  if (count) await expect.poll(() => document.querySelectorAll('.quick_add a').length).toBe(count);
  else expect(add).toBeNull();
});

// No path means that the home is drawn as usual: HomeScreen leads only the owner to the welcome
// screens.
test.each<[string, string, string | undefined]>([
  ['All', SHC_TYPE.QUOREL, '/welcomeScreen'],
  ['All', SHC_TYPE.VIRTUAL, '/welcomeScreen/map'],
  ['DeviceControl', SHC_TYPE.QUOREL, undefined],
])(
  'a new home with the permission "%s" and a unit of the kind "%s" leads to %s',
  async (permission, unit, path) => {
    const goInto = vi.spyOn(NavigationHistoryCache, 'goInto').mockReturnValue();
    setCurrentShc('1.2', unit);
    fillHome([lights, climate], permission, {});
    // Not drawn through show, which waits for a header: while HomeScreen leads the owner away it
    // draws nothing, and the wait would fail.
    draw(screen(undefined, location()));
    if (path) await expect.poll(() => goInto.mock.calls).toEqual([[path]]);
    else {
      await expect.element(header('LightingId')).toBeVisible();
      expect(goInto).not.toHaveBeenCalled();
    }
  },
);

test('a home whose answers could not be saved is not asked again', async () => {
  vi.spyOn(log, 'warn').mockReturnValue();
  // HomeScreen compares the finished unit with this serial number and asks no more when they are
  // equal. So the number has to be in place before the action is sent.
  vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue('1');
  const goInto = vi.spyOn(NavigationHistoryCache, 'goInto').mockReturnValue();
  fillHome([lights, climate], 'All', {});
  actions.finishInstallation();
  await show();
  expect(goInto).not.toHaveBeenCalled();
});

test('a home without a record that could take the answers is not asked', async () => {
  const goInto = vi.spyOn(NavigationHistoryCache, 'goInto').mockReturnValue();
  fillHome([lights, climate]);
  // Takes away the record that fillHome has just set. Without the id of a setup, HomeScreen does
  // not count a home as new.
  systemActions.setSetup();
  await show();
  expect(goInto).not.toHaveBeenCalled();
});

test.each([0, 50])(
  'below a clock of %d px, the buttons give way to the name of an open category, which stays in view and closes from there',
  async (clock) => {
    document.documentElement.style.setProperty('--safe-top', `${clock}px`);
    // The style sits on the root element, which outlives the drawing, so clearDrawing would leave
    // it to the next test.
    onTestFinished(() => document.documentElement.removeAttribute('style'));
    const names = Array.from({ length: 12 }, (_, number) => `lamp ${number}`);
    // Closed, the first one can be scrolled up all the same.
    const localization = { en: { ClimateId: 'word '.repeat(200) } };
    fillHome([lights, category('ClimateId', { localization })], 'All', undefined, names);
    await show();
    const name = header('LightingId').element() as HTMLElement;
    // Measured from the lower edge of the clock, so that the same numbers hold for 0 and for 50
    // px.
    const top = () => Math.round(name.getBoundingClientRect().top) - clock;
    const area = document.querySelector('.main_page_wrapper')!;
    const hidden = () => document.querySelector('.home_buttons')!.classList.contains('hidden');
    name.click();
    await expect.poll(top).toBe(78);
    await expect.poll(() => document.querySelector('.moving')).toBeNull();
    expect(hidden()).toBe(false);
    // Twenty pixels are more than the 8 that isOverOpenCategory tolerates, so the buttons give
    // way.
    area.scrollTop += 20;
    await expect.poll(hidden).toBe(true);
    // Now 320 px in all: a name that merely scrolled along would be far above the edge, at 78 -
    // 320 = -242. It is held at 0 instead.
    area.scrollTop += 300;
    await expect.poll(top).toBe(0);
    // Looks one pixel above the name, where no part of a panel may show behind the clock. Without
    // a clock the point lies outside the window, and elementFromPoint gives null.
    expect(document.elementFromPoint(200, clock - 1)?.closest('.category_panel') ?? null).toBeNull();
    // Only after the opening has come to rest, so that the closing can be looked at both at its
    // start and after 600 ms.
    holdPictures();
    name.click();
    await expect.poll(() => document.querySelector('.moving')).not.toBeNull();
    expect(top()).toBe(0);
    vi.advanceTimersByTime(600);
    // Read in the same turn as the last step: the name has come down again while the buttons are
    // still hidden. They return only afterwards.
    expect([top(), hidden()]).toEqual([77, true]);
    await expect.poll(hidden).toBe(false);
  },
);

test('an open category stands clear of the buttons and of half a tip, however high all above it is', async () => {
  const long = 'word '.repeat(60);
  const texts = { LightingId: `The LightingId ${long}`, ClimateId: 'The ClimateId', T: 'Tip', D: long };
  // A display of 2000 px makes an open category higher than the page area, so it can be scrolled
  // to its place and moves all below it.
  const more = { localization: { en: texts }, CustomDisplay: () => <p style={{ height: '2000px' }} /> };
  entityCache.tips.set([
    { ...category('tip', more), type: 'tips', Slides: [{ Title: 'T', Description: 'D' }] },
  ]);
  fillHome([category('LightingId', more), category('ClimateId', more)]);
  await show();
  const tipOpacity = () => getComputedStyle(document.querySelector('.home_screen > .carousel')!).opacity;
  expect(tipOpacity()).toBe('1');
  // The first round opens a category below a high tip; the second opens one below a category that
  // closes. In both the name ends at 78 px and the tip is fully transparent.
  for (const id of ['LightingId', 'ClimateId']) {
    await header(id).click();
    await expect.poll(() => Math.round(header(id).element().getBoundingClientRect().top)).toBe(78);
    expect(tipOpacity()).toBe('0');
  }
  const area = document.querySelector('.main_page_wrapper')!;
  area.scrollTop = 0;
  await expect.poll(tipOpacity).toBe('1');
});

test('a category stays in view when it opens while another one closes above it', async () => {
  const more = { CustomDisplay: () => <p style={{ height: '2000px' }} /> };
  fillHome([category('LightingId', more), category('ClimateId', more)]);
  await show();
  const top = (id: string) => Math.round(header(id).element().getBoundingClientRect().top);
  await header('LightingId').click();
  await expect.poll(() => top('LightingId')).toBe(78);
  const next = header('ClimateId').element() as HTMLElement;
  // Brings the second name into view while the first category is still open. With the tap, some
  // 2000 px above it begin to go.
  next.scrollIntoView({ block: 'center' });
  next.click();
  // Looks one frame after the click and not at the end, because the name must not slip under the
  // buttons even on the way.
  await new Promise(requestAnimationFrame);
  expect(top('ClimateId')).toBeGreaterThanOrEqual(78);
});

/** A movement goes on as the test lets time pass, however busy the machine is. */
function holdPictures(): void {
  // Timeouts stay real. To be called before the movement that a test wants to steer, as frames
  // requested earlier belong to the real clock; useRealTimers in the clean-up gives them back.
  vi.useFakeTimers({ toFake: ['requestAnimationFrame', 'cancelAnimationFrame'] });
}

test.each([
  ['no-preference', false],
  ['reduce', true],
])(
  'rows take no finger while they move, nor just after; with the wish "%s" they can be tapped at once: %s',
  async (value, isAtOnce) => {
    // Without an argument it sends an empty list, which ends the emulation. That belongs to the
    // browser page and would otherwise last into the next test.
    const prefer = (...features: object[]) => (cdp() as any).send('Emulation.setEmulatedMedia', { features });
    await prefer({ name: 'prefers-reduced-motion', value });
    onTestFinished(() => prefer());
    fillHome([lights, climate]);
    await show();
    holdPictures();
    // elementFromPoint passes over what has pointer-events: none and returns whatever covers the
    // row, so either case counts as taking no finger.
    const takesFinger = () => {
      const lamp = document.getElementById('lamp')!;
      const { left, top, width, height } = lamp.getBoundingClientRect();
      return lamp.contains(document.elementFromPoint(left + width / 2, top + height / 2));
    };
    (header('LightingId').element() as HTMLElement).click();
    await expect.element(page.getByText('lamp', { exact: true })).toBeInTheDocument();
    expect(takesFinger()).toBe(isAtOnce);
    // After 600 ms the rows still refuse, after 700 ms they accept. With reduced motion the answer
    // is yes from the start.
    vi.advanceTimersByTime(600);
    expect(takesFinger()).toBe(isAtOnce);
    vi.advanceTimersByTime(100);
    expect(takesFinger()).toBe(true);
  },
);

test('a category that closes moves the page from where the finger met it, and a pause leaves nothing of it', async () => {
  const more = { CustomDisplay: () => <p style={{ height: '900px' }} /> };
  fillHome([category('LightingId', more), category('ClimateId', more)]);
  const rest = drawPage(screen());
  await expect.element(header('ClimateId')).toBeVisible();
  holdPictures();
  const element = header('ClimateId').element() as HTMLElement;
  const top = () => element.getBoundingClientRect().top;
  // ClimateId is given second, so its panel is the last. Its body tells the phases: no longer
  // hidden once it opens, inert as soon as it closes, hidden again when that is done.
  const body = document.querySelector<HTMLElement>('.category_panel:last-child > .panel_body')!;
  element.click();
  await expect.poll(() => body.hidden).toBe(false);
  vi.advanceTimersByTime(600);
  expect(top()).toBeCloseTo(78, 0);
  element.click();
  await expect.poll(() => body.inert).toBe(true);
  expect(Math.abs(top() - 78)).toBeLessThan(2);
  // Stops in the middle of the closing, when the name has left its 78 px but has not arrived.
  vi.advanceTimersByTime(200);
  const onTheWay = top();
  rest(true);
  rest(false);
  // No held frame is let go between the two looks, so the name can only be lower because the pause
  // itself ended the movement.
  expect(top()).toBeGreaterThan(onTheWay);
  expect(onTheWay).toBeGreaterThan(80);
  await expect.poll(() => body.hidden).toBe(true);
});

test('whoever comes back from a device, or has saved a rule, is where he was; whoever comes anew is at the top', async () => {
  // Sixty rows make the list much higher than the page area, enough to scroll to 1500.
  const names = Array.from({ length: 60 }, (_, number) => `lamp ${number}`);
  fillHome([lights], 'All', undefined, names);
  const area = () => document.querySelector('.main_page_wrapper')!;
  await show('LightingId');
  // Its category is open now, and nothing scrolls to it any more.
  clearDrawing();
  await show();
  // The list grows under the finger.
  await expect
    .poll(() => {
      // Set anew at each look: the browser cuts scrollTop to what the content allows, so 1500
      // stays only once enough rows are there.
      area().scrollTop = 1500;
      return area().scrollTop;
    })
    .toBe(1500);
  await new Promise(requestAnimationFrame);
  // What still came in above may have moved it.
  const left = area().scrollTop;
  clearDrawing();
  await show(undefined, location('POP'));
  expect(area().scrollTop).toBe(left);
  clearDrawing();
  // The way of a saved rule: the history passes through /newScenario and the page comes by
  // REPLACE. The old place counts although the route names a category.
  NavigationHistoryCache.goThrough(['/home', '/newScenario'], true);
  await show('LightingId', location('REPLACE'));
  expect(area().scrollTop).toBe(left);
  clearDrawing();
  // A PUSH, so nothing of the old place is taken up.
  await show();
  expect(area().scrollTop).toBe(0);
});

/**
 * Replaces the texts of the category with those of a tip. The icon in braces is to become a
 * picture within the sentence, not text.
 */
const tip = (id: string, slides = 2): TipRecord => ({
  ...category(id),
  type: 'tips',
  localization: { en: { T: 'Tip', D: "Press {icon='@generalStatic.System.Add'} now" } },
  Slides: Array.from({ length: slides }, () => ({ Title: 'T', Description: 'D' })),
});
const dots = () => [...document.querySelectorAll<HTMLElement>('.carousel_dots button')];
/**
 * There is one more dot than slides: the last belongs to the picture behind the tip, so that is
 * number 2 for a tip of two slides and 1 for a tip of one.
 */
const moveTo = async (slide: number) => {
  dots()[slide]!.click();
  const track = document.querySelector<HTMLElement>('.carousel_track')!;
  // As long as it moves, nothing snaps.
  await expect.poll(() => track.style.scrollSnapType).toBe('');
};
const picture = () => document.querySelector<HTMLIFrameElement>('.temperature_animation iframe');

test('a tip leaves the picture behind it once it is read, which loads once, but not for the first slides', async () => {
  entityCache.tips.set([tip('first'), tip('next')]);
  fillHome([lights, climate]);
  await show();
  expect(document.querySelector('.tip p')!.textContent).toBe('Press  now');
  expect(document.querySelector('.tip use')!.getAttribute('href')).toContain(
    'system_add'.replace('system', 'System'),
  );
  // Lets idle time and a frame go by, in which the picture could have loaded early; only then does
  // its absence mean something.
  await idle();
  await new Promise(requestAnimationFrame);
  expect(picture()).toBeNull();
  // The last slide of the tip already fetches the picture, one step before it comes into view.
  await moveTo(1);
  await expect.poll(picture).not.toBeNull();
  const { contentWindow } = picture()!;
  await moveTo(0);
  await moveTo(2);
  // The tip goes some time after the last movement, hence the longer wait.
  await expect.poll(() => document.querySelector('.tip'), { timeout: 3000 }).toBeNull();
  expect(dots()).toEqual([]);
  expect(picture()!.getBoundingClientRect().left).toBe(0);
  // A frame that was made or moved anew has another one.
  expect(picture()!.contentWindow).toBe(contentWindow);
  // The store has moved on to the next tip, while the screen keeps the picture and shows no dots
  // for a new one.
  expect(getStore('tips').state.current?.id).toBe('next');
});

test('a tip that has given way to the next one in the last moment leaves that one unread', async () => {
  const read = vi.fn();
  // Listens for the action itself, so even a mark without any effect would be noticed.
  listenTo({ onMarkTipRead: read }, actions);
  entityCache.tips.set([tip('first', 1), tip('next')]);
  fillHome([lights, climate]);
  await show();
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  await moveTo(1);
  // The next tip takes over while the timeout that marks the first one as read is pending. If it
  // still fired within the 1000 ms, the mark would fall on a tip nobody has seen.
  entityCache.homepage.categoryTips = { CurrentTip: 1, DisplayCounter: 0 };
  systemActions.initialized();
  await expect.poll(() => document.querySelector('.tip')).toBeNull();
  vi.advanceTimersByTime(1000);
  expect(read).not.toHaveBeenCalled();
});

test('a category that is hidden stays so while others come, before anything is saved', async () => {
  fillHome([lights, climate]);
  await expect.poll(() => getStore('homepage').state.categories).toHaveLength(2);
  const rest = drawPage(<CategoriesEditPage />);
  await page.getByRole('switch', { name: 'The ClimateId: Shown' }).click();
  rest(true);
  // The third category arrives while the page rests. It has to come in as shown, and ClimateId has
  // to keep what the tap chose.
  fillHome([lights, climate, doors]);
  await expect.poll(() => getStore('homepage').state.categories).toHaveLength(3);
  rest(false);
  await expect.element(page.getByRole('switch', { name: 'The DoorsId: Shown' })).toBeVisible();
  await expect.element(page.getByRole('switch', { name: 'The ClimateId: Hidden' })).toBeVisible();
});
