/*
 * Uses the app without touch, once as a screen reader does and once with the keyboard, to prove
 * that whole tasks can be done that way. The first test sends click events to elements found by
 * role and name; the second moves the focus with Tab and then presses a key, so it also fails when
 * an element cannot be focused. Both set the bedroom to a known temperature before the app starts
 * and read the result from the requests the demo home received.
 */
import type { Locator, Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { demo, newPhone, startApp } from './phone.ts';

/**
 * Taken from Playwright's own signature, so that a mistyped role does not compile.
 */
type Role = Parameters<Page['getByRole']>[0];

/** How warm somebody wants it, as the home was told last. */
const wanted = () =>
  demo
    .requests()
    .filter(({ path }) => path === '/api/v1/action')
    .map(({ body }) => (body as any).params.pointTemperature?.value)
    .at(-1);

/** As a phone's screen reader does: it knows roles and names, and presses without a finger. */
const activate = (page: Page, role: Role, name: string | RegExp) =>
  page
    .getByRole(role, { name, exact: typeof name === 'string' })
    .first()
    .dispatchEvent('click');

test('whoever only listens arranges the home screen, warms a room and builds a rule', async () => {
  // A fixed start makes the result predictable: one arrow key adds half a degree, 21 to 21.5.
  demo.operate('Bedroom', { pointTemperature: 21 });
  const page = await startApp(await newPhone('anna.berg'));
  await activate(page, 'button', 'Arrange categories');
  // The description holds the place in the order. This locator stops matching once Climate has
  // moved from 2 to 1, so the line after the click needs one of its own.
  const climate = page.getByRole('button', { name: 'Move: Climate', description: '2 / 9' });
  await climate.dispatchEvent('click');
  await page.getByRole('button', { name: 'Move: Climate', description: '1 / 9' }).waitFor();
  await activate(page, 'button', 'Save');

  await activate(page, 'button', /^Climate/);
  await activate(page, 'link', 'Bedroom');
  await page.getByRole('slider', { name: 'Target temperature' }).press('ArrowRight');
  await expect.poll(wanted).toBe(21.5);

  await activate(page, 'button', 'Back');
  await activate(page, 'button', 'Menu');
  await activate(page, 'link', 'Rules');
  await activate(page, 'link', 'Add');
  await activate(page, 'button', 'Build a rule');
  await activate(page, 'button', 'Choose');
  await activate(page, 'button', /^By hand/);
  await activate(page, 'button', 'Choose');
  await activate(page, 'button', /^Brightness/);
  await activate(page, 'checkbox', /Reading lamp/);
  await activate(page, 'button', 'Continue');
  await activate(page, 'button', 'dim to');
  await activate(page, 'button', 'Continue');
  // Two steps in a row have a Continue button. Without this wait the second click could land on
  // the step that is just being left.
  await page.getByRole('heading', { name: 'When' }).waitFor();
  await activate(page, 'button', 'Continue');
  await page.getByRole('textbox', { name: 'Name' }).fill('Reading');
  await activate(page, 'button', 'Save');
  await page.getByRole('alert').getByRole('heading', { name: 'Your rule is saved' }).waitFor();
});

/** Presses Tab until the element has the focus. */
async function reach(page: Page, role: Role, name: string | RegExp): Promise<Locator> {
  const target = page.getByRole(role, { name, exact: typeof name === 'string' }).first();
  await target.waitFor();
  const hasFocus = () => target.evaluate((element) => element === document.activeElement);
  // The focus is checked before each press, so an element that already has it takes no Tab at all.
  // The limit of 60 ends the search when the element is never reached.
  for (let presses = 0; presses < 60 && !(await hasFocus()); presses++) await page.keyboard.press('Tab');
  expect(await hasFocus(), `${name} is out of reach`).toBe(true);
  return target;
}

test('keys alone warm a room, switch a rule off and sign out', async () => {
  demo.operate('Bedroom', { pointTemperature: 21 });
  const page = await startApp(await newPhone('anna.berg'));
  const press = async (role: Role, name: string | RegExp) => {
    await reach(page, role, name);
    await page.keyboard.press('Enter');
  };
  await press('button', /^Climate/);
  await press('link', 'Bedroom');
  // No Enter here: the slider itself takes the arrow key.
  await reach(page, 'slider', 'Target temperature');
  await page.keyboard.press('ArrowRight');
  await expect.poll(wanted).toBe(21.5);

  await press('button', 'Back');
  await press('button', 'Menu');
  await press('link', 'Rules');
  await press('link', /^Hall light/);
  const active = await reach(page, 'switch', 'Active');
  for (const checked of [false, true]) {
    await page.keyboard.press('Space');
    await page.getByRole('switch', { name: 'Active', checked }).waitFor();
    // The focus must stay on the switch after it has changed, or the next Space would go to
    // another element.
    await expect.poll(() => active.evaluate((element) => element === document.activeElement)).toBe(true);
  }

  await press('button', 'Back');
  await press('button', 'Menu');
  await press('link', 'Settings');
  await press('button', 'Sign out');
  await press('button', 'Sign in');
  await page.locator('.demo_browser').waitFor();
});
