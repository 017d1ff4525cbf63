// A demo home and a browser for the journeys of one file. Each journey has a phone of its own.
import { type BrowserContext, chromium, type Locator, type Page } from 'playwright-core';
import { afterAll, afterEach, expect, onTestFailed } from 'vitest';
import { startDemoHome } from '../demo/demoHome.ts';
import { PluginShelf } from '../demo/plugins/bundles.ts';
import { TestClient } from '../demo/testClient.ts';
import { installedBrowser } from '../tools/browser.ts';

export const demo = await startDemoHome({ built: true, drift: false });
demo.time(0);
// The demo home bundles these when somebody first asks for them. On a busy machine a journey would wait too long.
await Promise.all([new PluginShelf().all(), fetch(`${demo.origin}/phone.js`)]);
const browser = await chromium.launch({ executablePath: await installedBrowser() });
const phones: BrowserContext[] = [];
/** What the page wanted to load or run, and may not. */
export const violations: string[] = [];

// A machine would tap the next page as fast as a finger taps twice, and the app takes it for that.
const blank = await browser.newPage();
const fingers: Locator = Object.getPrototypeOf(blank.locator('*'));
await blank.close();
const { tap } = fingers;
let lastTap = 0;
fingers.tap = async function (this: Locator, options) {
  await new Promise((resolve) => setTimeout(resolve, Math.max(0, lastTap + 300 - Date.now())));
  await tap.call(this, options);
  lastTap = Date.now();
};

afterEach(async () => {
  await Promise.all(phones.splice(0).map((phone) => phone.close()));
  expect(violations.splice(0)).toEqual([]);
  demo.reset();
  demo.time(0);
});
afterAll(async () => {
  await browser.close();
  await demo.stop();
});

/** With nothing stored on it, or with the sign-in of an earlier day. */
export async function newPhone(account?: string): Promise<BrowserContext> {
  const phone = await browser.newContext({
    viewport: { width: 390, height: 844 },
    isMobile: true,
    hasTouch: true,
    locale: 'en-US',
    reducedMotion: 'reduce',
    storageState: { cookies: [], origins: account ? [await storedSignIn(account)] : [] },
  });
  // Only who never comes ends a journey: on a busy machine everything takes its time.
  phone.setDefaultTimeout(60_000);
  await phone.clock.install();
  phones.push(phone);
  return phone;
}

async function storedSignIn(account: string) {
  const { token: access, refreshToken: refresh } = await new TestClient(demo.origin).signIn(account);
  const value = JSON.stringify({ access, refresh, expires: 3600 });
  return { origin: demo.origin, localStorage: [{ name: 'demoPhone.secure.credentials', value }] };
}

/** As after a tap on the app's icon. */
export async function startApp(phone: BrowserContext, path = '/'): Promise<Page> {
  const page = await phone.newPage();
  const log: string[] = [];
  page.on('console', (message) => {
    log.push(message.text());
    if (message.text().includes('Content Security Policy')) violations.push(message.text());
  });
  page.on('pageerror', ({ stack = '' }) => log.push(stack));
  onTestFailed(() => console.log([page.url(), ...log.slice(-30)].join('\n')));
  await page.goto(demo.origin + path);
  return page;
}

/** The page in the in-app browser. */
export const browserPage = (page: Page) => page.frameLocator('.demo_browser iframe.current');

export async function signIn(page: Page, firstName: string): Promise<void> {
  await page.getByRole('button', { name: 'Sign in' }).tap();
  await browserPage(page).getByRole('button', { name: firstName }).tap();
}

export async function signOut(page: Page): Promise<void> {
  await page.getByRole('button', { name: 'Menu' }).tap();
  await page.getByRole('link', { name: 'Settings' }).tap();
  await page.getByRole('button', { name: 'Sign out' }).tap();
  await page.getByRole('button', { name: 'Sign in' }).waitFor();
}

/** A category of the home screen, with what it says of itself. */
export const category = (page: Page, name: string) =>
  page.getByRole('button', { name: new RegExp(`^${name}`) }).and(page.locator('.panel_header'));

/** The home screen is there. */
export const atHome = (page: Page): Promise<void> => category(page, 'Light').waitFor();

export async function openLights(page: Page): Promise<void> {
  const lights = category(page, 'Light');
  if ((await lights.getAttribute('aria-expanded')) === 'false') await lights.tap();
}

/** A lamp in its open category. */
export const tile = (page: Page, name: string) => page.getByRole('switch', { name });

/** The messages come last of all that is loaded; their banner lies over the foot of the page. */
export async function lookAround(page: Page): Promise<void> {
  await page.getByText('2 new messages').waitFor();
  await page.getByRole('button', { name: 'Close', exact: true }).tap();
  await openLights(page);
}

/** A phone that shows the home screen and its lights, with everything loaded. */
export async function openHome(account = 'anna.berg'): Promise<Page> {
  const page = await startApp(await newPhone(account));
  await lookAround(page);
  return page;
}

/** All local documents of the app. */
export const documentsOn = (page: Page): Promise<{ _id: string; _rev: string }[]> =>
  page.evaluate(async () => {
    const settled = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve, reject) => {
        request.onsuccess = () => resolve(request.result);
        request.onerror = () => reject(request.error!);
      });
    const found = [];
    for (const { name } of await indexedDB.databases()) {
      const database = await settled(indexedDB.open(name!));
      for (const store of database.objectStoreNames) {
        found.push(...(await settled(database.transaction(store).objectStore(store).getAll())));
      }
      database.close();
    }
    return found;
  });

/**
 * Waits until the plug-ins are stored, some time after the home is shown: an app that starts anew before fetches them
 * once more. Gives their revision, to wait for the next one.
 */
export async function pluginsStored(page: Page, after = 0): Promise<number> {
  const revision = async () =>
    Number((await documentsOn(page)).find(({ _id }) => _id === 'rawPlugins')?._rev ?? 0);
  await expect.poll(revision).toBeGreaterThan(after);
  return revision();
}

/** Twenty times as fast as in real life, until the element shows. */
export async function soon(page: Page, element: Locator): Promise<void> {
  for (let second = 0; second < 300; second++) {
    if (await element.isVisible()) return;
    await page.clock.fastForward(1000);
    await element.waitFor({ timeout: 50 }).catch(() => {});
  }
  expect.fail(`It never showed: ${element}`);
}

/** The app lies in the background for that long. */
export async function pause(page: Page, minutes: number, meanwhile?: () => Promise<unknown>): Promise<void> {
  await page.evaluate(() => window.demoPhone.pause());
  await meanwhile?.();
  await page.clock.fastForward(minutes * 60_000);
  await page.evaluate(() => window.demoPhone.resume());
}
