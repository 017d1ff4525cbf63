// Each of these once worked.
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { TestClient } from '../demo/testClient.ts';
import { demo, newPhone, openHome, startApp, violations } from './phone.ts';

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().tap();

const openLink = (page: Page, path: string) =>
  page.evaluate((link) => window.demoPhone.openUrl(link), `brivola:/${path}`);
const place = (page: Page) => page.evaluate(() => location.hash.slice(1));
const writes = () =>
  demo
    .requests()
    .filter(({ method, path }) => method !== 'GET' && /interaction|device|relationship/.test(path));

async function openAsNewcomer(): Promise<Page> {
  const page = await startApp(await newPhone('noah.lind'));
  await page.getByRole('button', { name: 'Get started' }).waitFor();
  return page;
}

async function lookAtRule(): Promise<Page> {
  const page = await openHome();
  await page.goto(`${demo.origin}/#/scenarios`);
  await page.getByRole('link', { name: 'Kitchen: open windows' }).tap();
  await page.getByRole('button', { name: 'Edit' }).waitFor();
  return page;
}

async function beginToAddLamp(): Promise<Page> {
  const page = await openHome();
  await page.goto(`${demo.origin}/#/addDevice`);
  await press(page, /^Bluetooth lamp/);
  await page.getByRole('textbox', { name: 'PIN' }).fill('1234');
  await press(page, 'Continue');
  await page.getByRole('button', { name: 'Hall' }).waitFor();
  return page;
}

async function mistypeNumbers(): Promise<Page> {
  const page = await openAsNewcomer();
  await page.goto(`${demo.origin}/#/firstTimeUse/registerShc`);
  await page.getByRole('textbox').first().fill('1'.repeat(20));
  await page.getByRole('textbox').last().fill('12345678');
  await press(page, 'Register');
  await expect.poll(writes).toHaveLength(1);
  await page.waitForURL('**/#/firstTimeUse/registerShc');
  return page;
}

const deletion = '/updateAbstractScenario/WindowReduction/delete';
test.each<[string, () => Promise<Page>, links: string[], leadsTo?: string]>([
  [
    'deletes the rule that was looked at',
    lookAtRule,
    [deletion, `/loading/${btoa(deletion)}`, `/firstTimeUse/pendingRegistration/${btoa(deletion)}`],
  ],
  [
    'adds the device that was found',
    beginToAddLamp,
    ['/customPages/BluetoothLights/PreInclude/4', '/customPages/BluetoothLights/PreInclude/3/none'],
    '/deviceInclusionLocation',
  ],
  ['registers the unit whose numbers stand there', mistypeNumbers, ['/firstTimeUse/validateConfiguration']],
])('no link on a web page %s', async (_what, begin, links, leadsTo) => {
  const page = await begin();
  const start = await place(page);
  const before = writes().length;
  for (const link of links) {
    await openLink(page, link);
    await expect.poll(() => place(page)).not.toBe(link);
    await expect.poll(() => place(page)).toBe(leadsTo ?? start);
  }
  expect(writes()).toHaveLength(before);
});

test('a link to the registration of a virtual unit leads to the button for it', async () => {
  const page = await openAsNewcomer();
  await openLink(page, '/firstTimeUse/registerVshc');
  await page.waitForURL('**/#/firstTimeUse/vSHCSetup');
  expect(writes()).toEqual([]);
  await press(page, 'Continue');
  await page.waitForURL('**/#/welcomeScreen/map');
  expect(writes()).toHaveLength(1);
});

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
