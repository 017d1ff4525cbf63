/*
 * Checks that plug-ins work inside the app and that a bad one does no harm. Their pages are opened
 * by hash, which keeps the app running; only a start or a reload makes it load plug-ins anew.
 * Faults are given to demo.plugins by name, before the start that should meet them. What the app
 * has stored and what the demo home was asked for tell which version is in use.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import {
  atHome,
  demo,
  lookAround,
  newPhone,
  openHome,
  pause,
  pluginsStored,
  signIn,
  signOut,
  startApp,
} from './phone.ts';

const open = (page: Page, path: string) => page.goto(`${demo.origin}/#${path}`);
const button = (page: Page, name: string) => page.getByRole('button', { name });

test("a plug-in's page is built on the app's own components and stores", async () => {
  const page = await openHome();
  await open(page, '/holiday');
  await page.getByRole('heading', { name: 'Days until you leave' }).waitFor();
  await page.getByText('14').waitFor();
  await button(page, 'A day later').tap();
  await page.getByText('15').waitFor();
  await button(page, 'Back').tap();
  await atHome(page);
});

test('every component that plug-ins are promised can be drawn', async () => {
  const page = await openHome();
  const errors: Error[] = [];
  // Listens only from here on, so that errors from starting the app do not count.
  page.on('pageerror', (error) => errors.push(error));
  await open(page, '/buildingBlocks');
  // Counted from zero: waits until at least seven sliders are drawn.
  await page.getByRole('region', { name: 'PropertyFactory' }).getByRole('slider').nth(6).waitFor();
  await page.getByRole('region', { name: 'GraphReportsContent' }).locator('canvas').waitFor();
  expect(errors).toEqual([]);
});

test('a plug-in follows and switches a lamp and gives it a rule; nothing of it outlives the sign-out', async () => {
  const page = await openHome();
  const noticed = page.getByRole('heading', { name: 'Switched on' });
  const light = page.getByRole('switch', { name: 'Switch the lamp' });
  await open(page, '/lampWatch');
  await page.getByText('Nothing yet').waitFor();
  demo.operate('Floor lamp', { onState: true });
  await page.getByText('On since: Today').waitFor();
  await light.tap();
  await page.getByText('Off since: Today').waitFor();
  // The heading stands once for each switching on, so switching off must not add one.
  expect(await noticed.count()).toBe(1);
  // The lamp goes on while the app sleeps. The plug-in must hear of it afterwards, as the second
  // heading shows.
  await pause(page, 1, async () => demo.operate('Floor lamp', { onState: true }));
  await page.getByText('On since: Today').waitFor();
  await expect.poll(() => noticed.count()).toBe(2);

  await button(page, 'Create the rule').tap();
  // This button can be tapped only once the rule exists, and "Create the rule" returns only once
  // it is gone.
  await button(page, 'Delete the rule').tap();
  await button(page, 'Create the rule').waitFor();

  await open(page, '/home');
  await signOut(page);
  await signIn(page, 'Ben');
  await lookAround(page);
  await open(page, '/lampWatch');
  await page.getByText('Nothing yet').waitFor();
  demo.operate('Floor lamp', { onState: true });
  await page.getByText('On since: Today').waitFor();
  // One heading, for Ben's switching on. With Anna's two still there it would be three.
  await expect.poll(() => noticed.count()).toBe(1);
});

test('a plug-in may speak to a television in the local network by WebSocket', async () => {
  const page = await startApp(await newPhone());
  const call = (address: string) =>
    new Promise((resolve) => {
      // Whichever event comes first decides. A plain close means that the page's policy let the
      // attempt through, which is all that is asked here.
      document.addEventListener('securitypolicyviolation', () => resolve('refused by the page'));
      new WebSocket(address).onclose = () => resolve('not answered');
    });
  expect(await page.evaluate(call, 'ws://127.0.0.1:9')).toBe('not answered');
  expect(await page.evaluate(call, 'wss://127.0.0.1:9')).toBe('not answered');
});

test.each(['forge', 'break'])('one bad plug-in leaves the others alone: %s', async (fault) => {
  // The fault's name is the key, as in { forge: ['Holiday'] }. It is set before the app starts,
  // because plug-ins are loaded then.
  demo.plugins({ [fault]: ['Holiday'] });
  const page = await openHome();
  await open(page, '/holiday');
  // Without its plug-in the address has no page, and the app goes to the home screen.
  await page.waitForURL('**/#/home');
  await atHome(page);
});

test('a forged update leaves the older version in use, until the real one comes', async () => {
  const page = await openHome();
  // Tells whether the app asked for the Holiday plug-in during a new start. It goes home first
  // because lookAround needs the home screen, and counts only requests made after "before".
  // Waiting for the button also proves that some version of the plug-in works.
  const restart = async () => {
    const before = demo.requests().length;
    await open(page, '/home');
    await page.reload();
    await lookAround(page);
    await open(page, '/holiday');
    await button(page, 'A day later').waitFor();
    const asked = demo.requests().slice(before);
    return asked.some(({ query }) => query.includes('Holiday'));
  };
  // Only what is stored can stay in use.
  await pluginsStored(page);
  demo.plugins({ renew: ['Holiday'], forge: ['Holiday'] });
  // True means that the app tried the forged update; the page still opened, so the older version
  // was used.
  expect(await restart()).toBe(true);
  const older = await pluginsStored(page);
  demo.plugins({ forge: [] });
  expect(await restart()).toBe(true);
  // A higher revision means that the real update has been stored.
  await pluginsStored(page, older);
  // Every attempt is a whole new start. Once the stored version is the current one, the app has no
  // reason to ask again.
  await expect.poll(restart).toBe(false);
});
