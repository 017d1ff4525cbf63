/*
 * Draws the settings page in a browser on the app's own stores, cache and change tracker, and puts
 * spies in place of the requests and the waits for events. A test edits through the visible fields
 * or through the callbacks that the page last handed to the plug-in, kept in `ui`, and then looks
 * at what was sent and where the page went. The edits outlive the page, since the tracker belongs
 * to a module and not to the component. That is why `reopen` can stand for a visit to another
 * page, and why `beforeEach` has to clear the tracker as well as the stores before it installs the
 * lamp anew.
 */
import { useEffect } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../config/staticConfig.ts';
import {
  waitForCapabilityUpdated,
  waitForDeviceDeleted,
  waitForDeviceUpdated,
} from '../data/domain/eventWaiters.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { getStore, resetStores } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import {
  deleteDevice,
  fetchCapability,
  fetchDevice,
  putCapability,
  putDevice,
} from '../data/transport/homeOperations.ts';
import { clearDrawing, draw, drawPage } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { NamedValue } from '../records/componentProps.ts';
import type { CapabilityConfig, Device } from '../records/records.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { languageService } from '../text/languageService.ts';
import { getChoicePagePath } from '../ui/choices/choicePage.ts';
import { SelectionComponentStore } from '../ui/choices/selectionComponentStore.ts';
import { DeviceSettings } from './deviceSettings.tsx';
import { AdditionalSettingsPage } from './pluginPageHosts.tsx';

// With `spy: true` the module's functions keep their own behaviour until a test gives them another
// answer. Vitest moves these calls above the imports, so the page's modules get the spied
// functions too.
vi.mock('../data/transport/homeOperations.ts', { spy: true });
vi.mock('../data/domain/eventWaiters.ts', { spy: true });

storeRegistration();

const { errorCodes, generalStatic } = staticConfig;
/**
 * Both mocks are shared by the tests, so `beforeEach` resets them; a queued answer would otherwise
 * reach the next test.
 */
const ValidateSettings = vi.fn();
const save = vi.fn();

/** What the plug-in's part of the page was given last. */
let ui: any;
/**
 * Draws nothing and keeps the properties of the latest drawing. A callback taken from `ui` earlier
 * still belongs to the page that was drawn then, which one test uses on purpose.
 */
const ConfigureUi = {
  Js: (properties: object) => {
    ui = properties;
    return null;
  },
  JsSaveFunction: save,
};

/**
 * The capability path ends in `lamp c`, the `capabilityId` that `install` builds from the id
 * `lamp`. `beforeEach` installs a clone, so this object can serve as the unchanged expectation.
 */
const lamp: Device = {
  id: 'lamp',
  product: 'Demo.ORX',
  type: 'Lamp',
  version: '1.0',
  config: { name: 'Lamp', IP: '10.0.0.7' },
  tags: { typeCategory: 'TCLight', type: 'TLamp' },
  location: '/location/hall',
  capabilities: ['/capability/lamp c'],
};

/**
 * Registers a plug-in entry and one `Switch` capability for the device, and adds the device last,
 * so that whatever its arrival sets off finds both in place.
 */
function install(device: Device, more: object = {}): void {
  const Types = [{ Id: 'TLamp' }, { Id: 'TFan' }];
  // `more` is spread last, so a test can add a flag such as `IsCamera` or replace `ConfigureUi`
  // altogether.
  const supportedDevice = { ConfigureUi, TypeCategories: [{ Id: 'TCLight', Types }], ...more };
  const plugin = {
    localization: { en: { TLamp: 'A lamp', TFan: 'A fan', TCLight: 'Light' } },
    ValidateSettings,
  };
  const entry = { plugin, supportedDevice } as never;
  entityCache.devicePluginByDeviceId.define(device.id, entry);
  // The key joins product, type and version, `Demo.ORX.Lamp.1.0` for the lamp. Product and version
  // are written out, so a device with others would need a key of its own.
  entityCache.devicePluginByUid.define(`Demo.ORX.${device.type}.1.0`, entry);
  entityCache.capabilityConfigs.push({
    id: device.id,
    capabilityId: `${device.id} c`,
    device: `/device/${device.id}`,
    type: 'Switch',
    config: { delay: 5, activityLogActive: false },
  });
  systemActions.addOrUpdateDevice(device);
}

const open = (id = 'lamp') => drawPage(<DeviceSettings params={{ devSettingsId: id }} />);
/** The page goes and comes back, as for a choice on another page. */
function reopen(id?: string): void {
  // The tracker is left alone, so the next page finds the edits again as long as it is for the
  // same device.
  clearDrawing();
  open(id);
}
const name = page.getByRole('textbox', { name: 'Name' });
const saveButton = page.getByRole('button', { name: 'Save' });
const failure = page.getByText(/That did not work/);
/**
 * Tests search this state as JSON for the tag of a message, and so don't depend on how the store
 * arranges it.
 */
const takeOvers = () => getStore('takeOver').state;
const sent = () => vi.mocked(putDevice).mock.calls.map(([device]) => device);
let goBack: any;

beforeEach(() => {
  languageService.setLanguage('en');
  resetStores();
  SelectionComponentStore.clear();
  // The tracker survives `clearDrawing`; without this, the edits of one test would count as
  // unsaved in the next.
  DeviceSettings.deleteUnsavedChanges();
  // Has to come before `install`, which pushes the lamp's capability into this list.
  void entityCache.capabilityConfigs.set([]);
  for (const id of ['hall', 'attic']) systemActions.addLocation({ id, config: { name: id } });
  install(structuredClone(lamp));
  // By default the home reports the device just as the cache has it. The clone keeps a save from
  // changing the cached object through the answer.
  vi.mocked(fetchDevice)
    .mockReset()
    .mockImplementation(async (id) => structuredClone(entityCache.devices.get(id)!));
  // The fresh reading of a capability fails unless a test answers it. Tests that expect
  // `putCapability` all the same rely on a save that gets on without that reading.
  vi.mocked(fetchCapability).mockReset().mockRejectedValue({ errorcode: errorCodes.serviceTimeout });
  vi.mocked(putDevice)
    .mockReset()
    .mockResolvedValue('' as never);
  // No events arrive here, so the waits are answered at once; otherwise a save would have nothing
  // to end it.
  vi.mocked(waitForDeviceUpdated)
    .mockReset()
    .mockResolvedValue({} as never);
  vi.mocked(waitForCapabilityUpdated)
    .mockReset()
    .mockResolvedValue({} as never);
  vi.mocked(putCapability)
    .mockReset()
    .mockResolvedValue('' as never);
  save.mockReset();
  ValidateSettings.mockReset();
  // Going back is recorded but not carried out, so the page stays drawn after a save and can still
  // be examined.
  goBack = vi.spyOn(NavigationHistoryCache, 'goBack').mockReturnValue();
});
afterEach(clearDrawing);

/**
 * Calls what the selector registered under its component name, as a choice page would. The page
 * must have been drawn before, or there is no callback to call.
 */
const choose = (component: string, parent: string, child: string) =>
  SelectionComponentStore.get(component)!.selectedCallback!(parent, child);

test('edits outlive a choice on another page and another phone’s change, and are saved together', async () => {
  vi.spyOn(NavigationHistoryCache, 'go').mockReturnValue();
  open();
  await expect.element(saveButton).toBeDisabled();
  await name.fill(' Lantern ');
  // The page just notes the choice in the tracker and doesn't redraw; it becomes visible with the
  // `reopen` that follows. The parent `1` is the selector's one virtual item.
  choose('DeviceLocation', '1', 'attic');
  reopen();
  choose('CategoryType', 'TCLight', 'TFan');
  ui.onStateChangeEvent({ name: 'delay', value: 9 });
  // No capability of the lamp has a setting of this name; the save below still writes a single
  // capability.
  ui.onStateChangeEvent({ name: 'unheard of', value: 1 });
  ui.onDeviceConfigChangeEvent([{ name: 'password', value: 'secret' }]);
  ui.onTagChangeEvent({ name: 'colour', value: 'red' });
  reopen();
  await expect.element(page.getByText('attic')).toBeVisible();
  await expect.element(page.getByText('A fan')).toBeVisible();
  expect(ui.deviceInfo[0].config.delay).toBe(9);
  expect(ui.deviceConfig.password).toBe('secret');
  // The other phone changes the name and adds a wattage. The edited name has to stand, while the
  // wattage, which nobody edited here, has to come through.
  systemActions.addOrUpdateDevice({ ...lamp, config: { ...lamp.config, name: 'Torch', wattage: 5 } });
  await expect.element(name).toHaveValue(' Lantern ');
  await expect.poll(() => ui.deviceConfig.wattage).toBe(5);
  expect(ui.deviceInfo[0].config.delay).toBe(9);
  // While the home is read anew, a new room can be missing for a moment.
  systemActions.removeLocation('attic');
  // The page falls back to the stored room, but the choice stays in the tracker, so `attic` shows
  // again as soon as the room is back.
  await expect.element(page.getByText('hall')).toBeVisible();
  systemActions.addLocation({ id: 'attic', config: { name: 'attic' } });
  await expect.element(page.getByText('attic')).toBeVisible();
  // Right after a pause the phone doesn't know yet that it was changed once more.
  vi.mocked(fetchDevice).mockResolvedValueOnce({
    ...lamp,
    config: { ...lamp.config, name: 'Torch', wattage: 7 },
  });
  // The cache has the history off and this answer has it on. The write must lay the edited delay
  // of 9 over the fresh values, and so carry `true`.
  vi.mocked(fetchCapability).mockResolvedValueOnce({
    id: 'lamp c',
    device: '/device/lamp',
    type: 'Switch',
    config: { delay: 5, activityLogActive: true },
  });

  await saveButton.click();
  await expect.poll(() => goBack).toHaveBeenCalledOnce();
  expect(vi.mocked(putCapability).mock.calls).toMatchObject([
    [{ id: 'lamp c', config: { delay: 9, activityLogActive: true } }],
  ]);
  // The wattage is 7 from the fresh reading, not 5 from the cache; the name keeps its blanks; and
  // the password travels under `volatile`, outside `config`.
  expect(sent()).toEqual([
    {
      ...lamp,
      config: { ...lamp.config, name: ' Lantern ', wattage: 7 },
      tags: { typeCategory: 'TCLight', type: 'TFan', colour: 'red' },
      location: '/location/attic',
      volatile: { password: 'secret' },
    },
  ]);
  expect(DeviceSettings.hasUnsavedChanges).toBe(false);
});

test('a device without a room, or moved elsewhere, stays where it is', async () => {
  install({ ...lamp, id: 'loose', location: undefined });
  open('loose');
  await expect.element(page.getByText('Where is the device?')).toBeVisible();
  // The move comes from elsewhere, so it changes the stored room and not the edits: the page
  // follows, and there is still nothing to save.
  systemActions.addOrUpdateDevice({ ...lamp, id: 'loose', location: '/location/attic' });
  await expect.element(page.getByText('attic')).toBeVisible();
  await expect.element(saveButton).toBeDisabled();
});

test('a device stays in its room when the one chosen for it is removed before the save', async () => {
  vi.spyOn(NavigationHistoryCache, 'go').mockReturnValue();
  open();
  choose('DeviceLocation', '1', 'attic');
  reopen();
  await expect.element(page.getByText('attic')).toBeVisible();
  systemActions.removeLocation('attic');
  await expect.element(page.getByText('hall')).toBeVisible();
  // The name gives the save something to send; the request then shows which room goes with it once
  // `attic` has gone.
  await name.fill('Lantern');
  await saveButton.click();
  await expect.poll(sent).toMatchObject([{ location: '/location/hall' }]);
});

test('the edits of one device never land on another', async () => {
  install({ ...lamp, id: 'other', config: { name: 'Other' } });
  open();
  await name.fill('Lantern');
  // Keeps the callbacks of the lamp's page. When they are called below, the tracker has been
  // claimed for `other`, so the page must drop both edits.
  const late = ui;
  reopen('other');
  late.onStateChangeEvent({ name: 'delay', value: 9 });
  late.onDeviceConfigChangeEvent({ name: 'IP', value: '10.0.0.9' });
  systemActions.addOrUpdateDevice({ ...lamp, id: 'other', config: { name: 'Another' } });
  await expect.element(name).toHaveValue('Another');
  await expect.element(saveButton).toBeDisabled();
});

test('what a field reports as it starts is no edit, but a way back to it is', async () => {
  open();
  // The stored delay is the number 5, so the text `5` has to pass for the same value and leave
  // Save disabled.
  ui.onStateChangeEvent({ name: 'delay', value: '5' });
  await name.fill('Lantern');
  await name.fill('Lamp');
  await expect.element(saveButton).toBeDisabled();
  ui.onStateChangeEvent({ name: 'delay', value: 9 });
  await expect.element(saveButton).toBeEnabled();
  // There is an edit of 9 to take back now, so the 5 has to be accepted although it equals the
  // stored value.
  ui.onStateChangeEvent({ name: 'delay', value: 5 });
  await expect.poll(() => ui.deviceInfo[0].config.delay).toBe(5);
});

test('a plug-in may set its own words for the removal whenever it is drawn', async () => {
  const drawn = vi.fn();
  const Js = ({ setCustomDeleteDeviceDialogTexts: setTexts }: any) => {
    drawn();
    // Without a dependency list the effect runs after each drawing and passes a new object each
    // time. If the page compared identity instead of content, it would redraw itself without end.
    useEffect(() => setTexts({ title: 'Unplug the lamp?' }));
    return null;
  };
  install(structuredClone(lamp), { ConfigureUi: { Js } });
  open();
  await page.getByRole('button', { name: 'Remove' }).click();
  await expect.element(page.getByRole('dialog', { name: 'Unplug the lamp?' })).toBeVisible();
  // The bound of 10 leaves room for ordinary redraws and fails on a loop.
  expect(drawn.mock.calls.length).toBeLessThan(10);
});

test('an empty name or a value that the plug-in refuses cannot be saved, whatever else happens', async () => {
  open();
  // Two blanks count as an empty name, so Save stays disabled even though the delay is a proper
  // edit.
  await name.fill('  ');
  ui.onStateChangeEvent({ name: 'delay', value: 9 });
  await expect.element(saveButton).toBeDisabled();
  await name.fill('Lantern');
  await expect.element(saveButton).toBeEnabled();
  ui.onStateChangeEvent({ name: 'delay', value: -1, isValid: false });
  // A valid report for another setting must not lift the refusal of `delay`; neither may the
  // device's update, the redrawn page or the new name below.
  ui.onStateChangeEvent({ name: 'other', value: 1, isValid: true });
  systemActions.addOrUpdateDevice({ ...lamp, config: { name: 'Torch' } });
  reopen();
  await name.fill('Lamps');
  await expect.element(saveButton).toBeDisabled();
  // The refusal came without a type and this report names `Switch`, yet it has to clear the
  // refusal, as both speak of the same setting.
  ui.onStateChangeEvent({ name: 'delay', value: 9, capabilityType: 'Switch' });
  await expect.element(saveButton).toBeEnabled();
});

// Both halves start with a delay of 5. `Below` matches the second one, which gives 5 and 7;
// `Unknown` matches neither, so the change goes to both and gives 7 and 7. The middle column just
// completes the test's title.
test.each([
  ['Below', 'goes to that half alone', [5, 7]],
  ['Unknown', 'goes to both halves', [7, 7]],
])('a setting that is for the type "%s" %s', async (capabilityType, _, delays) => {
  const half = { id: 'lamp', device: '/device/lamp' };
  entityCache.capabilityConfigs.push({ ...half, capabilityId: 'below', type: 'Below', config: { delay: 5 } });
  open();
  ui.onStateChangeEvent({ name: 'delay', value: 7, capabilityType });
  const shown = () => ui.deviceInfo.map(({ config }: CapabilityConfig) => config.delay);
  await expect.poll(shown).toEqual(delays);
  reopen();
  expect(shown()).toEqual(delays);
  await saveButton.click();
  await expect.poll(() => goBack).toHaveBeenCalled();
  const written = vi.mocked(putCapability).mock.calls.map(([{ config }]) => config.delay);
  // A half that kept its 5 isn't written: one request is expected for `Below` and two for
  // `Unknown`.
  expect(written).toEqual(delays.filter((delay) => delay === 7));
});

test('no history is offered that the home would not keep', async () => {
  const history = page.getByRole('switch', { name: 'Keep the history' });
  install(structuredClone(lamp), { Reports: [{ PropertyType: 'Switch' }] });
  open();
  // Seeing the switch first shows that it is the missing capability, and not the plug-in's entry,
  // that takes it away below.
  await expect.element(history).toBeVisible();
  void entityCache.capabilityConfigs.set([]);
  reopen();
  // `elements()` doesn't wait, so the page has to be there before the absence of the switch means
  // anything.
  await expect.element(saveButton).toBeVisible();
  expect(history.elements()).toEqual([]);
});

test('settings that the unit refuses stay, and the next attempt sends them again', async () => {
  // The error has `data`, but not the code for a full room, so the page answers with its banner
  // and without a take-over.
  const error = { errorcode: errorCodes.invalidParameter, data: { errorCode: 'OutOfRange' } };
  vi.mocked(putCapability).mockRejectedValueOnce(error);
  open();
  ui.onStateChangeEvent({ name: 'delay', value: 9 });
  await saveButton.click();
  await expect.element(saveButton).toBeEnabled();
  await expect.element(failure).toBeVisible();
  expect(goBack).not.toHaveBeenCalled();
  // The refused 9 must not get into the cache. The page would then take it for the stored value
  // and have no edit left to send again.
  expect(entityCache.capabilityConfigs.all()[0]!.config.delay).toBe(5);
  await saveButton.click();
  await expect.poll(() => goBack).toHaveBeenCalled();
  expect(putCapability).toHaveBeenCalledTimes(2);
});

// None of these errors has `data`, and one is `undefined` altogether, so each passes by the page's
// own explanations and ends in the take-over. They are functions because `beforeEach` resets the
// mocks just before the test runs.
test.each([
  [
    'the request',
    () => vi.mocked(putDevice).mockRejectedValueOnce({ errorcode: errorCodes.requestContentInvalid }),
  ],
  [
    'the unit',
    () => vi.mocked(waitForDeviceUpdated).mockRejectedValueOnce({ errorcode: errorCodes.missingArgument }),
  ],
  ['the plug-in', () => save.mockRejectedValueOnce(undefined)],
  [
    'a capability',
    () => vi.mocked(putCapability).mockRejectedValueOnce({ errorcode: errorCodes.controllerOffline }),
  ],
])('a failure of %s is told, and the entries stay for the next attempt', async (_who, fault) => {
  fault();
  open();
  ui.onCustomDataChangeEvent([{ name: 'scene', value: 2 }]);
  ui.onStateChangeEvent({ name: 'delay', value: 9 });
  await name.fill('Lantern');
  await saveButton.click();
  await expect.poll(() => JSON.stringify(takeOvers())).toContain('SaveConfigError');
  // This holds for all four faults: a failure in one part doesn't keep the plug-in's own part from
  // being saved.
  expect(save).toHaveBeenCalledWith({
    device: expect.objectContaining({ id: 'lamp' }),
    changes: { scene: 2 },
  });
  await expect.element(name).toHaveValue('Lantern');
  expect(goBack).not.toHaveBeenCalled();
  await saveButton.click();
  await expect.poll(() => goBack).toHaveBeenCalled();
  expect(sent().at(-1)!.config.name).toBe('Lantern');
});

test('a save that ends with the sign-out is no news for the next user', async () => {
  vi.mocked(putDevice).mockImplementationOnce(async () => {
    // The credentials go while the request is under way, so by the time it fails the page finds
    // that the user who started the save has gone.
    Credentials.setCredentials();
    throw { errorcode: errorCodes.brokenPipe };
  });
  open();
  await name.fill('Lantern');
  await saveButton.click();
  await expect.poll(() => putDevice).toHaveBeenCalled();
  // Save is enabled again when the attempt has ended; before that, a missing message would prove
  // nothing.
  await expect.element(saveButton).toBeEnabled();
  expect(JSON.stringify(takeOvers())).not.toContain('SaveConfigError');
});

test('whoever may no longer configure the home keeps his entries, and is not told to try again elsewhere', async () => {
  vi.mocked(putDevice).mockRejectedValue({ errorcode: errorCodes.accessNotAllowed });
  open();
  await name.fill('Lantern');
  await saveButton.click();
  await expect.element(failure).toBeVisible();
  await expect.element(name).toHaveValue('Lantern');
  expect(JSON.stringify(takeOvers())).not.toContain('SaveConfigError');
  expect(goBack).not.toHaveBeenCalled();

  const answer = Promise.withResolvers<string>();
  // The earlier call is cleared so that the wait below is for this request. Its answer is held
  // back until the page has been taken away.
  vi.mocked(putDevice).mockClear().mockReturnValue(answer.promise);
  await saveButton.click();
  await expect.poll(() => putDevice).toHaveBeenCalled();
  clearDrawing();
  // With no page left to show the banner, the same refusal has to arrive as a take-over.
  answer.reject({ errorcode: errorCodes.accessNotAllowed });
  await expect.poll(() => JSON.stringify(takeOvers())).toContain('ConfigureRightMissing');
});

async function pressBackKey(): Promise<void> {
  // `history.back()` returns before the browser has moved, so the listener is set first and
  // `popstate` marks the end.
  const pressed = new Promise((done) => addEventListener('popstate', done, { once: true }));
  window.history.back();
  await pressed;
}

test('the back key waits while a camera is checked, and leaves a save to itself', async () => {
  const check = Promise.withResolvers<NamedValue[]>();
  const { promise, resolve } = Promise.withResolvers<string>();
  install(structuredClone(lamp), { IsCamera: true });
  ValidateSettings.mockReturnValue(check.promise);
  vi.mocked(putCapability).mockReturnValue(promise);
  // Gives the browser an entry to go back to; the second one is the settings page itself.
  NavigationHistoryCache.goThrough(['/device/lamp', '/deviceSettings/lamp']);
  open();
  ui.onStateChangeEvent({ name: 'delay', value: 9 });
  ui.onDeviceConfigChangeEvent([{ name: 'password', value: 'secret' }]);
  await saveButton.click();
  await expect.poll(() => ValidateSettings).toHaveBeenCalled();
  // During the check nothing has been sent, so leaving would lose the edits: the address has to
  // stay and no dialog may open.
  await pressBackKey();
  await expect.poll(() => location.hash).toBe('#/deviceSettings/lamp');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // The value is true, so the check passes and the sending begins. From here on the back key may
  // leave.
  check.resolve([{ name: 'isPasswordValid', value: true }]);
  await expect.poll(() => putCapability).toHaveBeenCalled();
  await pressBackKey();
  await expect.poll(() => location.hash).toBe('#/device/lamp');

  // On the device's page.
  clearDrawing();
  // Clears the tracker as leaving does. The password still has to arrive below, so a running save
  // can't depend on reading the tracker later.
  DeviceSettings.deleteUnsavedChanges();
  // A full room would open a dialog on the page. As the page has gone, the same error has to be
  // told by a take-over. `full` is declared further down, but is set by the time a test runs.
  vi.mocked(putDevice).mockRejectedValue({ errorcode: errorCodes.invalidParameter, data: full });
  resolve('');
  await expect.poll(() => sent()[0]?.volatile).toEqual({ password: 'secret' });
  await expect.poll(() => JSON.stringify(takeOvers())).toContain('SaveConfigError');
  expect(goBack).not.toHaveBeenCalled();
});

test('a save goes on while the page rests, and leads back', async () => {
  const { promise, resolve } = Promise.withResolvers<string>();
  vi.mocked(putCapability).mockReturnValue(promise);
  const rest = open();
  ui.onStateChangeEvent({ name: 'delay', value: 9 });
  await name.fill('Lantern');
  await saveButton.click();
  await expect.poll(() => putCapability).toHaveBeenCalled();
  // The page leads back just while it counts as mounted, so a resting page has to count as such.
  rest(true);
  resolve('');
  await expect.poll(() => goBack).toHaveBeenCalledOnce();
  expect(sent()[0]!.config.name).toBe('Lantern');
});

const full = { errorCode: generalStatic.maximumDeviceCountReachedErrorMessage };

// The refusal can come from the request itself or from the wait after an accepted request. Both
// errors carry the same `data` and must open the same dialog.
test.each([
  [
    'the request',
    () => vi.mocked(putDevice).mockRejectedValue({ errorcode: errorCodes.invalidParameter, data: full }),
  ],
  [
    'the unit, once it has taken the request',
    () =>
      vi
        .mocked(waitForDeviceUpdated)
        .mockRejectedValue({ errorcode: errorCodes.missingArgument, data: full }),
  ],
])('a full room is told by %s, and another one can be chosen', async (_who, refuse) => {
  refuse();
  open();
  await name.fill('Lantern');
  await saveButton.click();
  const notice = page.getByRole('dialog', { name: 'Not saved' });
  await notice.getByRole('button', { name: 'OK' }).click();
  await expect.element(notice).not.toBeInTheDocument();
  await expect.element(name).toHaveValue('Lantern');
  await expect.element(saveButton).toBeEnabled();
  expect(goBack).not.toHaveBeenCalled();
});

test('a camera’s password is checked before it is sent, and an empty one is none', async () => {
  install(structuredClone(lamp), { IsCamera: true });
  // The answers are used in order: the first attempt finds the password wrong, and the second
  // can't be checked at all. Neither may send anything.
  ValidateSettings.mockResolvedValueOnce([{ name: 'isPasswordValid', value: false }]).mockRejectedValueOnce(
    undefined,
  );
  open();
  const edit = (password: string) => ui.onDeviceConfigChangeEvent([{ name: 'password', value: password }]);
  for (const attempt of ['wrong', 'unreachable']) {
    edit(attempt);
    await saveButton.click();
    await expect.element(saveButton).toBeEnabled();
  }
  expect(ValidateSettings).toHaveBeenCalledWith('10.0.0.7', 'wrong', undefined);
  // The second attempt failed without a result, so the plug-in still has the findings of the
  // first.
  expect(ui.customData).toEqual([{ name: 'isPasswordValid', value: false }]);
  expect(putDevice).not.toHaveBeenCalled();

  edit('');
  ui.onDeviceConfigChangeEvent([{ name: 'IP', value: '10.0.0.8' }]);
  await saveButton.click();
  await expect.poll(sent).toHaveLength(1);
  expect(sent()[0]).toEqual({ ...lamp, config: { ...lamp.config, IP: '10.0.0.8' } });
  // Still the two calls from the loop: with the password emptied, the new address alone sets off
  // no check, and no `volatile` is sent.
  expect(ValidateSettings).toHaveBeenCalledTimes(2);
});

test('a doorbell without address is renamed unchecked, but a user name of its own is checked', async () => {
  install({ ...lamp, config: { ...lamp.config, IP: undefined } }, { IsCamera: true });
  ValidateSettings.mockResolvedValue([{ name: 'isIpValid', value: false }]);
  open();
  const edit = (value: string) => ui.onDeviceConfigChangeEvent([{ name: 'username', value }]);
  // There is no address, yet a user name is enough to set off the check, which then refuses the
  // save.
  edit('admin');
  await saveButton.click();
  await expect.poll(() => ui.customData).toEqual([{ name: 'isIpValid', value: false }]);
  // As a plug-in's empty field does at its start.
  edit('');
  await name.fill('Bell');
  await saveButton.click();
  await expect.poll(() => sent()[0]?.config.name).toBe('Bell');
  // The one call is from `admin`. The emptied user name counts as none, so the new name is sent
  // without a further check.
  expect(ValidateSettings).toHaveBeenCalledOnce();
});

test('leaving with changes asks, and a removed device takes the page along', async () => {
  const goBackTo = vi.spyOn(NavigationHistoryCache, 'goBackTo').mockReturnValue();
  open();
  await name.fill('Lantern');
  await page.getByRole('button', { name: 'Close' }).click();
  // The dialog's button discards the edits. As `goBack` is replaced, the page stays and can be
  // used for the removal.
  await page.getByRole('dialog').getByRole('button', { name: 'Close' }).click();
  vi.mocked(deleteDevice)
    .mockRejectedValueOnce({ errorcode: errorCodes.controllerOffline })
    .mockResolvedValue('' as never);
  // The deletion is confirmed at once, so `removeDeviceFromHome` makes up no event of its own and
  // the device stays in the store until the test takes it out.
  vi.mocked(waitForDeviceDeleted).mockResolvedValue({} as never);
  const remove = async () => {
    await page.getByRole('button', { name: 'Remove' }).click();
    await page.getByRole('dialog').getByRole('button', { name: 'Remove' }).click();
  };
  await remove();
  await expect.element(failure).toBeVisible();
  await remove();
  await expect.poll(() => deleteDevice).toHaveBeenCalledTimes(2);
  await expect.element(failure).not.toBeInTheDocument();
  // A confirmed deletion doesn't move the page; it leaves when the device has gone from the store,
  // as the next step shows.
  expect(goBackTo).not.toHaveBeenCalled();
  systemActions.removeDevice('lamp');
  await expect.poll(() => goBackTo).toHaveBeenCalledOnce();
});

test('a settings page of the plug-in hands its results to the device settings', async () => {
  let finish = (_result?: object) => {};
  const Page = ({ doneCallbackFunction }: { doneCallbackFunction: typeof finish }) => {
    finish = doneCallbackFunction;
    return null;
  };
  install(structuredClone(lamp), { JsPages: { more: Page } });
  const go = vi.spyOn(NavigationHistoryCache, 'go').mockReturnValue();
  const location = { pathname: '/more', search: '', action: 'PUSH' } as const;
  draw(<AdditionalSettingsPage location={location} params={{ deviceId: 'lamp', pageId: 'more' }} />);
  // One step back, from the plug-in's page to the device settings, which then find the results
  // among the edits.
  finish({ capabilityConfig: { delay: 7 }, custom: { scene: 2 } });
  reopen();
  // It is still at work when the user has left it.
  finish({ capabilityConfig: { delay: 8 } });
  // The second call changed nothing: there was one step back, and the delay is still 7 and not 8.
  expect(go.mock.calls).toEqual([[-1]]);
  expect(ui.deviceInfo[0].config.delay).toBe(7);
  await expect.element(name).toHaveValue('Lamp');
  await expect.element(saveButton).toBeEnabled();

  // A choice that it offers on a page of its own ends both.
  const items = ['/more', getChoicePagePath('1', 'a', 'Scene')];
  // The history now stands on a choice page that was opened from `/more`, so two steps are needed
  // to get past both.
  Object.assign(NavigationHistoryCache, { items, currentIndex: 1 });
  finish({ capabilityConfig: { delay: 9 } });
  expect(go).toHaveBeenLastCalledWith(-2);
  // Also when it has led back before the plug-in is ready.
  NavigationHistoryCache.currentIndex = 0;
  // The user is on `/more` itself again, so one step is enough, and the delay of 10 replaces the
  // 9.
  finish({ capabilityConfig: { delay: 10 } });
  expect(go).toHaveBeenLastCalledWith(-1);
  reopen();
  expect(ui.deviceInfo[0].config.delay).toBe(10);
});
