/*
 * Draws the message list and the message detail page in a browser and checks them against a real
 * MessageStore. One store serves the whole module: tests feed it through its load method or
 * through actions, and the drawn page follows its changes. Requests to the home are recorded by
 * spies, so marking as read is checked by the calls of putMessage as well as by the state. The
 * hooks set the answers before a test, and afterwards take the page away and empty the store, so
 * that messages do not pass from one test to the next.
 */
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { DevicePluginStore } from '../data/homeStores/devicesStore.ts';
import { LocationsStore } from '../data/homeStores/locationsStore.ts';
import { ScenarioPluginStore } from '../data/homeStores/scenariosStore.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import { putMessage } from '../data/transport/homeOperations.ts';
import { clearDrawing, draw, drawPage } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { MessageButton, MessageRecord } from '../records/messageRecord.ts';
import type { Message } from '../records/records.ts';
import { inside } from '../shell/routes/screens.ts';
import { MessageDetailPage } from './messageDetailPage.tsx';
import { MessageListPage } from './messageListPage.tsx';
import { MessageStore } from './messageStore.ts';
import { NotificationStore } from './notificationStore.ts';

vi.mock('../data/transport/homeOperations.ts', { spy: true });

const store = new MessageStore();
registerStore('message', store);
registerStore('devices', new DevicePluginStore());
registerStore('locations', new LocationsStore());
registerStore('scenarios', new ScenarioPluginStore());
registerStore('application', new Store(() => ({ language: 'en', statesLoaded: true })) as never);

const hour = 3_600_000;
/**
 * A negative number gives a time ahead: ago(-1) is an hour from now, and ago(-2) is later still.
 */
const ago = (hours: number) => new Date(Date.now() - hours * hour).toISOString();

/**
 * Title, Body and the button names are keys into the texts of `en`, so the record 'a' is shown as
 * 'News a'. `given` is spread last and overrides the defaults, among them unread and one hour old.
 */
const record = (id: string, given: Partial<Message> = {}, Actions?: MessageButton[]): MessageRecord => ({
  metaData: { Title: 'Title', Body: 'Body', Actions },
  localisation: {
    en: {
      Title: `News ${id}`,
      Body: '<b>It</b> is <span data-link="x">here</span>',
      Go: 'Go',
      Hidden: 'Hidden',
    },
  },
  devices: [],
  capabilities: [],
  message: { id, type: 'T', read: false, timestamp: ago(1), ...given },
});

const goBack = vi.fn();
beforeEach(() => {
  vi.spyOn(NavigationHistoryCache, 'goBack').mockImplementation(goBack);
  // The reset also forgets the calls of the last test, which `marked` would otherwise still list.
  vi.mocked(putMessage).mockReset().mockResolvedValue('');
});
afterEach(() => {
  // The page goes first: to a detail page, a store emptied beneath it would look like a deleted
  // message.
  clearDrawing();
  store.reset();
  goBack.mockReset();
});

const rows = () => page.getByRole('link').elements();
const marked = () => vi.mocked(putMessage).mock.calls.map(([, id]) => id);

test('the list holds what the window shows, newest first, and takes in what comes', async () => {
  draw(<MessageListPage />);
  await expect.element(page.getByRole('progressbar')).toBeVisible();
  const old = Array.from({ length: 60 }, (_, index) =>
    record(`old ${index}`, { read: true, timestamp: ago(99) }),
  );
  // The same hour, written otherwise.
  const first = record('first', { class: 'Alert', timestamp: ago(-1).replace('Z', '+00:00') });
  store.onLoadMessages([...old, first]);
  await expect.poll(() => rows().length).toBeGreaterThan(10);
  // 60 old messages and 'first' make 61. Fewer rows show that the list draws the part in view, not
  // the whole.
  expect(rows().length).toBeLessThan(61);
  expect(rows()[0]!.textContent).toMatch(/^News first.*It is here.*Unread Warning$/);
  expect(rows()[0]!.querySelector('[data-link]')).toBeNull();

  actions.markMessageAsRead('first');
  actions.newMessage(record('newest', { timestamp: ago(-2) }));
  await expect.poll(() => rows()[0]!.textContent).toMatch(/^News newest.*Unread$/);
  // The capital R matters: 'Unread' ends in a small 'read' and would not match. This row ended in
  // 'Unread Warning' before, so the warning has to go with the reading.
  expect(rows()[1]!.textContent).toMatch(/Read$/);
  store.onLoadMessages([]);
  systemActions.pause();
  // Gives what the pause sets off time to reach the page. Without the wait, the text could be
  // found before anything had changed.
  await new Promise((resolve) => setTimeout(resolve, 20));
  await expect.element(page.getByText('No messages yet')).toBeVisible();
});

test('what the list has shown is not announced after it, but what comes while it rests is', () => {
  const notification = new NotificationStore();
  onTestFinished(() => notification.reset());
  const waiting = () => notification.state.notifications.map(({ message }) => message.id);
  const rest = drawPage(<MessageListPage />);
  actions.newNotification(record('seen'));
  // From here on the page rests but stays drawn, so the second notification reaches a list that
  // nobody sees.
  rest(true);
  expect(waiting()).toEqual([]);
  actions.newNotification(record('unseen'));
  clearDrawing();
  expect(waiting()).toEqual(['unseen']);
});

test('the list names a device as it is called now', async () => {
  const named = { ...record('a'), devices: ['lamp'] };
  named.localisation!['en']!['Title'] = '{DeviceName} is hot';
  store.onLoadMessages([named]);
  draw(<MessageListPage />);
  // The message is loaded once. The first round adds its device and the second renames it, so the
  // title has to be filled in as it is drawn.
  for (const name of ['Lamp', 'Sun']) {
    systemActions.addOrUpdateDevice({ id: 'lamp', config: { name } } as never);
    await expect.element(page.getByText(`${name} is hot`)).toBeVisible();
  }
});

test.each([
  ['read', true],
  ['a warning', false],
])('the date goes to the next line before a title is cut: %s', async (_, read) => {
  const long = record('a', { class: 'Alert', read, timestamp: ago(99) });
  long.localisation!['en']!['Title'] = 'The heating needs water';
  store.onLoadMessages([long]);
  draw(
    <div style={{ width: 300 }}>
      <MessageListPage />
    </div>,
  );
  await expect.element(page.getByText('The heating needs water')).toBeVisible();
  const [title, date] = ['h3', 'time'].map((tag) => document.querySelector(`.message_title > ${tag}`)!);
  // Equal widths mean that nothing of the title overflows its box.
  expect(title!.scrollWidth).toBe(title!.clientWidth);
  expect(date!.getBoundingClientRect().top).toBeGreaterThan(title!.getBoundingClientRect().top + 9);
});

test('what came today has its day beside it from midnight on', async () => {
  const evening = Date.UTC(2026, 4, 7, 23, 58);
  // The clock must be held before `ago` is called: one hour before 23:58 gives 22:58 of the same
  // day. setTimeout stays real.
  vi.useFakeTimers({ now: evening, toFake: ['Date', 'setInterval', 'clearInterval'] });
  onTestFinished(() => void vi.useRealTimers());
  store.onLoadMessages([record('a', { timestamp: ago(1) })]);
  draw(<MessageListPage />);
  const time = () => document.querySelector('time')?.textContent;
  await expect.poll(time).toMatch(/^\d\d:58$/);
  vi.advanceTimersByTime(3 * 60_000);
  await expect.poll(time).toMatch(/^May 7/);
});

test('a message is marked as read once, whenever it comes, and the page goes with it', async () => {
  const Screen = await inside.MessageDetailPage!();
  const redraw = draw(<Screen params={{ messageId: 'a' }} />);
  expect(marked()).toEqual([]);
  store.onLoadMessages([record('a'), record('b')]);
  await expect.element(page.getByRole('heading', { name: 'News a' })).toBeVisible();
  await expect.poll(() => store.state.messages[0]!.message.read).toBe(true);
  redraw(<Screen params={{ messageId: 'b' }} />);
  await expect.poll(() => store.state.messages[1]!.message.read).toBe(true);
  expect(marked()).toEqual(['a', 'b']);

  actions.deleteMessage('b');
  // One more change in which the message is still missing: the page must not go back a second
  // time.
  store.setState({});
  await expect.poll(() => goBack.mock.calls.length).toBe(1);
});

test.each<[string, () => unknown]>([
  ['are read again', () => store.onLoadMessages([record('a')])],
  ['cannot be read for half a minute', () => vi.advanceTimersByTime(30_000)],
])('after a pause, the address of an unknown message leads to the others when they %s', async (_, pass) => {
  // With shouldAdvanceTime the faked timers also run on with real time, so the page works as usual
  // until the half minute is skipped.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'], shouldAdvanceTime: true });
  onTestFinished(() => void vi.useRealTimers());
  store.onLoadMessages([record('a')]);
  // The list is now that of before the pause. A message missing from it may have come since, so
  // the page has to wait with its progress bar.
  systemActions.pause();
  const goInto = vi.spyOn(NavigationHistoryCache, 'goInto').mockReturnValue();
  draw(<MessageDetailPage params={{ messageId: 'gone' }} />);
  await expect.element(page.getByRole('progressbar')).toBeVisible();
  expect(goInto).not.toHaveBeenCalled();
  pass();
  await expect.poll(() => goInto.mock.calls).toEqual([['/messages']]);
  expect(marked()).toEqual([]);
});

test('a button does its work, and a mark that the back end refuses is none', async () => {
  vi.mocked(putMessage).mockRejectedValue({ errorcode: 1 });
  const OnAction = vi.fn();
  const buttons = [
    { Name: 'Hidden', ShowActionInMessageCentre: false },
    { Name: 'Go', OnAction },
  ];
  store.onLoadMessages([record('a', {}, buttons)]);
  draw(<MessageDetailPage params={{ messageId: 'a' }} />);
  await page.getByRole('button', { name: 'Go' }).click();
  expect(OnAction.mock.calls).toEqual([[expect.objectContaining({ type: 'T', devices: [] }), true]]);
  // One call comes from opening the page and one from the button. Both are refused, so the message
  // stays unread.
  await expect.poll(marked).toEqual(['a', 'a']);
  expect(store.state.messages[0]!.message.read).toBe(false);
  await expect.element(page.getByRole('button', { name: 'Hidden' })).not.toBeInTheDocument();
});
