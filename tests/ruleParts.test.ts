/*
 * Builds rules tap by tap in the app and then checks them from outside, through a TestClient that
 * reads what the home has stored or sent. One test looks at the stored action after an abandoned
 * edit, the other operates devices and counts the messages that arrive. Both go through beginRule
 * and save, which expect the page to stand at the first and the last step of the rule builder.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { TestClient } from '../demo/testClient.ts';
import type { Message } from '../src/records/records.ts';
import type { InteractionDto } from '../src/records/ruleRecords.ts';
import { demo, openHome, pause } from './phone.ts';

/**
 * The exact flag concerns plain strings; a regular expression matches as it is written, which is
 * why names with a changing end are given as /^…/. The first match is taken because a tap on
 * several matches would throw.
 */
const choose = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: true }).first().tap();

async function openRules(page: Page): Promise<void> {
  await choose(page, 'Menu');
  await page.getByRole('link', { name: 'Rules' }).tap();
}

/**
 * Ends on the list of triggers, so the next call has to choose one of them.
 */
async function beginRule(page: Page): Promise<void> {
  await openRules(page);
  await page.getByRole('link', { name: 'Add' }).tap();
  await choose(page, 'Build a rule');
  await choose(page, 'Choose');
}

async function save(page: Page, name: string): Promise<void> {
  await choose(page, 'Continue');
  await page.getByLabel('Name').fill(name);
  await choose(page, 'Save');
  await page.getByText('Your rule is saved').waitFor();
  await choose(page, 'OK');
}

test('a lamp that takes its time still does when another action was tried and given up', async () => {
  const page = await openHome();
  await beginRule(page);
  await choose(page, /^By hand/);
  await choose(page, 'Choose');
  await choose(page, /^Brightness Lamps/);
  await page.getByText('Reading lamp').tap();
  await choose(page, 'Continue');
  await choose(page, 'dim slowly to');
  await choose(page, 'Continue');
  await save(page, 'Slowly');

  const anna = await new TestClient(demo.origin).signIn('anna.berg');
  // Reads the rule afresh at each call, so it can be polled. It finds the rule by its name and
  // therefore needs save to have finished; before that there would be nothing to take modified
  // from.
  const stored = async (): Promise<InteractionDto> =>
    (await anna.get('interaction')).find(({ name }: InteractionDto) => name === 'Slowly');
  // Taken before the edit, as the mark by which the poll further down knows that the second save
  // has arrived.
  const { modified } = await stored();

  await openRules(page);
  await page.getByRole('link', { name: 'Slowly' }).tap();
  await choose(page, 'Edit');
  await choose(page, 'dim slowly to');
  // The other action is picked and its value page opened, but Close leaves that page before a
  // value is set. The save that follows must still carry the slow action.
  await choose(page, 'dim to');
  await page.getByText('Set the value').waitFor();
  await choose(page, 'Close');
  await choose(page, 'Save');
  await expect.poll(async () => (await stored()).modified).not.toBe(modified);
  const [action] = (await stored()).rules[0]!.actions!;
  // A rampTime of 5 beside the level of 50 shows that the slow action survived. toMatchObject lets
  // the action have further parameters.
  expect(action!.params).toMatchObject({ dimLevel: { value: 50 }, rampTime: { value: 5 } });
});

test('a button calls somebody, but only while it is warm', async () => {
  const page = await openHome();
  await beginRule(page);
  await choose(page, /^Button/);
  await page.getByText('Bedside buttons').tap();
  await choose(page, 'Continue');
  await choose(page, 'is pressed');
  await page.getByText('Button 3').tap();
  await choose(page, 'Continue');

  await choose(page, 'Add a trigger or condition');
  await choose(page, /^Temperature/);
  await page.getByText('Bedroom radiator').tap();
  await choose(page, 'Continue');
  // The proposed range is accepted unchanged. The test relies on 12 lying outside it and 20
  // inside.
  await choose(page, 'is between');
  await choose(page, 'Continue');

  await choose(page, 'Choose');
  await choose(page, /^Notification/);
  await page.getByLabel('Text').fill('Come upstairs');
  await pause(page, 1);
  await choose(page, 'Choose people');
  await page.getByText('Ben').tap();
  await choose(page, 'Back');
  await choose(page, 'Continue');
  await save(page, 'Call');

  const ben = await new TestClient(demo.origin).signIn('ben.berg');
  const calls = async () =>
    (await ben.get('message')).filter(({ properties }: Message) => properties?.text === 'Come upstairs')
      .length;
  demo.operate('Bedroom radiator', { temperature: 12 });
  // The demo counts buttons from 0, so 2 is the "Button 3" chosen in the rule.
  demo.press('Bedside buttons', 2);
  // That nothing happens cannot be polled, since a count of 0 would be right at once. A short real
  // wait gives a wrong call the time to arrive.
  await new Promise((resolve) => setTimeout(resolve, 300));
  expect(await calls()).toBe(0);
  demo.operate('Bedroom radiator', { temperature: 20 });
  // The same press as before; the temperature alone has changed, so it must be what decides.
  demo.press('Bedside buttons', 2);
  await expect.poll(calls).toBe(1);
});
