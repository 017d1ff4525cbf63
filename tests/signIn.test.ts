/*
 * Plays the ways into and out of the app: first start, account pages in the phone's browser,
 * expired tokens, outages, a locked key store, and one user after another on the same phone. The
 * tests steer demo as the server side and demoPhone as the phone, then look at the screen, at the
 * requests made, or at what is left behind. For the last, storedOn reads what is kept on the phone
 * and remembered searches the memory of the running app. Faults are set before the step that has
 * to meet them.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { TestClient } from '../demo/testClient.ts';
import { endpoints } from '../src/config/endpoints.ts';
import { errorCodes } from '../src/config/errorCodes.ts';
import type { PushSubscription } from '../src/data/transport/accountOperations.ts';
import {
  atHome,
  browserPage,
  category,
  demo,
  documentsOn,
  lookAround,
  newPhone,
  openHome,
  pause,
  signIn,
  signOut,
  soon,
  startApp,
  tile,
} from './phone.ts';

/** Local storage, which also plays the phone's secure store, and all local documents, as one text. */
const storedOn = async (page: Page): Promise<string> =>
  JSON.stringify([await page.evaluate(() => Object.entries(localStorage)), await documentsOn(page)]);

/** Those of the texts that some object of the running app still holds. */
async function remembered(page: Page, texts: string[]): Promise<string[]> {
  // Talks to the browser's own debugger, as a page cannot list its live objects itself. This works
  // in Chromium alone.
  const debug = await page.context().newCDPSession(page);
  const { result: prototype } = await debug.send('Runtime.evaluate', { expression: 'Object.prototype' });
  // Gives one array with the objects that have this prototype in their chain, which covers
  // ordinary objects, arrays and class instances. It stays in the page; here there is just a
  // handle to it.
  const { objects } = await debug.send('Runtime.queryObjects', { prototypeObjectId: prototype.objectId! });
  // Sent to the page as source text, so it can use nothing from around it: the objects arrive as
  // this and the texts as arguments. The array of arguments is skipped because it holds the texts
  // itself.
  const find = function (this: object[], ...wanted: string[]) {
    // Descriptors are read instead of the properties, so no getter of the app is run; a getter has
    // no value and drops out. Texts held just in a closure or as an entry of a Map are not seen.
    const values = this.filter((object) => object !== wanted)
      .flatMap((object) => Object.values(Object.getOwnPropertyDescriptors(object)))
      .map(({ value }) => value)
      .filter((value) => typeof value === 'string');
    // A part is enough: a token inside a longer address counts as remembered. The answer keeps the
    // order of the texts asked for, so callers can compare it with a list.
    return wanted.filter((text) => values.some((value) => value.includes(text)));
  };
  const { result } = await debug.send('Runtime.callFunctionOn', {
    functionDeclaration: String(find),
    objectId: objects.objectId,
    arguments: texts.map((value) => ({ value })),
    returnByValue: true,
  });
  // Closes the debugger session, and with it go the handles that it kept on the app's objects.
  await debug.detach();
  return result.value;
}

test('a newcomer gets from the first picture to the home screen, and the next day just opens the app', async () => {
  const phone = await newPhone();
  await phone.addInitScript(() => {
    // The script runs at each start of the app on this phone. Storage is empty at the first one
    // only, so the start on the next day is not slowed.
    if (!localStorage.length) Object.assign(window, { demoPhoneStart: { slow: { device: 60_000 } } });
  });
  const page = await startApp(phone);
  await page.getByAltText('Brivola').waitFor();
  // Jumps over the slow answer of the device, so the test need not wait a real minute.
  await page.clock.fastForward(60_000);
  await page.getByRole('heading', { name: 'Come home to light' }).waitFor();

  await page.getByRole('button', { name: 'Sign in' }).tap();
  await browserPage(page).getByRole('heading', { name: 'Welcome home' }).waitFor();
  // With one of the requests held, loading stops on the way and the progress can be seen at 75
  // before the release.
  demo.hold('GET', '/api/v1/interaction');
  await browserPage(page).getByRole('button', { name: 'Anna' }).tap();
  await page.getByText('Looking around your home').waitFor();
  await page.locator('[role="progressbar"][aria-valuenow="75"]').waitFor();
  demo.release();

  await page.waitForURL('**/#/home');
  await atHome(page);

  await page.close();
  // The app is closed and its token expired before it starts again. It has to reach the home
  // screen with a renewed token and without asking for a sign-in.
  demo.tokens({ expireNow: true });
  await atHome(await startApp(phone));
});

test('a look into another app, for the password or a code, or an alarm, leaves the page of the account open', async () => {
  const page = await startApp(await newPhone());
  await page.getByRole('button', { name: 'Sign in' }).tap();
  const anna = browserPage(page).getByRole('button', { name: 'Anna' });
  await anna.waitFor();
  // Stands for the look into the other app. The tap after it works only if the account page has
  // stayed open.
  await pause(page, 12);
  await anna.tap();
  await lookAround(page);

  // The void keeps evaluate from returning the assigned text; the assignment alone is what moves
  // the app to the page.
  await page.evaluate(() => void (location.hash = '/editOwnerUser/anna.berg'));
  await page.getByRole('button', { name: 'Change password' }).tap();
  // An entry left half done, by which the test later recognises that this is still the same page
  // and not one opened anew.
  await browserPage(page).getByLabel('Password').fill('half');
  demo.message({ type: 'SmokeDetected', device: 'Smoke detector', class: 'Alert' });
  const alarm = page.getByRole('dialog', { name: 'Smoke!' });
  await alarm.waitFor();
  // A real one lies above the whole app.
  await page.locator('.demo_browser').waitFor({ state: 'hidden' });
  await alarm.getByRole('button', { name: 'OK' }).tap();
  await pause(page, 0.5);
  // Marks the end of the requests so far. Cutting the list here leaves those made since, so an
  // earlier question for messages cannot satisfy the poll.
  const before = demo.requests().length;
  await pause(page, 12);
  const asked = () =>
    demo
      .requests()
      .slice(before)
      .map(({ path }) => path);
  // The app has to have done its work after the return first; a page that this work would close
  // must not be checked too early.
  await expect.poll(asked, { timeout: 30_000 }).toContain('/api/v1/message');
  expect(await browserPage(page).getByLabel('Password').inputValue()).toBe('half');
  await browserPage(page).getByRole('button', { name: 'Change password' }).tap();
  await page.getByRole('button', { name: 'Sign in' }).waitFor();
});

test('an outage of the sign-in server signs nobody out, and the home opens by itself after it', async () => {
  const phone = await newPhone('anna.berg');
  demo.tokens({ expireNow: true });
  // The failures are limited to 12, so the outage ends by itself and the later attempts succeed.
  // The app needs enough patience to get there without a tap.
  demo.fail('POST', '/auth/token', { status: 502, json: true, times: 12 });
  const page = await startApp(phone);
  await soon(page, page.getByText('Your home could not be loaded'));
  await soon(page, category(page, 'Light'));
  // Compares texts instead of a count, so that a dialog left open shows its words in the failure.
  await expect.poll(() => page.getByRole('dialog').allInnerTexts()).toEqual([]);
});

test('whoever is invited after his first sign-in finds the home when he looks again', async () => {
  const page = await startApp(await newPhone('noah.lind'));
  await page.getByRole('button', { name: 'Get started' }).waitFor();
  const owner = await new TestClient(demo.origin).signIn('anna.berg');
  const friends = endpoints.accountManagementEndPoint;
  const invitation = { accountName: 'noah.lind', config: { permission: 'All', name: 'Noah' } };
  await owner.send('POST', `${friends.ACCOUNT_URL}${friends.FRIENDS_PATH}`, invitation);
  // Nothing but leaving and coming back happens here; the invitation has to be found without a new
  // sign-in.
  await pause(page, 1);
  await atHome(page);
});

test('an owner is asked before he leaves a unit that the app cannot work with', async () => {
  const { shcInvalidOperation: errorcode } = errorCodes;
  const data = [{ value: 'VersionMismatch' }];
  // Fails without end, because the status is asked for again after the second attempt and has to
  // give the same answer.
  demo.fail('GET', '/api/v1/status', { errorcode, data, times: Infinity });
  demo.terms('anna.berg');
  const page = await startApp(await newPhone('anna.berg'));
  // Refusing the terms is tried first: it ends at the failure page, and the next attempt has to
  // put the question again.
  await browserPage(page).getByRole('button', { name: 'Cancel' }).tap();
  await page.getByText('Your home could not be loaded').waitFor();
  await page.getByRole('button', { name: 'Try again' }).tap();
  await browserPage(page).getByRole('button', { name: 'Accept' }).tap();
  await page.getByRole('heading', { name: 'Move to a new central unit' }).waitFor();
  await page.getByRole('button', { name: 'Back' }).tap();
  await page.getByRole('button', { name: 'Sign out' }).waitFor();
  // Being shown the way to a new unit must not remove anything yet. Back leads out of it, and no
  // DELETE may have been sent until then.
  expect(demo.requests().filter(({ method }) => method === 'DELETE')).toEqual([]);
});

test('a key store that is locked at one start signs nobody out', async () => {
  const page = await openHome();
  // An init script takes effect at the next load, hence the reload below. It makes the store fail
  // from the very start of the app.
  await page.addInitScript(() =>
    Object.assign(window, { demoPhoneStart: { fail: { secureStore: 'locked' } } }),
  );
  await page.reload();
  await page.evaluate(() => void (location.hash = '/'));
  await page.getByRole('button', { name: 'Sign in' }).waitFor();
  await pause(page, 1);
  // Called without a reason this time. No sign-in follows, so the home can open only if the
  // credentials were kept while the store could not be read.
  await page.evaluate(() => window.demoPhone.fail('secureStore'));
  await pause(page, 1);
  await atHome(page);
});

test('notifications come from the sign-in on, with a renewed token, too, and end with the sign-out', async () => {
  /** Of the phones that get them. */
  const registrations = async () => {
    // Signs in anew for each reading, so the check does not depend on a token that the test lets
    // expire.
    const backEnd = await new TestClient(demo.origin).signIn('anna.berg');
    const subscriptions: PushSubscription[] = await backEnd.get('subscription?channel=Push');
    return subscriptions.map(({ channelProperties }) => channelProperties.token);
  };
  const page = await openHome();
  await expect.poll(registrations).toEqual([expect.stringContaining('registration-')]);
  demo.tokens({ expireNow: true });
  await page.evaluate(() => window.demoPhone.registration('another'));
  // The whole list is compared: the new registration has to replace the old one, not stand beside
  // it.
  await expect.poll(registrations).toEqual(['another']);
  await signOut(page);
  // Read once and not polled, since the registration has to be gone by the time the sign-out is
  // done.
  expect(await registrations()).toEqual([]);
});

test('a guest finds no trace of the owner on the same phone', async () => {
  const page = await openHome();
  const credentials = await page.evaluate(() => localStorage.getItem('demoPhone.secure.credentials'));
  const { access, refresh } = JSON.parse(credentials!);
  const ofOwner = [access, refresh, 'anna.berg@example.com'];
  // The counter-check: all three texts are found while the owner is signed in. Without it, an
  // empty result after the sign-out could also mean that the search finds nothing.
  expect(await remembered(page, ofOwner)).toEqual(ofOwner);

  // The sign-out itself then needs a new token, and a new token opens the event stream.
  demo.tokens({ expireNow: true });
  await signOut(page);
  await signIn(page, 'Clara');
  await lookAround(page);
  // The last opening counts, because the owner's session has opened streams of its own before.
  const stream = demo.requests().findLast(({ method }) => method === 'OPEN')!;
  const { access: token } = await page.evaluate(() =>
    JSON.parse(localStorage.getItem('demoPhone.secure.credentials')!),
  );
  // The stream has to carry the token that is stored now, Clara's, and not one left from the
  // owner.
  expect(stream.query).toBe(`?token=${token}`);
  // Clara's address is asked for along with the owner's texts. It has to be found, which shows
  // that the search works at this moment, too.
  expect(await remembered(page, [...ofOwner, 'clara.voss@example.com'])).toEqual(['clara.voss@example.com']);
  const stored = await storedOn(page);
  // The name of a lamp stands for the data of the home, which must leave the phone's storage
  // together with the tokens.
  for (const text of [...ofOwner, 'Floor lamp']) expect(stored).not.toContain(text);
});

test('a tap that still waits when its user signs out moves nothing for the next one', async () => {
  const page = await openHome();
  const taps = () => demo.requests().filter(({ path }) => path === '/api/v1/action');
  // The refusal says that the unit is offline, which leaves the tap waiting to be sent again.
  demo.fail('POST', '/api/v1/action', { errorcode: errorCodes.controllerOffline });
  await tile(page, 'Floor lamp').tap();
  // The first attempt must have been made before the sign-out, or there would be no waiting tap to
  // test.
  await expect.poll(taps).toHaveLength(1);
  await signOut(page);
  await signIn(page, 'Clara');
  await lookAround(page);
  // Gives a tap that had survived the change of users the time to be repeated.
  await page.clock.fastForward(30_000);
  // The app obeys, and sends the new tap alone.
  await tile(page, 'Hall light').tap();
  await page.getByRole('switch', { name: 'Hall light', checked: true }).waitFor();
  // One refused attempt of the owner and one tap of Clara make 2; a third would be the owner's tap
  // sent again.
  expect(taps()).toHaveLength(2);
});

test('who has no central unit is led to getting one, and sees nothing of the home before', async () => {
  const page = await openHome();
  // Shows that the search finds the lamp while the home is open, so that the empty list at the end
  // means something.
  expect(await remembered(page, ['Floor lamp'])).toEqual(['Floor lamp']);
  await signOut(page);
  await signIn(page, 'Noah');
  await page.waitForURL('**/#/getStart');
  await page.getByRole('heading', { name: 'Your home is one step away' }).waitFor();
  expect(await remembered(page, ['Floor lamp'])).toEqual([]);
});

test('who has made an account is asked to sign in with it', async () => {
  const page = await startApp(await newPhone());
  await page.getByRole('button', { name: 'Create an account' }).tap();
  // Used for the form of the new account and again for the sign-in that comes later in the same
  // place.
  const form = browserPage(page);
  const names = { 'First name': 'Ida', 'Last name': 'Roth', 'User name': 'ida', Password: 'secret' };
  // The keys are the labels of the fields, so the form is filled in the order in which they are
  // written above.
  for (const [label, text] of Object.entries(names)) await form.getByLabel(label).fill(text);
  await form.getByRole('button', { name: 'Create account' }).tap();
  const news = page.getByRole('dialog', { name: 'Your account is ready' });
  await news.getByRole('button', { name: 'Sign in' }).tap();
  await form.getByText('Use another account').tap();
  await form.getByLabel('User name').fill('ida');
  await form.getByLabel('Password').fill('secret');
  await form.getByRole('button', { name: 'Sign in' }).tap();
  await page.getByRole('heading', { name: 'Your home is one step away' }).waitFor();
});
