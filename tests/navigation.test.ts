/*
 * Checks where "back" and links from outside lead. The phone's button and incoming links are
 * played through window.demoPhone inside the page, while the app's own button is tapped like any
 * other. Where a test ends up is read from the hash of the address or from a heading. Each step
 * waits for its page before the next one, because "back" depends on the pages visited so far.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { atHome, browserPage, newPhone, openHome, signIn, startApp } from './phone.ts';

const openLink = (page: Page, address: string) =>
  page.evaluate((link) => window.demoPhone.openUrl(link), address);
const phoneBack = (page: Page) => page.evaluate(() => window.demoPhone.backButton());
const appBack = (page: Page) => page.getByRole('button', { name: 'Back' }).tap();
const holiday = (page: Page) => page.getByRole('heading', { name: 'Days until you leave' });

/**
 * Waits for the new address, so that a "back" right after it starts from this page and not from
 * the one before.
 */
async function choose(page: Page, entry: string, path: string): Promise<void> {
  await page.getByRole('button', { name: 'Menu' }).tap();
  await page.getByRole('link', { name: entry, exact: true }).tap();
  await page.waitForURL(`**/#${path}`);
}

test("the phone's back button walks back page by page", async () => {
  const page = await openHome();
  await choose(page, 'Devices', '/devices');
  await choose(page, 'Rules', '/scenarios');
  await phoneBack(page);
  await page.waitForURL('**/#/devices');
  await phoneBack(page);
  await atHome(page);

  await choose(page, 'Devices', '/devices');
  await choose(page, 'Home', '/home');
  await page.getByRole('button', { name: 'Arrange categories' }).tap();
  await page.getByRole('button', { name: 'Save' }).tap();
  await atHome(page);
  // One step is enough to get from the saved home screen to Devices: arranging the categories has
  // left no step of its own behind.
  await phoneBack(page);
  await page.waitForURL('**/#/devices');
});

test("the phone's back button closes what lies over the page, and asks before changes are lost", async () => {
  const page = await openHome();
  const settings = page.getByRole('link', { name: 'Settings' });
  await page.getByRole('button', { name: 'Menu' }).tap();
  await settings.waitFor();
  // Without the menu it would leave the app from here.
  await phoneBack(page);
  await settings.waitFor({ state: 'hidden' });

  await choose(page, 'Settings', '/settings');
  await page.getByRole('link', { name: /^Central unit/ }).tap();
  await page.getByRole('textbox', { name: 'Name' }).fill('Berg');
  // The changed name is not saved, so this opens a question instead of leaving; only the answer
  // leads on to the settings.
  await phoneBack(page);
  await page.getByRole('dialog').getByRole('button', { name: 'Discard changes' }).tap();
  await page.waitForURL('**/#/settings');
});

test.each([
  ['the phone', phoneBack],
  ['the app', appBack],
])(
  'a link opens its page, a reload stays there, and "back" of %s leads to where one was',
  async (_of, back) => {
    const page = await openHome();
    await choose(page, 'Devices', '/devices');
    await openLink(page, 'brivola://holiday');
    await holiday(page).waitFor();
    // A reload clears what the app holds in memory, but the browser keeps its history. "Back" must
    // still find Devices.
    await page.reload();
    await holiday(page).waitFor();
    await back(page);
    await page.waitForURL('**/#/devices');
  },
);

test.each([
  ['the phone', phoneBack],
  ['the app', appBack],
])('a link starts the app on its page, and "back" of %s leads home', async (_of, back) => {
  const phone = await newPhone('anna.berg');
  // Before the stored sign-in is read: a link that comes while the home is being loaded leads to the home screen.
  await phone.addInitScript(() => {
    // The script runs before those of the page, so this listener comes before the app's own. The
    // slowed store keeps the sign-in unread while the link arrives.
    const open = () => {
      window.demoPhone.slow('secureStore', 300);
      window.demoPhone.openUrl('brivola://holiday');
    };
    document.addEventListener('deviceready', open, { capture: true, once: true });
  });
  const page = await startApp(phone);
  await holiday(page).waitFor();
  // No page was visited before this one, so the app itself must supply the home screen.
  await back(page);
  await atHome(page);
});

test('a link leads somebody signed out to the sign-in', async () => {
  const page = await startApp(await newPhone());
  await page.getByRole('button', { name: 'Sign in' }).waitFor();
  await openLink(page, 'brivola://holiday');
  // Also passes when the heading was never there. That the sign-in button can be tapped next shows
  // that the link has not led past it.
  await holiday(page).waitFor({ state: 'hidden' });
  await signIn(page, 'Anna');
  await atHome(page);
});

test('a link to the sign-in signs nobody in over the user of the app', async () => {
  const page = await openHome();
  await choose(page, 'Devices', '/devices');
  await openLink(page, 'brivola://authLogin');
  await atHome(page);
  // No in-app browser may open for somebody who is signed in, as another account could be chosen
  // there.
  expect(await page.locator('.demo_browser').count()).toBe(0);

  const other = await startApp(await newPhone());
  await other.getByRole('button', { name: 'Sign in' }).waitFor();
  await openLink(other, 'brivola://authLogin');
  // The link has opened the in-app browser by itself, so the account is chosen without a tap on
  // "Sign in" first.
  await browserPage(other).getByRole('button', { name: 'Clara' }).tap();
  await atHome(other);
});
