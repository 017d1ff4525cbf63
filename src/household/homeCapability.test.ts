/*
 * Runs the real household models and cache against a mocked back end and a mocked local database.
 * The tests fill the cache, read or change something through members, state, config or setup, and
 * compare the recorded back-end calls with what the models show. Many changes are sent only after
 * the current task, so the tests let pending work run before they look at the calls. Answers that
 * are refused, late or lost are set up in the test that needs them, on top of the defaults made
 * before each test.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { deInitialize } from '../data/domain/deInitialisation.ts';
import { waitForHomeSetupConfigChange } from '../data/domain/eventWaiters.ts';
import { HomeStore } from '../data/homeStores/homeStore.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import * as backEnd from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { log } from '../log/log.ts';
import { setCurrentPhone } from '../phone/currentPhone.ts';
import type { Home, HomeSetupAnswers, StateMap } from '../records/records.ts';
import { homeCapability } from './homeCapability.ts';
import { createIntermediate, createUpdateDto } from './homeSetupDto.ts';
import { noAnswers } from './welcomeScreenStore.ts';

vi.mock('../data/storage/localDatabase.ts');
// With the spy option the real functions stay in place but are recorded, until a test or the
// set-up below gives them another answer.
vi.mock('../data/transport/accountOperations.ts', { spy: true });
vi.mock('../data/domain/eventWaiters.ts', { spy: true });

new HomeStore();
const { members, state, config, setup } = homeCapability;
/**
 * Wraps plain values as the cache holds them: { active: false } becomes { active: { value: false }
 * }.
 */
const states = (values: Record<string, unknown>): StateMap =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, { value }]));
/**
 * Takes the last argument of each call, so it works whether or not an id comes before the state
 * item. The result is pairs such as ['mode', 'Auto'], in the order of sending.
 */
const written = (write: { mock: { calls: any[][] } }) =>
  write.mock.calls.map((call) => call.at(-1)).map(({ name, constant }) => [name, constant.value]);
/**
 * A timer task runs after the queued promise callbacks, so chains that wait for nothing else are
 * through by then. It needs a real setTimeout and would hang if that were faked.
 */
const settled = () => new Promise((resolve) => setTimeout(resolve));
const phone = setCurrentPhone({ id: '', model: '', serial: '', version: '' });

beforeEach(async () => {
  // The phone object is shared by the tests, and one of them empties its id and model, so both are
  // filled again here.
  Object.assign(phone, { id: 'phone', model: 'Nordlicht' });
  for (const level of ['warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  // Written with capitals, unlike the member's account 'anna.berg', so finding the own member
  // depends on ignoring case.
  vi.spyOn(Credentials, 'accountName', 'get').mockReturnValue('Anna.Berg');
  vi.spyOn(Credentials, 'permissionHex', 'get').mockReturnValue(staticConfig.generalStatic.fullOwner);
  await entityCache.open('Anna.Berg');
  void entityCache.homeMembers.set([
    { id: 'ben', config: { accountName: 'ben.berg', name: 'Ben', presenceDeviceId: 'of ben' } },
    { id: 'anna', config: { accountName: 'anna.berg', name: 'Anna', presenceDeviceId: 'of anna' } },
  ]);
  entityCache.memberStates.set({
    anna: states({ active: false, memberLocation: 4, direction: 'Departing' }),
  });
  // The device id equals that of the current phone, which makes Anna's the paired one; Ben's has
  // empty fields.
  const paired = { deviceId: 'phone', clientId: 'c', deviceInfo: 'Nordlicht', pairedSince: '2025-05-02' };
  const free = { deviceId: '', clientId: '', deviceInfo: '', pairedSince: '' };
  const device = (id: string, of: object) => ({ id, product: 'p', type: 't', version: '1', config: of });
  void entityCache.devices.set({ 'of ben': device('of ben', free), 'of anna': device('of anna', paired) });
  // The setting "other" is unknown to the config model and must survive its writes.
  void entityCache.home.set({ id: 'home', config: { resetTimeForDay: '06:00', other: 1 } });
  const { putHome, putHomeSetup, putHomeState, putMemberState, pairDevice, unpairDevice } = backEnd;
  for (const write of [putHome, putHomeSetup, putHomeState, putMemberState, pairDevice, unpairDevice]) {
    vi.mocked(write as () => Promise<unknown>).mockResolvedValue('');
  }
  // By default there is no fresh set-up to be had, so a change builds on the cached record. Tests
  // that need a newer one queue their own answers.
  vi.mocked(backEnd.getHomeSetup).mockRejectedValue({});
  vi.mocked(backEnd.setMemberActive).mockResolvedValue('');
  vi.mocked(waitForHomeSetupConfigChange).mockResolvedValue({ type: '' });
});

test('what is set of a member is read back at once and sent after the task, each state once', async () => {
  const { state: anna } = members.self!;
  expect([anna.active, anna.location, anna.direction]).toEqual([false, 4, 'exit']);
  anna.toggle();
  anna.location = 1;
  anna.direction = 'enter';
  expect([anna.active, anna.location, anna.direction]).toEqual([true, 1, 'enter']);
  // Nothing may go out within the same task, although the new values can already be read.
  expect(backEnd.putMemberState).not.toHaveBeenCalled();
  await settled();
  const sent = [
    ['active', true],
    ['memberLocation', 1],
    ['direction', 'Approaching'],
  ];
  expect(written(vi.mocked(backEnd.putMemberState))).toEqual(sent);
  // A direction outside the known ones reads as undefined and is sent as 'Unknown'. The three
  // earlier states are not sent a second time.
  anna.direction = 'foo' as never;
  expect(anna.direction).toBeUndefined();
  await settled();
  expect(written(vi.mocked(backEnd.putMemberState))).toEqual([...sent, ['direction', 'Unknown']]);
});

test('a refused presence is sent once more, and its last failure is told', async () => {
  // The first refusal brings its own retry function, which is called with the refusal's code 7. It
  // fails with 8, and that later error is the one the caller must get.
  const retry = vi.fn(() => Promise.reject({ errorcode: 8 }));
  vi.mocked(backEnd.putHomeState).mockRejectedValueOnce({ errorcode: 7, retry });
  await expect(state.setPresence('nobody')).rejects.toEqual({ errorcode: 8 });
  expect(retry.mock.calls).toEqual([[7]]);
  // Drops the calls of the refused choice but keeps the default answer. The next choices also show
  // that a failed one does not block the queue.
  vi.mocked(backEnd.putHomeState).mockClear();
  await state.setPresence('somebody');
  await state.setPresence('auto');
  expect(written(vi.mocked(backEnd.putHomeState))).toEqual([
    ['somebodyAtHome', 'Yes'],
    ['mode', 'Set'],
    ['mode', 'Auto'],
  ]);
});

test('a presence that the busy home takes late does not undo the next one', async () => {
  const busy = Promise.withResolvers<string>();
  // Only the first write, somebodyAtHome, hangs. The mode goes out beside it, but the choice as a
  // whole stays open, so 'auto' has to wait.
  vi.mocked(backEnd.putHomeState).mockReturnValueOnce(busy.promise);
  const choices = [state.setPresence('nobody'), state.setPresence('auto')];
  await settled();
  expect(written(vi.mocked(backEnd.putHomeState))).toEqual([
    ['somebodyAtHome', 'No'],
    ['mode', 'Set'],
  ]);
  busy.resolve('');
  await Promise.all(choices);
  // Had 'auto' been sent at once, the late answer could have left the home on 'Set'. The last
  // write must be the last choice.
  expect(written(vi.mocked(backEnd.putHomeState)).at(-1)).toEqual(['mode', 'Auto']);
});

test('a presence that has waited behind another for an hour is not sent any more', async () => {
  // Only the date is faked, because settled() still needs the real setTimeout.
  vi.useFakeTimers({ toFake: ['Date'] });
  const hanging = Promise.withResolvers<string>();
  vi.mocked(backEnd.putHomeState).mockReturnValueOnce(hanging.promise);
  const former = state.setPresence('auto');
  const next = state.setPresence('nobody');
  await settled();
  // The waiting choice took its deadline when it was made, so moving the clock by an hour puts it
  // past that. The former one was already sent and still succeeds.
  vi.setSystemTime(Date.now() + 3_600_000);
  hanging.resolve('');
  await former;
  await expect(next).rejects.toThrow();
  expect(written(vi.mocked(backEnd.putHomeState))).toEqual([['mode', 'Auto']]);
  vi.useRealTimers();
});

// A logical device is looked up by its capability id, and the answer carries the id of the config:
// 'capability' leads to 'door', while 'door' itself finds nothing. Unknown members and unknown
// entity types give undefined as well.
test.each([
  ['Member', 'anna', { type: 'member', deviceId: 'of anna', name: 'Anna' }],
  ['LogicalDevice', 'capability', { type: 'capability', deviceId: 'door', name: 'Front door' }],
  ['LogicalDevice', 'door', undefined],
  ['Member', 'gone', undefined],
  ['Weather', 'anna', undefined],
])('the last activity of a %s "%s"', (triggerEntityType, triggerEntityId, expected) => {
  void entityCache.capabilityConfigs.set([
    {
      id: 'door',
      capabilityId: 'capability',
      device: '/device/door',
      type: '',
      config: { name: 'Front door' },
    },
  ]);
  entityCache.homeStates.set(states({ triggerEntityType, triggerEntityId }));
  expect(state.lastActivity).toEqual(expected && { ...expected, id: triggerEntityId });
});

test('the settings of the home are sent together, in a new record', async () => {
  const before = entityCache.home.get();
  vi.mocked(backEnd.getHome).mockResolvedValue({ id: 'home', config: { timeOfDay: 'Night', other: 1 } });
  // Both changes fall in one task, before the first write starts. That write therefore takes both,
  // and the second finds nothing left to send.
  config.dayResetTime = '07:00';
  config.nightResetTime = '23:00';
  expect(config.dayResetTime).toBe('07:00');
  await settled();
  // timeOfDay comes from the freshly read home, not from the cache, so a change the home made by
  // itself is kept.
  const changed = { resetTimeForDay: '07:00', resetTimeForNight: '23:00', timeOfDay: 'Night', other: 1 };
  expect(vi.mocked(backEnd.putHome).mock.calls).toEqual([[{ id: 'home', config: changed }]]);
  // The record read earlier must not be altered in place: it still says 06:00.
  expect(before!.config.resetTimeForDay).toBe('06:00');

  const told = vi.fn();
  const stopListening = listenTo(
    { onNewTakeOver: told, onSetHome: (home: Home) => void entityCache.home.set(home) },
    actions,
    systemActions,
  );
  // After the refusal the edit is dropped and the home is read again, so the shown time goes from
  // 08:00 back to 07:00 and one message appears.
  vi.mocked(backEnd.putHome).mockRejectedValueOnce({ errorcode: staticConfig.errorCodes.accessNotAllowed });
  vi.mocked(backEnd.getHome).mockResolvedValue({ id: 'home', config: changed });
  config.dayResetTime = '08:00';
  await settled();
  expect(config.dayResetTime).toBe('07:00');
  expect(told.mock.calls).toEqual([['HomeSetupNotSaved']]);

  // The next one to sign in has changed nothing.
  vi.mocked(backEnd.putHome).mockImplementationOnce(async () => {
    // The sign-out happens while the write is under way. Its failure must not be told to the next
    // user, so the count of messages stays at one.
    Credentials.setCredentials();
    throw new Error('Signed out');
  });
  config.dayResetTime = '09:00';
  await settled();
  expect(told).toHaveBeenCalledOnce();
  stopListening();
});

/** A back end that keeps what it gets, and announces it, once each answer is let go. */
function slowHome() {
  let home = entityCache.home.get()!;
  const answers: (() => void)[] = [];
  const answer = () => new Promise<void>((resolve) => answers.push(resolve));
  vi.mocked(backEnd.getHome).mockImplementation(async () => {
    // Remembers the home as it was when asked: a put that lands before the answer is let go does
    // not show in it.
    const asked = home;
    await answer();
    return asked;
  });
  vi.mocked(backEnd.putHome).mockImplementation(async (next) => {
    await answer();
    home = next;
    void entityCache.home.set(next);
    return '';
  });
  return {
    stored: () => [home.config.resetTimeForDay, home.config.resetTimeForNight],
    async next() {
      // Lets go the oldest open request, then gives the code time to make its next one. With none
      // open, the turn does nothing.
      answers.shift()?.();
      await settled();
    },
  };
}
const shown = () => [config.dayResetTime, config.nightResetTime];

test('a setting that is still on its way stands when the next ones are sent, and they stay on the screen', async () => {
  const home = slowHome();
  config.dayResetTime = '07:00';
  // Lets the first write start with 07:00 alone; the two later changes then meet it halfway.
  await settled();
  config.nightResetTime = '23:00';
  await settled();
  config.dayResetTime = '08:00';
  for (let answers = 0; answers < 6; answers++) {
    await home.next();
    // Once the first put is through, the home announces 07:00 and no night time. The unsent edits
    // must cover that, so the screen never falls back.
    expect(shown()).toEqual(['08:00', '23:00']);
  }
  expect(home.stored()).toEqual(['08:00', '23:00']);
});

test('a setting waits half a minute for the former one, then both go together', async () => {
  vi.useFakeTimers();
  // Registered at once, so that real timers return even when an expectation fails.
  onTestFinished(() => void vi.useRealTimers());
  vi.mocked(backEnd.getHome).mockResolvedValue(entityCache.home.get()!);
  vi.mocked(backEnd.putHome).mockReturnValueOnce(new Promise(() => {}));
  config.dayResetTime = '07:00';
  await vi.advanceTimersByTimeAsync(1000);
  config.nightResetTime = '23:00';
  // At 29 seconds the unanswered first put still holds back the second write. Two more seconds
  // pass the half minute, and 07:00 goes along again because it was never confirmed.
  await vi.advanceTimersByTimeAsync(28_000);
  expect(backEnd.putHome).toHaveBeenCalledOnce();
  await vi.advanceTimersByTimeAsync(2000);
  expect(vi.mocked(backEnd.putHome).mock.lastCall![0].config).toMatchObject({
    resetTimeForDay: '07:00',
    resetTimeForNight: '23:00',
  });
});

test('nothing is sent of a user who has signed out meanwhile, when the next one has a home, too', async () => {
  const home = slowHome();
  config.dayResetTime = '07:00';
  await settled();
  config.nightResetTime = '23:00';
  // The first write is still waiting for its read of the home. When that answer comes, the user
  // check stops the put, and the second write finds the edits emptied.
  Credentials.setCredentials();
  deInitialize();
  await entityCache.open('Next.One');
  void entityCache.home.set({ id: 'next', config: {} });
  for (let answers = 0; answers < 4; answers++) await home.next();
  expect(backEnd.putHome).not.toHaveBeenCalled();
});

test('only the own phone can be paired and unpaired', async () => {
  const [ben, anna] = members.all.map(({ device }) => device);
  // An empty pairedSince is read as undefined.
  expect([ben!.paired, ben!.pairable, ben!.info.pairedSince]).toEqual([false, false, undefined]);
  expect([anna!.pairable, anna!.isCurrentPhoneThePairedDevice]).toEqual([true, true]);
  await expect(ben!.pair()).rejects.toThrow('Can only pair owner');
  await expect(ben!.unpair()).rejects.toThrow('Can only pair owner');
  expect(backEnd.pairDevice).not.toHaveBeenCalled();
  expect(backEnd.unpairDevice).not.toHaveBeenCalled();

  await anna!.pair();
  expect(backEnd.pairDevice).toHaveBeenCalledWith({ deviceId: 'phone', deviceInfo: 'Nordlicht' });
  vi.spyOn(Credentials, 'permissionHex', 'get').mockReturnValue('00000F01');
  await anna!.unpair();
  expect(vi.mocked(backEnd.setMemberActive).mock.calls).toEqual([['anna', true]]);

  // Until the phone is ready.
  Object.assign(phone, { id: '', model: '' });
  expect(anna!.pairable).toBe(false);
  await expect(anna!.pair()).rejects.toThrow('Not a mobile phone');
});

/**
 * Numbers occur both as text and as numbers, and the latitude 0 and the floors 0 must not be taken
 * for missing.
 */
const stored = {
  name: 'Home',
  geoLocation: '0,13.4',
  numberOfPersons: '3',
  numberOfFloors: 0,
  livingArea: 132,
  /** Somebody else's. */
  heating: null,
};

test('the home set-up: nothing is sent without a change, and nothing kept without a confirmation', async () => {
  void entityCache.homeSetup.set({ id: 'setup', config: { ...stored, numberOfPersons: 3 } });
  await setup.update(setup.current);
  expect(backEnd.putHomeSetup).not.toHaveBeenCalled();

  const { accessNotAllowed, serviceTimeout } = staticConfig.errorCodes;
  vi.mocked(backEnd.putHomeSetup).mockRejectedValueOnce({ errorcode: accessNotAllowed });
  // An area of 0 is a real value and is sent, while a location with only a latitude is written as
  // an empty text.
  expect(await setup.update({ ...setup.current, area: 0, location: { lat: 52 } })).toBe(false);
  const config = { ...stored, numberOfPersons: 3, livingArea: 0, geoLocation: '' };
  expect(backEnd.putHomeSetup).toHaveBeenCalledWith({ id: 'setup', config });
  expect(setup.current.area).toBe(132);

  // Right after a pause the phone doesn't know yet what another one has changed. Then the event gets lost.
  vi.mocked(waitForHomeSetupConfigChange).mockRejectedValueOnce({ errorcode: serviceTimeout });
  // The first answer is the record to build on, with 4 persons set elsewhere; the second confirms
  // the change in place of the lost event. Its '0' has to count as the 0 that was sent.
  vi.mocked(backEnd.getHomeSetup)
    .mockResolvedValueOnce({ id: 'setup', config: { ...stored, numberOfPersons: 4 } })
    .mockResolvedValueOnce({ id: 'setup', config: { ...config, numberOfPersons: 4, livingArea: '0' } });
  expect(await setup.update({ ...setup.current, area: 0, location: { lat: 52 } })).toBe(true);
  expect(setup.current).toMatchObject({ area: 0, persons: 4 });
});

test('the home set-up as it is read', async () => {
  const address = { text: '', postCode: undefined, country: undefined };
  void entityCache.homeSetup.set({ id: 'setup', config: stored });
  expect(setup.current).toMatchObject({ location: { lat: 0, lng: 13.4 }, address, persons: 3, floors: 0 });
  await entityCache.homeSetup.clear();
  expect(setup.current).toMatchObject({ location: undefined, address, persons: undefined });
  // Without a stored record there is nothing to change, so the update sends nothing.
  await setup.update({ ...setup.current, persons: 2 });
  expect(backEnd.putHomeSetup).not.toHaveBeenCalled();
});

test('each answer about the home is stored, comes back, and is not in the way of the next ones', async () => {
  // Required makes the compiler ask for a value here as soon as the type gets another answer.
  const answers: Required<HomeSetupAnswers> = {
    geoLocation: { lat: 52.5, lng: 13.4 },
    postCode: '10115',
    country: 'DE',
    householdType: 'House',
    numberOfPersons: 3,
    numberOfFloors: 2,
    livingArea: 132,
  };
  void entityCache.homeSetup.set({ id: 'setup', config: {} });
  await setup.update(createUpdateDto(answers));
  // Plays the home's announcement: what was sent becomes the cached record, from which the answers
  // are read back.
  void entityCache.homeSetup.set(vi.mocked(backEnd.putHomeSetup).mock.lastCall![0]);
  expect(createIntermediate()).toEqual(answers);
  // toEqual ignores undefined properties, so this holds only if noAnswers() names each answer and
  // sets it to undefined. One left out would keep its value and fail here.
  expect({ ...answers, ...noAnswers() }).toEqual({});
});
