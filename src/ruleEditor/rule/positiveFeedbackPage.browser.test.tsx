import { afterEach, expect, test } from 'vitest';
import { setActive } from '../../data/domain/scenarioDtoHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { incomplete } from '../../rules/ruleRoutes.ts';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { languageService } from '../../text/languageService.ts';
import { PositiveFeedbackPage } from './positiveFeedbackPage.tsx';

storeRegistration();
afterEach(clearDrawing);

test.each([
  ['valid', true, undefined, 'It works from now on.'],
  ['valid', false, undefined, 'It is still switched off.'],
  ['error', true, undefined, 'The central unit has not accepted it.'],
  ['error', true, incomplete, 'Something is missing in it.'],
])('the outcome "%s" of a rule (active: %s, reason: %s)', async (status, active, errorCode, text) => {
  languageService.setLanguage('en');
  const rule = {
    id: 'hall',
    name: 'Hall',
    rules: [],
    tags: { category: 'LightId' },
  } as unknown as InteractionDto;
  setActive(rule, active);
  void entityCache.scenarios.set({ hall: rule });
  draw(<PositiveFeedbackPage params={{ status, scenarioId: 'hall', errorCode }} />);
  await expect.poll(() => document.body.textContent).toContain(text);
});
