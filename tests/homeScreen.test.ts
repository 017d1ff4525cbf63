/*
 * Checks in a browser that the home screen tells the state of the home and keeps to the user's own
 * arrangement. Changes come from taps, from demo.operate and from a second signed-in client, and
 * the tests poll the page until it has followed. The two longer tests also open the app anew, to
 * see which choices were kept.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { TestClient } from '../demo/testClient.ts';
import { category, demo, newPhone, openHome, openLights, startApp, tile } from './phone.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });

/** In the user's order. */
const shown = (page: Page) =>
  page.locator('.category_title > strong').filter({ visible: true }).allTextContents();

test('one look tells what is on, one tap changes it', async () => {
  const page = await openHome();
  const lights = category(page, 'Light');
  // The text is compared with itself later, so the test needs no knowledge of how many lights are
  // on at first. The second tap has to bring back exactly this text.
  const before = await lights.textContent();
  await tile(page, 'Floor lamp').tap();
  await expect.poll(() => lights.textContent()).not.toBe(before);
  await tile(page, 'Floor lamp').tap();
  await expect.poll(() => lights.textContent()).toBe(before);
});

test('where there is smoke stands on the home screen until the all-clear', async () => {
  const page = await openHome();
  const security = category(page, 'Security');
  demo.operate('Smoke detector', { isSmokeAlarm: true });
  // The heading and the message follow each other without a space because textContent joins the
  // texts of neighbouring elements as they are.
  await expect.poll(() => security.textContent()).toBe('SecuritySmoke! Hall');
  demo.operate('Smoke detector', { isSmokeAlarm: false });
  await expect.poll(() => security.textContent()).toMatch(/: Smoke detector \(Hall\)$/);
});

test('the chart of what is used leads to its report', async () => {
  const page = await openHome();
  await category(page, 'Energy').tap();
  await page.locator('canvas').tap();
  await page.getByRole('heading', { name: 'Electricity meter', level: 1 }).waitFor();
  await page.locator('.report_range').waitFor();
});

test('the order of the categories and the hidden ones stay so, on both phones', async () => {
  const phone = await newPhone('anna.berg');
  const page = await startApp(phone);
  await category(page, 'Light').waitFor();
  // Needs at least three categories: the first two change places and the third, others[0], is
  // hidden.
  const [first, second, ...others] = await shown(page);
  await button(page, 'Arrange categories').tap();
  await button(page, `Move: ${second}`).press('ArrowUp');
  await page.getByRole('switch', { name: others[0] }).tap();
  const question = page.getByRole('dialog', { name: 'Leave without saving?' });
  await button(page, 'Back').tap();
  await question.getByRole('button', { name: 'Close' }).tap();
  // Without this wait, the next step could find the old dialog while it is still closing.
  await question.waitFor({ state: 'hidden' });
  // The question has to come for the browser's way back as well as for the button on the page.
  // Closing it the first time must lose nothing, as the order saved now is the one made before.
  await page.goBack();
  await question.getByRole('button', { name: 'Save' }).tap();
  // From A, B, C, D this makes B, A, D.
  const arranged = [second, first, ...others.slice(1)];
  await expect.poll(() => shown(page)).toEqual(arranged);

  const storage = () =>
    demo.requests().filter(({ method, path }) => method !== 'GET' && /storage/i.test(path));
  await page.clock.fastForward(10_000);
  // The page may only be closed once the arrangement has gone out; otherwise the new phone below
  // would have nothing to load.
  await expect.poll(() => storage().length).toBeGreaterThan(0);
  await page.close();
  // The first phone shows that the order outlives the page, the new one that it reaches another
  // phone of the same user.
  for (const other of [phone, await newPhone('anna.berg')]) {
    const again = await startApp(other);
    await expect.poll(() => shown(again)).toEqual(arranged);
  }
});

test('a hidden lamp stays hidden when somebody else renames it, and what he adds is shown', async () => {
  const page = await openHome();
  await tile(page, 'Hall light').waitFor();
  await button(page, 'Choose what is shown').tap();
  await page.getByRole('link', { name: /Hall light/ }).tap();
  await page.getByRole('checkbox', { name: /Hall light/ }).tap();
  await button(page, 'Back').tap();
  await page.getByRole('heading', { name: 'Light', level: 1 }).waitFor();
  // The phone's back key.
  await page.goBack();
  await tile(page, 'Floor lamp').waitFor();
  await expect.poll(() => tile(page, 'Hall light').count()).toBe(0);

  const ben = await new TestClient(demo.origin).signIn('ben.berg');
  const lamp = (await ben.get('device')).find(({ config }: any) => config.name === 'Hall light');
  // The whole record is sent back with one name changed. The inner spread keeps the other
  // settings, which a bare config with a name would drop.
  await ben.send('PUT', `device/${lamp.id}`, { ...lamp, config: { ...lamp.config, name: 'Corridor light' } });
  const floorLamp = (await ben.get('device')).find(({ config }: any) => config.name === 'Floor lamp');
  await ben.send('PUT', `device/${floorLamp.id}`, {
    ...floorLamp,
    config: { ...floorLamp.config, name: 'Evening lamp' },
  });
  // This rename was sent after the other one. Once it shows, the lamp's new name has had its time
  // to arrive, and a count of zero means hidden rather than late.
  await tile(page, 'Evening lamp').waitFor();
  expect(await tile(page, 'Corridor light').count()).toBe(0);

  // What he adds while her app is closed is there when she opens it.
  await page.goto('about:blank');
  // Copied from the lamp but with an id of its own, so that it counts as a new device nobody has
  // hidden.
  const another = { ...floorLamp, id: 'another', capabilities: [], config: { name: 'Reading light' } };
  await ben.send('POST', 'device', another);
  await page.goto(demo.origin);
  await openLights(page);
  await tile(page, 'Reading light').waitFor();
  expect(await tile(page, 'Corridor light').count()).toBe(0);
});
