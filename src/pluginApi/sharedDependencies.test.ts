/*
 * Tests the functions that plug-ins get from createSharedDependencies, against a small furnished
 * home and a mocked transport. Data is put into the entity cache or a store, a function is called
 * as a plug-in would call it, and the test looks at the result, at the action a listener heard, or
 * at the calls to the transport. One set of dependencies serves all tests, as do the two stores
 * registered at the top; mocks, language and home are set up anew before each.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import { deleteScenario, getAllScenarios, postAction } from '../data/transport/homeOperations.ts';
import { DeviceDetectionStore } from '../inclusion/deviceDetectionStore.ts';
import { callForButton } from '../messages/buttonOrders.ts';
import { MessageStore } from '../messages/messageStore.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';
import { furnish } from '../rules/sampleHome.ts';
import { languageService } from '../text/languageService.ts';
import { PluginRun } from './pluginRun.ts';
import { createSharedDependencies } from './sharedDependencies.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/homeOperations.ts');

const shared = createSharedDependencies(new PluginRun('any'));
const { SERVICE_STATUS, SHC_QUOREL } = staticConfig.generalStatic;
const { ACTIVE, INACTIVE } = SERVICE_STATUS;
registerStore('detectedDevices', new DeviceDetectionStore());
const messages = new MessageStore();
registerStore('message', messages);

beforeEach(() => {
  // Drops the results set by an earlier test as well as its calls, so each test arranges the
  // answers of the transport itself.
  vi.resetAllMocks();
  languageService.setLanguage('en');
  // The lamp's capabilities are numbered from 0: Switch is lamp-0 and Light, the one with a fade,
  // is lamp-1. The tests below rely on these ids. The plug has no location, so it belongs to no
  // room.
  furnish(
    [{ id: 'Lights', SupportedDevices: [{ DeviceUid: 'a.b.Lamp.1' }, { DeviceUid: 'a.b.Plug.1' }] }],
    [
      {
        id: 'lamp',
        uid: 'a.b.Lamp.1',
        location: '/location/hall',
        capabilities: ['Switch', ['Light', { fade: 0 }]],
      },
      { id: 'plug', uid: 'a.b.Plug.1', capabilities: ['Switch'] },
    ],
  );
  entityCache.locations.setWith([{ id: 'hall', config: { name: 'Hall' } } as never], ({ id }) => id);
});

test('plug-ins get 21 functions, each twice; a group is the same at every call', () => {
  const { default: same, ...functions } = shared;
  expect(Object.keys(functions)).toHaveLength(21);
  expect(same).toEqual(functions);
  // Compares identity: a group built anew at each call would fail here.
  expect(shared.sharedUtilities()).toBe(shared.sharedUtilities());
  expect(shared.uuid()).toMatch(/^[0-9a-f]{32}$/);
});

test.each([
  // At 23:30 UTC the home's clock says half past one, or half past six in the evening before.
  [120, '2026-06-10T22:10:00Z', 'Today, 00:10'],
  [120, '2026-06-10T21:10:00Z', 'Yesterday, 23:10'],
  [-300, '2026-06-10T23:25:00Z', 'Today, 18:25'],
  [-300, '2026-06-10T04:00:00Z', 'Yesterday, 23:00'],
])('at %i minutes from UTC, %s was %s', (offset, time, text) => {
  // With 120 minutes added, the home is at 01:30 on the 11th, so 22:10 UTC is 00:10 of that day
  // and 21:10 UTC is 23:10 of the day before. With 300 taken off, it is 18:30 on the 10th, and
  // 04:00 UTC falls at 23:00 on the 9th.
  vi.useFakeTimers({ now: Date.parse('2026-06-10T23:30:00Z') });
  entityCache.utcOffset.set(offset);
  expect(shared.sharedUtilities().getDeviceLastChangedStateFormattedDate(time)).toBe(text);
  vi.useRealTimers();
});

// A service has to be provisioned and must not be marked as inactive. A missing state, or one
// without "active", counts as active; "True" and "False" as strings are read like booleans.
test.each([
  [{}, INACTIVE],
  [{ provisioned: 'True' }, ACTIVE],
  [{ provisioned: true, state: {} }, ACTIVE],
  [{ provisioned: true, state: { active: 'False' } }, INACTIVE],
  [{ provisioned: 'False', state: { active: true } }, INACTIVE],
])('the service %o is %s', (product, status) => {
  expect(shared.sharedUtilities().isServiceActive({ type: '', version: '', ...product })).toBe(status);
});

test('plug-ins raise the actions that they know, and no others', () => {
  const asked = vi.fn();
  listenTo({ onChangePendingState: asked }, actions);
  const { triggerAction } = shared.sharedUtilities();
  triggerAction('changePendingState', { pendingState: true, pendingText: 'Wait' });
  // Plain objects inherit a function of this name, so a careless lookup by name would find one and
  // call it.
  triggerAction('toString');
  triggerAction('logout');
  // The fields of the object arrive as positional arguments, followed by a third, true, that the
  // caller did not give.
  expect(asked.mock.calls).toEqual([[true, 'Wait', true]]);
});

test('messages are found by their type or the end of it, and handed out as copies that still act', () => {
  const OnAction = vi.fn();
  const message = { id: '1', type: '/event/core/LowBattery' };
  messages.setState({
    messages: [
      {
        message,
        devices: ['lamp'],
        capabilities: [],
        localisation: {},
        metaData: { Actions: [{ OnAction }] },
      },
    ] as never,
  });
  const { getMessages } = shared.sharedUtilities();
  const [found] = getMessages('LowBattery', 'lamp');
  expect(found).toEqual(messages.state.messages[0]);
  expect(found).not.toBe(messages.state.messages[0]);
  // The message is a copy, but the function in it is the very one from the store. A copy made by
  // way of JSON would have lost it.
  expect(found?.metaData.Actions?.[0]?.OnAction).toBe(OnAction);
  expect(getMessages(message.type, 'lamp')).toEqual([found]);
  // The type fits, but the message names another device.
  expect(getMessages('LowBattery', 'plug')).toEqual([]);
});

test('a button of a message hears what becomes of whatever its plug-in orders', async () => {
  registerStore('application', new Store(() => ({ statesLoaded: true })) as never);
  entityCache.devices.define('unit', { id: 'unit', type: SHC_QUOREL, product: 'core.ORX' } as never);
  const refusal = { errorcode: staticConfig.errorCodes.accessNotAllowed };
  vi.mocked(postAction).mockRejectedValue(refusal);
  const capabilityState = {
    pending: false,
    capabilityId: 'siren',
    stateEntity: { isSilent: { value: false } },
  };
  const { postAction: post } = shared.sharedNetworkServices();
  const { triggerAction } = shared.sharedUtilities();
  // Three ways to order: posting an action, requesting a state change, and raising that request by
  // name. The first discards its promise, and callForButton has to hear of the refusal all the
  // same.
  for (const order of [
    () => void post({ id: '1', type: 'Silence', namespace: 'core.ORX', target: '/capability/siren' }),
    () => shared.capabilityStateChangeRequested(capabilityState, true),
    () => triggerAction('capabilityStateChangeRequested', { capabilityState, newValue: true }),
  ]) {
    // Asks for the very object with which the transport refused, not for an error wrapped around
    // it.
    await expect(callForButton([], order)).rejects.toBe(refusal);
  }
});

test('a room is named by its id or its record', () => {
  const { getDevicesForLocation, getLocationName, getLocationNameForDevice } = shared.sharedLocations();
  const lamp = entityCache.devices.get('lamp')!;
  expect([getLocationName('hall'), getLocationNameForDevice(lamp)]).toEqual(['Hall', 'Hall']);
  for (const room of ['hall', entityCache.locations.get('hall')!]) {
    expect(getDevicesForLocation(room)).toEqual([lamp]);
  }
  // An unknown room gives an empty list and no error.
  expect(getDevicesForLocation('cellar')).toEqual([]);
});

test('a setting of the device that is being added is filed under its own capability', () => {
  const changed = vi.fn();
  const stop = listenTo({ onChangeCapability: changed }, systemActions);
  const { autoSelectDevice, getDeviceData, setDeviceCapabilityConfig, updateCapabilityConfigOnCache } =
    shared.sharedDeviceOperations();
  // No device has been selected yet, so there is no capability to file the setting under and no
  // action is raised.
  updateCapabilityConfigOnCache({ fade: 3 });
  expect(changed).not.toHaveBeenCalled();

  const lamp = entityCache.devices.get('lamp')!;
  autoSelectDevice('Lights', { data: lamp }, false);
  expect(getDeviceData()).toEqual(lamp);
  // Of the lamp's two capabilities just Light has a fade in its configuration, so the answer names
  // lamp-1 alone.
  expect(setDeviceCapabilityConfig('fade', 1)).toEqual(['lamp-1']);
  updateCapabilityConfigOnCache({ fade: 3 });
  // No capability of the lamp has a setting of this name, so nothing is raised, and one call is
  // expected in all.
  updateCapabilityConfigOnCache({ unknown: 3 });
  expect(changed.mock.calls).toMatchObject([
    [{ capabilityId: 'lamp-1', type: 'Light', config: { fade: 3 } }],
  ]);
  // The set-up before each test doesn't remove listeners; this one would go on hearing the actions
  // of later tests.
  stop?.();
});

test("a device's rules come from the cache or from the back end, without those of the home itself", async () => {
  // The action's target, lamp-0, is a capability of the lamp; this ties the rule to the device.
  const rule = (id: string, more: object = {}) =>
    ({
      id,
      rules: [{ id: 'r', actions: [{ type: 'SetState', target: '/capability/lamp-0' }] }],
      ...more,
    }) as InteractionDto;
  entityCache.scenarios.setWith([rule('cached'), rule('own', { isInternal: true })], ({ id }) => id);
  // The back end has a different rule from the cache, so the ids tell which source was used. Both
  // have an internal one that must be left out.
  vi.mocked(getAllScenarios).mockResolvedValue([rule('new'), rule('own', { isInternal: true })]);
  const { getInteractionsForDevice, getInteractionsForDeviceAsync } = shared.sharedDeviceOperations();
  expect(getInteractionsForDevice('lamp').map(({ id }) => id)).toEqual(['cached']);
  expect((await getInteractionsForDeviceAsync('lamp')).map(({ id }) => id)).toEqual(['new']);
});

test('rules are deleted with a second try each; a failure is told once all are over', async () => {
  const { deleteInteractions } = shared.sharedDeviceOperations();
  // An empty list resolves without a request.
  await deleteInteractions([]);
  expect(deleteScenario).not.toHaveBeenCalled();

  const retry = vi.fn().mockResolvedValue('');
  const final = { errorcode: 2, description: 'gone' };
  let isLastDeleted = false;
  // The answers are used up in the order of the calls. Rule 1 fails, but its error carries a retry
  // that succeeds; "gone" is not found, which counts as deleted; 2 fails without a retry; 3
  // succeeds, but a timer later.
  vi.mocked(deleteScenario)
    .mockRejectedValueOnce({ errorcode: 1, retry })
    .mockRejectedValueOnce({ errorcode: staticConfig.errorCodes.entityNotFound })
    .mockRejectedValueOnce(final)
    .mockImplementationOnce(async () => {
      await new Promise((resolve) => setTimeout(resolve));
      isLastDeleted = true;
      return '';
    });
  await expect(deleteInteractions([{ id: '1' }, { id: 'gone' }, { id: '2' }, { id: '3' }])).rejects.toBe(
    final,
  );
  expect(retry).toHaveBeenCalledExactlyOnceWith(1);
  // Had the failure of rule 2 been passed on at once, rule 3 would still be waiting for its timer
  // and the flag would be false.
  expect(isLastDeleted).toBe(true);
});
