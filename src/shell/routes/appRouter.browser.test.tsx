/*
 * Draws the router, its guards and its late screens in a real browser, with the real stores behind
 * them. Before each test the stores describe an app that is signed in, online and fully loaded; a
 * test then takes away the one condition it is about and watches the page, the hash or the calls
 * to the navigation history. Where a redirect would lead the test page away, the navigation is
 * mocked and only its calls are checked. Many guards keep a resting page in the document, so the
 * tests distinguish between hidden and removed.
 */
import { useEffect, useLayoutEffect, useState } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { entityCache } from '../../data/storage/entityCache.ts';
import { actions, systemActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { alarmWithoutTexts } from '../../messages/messageProcessing.ts';
import { sharedUtilities } from '../../pluginApi/sharedUtilities.ts';
import { PluginView } from '../../plugins/pluginBoundary.tsx';
import { SelectionComponentStore } from '../../ui/choices/selectionComponentStore.ts';
import { ScreenBoundary } from '../frame/screenBoundary.tsx';
import { storeRegistration } from '../storeRegistration.ts';
import { AppRouter } from './appRouter.tsx';
import { lateScreen } from './lateScreen.tsx';
import { onlineExclusive, shcExclusive, shcOnline, userExclusive } from './routeGuards.tsx';
import type { ScreenProps } from './routeTable.ts';

// Comes first, because the hooks and tests below ask for the stores by name.
storeRegistration();
document.dispatchEvent(new Event('app-ready'));

const location = { pathname: '/', search: '', action: 'PUSH' } as const;
const props: ScreenProps = { location, params: {} };
/**
 * The constant `location` above hides the browser's own in this module, hence `globalThis`.
 */
const hash = () => globalThis.location.hash;

// The starting point of each test. What a test changes in these fields needs no undoing, as they
// are set again here.
beforeEach(() => {
  getStore('application').setState({
    loggedIn: true,
    online: true,
    connected: true,
    initialized: true,
    serialNumber: '914',
    statesLoaded: true,
    pending: {},
  });
  getStore('shc').setState({ connected: true });
});
// The user store is not among these: a test that changes it resets it itself.
afterEach(() => {
  vi.useRealTimers();
  vi.restoreAllMocks();
  clearDrawing();
  entityCache.plugins.clear();
  entityCache.categories.clear();
  getStore('takeOver').reset();
});

test('a plug-in’s path shows its screen, with the menu shell on demand; any other path leads home', async () => {
  const routed = (text: string, menu: boolean) => ({
    id: text,
    Routes: [{ url: '/sauna', component: () => <p>{text}</p>, menu }],
  });
  // Both claim the same path. The plug-in's screen is shown while there is one, and the category's
  // only after the plug-in is gone.
  entityCache.categories.push(routed('A category’s sauna', false) as never);
  entityCache.plugins.push(routed('The plug-in’s sauna', true) as never);
  NavigationHistoryCache.goTo('/sauna');
  draw(<AppRouter />);
  await expect.element(page.getByText('The plug-in’s sauna')).toBeVisible();
  expect(document.getElementById('children-render')).not.toBeNull();

  entityCache.plugins.clear();
  // What is shown would stay, so the path is left and entered again to have it looked up anew.
  NavigationHistoryCache.goTo('/reports');
  NavigationHistoryCache.goTo('/sauna');
  await expect.element(page.getByText('A category’s sauna')).toBeVisible();
  expect(document.getElementById('children-render')).toBeNull();

  // A trailing slash makes it another path, which nobody has. One entry more, not two, means that
  // home has replaced the unknown path, so the way back does not run into it again.
  const entries = NavigationHistoryCache.items.length;
  NavigationHistoryCache.goTo('/sauna/');
  await expect.poll(hash).toBe('#/home');
  expect(NavigationHistoryCache.items.length).toBe(entries + 1);
});

test('on a plug-in’s page, too, an alarm lies over the notice that takes the place of the page', async () => {
  const component = () => <p>{entityCache.locations.get('room')?.config?.name}</p>;
  entityCache.plugins.push({ id: 'Sauna', Routes: [{ url: '/sauna', component }] } as never);
  NavigationHistoryCache.goTo('/sauna');
  draw(<AppRouter />);
  // The second name is the real check: it appears only if the page is drawn again when the
  // location changes.
  for (const name of ['Sauna', 'Steam bath']) {
    systemActions.changeLocation({ id: 'room', config: { name } });
    await expect.element(page.getByText(name)).toBeVisible();
  }
  // The unit stays disconnected to the end, so the cause of the notice still holds when the alarm
  // arrives.
  getStore('shc').setState({ connected: false });
  await expect.element(page.getByRole('dialog', { name: 'Your central unit is offline' })).toBeVisible();
  const { metadata: metaData, localisation } = alarmWithoutTexts();
  const message = { message: { id: 'a', type: 'Fire' }, metaData, localisation, devices: [] };
  actions.newTakeOver({ id: 'a', type: 'Message', message });
  await expect.element(page.getByRole('dialog', { name: 'Warning from your home' })).toBeVisible();
});

test('an unknown path leads somebody signed out to the sign-in, not home first', async () => {
  getStore('application').setState({ loggedIn: false });
  NavigationHistoryCache.goTo('/sauna');
  const goInto = vi.spyOn(NavigationHistoryCache, 'goInto').mockReturnValue();
  draw(<AppRouter />);
  await expect.poll(() => goInto.mock.calls).toEqual([['/auth']]);
  // Leaves time for a second redirect; the same single call has to be all there is.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(goInto.mock.calls).toEqual([['/auth']]);
});

test('the browser writes umlauts and blanks of a plug-in’s path in its own way', async () => {
  const Routes = [{ url: '/mein bad/wärme', component: () => <p>warm</p> }];
  entityCache.plugins.push({ id: 'Bath', Routes } as never);
  // In the address this reads "/mein%20bad/w%C3%A4rme", while the route has it unencoded, so the
  // two match only in the same form.
  NavigationHistoryCache.goTo('/mein bad/wärme');
  draw(<AppRouter />);
  await expect.element(page.getByText('warm')).toBeVisible();
});

test('a plug-in’s path waits for the plug-ins that come last, and follows their updates', async () => {
  const application = getStore('application');
  // While plug-ins may still come, an unknown path shows progress instead of leading home.
  application.setState({ statesLoaded: false });
  NavigationHistoryCache.goTo('/sauna');
  draw(<AppRouter />);
  await expect.element(page.getByRole('progressbar')).toBeVisible();
  const install = (text: string) =>
    entityCache.plugins.set([{ Routes: [{ url: '/sauna', component: () => <p>{text}</p> }] } as never]);
  install('early');
  // Changes nothing in the store itself, but comes after the plug-in is in the cache, so that the
  // path is looked up with it there.
  getStore('products').setState({});
  await expect.element(page.getByText('early')).toBeVisible();
  install('late');
  systemActions.refreshProducts();
  await expect.element(page.getByText('late')).toBeVisible();
  // What is shown stays, also when it is gone.
  entityCache.plugins.clear();
  getStore('products').setState({});
  application.setState({ statesLoaded: true });
  await expect.element(page.getByText('late')).toBeVisible();
});

test.each([
  '/selectStatus/x',
  '/selectReport/x',
  '/summaryViewAbstractScenario/x/x',
  '/deviceReport/x',
  '/driverDetails/x',
  '/positiveFeedback/valid/x',
  '/deviceInclusionLocation',
  '/addDeviceName',
])('%s names nothing that is there, and leads on', async (path) => {
  NavigationHistoryCache.goTo(path);
  draw(<AppRouter />);
  // Only that the path is left matters here, not where it leads.
  await expect.poll(hash).not.toBe(`#${path}`);
});

test('a page without the side menu leads back, also when it is seen again', async () => {
  draw(<AppRouter />);
  // The second round meets both pages after they have been left once, when a way back kept from
  // the first visit could be out of date.
  for (const _ of ['first', 'again']) {
    NavigationHistoryCache.goTo('/imprint');
    await expect.element(page.getByRole('heading', { name: 'Legal notice' })).toBeVisible();
    NavigationHistoryCache.goTo('/wlanConfigured');
    await expect.element(page.getByRole('button', { name: 'Back' })).toBeVisible();
  }
});

test('the page for the language leads home when the app was opened there', async () => {
  // An empty history makes the page the first entry, as when the app is opened there: the Back
  // button then has nothing to return to.
  Object.assign(NavigationHistoryCache, { items: [], currentIndex: 0 });
  NavigationHistoryCache.goInto('/languageSelection');
  draw(<AppRouter />);
  await page.getByRole('button', { name: 'Back' }).click();
  await expect.poll(hash).toBe('#/home');
});

const ownStart = document.querySelector('script[type="module"][src]')?.getAttribute('src');
/**
 * Answers a fetch with a page that names `start` as its script. The same name as `ownStart` stands
 * for an unchanged release, another one for a new release.
 */
const serve = (start: unknown) => async () =>
  new Response(`<script type="module" crossorigin src="${start}"></script>`);

test.each([
  ['for want of a line', () => Promise.reject(new Error('no network'))],
  // `npm start` serves a page that names no other file to read.
  ['for a typo in it', serve(ownStart)],
])(
  'a file that fails %s is fetched three times, and again with the network or the next visit',
  async (_why, answer) => {
    // Only `setTimeout` is fake, so the pauses between the tries pass when the test says so.
    vi.useFakeTimers({ toFake: ['setTimeout'] });
    vi.spyOn(globalThis, 'fetch').mockImplementation(answer);
    const load = vi.fn().mockRejectedValue(new Error('no file'));
    const Late = lateScreen(load);
    // The same screen under another path counts as the next visit.
    const visit = (path: string) => (
      <ScreenBoundary path={path}>
        <Late {...props} />
      </ScreenBoundary>
    );
    // Each poll moves the fake clock on by 500 ms and then counts, so the polling itself drives
    // the tries.
    const triesAfterAWhile = async () => {
      await vi.advanceTimersByTimeAsync(500);
      return load.mock.calls.length;
    };
    const redraw = draw(visit('/devices'));
    // The first visit makes three tries and stops: another 500 ms add none. The returning
    // connection starts three more, which makes 6, and then it stops again.
    for (const tries of [3, 6]) {
      await expect.poll(triesAfterAWhile).toBe(tries);
      await expect.element(page.getByText('This page could not be shown')).toBeVisible();
      expect(await triesAfterAWhile()).toBe(tries);
      if (tries === 3) systemActions.appConnected();
    }
    // The seventh try fails once more and the eighth succeeds, hence 8 below: a new visit, too,
    // goes on after one failure.
    load.mockRejectedValueOnce(new Error('once')).mockResolvedValue(() => <p>inside</p>);
    redraw(visit('/home'));
    await expect.poll(triesAfterAWhile).toBe(8);
    await expect.element(page.getByText('inside')).toBeVisible();
  },
);

test('a file that was fetched ahead may come between the drawing of its screen and the mount hooks', async () => {
  const Late = lateScreen(async () => () => <p>inside</p>);
  function Page() {
    const [isDue, setDue] = useState(false);
    // Unlike what a test draws at once, what a timer draws has its mount hooks called later.
    useEffect(() => void setTimeout(() => setDue(true)), []);
    // A layout effect runs right after the drawing is in the document, before the `useEffect`
    // hooks of a late drawing, so the fetch begins in just that gap.
    useLayoutEffect(() => void (isDue && Late.fetch()), [isDue]);
    return isDue && <Late {...props} />;
  }
  draw(<Page />);
  await expect.element(page.getByText('inside')).toBeVisible();
});

test.each([
  ['a new release has taken it away', '/assets/app-new.js', true, 'There is a new version of the app'],
  ['the web view remembers that it broke off', ownStart, true, 'This page could not be shown'],
  ['it broke off, and a text is being typed', ownStart, false, 'This page could not be shown'],
])('where %s, a screen is not loaded before the user is asked', async (_why, start, isHalfMade, title) => {
  // "/assets/app-new.js" is not the script this page was started with, so the title speaks of a
  // new version; with `ownStart` it stays the general one.
  vi.spyOn(globalThis, 'fetch').mockImplementation(serve(start));
  const Late = lateScreen(
    () => Promise.reject(new Error('gone')),
    undefined,
    () => isHalfMade,
  );
  // The third row says that nothing is half made, but gives the input the focus: that alone has to
  // be enough for the user to be asked.
  draw(
    <>
      <link rel="modulepreload" href="/assets/devices.js" />
      <input autoFocus={!isHalfMade} />
      <ScreenBoundary path="/specifyDevices">
        <Late {...props} />
      </ScreenBoundary>
    </>,
  );
  await expect.element(page.getByText(title)).toBeVisible();
  await expect
    .element(page.getByText('Load it to go on here. What you have not saved yet is lost.'))
    .toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Go back' })).toBeVisible();
});

test('an unknown path of an app that is not loaded leads to the loading screen first', async () => {
  getStore('application').setState({ initialized: false });
  // Does nothing, so the guard stays in place during the redirect and can be drawn again.
  const goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockImplementation(() => {});
  const Guarded = shcOnline(() => <p>inside</p>);
  draw(<Guarded {...props} />);
  // Drawn again while the redirect is on its way.
  getStore('shc').setState({ connected: false });
  await expect.poll(() => goTo).toHaveBeenCalled();
  getStore('shc').setState({ connected: true });
  await new Promise((resolve) => setTimeout(resolve, 20));
  // Two changes of the unit's state and 20 ms later there is still a single redirect.
  expect(goTo).toHaveBeenCalledExactlyOnceWith('/loading');
});

test('a screen that reads the home while it is drawn shows what others make of it', async () => {
  const Guarded = shcOnline(() => <p>{entityCache.locations.get('room')?.config?.name}</p>);
  draw(<Guarded {...props} />);
  for (const name of ['Kitchen', 'Canteen']) {
    systemActions.changeLocation({ id: 'room', config: { name } });
    await expect.element(page.getByText(name)).toBeVisible();
  }
});

test('a screen rests under the pending overlay, even when it comes and goes at once', async () => {
  // Counts how often the screen's effects are set up. They are taken down while it rests, so the
  // count rises with each return although the input and its text stay.
  const made = vi.fn();
  const Screen = () => {
    useEffect(() => made(), []);
    return <input aria-label="inside" />;
  };
  const Guarded = shcExclusive(Screen);
  // As the steps of the first set-up stand in their frame.
  const Frame = userExclusive(({ children }) => children);
  draw(
    <Frame {...props}>
      <Guarded {...props} />
    </Frame>,
  );
  expect(made).toHaveBeenCalledTimes(1);
  const field = page.getByRole('textbox', { name: 'inside' });
  await field.fill('half a name');
  actions.changePendingState(true);
  // Follows at once, before the overlay could be drawn in between; the effects still have to run
  // anew, which takes the count from 1 to 2.
  actions.changePendingState(false);
  await expect.poll(() => made).toHaveBeenCalledTimes(2);
  actions.changePendingState(true);
  // A query by role passes over hidden elements, so null here means hidden, not removed.
  await expect.poll(() => field.query()).toBeNull();
  actions.changePendingState(false);
  await expect.poll(() => made).toHaveBeenCalledTimes(3);
  await expect.element(field).toHaveValue('half a name');
});

test('what a plug-in draws stays while the plug-in itself has the user wait: it may show an answer then', async () => {
  const Guarded = shcExclusive(() => (
    <PluginView>
      <input aria-label="PIN" />
    </PluginView>
  ));
  draw(<Guarded {...props} />);
  const field = page.getByRole('textbox', { name: 'PIN' });
  await field.fill('1234');
  const { triggerAction } = sharedUtilities;
  // Called the way a plug-in does it, through the shared utilities.
  triggerAction('changePendingState', { pendingState: true, pendingText: 'Asking the door' });
  await expect.poll(() => field.query()).toBeNull();
  triggerAction('changePendingState', { pendingState: false });
  // React does not hold this text, so a newly made input would be empty: "1234" shows that the
  // same one has come back.
  await expect.element(field).toHaveValue('1234');
});

test('a page stands where it stood once what took its place is gone, also when its content comes late', async () => {
  // Starts 200 px high and grows to 900 by a timer; the key makes it a new element then, as with
  // content that is loaded late.
  const Guarded = shcExclusive(() => {
    const [height, setHeight] = useState(200);
    useEffect(() => void setTimeout(() => setHeight(900)), []);
    return <p key={height} style={{ height }} />;
  });
  draw(
    <main className="main_page_wrapper" style={{ height: 100, overflow: 'auto' }}>
      <Guarded {...props} />
    </main>,
  );
  const area = document.querySelector('.main_page_wrapper')!;
  await expect.poll(() => area.scrollHeight).toBeGreaterThan(800);
  // Within an area of 100 px, the first 200 px of content could scroll by about 100 only; 400 can
  // be reached once the late content is there.
  area.scrollTo(0, 400);
  // Once for the overlay and once for the offline notice: each takes the page's place, which sets
  // the area to 0, and has to give back 400 when it goes.
  for (const change of [{ pending: { active: true } }, { online: false }]) {
    getStore('application').setState(change);
    await expect.poll(() => area.scrollTop).toBe(0);
    getStore('application').setState({ pending: {}, online: true });
    await expect.poll(() => area.scrollTop).toBe(400);
  }
});

test('a guest who may no longer configure loses the pages that need it, and only these', async () => {
  const user = getStore('user');
  user.setState({ owner: false, friend: true, relationships: [{}] as never });
  // Only this guard asks for the right to configure; the one for the settings is drawn beside it
  // to show that it is not affected.
  const Services = userExclusive(() => <p>services</p>, 'configure');
  const Settings = userExclusive(() => <p>settings</p>);
  NavigationHistoryCache.goTo('/home');
  NavigationHistoryCache.goTo('/smartCodeServices');
  draw(
    <>
      <Services {...props} />
      <Settings {...props} />
    </>,
  );
  await expect.element(page.getByText('services')).toBeVisible();
  user.setState({ friend: false });
  await expect.element(page.getByText('You may not configure this home')).toBeVisible();
  expect(page.getByText('services').query()).toBeNull();
  await expect.element(page.getByText('settings')).toBeVisible();
  await page.getByRole('button', { name: 'To the home screen' }).click();
  await expect.poll(hash).toBe('#/home');
  // The page comes back by itself with the right, without a new navigation.
  user.setState({ friend: true });
  await expect.element(page.getByText('services')).toBeVisible();
  user.reset();
});

/**
 * A friend who is not the owner: may configure only as long as `friend` is set.
 */
const ofGuests = { owner: false, friend: true, relationships: [{}] as never };

test.each([
  [
    'another account',
    () => {
      getStore('application').setState({ loggedIn: false });
      return () => getStore('application').setState({ loggedIn: true });
    },
  ],
  [
    'a guest who lost his right for a while',
    () => {
      getStore('user').setState({ ...ofGuests, friend: false });
      return () => getStore('user').setState(ofGuests);
    },
  ],
])('%s never finds the entries of before, though the page was at rest', async (_who, lose) => {
  // Keeps the guard's redirect from leading the test page away while nobody is signed in.
  vi.spyOn(NavigationHistoryCache, 'goInto').mockReturnValue();
  getStore('user').setState(ofGuests);
  const Guarded = shcExclusive(() => <input aria-label="inside" />, 'configure');
  draw(<Guarded {...props} />);
  const field = page.getByRole('textbox', { name: 'inside' });
  await field.fill('a secret');
  actions.changePendingState(true);
  await expect.poll(() => field.query()).toBeNull();
  // Access is lost while the page is hidden. When the overlay goes, the guard has to drop the page
  // instead of showing it again.
  const regain = lose();
  actions.changePendingState(false);
  // Unlike the query by role, this one finds hidden elements too, so null proves that the input is
  // really gone.
  await expect.poll(() => document.querySelector('input')).toBeNull();
  regain();
  // An empty field means a newly made input, without "a secret" from before.
  await expect.element(field).toHaveValue('');
  getStore('user').reset();
});

test('a list to choose from goes with the account whose it is', async () => {
  // The path below repeats the key "Room" and the ids "1" and "a".
  SelectionComponentStore.set('Room', {
    items: [{ id: '1', label: 'Rooms', children: [{ id: 'a', label: 'Nursery' }] }],
  });
  NavigationHistoryCache.goTo('/childSelectionPanelPage/1/a/Room');
  draw(<AppRouter />);
  await expect.element(page.getByText('Nursery')).toBeInTheDocument();
  const goInto = vi.spyOn(NavigationHistoryCache, 'goInto').mockReturnValue();
  getStore('application').setState({ loggedIn: false });
  await expect.poll(() => goInto).toHaveBeenCalledWith('/auth');
  // With the redirect mocked the path stays the same, so the list has to go because of the
  // sign-out itself.
  expect(page.getByText('Nursery').query()).toBeNull();
});

test('a modal of a guard goes when its cause does', async () => {
  const Guarded = onlineExclusive(() => <p>inside</p>);
  draw(<Guarded {...props} />);
  getStore('application').setState({ online: false });
  await expect.element(page.getByRole('dialog', { name: 'You are offline' })).toBeVisible();
  getStore('application').setState({ online: true });
  await expect.element(page.getByText('inside')).toBeVisible();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
});

const signIn = { access: 'a', refresh: 'r', expires: 1 };

// A path is remembered with its query, but only if a sign-in is stored and it is not the loading
// screen: the second row fails the one condition, the third the other.
test.each([
  ['/settings?tab=2', signIn, '/settings?tab=2'],
  ['/loading/L2hvbWU%3D', signIn, undefined],
  ['/editOwnerUser/anna', undefined, undefined],
])('sent to sign in from %s with %o stored, the app remembers %s', async (path, stored, remembered) => {
  // Emptied first, so that `undefined` at the end means that nothing was written, not that
  // something was left from an earlier row.
  entityCache.pageLeftMemory.clear();
  entityCache.credentials.clear();
  if (stored) entityCache.credentials.set(stored);
  getStore('application').setState({ loggedIn: false });
  NavigationHistoryCache.goTo(path);
  const goInto = vi.spyOn(NavigationHistoryCache, 'goInto').mockImplementation(() => {});
  const Guarded = shcExclusive(() => null);
  draw(<Guarded {...props} />);
  await expect.poll(() => goInto).toHaveBeenCalledWith('/auth');
  expect(entityCache.pageLeftMemory.get()).toBe(remembered);
});
