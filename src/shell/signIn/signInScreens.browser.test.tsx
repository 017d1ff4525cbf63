/*
 * Draws the sign-in screens in a browser and checks where each of them leads. `goInto` is replaced
 * by a spy that goes nowhere, so a test reads the path a screen asks for, while `goTo` still
 * writes to the real history. Stored credentials, the anti-forgery value and the `application`
 * store carry the situation a test starts from; the credentials and the store's sign-in state are
 * set back before each test. Screens act some time after they are drawn, which is why most
 * expectations are polled.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { normalisePath } from '../../history/hashHistory.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import { platformAdapter } from '../../signIn/platformAdapter.ts';
import { toBase64 } from '../../text/base64Text.ts';
import type { ScreenProps } from '../routes/routeTable.ts';
import { storeRegistration } from '../storeRegistration.ts';
import { AuthLoginRedirect } from './authLoginRedirectPage.tsx';
import { AuthRedirectPage } from './authRedirectPage.tsx';
import { LandingScreenWizard } from './landingScreenWizardPage.tsx';
import { LoadingPage } from './loadingPage.tsx';
import { LocalLoginPage } from './localLoginPage.tsx';
import { SplashPage } from './splashPage.tsx';
import { TokenCodeLoadPage } from './tokenCodeLoadPage.tsx';

// The stores come first: `application()` looks its store up in the registry, and the screens
// connect to stores as they are made.
storeRegistration();
document.dispatchEvent(new Event('app-ready'));

const location = { pathname: '/', search: '', action: 'PUSH' } as const;
/**
 * The claims of the token, whose `exp` counts seconds since 1970: 4,000,000,000 lies in the year
 * 2096, so the token does not run out during the tests.
 */
const claims = btoa(JSON.stringify({ sub: 'anna', exp: 4_000_000_000 }));
const token = { access: `e30.${claims}.x`, expires: 3600, refresh: 'r' };
const application = () => getStore('application');
let goInto: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  for (const level of ['info', 'warn', 'error'] as const) vi.spyOn(log, level).mockImplementation(() => {});
  goInto = vi.spyOn(NavigationHistoryCache, 'goInto').mockImplementation(() => {});
  // `LoadingPage` asks for the home to be loaded as soon as it is mounted. With this handler
  // silenced nothing is loaded, and a test decides itself when `initialized` turns true.
  vi.spyOn(application(), 'onInitialize').mockImplementation(() => {});
  entityCache.credentials.clear();
  application().setState({ initialized: false, loggedIn: false, pending: {} });
});
afterEach(clearDrawing);

// The path also tells what has to be left in storage: a sign-in that leads to `/loading` is kept,
// while one with broken claims or without a `sub` is removed on the way to the landing screen.
test.each([
  ['no stored sign-in', undefined, '/landingScreenWizard'],
  ['a stored sign-in', token, '/loading'],
  ['one that cannot be read', { ...token, access: 'broken' }, '/landingScreenWizard'],
  ['one of nobody', { ...token, access: `e30.${btoa('{}')}.x` }, '/landingScreenWizard'],
])('the app starts with %s', async (_, stored, path) => {
  if (stored) entityCache.credentials.set(stored);
  draw(<SplashPage />);
  await expect.poll(() => goInto).toHaveBeenCalledExactlyOnceWith(path);
  expect(application().state.pending.active).toBeFalsy();
  expect(Boolean(entityCache.credentials.get())).toBe(path === '/loading');
});

test('who opened a page without being signed in comes back to it, with home behind it', async () => {
  entityCache.credentials.set(token);
  entityCache.pageLeftMemory.set('/device/Küche?x=1');
  draw(<AuthRedirectPage />);
  await expect.poll(() => goInto).toHaveBeenCalled();
  // Cuts the route off and undoes the escaping, which leaves the encoded path in the form that
  // `LoadingPage` expects as its `redirect` parameter.
  const redirect = decodeURIComponent(String(goInto.mock.calls[0]![0]).replace('/loading/', ''));
  expect(entityCache.pageLeftMemory.get()).toBeUndefined();
  clearDrawing();
  // Forgets the call made by the first screen, so that "exactly once" below counts only those of
  // `LoadingPage`.
  goInto.mockClear();

  draw(<LoadingPage location={location} params={{ redirect }} />);
  application().setState({ initialized: true });
  // The history stands at its first entry, so `enter` goes into `/home` first and then on to the
  // page with `goTo`. The spy swallows the first step; the second shows up as the last item of the
  // history.
  await expect.poll(() => goInto).toHaveBeenCalledExactlyOnceWith('/home');
  expect(NavigationHistoryCache.items.at(-1)).toBe(normalisePath('/device/Küche?x=1'));
});

// Three ways to have no page to open: no parameter, one that cannot be decoded, and one that
// decodes to an address without a leading slash.
test.each([undefined, 'no base64!', toBase64('https://evil.example')])(
  'with "%s" to open, loading ends at home',
  async (redirect) => {
    const params: ScreenProps['params'] = redirect ? { redirect } : {};
    // Entries for the page to clear. As `goInto` adds nothing here, the list must be empty in the
    // end.
    NavigationHistoryCache.items = ['/home', '/loading'];
    draw(<LoadingPage location={location} params={params} />);
    expect(application().onInitialize).toHaveBeenCalledExactlyOnceWith(true);
    application().setState({ initialized: true });
    await expect.poll(() => goInto).toHaveBeenCalledExactlyOnceWith('/home');
    // Home behind home would make the next back press look dead.
    expect(NavigationHistoryCache.items).toEqual([]);
  },
);

test('a sign-in code is exchanged only for the state that was asked for, and once', async () => {
  const request = vi.fn(async () =>
    Response.json({ access_token: token.access, expires_in: 3600, refresh_token: 'r' }),
  );
  vi.stubGlobal('fetch', request);
  const open = (state: string) => {
    // The check of the state runs once per mount, so each attempt needs a freshly drawn page.
    clearDrawing();
    goInto.mockClear();
    draw(<TokenCodeLoadPage location={location} params={{ tokenCode: 'code', state }} />);
  };
  entityCache.antiForgeryToken.set('mine');
  open('mine');
  await expect.poll(() => goInto).toHaveBeenCalledExactlyOnceWith('/loading');
  expect(request).toHaveBeenCalledOnce();

  // The first attempt has taken the stored value out, so the same state now finds nothing to match
  // and no second request is sent.
  open('mine');
  await expect.poll(() => goInto).toHaveBeenCalledExactlyOnceWith('/landingScreenWizard');
  // Stores a value again, so that this refusal can come only from the difference between `mine`
  // and `another`.
  entityCache.antiForgeryToken.set('mine');
  open('another');
  await expect.poll(() => goInto).toHaveBeenCalledExactlyOnceWith('/landingScreenWizard');
  expect(request).toHaveBeenCalledOnce();
});

test('after a refused code a button leads back to the sign-in', async () => {
  vi.stubGlobal('fetch', async () => Response.json({}, { status: 400 }));
  entityCache.antiForgeryToken.set('mine');
  draw(<TokenCodeLoadPage location={location} params={{ tokenCode: 'code', state: 'mine' }} />);
  const back = page.getByRole('button', { name: 'Back to sign-in' });
  await expect.element(back).toBeVisible();
  // A refused code does not lead away by itself: the notice stays until the button is pressed.
  expect(goInto).not.toHaveBeenCalled();
  await back.click();
  expect(goInto).toHaveBeenCalledExactlyOnceWith('/landingScreenWizard');
});

test('who closes the sign-in page that was opened from outside comes to the landing screen', async () => {
  NavigationHistoryCache.goTo('/authLogin');
  // Without a phone there is no browser to open: the flow ends like a closed one.
  draw(<AuthLoginRedirect />);
  await expect.poll(() => goInto).toHaveBeenCalledExactlyOnceWith('/landingScreenWizard');
});

test.each([
  ['the sign-in page', AuthLoginRedirect],
  ['the landing screen', LandingScreenWizard],
  ['the password form', LocalLoginPage],
])('a link that opens %s signs nobody in over its user', async (_, Screen) => {
  entityCache.credentials.set(token);
  draw(<Screen location={location} params={{}} />);
  await expect.poll(() => goInto).toHaveBeenCalledExactlyOnceWith('/');
});

test('a sign-in page that could not be loaded is told, one that the user has closed is not', async () => {
  // A rejection without a reason is what the page gets when the user closes the sign-in; one with
  // an `Error` means that it could not be loaded.
  const open = vi.spyOn(platformAdapter.redirectTo, 'login').mockRejectedValueOnce(undefined);
  draw(<LandingScreenWizard location={location} params={{}} />);
  const signIn = page.getByRole('button', { name: 'Sign in' });
  const dialog = page.getByRole('dialog');
  await signIn.click();
  // The log entry shows that the rejection has been handled. Without this wait, the missing dialog
  // could just mean that it had not been drawn yet.
  await expect.poll(() => log.warn).toHaveBeenCalled();
  expect(dialog.query()).toBeNull();
  open.mockRejectedValueOnce(new Error('no network'));
  await signIn.click();
  await expect.element(page.getByText('Please try again.')).toBeVisible();
});

test('a password sign-in whose clearing fails gives the form back', async () => {
  staticConfig.constants.local = true;
  // Only the token request succeeds; all others are answered with 403. So `login` goes through and
  // the clearing that follows it fails.
  vi.stubGlobal('fetch', async (url: string) =>
    url.endsWith('/token')
      ? Response.json({ access_token: token.access, expires_in: 3600, refresh_token: 'r' })
      : Response.json({ errorcode: staticConfig.errorCodes.accessNotAllowed }, { status: 403 }),
  );
  draw(<LocalLoginPage />);
  await page.getByLabelText('User name').fill('anna');
  await page.getByLabelText('Password').fill('secret');
  await page.getByText('Delete all rules').click();
  await page.getByRole('button', { name: 'Sign in', exact: true }).click();
  const failure = 'The sign-in with a password failed';
  await expect.poll(() => log.warn).toHaveBeenCalledWith(failure, expect.anything());
  const { loggedIn, pending } = application().state;
  // The user remains signed in, as `login` had finished, but the pending state is empty again
  // because the form lowers it after the failure.
  expect([loggedIn, pending]).toEqual([true, {}]);
  expect(goInto).not.toHaveBeenCalled();
  staticConfig.constants.local = false;
});
