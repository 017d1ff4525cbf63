/*
 * Sends made-up events through the real event sequencer and checks which of them settle a wait,
 * which pass it by and which reject it. Time is faked, so waits of minutes end at once. The unit
 * counts as a classic one unless a test says otherwise, which decides whether refusals are
 * listened for separately. After each test the remaining waits run into their time-outs, and the
 * shared handler registry must then be empty.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { eventHandlerRegistry } from '../events/eventHandlerRegistry.ts';
import { processMessage } from '../events/eventSequencer.ts';
import type { WebSocketEvent } from '../events/webSocketEvent.ts';
import { entityCache } from '../storage/entityCache.ts';
import { socketActions } from '../stores/actionSets.ts';
import { getAllDeviceStates } from '../transport/homeOperations.ts';
import { isShcQuorelOrVirtual } from './currentShc.ts';
import {
  waitForControllerConnectivityChanged,
  waitForDeviceDeleted,
  waitForDeviceState,
  waitForDeviceUpdated,
  waitForInteractionUpdated,
  waitForProvisioning,
  waitForShcConfigChange,
} from './eventWaiters.ts';

vi.mock('../storage/localDatabase.ts');
// With `spy: true` the real functions keep working until a test gives an answer of its own, as
// `beforeEach` does for the kind of unit.
vi.mock('./currentShc.ts', { spy: true });
vi.mock('../transport/homeOperations.ts', { spy: true });
const { errorCodes, generalStatic } = staticConfig;

beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(isShcQuorelOrVirtual).mockReturnValue(false);
});
// A settled wait can leave a sibling behind: on a classic unit the listener for refusals outlives
// a saved rule. Running all timers ends those first, while the clock is still the fake one; a
// handler found after that was never removed.
afterEach(() => {
  vi.runAllTimers();
  const left = [...eventHandlerRegistry.getHandlers().values()].flat();
  expect(left).toEqual([]);
  vi.useRealTimers();
});

const configuration = (data: object): WebSocketEvent => ({ type: 'ConfigurationChanged', data });
const state = (source: string, properties: object, data?: object): WebSocketEvent => ({
  type: 'StateChanged',
  source,
  properties,
  data,
});

// Each row holds a near miss and then the awaited event. Were the near miss accepted, the promise
// would resolve with it and `toBe` would fail. The ids '/device/dd' and '/product/Pro' show that a
// name has to match whole, not just by its beginning.
test.each<[string, () => Promise<WebSocketEvent>, WebSocketEvent, WebSocketEvent]>([
  [
    'a saved rule',
    () => waitForInteractionUpdated('i'),
    configuration({ interactions: [{ id: 'other' }] }),
    configuration({ interactions: [{ id: 'other' }, { id: 'i' }] }),
  ],
  [
    'a deleted device',
    () => waitForDeviceDeleted('d'),
    configuration({ deleted: ['/device/dd'] }),
    configuration({ deleted: ['/device/d'] }),
  ],
  [
    'an included device',
    () => waitForDeviceState('d'),
    state('/device/d', { deviceInclusionState: 'Pending' }),
    state('/device/d', { deviceInclusionState: 'Included' }),
  ],
  [
    'a provisioned product',
    () => waitForProvisioning('P'),
    state('/product/Pro', { activeOnShc: true }),
    state('/product/P', { activeOnShc: true }),
  ],
  [
    'a product whose flags are texts',
    () => waitForProvisioning('P'),
    state('/product/P', { activeOnShc: 'False' }),
    state('/product/P', { activeOnShc: 'True' }),
  ],
  [
    'a unit that is back',
    () => waitForControllerConnectivityChanged(true),
    { type: 'ControllerConnectivityChanged', properties: { isConnected: false } },
    { type: 'ControllerConnectivityChanged', properties: { isConnected: true } },
  ],
])('waits for %s', async (_what, wait, other, awaited) => {
  // The wait has to start before the events are processed, as a handler hears nothing that came
  // earlier.
  const waiting = wait();
  processMessage(other);
  processMessage(awaited);
  await expect(waiting).resolves.toBe(awaited);
});

const refusal = (entry: unknown, type = 'SaveConfigError'): WebSocketEvent => ({
  type,
  properties: { errorEntry: typeof entry === 'string' ? entry : JSON.stringify(entry) },
});

// Three waits on a classic unit: a rule refused by its id, a device refused because no more fit
// in, and a device refused by an event that can't be read.
test('a classic unit that refuses a rule or a device ends the wait at once', async () => {
  const rule = waitForInteractionUpdated('ab12');
  processMessage(refusal([{ entityType: 'Interaction', id: 'cd-34', errorCode: 'Other' }]));
  // The wait was started for 'ab12' and the event says 'ab-12': dashes make no difference. The
  // entry before it names another rule and must leave the wait open.
  processMessage(refusal([{ entityType: 'Interaction', id: 'ab-12', errorCode: 'Invalid' }]));
  await expect(rule).rejects.toEqual({ errorcode: errorCodes.invalidInteraction, description: 'Invalid' });

  const device = waitForDeviceUpdated('d');
  const full = {
    entityType: 'BaseDevice',
    id: 'x',
    errorCode: generalStatic.maximumDeviceCountReachedErrorMessage,
  };
  // The entry names device 'x', yet the wait for 'd' ends, since a full home concerns whichever
  // device is being added. It is a single record instead of a list, and it comes as
  // ConfigurationChanged, so the handler for saved configurations has to look for errors too.
  processMessage(refusal(full, 'ConfigurationChanged'));
  await expect(device).rejects.toMatchObject({
    data: { id: 'd', errorCode: full.errorCode, errorParameters: [] },
  });

  const key = waitForDeviceUpdated('d');
  const ended = vi.fn();
  // Watches the promise without awaiting it, so that the test can go on while it is open.
  key.catch(ended);
  // Somebody else's rule.
  processMessage(refusal([{ entityType: 'Interaction', id: 'cd-34', errorCode: 'Other' }]));
  // Lets outstanding promise callbacks run; without this step a wrong rejection would not have
  // reached `ended` yet.
  await vi.advanceTimersByTimeAsync(1);
  expect(ended).not.toHaveBeenCalled();
  // Text that is no JSON names no entity, so the refusal can't be put down to somebody else and
  // counts for this device.
  processMessage(refusal('{broken'));
  await expect(key).rejects.toMatchObject({
    errorcode: errorCodes.missingArgument,
    data: { errorCode: 'InvalidDeviceKey' },
  });
});

// No handler for SaveConfigError is registered on such a unit, so the refusal goes unheard and the
// wait stays open for the configuration that lists the rule.
test('on a newer unit only the configuration counts', async () => {
  vi.mocked(isShcQuorelOrVirtual).mockReturnValue(true);
  const rule = waitForInteractionUpdated('i');
  processMessage(refusal({ entityType: 'Interaction', id: 'i', errorCode: 'Invalid' }));
  const saved = configuration({ interactions: [{ id: 'i' }] });
  processMessage(saved);
  await expect(rule).resolves.toBe(saved);
});

// The cache knows no central unit here, so the event about device 'd' can't match and the time-out
// alone ends the wait.
test('a wait ends in its time-out, without a central unit too', async () => {
  const waiting = waitForShcConfigChange(15_000);
  processMessage(configuration({ devices: [{ id: 'd' }] }));
  vi.advanceTimersByTime(15_000);
  await expect(waiting).rejects.toEqual({
    errorcode: errorCodes.serviceTimeout,
    description: 'Timeout of 15000ms reached',
  });
});

test('what became of a device is asked for when its event may have got lost, but an earlier try doesn’t count', async () => {
  const inclusion = (value: string, lastChanged: string) => [
    { id: 'd', state: { deviceInclusionState: { value, lastChanged } } },
  ];
  const earlier = inclusion('InclusionFailed', '2026-01-01T10:00:00Z');
  // The cache holds the outcome of the earlier try before the wait starts, which is when
  // `waitForDeviceState` remembers it for comparison.
  entityCache.deviceConfigs.define('d', earlier[0]!.state);
  vi.mocked(getAllDeviceStates)
    .mockResolvedValueOnce(earlier)
    .mockResolvedValueOnce(inclusion('InclusionFailed', '2026-01-01T10:05:00Z'));
  const waiting = waitForDeviceState('d');
  const ended = vi.fn();
  void waiting.then(ended);
  // The first read gives the remembered record, 10:00, and is passed over. The second gives the
  // same value with 10:05, which makes it a new outcome.
  socketActions.eventsMissed();
  await vi.advanceTimersByTimeAsync(1);
  expect(ended).not.toHaveBeenCalled();
  socketActions.eventsMissed();
  await expect(waiting).resolves.toEqual({ properties: { deviceInclusionState: 'InclusionFailed' } });

  // From here each read gives the old outcome, so the wait can only fail. The expectation is
  // attached before the clock moves, so the rejection finds a listener.
  vi.mocked(getAllDeviceStates).mockResolvedValue(earlier);
  const open = expect(waitForDeviceState('d', 1000)).rejects.toMatchObject({
    errorcode: errorCodes.serviceTimeout,
  });
  await vi.advanceTimersByTimeAsync(6000);
  await open;
});
