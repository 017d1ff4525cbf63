/*
 * Draws the outcome page in a real browser and reads the text it shows for a saved, a switched-off
 * and a refused rule. The last test also presses a button and lets the request behind it fail. The
 * scenario cache is filled before each drawing, because the page settles while it is constructed
 * whether it knows the rule.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { errorCodes } from '../../config/errorCodes.ts';
import { setActive } from '../../data/domain/scenarioDtoHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { getScenarioById, putScenario } from '../../data/transport/homeOperations.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { incomplete, unanswered } from '../../rules/ruleRoutes.ts';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { languageService } from '../../text/languageService.ts';
import { PositiveFeedbackPage } from './positiveFeedbackPage.tsx';

// With spy the module keeps its real functions, and a test can still replace single ones, as the
// last test does.
vi.mock('../../data/transport/homeOperations.ts', { spy: true });

storeRegistration();
afterEach(clearDrawing);

// The 'valid' rows differ only in the active flag and the 'error' rows only in the reason. A
// refusal without a reason has to give the general text.
test.each([
  ['valid', true, undefined, 'It works from now on.'],
  ['valid', false, undefined, 'It is still switched off.'],
  ['error', true, undefined, 'The central unit has not accepted it.'],
  ['error', true, incomplete, 'Something is missing in it.'],
  ['error', true, unanswered, 'The central unit has not answered.'],
])('the outcome "%s" of a rule (active: %s, reason: %s)', async (status, active, errorCode, text) => {
  languageService.setLanguage('en');
  const rule = {
    id: 'hall',
    name: 'Hall',
    rules: [],
    tags: { category: 'LightId' },
  } as unknown as InteractionDto;
  setActive(rule, active);
  // Without this entry the page would find no rule and leave for the list of scenarios.
  void entityCache.scenarios.set({ hall: rule });
  draw(<PositiveFeedbackPage params={{ status, scenarioId: 'hall', errorCode }} />);
  await expect.poll(() => document.body.textContent).toContain(text);
});

test('a rule that cannot be shown on the home screen is saved all the same', async () => {
  languageService.setLanguage('en');
  const rule = { id: 'hall', name: 'Hall', rules: [], tags: { category: 'LightId' } };
  void entityCache.scenarios.set({ hall: rule });
  vi.mocked(getScenarioById).mockResolvedValue(rule);
  // The rule itself counts as saved by now. Only the later step fails, so the title must stay
  // beside the error.
  vi.mocked(putScenario).mockRejectedValue({ errorcode: errorCodes.invalidInteraction });
  draw(<PositiveFeedbackPage params={{ status: 'valid', scenarioId: 'hall' }} />);
  await page.getByRole('button', { name: 'Show on home screen' }).click();
  await expect.element(page.getByText(/It is not on the home screen yet/)).toBeVisible();
  await expect.element(page.getByText('Your rule is saved')).toBeVisible();
});
