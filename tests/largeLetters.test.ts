/*
 * Opens many views in a small window with large letters and checks that no text is cut off. For
 * each view, look goes to an address, taps through the given names and waits for a text that
 * proves the view is there. Then cutOff measures the elements inside the page and returns those
 * that don't fit, so an empty list is a pass and a failure names the culprits.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { openHome } from './phone.ts';

/** Texts that leave the screen, or the box that hides what doesn't fit into it. */
const cutOff = (page: Page): Promise<string[]> =>
  page.evaluate(() => {
    // An open dialog is measured instead of the page behind it.
    const screen = document.querySelector('dialog[open]') ?? document.querySelector('main')!;
    const isCut = (element: Element): boolean => {
      const { scrollWidth, clientWidth, scrollHeight, clientHeight } = element;
      const { overflowX, overflowY, position } = getComputedStyle(element);
      // A pixel is lost where lines end between two.
      const isTooWide = scrollWidth > clientWidth + 1 && overflowX !== 'visible' && clientWidth > 1;
      // Only hidden overflow counts here, since a box that scrolls still lets its text be reached.
      // With a height of 100, a content of 102 passes and 103 is reported.
      const isTooHigh = scrollHeight > clientHeight + 2 && overflowY === 'hidden' && position !== 'absolute';
      return element.checkVisibility() && (isTooWide || isTooHigh);
    };
    // The screen itself is put in by hand, as querySelectorAll finds only what lies inside it.
    return [
      screen,
      ...screen.querySelectorAll(
        ':is(h1, h2, h3, p, span, strong, small, button, a, td, label, .modal-body)',
      ),
    ]
      .filter((element) => element.textContent.trim() && isCut(element))
      .map((element) => `${element.tagName} ${element.textContent.slice(0, 60)}`);
  });

test('nothing is cut off on a small phone with letters twice as large', async () => {
  const page = await openHome();
  const browser = await page.context().newCDPSession(page);
  // Chromium's own protocol sets the default letter size, usually 16, to 32. Sizes that build on
  // the default grow with it, as they do by the user's setting.
  await browser.send('Page.setFontSizes', { fontSizes: { standard: 32 } });
  await page.setViewportSize({ width: 320, height: 568 });

  // Some entries are buttons and others links, so either will do.
  const named = (name: string | RegExp) =>
    page.getByRole('button', { name }).or(page.getByRole('link', { name }));
  const look = async (path: string, taps: (string | RegExp)[], seen: string) => {
    await page.evaluate((hash) => (location.hash = hash), path);
    for (const name of taps) await named(name).first().tap();
    await page.getByText(seen, { exact: true }).first().waitFor();
    // A chart on its way may take more room for a moment.
    await expect.poll(() => cutOff(page), { message: seen }).toEqual([]);
  };
  await look('/home', [/^Climate/], 'Heating system');
  await look('/home', [/^Security/], 'All pictures');
  await look('/devices', ['Living room', /^Living room thermostat/], 'Thermostats');
  await look('/devices', ['Hall', /^Unlock: Front/, /^Unlock$/], 'Enter the PIN');
  // Left open, the dialog would go on being measured in place of the pages that follow.
  await page.getByRole('button', { name: 'Close' }).tap();
  await look('/reports', ['Living room'], 'Radiator by the sofa');
  await look('/scenarios', [/^Fresh air for the bathroom/], 'Active');
  await look('/addScenario', ['Build a rule', 'Choose', /^Temperature/], 'All devices');
  await look('/settings', [], 'Sign out');
});
