/*
 * Takes two wizards from their category to the saved result and checks what the home holds
 * afterwards. The mold protection test reads records through a client of its own, beside the page,
 * to prove that an interrupted save creates things once. The lived-in look is set up on one user's
 * phone and then opened on another's, where the answers must be filled in again.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { TestClient } from '../demo/testClient.ts';
import { demo, openHome } from './phone.ts';

const press = (page: Page, name: string | RegExp) =>
  page
    .getByRole('button', { name, exact: typeof name === 'string' })
    .first()
    .tap();
const canGoOn = (page: Page) => page.getByRole('button', { name: 'Continue' }).isEnabled();

/**
 * The pattern fixes just the start of the button's name, so more text may follow. Characters with
 * a meaning in regular expressions would act as such.
 */
async function openWizard(page: Page, categoryId: string, name: string): Promise<void> {
  await page.goto(`${demo.origin}/#/browsingByCategory/${categoryId}`);
  await press(page, new RegExp(`^${name}`));
}

test('without a fan a state is made, once, and tells when the air outside is drier', async () => {
  const page = await openHome();
  const anna = await new TestClient(demo.origin).signIn('anna.berg');
  const count = async (path: string, nameOf: (record: any) => string, name: string) =>
    (await anna.get(path)).filter((record: object) => nameOf(record) === name).length;
  const states = () => count('device', ({ config }) => config.name, 'Drier air outside');
  // The home may already hold states of this name, so the check below compares with this count.
  const before = await states();

  await openWizard(page, 'ClimateId', 'Mold protection');
  await press(page, 'No fan, notify me');
  await press(page, 'Continue');
  await press(page, /^Bathroom/);
  await press(page, 'Continue');
  await page.getByText('Weather station').waitFor();
  await press(page, 'Continue');
  await page.getByText('You get this notification').waitFor();
  await press(page, 'Continue');
  // The phone loses the home in the middle of it, and the page that saves is made anew.
  demo.hold('POST', '/api/v1/device');
  await press(page, 'Save');
  // This text shows that saving has begun. The stream is dropped while the answer is still held,
  // and the answer follows after that.
  await page.getByText('Saving …').waitFor();
  demo.stream({ drop: true });
  demo.release();
  await press(page, 'Not now');
  await page.getByRole('heading', { level: 1, name: 'Mold protection' }).waitFor();
  expect(await states()).toBe(before + 1);
  expect(await count('interaction', ({ name }) => name, 'Mold protection')).toBe(1);

  // Cold air holds little water: 8 degrees at 70 % is about 6 grams per cubic metre, 22 degrees at
  // 95 % about 18, so the outside is clearly drier.
  demo.operate('Weather station', { temperature: 8, humidity: 70 });
  demo.operate('Bathroom', { temperature: 22, humidity: 95 });
  await expect
    .poll(() =>
      count(
        'message',
        ({ properties }) => properties?.text,
        'The air outside is drier. Time to open a window.',
      ),
    )
    .toBe(1);
});

test('the lived-in look opens on another phone with the answers that were given on the first', async () => {
  const anna = await openHome();
  // Security already has one.
  await openWizard(anna, 'LightingId', 'Lived-in look');
  await press(anna, 'Begin');
  await press(anna, 'Choose lamps');
  await anna.getByText('Floor lamp').tap();
  await press(anna, 'Continue');
  await press(anna, 'Up to ten times');
  await press(anna, 'Continue');
  await anna.getByRole('switch', { name: 'Only on certain days' }).tap();

  const end = anna.getByRole('slider', { name: 'Highest value' });
  const turn = async (place: number, key: string, count: number) => {
    await end.nth(place).focus();
    for (let step = 0; step < count; step++) await anna.keyboard.press(key);
  };
  // 41 presses push the end of the first time into the second, which begins at 18:00. 40 back
  // leave a gain of one press, and the first time ends at 08:15.
  await turn(0, 'ArrowRight', 41);
  await anna.getByText('This time overlaps with another one.').first().waitFor();
  expect(await canGoOn(anna)).toBe(false);
  await turn(0, 'ArrowLeft', 40);
  await turn(1, 'ArrowRight', 4);
  // Polled, since the button may need a moment to come back after the last key.
  await expect.poll(() => canGoOn(anna)).toBe(true);
  await press(anna, 'Continue');
  await press(anna, 'Save');
  await press(anna, 'Not now');
  // The summary shows that the page of the saved result is open, so its address can be handed to
  // the other phone.
  await anna.getByText('Between 06:00 and 08:15').waitFor();

  const ben = await openHome('ben.berg');
  await ben.goto(anna.url());
  await ben.getByText('Between 18:00 and 24:00').waitFor();
  await press(ben, 'Edit');
  await expect
    .poll(() => ben.getByRole('switch', { name: 'Only on certain days', checked: true }).count())
    .toBe(1);
  await ben.getByRole('link', { name: 'Floor lamp' }).tap();
  // aria-current marks the answer that is chosen, not merely offered.
  await ben.locator('[aria-current]', { hasText: 'Up to ten times' }).waitFor();
});
