import { sumBy } from 'es-toolkit';
import type { Browser, BrowserContext, Page } from 'playwright-core';
import type { DemoHome } from '../demo/demoHome.ts';
import { TestClient } from '../demo/testClient.ts';

const atHome = '.category_panel';
const atTheDoor = '.landing_screen';

async function openApp(page: Page, origin: string, shown: string): Promise<void> {
  await page.goto(origin);
  await page.locator(shown).first().waitFor();
}

/** Starts until one finds the plug-ins on the phone: they are stored some time after the home is shown. */
async function fillPhone(phone: BrowserContext, home: DemoHome): Promise<void> {
  const fetched = () => home.requests().filter(({ path }) => path.includes('@bundle')).length;
  for (let before = -1; before < fetched();) {
    before = fetched();
    const page = await phone.newPage();
    await openApp(page, home.origin, atHome);
    await page.waitForTimeout(2000);
    await page.close();
  }
}

interface TraceEvent {
  name: string;
  args: { elementCount?: number };
}

/** How many elements the browser restyles when a lamp is switched, once a dialog has told that the phone is offline. */
async function countRestyled(browser: Browser, phone: BrowserContext, origin: string): Promise<number> {
  const page = await phone.newPage();
  await page.emulateMedia({ reducedMotion: 'reduce' });
  await openApp(page, origin, atHome);
  await page.locator('.panel_header', { hasText: /^Light/ }).click();
  const lamp = page.getByRole('switch').first();
  await lamp.waitFor();
  await phone.setOffline(true);
  await page.getByRole('dialog').waitFor();
  await phone.setOffline(false);
  await lamp.waitFor();
  // The home is read once more.
  await page.waitForTimeout(5000);
  await browser.startTracing(page, { categories: ['devtools.timeline'] });
  await lamp.click();
  await page.waitForTimeout(1000);
  const { traceEvents }: { traceEvents: TraceEvent[] } = JSON.parse(String(await browser.stopTracing()));
  await page.close();
  const updates = traceEvents.filter(({ name }) => name === 'UpdateLayoutTree');
  if (!updates.length) throw new Error('The lamp was not drawn anew');
  return sumBy(updates, ({ args }) => args.elementCount!);
}

/** Starts of the app as after a tap on its icon: on a phone that keeps a home, and on one that never saw any. */
export async function prepareStarts(
  browser: Browser,
  home: DemoHome,
  meterOf: (page: Page) => Promise<() => Promise<number>>,
) {
  const { token: access, refreshToken: refresh } = await new TestClient(home.origin).signIn('anna.berg');
  const value = JSON.stringify({ access, refresh, expires: 3600 });
  const localStorage = [{ name: 'demoPhone.secure.credentials', value }];
  const [known, fresh] = await Promise.all([
    browser.newContext({
      locale: 'en-US',
      storageState: { cookies: [], origins: [{ origin: home.origin, localStorage }] },
    }),
    browser.newContext({ locale: 'en-US' }),
  ]);
  await fillPhone(known, home);

  const start = (phone: BrowserContext, shown: string) => async () => {
    const page = await phone.newPage();
    const read = await meterOf(page);
    await openApp(page, home.origin, shown);
    const measured = await read();
    await page.close();
    return measured;
  };
  return {
    intoHome: start(known, atHome),
    ofNewcomer: start(fresh, atTheDoor),
    restyled: () => countRestyled(browser, known, home.origin),
  };
}
