/*
 * Draws device summaries and whole tiles in a real browser and checks what they show and which
 * orders they send. A test hands plug-in entries and states to install, which fills the shared
 * entity cache, then draws, taps by role and name, and feeds further states through the same
 * actions that the stores listen to. Orders are read from the mocked postAction, so none leaves
 * the browser. Cache, stores and flags are shared by the whole module: install has to come before
 * drawing, and a test that changes a flag puts it back before it ends.
 */
import { flushSync } from 'react-dom';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../config/staticConfig.ts';
import { noteUnread } from '../data/domain/unreadParts.ts';
import { callToTurn } from '../data/homeStores/doorOrders.ts';
import { postPluginAction } from '../data/homeStores/sendOrder.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { getCapabilityState, postAction } from '../data/transport/homeOperations.ts';
import { clearDrawing, draw, drawPage } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { TileControlProps } from '../records/componentProps.ts';
import type { SummaryEntry } from '../records/pluginRecord.ts';
import type { Device, StateMap } from '../records/records.ts';
import { ScenarioCapabilityList } from '../rules/offer/scenarioCapabilityList.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { languageService } from '../text/languageService.ts';
import { DeviceListItem } from './deviceListItem.tsx';
import { DeviceSummaryInfo } from './deviceSummaryInfo.tsx';
import { requestStateChange } from './pluginOrders.ts';

// With spy the module keeps its real functions and merely records their calls. postAction gets a
// made-up answer before each test, while getCapabilityState stays real until a test replaces it.
// The call is hoisted above the imports, so they already receive the spied module.
vi.mock('../data/transport/homeOperations.ts', { spy: true });

storeRegistration();
const { LONG_TIMEOUT, SHORT_TIMEOUT } = staticConfig.generalStatic;

/**
 * Entries name the keys, the tests expect the texts. A key that is missing here is shown as it
 * stands, which is why a unit like kWh comes out unchanged. {0} takes a number: two retries left
 * read "2 attempts left".
 */
const wording = {
  On: 'On',
  Off: 'Off',
  Percent: '%',
  Watt: 'W',
  Warmth: 'Warmth',
  Locked: 'Locked',
  Open: 'Open',
  UnlockTag: 'Unlock',
  LockTag: 'Lock',
  UnlockModalTitle: 'Unlock the door?',
  UnlockModalBody: 'Everybody can come in.',
  UnlockModalConfirm: 'Yes',
  UnlockModalCancel: 'No',
  EnterPinModalTitle: 'Enter the PIN',
  InvalidPin: '{0} attempts left',
  TooManyAttemptsTitle: 'Too many attempts',
  TooManyAttemptsBody: 'Wait {0} min',
  TooManyAttemptsButton: 'OK',
};

/**
 * Product, type and version joined by dots give the key "Demo.ORX.Thing.1.0" under which install
 * files the plug-in. The tag "kind" is what the ShowWhen conditions are compared with. The cached
 * copy gets its capabilities from the states passed to install, whereas this object keeps its two
 * links when it is passed as a property.
 */
const device: Device = {
  id: 'd',
  product: 'Demo.ORX',
  type: 'Thing',
  version: '1.0',
  config: { name: 'Thing' },
  tags: { kind: 'big' },
  capabilities: ['/capability/one', '/capability/two'],
};

/** One device whose plug-in declares these entries; each capability has its states. */
function install(entries: SummaryEntry[], states: Record<string, StateMap>, more = {}): void {
  // Each key of the states serves as id, type and class of a capability at once, so { one: … }
  // makes "/capability/one" of type "one". An entry can therefore pick a capability by the same
  // word that the expected target ends with.
  const types = Object.keys(states);
  const supportedDevice = {
    DeviceUid: 'Demo.ORX.Thing.1.0',
    DeviceSummary: entries,
    InteractionCapabilities: types.map((type) => ({ CapabilityClass: type, CapabilityType: type })),
    ...more,
  };
  // The cast lets a plug-in pass that has just the parts these tests need. Because "more" is
  // spread last into the supported device, a test can replace even InteractionCapabilities.
  const plugin = { id: 'Demo', localization: { en: wording }, SupportedDevices: [supportedDevice] } as never;
  entityCache.plugins.set([plugin]);
  entityCache.devicePluginByDeviceId.set({ d: { plugin, supportedDevice } });
  entityCache.devicePluginByUid.set({ 'Demo.ORX.Thing.1.0': { plugin, supportedDevice } });
  ScenarioCapabilityList.clearPlugins();
  entityCache.devices.define('d', { ...device, capabilities: types.map((type) => `/capability/${type}`) });
  // hasPin makes unlocking ask for a PIN after the question. Tests that expect the order right
  // after "Yes" empty these configs again once install is done.
  void entityCache.capabilityConfigs.set(
    types.map((type) => ({
      id: 'd',
      capabilityId: type,
      device: '/device/d',
      type,
      config: { hasPin: true },
    })),
  );
  // Emptied first, or states of the test before would still count. The new ones go through the
  // action rather than straight into the cache, so that the stores hear of them. Devices and
  // capabilities are defined by then, since an event names just its capability and the device is
  // looked up from it.
  entityCache.deviceStates.set([]);
  for (const [id, state] of Object.entries(states)) actions.capabilityStateChanged(id, state);
}

/**
 * The extra properties come last and so win over the defaults, for example hasError. The result is
 * the function that redraws in the same place, which some tests use to replace the tile.
 */
const show = (position: 'main' | 'side', more = {}) =>
  draw(<DeviceSummaryInfo device={device} position={position} statesLoaded hasError={false} {...more} />);
const level = (value: number) => actions.capabilityStateChanged('one', { level: { value } });
/**
 * Reduces each order to its target and the value of its first parameter. It fails on an order
 * without parameters, so tests whose plug-in posts plain orders read the mock's calls themselves.
 */
const requested = () =>
  vi.mocked(postAction).mock.calls.map(([{ target, params }]) => [target, Object.values(params!)[0]!.value]);

// The reset also drops answers that were queued for one call and not used, which would otherwise
// go to the first order of the next test. Afterwards each order counts as taken, though no state
// changes until the test tells one.
beforeEach(() => {
  languageService.setLanguage('en');
  entityCache.devices.define('unit', {
    id: 'unit',
    product: 'core.ORX',
    type: 'SHCQuorel',
    version: '1',
    config: {},
  });
  vi.mocked(postAction).mockReset().mockResolvedValue({});
});
// Done here and not at the end of the tests, so that a test that fails halfway leaves neither a
// stopped clock nor its tile to the next one.
afterEach(() => {
  vi.useRealTimers();
  clearDrawing();
});

/**
 * Without a CapabilityType the entry stands for each capability that has the property. The words
 * are keys of the wording, chosen by the value written as text.
 */
const lamp: SummaryEntry = {
  DisplayType: 'Switch',
  Property: 'on',
  DisplayValues: { true: 'On', false: 'Off' },
};

test('a switch is on with one of its channels, turns over all, waits with its old text and ignores further taps', async () => {
  // One channel is off and the other on, which reads as "On". The tap therefore asks both for
  // false, even the one that is off already.
  install([lamp], { one: { on: { value: false } }, two: { on: { value: true } } });
  show('side');
  const button = page.getByRole('switch', { name: 'Thing On' });
  await button.click();
  // A patient tap would wait until the lamp has answered.
  (button.element() as HTMLElement).click();
  // Exactly one order for each channel: the second tap came while the first was waiting and must
  // add none.
  expect(requested()).toEqual([
    ['/capability/one', false],
    ['/capability/two', false],
  ]);
  // The locator still looks for the name "Thing On", so finding the button also proves that the
  // old text stays while the answer is awaited.
  await expect.element(button).toHaveClass('state_pending');
  expect(getComputedStyle(button.element()).animationIterationCount).toBe('infinite');
  for (const channel of ['one', 'two']) actions.capabilityStateChanged(channel, { on: { value: false } });
  await expect
    .element(page.getByRole('switch', { name: 'Thing Off', checked: false }))
    .toHaveClass('state_off');
});

const on = (value?: unknown): StateMap => ({ on: { value } });
/**
 * The suffixes split one declared kind into two capabilities: an entry for "Light" has to reach
 * both LightTop and LightBottom, and leave the siren alone.
 */
const halves = [{ CapabilityClass: 'Light', CapabilityType: 'Light', StateSuffix: ['Top', 'Bottom'] }];

// The columns are the case, the kind named by the entry, the states, the text shown, the
// capabilities that get an order, and changes to the plug-in. No row starts as on, so the tap asks
// for true each time. A null value reads "–" and can still be switched. In the last row the named
// kind has other states but no "on", so the order goes to the relay that has one.
test.each<[string, string | undefined, Record<string, StateMap>, string, string[], object?]>([
  ['its state is forgotten', undefined, { lamp: on(null) }, '–', ['lamp']],
  ['its plug-in names one kind', 'lamp', { siren: on(true), lamp: on(false) }, 'Off', ['lamp']],
  [
    'it has two halves',
    'Light',
    { siren: on(true), LightTop: on(false), LightBottom: on(false) },
    'Off',
    ['LightTop', 'LightBottom'],
    { InteractionCapabilities: halves },
  ],
  ['another kind tells', 'lamp', { lamp: { heat: { value: 1 } }, relay: on(false) }, 'Off', ['relay']],
])('a switch turns on what it stands for: %s', async (_what, CapabilityType, states, text, targets, more) => {
  install([{ ...lamp, CapabilityType }], states, more);
  show('side');
  await page.getByRole('switch', { name: `Thing ${text}`, checked: false }).click();
  expect(requested()).toEqual(targets.map((target) => [`/capability/${target}`, true]));
});

test('a lamp that tells nothing leaves the siren alone; while no states can be read, it can be switched', async () => {
  // The lamp has no state at all, while the siren has the wanted property. Falling back on the
  // siren here would let a tap on the lamp sound it, so no switch may appear.
  install([{ ...lamp, CapabilityType: 'lamp' }], { siren: on(false), lamp: {} });
  show('side');
  await expect.element(page.getByRole('switch')).not.toBeInTheDocument();
  // From here on a missing state may merely be unread, so it no longer proves that the lamp cannot
  // be switched. The flag is shared by the module and is taken back further down.
  noteUnread('capabilityStates', true);
  // An event of one of the device's own capabilities makes the tile draw itself anew. The heat
  // value says nothing about "on", hence the name with "–".
  actions.capabilityStateChanged('lamp', { heat: { value: 1 } });
  const button = page.getByRole('switch', { name: 'Thing –', checked: false });
  await button.click();
  expect(requested()).toEqual([['/capability/lamp', true]]);
  await expect.element(button).toHaveClass('state_pending');
  noteUnread('capabilityStates', false);
  actions.capabilityStateChanged('lamp', on(true));
  await expect.element(page.getByRole('switch', { name: 'Thing On', checked: true })).toHaveClass('state_on');
});

/**
 * The knob is a pseudo-element, which no locator can find, so its place is worked out from the
 * computed style. The middle of the knob is sorted into thirds of the button: with a button 60
 * wide and a knob 20 wide at 36, the middle is 46, and 3 × 46 / 60 = 2.3 gives "right". The middle
 * has to lie inside the button, or the list has no word for it.
 */
function placeOfKnob(): string {
  const button = page.getByRole('switch').element();
  const { content, left, width } = getComputedStyle(button, '::before');
  if (content === 'none') return 'nowhere';
  const middle = Number.parseFloat(left) + Number.parseFloat(width) / 2;
  return ['left', 'middle', 'right'][Math.floor((3 * middle) / button.clientWidth)]!;
}

test('the knob of a switch tells on, off and waiting apart; where nobody knows there is none', async () => {
  install([lamp], { one: on(null) });
  show('side');
  await expect.poll(placeOfKnob).toBe('nowhere');
  await page.getByRole('switch').click();
  await expect.poll(placeOfKnob).toBe('middle');
  actions.capabilityStateChanged('one', on(true));
  await expect.poll(placeOfKnob).toBe('right');
  actions.capabilityStateChanged('one', on(false));
  await expect.poll(placeOfKnob).toBe('left');
  // The same state is drawn once more with an error. The value false is still known, yet the knob
  // has to go, because a device that cannot be used tells nothing reliable about its position.
  clearDrawing();
  show('side', { hasError: true });
  await expect.poll(placeOfKnob).toBe('nowhere');
});

/**
 * Min is text and Max a number on purpose, as both forms have to work. With ShowValue the number
 * stands before the word, so 40 and "%" read "40%".
 */
const dimmer: SummaryEntry = {
  ...lamp,
  Property: 'level',
  PropertyType: 'integer',
  Max: 100,
  Min: '0',
  ShowValue: true,
  DisplayValues: { true: 'Percent', false: 'Off' },
};

// Whatever is above the minimum counts as on and is sent to 0; from 0 the dimmer goes to 100. The
// 0 is expected as a number although the entry has it as text. The middle row shows that a long
// fraction is cut to two decimals in the text alone.
test.each([
  [40, '40%', 0],
  [33.333333, '33.33%', 0],
  [0, 'Off', 100],
])('a dimmer at %d reads "%s" and goes to %d', async (value, text, next) => {
  install([dimmer], { one: { level: { value } } });
  show('side');
  await page.getByRole('switch', { name: `Thing ${text}` }).click();
  expect(requested()).toEqual([['/capability/one', next]]);
});

// The texts are compared exactly, so the space between value and unit counts even where there is
// no unit, as in "90 ". Without a number of decimals 21.456 becomes 21.46, but thePower is rounded
// to whole watts. A zero has to show as "0" and not as a missing value. FormatValue wins if it
// returns a text, as with 90 / 60 = 1.5 h; if it returns undefined or throws, the tile falls back
// on its own way.
test.each<[string, Partial<SummaryEntry>, unknown, string, object?]>([
  ['rounds', { Property: 'heat', Unit: 'Percent', NumberOfDecimals: 0 }, 21.46, '21 %'],
  ['rounds power', { Property: 'thePower', Unit: 'Watt' }, 21.46, '21 W'],
  ['has two decimals', { Property: 'heat', Unit: 'kWh' }, 21.456, '21.46 kWh'],
  ['keeps 0', { Property: 'heat', Unit: 'Percent', NumberOfDecimals: 1 }, 0, '0 %'],
  ['knows no value', { Property: 'none', Unit: 'Percent' }, 0, '– %'],
  ['is about no state', { Unit: 'Percent' }, 0, '– %'],
  ['has a label', { Property: 'heat', DisplayText: 'Warmth' }, 'mild', 'Warmthmild '],
  ['draws no foreign markup', { Property: 'heat' }, '<b>x</b>', '<b>x</b> '],
  [
    'asks the plug-in',
    { Property: 'heat' },
    90,
    'heat 1.5 h ',
    { FormatValue: (name: string, n: number) => `${name} ${n / 60} h` },
  ],
  [
    'is rounded where the plug-in leaves it alone',
    // Plug-ins may write the number as text.
    { Property: 'heat', Unit: '°C', NumberOfDecimals: '1' as never },
    21.456789,
    '21.5 °C',
    { FormatValue: () => undefined },
  ],
  [
    'survives the plug-in',
    { Property: 'heat' },
    90,
    '90 ',
    {
      FormatValue: () => {
        throw new Error('broken');
      },
    },
  ],
  ['words', { DisplayType: 'Text', Property: 'heat', DisplayValues: { true: 'Locked' } }, true, 'Locked'],
])('a value %s', (_what, entry, value, text, more) => {
  // The entry of a row is spread last, so the row about words can change the display type to Text.
  // Both properties hold the same value, and the row decides which of them is read.
  install([{ DisplayType: 'Value', ...entry }], { one: { heat: { value }, thePower: { value } } }, more);
  show('main');
  expect(document.querySelector('tr')!.textContent).toBe(text);
});

test('a state of another device redraws nothing here', async () => {
  const FormatValue = vi.fn();
  install([{ DisplayType: 'Value', Property: 'heat' }], { one: { heat: { value: 1 } } }, { FormatValue });
  entityCache.devices.define('other', { ...device, id: 'other', capabilities: ['/capability/theirs'] });
  show('main');
  // The first drawing has called the formatter already; those calls must not count below.
  FormatValue.mockClear();
  actions.capabilityStateChanged('theirs', { heat: { value: 2 } });
  // That nothing happens cannot be polled for: the check would pass at once. The short wait gives
  // a wrong redraw the time to show itself.
  await new Promise((resume) => setTimeout(resume, 20));
  expect(FormatValue).not.toHaveBeenCalled();
  // The counter-check: an event of the device's own does reach the formatter, and just once.
  // Without it the test would also pass if the spy were not connected at all.
  actions.capabilityStateChanged('one', { heat: { value: 3 } });
  await expect.poll(() => FormatValue).toHaveBeenCalledExactlyOnceWith('heat', 3);
});

test('entries show where the plug-in wants them, and only for what the device can do', () => {
  const value: SummaryEntry = { DisplayType: 'Value', Property: 'heat' };
  // The unit of each entry is its label: a cell reads "1 always", and the second word is compared
  // below. "page" falls out because the view asked for is "False", "small" because the tag says
  // "big", and "other" because the device has no capability of that type.
  install(
    [
      { ...value, Unit: 'always', CapabilityType: 'one' },
      { ...value, Unit: 'page', ExtendedView: 'True' },
      { ...value, Unit: 'list', ExtendedView: 'False' },
      { ...value, Unit: 'big', ShowWhen: [{ ConfigName: 'kind', Value: 'big' }] },
      { ...value, Unit: 'small', ShowWhen: [{ ConfigName: 'kind', Value: 'small' }] },
      { ...value, Unit: 'other', CapabilityType: 'missing' },
    ],
    { one: { heat: { value: 1 } } },
  );
  show('main', { extendedViewTag: 'False' });
  expect([...document.querySelectorAll('td')].map((cell) => cell.textContent.split(' ')[1])).toEqual([
    'always',
    'list',
    'big',
  ]);
});

test.each(['capability', 'plug-in'])(
  'a tile gets its switch also when its %s comes after it',
  async (late) => {
    install([{ ...lamp, CapabilityType: 'one' }], { one: { on: { value: true } } });
    const { capabilityConfigs, devicePluginByDeviceId } = entityCache;
    const capability = capabilityConfigs.all()[0]!;
    const served = devicePluginByDeviceId.get('d')!;
    // One of the two is taken away before the drawing, so that the tile has to start without its
    // switch.
    if (late === 'capability') void capabilityConfigs.set([]);
    else devicePluginByDeviceId.define('d', {});
    draw(<DeviceListItem device={device} />);
    const button = page.getByRole('switch');
    await expect.element(page.getByText('Thing')).toBeVisible();
    // This reads the page without waiting. It proves something only because the name was awaited
    // just before, so the tile is known to be drawn.
    expect(button.elements()).toEqual([]);
    devicePluginByDeviceId.define('d', served);
    // The cache alone does not tell a drawn tile that something was added; the action does. In the
    // case of the plug-in the entry has to be back in the cache before the action, as the tile
    // reads it while it redraws.
    if (late === 'capability') systemActions.addCapability(capability);
    else systemActions.refreshProducts();
    await expect.element(button).toBeVisible();
  },
);

test.each([
  { told: 'open', Max: 100, Min: 0, onItsWay: 35 },
  { told: 'closed', Max: 0, Min: 100, onItsWay: 65 },
])('a shutter that tells how far it is $told runs until its end or a second tap', async (ends) => {
  // Up leads to Max, whichever number is the larger one. In the second row the scale is turned
  // round: from 100 down to 65 is as far as from 0 up to 35. The shutter starts at Min, so Down is
  // disabled.
  const { Max, Min, onItsWay } = ends;
  // The plug-in's function fails on purpose. A lost answer does not prove that the shutter stands
  // still, so the button has to stay active and offer the stop.
  const drive = vi.fn(async () => {
    throw new Error('out of reach');
  });
  const entry: SummaryEntry = {
    DisplayType: 'UpDownButtons',
    Property: 'level',
    CapabilityType: 'one',
    Max,
    Min,
    JsFunction: drive,
  };
  install([entry], { one: { level: { value: Min } } });
  show('side');
  const up = page.getByRole('button', { name: 'Up: Thing' });
  const down = page.getByRole('button', { name: 'Down: Thing' });
  await expect.element(down).toHaveAttribute('aria-disabled', 'true');
  await up.click();
  await expect.element(up).toHaveClass('active');
  actions.capabilityStateChanged('one', { level: { value: onItsWay } });
  await expect.element(up).toHaveClass('active');
  await up.click();
  await expect.element(up).not.toHaveClass('active');
  // The function gets the capability and the direction: 1 for up, 0 for the stop by the second
  // tap. Since the plug-in brings its own function, no order of the app's own may go out beside
  // it.
  expect(drive.mock.calls).toEqual([
    ['one', 1],
    ['one', 0],
  ]);
  expect(postAction).not.toHaveBeenCalled();
});

test('a run is not repeated after another one, also if both were tapped while the phone hung', () => {
  vi.mocked(postAction).mockResolvedValue({});
  const drive = (id: string | undefined, direction: number) =>
    postPluginAction({ type: direction > 0 ? 'Out' : 'In', target: `/capability/${id}` });
  const ramp: SummaryEntry = { DisplayType: 'UpDownButtons', Property: 'level', Max: 100, Min: 0 };
  install([{ ...ramp, CapabilityType: 'one', JsFunction: drive }], { one: { level: { value: 50 } } });
  show('side');
  // Both clicks are sent straight to the elements with no pause between them, so the second one
  // arrives before the tile could be drawn again.
  for (const name of ['Up: Thing', 'Down: Thing']) {
    (page.getByRole('button', { name }).element() as HTMLElement).click();
  }
  // isOutdated is what the sender asks before it repeats an order. It is asked here after both
  // taps, so the first run has to give way to the second.
  const sent = vi.mocked(postAction).mock.calls.map(([{ type }, options]) => [type, options!.isOutdated!()]);
  expect(sent).toEqual([
    ['Out', true],
    ['In', false],
  ]);
  level(0);
});

// The two blinds share one target and one order type, so an order cannot be told from another by
// its content, but only by the blind whose button was tapped. The stop of the first blind makes
// its start outdated. The later start of the other blind goes to the same target and still must
// not cancel that stop.
test('a bridge is told again to stop one blind after another was sent up', () => {
  vi.mocked(postAction).mockReset().mockResolvedValue({});
  const JsFunction = () => postPluginAction({ type: 'Move', target: '/capability/desk' });
  const ramp: SummaryEntry = {
    DisplayType: 'UpDownButtons',
    Property: 'level',
    Max: 100,
    Min: 0,
    JsFunction,
  };
  install([ramp], { one: { level: { value: 50 } } });
  const other = { ...device, id: 'other', config: { name: 'Other' }, capabilities: ['/capability/two'] };
  entityCache.devices.define('other', other);
  entityCache.devicePluginByDeviceId.define('other', entityCache.devicePluginByDeviceId.get('d')!);
  systemActions.addCapability({
    id: 'other',
    capabilityId: 'two',
    device: '/device/other',
    type: 'two',
    config: {},
  });
  actions.capabilityStateChanged('two', { level: { value: 50 } });
  const both = [device, other].map((each) => (
    <DeviceSummaryInfo key={each.id} device={each} position="side" statesLoaded hasError={false} />
  ));
  draw(<>{both}</>);
  for (const name of ['Up: Thing', 'Up: Thing', 'Up: Other']) {
    // Each tap has to be drawn before the next one. Otherwise the second tap on "Up: Thing" would
    // not meet a running blind and would not count as a stop.
    flushSync(() => (page.getByRole('button', { name }).element() as HTMLElement).click());
  }
  const isOutdated = vi.mocked(postAction).mock.calls.map(([, options]) => options!.isOutdated!());
  expect(isOutdated).toEqual([true, false, false]);
  level(0);
});

test("while a door is being locked, a button of the plug-in's own opens it in time or not at all", async () => {
  // Just the date is faked: the age of an order can be set by hand, while promises and the waiting
  // of the page go on as usual.
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.mocked(postAction).mockResolvedValue({});
  install([], { one: {} });
  const answer = Promise.withResolvers<void>();
  const order = (type: string) => postPluginAction({ type, target: '/capability/one' });
  // The locking stays open because it also waits for an answer that the test holds back. The tap
  // on the plug-in's button thus falls into the time in which the door is being locked.
  const locking = callToTurn('lock', 'one', () => Promise.all([order('Secure'), answer.promise]));
  draw(<button type="button" onClick={() => void order('Release')} />);
  (page.getByRole('button').element() as HTMLElement).click();
  // Lists the orders that would still be repeated. Right after the tap the release has displaced
  // the locking; five seconds later the release is too old as well, since a door must not open
  // long after somebody asked for it.
  const repeated = () =>
    vi
      .mocked(postAction)
      .mock.calls.filter(([, options]) => !options!.isOutdated!())
      .map(([{ type }]) => type);
  expect(repeated()).toEqual(['Release']);
  vi.setSystemTime(Date.now() + 5000);
  expect(repeated()).toEqual([]);
  answer.resolve();
  await locking.outcome;
});

test('a bridge opens no door for somebody who may have left; its scenes go on', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.mocked(postAction).mockReset().mockResolvedValue({});
  install([], { one: {}, desk: {} });
  entityCache.devices.define('bridge', { ...device, id: 'bridge', capabilities: ['/capability/desk'] });
  entityCache.devices.define('d', { ...device, capabilities: ['/capability/one'] });
  void entityCache.capabilityConfigs.set([
    { id: 'bridge', capabilityId: 'desk', device: '/device/bridge', type: 'desk', config: {} },
  ]);
  // Opening the door and starting a scene both go through the desk of the bridge, not through the
  // lock itself. What may no longer be sent can therefore not be decided by the target.
  const order = (type: string) => postPluginAction({ type, target: '/capability/desk' });
  const asked = Promise.withResolvers<void>();
  const { outcome } = callToTurn('unlock', 'one', () => asked.promise.then(() => order('Turn')));
  // The plug-in is still busy when five seconds pass, so its order to turn the lock would come too
  // late. It is refused before it is posted, and the whole call fails with "too late". The scene
  // is tapped meanwhile and goes out although it has the same target.
  vi.setSystemTime(Date.now() + 5000);
  draw(<button type="button" onClick={() => void order('Scene')} />);
  (page.getByRole('button').element() as HTMLElement).click();
  asked.resolve();
  await expect(outcome).rejects.toThrow('too late');
  expect(vi.mocked(postAction).mock.calls.map(([{ type }]) => type)).toEqual(['Scene']);
});

test('an awning stops whatever its plug-in calls that, also if its start comes to the home only after the stop', async () => {
  const start = Promise.withResolvers<object>();
  // Just the first order, the start, hangs until the test resolves it; those after it are answered
  // at once.
  vi.mocked(postAction).mockResolvedValue({}).mockReturnValueOnce(start.promise);
  const drive = (id: string | undefined, direction: number) =>
    postPluginAction({ type: direction === 0 ? 'Halt' : 'Out', target: `/capability/${id}` });
  const ramp: SummaryEntry = { DisplayType: 'UpDownButtons', Property: 'level', Max: 100, Min: 0 };
  install([{ ...ramp, CapabilityType: 'one', JsFunction: drive }], { one: { level: { value: 0 } } });
  show('side');
  const up = page.getByRole('button', { name: 'Up: Thing' });
  await up.click();
  await expect.element(up).toHaveClass('active');
  await up.click();
  await expect.element(up).not.toHaveClass('active');
  // The start is confirmed after the stop, so the home may have carried them out in that order
  // too, with the awning moving again. That is why a second "Halt" follows. It has to be
  // recognised by direction 0, as the name of the order is the plug-in's own choice.
  start.resolve({});
  await expect
    .poll(() => vi.mocked(postAction).mock.calls.map(([{ type }]) => type))
    .toEqual(['Out', 'Halt', 'Halt']);
});

/**
 * The refusal is queued for one call and has to be followed at once by the order that uses it up.
 * The error is swallowed here, because the tests look at what the tile makes of it.
 */
const missOrder = async (capability: string) => {
  vi.mocked(postAction).mockRejectedValueOnce({ errorcode: staticConfig.errorCodes.controllerOffline });
  await postPluginAction({ type: 'Out', target: `/capability/${capability}` }).catch(() => {});
};

// The last column says whether Up is still pressed afterwards. The awning starts at 10, so a first
// 20 is movement and a second 20 means standstill. An order for the same property ends the run if
// it leads elsewhere than to 100; one for the lamp does not touch it. Three reports 40 seconds
// apart keep it running, because what counts is the silence since the last report and not the
// length of the run.
test.each<[string, tell: () => unknown, isRunning: boolean]>([
  ['tells nothing', () => {}, true],
  ['tells where it starts from', () => level(10), true],
  ['tells of its way for the first time', () => level(20), true],
  ['tells that it has stopped', () => [level(20), level(20)], false],
  ['is sent elsewhere by a slider', () => requestStateChange('d', { name: 'level', value: 0 }), false],
  ['is sent there by its plug-in, too', () => requestStateChange('d', { name: 'level', value: 100 }), true],
  ['has its lamp switched', () => requestStateChange('d', { name: 'on', value: true }), true],
  ['has missed the order', () => missOrder('one'), false],
  ['has missed one to its lamp', () => missOrder('lamp'), true],
  ['has been silent for too long', () => vi.advanceTimersByTime(LONG_TIMEOUT), false],
  [
    'tells of its way for two minutes',
    () => [20, 40, 60].map((value) => [vi.advanceTimersByTime(40_000), level(value)]),
    true,
  ],
])('a slow awning can be stopped unless it %s', async (_what, tell, isRunning) => {
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const ramp: SummaryEntry = { DisplayType: 'UpDownButtons', Property: 'level', Max: 100, Min: 0 };
  install([ramp], { one: { level: { value: 10 } }, lamp: { on: { value: false } } });
  const redraw = show('side');
  const up = page.getByRole('button', { name: 'Up: Thing' });
  await up.click();
  // The short timeout has to pass without ending the run: a slow awning may not have told anything
  // by then.
  vi.advanceTimersByTime(SHORT_TIMEOUT);
  await tell();
  // Also on another page that shows it.
  redraw(<div />);
  // The tile was removed and is drawn afresh, so the pressed state cannot come from the old
  // component; the run has to be kept outside of it.
  show('side');
  await expect.element(up).toHaveAttribute('aria-pressed', `${isRunning}`);
  // The run outlives its tile, so the upper end is told to finish it before the next row starts.
  level(100);
});

test.each<[string, StateMap, boolean]>([
  ['has forgotten', { level: { value: null } }, false],
  ['cannot be asked', {}, true],
])('a shutter whose position the unit %s runs both ways, and stops', async (_what, state, isMissing) => {
  const drive = vi.fn();
  const ramp: SummaryEntry = {
    DisplayType: 'UpDownButtons',
    Property: 'level',
    Max: 100,
    Min: 0,
    JsFunction: drive,
  };
  install([{ ...ramp, CapabilityType: 'one' }], { one: state });
  noteUnread('capabilityStates', isMissing);
  show('side');
  const up = page.getByRole('button', { name: 'Up: Thing' });
  const down = page.getByRole('button', { name: 'Down: Thing' });
  await up.click();
  // With no position known, neither end can be ruled out and both buttons must work. Down replaces
  // the run upwards without a stop in between, hence the directions 1, -1, 0. The 60 told
  // afterwards is no end, so the run goes on until the second tap.
  await down.click();
  actions.capabilityStateChanged('one', { level: { value: 60 } });
  await expect.element(down).toHaveClass('active');
  await down.click();
  expect(drive.mock.calls.map(([, direction]) => direction)).toEqual([1, -1, 0]);
  noteUnread('capabilityStates', false);
});

test('a shutter shows the position that another capability tells', async () => {
  const ramp: SummaryEntry = { DisplayType: 'UpDownButtons', Property: 'level', Max: 100, Min: 0 };
  // The entry names the drive, which tells nothing, while the sensor knows the level. Its 0 equals
  // Min, so Down has nowhere to go and Up stays available.
  install([{ ...ramp, CapabilityType: 'drive' }], { drive: {}, sensor: { level: { value: 0 } } });
  show('side');
  await expect.element(page.getByRole('button', { name: 'Down: Thing' })).toHaveClass('inactive');
  await expect.element(page.getByRole('button', { name: 'Up: Thing' })).not.toHaveClass('inactive');
});

test('a door keeps the height of its row, whether its word is short or long', () => {
  const word: SummaryEntry = { DisplayType: 'Text', Property: 'locked', DisplayValues: { true: 'Locked' } };
  install([{ DisplayType: 'Lock' }, word], { one: { locked: { value: true } } });
  actions.statesLoaded();
  draw(<DeviceListItem device={device} />);
  const [name, locked] = [page.getByRole('link', { name: /^Thing/ }), page.getByText('Locked')].map((part) =>
    part.element().getBoundingClientRect(),
  );
  // The word begins below the name, so it has a line of its own and its length cannot push the
  // name into a second one.
  expect(locked!.top).toBeGreaterThanOrEqual(name!.bottom);
});

// The third column says whether the tile stands out. Open or unlocked does; an unknown state or a
// device that does not answer does not, even if its last word was "open". A raised shutter is
// nothing to be warned of.
test.each<[string, StateMap, boolean, StateMap?]>([
  ['an open window', { isOpen: { value: true } }, true],
  ['a closed one', { isOpen: { value: false } }, false],
  ['a door that is not locked', { lockState: { value: false } }, true],
  ['a locked one', { lockState: { value: true } }, false],
  ['one that nobody knows of', { lockState: { value: null } }, false],
  ['one that does not answer', { isOpen: { value: true } }, false, { isReachable: { value: false } }],
  ['a shutter that is up', { shutterLevel: { value: 100 } }, false],
])('%s: symbol and word stand out', async (_what, state, isLit, known = {}) => {
  const [Property] = Object.keys(state);
  install([{ DisplayType: 'Text', Property, DisplayValues: { true: 'On', false: 'Off' } }], { one: state });
  actions.statesLoaded();
  draw(
    <div style={{ '--glow': 'rgb(1, 2, 3)' } as object}>
      <DeviceListItem device={device} />
    </div>,
  );
  // The device's own state arrives after the drawing, so the row about the silent device also
  // checks that a highlight shown at first is taken back.
  systemActions.updateDeviceState('d', known);
  const look = (part: string) => getComputedStyle(document.querySelector(part)!);
  await expect.poll(() => look('.content_side > .icon').color === 'rgb(1, 2, 3)').toBe(isLit);
  expect(Number(look('.value').fontWeight) > 600).toBe(isLit);
});

test('a door that somebody locks stands out until it is locked, and says so to those who listen', async () => {
  const word = { true: 'Locked', false: 'Open' };
  const power: SummaryEntry = { DisplayType: 'Value', Property: 'power' };
  install([{ DisplayType: 'Text', Property: 'lockState', DisplayValues: word }, power], {
    one: { lockState: { value: false }, power: { value: 5 } },
  });
  actions.statesLoaded();
  draw(<DeviceListItem device={device} />);
  const standsOut = () => document.querySelector('.value.active') !== null;
  // Drawn at once, so that the next check sees the time between order and answer. The target is
  // "locked" by then, but the door is not, and it has to go on standing out as "Open".
  flushSync(() => requestStateChange('d', { name: 'lockState', value: true }));
  expect(standsOut()).toBe(true);
  const status = page.getByRole('status').element();
  // The comparison is exact: the power value of 5 must not be in the status, or each change of it
  // would be read out to those who listen.
  expect(status.textContent).toBe('Open');
  actions.capabilityStateChanged('one', { lockState: { value: true } });
  await expect.poll(standsOut).toBe(false);
  expect(status.textContent).toBe('Locked');
});

test('a door asks for its PIN, tells how often it may be wrong, and then how long to wait', async () => {
  const answers = [
    { resultCode: 'UnexpectedFailure', properties: { type: 'InvalidPin' } },
    undefined,
    { resultCode: 'UnexpectedFailure', properties: { type: 'TooManyAttempts' } },
  ];
  // The answers are used up in order: a wrong PIN, then none at all, which throws, then too many
  // attempts. They are read through "this", so the test also requires that the function is called
  // as a method of the plug-in's Locking object; an arrow function could not show that.
  const Unlock = vi.fn(async function (this: { answers: typeof answers }, _id: string, _pin: string) {
    const answer = this.answers.shift();
    if (!answer) throw new Error('No network');
    return answer;
  });
  // 100 seconds are 1.67 minutes and have to be rounded up to "Wait 2 min", as a wait given too
  // short would lead to another refusal.
  const BlockedUntil = new Date(Date.now() + 100_000).toISOString();
  const GetPinLockState = async () => ({ properties: { NumberOfAvailableRetries: 2, BlockedUntil } });
  install([{ DisplayType: 'Lock' }], { one: {} }, { Locking: { Unlock, GetPinLockState, answers } });
  draw(
    <DeviceSummaryInfo
      device={{ ...device, config: { name: 'Thing', isDevicePaired: true } }}
      position="side"
      statesLoaded
      hasError={false}
    />,
  );

  await page.getByRole('button', { name: /^Unlock: / }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  await expect.element(page.getByRole('dialog', { name: 'Enter the PIN' })).toHaveFocus();
  const type = async (pin: string) => {
    for (const digit of pin) await page.getByRole('button', { name: digit, exact: true }).click();
  };
  await type('12');
  await page.getByRole('button', { name: 'Delete the last digit' }).click();
  // "12" less its last digit, then "234", makes "1234". The fourth digit sends the PIN without a
  // further button. Afterwards the focus is back on the key tapped last, so typing can go on.
  await type('234');
  await expect.element(page.getByRole('alert')).toHaveTextContent('2 attempts left');
  await expect.element(page.getByRole('button', { name: '4' })).toHaveFocus();
  await type('1111');
  await expect
    .element(page.getByRole('alert'))
    .toHaveTextContent('“Thing” did not answer. Check whether it is locked.');
  await type('9999');
  await expect.element(page.getByText('Wait 2 min')).toBeVisible();
  expect(Unlock.mock.calls.map(([, pin]) => pin)).toEqual(['1234', '1111', '9999']);
  await page.getByRole('button', { name: 'OK' }).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

/**
 * The two ways to fail need different words. A refusal is an answer, so the door is known not to
 * have turned; silence leaves open how it stands, and the message must not claim more.
 */
const refusal = async () => ({ resultCode: 'UnexpectedFailure' });
const silence = () => Promise.reject(new Error('No network'));

test.each([
  ['Lock', refusal, '“Front door” was not locked'],
  ['Lock', silence, '“Front door” did not answer'],
  ['Unlock', refusal, '“Front door” was not unlocked'],
])(
  'a door that does not obey "%s" says so, also to those who have left its tile',
  async (name, obey, title) => {
    const told = vi.fn();
    const stopListening = listenTo({ onNewTakeOver: told }, actions);
    const later = Promise.withResolvers<void>();
    // Both orders wait for the same promise, so they are answered after the tile is gone. Two
    // failures arrive, but one message is expected, from the last order.
    install([{ DisplayType: 'Lock' }], { one: {} }, { Locking: { [name]: () => later.promise.then(obey) } });
    void entityCache.capabilityConfigs.set([]);
    const door = { ...device, config: { name: 'Front door', isDevicePaired: true } };
    draw(<DeviceSummaryInfo device={door} position="side" statesLoaded hasError={false} />);
    const turn = async () => {
      await page.getByRole('button', { name: `${name}: Front door` }).click();
      if (name === 'Unlock') await page.getByRole('button', { name: 'Yes' }).click();
    };
    // Only the last order counts: the door may well have obeyed it.
    await turn();
    await turn();
    clearDrawing();
    later.resolve();
    await expect.poll(() => told).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ title }));
    stopListening();
  },
);

test('an answer to a PIN whose dialog was closed opens nothing', async () => {
  const { promise, resolve } = Promise.withResolvers<object>();
  install(
    [{ DisplayType: 'Lock' }],
    { one: {} },
    { Locking: { Unlock: () => promise, GetPinLockState: async () => ({}) } },
  );
  draw(
    <DeviceSummaryInfo
      device={{ ...device, config: { isDevicePaired: true } }}
      position="side"
      statesLoaded
      hasError={false}
    />,
  );
  await page.getByRole('button', { name: /^Unlock: / }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  for (const digit of '1234') await page.getByRole('button', { name: digit, exact: true }).click();
  await page.getByRole('button', { name: 'Close' }).click();
  resolve({ resultCode: 'UnexpectedFailure', properties: { type: 'TooManyAttempts' } });
  // A dialog opened by mistake would need a moment to appear; checked at once, its absence would
  // prove nothing.
  await new Promise((resume) => setTimeout(resume, 50));
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('a question about one door is not answered for the next', async () => {
  install([{ DisplayType: 'Lock' }], { one: {} });
  entityCache.devicePluginByDeviceId.define('next', entityCache.devicePluginByDeviceId.get('d')!);
  const lock = (id: string) => (
    <DeviceSummaryInfo
      device={{ ...device, id, config: { isDevicePaired: true } }}
      position="side"
      statesLoaded
      hasError={false}
    />
  );
  const redraw = draw(lock('d'));
  await page.getByRole('button', { name: /^Unlock: / }).click();
  await expect.element(page.getByRole('dialog')).toBeVisible();
  // The same component in the same place is kept by React and merely gets another device. Its open
  // question has to be dropped then, or a "Yes" meant for the first door would open the second.
  redraw(lock('next'));
  await expect.element(page.getByRole('button', { name: /^Unlock: / })).toBeVisible();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('a door whose report got lost is asked how it stands some time after the order', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  // Orders of the tests before may be asked about right now.
  vi.mocked(getCapabilityState).mockImplementation(async (id): Promise<StateMap> =>
    id === 'door' ? { bolt: { value: false } } : {},
  );
  const text: SummaryEntry = {
    DisplayType: 'Text',
    Property: 'bolt',
    DisplayValues: { true: 'Locked', false: 'Open' },
  };
  const states = { contact: { isOpen: { value: false } }, door: { bolt: { value: true } } };
  install([text, { DisplayType: 'Lock' }], states);
  void entityCache.capabilityConfigs.set([]);
  actions.statesLoaded();
  const config = { name: 'Thing', isDevicePaired: true };
  const capabilities = ['/capability/contact', '/capability/door'];
  draw(<DeviceListItem device={{ ...device, config, capabilities }} />);
  await page.getByRole('button', { name: /^Unlock: / }).click();
  await page.getByRole('button', { name: 'Yes' }).click();
  // The order was taken, but no report follows, so the old word stays for now.
  await expect.element(page.getByText('Locked')).toBeVisible();
  // After the short timeout the home is asked, and its answer false turns the word to "Open". The
  // asynchronous variant lets the promises behind the timers settle as well. The answer is tied to
  // the door: asking the contact would bring nothing.
  await vi.advanceTimersByTimeAsync(SHORT_TIMEOUT);
  await expect.element(page.getByText('Open')).toBeVisible();
});

test('the mark of a lock that was used ends also when the page has rested', async () => {
  install([{ DisplayType: 'Lock' }], { one: {} });
  const paired = { ...device, config: { isDevicePaired: true } };
  const rest = drawPage(<DeviceSummaryInfo device={paired} position="side" statesLoaded hasError={false} />);
  const lock = page.getByRole('button', { name: /^Lock: / });
  await lock.click();
  await expect.element(lock).toHaveClass('active');
  // The page is put to rest and woken while the mark is showing, so whatever ends the mark must
  // survive that. Real time runs here, hence the generous timeout.
  rest(true);
  rest(false);
  await expect.element(lock, { timeout: 10_000 }).not.toHaveClass('active');
});

test('text and control of one entry each stand in their own place', () => {
  const Text = () => (
    <tbody>
      <tr>
        <td>Text</td>
      </tr>
    </tbody>
  );
  const Control = () => <button type="button">Control</button>;
  install([{ DisplayType: 'Custom', CustomTextJsPage: Text, CustomControlJsPage: Control }], { one: {} });
  const shown = () => document.querySelector('.info')!.textContent;
  show('main');
  expect(shown()).toBe('Text');
  clearDrawing();
  show('side');
  expect(shown()).toBe('Control');
});

test('what a plug-in draws on a tile follows all devices of the home', async () => {
  const doors = () => {
    // The plug-in reads the cache by itself while it draws, and the tile knows nothing of that.
    // Following the states of its own device is not enough here: the event comes from the terrace
    // door, and both drawn parts have to change with it.
    const open = entityCache.deviceStates.filter(({ state }) =>
      state.some((one) => one.targetValue === 'open'),
    );
    return open.map(({ capabilityId }) => capabilityId).join();
  };
  const Control = () => <b>Control: {doors()}</b>;
  const Summary = () => <b>Summary: {doors()}</b>;
  install(
    [{ DisplayType: 'Custom', CustomControlJsPage: Control }],
    { one: {} },
    { CustomDeviceSummaryUi: { Js: Summary } },
  );
  systemActions.addOrUpdateDevice({ ...device, id: 'door', capabilities: ['/capability/terrace'] });
  draw(<DeviceListItem device={device} />);
  actions.capabilityStateChanged('terrace', { position: { value: 'open' } });
  await expect.element(page.getByText('Control: terrace')).toBeVisible();
  await expect.element(page.getByText('Summary: terrace')).toBeVisible();
});

test('a control of a plug-in is told that the states are loaded once they are', async () => {
  const Control = ({ statesLoaded }: TileControlProps) => <b>{statesLoaded ? 'All is here' : 'Wait'}</b>;
  install([{ DisplayType: 'Custom', CustomControlJsPage: Control }], { one: {} });
  // show passes statesLoaded as true, yet the control must be told to wait as long as the states
  // count as unread. The flag is cleared before the refresh, so that the redraw it causes finds
  // the new value.
  noteUnread('capabilityStates', true);
  show('side');
  await expect.element(page.getByText('Wait')).toBeVisible();
  noteUnread('capabilityStates', false);
  actions.refreshCapabilityStates();
  await expect.element(page.getByText('All is here')).toBeVisible();
});

test('a tap on a link that the plug-in draws reaches the whole app, which answers it, and opens no page', async () => {
  const goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockReturnValue();
  const Shop = () => <a href="https://maker.example/">Shop</a>;
  const Manual = () => (
    <tbody>
      <tr>
        <td>
          <a href="https://maker.example/">Manual</a>
        </td>
      </tr>
    </tbody>
  );
  const summary: SummaryEntry[] = [{ DisplayType: 'Custom', CustomTextJsPage: Manual }];
  install(summary, { one: {} }, { CustomDeviceSummaryUi: { Js: Shop } });
  draw(<DeviceListItem device={device} />);
  const answered: unknown[] = [];
  // Listening on the document proves that the tile lets the click rise to the top. Preventing the
  // default keeps the browser from leaving the test page.
  const answer = (event: Event) => {
    event.preventDefault();
    answered.push((event.target as Element).textContent);
  };
  document.addEventListener('click', answer);
  await page.getByRole('link', { name: 'Manual' }).click();
  await page.getByRole('link', { name: 'Shop' }).click();
  document.removeEventListener('click', answer);
  expect(answered).toEqual(['Manual', 'Shop']);
  // A tap on the tile itself does open the device's page. As the calls are compared as a whole,
  // this also proves that the two link taps before opened none.
  document.querySelector<HTMLElement>('.list_item')!.click();
  await expect.poll(() => goTo.mock.calls).toEqual([['/device/d']]);
});
