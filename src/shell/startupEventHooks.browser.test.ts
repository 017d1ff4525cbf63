/*
 * Raises browser events and checks what the start-up modules make of them: actions end up in
 * `heard`, addresses opened outside the app in `opened`. The modules attach their listeners once,
 * when they are loaded, so they are shared by all tests, and what they rely on is set up before.
 * Fake timers step through the delays exactly.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { registerStore } from '../data/stores/storeRegistry.ts';
import { log } from '../log/log.ts';
import { chosenLanguage } from '../text/languageService.ts';

const opened: string[][] = [];
window.nativePhone = {
  device: {} as never,
  inAppBrowser: { open: (...args) => opened.push(args as string[]) as never },
};
/**
 * Tests switch the flag on this one object instead of registering another store.
 */
const inBackground = { state: { inBackground: false } };
registerStore('application', inBackground as never);

const heard: string[] = [];
listenTo(
  { onAppConnected: () => heard.push('connected'), onAppDisconnected: () => heard.push('disconnected') },
  systemActions,
);
listenTo({ onOrientationChanged: () => heard.push('turned') }, actions);
// Loaded here and not at the top, because static imports run before the first statement of a
// module, and `nativePhone` and the store have to be in place by then.
await import('./startupEventHooks.ts');
await import('./orientationClasses.ts');

const raise = (name: string) => window.dispatchEvent(new Event(name));

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockImplementation(() => {});
  // Emptied in place, as the listeners hold on to these same arrays.
  heard.length = 0;
  opened.length = 0;
  inBackground.state.inBackground = false;
});
afterEach(() => vi.useRealTimers());

test('a loss of the network counts after half a second, its return at once', () => {
  raise('offline');
  vi.advanceTimersByTime(499);
  // One millisecond before the delay of 500 ends. The timer is cancelled and the loss was never
  // announced, so the return is not announced either.
  raise('online');
  vi.advanceTimersByTime(1000);
  expect(heard).toEqual([]);

  raise('offline');
  vi.advanceTimersByTime(400);
  // A second event starts the delay anew: 400 + 499 = 899 milliseconds after the first one nothing
  // has been heard, and one more brings the message.
  raise('offline');
  vi.advanceTimersByTime(499);
  expect(heard).toEqual([]);
  vi.advanceTimersByTime(1);
  raise('online');
  raise('online');
  expect(heard).toEqual(['disconnected', 'connected']);
});

test('in the background the network may come and go', () => {
  inBackground.state.inBackground = true;
  raise('offline');
  vi.advanceTimersByTime(1000);
  expect(heard).toEqual([]);
});

test('links within texts open outside the app, wherever in them the tap lands', () => {
  document.body.innerHTML =
    '<p><span data-link="https://a.example/{language}"><b>More</b></span> <i>text</i></p>';
  document.querySelector('b')!.click();
  document.querySelector('i')!.click();
  // One entry for two taps: `b` lies inside the element with the link, `i` beside it.
  expect(opened).toEqual([
    [expect.stringMatching(/^https:\/\/a\.example\/(en|de)$/), '_system', 'location=no'],
  ]);
});

test('an ordinary link opens outside the app, too, unless somebody has answered the tap', () => {
  document.body.innerHTML = `
    <a href="https://evil.example/x#y"><b>News</b></a>
    <svg><a xlink:href="https://evil.example/drawn"><text>Drawn</text></a></svg>
    <a href="/pages/help">Help</a>
    <a href="#/home">Home</a>
    <a href="https://a.example/" id="answered">Shop</a>`;
  document.querySelector('#answered')!.addEventListener('click', (event) => event.preventDefault());
  const left: Event[] = [];
  // Bubbling reaches the window after the document, so `defaultPrevented` already tells whether
  // the module took the tap. Preventing the rest keeps the test page where it is.
  const stay = (event: Event) => {
    if (!event.defaultPrevented) left.push(event);
    event.preventDefault();
  };
  window.addEventListener('click', stay);
  for (const element of document.querySelectorAll('b, text, a[href^="/"], a[href^="#"], #answered')) {
    element.dispatchEvent(new MouseEvent('click', { bubbles: true, cancelable: true }));
  }
  window.removeEventListener('click', stay);
  // The help page has the same origin but another path, so it counts as leaving. `#/home` differs
  // only in its hash and stays.
  expect(opened.map(([address]) => address)).toEqual([
    'https://evil.example/x#y',
    'https://evil.example/drawn',
    `${location.origin}/pages/help`,
  ]);
  expect(left.map(({ target }) => (target as Element).textContent)).toEqual(['Home']);
});

test('the page always carries the class of its orientation', () => {
  const classes = () =>
    ['portrait', 'landscape'].filter((name) => document.documentElement.classList.contains(name));
  // The class is there before any event, set when the module was loaded.
  expect(classes()).toHaveLength(1);
  const type = vi.spyOn(screen.orientation, 'type', 'get');
  for (const orientation of ['portrait', 'landscape'] as const) {
    raise('orientationchange');
    // The web view may learn of it a moment after the event.
    type.mockReturnValue(`${orientation}-primary`);
    vi.advanceTimersByTime(0);
    expect(classes()).toEqual([orientation]);
  }
  expect(heard).toEqual(['turned', 'turned']);
});

test('the page tells its language before anybody has signed in', () => {
  chosenLanguage.set('de');
  document.dispatchEvent(new Event('deviceready'));
  expect(document.documentElement.lang).toBe('de');
  chosenLanguage.set(undefined);
});
