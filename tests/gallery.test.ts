/*
 * Drives a lamp and a shutter on the gallery page and checks what their sliders show while a
 * command waits, goes unconfirmed or has no value to show. The one test builds up step by step:
 * each part starts from the value the last one left, and the reload relies on the sign-in made at
 * the top.
 */
import { expect, test } from 'vitest';
import { generalStatic } from '../src/config/generalStatic.ts';
import { demo, newPhone, startApp } from './phone.ts';

test('the gallery’s controls move real devices: they wait, are confirmed, or ask', async () => {
  const page = await startApp(await newPhone(), '/gallery.html');
  await page.getByRole('button', { name: 'Sign in as Anna' }).tap();
  const lamp = page.getByRole('group', { name: 'Reading lamp' });
  const handle = lamp.getByRole('slider');
  const waiting = lamp.locator('.slider_container.state_pending');
  const shows = (text: string) => lamp.locator('output', { hasText: text }).waitFor();
  await handle.waitFor();
  demo.operate('Reading lamp', { dimLevel: 40 });
  await shows('40 %');

  demo.hold('POST', '/api/v1/action');
  await handle.press('ArrowRight');
  await waiting.waitFor();
  await shows('41 %');
  demo.release();
  await waiting.waitFor({ state: 'detached' });
  await shows('41 %');

  // With confirmations off, the slider stays pending and no radio counts as checked. Only moving
  // the page's clock on by SHORT_TIMEOUT ends the wait.
  demo.confirm(false);
  await lamp.getByText('100 %').tap();
  await waiting.waitFor();
  expect(await lamp.getByRole('radio', { checked: true }).count()).toBe(0);
  await page.clock.fastForward(generalStatic.SHORT_TIMEOUT);
  await waiting.waitFor({ state: 'detached' });
  await shows('100 %');

  // The next visit goes on with the same sign-in.
  await page.reload();
  const shutter = page.getByRole('group', { name: 'Office shutter' });
  await shutter
    .locator('.slider_container.error output', { hasText: generalStatic.unknownValueSign })
    .waitFor();
  expect(await shutter.getByRole('radio', { disabled: true }).count()).toBe(3);
});
