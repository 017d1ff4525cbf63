import { expect, test } from 'vitest';
import { errorCodes } from '../src/config/errorCodes.ts';
import { demo, openHome } from './phone.ts';

test('a message that was opened is read, also on the other phone', async () => {
  const [anna, ben] = [await openHome('anna.berg'), await openHome('ben.berg')];
  for (const page of [anna, ben]) await page.goto(`${demo.origin}/#/messages`);
  const battery = (state: string) => ({ name: new RegExp(`^Weak battery.*Mia's window.*${state}`) });
  await ben.getByRole('link', battery('Unread Warning')).waitFor();
  await anna.getByRole('link', battery('Unread Warning')).tap();
  await anna.getByText("The battery of Mia's window (Mia's room) is almost empty.").waitFor();
  await anna.getByRole('button', { name: 'Back' }).tap();
  for (const page of [anna, ben]) await page.getByRole('link', battery('Read')).waitFor();
});

test('an alarm covers everything, and one tap puts it away even if the back end does not listen', async () => {
  const page = await openHome();
  demo.fail('PUT', '/api/v1/message/*', { errorcode: errorCodes.accessNotAllowed, times: 5 });
  demo.message({ type: 'SmokeDetected', device: 'Smoke detector', class: 'Alert' });
  const alarm = page.getByRole('dialog', { name: 'Smoke!' });
  await alarm.getByText('Smoke detector (Hall) has detected smoke.').waitFor();
  await alarm.getByRole('button', { name: 'OK' }).tap();
  await alarm.waitFor({ state: 'detached' });
  await page.goto(`${demo.origin}/#/messages`);
  await page.getByRole('link', { name: /^Smoke!.*Unread/ }).waitFor();
  expect(await alarm.count()).toBe(0);
});
