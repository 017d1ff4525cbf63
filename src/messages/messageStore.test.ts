/*
 * Sends messages through the processing functions into real stores and checks what the user would
 * be offered, with requests spied and time faked. A listener on `actions` writes each offer and
 * withdrawal into `raised`, so a test can compare their order as plain strings. Offers wait for a
 * timer, which is why tests run the timers before they look. Before each test the message and
 * indicator stores are emptied, one plug-in with two templates is put in place and the
 * dictionaries are built from it. The devices in entityCache are left as they are, so a test whose
 * result depends on them has to set them.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { errorCodes } from '../config/errorCodes.ts';
import { generalStatic } from '../config/generalStatic.ts';
import { noteUnread } from '../data/domain/unreadParts.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import {
  deleteAllMessages,
  getAllCapabilityStatesByDevice,
  getAllMessages,
  postAction,
  postWriteAction,
  putMessage,
} from '../data/transport/homeOperations.ts';
import { log } from '../log/log.ts';
import type { MessageButton, MessageRecord } from '../records/messageRecord.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { Device, Message, RawPlugin } from '../records/records.ts';
import { TakeOverStore } from '../shell/takeOverStore.ts';
import { IndicatorStore } from './indicatorStore.ts';
import { doAction } from './messageHelpers.ts';
import {
  askMessages,
  createMessageDictionaries,
  getMessages,
  processMessageAndUpdateStores,
  takeMessages,
} from './messageProcessing.ts';
import { MessageStore } from './messageStore.ts';
import { getMessageText } from './messageText.ts';

vi.mock('../data/storage/localDatabase.ts');
// With `spy: true` the real functions stay in place and their calls are recorded, until a test
// gives them another answer.
vi.mock('../data/transport/homeOperations.ts', { spy: true });
vi.useFakeTimers();

const messages = new MessageStore();
const indicators = new IndicatorStore();
registerStore('message', messages);
registerStore('application', new Store(() => ({ statesLoaded: true })) as never);

const raised: string[] = [];
listenTo(
  {
    // A take-over comes as a bare string or as an object with an id. Both end up in one form, such
    // as 'takeover m1' or 'takeover DeviceNotSwitched'.
    onNewTakeOver: (takeOver: string | { id: string }) =>
      raised.push(`takeover ${typeof takeOver === 'string' ? takeOver : takeOver.id}`),
    onNewNotification: ({ message }: { message: Message }) => raised.push(`notice ${message.id}`),
    onDeleteTakeOver: (id: string) => raised.push(`no takeover ${id}`),
    onDeleteNotification: (id: string) => raised.push(`no notice ${id}`),
    onShcUpdateCanceled: () => raised.push('no update'),
  },
  actions,
);

/**
 * The template is found by namespace and the last part of the type: 'Lamps.ORX' and
 * '/message/Fire' give the key 'Lamps.ORX-Fire'. Without `class: 'Alert'` a message is no alarm,
 * so one that has no template is dropped.
 */
const message = (id: string, type: string, more: Partial<Message> = {}): Message => ({
  id,
  type: `/message/${type}`,
  namespace: 'Lamps.ORX',
  read: false,
  timestamp: '2026-01-05T08:00:00.000Z',
  devices: ['/device/d1'],
  ...more,
});

const unit = { id: 'unit', type: generalStatic.SHC_QUOREL, product: 'core.ORX', version: '1.0', config: {} };

beforeEach(async () => {
  // getMessages returns at once when there is no serial number, so the loads below depend on this
  // one.
  vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue('7');
  vi.clearAllTimers();
  // Emptied in place, because the listener keeps writing into this same array.
  raised.length = 0;
  messages.reset();
  indicators.reset();
  entityCache.plugins.set([
    {
      id: 'Lamps',
      version: '1',
      type: 'device',
      content: '',
      ProductType: 'Lamps.ORX',
      localization: { en: { FireTitle: 'Fire in {Room}!' }, de: { FireTitle: 'Feuer in {Room}!' } },
      Messages: {
        Fire: { Title: 'FireTitle', TakeOver: 'Security', Icon: 'fire' },
        Battery: { Icon: 'battery' },
      },
    },
  ]);
  // Messages are joined with the dictionary, not with the plug-ins themselves. A test that
  // replaces the plug-ins has to call this again if their templates are to count.
  createMessageDictionaries();
});

test('an unread message is offered as its template says, marks its device and is withdrawn when read', () => {
  processMessageAndUpdateStores(message('m1', 'Fire'));
  processMessageAndUpdateStores(message('m2', 'Battery'));
  processMessageAndUpdateStores(message('m3', 'Battery', { read: true }));
  vi.runAllTimers();
  // Fire has TakeOver and fills the screen, Battery becomes a notice. m3 was read already, so it
  // is not offered, yet it marks its device like m2.
  expect(raised).toEqual(['takeover m1', 'notice m2']);
  expect(indicators.state.indicators.d1?.map((record) => record.message.id)).toEqual(['m2', 'm3']);

  raised.length = 0;
  actions.markMessageAsRead('m1');
  // The second mark changes nothing, so only one withdrawal may follow.
  actions.markMessageAsRead('m1');
  actions.deleteMessage('m2');
  actions.deleteMessage('m3');
  vi.runAllTimers();
  expect(raised).toEqual(['no takeover m1', 'no notice m2', 'no notice m3']);
  expect(indicators.state.indicators).toEqual({});
  expect(messages.state.messages.map((record) => record.message.read)).toEqual([true]);
});

test('the mark on a device knows when its message was read', async () => {
  void entityCache.devices.set({ unit });
  onTestFinished(() => void entityCache.devices.set({}));
  for (const id of ['m1', 'm2']) processMessageAndUpdateStores(message(id, 'Battery'));
  // Counts in the indicator store, not in the message store: its records have to follow when a
  // message is read after its mark was set.
  const countRead = () => indicators.state.indicators.d1!.filter((record) => record.message.read).length;
  actions.markMessageAsRead('m1');
  expect(countRead()).toBe(1);
  vi.mocked(postWriteAction).mockResolvedValue({} as never);
  actions.markAllMessagesAsRead();
  await vi.runAllTimersAsync();
  expect(countRead()).toBe(2);
});

test('all alarms of one batch are shown, and all are withdrawn when they were read elsewhere', async () => {
  const takeOver = new TakeOverStore();
  // No timer runs between the three, so their offers fall due together and none may push out
  // another.
  for (const id of ['m1', 'm2', 'm3']) processMessageAndUpdateStores(message(id, 'Fire'));
  await vi.runAllTimersAsync();
  expect(takeOver.state.takeovers.map(({ id }) => id)).toEqual(['m1', 'm2', 'm3']);
  for (const id of ['m1', 'm2', 'm3']) actions.markMessageAsRead(id);
  await vi.runAllTimersAsync();
  expect(takeOver.state.takeovers).toEqual([]);
});

test('a new load drops the marks of messages deleted meanwhile, and keeps a message that came during it', async () => {
  for (const id of ['gone', 'stays']) processMessageAndUpdateStores(message(id, 'Battery'));
  // 'new' arrives after the known messages were noted, so it counts as newer than the answer and
  // is kept, behind those of the answer. 'gone' has not changed since then and is missing from the
  // answer, so it is deleted together with its mark.
  vi.mocked(getAllMessages).mockImplementation(async () => {
    processMessageAndUpdateStores(message('new', 'Battery'));
    return [message('stays', 'Battery')];
  });
  await getMessages();
  const ids = (records: { message: Message }[] = []) => records.map((record) => record.message.id);
  expect(ids(messages.state.messages)).toEqual(['stays', 'new']);
  expect(ids(indicators.state.indicators.d1)).toEqual(['stays', 'new']);
});

test('what a tap does while a load asks for the messages stands', async () => {
  for (const id of ['read', 'deleted', 'alarm']) processMessageAndUpdateStores(message(id, 'Fire'));
  await vi.runAllTimersAsync();
  raised.length = 0;
  // Keeps putMessage unanswered until the load is over: the home has not yet confirmed the mark on
  // 'alarm', and still the alarm must not come up again.
  const told = Promise.withResolvers<string>();
  vi.mocked(putMessage).mockReturnValue(told.promise);
  // The answer calls all three unread, as they were before the taps. 'read' and 'deleted' have
  // changed in the store since the question, so the store's side wins for both.
  vi.mocked(getAllMessages).mockImplementation(async () => {
    actions.markMessageAsRead('read');
    actions.deleteMessage('deleted');
    doAction(
      { Name: 'Ok' },
      messages.state.messages.find((record) => record.message.id === 'alarm')!,
    );
    return ['read', 'deleted', 'alarm'].map((id) => message(id, 'Fire'));
  });
  await getMessages();
  await vi.runAllTimersAsync();
  expect(raised.filter((each) => each.startsWith('takeover'))).toEqual([]);
  told.resolve('');
  await vi.runAllTimersAsync();
  const all = messages.state.messages.map((record) => [record.message.id, record.message.read]);
  expect(Object.fromEntries(all)).toEqual({ read: true, alarm: true });
});

test.each([
  ['was read on another phone goes', true, ['takeover m1', 'no takeover m1']],
  // Offered again, it is there already.
  ['nobody has read stays', false, ['takeover m1', 'takeover m1']],
])('an alarm that %s with the loaded messages', async (_, read, expected) => {
  // Gives the first 'takeover m1' of both expectations. The load then offers each unread message
  // again, and withdraws the one that comes as read.
  processMessageAndUpdateStores(message('m1', 'Fire'));
  await vi.runAllTimersAsync();
  vi.mocked(getAllMessages).mockResolvedValue([message('m1', 'Fire', { read })]);
  await getMessages();
  await vi.runAllTimersAsync();
  expect(raised).toEqual(expected);
});

test.each([
  ['got lost', errorCodes.serviceUnavailable, []],
  ['was refused', errorCodes.accessNotAllowed, ['takeover m1']],
])('a closed alarm whose mark %s', async (_, errorcode, offered) => {
  processMessageAndUpdateStores(message('m1', 'Fire'));
  await vi.runAllTimersAsync();
  // Only the first attempt fails. A lost mark is kept and sent again after the next load, where it
  // succeeds; a refused one is given up.
  vi.mocked(putMessage).mockReset().mockRejectedValueOnce({ errorcode }).mockResolvedValue('');
  vi.mocked(getAllMessages).mockImplementation(async () => [message('m1', 'Fire')]);
  doAction({ Name: 'Ok' }, messages.state.messages[0]!);
  await vi.runAllTimersAsync();
  raised.length = 0;
  // As after a new start.
  messages.reset();
  await getMessages();
  await vi.runAllTimersAsync();
  expect(raised.filter((each) => each.startsWith('takeover'))).toEqual(offered);
  // No offer means that the repeated mark has arrived. After a refusal the alarm is back and
  // unread.
  expect(messages.state.messages[0]!.message.read).toBe(offered.length === 0);
  // Holds for both: the lost mark has been delivered, and the refused one is not kept for later.
  expect(entityCache.readMessages.all()).toEqual([]);
});

test('a switch that the message names is tapped, and only a command that was taken marks it as read', async () => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  const id = 'd1';
  const type = generalStatic.SHC_QUOREL;
  void entityCache.devices.set({ d1: { id, type, product: 'core.ORX', version: '1.0', config: {} } });
  const state = () => [{ pending: false, targetValue: true, stateEntity: { On: { value: true } } }];
  // Both switches of the device are on, so only the capability named in the message can tell that
  // 'right' is meant.
  entityCache.deviceStates.set(
    ['left', 'right'].map((capabilityId) => ({ id, capabilityId, state: state() })),
  );
  vi.mocked(putMessage).mockReset().mockResolvedValue('');
  vi.mocked(postAction)
    .mockRejectedValueOnce({ errorcode: errorCodes.accessNotAllowed })
    .mockResolvedValue({} as never);
  processMessageAndUpdateStores(message('m1', 'Fire', { capabilities: ['/capability/right'] }));
  await vi.runAllTimersAsync();
  // In the first round the command is refused: the alarm goes at the tap, the failure is told and
  // the alarm returns. In the second it is taken, and the alarm is withdrawn once at the tap and
  // once more as it is marked as read.
  for (const expected of [
    ['no takeover m1', 'takeover DeviceNotSwitched', 'takeover m1'],
    ['no takeover m1', 'no takeover m1'],
  ]) {
    raised.length = 0;
    // Checked at the start of each round. In the second it proves that the refused command has not
    // marked the message.
    expect(putMessage).not.toHaveBeenCalled();
    doAction({ Name: 'Off', StateName: 'On', StateValue: false }, messages.state.messages[0]!);
    // Just 1 ms: running all timers would carry the clock beyond the five seconds that are
    // measured below.
    await vi.advanceTimersByTimeAsync(1);
    expect(raised).toEqual(expected);
    expect(vi.mocked(postAction).mock.lastCall![0].target).toBe('/capability/right');
  }
  expect(putMessage).toHaveBeenCalledOnce();
  // It may be the door at which somebody has rung.
  const isOutdated = vi.mocked(postAction).mock.lastCall![1]!.isOutdated!;
  expect(isOutdated()).toBe(false);
  // Together with the 1 ms of the loop, 5001 ms have passed since the second tap.
  await vi.advanceTimersByTimeAsync(5000);
  expect(isOutdated()).toBe(true);
});

/**
 * The trace of an order that failed: the alarm goes at the tap, the failure is told, the alarm
 * comes back.
 */
const told = ['no takeover m1', 'takeover DeviceNotSwitched', 'takeover m1'];

test('whoever opens a door whose states are still on their way hears after five seconds that it stays shut', async () => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  // This question stays open and no states are cached, so the command cannot learn what it needs,
  // and only the time limit can end the wait.
  vi.mocked(getAllCapabilityStatesByDevice).mockReturnValue(new Promise(() => {}));
  void entityCache.devices.set({ d1: { ...unit, id: 'd1' } });
  entityCache.deviceStates.set([]);
  processMessageAndUpdateStores(message('m1', 'Fire'));
  await vi.runAllTimersAsync();
  raised.length = 0;
  doAction({ Name: 'Open', StateName: 'On', StateValue: true }, messages.state.messages[0]!);
  await vi.advanceTimersByTimeAsync(5001);
  expect(raised).toEqual(told);
});

/**
 * Nobody knows whether the order was carried out, so the user is told so instead of hearing that
 * it failed. The alarm comes back here, too.
 */
const unsure = ['no takeover m1', 'takeover DeviceNotConfirmed', 'takeover m1'];
const putAway = ['no takeover m1', 'no takeover m1'];

// The last column is DoNotMarkMessageAsRead. With it the alarm is not withdrawn at the tap, so the
// expected trace is `told` without its first entry. A promise that resolves is not enough for
// success: 'UnexpectedFailure' counts like a refusal.
test.each<[string, MessageButton['OnAction'], string[], boolean?]>([
  ['returns nothing', () => {}, putAway],
  [
    'throws at once',
    () => {
      throw new Error('The plug-in failed');
    },
    told,
  ],
  ['has its order carried out', async () => ({ resultCode: 'Success' }), putAway],
  ['has its order refused', () => Promise.reject(new Error('refused')), told],
  ['meets a door that does not obey', async () => ({ resultCode: 'UnexpectedFailure' }), told],
  ['never hears of its order', () => new Promise(() => {}), unsure],
  [
    'hears of its order from a gateway alone',
    () => Promise.reject({ errorcode: errorCodes.brokenPipe }),
    unsure,
  ],
  ['lets it stand, and fails', () => Promise.reject(new Error('refused')), told.slice(1), true],
])('a plug-in’s button of an alarm that %s', async (_, OnAction, expected, DoNotMarkMessageAsRead) => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  vi.spyOn(log, 'error').mockImplementation(() => {});
  vi.mocked(putMessage).mockReset().mockResolvedValue('');
  processMessageAndUpdateStores(message('m1', 'Fire'));
  await vi.runAllTimersAsync();
  raised.length = 0;
  doAction({ Name: 'Lock', OnAction, DoNotMarkMessageAsRead }, messages.state.messages[0]!);
  // Runs the time limit, too, which is what ends the case whose promise stays open.
  await vi.runAllTimersAsync();
  expect(raised).toEqual(expected);
  // Compares the array itself, not its content. A new row that shall end as read has to use
  // `putAway`, not a copy of it.
  expect(messages.state.messages[0]!.message.read).toBe(expected === putAway);
});

test('whoever opens the door after the third ring has answered all of them, and no other bell', async () => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  vi.mocked(putMessage).mockReset().mockResolvedValue('');
  // The minute orders the rings. 'third' at 08:03 answers 'first' and 'second' of the same device.
  // 'later' came at 08:04 and 'back' belongs to d2, so both stay.
  const ring = (id: string, minute: number, more: Partial<Message> = {}) =>
    message(id, 'Fire', { timestamp: `2026-01-05T08:0${minute}:00.000Z`, ...more });
  const back = { devices: ['/device/d2'] };
  // After a load they have any order.
  const rings = [
    ring('third', 3),
    ring('later', 4),
    ring('first', 1),
    ring('back', 2, back),
    ring('second', 2),
  ];
  rings.forEach(processMessageAndUpdateStores);
  const takeOver = new TakeOverStore();
  const waiting = async () => {
    await vi.runAllTimersAsync();
    return takeOver.state.takeovers.map(({ id }) => id);
  };
  await waiting();
  const OnAction = vi.fn().mockRejectedValueOnce(new Error('refused'));
  // Entry 0 is 'third', the first one processed: the store keeps them here in the order in which
  // they came.
  const answer = () => doAction({ Name: 'Open', OnAction }, messages.state.messages[0]!);
  answer();
  // The tap has taken away all three rings of the door. After the refusal only 'third' returns,
  // behind the error, and nothing has been marked as read.
  expect(await waiting()).toEqual(['later', 'back', 'DeviceNotSwitched', 'third']);
  expect(putMessage).not.toHaveBeenCalled();
  answer();
  expect(await waiting()).toEqual(['later', 'back', 'DeviceNotSwitched']);
  const unread = messages.state.messages.filter((record) => !record.message.read);
  expect(unread.map((record) => record.message.id)).toEqual(['later', 'back']);
});

test('a message that names a capability alone finds the texts of its device', async () => {
  onTestFinished(() => void entityCache.devices.set({}));
  const valve = { ...unit, id: 'valve', type: 'Valve', capabilities: ['/capability/flow'] };
  void entityCache.devices.set({ unit, valve });
  const CustomMessages = (Title: string) => ({ Leak: { Title, TakeOver: true } });
  // Both products get templates for both device types. m1 finds its valve through the capability
  // and takes 'Lamps.ORX-Valve-Leak'. For m2 the namespace is core.ORX, so the unit is asked
  // before the valve, and the text of the unit wins although the valve has one, too.
  entityCache.plugins.set(
    ['Lamps.ORX', 'core.ORX'].map((ProductType) => ({
      id: ProductType,
      ProductType,
      localization: { en: { Leak: 'The valve leaks', Unit: 'The unit is wet' } },
      SupportedDevices: [
        { DeviceUid: 'Lamps.ORX.Valve.1.0', CustomMessages: CustomMessages('Leak') },
        { DeviceUid: `core.ORX.${unit.type}.1.0`, CustomMessages: CustomMessages('Unit') },
      ],
    })) as unknown as PluginRecord[],
  );
  createMessageDictionaries();
  const more = { devices: undefined, capabilities: ['/capability/flow'] };
  processMessageAndUpdateStores(message('m1', 'Leak', more));
  processMessageAndUpdateStores(message('m2', 'Leak', { ...more, namespace: 'core.ORX' }));
  const titles = messages.state.messages.map((record) => getMessageText(record, 'Title'));
  expect(titles).toEqual(['The valve leaks', 'The unit is wet']);
});

test('before the first plug-ins are here an alarm is told with what it has', async () => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  entityCache.plugins.set([]);
  // Clears the templates built before the test.
  createMessageDictionaries();
  processMessageAndUpdateStores(message('m1', 'SmokeDetected', { class: 'Alert' }));
  processMessageAndUpdateStores(message('m2', 'Battery'));
  // A low battery can wait for its texts even as an alert, so without a template it is left out
  // like m2, which is no alert.
  processMessageAndUpdateStores(message('m3', 'DeviceLowBattery', { class: 'Alert' }));
  vi.runAllTimers();
  expect(raised).toEqual(['takeover m1']);
  expect(getMessageText(messages.state.messages[0]!, 'Body')).toMatch(/^Smoke detected \(/);
});

test('an alarm is not said to come from a removed device while the home is not loaded', () => {
  void entityCache.devices.set({});
  // The template of Fire is there, but with no devices at all the home counts as not loaded, and
  // the general warning is shown instead.
  processMessageAndUpdateStores(message('m1', 'Fire', { class: 'Alert' }));
  expect(getMessageText(messages.state.messages[0]!, 'Title')).toBe('Warning from your home');
  // One device is enough for the home to count as loaded, though it is not the d1 that the message
  // names.
  void entityCache.devices.set({ d2: { id: 'd2', type: 'Lamp', config: {} } as Device });
  processMessageAndUpdateStores(message('m2', 'Fire', { class: 'Alert' }));
  void entityCache.devices.undefine('d2');
  expect(getMessageText(messages.state.messages[1]!, 'Title')).toMatch(/^Fire/);
});

test.each([
  ['the load', getMessages],
  ['the look after a load that has failed to read them', async () => takeMessages(await askMessages())],
])(
  'what was taken for an alarm beside a slow load becomes the notice that it is with %s',
  async (_, read) => {
    onTestFinished(() => void entityCache.devices.set({}));
    void entityCache.devices.set({});
    // Without devices both count as alarms without texts, although 'Battery' has a template that
    // makes it a mere notice.
    const sent = [message('m1', 'Battery', { class: 'Alert' }), message('m2', 'Fire', { class: 'Alert' })];
    vi.mocked(getAllMessages).mockResolvedValue(sent);
    const takeOver = new TakeOverStore();
    await getMessages();
    await vi.runAllTimersAsync();
    expect(takeOver.state.takeovers.map(({ id }) => id)).toEqual(['m1', 'm2']);

    void entityCache.devices.set({ d1: { id: 'd1', type: 'Lamp', config: {} } as Device });
    raised.length = 0;
    await read();
    await vi.runAllTimersAsync();
    expect(takeOver.state.takeovers.map(({ id }) => id)).toEqual(['m2']);
    expect(getMessageText(takeOver.state.takeovers[0]!.message as MessageRecord, 'Title')).toMatch(/^Fire/);
    expect(raised).toContain('notice m1');
    // The mark of m1. A second entry would mean that its earlier record was joined by the new one
    // instead of being replaced.
    expect(indicators.state.indicators.d1).toHaveLength(1);
  },
);

test('an alarm is told, too, when only the plug-in of its device has not come', () => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  const alarm = { class: 'Alert', namespace: 'Smoke.ORX' };
  void entityCache.devices.set({ d1: { id: 'd1', type: 'Detector', config: {} } as Device });
  // d1 is known but no plug-in has its product, so the alarm is told without texts.
  processMessageAndUpdateStores(message('m1', 'SmokeDetected', alarm));
  // Its device is not in a list that counts as up to date, so it is taken for a removed one and
  // the message is dropped.
  processMessageAndUpdateStores(message('m2', 'SmokeDetected', { ...alarm, devices: ['/device/removed'] }));
  // Another plug-in of the same product is here.
  entityCache.plugins.set([{ id: 'Lamps', ProductType: 'Smoke.ORX' } as PluginRecord]);
  // The product is here now, no plug-in is faulty and none is outstanding, so the type is simply
  // unknown and the message is dropped.
  processMessageAndUpdateStores(message('m3', 'Unheard', alarm));
  // This one is here, too, but its script has failed.
  void entityCache.rawPlugins.set([{ id: 'Smoke', type: 'device' } as RawPlugin]);
  // Names a plug-in that is missing from entityCache.plugins, so the texts may still be in it.
  // From here on unknown alarms are told again, also those that name no device.
  void entityCache.pluginMetadata.set({ Smoke: { type: 'device', versions: {} } });
  processMessageAndUpdateStores(message('m4', 'SmokeDetected', alarm));
  processMessageAndUpdateStores(message('m5', 'Burglary', { ...alarm, devices: undefined }));
  processMessageAndUpdateStores(message('m6', 'Burglary', { ...alarm, devices: [] }));
  entityCache.pluginMetadata.unload();
  entityCache.rawPlugins.unload();
  entityCache.plugins.set([]);
  void entityCache.devices.undefine('d1');
  vi.runAllTimers();
  expect(messages.state.messages.map(({ message: { id } }) => id).toSorted()).toEqual([
    'm1',
    'm4',
    'm5',
    'm6',
  ]);
  expect(raised).toContain('takeover m1');
});

test('an alarm of a new device stays when the home opens with the list of an earlier day', async () => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  onTestFinished(() => {
    noteUnread('devices', false);
    void entityCache.devices.set({});
  });
  void entityCache.devices.set({});
  const alarm = { class: 'Alert', namespace: 'Smoke.ORX', devices: ['/device/new'] };
  vi.mocked(getAllMessages).mockResolvedValue([message('m1', 'SmokeDetected', alarm)]);
  const takeOver = new TakeOverStore();
  const shown = async () => {
    await getMessages();
    await vi.runAllTimersAsync();
    return takeOver.state.takeovers.map(({ id }) => id);
  };
  expect(await shown()).toEqual(['m1']);
  void entityCache.devices.set({ d1: { id: 'd1', type: 'Lamp', config: {} } as Device });
  // The list is not the current one, so a device missing from it may be new rather than removed,
  // and its alarm stays.
  noteUnread('devices', true);
  expect(await shown()).toEqual(['m1']);
  // It has been removed.
  noteUnread('devices', false);
  // With a current list the device counts as removed. The load then leaves the message out, and
  // its take-over goes with it.
  expect(await shown()).toEqual([]);
});

// The first two rows leave no template for the alarm. The last two give one that lacks either its
// metadata or its texts. All four have to end in the general warning.
test.each([
  { Messages: {} },
  { Messages: { SmokeDetected: { Title: 'T' } }, ProductType: undefined },
  { Messages: { SmokeDetected: {} }, localization: { en: { A: 'A' } } },
  { Messages: { SmokeDetected: { Title: 'T', TakeOver: true } }, localization: {} },
])('an alarm whose plug-in has lost its texts is told with what it has: %j', async (plugin) => {
  // Needed for the test to mean anything: without devices each row would pass as an alarm of a
  // home that is not loaded yet.
  void entityCache.devices.set({ d1: { id: 'd1', type: 'Detector', config: {} } as Device });
  entityCache.plugins.set([
    { id: 'Lamps', ProductType: 'Lamps.ORX', ...plugin },
    // A sound one for the same product.
    {
      id: 'More',
      ProductType: 'Lamps.ORX',
      Messages: { Battery: { Icon: 'battery' } },
      localization: { en: {} },
    },
  ] as PluginRecord[]);
  createMessageDictionaries();
  processMessageAndUpdateStores(message('m1', 'SmokeDetected', { class: 'Alert' }));
  void entityCache.devices.undefine('d1');
  expect(getMessageText(messages.state.messages[0]!, 'Title')).toBe('Warning from your home');
});

test('a message that the account left behind at its sign-out is not shown to the next one', () => {
  processMessageAndUpdateStores(message('m1', 'Fire'));
  // The offer still waits for its timer here. The reset has to cancel it, or it would come up for
  // the next user.
  messages.reset();
  vi.runAllTimers();
  expect(raised).toEqual([]);
});

test('all messages go once the home has deleted them, none when it refuses', async () => {
  vi.spyOn(log, 'error').mockImplementation(() => {});
  processMessageAndUpdateStores(message('m1', 'Fire'));
  vi.mocked(deleteAllMessages).mockRejectedValueOnce({ errorcode: 1 }).mockResolvedValueOnce('');
  // The number of messages left after each try: the refused one leaves m1, the accepted one leaves
  // nothing.
  for (const left of [1, 0]) {
    actions.deleteAllMessages();
    await vi.runAllTimersAsync();
    expect(messages.state.messages).toHaveLength(left);
  }
});

test('an update that the unit has given up ends, also when the message came during a pause', () => {
  // The message has no template and is not listed, but the update is ended before the template is
  // looked for. No timer is needed for it.
  takeMessages({ known: [], messages: [message('m1', 'ShcUpdateCanceled')] });
  expect(raised).toEqual(['no update']);
});

test('a message without template is left out with a warning', () => {
  const warn = vi.spyOn(log, 'warn').mockImplementation(() => {});
  processMessageAndUpdateStores(message('m1', 'Unheard'));
  expect(messages.state.messages).toEqual([]);
  expect(warn).toHaveBeenCalledWith('This message type Unheard of Lamps.ORX do not have metadata ');
});

test('what a message brings along is text, not markup', () => {
  // The property fills the place of {Room} in the title. Its angle brackets have to be escaped on
  // the way, so that the tag is shown as letters.
  processMessageAndUpdateStores(
    message('m9', 'Fire', { properties: { room: '<img src=x onerror=alert(1)>' } }),
  );
  const text = getMessageText(messages.state.messages[0]!, 'Title');
  expect(text).toContain('Fire in &lt;img');
});
