/*
 * Drives orders from a tap to the mocked postAction and checks what is sent, sent again or
 * refused. Taps come as state requests, as actions of a plug-in's own, or inside callToTurn and
 * callToDrive. Whether an order may still be repeated is read from the isOutdated function that
 * postAction receives with it. Time is faked, so the 5000 ms limit on openings can be stepped over
 * exactly. The orders live in module state that outlasts a test.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import type { Device } from '../../records/records.ts';
import type { ActionDto } from '../../records/ruleRecords.ts';
import { noteUnread } from '../domain/unreadParts.ts';
import { entityCache } from '../storage/entityCache.ts';
import { actions } from '../stores/actionSets.ts';
import { errorHandlerRegistry } from '../transport/errorHandlerRegistry.ts';
import { postAction } from '../transport/homeOperations.ts';
import { delay } from '../transport/promiseUtils.ts';
import { getCapabilityStateWithIdByName } from './capabilityState.ts';
import { CapabilityStateStore } from './capabilityStateStore.ts';
import { callToTurn } from './doorOrders.ts';
import { callToDrive } from './orders.ts';
import { postPluginAction } from './sendOrder.ts';

vi.mock('../storage/localDatabase.ts');
vi.mock('../transport/homeOperations.ts', { spy: true });

const { errorCodes } = staticConfig;
const { LONG_TIMEOUT, SHC_QUOREL } = staticConfig.generalStatic;

const device = (id: string, capabilities: string[], type = 'Lamp'): Device => ({
  id,
  product: 'WenraDevices.ORX',
  type,
  version: '1.0',
  config: {},
  capabilities: capabilities.map((capability) => `/capability/${capability}`),
});

const store = new CapabilityStateStore();

beforeEach(() => {
  vi.useFakeTimers();
  vi.mocked(postAction).mockReset().mockResolvedValue({});
  entityCache.devices.setWith(
    [
      device('unit', [], SHC_QUOREL),
      device('lamp', ['dim', 'other', 'eye']),
      // The app hands the contact to the plug-in of the door, which finds the bolt itself.
      device('door', ['contact', 'front']),
      device('backDoor', ['back']),
    ],
    ({ id }) => id,
  );
  entityCache.deviceStates.set([
    { id: 'lamp', capabilityId: 'dim', state: [{ pending: false, stateEntity: { level: { value: 10 } } }] },
  ]);
});

afterEach(() => {
  store.reset();
  vi.useRealTimers();
});

/**
 * With byPlugin, a plug-in changes the state by itself: that is not posted, but ends what was
 * requested of this state before.
 */
const request = (value: unknown, byPlugin?: boolean) =>
  actions.capabilityStateChangeRequested(getCapabilityStateWithIdByName('lamp', 'level'), value, byPlugin);

/** By an action of a plug-in's own. */
const post = (type: string, capability = 'dim') =>
  postPluginAction({ id: type, type, target: `/capability/${capability}` });
/**
 * Tests hand callToTurn 'contact' while this posts to 'front'. They match since both belong to the
 * device 'door'.
 */
const postToBolt = (type: string) => post(type, 'front');
const postedTypes = () => vi.mocked(postAction).mock.calls.map(([{ type }]) => type);

// `repeated` lists what still holds after the taps. ArmAtNight takes the place of Arm, as both act
// on 'dim' as a whole and come from different taps. Open on 'other' and Dim on 'dim' both stay,
// since the capabilities differ, but StopRamp also ends Tilt on 'other', as a stop is meant for
// the device. StopStream ends StartStream but not SetState: an order for the picture replaces only
// its like.
test.each<[string, taps: (() => void)[], repeated: string[]]>([
  ['an alarm is armed otherwise', [() => post('Arm'), () => post('ArmAtNight')], ['ArmAtNight']],
  ['a valve that runs for a time is closed', [() => post('Run'), () => request(0)], ['SetState']],
  ['a slider is followed by another button', [() => request(50), () => post('Close')], ['Close']],
  ['a blind is stopped while it tilts', [() => post('Tilt', 'other'), () => post('StopRamp')], ['StopRamp']],
  [
    'a lamp is told two things at once',
    [() => [post('Dim'), post('Colour'), request(9)]],
    ['Dim', 'Colour', 'SetState'],
  ],
  ['another part is told something', [() => post('Open', 'other'), () => post('Dim')], ['Open', 'Dim']],
  ['a page asks something', [() => post('Arm'), () => post('GetZones')], ['Arm', 'GetZones']],
  [
    'a plug-in tells the app later how it was stopped',
    [() => post('StartRamp'), () => post('StopRamp'), () => request(10, true)],
    ['StopRamp'],
  ],
  ['a plug-in changes a state by itself', [() => request(50), () => request(0, true)], []],
  [
    "a camera's page is left, and ends its live picture",
    [() => request(0), () => post('StartStream', 'eye'), () => post('StopStream', 'eye')],
    ['SetState', 'StopStream'],
  ],
])(
  'what the home has missed is repeated only while nothing has replaced it: %s',
  async (_what, taps, repeated) => {
    const eye = {
      id: 'lamp',
      capabilityId: 'eye',
      device: '/device/lamp',
      type: 'CameraActuator',
      config: {},
    };
    void entityCache.capabilityConfigs.set([eye]);
    const sent = new Map<string, () => boolean>();
    // Never answers, so nothing is settled while isOutdated is asked. The functions are kept by
    // type, so a row must not post one type twice.
    const keep: typeof postAction = ({ type }, options) => {
      sent.set(type, options!.isOutdated!);
      return new Promise(() => {});
    };
    vi.mocked(postAction).mockImplementation(keep);
    for (const tap of taps) {
      tap();
      await vi.advanceTimersByTimeAsync(200);
    }
    const isRepeated = () => [...sent.keys()].filter((type) => !sent.get(type)!());
    expect(isRepeated()).toEqual(repeated);
    // Nobody knows what an action of a plug-in's own may open.
    await vi.advanceTimersByTimeAsync(5000);
    // The 5000 ms of longestOpening are over by now: of Dim, Colour and SetState, just SetState is
    // left.
    const isSafe = (type: string) => /^(SetState|Get|Stop)/.test(type);
    expect(isRepeated()).toEqual(repeated.filter(isSafe));
  },
);

const turnDoor = (type: string) =>
  callToTurn(type === 'Secure' ? 'lock' : 'unlock', 'dim', () => post(type)).outcome;

// If the answer to the end comes before that to the start, the home may have carried them out in
// the wrong order, and a motor would run on. So the end is sent again as soon as the start is
// answered.
test.each([
  ['StartRamp', 'StopRamp', post],
  ['Unlock', 'Lock', post],
  ['Release', 'Secure', turnDoor],
  ['Water', 'SetState', (type: string) => (type === 'Water' ? post(type) : request(0))],
  ['SetState', 'SetState', () => request(0)],
])('after "%s", "%s" is sent once more if it has come to the home first', async (start, end, order) => {
  const answers: (() => void)[] = [];
  const posted: ActionDto[] = [];
  // Answers nothing by itself: answers[n] settles the n-th of `posted`, counted from 0, so the
  // test chooses the order of the answers.
  const keep: typeof postAction = (action) => {
    posted.push(action);
    return new Promise((resolve) => answers.push(() => resolve({})));
  };
  vi.mocked(postAction).mockImplementation(keep);
  const sent = () => posted.map(({ type }) => type);
  const tap = async (type: string) => {
    void order(type);
    await vi.advanceTimersByTimeAsync(200);
  };
  const answer = async (index: number) => {
    answers[index]!();
    await vi.advanceTimersByTimeAsync(0);
  };
  await tap(start);
  await tap(end);
  await answer(1);
  expect(sent()).toEqual([start, end]);
  await answer(0);
  expect(sent()).toEqual([start, end, end]);
  expect(new Set(posted.map(({ id }) => id)).size).toBe(3);

  // Not when it was in time, when somebody has started another run, or when the phone was away in between.
  await tap(start);
  await tap(end);
  await answer(3);
  await answer(4);
  // Index 2 was the end sent again, and 3 and 4 were answered in order. This pair is 5 and 6, and
  // the next start is 7. When 5 is answered at last, a repeated end would stop the newer run 7.
  await tap(start);
  await tap(end);
  await answer(6);
  await tap(start);
  await answer(5);
  await tap(start);
  await tap(end);
  await answer(9);
  await vi.advanceTimersByTimeAsync(LONG_TIMEOUT);
  await answer(8);
  expect(sent().slice(3)).toEqual([start, end, start, end, start, start, end]);
  // Settles what is still open, such as 2 and 7. A second answer to the others does nothing.
  for (const index of answers.keys()) await answer(index);
});

// brokenPipe leaves open whether the home has heard, so the stop is repeated: two failures and a
// success make three. shcInvalidOperation is an answer, so once is enough. In the last row, Run
// replaces the stop before its third try.
test.each<[string, answer: keyof typeof errorCodes, tap: () => unknown, sent: string[]]>([
  ['a stop', 'brokenPipe', () => {}, ['StopRamp', 'StopRamp', 'StopRamp']],
  ['a stop that is refused', 'shcInvalidOperation', () => {}, ['StopRamp']],
  ['a stop before another run', 'brokenPipe', () => post('Run'), ['StopRamp', 'StopRamp', 'Run']],
])('a motor is told again to stop if nobody may have heard it: %s', async (_what, code, tap, sent) => {
  const failure = { errorcode: errorCodes[code] };
  vi.mocked(postAction).mockRejectedValueOnce(failure).mockRejectedValueOnce(failure);
  const stop = Promise.allSettled([post('StopRamp')]);
  await vi.advanceTimersByTimeAsync(200);
  await Promise.allSettled([tap()]);
  await vi.advanceTimersByTimeAsync(5000);
  await stop;
  expect(postedTypes()).toEqual(sent);
});

// noteImpulse compares the stop with the action that has set the gate going. Halt differs, so it
// remains a stop and is repeated after the lost answer. A second Impulse is the same, so
// isStopping becomes false and it is sent once.
test.each<[string, stop: string, sent: string[]]>([
  ['is told to halt until it has heard', 'Halt', ['Impulse', 'Halt', 'Halt']],
  ['gets one impulse, since the next would set it going again', 'Impulse', ['Impulse', 'Impulse']],
])('a gate whose answer to a stop is lost %s', async (_what, stop, sent) => {
  const drive = (type: string, isStopping: boolean) =>
    callToDrive('door', isStopping, () => postToBolt(type)).catch(() => {});
  await drive('Impulse', false);
  await vi.advanceTimersByTimeAsync(200);
  vi.mocked(postAction).mockRejectedValueOnce({ errorcode: errorCodes.brokenPipe });
  void drive(stop, true);
  await vi.advanceTimersByTimeAsync(5000);
  expect(postedTypes()).toEqual(sent);
});

test('an action that a plug-in names itself is not sent once more: it may open the gate that it has just closed', async () => {
  // Light is answered after Pulse, the same order of answers that has a stop sent again above. But
  // the name Pulse marks neither a lock nor a stop.
  vi.mocked(postAction).mockReturnValueOnce(delay(1000).promise.then(() => ({})));
  void post('Light');
  await vi.advanceTimersByTimeAsync(200);
  void post('Pulse');
  await vi.advanceTimersByTimeAsync(1000);
  expect(postedTypes()).toEqual(['Light', 'Pulse']);
});

test('what a plug-in posts for an order is not repeated after a newer order, or when its time is over', async () => {
  const outdated: (() => boolean)[] = [];
  vi.mocked(postAction).mockImplementation(async (_action, options) => {
    outdated.push(options!.isOutdated!);
    return {};
  });
  const told = () => outdated.map((isOutdated) => isOutdated());
  // It may post more than once, and late.
  const turn = (id: string) => async () => {
    await post('Turn', id);
    await delay(1000).promise;
    await post('Turn', id);
  };
  const unlocking = callToTurn('unlock', 'contact', turn('front'));
  void callToTurn('lock', 'back', turn('back'));
  await vi.advanceTimersByTimeAsync(2000);
  expect(told()).toEqual([false, false, false, false]);
  void callToTurn('lock', 'contact', () => post('Turn', 'front'));
  // 0 and 2 were posted to unlock the door, and the new order to lock it replaces them. 1 and 3
  // belong to backDoor, and 4 to the new order.
  expect(told()).toEqual([true, false, true, false, false]);
  expect(unlocking.isFollowed()).toBe(true);

  const alone = callToTurn('unlock', 'contact', () => post('Turn', 'front'));
  // Once this has settled, the order has left doorOrders. The two posts below stand on their own,
  // end after 5000 ms and don't count as a newer order in isFollowed.
  await alone.outcome;
  await post('Turn', 'front');
  // It may tell the door something else, such as to be quieter.
  await post('Turn', 'contact');
  await vi.advanceTimersByTimeAsync(5000);
  // Only an order to lock never runs out of time.
  expect(told()).toEqual([true, false, true, false, true, true, true, true]);
  expect(alone.isFollowed()).toBe(false);

  // Another plug-in requests a state.
  void callToTurn('unlock', 'dim', async () => request(100));
  // A requested state has no such end elsewhere, but as a step of an order to unlock it runs out
  // with that order.
  expect(told().at(-1)).toBe(false);
  await vi.advanceTimersByTimeAsync(5000);
  expect(told().at(-1)).toBe(true);
});

// The plug-in posts `action` after `wait` ms and Beep 5000 ms later. Lock follows 2000 ms after
// `lockedAt`. In the first row Beep comes when the order has just run out, but passes as the next
// step of an opening that was in time. In the third, the order to lock at 2000 has replaced it, so
// Beep is refused. With a wait of 7000, the first post is late whatever its name.
test.each([
  ['at once', 0, 15_000, ['Unlock', 'Beep', 'Lock']],
  ['at once, by an action of another name', 0, 15_000, ['Open', 'Beep', 'Lock'], 'Open'],
  ['at once, but takes no second step after the door was locked again', 0, 2000, ['Unlock', 'Lock']],
  ['after the door was locked again', 3000, 2000, ['Lock']],
  ['when its time is over', 7000, 15_000, ['Lock']],
  ['when its time is over, by an action of another name', 7000, 15_000, ['Lock'], 'Open'],
])(
  'a plug-in that asks for something first unlocks no door late: %s',
  async (_when, wait, lockedAt, sent, action = 'Unlock') => {
    const unlock = async () => {
      await delay(wait).promise;
      await postToBolt(action);
      await delay(5000).promise;
      await postToBolt('Beep');
    };
    callToTurn('unlock', 'contact', unlock).outcome.catch(() => {});
    await vi.advanceTimersByTimeAsync(lockedAt);
    void callToTurn('lock', 'contact', () => delay(2000).promise.then(() => postToBolt('Lock')));
    await vi.advanceTimersByTimeAsync(15_000);
    expect(postedTypes()).toEqual(sent);
  },
);

type Post = (type: string) => Promise<unknown>;

test.each<[string, lock: (post: Post) => void]>([
  ['an action', (post) => void post('Secure')],
  ['a state', () => request(true)],
])('a door has not obeyed if %s is refused, also where its plug-in returns nothing', async (_what, lock) => {
  const refusal = { errorcode: staticConfig.errorCodes.shcInvalidOperation };
  vi.mocked(postAction).mockRejectedValueOnce(refusal);
  // Swallows the refusal, as a plug-in may. callToTurn still learns of it from the promise noted
  // in the answers of the order.
  const postOnly = (type: string) => post(type).catch(() => {});
  await expect(callToTurn('lock', 'dim', () => lock(postOnly)).outcome).rejects.toBe(refusal);
});

test('a door has not obeyed either if its plug-in orders nothing while the states of the home are unread', async () => {
  const lock = () => callToTurn('lock', 'dim', () => {}).outcome;
  await lock();
  noteUnread('capabilityStates', true);
  // The flag is shared by the tests, so it is taken back even if an expectation fails.
  onTestFinished(() => noteUnread('capabilityStates', false));
  await expect(lock()).rejects.toThrow('missing');
  // It may need no state, or no order through the app.
  await callToTurn('lock', 'dim', () => void post('Lock')).outcome;
  await callToTurn('lock', 'dim', async () => 'locked').outcome;
});

// The first action is answered after 7000 ms, past the 5000 of the order. A question leaves
// isYetToUnlock true, so Open cannot pass as a next step. After Wake it is false, but a type with
// "Unlock" in it never passes as one.
test.each<[string, turn: (post: Post) => Promise<unknown>, outcome: string, first?: string]>([
  ['an action', (post) => post('Unlock'), 'rejected'],
  ['an action that follows any other', (post) => post('Unlock'), 'rejected', 'Wake'],
  ['an action of another name', (post) => post('Open'), 'rejected'],
  // Whoever requests one is told nothing: the value rolls back.
  ['a state', async () => request(false), 'fulfilled'],
])(
  'a plug-in that asks a slow door by an action of its own unlocks it no later either, by %s',
  async (_what, turn, outcome, first = 'GetPinLockState') => {
    vi.mocked(postAction).mockImplementation(() => delay(7000).promise.then(() => ({})));
    const unlock = () => post(first).then(() => turn(post));
    const outcomes = Promise.allSettled([callToTurn('unlock', 'dim', unlock).outcome]);
    await vi.advanceTimersByTimeAsync(15_000);
    expect(postedTypes()).toEqual([first]);
    expect((await outcomes)[0].status).toBe(outcome);
  },
);

test('a door with a camera opens no later where a live picture is renewed meanwhile', async () => {
  const unlock = () => delay(7000).promise.then(() => post('Open'));
  const refusal = expect(callToTurn('unlock', 'dim', unlock).outcome).rejects.toThrow('too late');
  // Counts as a question, so isYetToUnlock stays true. Else Open would pass as a next step.
  void post('TakeSnapshot');
  await vi.advanceTimersByTimeAsync(7000);
  await refusal;
});

test('a slow door that is still asked something for an order to unlock can be locked, and stays so', async () => {
  vi.mocked(postAction).mockImplementation(() => delay(7000).promise.then(() => ({})));
  const unlock = () => post('GetPinLockState').then(() => post('Open'));
  const refusal = expect(callToTurn('unlock', 'dim', unlock).outcome).rejects.toThrow('too late');
  // The order to unlock has run out by now, but Lock is an ending, which checkTime lets through at
  // any time. Open is refused at 7000 ms.
  await vi.advanceTimersByTimeAsync(6000);
  // The first one comes from a button of the plug-in's own, such as "Lock again" in an alarm.
  void post('Lock');
  void callToTurn('lock', 'dim', () => post('Lock'));
  await vi.advanceTimersByTimeAsync(15_000);
  await refusal;
  expect(postedTypes()).toEqual(['GetPinLockState', 'Lock', 'Lock']);
});

test('an order to unlock that comes late is not taken for the next step after what an order to lock has posted', async () => {
  // Close comes at 2000 ms while both orders run, so it could be of either, and isYetToUnlock
  // stays true. That is why Open is refused at 7000.
  void callToTurn('lock', 'contact', () => delay(2000).promise.then(() => postToBolt('Close')));
  const open = () => delay(7000).promise.then(() => postToBolt('Open'));
  const refusal = expect(callToTurn('unlock', 'contact', open).outcome).rejects.toThrow('too late');
  await vi.advanceTimersByTimeAsync(7000);
  await refusal;
  expect(postedTypes()).toEqual(['Close']);
});

type Turn = 'lock' | 'unlock';

// The former order still waits for its answer at 6000 ms. The first of `types` is posted at once,
// while doorOrders holds the new order alone, so the former cannot get it refused. Beep comes with
// both in the list: after Unlock it passes as a next step, and in the last row because the newest
// order to unlock is still in time.
test.each<[former: Turn, first: string, turn: Turn, types: string[]]>([
  ['lock', 'Lock', 'lock', ['Lock', 'Beep']],
  ['unlock', 'Unlock', 'lock', ['Close', 'Beep']],
  ['unlock', 'GetPinLockState', 'lock', ['Close']],
  ['unlock', 'GetPinLockState', 'unlock', ['Open', 'Beep']],
])(
  'while an order to %s has no answer to "%s", one to %s is carried out: %s. So is "Lock again" in an alarm',
  async (former, first, turn, types) => {
    vi.mocked(postAction)
      .mockReturnValueOnce(delay(30_000).promise.then(() => ({})))
      .mockResolvedValue({});
    const postAll = async () => {
      for (const type of types) await postToBolt(type);
    };
    void callToTurn(former, 'contact', () => postToBolt(first));
    await vi.advanceTimersByTimeAsync(6000);
    await callToTurn(turn, 'contact', postAll).outcome;
    await postToBolt('Lock');
    expect(postedTypes()).toEqual([first, ...types, 'Lock']);
    const isOutdated = vi.mocked(postAction).mock.lastCall![1]!.isOutdated!;
    expect(isOutdated()).toBe(false);
    void callToTurn('lock', 'contact', async () => {});
    expect(isOutdated()).toBe(true);
    // Lets the former order get its answer and leave doorOrders before the next test.
    await vi.advanceTimersByTimeAsync(30_000);
  },
);

test.each([
  ['the app', false],
  ['a plug-in', true],
])('a command that the unit has missed is not repeated after a newer one of %s', async (_who, byPlugin) => {
  const { controllerOffline } = staticConfig.errorCodes;
  const sent: unknown[] = [];
  let reaches = false;
  // Drops the prepared answer, so the real postAction runs, down to the stubbed fetch.
  vi.mocked(postAction).mockReset();
  vi.stubGlobal('fetch', async (_url: string, { body }: RequestInit) => {
    sent.push(JSON.parse(body as string).params.level.value);
    return reaches ? Response.json({}) : Response.json({ errorcode: controllerOffline }, { status: 500 });
  });
  // Tries again 5000 ms after each failure: 80 goes out at 0 and at 5000, and would at 10000.
  errorHandlerRegistry.withHandler(controllerOffline, async ({ retry }) => {
    await delay(5000).promise;
    return retry(controllerOffline);
  });
  request(80);
  await vi.advanceTimersByTimeAsync(5000);
  expect(sent).toEqual([80, 80]);
  reaches = true;
  request(0, byPlugin);
  await vi.advanceTimersByTimeAsync(60_000);
  // The new value ends the order of 80, so its next try is not made. From the app, 0 is sent; from
  // a plug-in, it is not.
  expect(sent).toEqual(byPlugin ? [80, 80] : [80, 80, 0]);
  errorHandlerRegistry.withoutHandler(controllerOffline);
});
