/*
 * Takes newer functions away from the browser before the app starts, then signs in and opens the
 * chart of a meter. The pixels on the canvas tell whether the chart was really drawn.
 */
import { expect, test } from 'vitest';
import { atHome, newPhone, signIn, startApp } from './phone.ts';

test('an owner signs in and sees a chart in a web view of 2023', async () => {
  const phone = await newPhone();
  await phone.addInitScript(() => {
    Reflect.deleteProperty(Promise, 'withResolvers');
    Reflect.deleteProperty(Map, 'groupBy');
    Reflect.deleteProperty(window, 'navigation');
    const { addColorStop } = CanvasGradient.prototype;
    // Lets "#ff0000" and "rgba(0, 0, 0, 0.5)" through and throws for "red" or "oklch(…)". The
    // original needs the gradient as its "this".
    CanvasGradient.prototype.addColorStop = function addKnownColour(offset, colour) {
      if (!/^(#|rgba?\()/.test(colour)) throw new SyntaxError(`Not a colour: ${colour}`);
      addColorStop.call(this, offset, colour);
    };
  });
  const page = await startApp(phone);
  await signIn(page, 'Anna');
  await atHome(page);
  await page.getByRole('button', { name: 'Menu' }).tap();
  await page.getByRole('link', { name: 'Reports' }).tap();
  await page.getByRole('heading', { name: 'Hall' }).tap();
  await page.getByRole('link', { name: 'Electricity meter' }).tap();
  // Soon after midnight today has no columns yet.
  await page.getByRole('button', { name: 'Earlier' }).tap();
  const colouredPixels = () =>
    page.locator('canvas').evaluate((canvas: HTMLCanvasElement) => {
      const { data } = canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height);
      // Each pixel has four values, the last being its opacity: indexes 3, 7, 11 and so on. Counts
      // the pixels that are not fully transparent.
      return data.filter((value, index) => index % 4 === 3 && value > 0).length;
    });
  // Columns, not only letters and lines.
  await expect.poll(colouredPixels).toBeGreaterThan(10_000);
});
