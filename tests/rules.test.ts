/*
 * Follows rules through their life: built by hand, made from a template, edited, refused on
 * saving, and changed or deleted by another phone. The tests tap through the app while demo plays
 * the home, whose devices they operate and whose answers they can refuse or lose. openRules
 * returns once the list is there, and choose and row find their targets by name. Where two phones
 * matter, a TestClient stands for the second one.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { TestClient } from '../demo/testClient.ts';
import { demo, openHome, openLights, tile } from './phone.ts';

/**
 * A string matches here as part of a name and without regard to case, so the first of several
 * matches is tapped. Short names such as 'Light' depend on the order of the buttons on the page.
 */
const choose = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().tap();
/**
 * The name is anchored at the start, so the link may go on with other text. It enters the pattern
 * unescaped: a name with a dot or bracket would need escaping first.
 */
const row = (page: Page, name: string) => page.getByRole('link', { name: new RegExp(`^${name}`) });

async function openRules(page: Page): Promise<void> {
  await choose(page, 'Menu');
  await page.getByRole('link', { name: 'Rules' }).tap();
  // Waits for a known rule, so that callers find a loaded list and not an empty page.
  await row(page, 'Hall light').waitFor();
}

/** Says that it is night, whatever the time of the test. */
const darken = () => demo.operate('Sunrise and sunset', { isDay: false });

test('somebody who has never written a rule makes one that works', async () => {
  const page = await openHome();
  await openRules(page);
  await page.getByRole('link', { name: 'Add' }).tap();
  await choose(page, 'Build a rule');

  // When the hall detector sees somebody …
  await choose(page, 'Choose');
  await choose(page, /^Motion/);
  await page.getByText('Hall motion').tap();
  await choose(page, 'Continue');
  await choose(page, 'detects motion');
  // … after sunset …
  await choose(page, 'Add a trigger or condition');
  await choose(page, /^Sun/);
  await choose(page, 'is down');
  // … light for two minutes.
  await choose(page, 'Choose');
  await choose(page, /^Switch/);
  await page.getByText('Hall light').tap();
  await choose(page, 'Continue');
  await choose(page, 'switch on for');
  await choose(page, 'Continue');
  // The proposed time is taken as it stands; this wait makes sure that it is the one the test
  // speaks of.
  await page.getByRole('button', { name: '2 min' }).waitFor();
  await choose(page, 'Continue');
  await page.getByLabel('Name').fill('Evening hall');
  await choose(page, 'Light');
  await choose(page, 'Save');
  await choose(page, 'Show on home screen');

  await openLights(page);
  await row(page, 'Evening hall').waitFor();
  const lamp = tile(page, 'Hall light');
  // Both locators must match the same element, so the wait ends when this very tile is a switch in
  // the wanted state.
  const isOn = (checked: boolean) => lamp.and(page.getByRole('switch', { checked })).waitFor();
  // The lamp has to be seen off first, or the light below could have been on before the motion.
  await isOn(false);
  darken();
  // Fast enough to wait for the end, slow enough to see the light.
  demo.time(0.01);
  // Comes after darken, because the rule asks for motion and for the sun being down. In the other
  // order the motion could find the condition unmet.
  demo.operate('Hall motion', { motionDetectedCount: 99 });
  await isOn(true);
  await isOn(false);
});

test('a template tells one story: what is chosen in one place follows in the others', async () => {
  const page = await openHome();
  await openRules(page);
  await page.getByRole('link', { name: 'Add' }).tap();
  await choose(page, 'Light');
  await choose(page, /^Light on motion/);

  await choose(page, '5 dimmable lamps');
  // The five lamps are chosen at the start and a tap takes one out, so 5 - 3 leaves the 2 that the
  // story below has to name, both for going on and for going off.
  for (const lamp of ['Ceiling light', 'Desk lamp', 'Dining table']) {
    await page.getByText(lamp, { exact: true }).tap();
  }
  await choose(page, 'Continue');
  await page.getByText('70 %').first().waitFor();
  await choose(page, 'Continue');
  await page.getByText('2 dimmable lamps go to 70 %').waitFor();
  await page.getByText('2 lamps go off').waitFor();
  await choose(page, 'Hall motion');
  await page.getByText('Garden motion').tap();
  await choose(page, 'Continue');
  await page.getByText('Garden motion has seen somebody').waitFor();

  await choose(page, 'Continue');
  await page.getByLabel('Name').tap();
  // Impatience makes no second rule.
  await page.keyboard.press('Enter');
  await page.keyboard.press('Enter');
  await choose(page, 'Not now');
  await page.getByText('Garden motion sees somebody').waitFor();
  // The path is compared as a whole, so requests for a single rule, which carry its id, are not
  // counted.
  const saves = demo.requests().filter(({ path }) => path === '/api/v1/interaction');
  expect(saves.filter(({ method }) => method === 'POST')).toHaveLength(1);
  // The way back passes by the pages that made it.
  await page.goBack();
  await row(page, 'Hall light').waitFor();
});

test('a save that is refused loses no edit', async () => {
  const page = await openHome();
  await openRules(page);
  await row(page, 'Hall light').tap();
  await choose(page, 'Edit');
  await choose(page, 'Delete: Part 1');
  // Waits until the part is really gone from the page, so that the save below carries the
  // deletion.
  await page.getByText('Part 1').waitFor({ state: 'detached' });
  demo.fail('PUT', '/api/v1/interaction/*');
  await choose(page, 'Save');
  await choose(page, 'Go back');
  // This part of the rule shows that the editor is back with its content. The count below does not
  // wait, so it would mean little on a page still being drawn.
  await page.getByText('after 2 minutes').waitFor();
  expect(await page.getByText('Part 1').count()).toBe(0);

  // It arrives, and nobody hears of it.
  demo.loseAnswer('PUT', '/api/v1/interaction/*');
  await choose(page, 'Save');
  // The home has stored the rule although the answer was lost. The app must end on the page of the
  // rule, as after a normal save.
  await page.getByRole('switch', { name: 'Active' }).waitFor();
  await page.getByText('after 2 minutes').waitFor();
});

test('what was not saved leaves no trace, and what another phone does arrives', async () => {
  const page = await openHome();
  await openRules(page);
  await row(page, 'Hall light').tap();
  await page.getByText('switch on', { exact: true }).waitFor();
  await choose(page, 'Edit');
  await choose(page, 'Delete: Part 1');
  await page.getByText('switch on', { exact: true }).waitFor({ state: 'detached' });
  await choose(page, 'Close');
  await choose(page, 'OK');
  // Seen, gone and seen again: the deletion was visible in the editor, and giving up the edit
  // restores what the home has.
  await page.getByText('switch on', { exact: true }).waitFor();

  const anna = await new TestClient(demo.origin).signIn('anna.berg');
  const rules: { id: string; name: string }[] = await anna.get('interaction');
  const rule = rules.find(({ name }) => name === 'Hall light')!;
  // The whole rule goes back with one field changed, so the new name is the one difference that
  // the open page has to pick up.
  await anna.send('PUT', `interaction/${rule.id}`, { ...rule, name: 'Way home' });
  await page.getByRole('heading', { name: 'Way home' }).waitFor();
  await anna.send('DELETE', `interaction/${rule.id}`);
  // A row that is still there is awaited first. On a page without the list, 'Way home' would count
  // as detached at once.
  await row(page, 'Dry bathroom').waitFor();
  await row(page, 'Way home').waitFor({ state: 'detached' });
});
