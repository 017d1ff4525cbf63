import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { TestClient } from '../demo/testClient.ts';
import { atHome, demo, newPhone, openHome, startApp } from './phone.ts';

/** The phone signs up for notifications in its own time. */
const writes = () =>
  demo
    .requests()
    .map(({ method, path }) => `${method} ${path}`)
    .filter((request) => /^(POST|PUT|DELETE) /.test(request) && !request.endsWith('/subscription'));

/** The last button asks the question. All by keys: these need no pause between them, as fingers do. */
async function cancel(page: Page, address: string, ...buttons: (string | RegExp)[]): Promise<void> {
  const before = writes();
  await page.goto(`${demo.origin}/#${address}`);
  const button = (name: string | RegExp) =>
    page.getByRole('button', { name, exact: true, disabled: false }).first();
  for (const name of buttons) await button(name).press('Enter');
  const question = page.getByRole('dialog');
  await question.getByRole('button', { name: /^(Cancel|Go back)$/ }).press('Enter');
  expect(await question.allInnerTexts()).toEqual([]);
  // What the page has sent before arrives before.
  await page.evaluate(() => fetch('/'));
  expect(writes()).toEqual(before);
  expect(await button(buttons.at(-1)!).isVisible()).toBe(true);
}

test('each question before something is removed closes with "Cancel", and nothing is sent', async () => {
  const client = await new TestClient(demo.origin).signIn('anna.berg');
  const idOf = async (kind: string, wanted: string): Promise<string> =>
    (await client.get(kind)).find(({ name, config }: any) => (name ?? config.name) === wanted).id;
  // One with devices cannot be removed.
  const emptyRoom = { id: 'attic', config: { name: 'Attic', type: 'Attic' }, tags: {} };
  await client.send('POST', 'location', emptyRoom);
  const anna = await openHome();
  const ben = await startApp(await newPhone('ben.berg'));
  await atHome(ben);
  const before = writes();

  // The page before may still be there for a moment: none has the first button of the next one.
  await cancel(anna, `/deviceSettings/${await idOf('device', 'Fan')}`, 'Remove');
  await cancel(anna, '/editLocation/attic', 'Remove room');
  await cancel(anna, `/scenarioSummaryView/${await idOf('interaction', 'Hall light')}`, 'Edit', 'Delete');
  const heating = await idOf('interaction', 'Warm bedroom');
  await cancel(anna, `/summaryViewAbstractScenario/HeatingRoom/${heating}`, 'Edit', 'Delete');
  await cancel(anna, '/driverDetails/Glow.Lumora', 'Remove the driver');
  await cancel(anna, '/serviceSettings/DemoHoliday.ORX/1.1', 'Remove the service');
  await cancel(anna, '/imageArchive', /^Picture/, 'Delete');
  await cancel(anna, '/homeSetup', 'Remove');
  await cancel(anna, '/activityLogSettings', 'Delete my times');
  await cancel(anna, '/addedUsers/ben.berg', 'Remove guest');
  await cancel(ben, '/editOwnerUser/ben.berg', 'Leave this home');
  await cancel(anna, '/editOwnerUser/anna.berg', 'Delete account');
  await cancel(anna, '/factoryReset', 'Reset');

  // Whatever was sent last has arrived by then.
  await anna.goto(`${demo.origin}/#/home`);
  await atHome(anna);
  expect(writes()).toEqual(before);
});
