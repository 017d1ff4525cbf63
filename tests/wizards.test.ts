/*
 * Drives the wizards from a template to a saved rule in browser pages and, in two tests, also uses
 * a `TestClient` that talks to the demo server directly. The pages show what a user sees; the
 * client tells what was really stored and makes changes behind the app's back. All of them work on
 * the one shared `demo`, so a change made through one page or client is expected to show in
 * another without a reload.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { TestClient } from '../demo/testClient.ts';
import type { Device } from '../src/records/records.ts';
import type { InteractionDto } from '../src/records/ruleRecords.ts';
import { atHome, demo, newPhone, openHome, pause, startApp } from './phone.ts';

/**
 * `exact` applies to plain strings alone, so 'Save' doesn't hit a longer name, while a pattern
 * decides for itself. `first` is needed because Playwright refuses to tap when several buttons
 * match.
 */
const press = (page: Page, name: string | RegExp) =>
  page
    .getByRole('button', { name, exact: typeof name === 'string' })
    .first()
    .tap();
/**
 * Tells the state at this moment and doesn't wait for it to change, hence the `expect.poll` around
 * it where a change is still due.
 */
const canGoOn = (page: Page) => page.getByRole('button', { name: 'Continue' }).isEnabled();
const title = (page: Page, name: string) => page.getByRole('heading', { level: 1, name }).waitFor();

async function openWizard(page: Page, categoryId: string): Promise<void> {
  await page.goto(`${demo.origin}/#/browsingByCategory/${categoryId}`);
  await press(page, /Use this template/);
}

test('a heating plan is made, changed by somebody else, and deleted under the eyes of the first', async () => {
  const anna = await openHome();
  await openWizard(anna, 'ClimateId');
  await press(anna, /^Kitchen/);
  await pause(anna, 1);
  await press(anna, 'Continue');
  await press(anna, /^Weekdays and weekend/);

  const end = anna.getByRole('slider', { name: 'Highest value' }).first();
  const turn = async (key: string, count: number) => {
    await end.focus();
    for (let step = 0; step < count; step++) await anna.keyboard.press(key);
  };
  await anna.getByText('08:00').first().waitFor();
  await turn('PageUp', 5);
  await anna.getByText('This time overlaps with another one.').first().waitFor();
  expect(await canGoOn(anna)).toBe(false);
  // Five steps up and four down leave one, which takes the end from 08:00 to the 10:30 checked
  // below. The other 06:00 to 08:00 has to stay as it was.
  await turn('PageDown', 4);
  await expect.poll(() => canGoOn(anna)).toBe(true);
  // Who looks at the steps before once more loses nothing.
  await press(anna, 'Back');
  await press(anna, 'Back');
  await expect.poll(() => canGoOn(anna)).toBe(true);
  await press(anna, 'Continue');
  await press(anna, /^Weekdays and weekend/);
  await press(anna, 'Continue');
  await press(anna, 'Save');
  await press(anna, 'Not now');
  await title(anna, 'Heating plan Kitchen');
  await anna.getByText('From 06:00 to 10:30').waitFor();
  await anna.getByText('From 06:00 to 08:00').waitFor();

  const ben = await openHome('ben.berg');
  await ben.goto(`${demo.origin}/#${new URL(anna.url()).hash.slice(1)}`);
  await press(ben, 'Edit');
  const conflict = ben.getByText('Some times do not fit together yet');
  await press(ben, 'Add a warm time');
  expect(await conflict.isVisible()).toBe(false);
  await press(ben, 'Add a warm time');
  await conflict.waitFor();
  // Deleted from the highest number down, so that the names of those still to go hold even if the
  // rest are numbered anew.
  await press(ben, 'Delete: Warm time 4');
  await conflict.waitFor({ state: 'hidden' });
  await press(ben, 'Delete: Warm time 3');
  await press(ben, 'Delete: Warm time 2');
  await press(ben, 'Save');
  await press(ben, 'Not now');
  // The first page isn't touched here: the change made in the second has to reach it by itself.
  await expect.poll(() => anna.getByText('From 18:00 to 22:00').count()).toBe(1);
  await press(ben, 'Edit');
  await press(ben, 'Delete');
  await ben.getByRole('dialog').getByRole('button', { name: 'Delete' }).tap();
  await expect.poll(() => anna.url()).not.toContain('summaryViewAbstractScenario');
});

test('a rule for open windows is saved once, whatever happens meanwhile', async () => {
  const page = await openHome();
  await openWizard(page, 'DoorsId');
  await press(page, /^Bedroom/);
  await press(page, 'Continue');
  await page.getByText('Bedroom window').tap();
  await press(page, 'Back');
  await press(page, /^Living room/);
  await press(page, 'Continue');
  // The window of the other room is not in it any more.
  await page.getByText('Terrace door').waitFor();
  expect(await canGoOn(page)).toBe(false);
  await page.getByText('Terrace door').tap();
  await press(page, 'Continue');
  await press(page, 'Continue');
  demo.refuse({ entityType: 'Interaction', errorCode: 'DuplicateSensorCombination' });
  await press(page, 'Save');
  await press(page, 'Go back');
  await title(page, 'Living room: open windows');
  // The page that saves is made again after a pause, and waits on.
  demo.hold('POST', '/api/v1/interaction');
  // Listens before the tap, or a quick request would be missed. `endsWith` leaves out addresses
  // that go on with an id.
  const request = page.waitForRequest(
    (each) => each.method() === 'POST' && each.url().endsWith('/interaction'),
  );
  await press(page, 'Save');
  const sent = await request;
  await pause(page, 10, () => {
    demo.release();
    return sent.response();
  });
  await press(page, 'Not now');
  await title(page, 'Living room: open windows');

  const client = await new TestClient(demo.origin).signIn('anna.berg');
  const names = (await client.get('interaction')).map(({ name }: { name: string }) => name);
  expect(names.filter((name: string) => name === 'Living room: open windows')).toHaveLength(1);
  const writes = demo
    .requests()
    .filter(({ method, path }) => method !== 'GET' && path.startsWith('/api/v1/interaction'));
  // Two writes, the refused one and the held one, under one id: saving again after a refusal
  // reuses it, and neither the pause nor the remade page has sent a third.
  expect(writes).toHaveLength(2);
  expect(new Set(writes.map(({ body }) => (body as { id: string }).id)).size).toBe(1);

  // Past the templates and the steps of the wizard.
  await press(page, 'Back');
  await atHome(page);
});

test('a wizard that has nothing to offer leads to the devices it needs', async () => {
  demo.reset('emptyVirtual');
  demo.time(0);
  const page = await startApp(await newPhone('anna.berg'), '/#/browsingByCategory/ClimateId');
  await press(page, /Use this template/);
  await page.getByText('One of these thermostats').waitFor();
  await page.getByRole('link', { name: 'Wall thermostat' }).tap();
  await expect.poll(() => page.url()).toContain('DKN');
});

test('a window that was removed goes out of its rule, at the next start of the app and while it is open', async () => {
  const client = await new TestClient(demo.origin).signIn('anna.berg');
  const [rules, devices] = [await client.get('interaction'), await client.get('device')];
  const deviceNamed = (name: string) => devices.find(({ config }: Device) => config.name === name);
  const linkOf = (name: string) => deviceNamed(name).capabilities[0];
  const rule = rules.find(({ name }: InteractionDto) => name === 'Kitchen: open windows');
  // Copies a trigger or constraint through its JSON text with the kitchen window's link exchanged,
  // so the copy differs in nothing else.
  const forOther = (part: unknown, name: string) =>
    JSON.parse(JSON.stringify(part).replaceAll(linkOf('Kitchen window'), linkOf(name)));
  const windows = ["Mia's window", 'Front door'];
  // The copies are made from the list as it was, since the assignment comes last: one entry
  // becomes three, not more with each window.
  for (const part of rule.rules)
    for (const list of ['triggers', 'constraints'])
      part[list] = [...part[list], ...windows.flatMap((name) => forOther(part[list], name))];
  await client.send('PUT', `interaction/${rule.id}`, rule);

  const remove = (name: string) => client.send('DELETE', `device/${deviceNamed(name).id}`);
  const windowsLeft = async () => (await client.get(`interaction/${rule.id}`)).rules[1].constraints.length;
  // Goes before the app starts, so the start has to tidy up; the second goes while the home is
  // open. The count falls from three to two to one, the kitchen window's own.
  await remove("Mia's window");
  await openHome();
  await expect.poll(windowsLeft).toBe(2);
  await remove('Front door');
  await expect.poll(windowsLeft).toBe(1);
});
