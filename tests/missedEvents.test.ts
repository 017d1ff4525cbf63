/*
 * Checks that a phone catches up with what happened while it was paused, offline or refused its
 * data. The phone is cut off, something changes in the meantime through the demo home, a
 * TestClient or a second phone, and then the page has to show the new state without being
 * reloaded. Every phone has a clock of its own that the tests move forward, so the app's timers
 * run without real waiting, while the demo home answers in real time.
 */
import type { Page } from 'playwright-core';
import { expect, test, vi } from 'vitest';
import { TestClient } from '../demo/testClient.ts';
import type { Device } from '../src/records/records.ts';
import { category, demo, newPhone, openHome, pause, soon, startApp, tile } from './phone.ts';

/**
 * The callback runs when the phone is already cut off and before its clock moves, so the phone
 * misses what happens in it.
 */
type Away = (page: Page, minutes: number, meanwhile: () => Promise<unknown>) => Promise<void>;

const offline: Away = async (page, minutes, meanwhile) => {
  await page.context().setOffline(true);
  // The dialog proves that the app has noticed the loss. Without this wait the change could come
  // before that, and nothing would be missed.
  await soon(page, page.getByRole('dialog', { name: 'You are offline' }));
  await meanwhile();
  await page.clock.fastForward(minutes * 60_000);
  await page.context().setOffline(false);
};

test.each<[string, Away]>([
  ['the phone is locked', pause],
  ['there is no network', offline],
])('an alarm that comes while %s is shown, also when the first answer fails', async (_when, away) => {
  const page = await openHome();
  await away(page, 1, async () => {
    demo.message({ type: 'SmokeDetected', device: 'Smoke detector', class: 'Alert' });
    // Set up while the phone is away, so that no earlier request uses the failures up. Two answers
    // fail, and the alarm shows only if the app asks again.
    demo.fail('GET', '/api/v1/message', { status: 500, times: 2 });
  });
  await soon(page, page.getByRole('dialog', { name: 'Smoke!' }));
});

test('after a pause every page shows what a phone shows that opens it then', async () => {
  const client = await new TestClient(demo.origin).signIn('anna.berg');
  const find = async (kind: string, wanted: string) => {
    // Rules carry their name at the top, rooms and devices in their config.
    const record = (await client.get(kind)).find(({ name, config }: any) => (name ?? config.name) === wanted);
    return { ...record, path: `${kind}/${record.id}` };
  };
  const room = await find('location', 'Kitchen');
  const lamp = await find('device', 'Dining table');
  const rule = await find('interaction', 'Good night');
  // Starts from the records as first read, so signs do not pile up: after "Kitchen §0" comes
  // "Kitchen §1", not "Kitchen §0 §1". The path is taken out because it is no part of the record.
  const renameAll = async (sign: string) => {
    for (const { path, ...record } of [room, lamp]) {
      const config = { ...record.config, name: record.config.name + sign };
      await client.send('PUT', path, { ...record, config });
    }
    const { path, ...record } = rule;
    await client.send('PUT', path, { ...record, name: record.name + sign });
  };

  const [page, other] = await Promise.all([openHome(), openHome()]);
  const text = (phone: Page) => phone.locator('main').innerText();
  const addresses = [
    '/home/LightingId',
    '/myLocationsSettings',
    '/heatingRoomSelectLocationPage',
    '/editCategoryDevices/LightingId',
    `/device/${lamp.id}`,
    `/deviceSettings/${lamp.id}`,
    // What it offers comes from the page before.
    '/childSelectionPanelPage/1/-1/DeviceLocation',
    `/editLocation/${room.id}`,
    `/scenarioSummaryView/${rule.id}`,
  ];
  for (const [round, address] of addresses.entries()) {
    await page.goto(`${demo.origin}/#${address}`);
    await page.locator('main').waitFor();
    // A sign of its own for each round keeps a name left from the round before from passing as the
    // new one.
    const sign = ` §${round}`;
    await pause(page, 1, () => renameAll(sign));
    // Shortly before midnight it would show another day.
    await other.clock.fastForward(60_000);
    // Only the hash changes, so the app is not started anew; it opens the page when the names have
    // already changed.
    await other.goto(`${demo.origin}/#${address}`);
    await expect.poll(() => text(other)).toContain(sign);
    // Both texts are read again at each attempt, since either page may still be loading. The
    // address names the page that differs when this fails.
    await vi.waitFor(async () => expect(await text(page), address).toBe(await text(other)), 60_000);
  }
});

test('a category hidden on the tablet stays hidden when the phone hides another one', async () => {
  const [phone, tablet] = [await openHome(), await openHome()];
  const hide = async (page: Page, name: string) => {
    await page.getByRole('button', { name: 'Arrange categories' }).tap();
    await page.getByRole('switch', { name }).tap();
    await page.getByRole('button', { name: 'Save', exact: true }).tap();
    await category(page, name).waitFor({ state: 'detached' });
  };
  const isStored = () => demo.requests().some(({ method, path }) => method === 'PUT' && /storage/.test(path));
  await pause(phone, 1, async () => {
    await hide(tablet, 'Climate');
    // Lets a save that waits for a timer go out now instead of two real seconds later.
    await tablet.clock.fastForward(2000);
    // The change must have been sent before the phone wakes up, or there would be nothing for it
    // to catch up with.
    await expect.poll(isStored).toBe(true);
  });
  await category(phone, 'Climate').waitFor({ state: 'detached' });
  await hide(phone, 'Shutters');
  await phone.clock.fastForward(2000);
  await category(tablet, 'Shutters').waitFor({ state: 'detached' });
  // Looked at only after the phone's own change has reached the tablet: had the phone saved an
  // older list, Climate would be back by now.
  expect(await category(tablet, 'Climate').count()).toBe(0);
});

test('rooms that cannot be read after a long pause: the home shows as it was, and as it is as soon as that works', async () => {
  const page = await openHome();
  // Waits for the phone's return: the pause moves its clock by 11 × 60,000 ms, and then the first
  // three requests for the rooms fail.
  demo.fail('GET', '/api/v1/location', { status: 500, times: 3 });
  await pause(page, 11, async () => {
    const neighbour = await new TestClient(demo.origin).signIn('anna.berg');
    const devices: Device[] = await neighbour.get('device');
    const lamp = devices.find(({ config }) => config.name === 'Floor lamp')!;
    await neighbour.send('PUT', `device/${lamp.id}`, {
      ...lamp,
      config: { ...lamp.config, name: 'Old lamp' },
    });
  });
  await soon(page, category(page, 'Light'));
  // The phone still has the home from before, so a failed reload is no reason for a dialog.
  expect(await page.getByRole('dialog').count()).toBe(0);
  // The new name can only come from a reload that worked. The tile can show because openHome has
  // opened the category.
  await soon(page, tile(page, 'Old lamp'));
});

test('a home that the phone doesn’t know yet is loaded as soon as that works', async () => {
  // Unlike in the test above, the phone has only a sign-in and no home to fall back on, so it has
  // to say that loading failed.
  demo.fail('GET', '/api/v1/location', { status: 500, times: 3 });
  const page = await startApp(await newPhone('anna.berg'));
  await soon(page, page.getByRole('dialog', { name: 'Your home could not be loaded' }));
  await soon(page, category(page, 'Light'));
  // The dialog has to go by itself, perhaps a moment after the home shows; hence the poll.
  await expect.poll(() => page.getByRole('dialog').count()).toBe(0);
});
