// Each of these once worked.
import { expect, test } from 'vitest';
import { TestClient } from '../demo/testClient.ts';
import { demo, openHome, violations } from './phone.ts';

test('whoever removes a room does not follow where its id leads: to her own account', async () => {
  const guest = await new TestClient(demo.origin).signIn('ben.berg');
  const id = String.raw`..\..\..\account\1.1\user`;
  await guest.send('POST', 'location', { id, config: { name: 'Folly', type: 'Attic' } });
  const page = await openHome();
  await page.goto(`${demo.origin}/#/myLocationsSettings`);
  await page.getByRole('link', { name: 'Folly' }).tap();
  await page.getByRole('button', { name: 'Remove room' }).tap();
  await page.getByRole('dialog').getByRole('button', { name: 'Remove' }).tap();
  const deleted = () => demo.requests().filter(({ method }) => method === 'DELETE');
  await expect.poll(deleted).toMatchObject([{ path: `/api/v1/location/${encodeURIComponent(id)}` }]);
  await page.getByRole('link', { name: 'Kitchen' }).waitFor();
  await page.getByRole('link', { name: 'Folly' }).waitFor({ state: 'detached' });
});

test('nothing on the phone names an account that was deleted', async () => {
  const page = await openHome();
  const stored = () =>
    page.evaluate(async () => JSON.stringify([localStorage, sessionStorage, await indexedDB.databases()]));
  expect(await stored()).toContain('anna.berg');
  await page.goto(`${demo.origin}/#/users`);
  await page.getByRole('link', { name: 'anna.berg' }).tap();
  await page.getByRole('button', { name: 'Delete account' }).tap();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).tap();
  await page.getByRole('button', { name: 'Sign in' }).waitFor();
  await expect.poll(stored).not.toMatch(/anna|BrivolaData|"serial/);
});

test('markup that slips through runs no script and frames no stranger', async () => {
  const page = await openHome();
  await page.evaluate(() => {
    document.querySelector('main')!.innerHTML = `<img src="/none" onerror="document.title = 'Taken over'">
      <iframe src="https://stranger.example/"></iframe>`;
  });
  await expect.poll(() => violations).toHaveLength(2);
  expect(violations.splice(0).join()).toMatch(/(?=.*inline event handler)(?=.*Framing)/s);
  expect(await page.title()).toBe('Brivola');
});
