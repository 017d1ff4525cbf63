/*
 * Adds three devices through the app's pages, from the choice of the kind to the end: a plug
 * switch, a lamp with a PIN and a plug whose driver is missing. On the way the tests go back, to
 * see that entries stay and finished steps aren't asked for again. They also pause the app while a
 * device is busy, since the user may look elsewhere just then.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { category, demo, openHome, pause, soon, tile } from './phone.ts';

const button = (page: Page, name: string | RegExp) => page.getByRole('button', { name });
/**
 * A new hash changes the page without loading the document again, so the running app keeps its
 * state.
 */
const open = (page: Page, path: string) => page.evaluate((to) => (location.hash = to), path);
/**
 * Keeps the order of the log, so a start and its end can be told apart. Requests without a body or
 * a type drop out, as undefined is no match.
 */
const discoveries = () =>
  demo
    .requests()
    .map(({ body }) => (body as { type?: string } | undefined)?.type)
    .filter((type) => type?.includes('Discovery'));

test('from "add device" to a lamp that stands in a new room and switches', async () => {
  const page = await openHome();
  await open(page, '/addDevice');
  await button(page, /^Plug switch/).tap();
  await button(page, 'Add a room').tap();
  await button(page, 'Dining room').tap();
  await button(page, 'OK').tap();
  await button(page, 'Light').tap();
  await button(page, 'Lamp').tap();
  const name = page.getByRole('textbox', { name: 'Name' });
  await name.fill('Candle');
  await page.goBack();
  // The same way is taken a second time; the name typed before going back has to be there still.
  await button(page, 'Light').tap();
  await button(page, 'Lamp').tap();
  expect(await name.inputValue()).toBe('Candle');
  await button(page, 'OK').tap();
  await button(page, 'Done').tap();

  await category(page, 'Light').waitFor();
  const candle = tile(page, 'Candle');
  const before = await candle.getAttribute('aria-checked');
  await candle.tap();
  await expect.poll(() => candle.getAttribute('aria-checked')).not.toBe(before);
  // Exactly one start and one end: going back and forth must neither begin a second search nor
  // leave the first one running.
  expect(discoveries()).toEqual(['ActivateDeviceDiscovery', 'DeactivateDeviceDiscovery']);
});

test('a lamp with a PIN: first a wrong one, then the right one, and a pause while it is checked', async () => {
  const page = await openHome();
  await open(page, '/addDevice');
  await button(page, /^Bluetooth lamp/).tap();
  // Covers the PIN and the two steps after it, because the wrong PIN is only noticed once they are
  // done and all of it is entered again.
  const enter = async (pin: string) => {
    await page.getByRole('textbox', { name: 'PIN' }).fill(pin);
    await button(page, 'Continue').tap();
    await button(page, 'Hall').tap();
    await button(page, 'OK').tap();
  };
  await enter('4321');
  await button(page, 'Check the entries').tap();
  // Set only after the wrong attempt, so that it holds the save of the right PIN. The pause then
  // falls into the check, and the answer is let go after it.
  demo.hold('PUT', '/api/v1/device/*');
  await enter('1234');
  await page.getByText('The lamp checks the PIN …').waitFor();
  await pause(page, 0.5);
  demo.release();
  await page.getByText('The lamp blinks twice').waitFor();
  await button(page, 'Continue').tap();
  await page.getByText('You can find it on the home screen').waitFor();
});

test('a device whose driver has to be installed first, with a restart of the unit', async () => {
  const page = await openHome();
  await open(page, '/selectDeviceCategory');
  await button(page, 'Light and plugs').tap();
  await button(page, /^Wi-Fi plug/).tap();
  await button(page, 'Add now').tap();
  await button(page, 'Install now').tap();
  await button(page, 'Continue').tap();
  await button(page, 'Restart').tap();
  await soon(page, page.getByRole('textbox', { name: 'Name of your Wi-Fi' }));
  // Neither the driver nor the restart comes again on the way back.
  await page.goBack();
  await button(page, 'Add now').tap();
  await page.getByRole('textbox', { name: 'Name of your Wi-Fi' }).fill('Berg');
  await page.getByRole('textbox', { name: 'Its password' }).fill('secret');
  await button(page, 'Continue').tap();
  await page.getByRole('textbox', { name: 'PIN' }).fill('12345678');
  await button(page, 'Continue').tap();
  await page.getByText('The plug joins your Wi-Fi …').waitFor();
  await pause(page, 0.5);
  await button(page, /^Wi-Fi plug/).waitFor();
  // Only the first two values are compared. If nothing was sent, the question mark makes the
  // comparison fail with undefined instead of throwing.
  const [sent] = await page.evaluate(() => window.demoPhone.notes.espTouch);
  expect(sent?.slice(0, 2)).toEqual(['Berg', 'false']);
});
