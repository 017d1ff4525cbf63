/*
 * Draws the page of one device in a browser, with a plug-in control that leaves its latest
 * properties in `control`, through which a test can send changes as a plug-in would. `install`
 * puts a device and its plug-in entry into both lookups and the store; `beforeEach` does this for
 * 'lamp' after resetting stores and mocks. The content comes in only after a delay, so tests wait
 * for `shown` or poll for what they expect.
 */
import { Component } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { noteUnread } from '../data/domain/unreadParts.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { getStore, resetStores } from '../data/stores/storeRegistry.ts';
import { postAction, takeSnapshotFromCamera } from '../data/transport/homeOperations.ts';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { Device } from '../records/records.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { languageService } from '../text/languageService.ts';
import { DevicePage } from './devicePage.tsx';

// The module's functions stay real except the two that `beforeEach` gives an empty answer, so
// neither orders nor camera pictures are requested from a home.
vi.mock('../data/transport/homeOperations.ts', { spy: true });

storeRegistration();

/** What the plug-in's control was given last. */
let control: any;

const device = (id: string, more: Partial<Device> = {}): Device => ({
  id,
  product: 'Demo.ORX',
  type: 'Lamp',
  version: '1.0',
  config: { name: id },
  capabilities: [`/capability/${id} c`],
  ...more,
});

function install(added: Device, supported: object = {}): void {
  // Runs at each render of the control, so `control` holds the newest properties and not the first
  // ones.
  const Js = (properties: object) => {
    control = properties;
    return null;
  };
  // `supported` is spread last and not merged: a test that passes `PropertiesUi` replaces the
  // recording control altogether.
  const supportedDevice = { PropertiesUi: { Js }, PluralDescription: 'Lamps', ...supported };
  const entry = { plugin: { localization: { en: { Lamps: 'All lamps' } } }, supportedDevice } as never;
  entityCache.devicePluginByDeviceId.define(added.id, entry);
  entityCache.devicePluginByUid.define(`Demo.ORX.${added.type}.1.0`, entry);
  systemActions.addOrUpdateDevice(added);
}

const open = (id: string) => draw(<DevicePage params={{ deviceID: id }} />);
/**
 * This element exists only once the page has had its moment to come in.
 */
const shown = () => expect.poll(() => document.querySelector('.device_transition')).not.toBeNull();

beforeEach(() => {
  languageService.setLanguage('en');
  resetStores();
  control = undefined;
  vi.mocked(postAction).mockReset().mockResolvedValue({});
  vi.mocked(takeSnapshotFromCamera).mockReset().mockResolvedValue({});
  install(device('lamp'));
});
afterEach(clearDrawing);

test('the empty card of a device stands at once, and does not move when its words come', async () => {
  open('lamp');
  // The name stands in the header as well as on the card; the last match is the one on the card.
  const card = page.getByText('lamp').last().element().closest<HTMLElement>('.list_item')!;
  // As text, the rectangle can be compared by its numbers before and after.
  const place = () => JSON.stringify(card.getBoundingClientRect());
  const opacity = () => getComputedStyle(card.firstElementChild!).opacity;
  const before = place();
  // In the first moment the card takes up its place, but its content is transparent and it accepts
  // no input.
  expect([opacity(), card.matches('[inert] *')]).toEqual(['0', true]);
  await shown();
  await expect.poll(opacity).toBe('1');
  expect([place(), card.matches('[inert] *')]).toEqual([before, false]);
});

test('a control opened before its states gets them, follows its device and changes it', async () => {
  actions.statesLoaded();
  // The store already says that states are loaded; the unread mark alone has to make the control
  // see `statesLoaded: false`.
  noteUnread('capabilityStates', true);
  open('lamp');
  await shown();
  expect(control).toMatchObject({ deviceInfo: [], statesLoaded: false });
  noteUnread('capabilityStates', false);
  entityCache.deviceStates.set([
    { id: 'lamp', capabilityId: 'lamp c', state: [{ pending: false, stateEntity: { level: { value: 1 } } }] },
  ]);
  // The page learns of the filled cache through this action, so the cache has to be set before it.
  actions.refreshCapabilityStates();
  await expect.poll(() => control.deviceInfo).toHaveLength(1);
  expect(control.statesLoaded).toBe(true);

  systemActions.addOrUpdateDevice(device('unit', { type: 'SHCQuorel' }));
  control.onStateChangeEvent({ name: 'unknown', value: 5 });
  control.onStateChangeEvent({ name: 'level', value: 5 });
  // The device has a state 'level' but none called 'unknown', so only one of the two changes
  // becomes a request.
  expect(postAction).toHaveBeenCalledOnce();
});

test('a tap on an integrated device opens it with controls of its own', async () => {
  const lifts = vi.fn();
  // A class, because its mounting can be counted: a control carried over from one device to the
  // next would not mount again.
  const Js = class extends Component<{ deviceId: string }> {
    override componentDidMount(): void {
      lifts(this.props.deviceId);
    }

    override render() {
      return null;
    }
  };
  install(device('group', { config: { name: 'group', underlyingDeviceIds: 'lamp' } }), {
    PropertiesUi: { Js },
  });
  // Replaces the 'lamp' of `beforeEach`, whose control does not report its mounting.
  install(device('lamp'), { PropertiesUi: { Js } });
  const redraw = open('group');
  await shown();
  await expect.element(page.getByRole('heading', { name: 'Works together with' })).toBeVisible();
  // Draws the same page with another id instead of opening a new one, as happens when an
  // integrated device is tapped.
  redraw(<DevicePage params={{ deviceID: 'lamp' }} />);
  await expect.element(page.getByRole('heading', { level: 1, name: 'lamp' })).toBeVisible();
  expect(lifts.mock.calls).toEqual([['group'], ['lamp']]);
});

test('only those who may set devices up see how, and their plug-in names the device', async () => {
  open('lamp');
  await shown();
  // `elements()` looks once without waiting, so the page must have come in before an absence
  // proves anything.
  expect(page.getByRole('link', { name: 'Settings' }).elements()).toHaveLength(0);
  expect(page.getByText('All lamps').elements()).toHaveLength(0);
  // The right is granted while the page is open, which shows that it follows the user store.
  getStore('user').setState({ owner: true });
  await expect.element(page.getByRole('link', { name: 'Settings' })).toBeVisible();
  await expect.element(page.getByText('All lamps')).toBeVisible();
});

test('a page whose device is gone leaves once', async () => {
  const goBackTo = vi.spyOn(NavigationHistoryCache, 'goBackTo').mockReturnValue();
  open('lamp');
  systemActions.removeDevice('lamp');
  // The page is still mounted because leaving is mocked; a further removal must not make it leave
  // again.
  systemActions.removeDevice('another');
  await expect.poll(() => goBackTo).toHaveBeenCalled();
  expect(goBackTo).toHaveBeenCalledOnce();
  clearDrawing();
  // An id that never had a device makes the page leave as well, hence the second call.
  open('nobody');
  await expect.poll(() => goBackTo).toHaveBeenCalledTimes(2);
});

test('a camera that cannot take pictures is asked for none', async () => {
  install(device('camera', { type: 'Camera' }), { IsCamera: true });
  open('camera');
  await expect.element(page.getByText('There is no picture')).toBeVisible();
  // Comes after the message is visible, when a picture would already have been asked for.
  expect(takeSnapshotFromCamera).not.toHaveBeenCalled();
});
