/*
 * Drives the report pages through their visible names and checks that live changes, steps between
 * weeks and a comparison show up there. The tests each start from a page given by openHome, and
 * two of them let openReport walk through the menu to one device. What is expected is often a
 * difference from a text read earlier in the same test, so that reading has to come before the tap
 * or the event that changes it.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { demo, openHome, pause } from './phone.ts';

const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true });
const text = (page: Page, words: string) => page.getByText(words, { exact: true });

async function openReport(page: Page, room: string, device: string): Promise<void> {
  // These names match as parts of a longer name, because exact is not set here as it is in button
  // and text. A link that shows a state beside the device's name is therefore still found.
  await page.getByRole('button', { name: 'Menu' }).tap();
  await page.getByRole('link', { name: 'Reports' }).tap();
  await page.getByRole('heading', { name: room }).tap();
  await page.getByRole('link', { name: device }).tap();
}

test('a door that opens is the latest of its room', async () => {
  const page = await openHome();
  await page.getByRole('button', { name: 'Menu' }).tap();
  await page.getByRole('link', { name: 'Reports' }).tap();
  await page.getByRole('heading', { name: 'Living room' }).tap();
  const door = page.getByRole('link', { name: 'Terrace door' });
  // The text kept in the next line has to be the loaded one. Without this wait, the end of loading
  // could pass for the change that the test looks for.
  await door.getByText('Opened').waitFor();
  const before = await door.textContent();
  demo.operate('Terrace door', { isOpen: true });
  await expect.poll(() => door.textContent()).not.toBe(before);
  await door.getByText(/^Today/).waitFor();
});

test('what was used last week, and when: in columns with tariffs and cost, beside the week before', async () => {
  const page = await openHome();
  await openReport(page, 'Hall', 'Electricity meter');
  await button(page, 'Day').tap();
  await button(page, 'Week').tap();
  const range = page.locator('.report_range');
  const thisWeek = await range.textContent();
  await button(page, 'Earlier').tap();
  await expect.poll(() => range.textContent()).not.toBe(thisWeek);
  // A finger in the middle of the chart, which is a Thursday.
  await page.locator('canvas').tap();
  const values = page.getByRole('table');
  // Cells follow each other without a space in textContent, so a figure comes right after the
  // colon: "Night):1.25 kWh 0.40 €" matches, with two decimals in both figures, and "Evening):"
  // has to follow later.
  const thursday = /Night\):\d+\.\d\d kWh \d+\.\d\d €.*Evening\):\d/;
  await expect.poll(() => values.textContent()).toMatch(thursday);
  const heading = await range.textContent();
  await button(page, 'Compare').tap();
  await page
    .getByRole('button', { name: /Second period/ })
    .getByText(heading!)
    .waitFor();
  await expect.poll(() => values.textContent()).toMatch(/First period:\d.*Second period:\d/);

  // Neither this way nor a pause leads to another week.
  await button(page, 'Back').tap();
  // Back leaves the comparison but has to keep the chosen week, not return to the current one.
  await expect.poll(() => range.textContent()).toBe(heading);
  await values.waitFor();
  await page.locator('canvas').tap();
  await expect.poll(() => values.textContent()).toMatch(thursday);
  // Kept so that the table can be compared word for word after the pause; the pattern alone would
  // also fit another Thursday.
  const thursdays = await values.textContent();
  await pause(page, 9);
  await page.locator('.chart_strip').waitFor();
  expect(await range.textContent()).toBe(heading);
  await expect.poll(() => values.textContent()).toBe(thursdays);
  await button(page, 'Back').tap();
  await page.getByRole('link', { name: 'Electricity meter' }).tap();
  await button(page, 'Day').waitFor();
});

test('days without an alarm have their own heading and say that there is nothing', async () => {
  const page = await openHome();
  await openReport(page, 'Hall', 'Smoke detector');
  await text(page, 'No data').waitFor();
  const heading = page.locator('.report_range');
  const seen = new Set([await heading.textContent()]);
  for (const days of [2, 3, 4]) {
    await button(page, 'Earlier').tap();
    // The set ignores a heading it already has, so polling may add the same text again. It starts
    // with one heading and grows to 2, 3 and 4, which proves that each step back brings a heading
    // not seen before.
    await expect.poll(async () => seen.add(await heading.textContent()).size).toBe(days);
    await text(page, 'No data').waitFor();
  }
});
