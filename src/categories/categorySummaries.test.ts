/*
 * Checks the line that a category shows about its devices, and the choices behind it, against a
 * made-up home. A test fills the shared entityCache with fillHome, builds a category whose option
 * "Chosen" names the kind of line, and reads the text through lineOf. The expected texts settle
 * when a device counts as on, open or silent, and when the line must admit that it doesn't know.
 * beforeEach puts back language, clock, room and stored choices; flags set by noteUnread are taken
 * back by the tests that set them.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { noteUnread } from '../data/domain/unreadParts.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { KeyPartitionTable } from '../data/storage/keyPartitionTable.ts';
import type { CategoryRecord, StatusOption } from '../records/categoryRecord.ts';
import type { SupportedDevice } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';
import { languageService } from '../text/languageService.ts';
import { getCategoryLine, getCategorySummary } from './categorySummaries.ts';
import { buildLastActivityData } from './lastActivity.ts';
import { getCategorySettingsSummary, getStatusSelectionSummary } from './statusChoices.ts';

// Vitest moves this call above the imports, so the modules under test already get the mocked
// database when they load.
vi.mock('../data/storage/localDatabase.ts');

const { generalStatic, coreLocalisation } = staticConfig;

/** Capability type and state name → value; the text before "/" may be left out. */
type States = Record<string, unknown>;
/**
 * One device of the made-up home. Whatever is left out gets a default in fillHome: a lamp that
 * answers, in room r, named after its id.
 */
interface Given {
  type?: string;
  states?: States;
  tags?: Device['tags'];
  name?: string;
  lastChanged?: string;
  isSilent?: boolean;
  location?: string;
  plugin?: Partial<SupportedDevice>;
}

/**
 * Devices get the ids d0, d1 and so on by their position, which the expected texts rely on.
 * Devices, reachability, plug-ins, capabilities and states are written together, since the line
 * draws on several of them.
 */
function fillHome(categoryId: string, given: Given[]): void {
  // Each device declares the same uses; its own tags pick one. The type "type" belongs to the
  // category under test, "outdoors" also to OutsideId. A use that isn't listed here puts a device
  // in no category at all.
  const TypeCategories = ['TCLightId', 'TCWindowId', 'TCDoorId', 'OwnId'].map((Id) => ({
    Id,
    Types: [
      { Id: 'type', Categories: [categoryId] },
      { Id: 'outdoors', Categories: [categoryId, 'OutsideId'] },
    ],
  }));
  const devices = given.map(({ type = 'Lamp', tags, name, location = '/location/r' }, index): Device => {
    const id = `d${index}`;
    // The given tags come last, so a test can replace the use, the type or both.
    const own = { typeCategory: 'TCLightId', type: 'type', ...tags };
    return {
      id,
      product: 'P',
      type,
      version: '1',
      config: { name: name ?? id },
      tags: own,
      location,
    };
  });
  entityCache.deviceConfigs.set(
    Object.fromEntries(
      given.map(({ isSilent }, index) => [`d${index}`, { isReachable: { value: !isSilent } }]),
    ),
  );
  // The result isn't awaited: the tests read right afterwards and count on the cache holding the
  // devices at once.
  void entityCache.devices.set(Object.fromEntries(devices.map((device) => [device.id, device])));
  entityCache.devicePluginByDeviceId.set(
    Object.fromEntries(
      given.map(({ plugin }, index) => [
        `d${index}`,
        { supportedDevice: { DeviceUid: 'any', TypeCategories, ...plugin } },
      ]),
    ),
  );
  const capabilities = given.flatMap(({ states = {}, lastChanged }, index) =>
    Object.entries(states).map(([path, value]) => {
      // Turned round, the name always comes first and the type may be missing: "In/power" gives
      // the name power and the type In, "power" alone the type Any.
      const [name, type = 'Any'] = path.split('/').toReversed();
      const id = `d${index}`;
      return {
        id,
        capabilityId: `${id} ${path}`,
        device: id,
        type,
        config: {},
        name: name!,
        value,
        lastChanged,
      };
    }),
  );
  // The same value goes into the capabilities and into the states, so the two never disagree
  // unless a test changes one of them afterwards.
  void entityCache.capabilityConfigs.set(capabilities);
  entityCache.deviceStates.set(
    capabilities.map(({ id, capabilityId, type, name, value, lastChanged }) => ({
      id,
      capabilityId,
      capabilityType: type,
      state: [{ pending: false, stateEntity: { [name]: { value, lastChanged } }, targetValue: value }],
    })),
  );
}

/**
 * The localization holds the texts that the tests expect for an empty category and for the title
 * of the option "Chosen". Fields in more replace whole entries, so a test that gives StatusOptions
 * loses "Chosen" unless it names it again.
 */
const category = (CategoryId: string, option: StatusOption, more = {}): CategoryRecord => ({
  id: 'p',
  version: '1',
  type: 'category',
  content: '',
  localization: { en: { Empty: 'Nothing here', [`${CategoryId}ChosenTitle`]: 'Chosen line' } },
  CategoryId,
  EmptyState: { Title: 'Empty' },
  StatusOptions: { Default: 'Chosen', Options: { Chosen: option } },
  ...more,
});

/**
 * Counts the devices and builds the last activity at the moment of the call, so fillHome has to
 * run first. With loaded set to false, it asks for the line before the states have arrived.
 */
const lineOf = (of: CategoryRecord, status: object = { StatusOption: 'Chosen' }, loaded = true) =>
  getCategorySummary(of, status, entityCache.devices.getAll().length, buildLastActivityData(of), loaded);

// Some tests stop the clock or switch to German, and one stores a choice; without this, they would
// change the tests that follow. The "&" in the room's name is there on purpose: the lines must
// show it as "&amp;", so nearly every expected text checks the escaping too.
beforeEach(() => {
  vi.useRealTimers();
  languageService.setLanguage('en');
  KeyPartitionTable.clearAll();
  void entityCache.locations.set({ r: { id: 'r', config: { name: 'Hall & stairs' } } as never });
});

const on = { states: { onState: true } };
const off = { states: { onState: false } };
/**
 * The switches on a device's tile, in the given order. Their type "Lamp" also fits a state of type
 * "LampTop", as only the beginning is compared.
 */
const withSwitches = (...properties: string[]): Partial<SupportedDevice> => ({
  DeviceSummary: properties.map((Property) => ({ DisplayType: 'Switch', Property, CapabilityType: 'Lamp' })),
});
/**
 * Marks the states of type Keys as those of a wall button, so that a word such as "Short" isn't
 * taken for something that a lamp says about itself.
 */
const keys = { CapabilityClass: 'Key', CapabilityType: 'Keys', EventType: 'ButtonPressed' };
// One active lamp is named, even if it is the only one; several are counted, and "All" is said
// when no lamp is left out of the count. A lamp that is cut off is passed over: it neither adds to
// those that are on nor keeps the others from being "all". A lamp without any state makes the line
// say that not all devices answer, unless another one is known to be on.
test.each<[string, Given[], string]>([
  ['one of three', [on, off, off], 'd0 (Hall &amp; stairs) on'],
  ['the only one', [on], 'd0 (Hall &amp; stairs) on'],
  ['two of three', [on, on, off], '2 lights on'],
  ['all', [on, on], 'All lights on'],
  ['none', [off, off], 'All lights off'],
  ['none, whatever level they keep', [{ states: { onState: false, dimLevel: 60 } }, off], 'All lights off'],
  ['one by its level', [{ states: { dimLevel: 60 } }, off], 'd0 (Hall &amp; stairs) on'],
  ['none, and one is silent', [off, {}], 'Not all devices answer'],
  ['one is cut off at the wall', [{ ...on, isSilent: true }, off], 'All lights off'],
  ['all but one that is cut off', [{ ...off, isSilent: true }, on, on], 'All lights on'],
  [
    'none, whatever they measure',
    [{ states: { onState: false, temperature: 21, lockState: true } }],
    'All lights off',
  ],
  ['one in words of its own', [{ states: { state: 'ON', dimLevel: 60 } }, off], 'd0 (Hall &amp; stairs) on'],
  ['none, also in words', [{ states: { state: 'OFF', dimLevel: 60 } }, off], 'All lights off'],
  ['one that runs', [{ states: { state: 'Active', temperature: 60 } }, off], 'd0 (Hall &amp; stairs) on'],
  [
    'none, by a switch of its own',
    [
      {
        states: { childLock: true, 'LampTop/glows': false, dimLevel: 60 },
        plugin: withSwitches('childLock', 'glows'),
      },
    ],
    'All lights off',
  ],
  [
    'one whose first switch turns its level',
    [{ states: { 'Lamp/dimLevel': 60, 'Lamp/calm': false }, plugin: withSwitches('dimLevel', 'calm') }, off],
    'd0 (Hall &amp; stairs) on',
  ],
  ['perhaps one, for nobody understands it', [{ states: { state: 'Cleaning' } }, off, off], '2 lights off'],
  ['perhaps an oven', [{ states: { ovenState: 'Heating up', isDoorShut: true } }, off, off], '2 lights off'],
  [
    'none, and a button tells how it was pressed',
    [{ states: { 'Keys/press': 'Short' }, plugin: { InteractionCapabilities: [keys] } }, off, off],
    'All lights off',
  ],
  ['all but one that nobody understands', [{ states: { state: 3 } }, on, on], '2 lights on'],
  ['lamps that tell nothing', [{ states: { other: 1 } }], '1 device'],
  ['no lamp at all', [], 'Nothing here'],
])('lights: %s', (_, lamps, expected) => {
  // A lamp that speaks in words nobody understands may be on or off, so "All" would claim too
  // much: two dark lamps beside it give "2 lights off". A child lock is passed over as a switch,
  // and the lamp's real switch goes before its level, so a dark lamp that keeps level 60 is still
  // off.
  fillHome('LightingId', lamps);
  expect(lineOf(category('LightingId', { type: 'ActiveDevices' }))).toBe(expected);
});

test('windows and doors have a line each, and a locked lock has no part in it', () => {
  // Called without a value, the window has the state isOpen but has never told it. That is a
  // device that doesn't answer, unlike one that has no such state.
  const window = (isOpen?: boolean) => ({ states: { isOpen }, tags: { typeCategory: 'TCWindowId' } });
  const door = { states: { isOpen: false }, tags: { typeCategory: 'TCDoorId' } };
  const lock = { type: 'ENTR', states: { lockState: true }, tags: { typeCategory: 'TCDoorId' } };
  // The locked lock is filed under doors but isn't open or closed, so the door line speaks of the
  // one real door.
  fillHome('DoorsId', [window(true), window(true), window(false), door, lock]);
  expect(lineOf(category('DoorsId', { type: 'ActiveDevices' }))).toBe('2 windows open<br/>All doors closed');
  fillHome('DoorsId', [window(false), window(), door]);
  expect(lineOf(category('DoorsId', { type: 'ActiveDevices' }))).toBe(
    'Not all devices answer<br/>All doors closed',
  );
});

const window: Given = { states: { isOpen: false }, tags: { typeCategory: 'TCWindowId' } };
const door = (states: States, more?: Given): Given => ({
  states,
  tags: { typeCategory: 'TCDoorId' },
  ...more,
});
const closed = door({ isOpen: false });
const locked = door({ lockState: true });
const unlocked = door({ lockState: false });
/**
 * A use of the plug-in's own. What isn't filed as a window is counted among the doors.
 */
const gate = { tags: { typeCategory: 'OwnId' } };
/**
 * It says that it isn't open, yet its handle tells a word that nobody understands, so it may not
 * be counted as closed for certain.
 */
const tilted: Given = { ...window, states: { handle: 'Tilted' } };
// What speaks in words of its own takes away the "All" but stays out of the number: two closed
// windows beside a tilted one give "2 windows closed". If only one sure window is left, it is
// named, and if none is left, the windows have no line at all. Shutters and cameras filed as doors
// don't count as doors.
test.each<[string, Given[], string]>([
  ['a gate is a door', [closed, { ...gate, states: { isOpen: true } }], 'd1 (Hall &amp; stairs) open'],
  [
    'it may speak in words of its own',
    [closed, closed, { ...gate, states: { position: 'Open' } }],
    '2 doors closed',
  ],
  ['so may a lock', [closed, closed, door({ lockState: 'Ajar' })], '2 doors closed'],
  ['and a window', [window, window, tilted], '2 windows closed'],
  ['no other may be left', [window, tilted, closed], 'd0 (Hall &amp; stairs) closed<br/>All doors closed'],
  ['even none', [tilted, closed], 'All doors closed'],
  [
    'a shutter is no door, nor is a bell',
    [
      closed,
      { ...gate, states: { shutterLevel: 100 } },
      door({ isOn: true }, { plugin: { IsCamera: true } }),
    ],
    'All doors closed',
  ],
])('%s', (_, given, expected) => {
  fillHome('DoorsId', given);
  expect(lineOf(category('DoorsId', { type: 'ActiveDevices' }))).toBe(expected);
});

// An unlocked lock matters more than doors that are merely closed, so its text replaces theirs; an
// open door keeps its line and the lock gets one below it. Unlocked is told even by a lock that is
// silent by now, while a lock that has told nothing leaves the question open. A locked lock has no
// text of its own, so a home with nothing else gets the plain count. The lock state of a window is
// ignored.
test.each<[string, Given[], string]>([
  ['one', [window, closed, unlocked], 'All windows closed<br/>d2 (Hall &amp; stairs) unlocked'],
  ['several', [window, closed, unlocked, locked, unlocked], 'All windows closed<br/>2 locks unlocked'],
  [
    'one beside an open door',
    [door({ isOpen: true }), unlocked],
    'd0 (Hall &amp; stairs) open<br/>d1 (Hall &amp; stairs) unlocked',
  ],
  ['one beside a silent door', [door({ isOpen: undefined }), unlocked], 'd1 (Hall &amp; stairs) unlocked'],
  [
    'one that is silent by now',
    [door({ lockState: false }, { isSilent: true })],
    'd0 (Hall &amp; stairs) unlocked',
  ],
  [
    'none, for all are locked',
    [closed, locked, door({ lockState: true }, { isSilent: true })],
    'All doors closed',
  ],
  ['perhaps one, for it has told nothing', [closed, door({ lockState: null })], 'Not all devices answer'],
  ['none, for a door is open or closed', [door({ isOpen: false, lockState: true })], 'All doors closed'],
  [
    'a door that is closed',
    [closed, door({ isOpen: false, lockState: false })],
    'd1 (Hall &amp; stairs) unlocked',
  ],
  [
    'none, for few windows are ever locked',
    [{ ...window, states: { isOpen: false, lockState: false } }],
    'All windows closed',
  ],
  ['none, and there is no door', [locked], '1 device'],
])('unlocked locks take the place of closed doors: %s', (_, given, expected) => {
  fillHome('DoorsId', given);
  const of = category('DoorsId', { type: 'ActiveDevices' });
  // The last activity is left undefined, as a line about active devices has to do without it.
  const { text, tone } = getCategoryLine(of, { StatusOption: 'Chosen' }, given.length, undefined, true);
  expect(text).toBe(expected);
  // The tone must follow the text: a line that tells of an unlocked lock is marked as active, the
  // others in this table have no tone.
  expect(tone).toBe(expected.includes('unlocked') ? 'active' : undefined);
});

// An open window is worth telling even if the news is old. Closed is different: the silent window
// may have been opened since, so neither the line about all devices nor the one about this window
// may claim it.
test.each<[boolean, string, string]>([
  [false, 'Not all devices answer', 'Not all devices answer'],
  [true, 'd0 (Hall &amp; stairs) open', 'd0 (Hall &amp; stairs) open'],
])('a silent window that told last that it is open (%s) is not called closed', (isOpen, all, chosen) => {
  const window = { type: 'RF-DZL', tags: { typeCategory: 'TCWindowId' } };
  fillHome('DoorsId', [
    { ...window, states: { isOpen }, isSilent: true },
    { ...window, states: { isOpen: false } },
  ]);
  expect(lineOf(category('DoorsId', { type: 'ActiveDevices' }))).toBe(all);
  expect(lineOf(category('DoorsId', { type: 'Device' }), { StatusOption: 'Chosen', DeviceId: 'd0' })).toBe(
    chosen,
  );
});

test('what only measures neither opens nor closes', () => {
  // The clock stands still so that "Today" stays true. The expected texts show the same clock time
  // as the UTC stamps.
  vi.useFakeTimers({ now: Date.parse('2026-03-02T09:00:00Z') });
  const shutter = (shutterLevel: number) => ({
    states: { shutterLevel, temperature: 9 },
    lastChanged: '2026-03-02T07:00:00Z',
  });
  // Its last change is an hour later than that of the shutters. If measuring counted as activity,
  // the station would be told as the latest instead of d1.
  const station = { states: { temperature: 7 }, lastChanged: '2026-03-02T08:00:00Z' };
  const lineAbout = (type: StatusOption['type']) => lineOf(category('OutsideId', { type }));
  fillHome('OutsideId', [station, shutter(0), shutter(0)]);
  expect(lineAbout('ActiveDevices')).toBe('All shutters closed');
  expect(lineAbout('LastActivity')).toBe('Today, 07:00: d1 (Hall &amp; stairs) closed');
  // Each level above 0 counts as open, so 50 and 100 together give "All shutters open".
  fillHome('OutsideId', [station, shutter(50), shutter(100)]);
  expect(lineAbout('ActiveDevices')).toBe('All shutters open');
  const of = category('OutsideId', {}, { StatusOptions: { Options: { Device: { type: 'Device' } } } });
  // The station can't say whether it is open or closed, so the line about this one device gives
  // way to the count of all three.
  expect(lineOf(of, { StatusOption: 'Device', DeviceId: 'd0' })).toBe('3 devices');
});

test('a blind, a lamp and a lock open nothing', () => {
  // The blind is fully up, but the window says that it is closed, and isOpen is asked before the
  // level. The two lamps and the lock have nothing to say about openings and must not appear in
  // the text.
  const roofWindow = { states: { shutterLevel: 100, isOpen: false } };
  fillHome('OutsideId', [roofWindow, on, { states: { brightness: 50 } }, unlocked]);
  expect(lineOf(category('OutsideId', { type: 'ActiveDevices' }))).toBe('All shutters closed');
});

test('a blind whose position only its plug-in understands is not called closed', () => {
  // UpDownButtons makes lift a position that has no known meaning: 30 may be open or closed. The
  // other blind is therefore named alone, where "All shutters closed" would include this one.
  const DeviceSummary: SupportedDevice['DeviceSummary'] = [
    { DisplayType: 'UpDownButtons', Property: 'lift' },
  ];
  fillHome('OutsideId', [
    { states: { lift: 30 }, plugin: { DeviceSummary } },
    { states: { shutterLevel: 0 } },
  ]);
  expect(lineOf(category('OutsideId', { type: 'ActiveDevices' }))).toBe('d1 (Hall &amp; stairs) closed');
});

const warningList: StatusOption['warningList'] = ['FrostWarning', 'MoldWarning'];
// The limits themselves are still fine: 70 is no risk of mold, 70.1 is; 0 is no frost, -0.1 is. A
// value that was never told is a missing answer, but a device that measures neither of the two
// only gets counted.
test.each<[States, string]>([
  [{ humidity: 70 }, 'All is well'],
  [{ humidity: 70.1 }, 'Risk of mold: Hall &amp; stairs'],
  [{ temperature: 0 }, 'All is well'],
  [{ temperature: -0.1 }, 'Frost: Hall &amp; stairs'],
  [{ humidity: undefined }, 'Not all devices answer'],
  [{ other: 1 }, '1 device'],
])('%o makes the climate say "%s"', (states, expected) => {
  fillHome('ClimateId', [{ states }]);
  expect(lineOf(category('ClimateId', { type: 'Warnings', warningList }))).toBe(expected);
});

test('frost outside or in no room hides no damp bathroom', () => {
  const frost = { temperature: -3 };
  // The type "outdoors" puts it into OutsideId as well as the climate. Its frost is normal there
  // and would otherwise push the warning about the bathroom out of the line.
  const garden = { states: frost, tags: { type: 'outdoors' } };
  const heatPump = { states: frost, location: '' };
  const bathroom = { states: { humidity: 90, temperature: 20 } };
  fillHome('ClimateId', [garden, heatPump, bathroom]);
  expect(lineOf(category('ClimateId', { type: 'Warnings', warningList }))).toContain('Risk of mold');
  // The same three devices in the outside category: here the frost is just what the line should
  // tell.
  fillHome('OutsideId', [garden, heatPump, bathroom]);
  expect(lineOf(category('OutsideId', { type: 'Warnings', warningList }))).toContain('Frost');
});

/** One room: its radiator tells it the temperature, its window sensor does not. */
function fillClimate(isSilent: boolean): void {
  // No such use is declared, so d1 and d2 belong to no category. They are only reached as the
  // devices behind the room d0.
  const elsewhere = { typeCategory: 'none' };
  fillHome('ClimateId', [
    { type: 'VRCC', states: { temperature: 21.2 } },
    { states: { warmth: 21.2 }, tags: elsewhere, isSilent },
    { states: { isOpen: false }, tags: elsewhere },
  ]);
  const { devices, capabilityConfigs } = entityCache;
  // The product is the identifier without its last part, the type, which d0 already has.
  const product = generalStatic.deviceUIds.VRCC.slice(0, -'.VRCC'.length);
  // Both devices stand behind the room, but only d1 gives it the temperature.
  const config = { name: 'Room', underlyingDeviceIds: '/device/d1,/device/d2' };
  devices.define('d0', { ...devices.get('d0')!, product, config });
  // The capabilities stand in the order of the devices, so the first is the room's temperature. It
  // is tied to "d1 warmth", the capability id that fillHome has made for the radiator.
  const [own, ...others] = capabilityConfigs.all();
  const underlying = { underlyingCapabilityIds: '/capability/d1 warmth' };
  void capabilityConfigs.set([{ ...own!, config: underlying }, ...others]);
}

test.each([
  [false, 'All is well', 'Hall &amp; stairs: 21.2 °C'],
  [true, 'Not all devices answer', 'Not all devices answer'],
])('a room whose only radiator is silent (%s) is not called well or warm', (isSilent, all, chosen) => {
  // The window sensor d2 answers in both cases. It must not vouch for the temperature, which comes
  // from d1 alone, and the 21.2 that the room still holds may be old.
  fillClimate(isSilent);
  expect(lineOf(category('ClimateId', { type: 'Warnings', warningList }))).toBe(all);
  expect(lineOf(category('ClimateId', { type: 'Device' }), { StatusOption: 'Chosen', DeviceId: 'd0' })).toBe(
    chosen,
  );
});

test('no room is called silent while the list of who answers cannot be read', () => {
  fillClimate(false);
  noteUnread('deviceStates', true);
  // The flag lives outside the caches and beforeEach doesn't touch it, so it is taken back here
  // even if the test fails.
  onTestFinished(() => noteUnread('deviceStates', false));
  const line = () => lineOf(category('ClimateId', { type: 'Warnings', warningList }));
  // Now nothing is known about who answers. That is no proof of silence, and the room must not be
  // reported for it.
  entityCache.deviceConfigs.set({});
  expect(line()).toBe('All is well');
  // An event has told something else of it.
  entityCache.deviceConfigs.define('d1', { BatteryLevel: { value: 80 } });
  expect(line()).toBe('All is well');
});

/**
 * A number as text, as some states arrive; it has to be added up like a real one.
 */
const inW = { 'In/power': '420.5' };
// In counts up and Out counts down: 420.5 - 100 = 320.5. The 9 of Other is in neither list and
// changes nothing, and for the same reason a silent device of that type doesn't matter. A missing
// or silent part of the sum does, as the total would be wrong without it.
test.each<[string, Given[], string]>([
  ['numbers or text', [{ states: { ...inW, 'Out/power': 100, 'Other/power': 9 } }], 'Gerade 320,50 W'],
  [
    'one has forgotten its value',
    [{ states: inW }, { states: { 'Out/power': null } }],
    'Nicht alle Geräte antworten',
  ],
  [
    'one is silent',
    [{ states: inW }, { states: { 'Out/power': 100 }, isSilent: true }],
    'Nicht alle Geräte antworten',
  ],
  [
    'another one is silent',
    [{ states: inW }, { states: { 'Other/power': null }, isSilent: true }],
    'Gerade 420,50 W',
  ],
])('meters add up: %s', (_, meters, expected) => {
  fillHome('EnergyId', meters);
  const option = {
    tag: 'EnergyAggregateTag',
    capabilities: { positive: ['In'], negative: ['Out'] },
    states: ['power'],
  };
  // German shows whether the sum is formatted by the language: a comma and two decimals.
  languageService.setLanguage('de');
  expect(lineOf(category('EnergyId', { type: 'Aggregate', ...option }))).toBe(expected);
});

test('it is as warm outside as a weather station says that still answers', () => {
  const station = (temperature: number, isSilent = false) => ({
    ...{ type: 'OutdoorModule', states: { temperature }, isSilent },
  });
  const option: StatusOption = {
    type: 'DeviceStatus',
    device: 'OutdoorModule',
    tag: 'OutdoorTemperatureTag',
  };
  // The silent station stands first and has a value, but the second one is used because it
  // answers. If only the silent one is left, its old 3.6 is not shown.
  fillHome('OutsideId', [station(3.6, true), station(5)]);
  expect(lineOf(category('OutsideId', option))).toContain('5 °C');
  fillHome('OutsideId', [station(3.6, true)]);
  expect(lineOf(category('OutsideId', option))).toBe('Not all devices answer');
});

test('the sun tells its next event; a home without one falls back once', () => {
  const option: StatusOption = {
    type: 'DeviceStatus',
    service: true,
    device: 'SunriseSunsetSensor',
    tag: 'SunriseSunsetTag',
  };
  const outside = category('OutsideId', option);
  fillHome('OutsideId', [{ type: 'SunriseSunsetSensor', states: { nextTimeEvent: '2026-03-01T18:04:00Z' } }]);
  expect(lineOf(outside)).toBe('Sunrise: 18:04');

  // The sensor is there but has told nothing yet. That may pass, so the user's choice must not be
  // replaced, and nothing may be stored.
  fillHome('OutsideId', [{ type: 'SunriseSunsetSensor' }]);
  const other = { ...outside, StatusOptions: { Default: 'Other', Options: { Chosen: option } } };
  lineOf(other);
  expect(KeyPartitionTable.save()).toEqual([]);
  // Now the home has no such sensor. As the category's default is the same option, falling back
  // would change nothing, and again nothing is stored.
  fillHome('OutsideId', [on]);
  expect(lineOf(outside)).toBe('Nothing has happened yet');
  expect(KeyPartitionTable.save()).toEqual([]);
  // With another default, the missing sensor makes the category fall back to it, and that choice
  // is stored.
  lineOf(other);
  expect(entityCache.homepage.categoryStatus.OutsideId).toEqual({ StatusOption: 'Other' });
});

// "Yesterday" goes by the calendar day and not by 24 hours: 23:59 is only nine hours before the
// clock of the test. Older changes get their full date. The second lamp changed in January, so the
// first is always the latest.
test.each([
  ['2026-03-02T08:00:00Z', 'Today, 08:00: d0 (Hall &amp; stairs) on'],
  ['2026-03-01T23:59:00Z', 'Yesterday, 23:59: d0 (Hall &amp; stairs) on'],
  ['2026-02-28T20:00:00Z', 'Feb 28, 2026 20:00: d0 (Hall &amp; stairs) on'],
])('a change of %s is told as "%s"', (lastChanged, expected) => {
  vi.useFakeTimers({ now: Date.parse('2026-03-02T09:00:00Z') });
  fillHome('LightingId', [
    { ...on, lastChanged },
    { ...off, lastChanged: '2026-01-01T00:00:00Z' },
  ]);
  expect(lineOf(category('LightingId', { type: 'LastActivity' }))).toBe(expected);
});

test.each([
  [locked, 'locked'],
  [unlocked, 'unlocked'],
])('a lock that was turned last %o is neither open nor closed', (lock, expected) => {
  // The closed door has no time of change, so the lock is the last to have done something, and its
  // own word must be used.
  fillHome('DoorsId', [closed, { ...lock, lastChanged: '2026-01-01T00:00:00Z' }]);
  expect(buildLastActivityData(category('DoorsId', {}))!.status).toBe(expected);
});

test.each<States>([
  { 'MotionDetectionSensor/motionDetectedCount': 1, 'LuminanceSensor/luminance': 3 },
  { isSmokeAlarm: false, temperature: 21 },
])('what a detector measures beside its task is no activity: %o', (states) => {
  fillHome('SecurityId', [{ states }]);
  // The order of the states in the table matters: the first is the detector's task, the second
  // what it measures besides.
  const [task, reading] = entityCache.deviceStates
    .all()
    .flatMap(({ state }) => Object.values(state[0]!.stateEntity));
  // The times are written straight into the cached states. The reading is a month newer, so the
  // result would be February if it counted as activity.
  task!.lastChanged = '2026-01-01T00:00:00Z';
  reading!.lastChanged = '2026-02-01T00:00:00Z';
  expect(buildLastActivityData(category('SecurityId', {}))!.lastActivity).toBe(Date.parse('2026-01-01'));
});

/**
 * The tag that marks a state of the home as the one for being at home or away. Without it, the
 * same state is an ordinary device that is on or off.
 */
const homeAway = { [generalStatic.internalStateId]: generalStatic.internalStates.homeAway };
// What a single device says depends on its category. A temperature is told by its room and with at
// most two decimals, so 21.456789 becomes 21.46. The washing machine gives its remaining time in
// minutes, and 90 becomes 01:30 h. A silent machine has no time left to tell, as it would be old,
// but a silent lock is still called unlocked. Where a device has nothing that fits, the line falls
// back to the count.
test.each<[string, Given, string]>([
  ['ClimateId', { states: { temperature: 21.25 } }, 'Hall &amp; stairs: 21.25 °C'],
  ['ClimateId', { states: { temperature: 21.456789 } }, 'Hall &amp; stairs: 21.46 °C'],
  ['ClimateId', on, 'd0 on'],
  ['LightingId', { type: 'ULK2', states: { shutterLevel: 40 } }, 'd0 (Hall &amp; stairs) 40 %'],
  ['DoorsId', locked, 'd0 (Hall &amp; stairs) locked'],
  ['DoorsId', { ...unlocked, isSilent: true }, 'd0 (Hall &amp; stairs) unlocked'],
  ['HouseholdId', { states: { onState: false, lockState: false } }, 'd0 (Hall &amp; stairs): off'],
  [
    'HouseholdId',
    { type: 'WashingMachine', states: { 'StateSensor/state': 'Active', 'TimeSensor/remaining': 90 } },
    'd0: 01:30 h left',
  ],
  [
    'HouseholdId',
    { type: 'WashingMachine', states: { 'StateSensor/state': 'Active', 'TimeSensor/remaining': '' } },
    'd0: unknown left',
  ],
  [
    'HouseholdId',
    {
      type: 'WashingMachine',
      states: { 'StateSensor/state': 'Active', 'TimeSensor/remaining': 48 },
      isSilent: true,
    },
    'Not all devices answer',
  ],
  ['DoorsId', { states: { isOpen: true } }, 'd0 (Hall &amp; stairs) open'],
  ['HouseholdId', { type: 'HLLE', ...on }, '1 device'],
  ['StatesId', { states: { value: true }, tags: homeAway }, 'Somebody is at home'],
  ['StatesId', { states: { value: undefined }, tags: homeAway }, '1 device'],
  ['StatesId', { states: { value: false } }, 'd0 off'],
])('%s can show the one device %o', (categoryId, given, expected) => {
  fillHome(categoryId, [given]);
  const of = category(categoryId, {}, { StatusOptions: { Options: { Device: { type: 'Device' } } } });
  expect(lineOf(of, { StatusOption: 'Device', DeviceId: 'd0' })).toBe(expected);
});

test('whether somebody is at home is not said before it is known', () => {
  // Without an argument, the state exists but has no value. It must not be read as false, or the
  // line would say that nobody is at home before anything is known.
  const lineWith = (value?: boolean) => {
    fillHome('StatesId', [{ states: { value }, tags: homeAway }]);
    return lineOf(category('StatesId', { type: 'MyStatesSummary' }));
  };
  expect([lineWith(true), lineWith(false), lineWith()]).toEqual([
    'Somebody is at home',
    'Nobody is at home',
    'Not all devices answer',
  ]);
});

test('until the states are there, the line says so', () => {
  fillHome('LightingId', [on]);
  const { html } = generalStatic;
  const of = category('LightingId', { type: 'ActiveDevices' });
  // The lamp's state is already in the cache, but loaded is false and that decides. Without a
  // status, the category's default option is used.
  expect(lineOf(of, undefined, false)).toBe(`Loading${html.ANIMATED_DOTS}`);
  expect(lineOf(of, { StatusOption: '' })).toBe('1 device');
});

test('where no state could be read yet, only what an event has told is known', () => {
  noteUnread('capabilityStates', true);
  onTestFinished(() => noteUnread('capabilityStates', false));
  const of = category('SecurityId', { type: 'LastActivity' });
  // No device has a state, and the states are marked as unread, so "nothing has happened" would be
  // a guess.
  fillHome('SecurityId', [{}, {}]);
  expect(lineOf(of)).toContain('Loading');
  const lastChanged = '2020-01-01T00:00:00Z';
  const states = { 'LuminanceSensor/luminance': 33, 'MotionDetectionSensor/motionDetectedCount': 1 };
  fillHome('SecurityId', [{ states, lastChanged }, {}]);
  // Keeps only the first state, the luminance, as if just that event had come in. The motion is
  // still among the capabilities, but no event has told it, and a luminance is no activity, so the
  // line goes on loading.
  entityCache.deviceStates.set(entityCache.deviceStates.all().slice(0, 1));
  expect(lineOf(of)).toContain('Loading');
  // A lamp that has been switched is an activity, so the line can name it although the rest is
  // still unread.
  fillHome('SecurityId', [{ ...on, lastChanged }, {}]);
  expect(lineOf(of)).toContain('d0');
});

test('the user chooses among the lines that can tell something', () => {
  fillHome('LightingId', [{ ...on, name: 'Tom & Jerry' }]);
  // "Sun" needs a sensor that this home doesn't have, so it isn't offered. "Device" isn't offered
  // as a line either; the devices themselves stand in a list of their own.
  const Options = {
    Chosen: { type: 'ActiveDevices' },
    Sun: { type: 'DeviceStatus', device: 'SunriseSunsetSensor', service: true },
    Device: { type: 'Device' },
  };
  const of = category('LightingId', {}, { StatusOptions: { Default: 'Chosen', Options } });
  // The names keep their plain "&" here, unlike in the lines, which are escaped.
  expect(getStatusSelectionSummary(of)).toEqual({
    selected: 'Chosen',
    statusOptionList: [{ label: 'Chosen line', value: 'Chosen' }],
    deviceList: [{ label: 'Tom & Jerry', subline: 'Hall & stairs', value: 'd0' }],
  });
  expect(getCategorySettingsSummary(of, { StatusOption: 'Device', DeviceId: 'd0' })).toEqual({
    hide: false,
    text: 'Tom & Jerry',
  });
  // A name that the plug-in gives goes before the configured one.
  entityCache.devicePluginByDeviceId.get('d0')!.supportedDevice!.GetDeviceName = () => 'Our lamp';
  expect(getStatusSelectionSummary(of).deviceList[0]!.label).toBe('Our lamp');
  // With a single option there is nothing to choose, so the setting is hidden.
  const single = category(
    'LightingId',
    {},
    { StatusOptions: { Default: 'Chosen', Options: { Chosen: {} } } },
  );
  expect(getCategorySettingsSummary(single)).toEqual({ hide: true, text: 'Chosen line' });
});

test('every text that is put together at run time exists', () => {
  // These tags are joined from a category id and an ending, so a search for the whole tag finds no
  // use of it. A new category needs both texts in each language.
  const ofAll = generalStatic.allCategories.flatMap((id) => [
    `${id}DevicesTag`,
    `${id}LastActivitySummaryTag`,
  ]);
  const ofSome = ['LightingId', 'DoorsId', 'EntertainmentId', 'HouseholdId', 'ClimateId'].map(
    (id) => `${id}DeviceText`,
  );
  const warnings = ['FrostWarning', 'MoldWarning', 'CO2Warning', 'NoiseWarning'];
  const named = ['SunriseSunsetTag', 'EnergyAggregateTag'];
  for (const [language, texts] of Object.entries(coreLocalisation)) {
    // An empty text counts as missing, too. The language is passed as the message, so a failure
    // tells where the listed tags are to be added.
    const missing = [...ofAll, ...ofSome, ...warnings, ...named].filter((tag) => !texts[tag]);
    expect(missing, language).toEqual([]);
  }
});
