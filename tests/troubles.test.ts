/*
 * Runs the app in a phone-like browser page against the demo server, breaks one thing at a time,
 * waits for what the app shows and then repairs the fault. Faults are set on the shared `demo` or
 * on the phone's browser context. When they are set decides what they hit: before `startApp` it is
 * the first load, after `openHome` a home already in use. Most tests end in `expectHealed`, which
 * asks the same of each recovery.
 */
import type { BrowserContext, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { errorCodes } from '../src/config/errorCodes.ts';
import {
  browserPage,
  category,
  demo,
  lookAround,
  newPhone,
  openHome,
  openLights,
  pause,
  soon,
  startApp,
  tile,
} from './phone.ts';

const notice = (page: Page, title: string) => page.getByRole('dialog', { name: title });

/**
 * Checked alone isn't enough: the switch must also be without the class `state_pending`, and both
 * have to be true of the same element at the same moment.
 */
const isOn = (page: Page, name: string) =>
  page.getByRole('switch', { name, checked: true }).and(page.locator(':not(.state_pending)')).waitFor();

/** The home shows again without a tap, with nothing over it, and obeys the first one. */
async function expectHealed(page: Page): Promise<void> {
  // The category comes first, since a page that hasn't drawn anything yet has no dialogs either
  // and would pass the next check.
  await soon(page, category(page, 'Light'));
  // Polled, as a dialog may still be on its way out. Comparing texts with an empty list makes a
  // failure name the dialog that stayed.
  await expect.poll(() => page.getByRole('dialog').allInnerTexts()).toEqual([]);
  await openLights(page);
  await tile(page, 'Floor lamp').tap();
  await isOn(page, 'Floor lamp');
}

/** A real phone holds the app's own files. */
async function keepAppOnPhone(phone: BrowserContext): Promise<void> {
  await phone.grantPermissions(['local-network-access']);
  // The pattern takes the start page, assets, images and the two scripts right after the port. A
  // path such as `/api/v1/status` doesn't match and goes over the phone's network, so it fails in
  // flight mode.
  await phone.route(/:\d+\/($|assets\/|images\/|settings\.js|phone\.js)/, async (route) => {
    // Fetched by the test's own process, which `setOffline` on the phone doesn't touch.
    const file = await fetch(route.request().url());
    const body = Buffer.from(await file.arrayBuffer());
    await route.fulfill({ body, contentType: file.headers.get('content-type') ?? '' });
  });
}

test('flight mode', async () => {
  const page = await openHome();
  await page.context().setOffline(true);
  await soon(page, notice(page, 'You are offline'));
  await page.context().setOffline(false);
  await expectHealed(page);
});

test('a start in flight mode', async () => {
  const phone = await newPhone('anna.berg');
  await keepAppOnPhone(phone);
  await phone.setOffline(true);
  const page = await startApp(phone);
  await notice(page, 'You are offline').waitFor();
  await phone.setOffline(false);
  await expectHealed(page);
});

test('reception that goes while the home is being loaded, as on the way into a lift', async () => {
  const phone = await newPhone('anna.berg');
  demo.fail('GET', '/api/v1/interaction', { status: 500, times: 3 });
  const page = await startApp(phone);
  await notice(page, 'Your home could not be loaded').waitFor();
  await phone.setOffline(true);
  // Whoever signs out now cannot sign in again.
  await notice(page, 'Your home could not be loaded').waitFor({ state: 'detached' });
  await notice(page, 'You are offline').waitFor();
  await phone.setOffline(false);
  await expectHealed(page);
});

test.each(['refuse', 'stall'])('an event stream that breaks off and cannot be opened: %s', async (fault) => {
  const page = await openHome();
  // The computed key turns the row into an option: for `refuse` the call is `{ drop: true, refuse:
  // true }`. The repair below clears that option alone and leaves it to the app to open a new
  // stream.
  demo.stream({ drop: true, [fault]: true });
  await soon(page, notice(page, 'No connection right now'));
  demo.stream({ [fault]: false });
  await expectHealed(page);
});

test('an event stream that has died unnoticed', async () => {
  const phone = await newPhone('anna.berg');
  let isFirst = true;
  await phone.routeWebSocket(/events/, (stream) => {
    const server = stream.connectToServer();
    // A handler on the server's side replaces Playwright's own forwarding, so the first stream
    // stays open but its messages no longer reach the page. Streams opened later get no handler
    // and pass everything on.
    if (isFirst) server.onMessage(() => {});
    isFirst = false;
  });
  const page = await startApp(phone);
  await lookAround(page);
  await page.getByRole('button', { name: 'Menu' }).tap();
  await page.getByRole('link', { name: 'Devices' }).tap();
  await page.getByRole('button', { name: 'Kitchen', exact: true }).tap();
  await page.getByRole('link', { name: 'Coffee machine' }).tap();
  await page.getByRole('link', { name: 'Settings' }).tap();
  await page.getByRole('textbox', { name: 'Name' }).fill('Espresso machine');
  await page.getByRole('button', { name: 'Save', exact: true }).tap();
  await page.getByText('Saving').first().waitFor();
  const heading = page.getByRole('heading', { name: 'Espresso machine', level: 1 });
  await soon(page, heading);
});

test.each([
  ['tells so', true],
  ['is only found out by a tap', false],
])('a central unit that goes away and %s', async (_way, announce) => {
  const page = await openHome();
  demo.unit({ connected: false, announce });
  // Nothing tells the app in the silent case, so a tap has to make it call the unit. The return
  // further down isn't announced then either.
  if (!announce) await tile(page, 'Hall light').tap();
  await soon(page, notice(page, 'Your central unit is offline'));
  demo.unit({ connected: true, announce });
  await expectHealed(page);
});

test('a central unit that is back before it can work', async () => {
  const page = await openHome();
  demo.unit({ connected: false, answering: false });
  await soon(page, notice(page, 'Your central unit is offline'));
  demo.unit({ connected: true, announce: false });
  // Its answer to the probe begins a reload, which finds it at work.
  demo.hold('GET', '/api/v1/status');
  await page.clock.fastForward(60_000);
  // The unit may begin to work only once the held request is seen. Set earlier, it could be ready
  // before the app has asked at all, and the case in the title would not arise.
  await expect.poll(() => demo.requests().at(-1)?.path).toBe('/api/v1/status');
  demo.unit({ answering: true });
  demo.release();
  await expectHealed(page);
});

test('a central unit that the app has restarted needs no care for two minutes, also after a pause or a new start', async () => {
  const page = await openHome();
  // The unit goes and comes when the test says so.
  demo.time(1000);
  await page.evaluate(() => void (location.hash = '/advanceTroubleShooting'));
  const restart = page.getByRole('button', { name: 'Restart', exact: true });
  await restart.tap();
  await page.getByRole('dialog').and(page.locator(':visible')).getByRole('button', { name: 'Restart' }).tap();
  // The command must have reached the server before the unit is cut off, or the loss could come
  // first and not count as a restart.
  await expect.poll(() => JSON.stringify(demo.requests().at(-1)?.body)).toContain('"Restart"');
  demo.unit({ connected: false });
  const restarting = notice(page, 'Your central unit is restarting');
  await restarting.waitFor();
  await pause(page, 0.5);
  await soon(page, restarting);
  // The notice has to outlive a full reload, so what the app knows about the restart can't live in
  // the page's memory alone.
  await page.reload();
  await soon(page, restarting);
  await soon(page, notice(page, 'Your central unit is offline'));
  demo.time(0);
  demo.unit({ connected: true });
  await page.evaluate(() => void (location.hash = '/home'));
  await expectHealed(page);
});

test('a sign-in that cannot be renewed ends at the first screen', async () => {
  const page = await openHome();
  demo.tokens({ expireNow: true, refuseRefresh: true });
  await tile(page, 'Floor lamp').tap();
  await page.getByRole('button', { name: 'Sign in' }).waitFor();
});

test('an expired token: one is fetched for all taps, and nobody notices', async () => {
  const page = await openHome();
  const lights = ['Floor lamp', 'Hall light', 'Mirror light'];
  demo.tokens({ expireNow: true });
  // All before the first answer.
  demo.hold('POST', '/api/v1/action');
  for (const name of lights) await tile(page, name).tap();
  demo.release();
  for (const name of lights) await isOn(page, name);
  // Picked by what the body holds; requests without one drop out through `?.`. Three taps must
  // lead to a single refresh.
  const refreshes = demo.requests().filter(({ body }) => (body as any)?.Grant_Type === 'refresh_token');
  expect(refreshes).toHaveLength(1);
});

test('a token that runs out while the stream is broken and the sign-in server is down', async () => {
  const page = await openHome();
  demo.tokens({ expireNow: true });
  // Token and sign-in server are spoilt before the stream drops, so the attempt to reconnect meets
  // both troubles at once.
  demo.fail('POST', '/auth/token', { errorcode: errorCodes.serviceUnavailable, status: 503, times: 3 });
  demo.stream({ drop: true });
  await soon(page, notice(page, 'No connection right now'));
  await expectHealed(page);
});

test('new terms: once they are accepted, the lamp obeys the tap that came before', async () => {
  const page = await openHome();
  demo.terms('anna.berg');
  await tile(page, 'Floor lamp').tap();
  await notice(page, 'Our terms have changed').waitFor();
  await page.getByRole('button', { name: 'Read and accept' }).tap();
  await browserPage(page).getByRole('button', { name: 'Accept' }).tap();
  await isOn(page, 'Floor lamp');
  await expect.poll(() => page.getByRole('dialog').allInnerTexts()).toEqual([]);
});

test('states that cannot be fetched: the devices are there without them, and soon complete', async () => {
  const phone = await newPhone('anna.berg');
  demo.fail('GET', '/api/v1/capability/states', { errorcode: errorCodes.statesNotAvailable, times: 8 });
  const page = await startApp(phone);
  await notice(page, 'Could not fetch states').waitFor();
  await page.getByRole('button', { name: 'Proceed' }).tap();
  await openLights(page);
  await page.getByRole('link', { name: 'Floor lamp' }).waitFor();
  expect(await page.getByRole('progressbar').count()).toBe(0);
  await soon(page, tile(page, 'Floor lamp'));
  await expectHealed(page);
});

test('states that come while the app still asks what to do without them: the question goes', async () => {
  const page = await openHome();
  demo.fail('GET', '/api/v1/capability/states', { status: 503, times: 8 });
  await pause(page, 11);
  const question = notice(page, 'Could not fetch states');
  await soon(page, question);
  await expect
    .poll(async () => {
      // Each poll also pushes the page's clock on by a second, so timers in the app come due
      // quickly, and the question must go without a tap.
      await page.clock.fastForward(1000);
      return question.count();
    })
    .toBe(0);
  await expectHealed(page);
});

test('an app that is too old for the home, until it fits again', async () => {
  const page = await openHome();
  // The list of plug-ins is only asked for when it has changed.
  demo.plugins({ appTooOld: true, renew: ['Holiday'] });
  await pause(page, 11);
  await notice(page, 'Update needed').waitFor();
  demo.plugins({ appTooOld: false });
  await pause(page, 11);
  await expectHealed(page);
});
