/*
 * Runs two wizard pages in a real browser: one test for the question asked on leaving with
 * changes, one for a slider value that has to last. Both set the language first, since they find
 * elements by their English texts, and get the controller from the factory the pages use before
 * drawing.
 */
import { afterEach, expect, test } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { clearDrawing, draw, drawPage } from '../../gallery/draw.tsx';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { languageService } from '../../text/languageService.ts';
import { getVirtualResidentController } from '../templateControllerFactory.ts';
import { VirtualResidentLightsSettingsPage } from './virtualResidentLightsSettingsPage.tsx';
import { VirtualResidentTimespanStepPage } from './virtualResidentTimespanStepPage.tsx';

storeRegistration();
afterEach(clearDrawing);

test('the cross asks before it gives up times that were changed', async () => {
  languageService.setLanguage('en');
  getVirtualResidentController(undefined, true);
  draw(<VirtualResidentTimespanStepPage params={{}} />);
  // The switch changes the view model, and without a change there would be nothing to ask about.
  await page.getByRole('switch', { name: 'In the morning' }).click();
  await page.getByRole('button', { name: 'Close' }).click();
  await expect.element(page.getByText('Leave without saving?')).toBeVisible();
});

test('how long lamps stay on stands as it was chosen, after another choice and after a pause', async () => {
  languageService.setLanguage('en');
  getVirtualResidentController(undefined, true);
  const rest = drawPage(<VirtualResidentLightsSettingsPage params={{}} />);
  const longest = page.getByRole('slider', { name: 'Highest value' });
  // 1800 seconds, worded by getDuration as 1800 / 60 = 30 minutes.
  await expect.element(longest).toHaveAttribute('aria-valuetext', '30\u00a0min');
  (longest.element() as HTMLElement).focus();
  // Jumps to the end of the range, 86400 seconds, which reads as 24 hours.
  await userEvent.keyboard('{End}');
  await expect.element(longest).toHaveAttribute('aria-valuetext', '24\u00a0h');
  // This choice saves the count and the times together, so the times must come through unchanged.
  await page.getByText('Up to ten times').click();
  await expect.element(longest).toHaveAttribute('aria-valuetext', '24\u00a0h');
  rest(true);
  rest(false);
  await expect.element(longest).toHaveAttribute('aria-valuetext', '24\u00a0h');
});
