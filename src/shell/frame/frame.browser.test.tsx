/*
 * Draws the frame around the pages in a real browser and drives it as the app does, by actions and
 * stores: notices and alarms, banners, the side menu, scrolling and the overlay for a restart. The
 * stores are registered once, before the first of them is asked for, and are shared by all tests.
 * The hooks therefore put three of them back around each test, while other state, such as the
 * application store and the hash of the address, carries over. Tests of timing use fake timers or
 * set the time of the animations instead of waiting.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { actions, pluginActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { deviceSettingsTracker } from '../../devices/deviceSettingsChanges.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import type { MessageButton, MessageRecord } from '../../records/messageRecord.ts';
import { yieldToAlarm } from '../../signIn/inAppBrowserFlows.ts';
import { ShcOfflineModal } from '../../ui/dialogs/shcOfflineModal.tsx';
import { UnsavedChangesModal } from '../../ui/dialogs/unsavedChangesModal.tsx';
import { ChangeTracker } from '../../ui/pages/changeTracker.ts';
import { MenuButton } from '../../ui/pages/menuButton.tsx';
import { FullbleedContainer, MainContentFrame, WizardHeader } from '../../ui/pages/pageElements.tsx';
import { storeRegistration } from '../storeRegistration.ts';
import { MenuPageShell } from './menuPageShell.tsx';
import { NotificationBanner } from './notificationBanner.tsx';
import { PageArea } from './pageArea.tsx';
import { PageLayers } from './pageLayers.tsx';
import { ShcUpdateOverlay } from './shcUpdateOverlay.tsx';
import { SideMenu } from './sideMenu.tsx';
import { TakeoverOverlay } from './takeoverOverlay.tsx';

// The functions stay the real ones, but their calls are recorded, so that a test can ask for those
// of `yieldToAlarm`.
vi.mock('../../signIn/inAppBrowserFlows.ts', { spy: true });

storeRegistration();
const { SHORT_TIMEOUT } = staticConfig.generalStatic;
const button = (name: string) => page.getByRole('button', { name });

beforeEach(() => getStore('notification').setState({ visible: true, notifications: [] }));
// Fake timers must not outlive their test, even one that failed halfway. The drawing goes before
// the stores are reset, so nothing drawn has to react to that.
afterEach(() => {
  vi.useRealTimers();
  clearDrawing();
  getStore('takeOver').reset();
  getStore('toolTip').reset();
});

const opened = vi.fn();
/**
 * `Title`, `Body` and the name of the button are keys into the localisation. The title contains
 * the id, so that a test can find the dialog of one message among several. Each call builds new
 * objects, which a test may change freely.
 */
function message(id: string, messageClass = 'Message'): MessageRecord {
  return {
    metaData: { Title: 'title', Body: 'body', Actions: [{ Name: 'look', OnAction: opened }] },
    localisation: { en: { title: `Message ${id}`, body: 'Something happened', look: 'Have a look' } },
    devices: [],
    capabilities: [],
    message: { id, class: messageClass, read: true, timestamp: '2026-05-01T10:00:00Z' } as never,
  };
}

test('keys reach nothing that lies hidden below the header or the main button; a finger reaches what fades out there', async () => {
  const names = Array.from({ length: 30 }, (_, index) => `Row ${index}`);
  draw(
    <div className="main-container">
      <PageArea path="/rows">
        <FullbleedContainer buttonText="Continue">
          <WizardHeader title="Rows" progress="40%" />
          {names.map((name) => (
            <button key={name} type="button" className="button_square">
              {name}
            </button>
          ))}
        </FullbleedContainer>
      </PageArea>
    </div>,
  );
  // The focus makes the browser scroll the row into view. Then the points one pixel inside its
  // upper and lower edge are probed: if either belongs to another element, part of the row is
  // covered.
  const hidden = (name: string): boolean => {
    const element = page.getByRole('button', { name, exact: true }).element() as HTMLElement;
    element.focus();
    const { left, top, bottom } = element.getBoundingClientRect();
    return [top + 1, bottom - 1].some((y) => document.elementFromPoint(left + 20, y) !== element);
  };
  expect(names.filter(hidden)).toEqual([]);
  // Going down, rows come into view at the foot, by the main button; going back up they do so at
  // the top, by the header. One direction alone would leave one of the two unchecked.
  expect(names.toReversed().filter(hidden)).toEqual([]);
  const { left, top } = button('Continue').element().getBoundingClientRect();
  const textAbove = (distance: number) => document.elementFromPoint(left + 20, top - distance)!.textContent;
  // A finger 12 pixels above the main button still meets a row; at 6 pixels it already gets the
  // button's text.
  expect(names).toContain(textAbove(12));
  expect(textAbove(6)).toBe('Continue');
});

test('the first takeover waits for its answer, then the next one shows', async () => {
  draw(<TakeoverOverlay path="/home" />);
  const confirmAction = vi.fn();
  // Something is pending as the question arrives. The notice has to end that, or the overlay for
  // it would remain.
  actions.changePendingState(true);
  const question = {
    id: 'question',
    type: 'GenericOverlay',
    title: 'Really?',
    buttonTitle: 'Yes',
    confirmAction,
  };
  actions.newTakeOver(question);
  await expect.element(button('Yes')).toBeVisible();
  expect(getStore('application').state.pending.active).toBeFalsy();
  actions.newTakeOver('HeavyLoad');

  await button('Yes').click();
  expect(confirmAction).toHaveBeenCalledOnce();
  await expect.element(page.getByRole('dialog', { name: 'A lot going on right now' })).toBeVisible();
  // `HeavyLoad` has no buttons in the catalogue, so only its deletion ends it.
  expect(page.getByRole('button').elements()).toEqual([]);
  actions.deleteTakeOver('HeavyLoad');
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

test('a notice that nobody knows means a failed load', async () => {
  draw(<TakeoverOverlay path="/home" />);
  // @ts-expect-error -- the compiler doesn't know it either
  actions.newTakeOver('constructor');
  // Every object inherits a `constructor`, so this id shows that the catalogue is searched for its
  // own keys only.
  await expect.element(page.getByRole('dialog', { name: 'Your home could not be loaded' })).toBeVisible();
});

test('an alarm comes first, and can be put away whatever its template and the back end say', async () => {
  draw(<TakeoverOverlay path="/home" />);
  actions.newTakeOver('HeavyLoad');
  const heavyLoad = page.getByRole('dialog', { name: 'A lot going on right now' });
  await expect.element(heavyLoad).toBeVisible();
  // This button doesn't mark the message as read, so the alarm is still there after the press and
  // needs another way out.
  const Actions = [{ Name: 'look', OnAction: opened, DoNotMarkMessageAsRead: true }];
  const alarm = { ...message('alarm'), metaData: { Title: 'title', TakeOver: 'Security', Actions } };
  alarm.message = { ...alarm.message, read: false };
  actions.newTakeOver({ id: 'alarm', type: 'Message', message: alarm });
  await button('Have a look').click();
  // The back end never answers here. The alarm has to go without waiting for it.
  const answer = vi.spyOn(globalThis, 'fetch').mockReturnValue(new Promise(() => {}));
  await button('OK').click();
  await expect.element(heavyLoad).toBeVisible();
  answer.mockRestore();
});

// In the first case the message has a button without an action, which is enough to put it away. In
// the second both buttons carry out something, so an "OK" has to be offered besides them.
test.each<[string, MessageButton]>([
  ['later', { Name: 'later', DoNotMarkMessageAsRead: true }],
  ['OK', { Name: 'mute', OnAction: () => {}, DoNotMarkMessageAsRead: true }],
])('nobody has to give an order to put a message away: %s', async (way, other) => {
  draw(<TakeoverOverlay path="/home" />);
  const feed = vi.fn();
  const record = message('hungry');
  record.message = { ...record.message, read: false };
  record.metaData = {
    ...record.metaData,
    TakeOver: true,
    Actions: [{ Name: 'feed', OnAction: feed }, other],
  };
  record.localisation = { en: { feed: 'feed', later: 'later', mute: 'mute' } };
  actions.newTakeOver({ id: 'hungry', type: 'Message', message: record });
  await button(way).click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // Putting the message away must not give the order by the way.
  expect(feed).not.toHaveBeenCalled();
});

test('an alarm whose only button keeps failing tells so first, and can be put away', async () => {
  draw(<TakeoverOverlay path="/home" />);
  const record = message('alarm');
  record.metaData = { ...record.metaData, TakeOver: 'Security' };
  actions.newTakeOver({ id: 'alarm', type: 'Message', message: record });
  await expect.element(button('Have a look')).toBeVisible();
  // As long as the alarm's own button may work, there is no way round it.
  expect(button('OK').query()).toBeNull();
  actions.newTakeOver('DeviceNotSwitched');
  // The same id again, now marked as failed. It doesn't queue a second time: one "OK" for the
  // notice and one for the alarm leave no dialog.
  actions.newTakeOver({ id: 'alarm', type: 'Message', message: record, hasFailed: true });
  // The order matters: first the notice that the button failed, then the alarm, now with an "OK".
  for (const name of ['That did not work', 'Message alarm']) {
    const ok = page.getByRole('dialog', { name }).getByRole('button', { name: 'OK' });
    await expect.element(ok).toBeVisible();
    // A page in the in-app browser would cover it.
    expect(yieldToAlarm).toHaveBeenLastCalledWith(true);
    await ok.click();
  }
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

// They are sent in nearly the reverse of the expected order, so the order of arrival can't pass
// for the right one. `Fall` is 25 hours old and still precedes `Door`, as an alarm goes before any
// ring; among equals the newer one leads.
test('the newest alarm comes first, whatever waits; then the newest ring, and an old one says when it came', async () => {
  draw(<TakeoverOverlay path="/home" />);
  const send = (id: string, minutesAgo: number, TakeOver: 'Security' | true, hasFailed?: boolean) => {
    const record = message(id);
    record.metaData = { ...record.metaData, TakeOver };
    record.message = {
      ...record.message,
      timestamp: new Date(Date.now() - minutesAgo * 60_000).toISOString(),
    };
    actions.newTakeOver({ id, type: 'Message', message: record, hasFailed });
  };
  send('Cellar', 2, true);
  send('Door', 0, true);
  send('Fall', 1500, 'Security');
  send('Gas', 0, 'Security');
  const shown = page.getByRole('dialog');
  // The dialog contains a `time` element only for a message that isn't fresh: here those of 2 and
  // of 1500 minutes ago.
  const isOld = () => shown.element().querySelector('time') !== null;
  const seen: [string, boolean][] = [];
  for (const name of ['Gas', 'Fall', 'Door', 'Cellar']) {
    await expect.element(page.getByRole('dialog', { name: `Message ${name}` })).toBeVisible();
    seen.push([name, isOld()]);
    if (name === 'Door') {
      // Its button has failed.
      actions.newTakeOver('DeviceNotConfirmed');
      // The ring that failed comes back marked as such. Its notice shows first, then the same ring
      // again, still ahead of the older `Cellar`.
      send('Door', 0, true, true);
      await page.getByRole('dialog', { name: 'That may not have worked' }).getByRole('button').click();
      await expect.element(page.getByRole('dialog', { name: 'Message Door' })).toBeVisible();
    }
    // Deleting the one in view is what lets the next one show.
    actions.deleteTakeOver(name);
  }
  expect(seen).toEqual([
    ['Gas', false],
    ['Fall', true],
    ['Door', false],
    ['Cellar', true],
  ]);
});

test.each([
  ['an alarm', true, 1000],
  ['a banner', false, 500],
])('%s answers no finger that was on its way to what it covers', async (_, isAlarm, wait) => {
  draw(<PageLayers path="/home">{null}</PageLayers>);
  if (isAlarm) actions.newTakeOver({ id: 'alarm', type: 'Message', message: message('alarm') });
  else actions.newNotification(message('news'));
  await expect.element(button('Have a look')).toBeVisible();
  // Asks which element a finger would meet 20 pixels inside the corner of the button. An element
  // that takes no pointer events is passed over, so being visible isn't enough.
  const isReached = (name: string): boolean => {
    const element = button(name).element();
    const { x, y } = element.getBoundingClientRect();
    return element.contains(document.elementFromPoint(x + 20, y + 20));
  };
  // Stops all animations and sets them to the given time, so a single millisecond can be examined
  // without waiting for it.
  const isReachedAt = (time: number): boolean => {
    for (const animation of document.getAnimations()) {
      animation.pause();
      animation.currentTime = time;
    }
    return isReached('Have a look');
  };
  // For the alarm these are 999 and 1001 ms, for the banner 499 and 501: the button can't be
  // reached just before the limit, but can just after it.
  expect([wait - 1, wait + 1].map(isReachedAt)).toEqual([false, true]);
  if (isAlarm) return;
  // Else a finger that means the banner would press what lies below it.
  actions.newNotification(message('more'));
  await expect.element(button('2 new messages')).toBeVisible();
  expect(isReached('2 new messages')).toBe(true);
});

test('an alarm is told although its plug-in fails', async () => {
  vi.spyOn(log, 'error').mockImplementation(() => {});
  draw(<TakeoverOverlay path="/home" />);
  // A null where a button should be makes reading the message fail. The dialog then shows a
  // general title and an "OK" in place of the message's own.
  const Actions = [null] as never;
  const broken = { ...message('alarm'), metaData: { Title: 'title', TakeOver: true, Actions } };
  actions.newTakeOver({ id: 'alarm', type: 'Message', message: broken });
  await expect.element(page.getByRole('dialog', { name: 'Warning from your home' })).toBeVisible();
  await button('OK').click();
});

test('no notice lies over an alarm, such as that of a unit which goes offline in the same fire', async () => {
  draw(<TakeoverOverlay path="/home" />);
  actions.newTakeOver({ id: 'alarm', type: 'Message', message: message('alarm') });
  await expect.element(button('Have a look')).toBeVisible();
  draw(<ShcOfflineModal />);
  // The click is itself the check: it has to reach the alarm although the offline dialog is drawn
  // after it.
  await button('Have a look').click();
});

test.each([
  [false, 'initialize', [true]],
  [true, 'reinitialize', []],
] as const)(
  'trying again after a failed load works with the home loaded: %s',
  async (initialized, action, given) => {
    getStore('application').setState({ initialized });
    const store = getStore('application') as unknown as Record<string, () => void>;
    // The store's own handler is replaced, so no data load starts. Which handler is called, and
    // with what, shows the choice that `loadAgain` makes.
    const handler = vi
      .spyOn(store, action === 'initialize' ? 'onInitialize' : 'onReinitialize')
      .mockImplementation(() => {});
    draw(<TakeoverOverlay path="/home" />);
    actions.newTakeOver('LoginError');
    await button('Try again').click();
    expect(handler).toHaveBeenCalledExactlyOnceWith(...given);
    await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  },
);

test('a banner leaves some time after the last news, and waits for a page that allows it', () => {
  vi.useFakeTimers();
  const notification = getStore('notification');
  draw(<NotificationBanner path="/home" />);
  actions.newNotification(message('1'));
  // The second message comes one millisecond before the first would leave, and starts the time
  // again for both. With a timeout of T they are still there at 2T - 2 and go together at 2T - 1.
  vi.advanceTimersByTime(SHORT_TIMEOUT - 1);
  actions.newNotification(message('2'));
  vi.advanceTimersByTime(SHORT_TIMEOUT - 1);
  expect(notification.state.notifications).toHaveLength(2);
  vi.advanceTimersByTime(1);
  expect(notification.state.notifications).toEqual([]);

  actions.newNotification(message('3'));
  actions.routeChanged({ pathname: '/messages' });
  // Twice the timeout passes on a page that shows no banner, and the message is kept. Back on
  // "/home" it gets its full time, not just the rest.
  vi.advanceTimersByTime(SHORT_TIMEOUT * 2);
  actions.routeChanged({ pathname: '/home' });
  vi.advanceTimersByTime(SHORT_TIMEOUT - 1);
  expect(notification.state.notifications).toHaveLength(1);
  vi.advanceTimersByTime(1);
  expect(notification.state.notifications).toEqual([]);
});

test('the end of a page can be scrolled out from below a banner', async () => {
  draw(
    <MenuPageShell location={{ pathname: '/settings', search: '', action: 'PUSH' }} params={{}}>
      <MainContentFrame>
        <div style={{ height: '200vh' }} />
        <button type="button">Sign out</button>
      </MainContentFrame>
    </MenuPageShell>,
  );
  actions.newNotification(message('1', 'Alert'));
  const banner = button('Have a look');
  await expect.element(banner).toBeVisible();
  // Far more than the page is high; the browser stops at the end.
  document.querySelector('main')!.scrollTo(0, 1e6);
  const edgesOf = (element: Element) => element.getBoundingClientRect();
  const card = banner.element().closest('.notification')!;
  // `Banner` hands its height to the page as `--banner-room`. Without that room the last button
  // would end below the card.
  expect(edgesOf(button('Sign out').element()).bottom).toBeLessThan(edgesOf(card).top);
});

test('a banner opens the messages, its buttons and links do not', async () => {
  const goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockImplementation(() => {});
  // That nothing is opened can only be seen by giving it a moment to happen.
  const settled = () => new Promise((resolve) => setTimeout(resolve, 20));
  draw(<NotificationBanner path="/home" />);

  actions.newNotification(message('1', 'Alert'));
  await expect.element(button('Have a look')).toBeVisible();
  expect(document.querySelector('.notification.warning')).not.toBeNull();
  await button('Have a look').click();
  expect(opened).toHaveBeenCalledOnce();
  actions.newNotification(message('1'));
  await button('Close').click();
  await settled();
  expect(goTo).not.toHaveBeenCalled();

  actions.newNotification([message('1'), message('2'), message('3')]);
  // Several messages share one card, whose title counts them. The press on the title bubbles up to
  // the card, which opens the messages.
  await button('3 new messages').click();
  await expect.poll(() => goTo).toHaveBeenCalledExactlyOnceWith('/messages');
  expect(getStore('notification').state.notifications).toEqual([]);

  const linked = message('1');
  linked.localisation!['en']!['body'] = 'See <a href="#/reports">reports</a>';
  actions.newNotification(linked);
  await page.getByRole('link', { name: 'reports' }).click();
  await expect.poll(() => location.hash).toBe('#/reports');
  expect(getStore('notification').state.notifications).toEqual([]);
  // Once for "/messages" above and once for the target of the link. Had the link's click opened
  // the messages as well, there would be a third call.
  expect(goTo).toHaveBeenCalledTimes(2);
  expect(goTo).toHaveBeenLastCalledWith('/reports', true);
});

test('the menu does not stay open behind a page that has none', () => {
  const location = { pathname: '/home', search: '', action: 'PUSH' } as const;
  // On a large screen the menu could be treated differently, so the size is settled before
  // drawing.
  getStore('application').setState({ largeScreen: false });
  draw(<MenuPageShell location={location} params={{}} />);
  actions.showMenu();
  expect(getStore('application').state.showMenu).toBe(true);
  // Removing the shell stands for the change to a page without a menu. The store outlives it, so
  // the shell has to reset the flag as it goes.
  clearDrawing();
  expect(getStore('application').state.showMenu).toBe(false);
});

test('the menu marks the page in view; the focus goes into it and back to its button', async () => {
  const hide = vi.fn();
  const frame = (visible: boolean) => (
    <>
      <SideMenu visible={visible} align="left" path="/home" hide={hide} />
      <MenuButton />
    </>
  );
  // Drawn closed at first, because it is the change to visible that moves the focus.
  const redraw = draw(frame(false));
  redraw(frame(true));
  await expect.element(page.getByRole('navigation')).toHaveFocus();
  expect(document.querySelector('[aria-current=page]')?.textContent).toBe('Home');
  await userEvent.keyboard('{Escape}');
  // `hide` is only a spy, so Escape alone leaves the menu open. It closes with the next redraw,
  // and then the focus returns.
  expect(hide).toHaveBeenCalledOnce();
  redraw(frame(false));
  await expect.element(button('Menu')).toHaveFocus();
});

test('the menu asks before changes are lost: they stay after "Cancel", and go with "OK"', async () => {
  draw(<SideMenu visible align="left" path="/deviceSettings/1" hide={() => {}} />);
  deviceSettingsTracker.setChange('name', 'Lamp');
  const messages = page.getByRole('link', { name: 'Messages' });
  await messages.click();
  await button('Cancel').click();
  // The same link is pressed twice: "Cancel" must leave both the change and the page as they were,
  // so that the second press asks again.
  expect(deviceSettingsTracker.getCurrent('name')).toBe('Lamp');
  await messages.click();
  await button('OK').click();
  expect(deviceSettingsTracker.hasChanges).toBe(false);
  expect(location.hash).toBe('#/messages');
});

test('the menu asks for the form in view, and forgets what was not saved there', async () => {
  const tracker = new ChangeTracker({ name: 'Ben' });
  const menu = <SideMenu visible align="left" path="/addedUsers/ben" hide={() => {}} />;
  const messages = page.getByRole('link', { name: 'Messages' });
  // As the set-up does.
  tracker.setChange('name', 'Benno');
  // No dialog for unsaved changes is drawn this time, so the menu leads away at once although the
  // tracker holds a change.
  draw(menu);
  await messages.click();
  expect(location.hash).toBe('#/messages');

  clearDrawing();
  draw(
    <>
      {menu}
      <UnsavedChangesModal onBackKey={() => {}} />
    </>,
  );
  // The first part has already led to the messages. Without going back, the last check would hold
  // even if the link did nothing.
  location.hash = '#/addedUsers/ben';
  await messages.click();
  // The question is open and nothing is decided yet, so the change has to be there still.
  expect(tracker.getCurrent('name')).toBe('Benno');
  await button('OK').click();
  // The tracker is passed to neither the menu nor the dialog, yet "OK" brings back the value it
  // began with.
  expect(tracker.getCurrent('name')).toBe('Ben');
  expect(location.hash).toBe('#/messages');
});

test('the choices for a category of the home screen are kept when the menu leads away from them', async () => {
  const save = vi.fn();
  const stopListening = listenTo({ onSaveEditedCategory: save }, actions);
  draw(<SideMenu visible align="left" path="/editCategoryDevices/LightingId" hide={() => {}} />);
  await page.getByRole('link', { name: 'Messages' }).click();
  // Ended before the check, so that a failure leaves no listener behind for later tests.
  stopListening();
  expect(save).toHaveBeenCalledOnce();
});

test('a tap on the page behind the open menu only closes it', async () => {
  const press = vi.fn();
  const location = { pathname: '/home', search: '', action: 'PUSH' } as const;
  getStore('application').setState({ largeScreen: false });
  draw(
    <MenuPageShell location={location} params={{}}>
      <button type="button" onClick={press} style={{ position: 'absolute', inset: 0 }}>
        On the page
      </button>
    </MenuPageShell>,
  );
  actions.showMenu();
  // The page becomes inert only once the open menu has been drawn. An earlier click could still
  // press the button, which fills the page.
  await expect.poll(() => document.querySelector('main')!.inert).toBe(true);
  const frame = page.elementLocator(document.querySelector('.main-container')!);
  // Five pixels from the right edge, well clear of the menu on the left.
  await frame.click({ position: { x: window.innerWidth - 5, y: 300 } });
  expect(getStore('application').state.showMenu).toBe(false);
  expect(press).not.toHaveBeenCalled();
  await button('On the page').click();
  expect(press).toHaveBeenCalledOnce();
});

test('a page begins at its top, and stands where it was left after a step back', () => {
  const history = NavigationHistoryCache.getHistoryObj();
  const before = history.location;
  const show = (path: string, action: 'PUSH' | 'POP') => {
    // The action is set on the shared history itself, since `PageArea` is given only the path and
    // not how it was reached.
    history.location = { pathname: path, search: '', action };
    return (
      <PageArea path={path} style={{ height: 200, overflow: 'auto' }}>
        <div key={path} style={{ height: 1000 }} />
      </PageArea>
    );
  };
  const redraw = draw(show('/list', 'PUSH'));
  const area = document.querySelector('main')!;
  area.scrollTop = 300;
  redraw(show('/entry', 'PUSH'));
  expect(area.scrollTop).toBe(0);
  redraw(show('/list', 'POP'));
  // Only the step back restores the 300 pixels. The last lines reach the same path by a push and
  // begin at the top, so the path alone doesn't decide.
  expect(area.scrollTop).toBe(300);
  redraw(show('/entry', 'PUSH'));
  redraw(show('/list', 'PUSH'));
  expect(area.scrollTop).toBe(0);
  // The history object is shared with the other tests, so it gets its former location back.
  history.location = before;
});

test('a new explanation gets its full time', () => {
  vi.useFakeTimers();
  // Nothing is drawn here: the store itself ends the explanation after the timeout. The title is
  // given as a tag, and the store holds its translation.
  const explain = (tooltipTitle: string) =>
    pluginActions.showDeviceTooltip({ tooltipTitle, tooltipText: 'OkTag' });
  explain('HomeTag');
  vi.advanceTimersByTime(SHORT_TIMEOUT - 1);
  // One millisecond before the first would end. The second is still there at 2T - 2, which a timer
  // left over from the first would have prevented, and goes at 2T - 1.
  explain('DevicesTag');
  vi.advanceTimersByTime(SHORT_TIMEOUT - 1);
  expect(getStore('toolTip').state).toMatchObject({ visible: true, title: 'Devices' });
  vi.advanceTimersByTime(1);
  expect(getStore('toolTip').state).toMatchObject({ visible: false, title: undefined });
});

test('while the central unit restarts, nothing else shows but an alarm', async () => {
  draw(<ShcUpdateOverlay path="/home">the app</ShcUpdateOverlay>);
  await expect.element(page.getByText('the app')).toBeVisible();
  // The word of a later unit means nothing for a classic one.
  const shc = getStore('shc');
  // Only `osState` is replaced; the other settings stay as they are.
  const show = (osState: string) => shc.setState({ settings: { ...shc.state.settings, osState } as never });
  show('updating');
  await expect.element(page.getByText('the app')).toBeVisible();
  show('Rebooting');
  await expect.element(button('Sign out')).toBeVisible();
  // The children are taken out, not merely covered, so nothing of the app can be reached
  // meanwhile.
  await expect.element(page.getByText('the app')).not.toBeInTheDocument();
  actions.newTakeOver({ id: 'alarm', type: 'Message', message: message('alarm') });
  // The alarm has to be usable while the restart still hides the app.
  await button('Have a look').click();
  show('Rebooted');
  await expect.element(page.getByText('the app')).toBeVisible();
});
