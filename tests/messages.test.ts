/*
 * Takes the app through its messages list and its alarm dialogs. A test opens one or more phones,
 * lets the demo home send a message or uses one it already has, and checks what the dialogs and
 * the list show on each phone. Refusals and lost answers are set up before the tap that should
 * meet them. All tests of the file share one demo home, which the hook in phone.ts resets after
 * each of them, together with closing the phones.
 */
import { expect, test } from 'vitest';
import { deviceVocabulary } from '../src/config/deviceVocabulary.ts';
import { errorCodes } from '../src/config/errorCodes.ts';
import {
  atHome,
  demo,
  newPhone,
  openHome,
  openLights,
  pluginsStored,
  soon,
  startApp,
  tile,
} from './phone.ts';

test('a message that was opened is read, also on the other phone', async () => {
  const [anna, ben] = [await openHome('anna.berg'), await openHome('ben.berg')];
  for (const page of [anna, ben]) await page.goto(`${demo.origin}/#/messages`);
  // The state comes last in the link's name, so one pattern finds the same message before and
  // after. It minds upper case: "Read" does not match "Unread".
  const battery = (state: string) => ({ name: new RegExp(`^Weak battery.*Mia's window.*${state}`) });
  // Ben's phone must have shown it as unread, or the last wait would not prove that Anna's tap
  // changed anything there.
  await ben.getByRole('link', battery('Unread Warning')).waitFor();
  await anna.getByRole('link', battery('Unread Warning')).tap();
  await anna.getByText("The battery of Mia's window (Mia's room) is almost empty.").waitFor();
  await anna.getByRole('button', { name: 'Back' }).tap();
  for (const page of [anna, ben]) await page.getByRole('link', battery('Read')).waitFor();
});

test('the message about an update leads to it', async () => {
  const page = await openHome();
  await page.goto(`${demo.origin}/#/messages`);
  await page.getByRole('link', { name: /^Update available/ }).tap();
  await page.getByRole('button', { name: 'Show update' }).tap();
  await page.getByRole('button', { name: 'Update', exact: true }).waitFor();
});

test('an alarm covers everything, and one tap puts it away even if the back end does not listen', async () => {
  const page = await openHome();
  // With these refusals the message cannot be stored as read. The dialog must close all the same,
  // and the list goes on saying "Unread".
  demo.fail('PUT', '/api/v1/message/*', { errorcode: errorCodes.accessNotAllowed, times: 5 });
  demo.message({ type: 'SmokeDetected', device: 'Smoke detector', class: 'Alert' });
  const alarm = page.getByRole('dialog', { name: 'Smoke!' });
  await alarm.getByText('Smoke detector (Hall) has detected smoke.').waitFor();
  await alarm.getByRole('button', { name: 'OK' }).tap();
  await alarm.waitFor({ state: 'detached' });
  await page.goto(`${demo.origin}/#/messages`);
  await page.getByRole('link', { name: /^Smoke!.*Unread/ }).waitFor();
  // count() does not wait. The list is already drawn here, so an alarm that came back for the
  // unread message would be found.
  expect(await alarm.count()).toBe(0);
});

test('who goes to bed hears when the door was not locked again, and nothing when only the answer got lost', async () => {
  const page = await openHome();
  const [device, namespace] = ['Front door lock', deviceVocabulary.PRODUCT_TYPE.SMART_MULTLOCK];
  demo.operate(device, { lockState: false });
  demo.message({ type: 'LockJammed', device, namespace, class: 'Alert' });
  const alarm = page.getByRole('dialog', { name: 'The door is not locked' });
  // Set up after the alarm's message and before the tap, so that it is the command to lock that
  // gets refused.
  demo.fail('POST', '/api/v1/action', { errorcode: errorCodes.accessNotAllowed });
  await alarm.getByRole('button', { name: 'Lock again' }).tap();
  const notice = page.getByRole('dialog', { name: 'That did not work' });
  await notice.getByRole('button', { name: 'OK' }).tap();

  // Now the command gets through and only its answer is missing. The message turning to "Read"
  // shows that the app noticed the locked door by other means.
  demo.loseAnswer('POST', '/api/v1/action');
  await alarm.getByRole('button', { name: 'Lock again' }).tap();
  await page.goto(`${demo.origin}/#/messages`);
  await soon(page, page.getByRole('link', { name: /^The door is not locked.* Read/ }));
  // Comparing the texts instead of a count makes a failure tell which dialog was open.
  expect(await page.getByRole('dialog').allInnerTexts()).toEqual([]);
});

test('whoever switches a light off by its message hears when that has failed', async () => {
  const page = await openHome();
  const device = 'Hall light';
  demo.operate(device, { onState: true });
  demo.message({ type: 'LeftOn', device, namespace: deviceVocabulary.PRODUCT_TYPE.WENRA_DEVICES });
  await page.goto(`${demo.origin}/#/messages`);
  await page.getByRole('link', { name: /^Light still on/ }).tap();
  demo.fail('POST', '/api/v1/action', { errorcode: errorCodes.accessNotAllowed });
  const switchOff = page.getByRole('button', { name: 'Switch off' });
  await switchOff.tap();
  const notice = page.getByRole('dialog', { name: 'That did not work' });
  await notice.getByRole('button', { name: 'OK' }).tap();
  // The first tap was refused, so only this one can bring the tile to "false" at the end.
  await switchOff.tap();
  await page.goto(`${demo.origin}/#/home`);
  await openLights(page);
  await expect.poll(() => tile(page, device).getAttribute('aria-checked')).toBe('false');
});

test('an alarm is told while the central unit is offline, and stays until somebody has read it', async () => {
  const page = await openHome();
  await pluginsStored(page);
  demo.unit({ connected: false });
  demo.message({ type: 'SmokeDetected', device: 'Smoke detector', class: 'Alert' });
  // The alarm has to come back from a fresh start, not only from the event that the running app
  // received.
  await page.reload();
  const alarm = page.getByRole('dialog', { name: 'Smoke!' });
  await alarm.getByText('Smoke detector (Hall) has detected smoke.').waitFor();

  const other = await startApp(await newPhone('ben.berg'));
  await other
    .getByRole('dialog', { name: 'Warning from your home' })
    .getByText(/^Smoke detected/)
    .waitFor();

  // The unit is back, but the list of messages cannot be read. An alarm must not vanish just
  // because the app has no list to compare it with.
  demo.fail('GET', '/api/v1/message', { errorcode: errorCodes.entityNotFound, times: 9 });
  demo.unit({ connected: true });
  // Visible here means laid out, not uncovered: the header counts although the alarm lies over it.
  // The tap on OK then fails if the alarm has gone by itself.
  await soon(page, page.locator('.panel_header').first());
  await alarm.getByRole('button', { name: 'OK' }).tap();
  await atHome(page);
  await alarm.waitFor({ state: 'detached' });
});
