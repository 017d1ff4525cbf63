import { afterEach, expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { languageService } from '../../text/languageService.ts';
import { getVirtualResidentController } from '../templateControllerFactory.ts';
import { VirtualResidentTimespanStepPage } from './virtualResidentTimespanStepPage.tsx';

storeRegistration();
afterEach(clearDrawing);

test('the cross asks before it gives up times that were changed', async () => {
  languageService.setLanguage('en');
  getVirtualResidentController(undefined, true);
  draw(<VirtualResidentTimespanStepPage params={{}} />);
  await page.getByRole('switch', { name: 'In the morning' }).click();
  await page.getByRole('button', { name: 'Close' }).click();
  await expect.element(page.getByText('Leave without saving?')).toBeVisible();
});
