/*
 * Checks the text about a heating plan's next change against a fixed clock and a home in Berlin.
 * The cases cover a change today, one on a later day and one a full week ahead.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { standIn } from '../../data/domain/timeZoneFixture.ts';
import type { InteractionDto, RuleDto } from '../../records/ruleRecords.ts';
import { languageService } from '../../text/languageService.ts';
import { getNextChangeText } from './heatingRoomNextChange.ts';

vi.mock('../../data/storage/localDatabase.ts');

/**
 * One bit for each day from Monday on: 1 + 2 + 4 + 8 + 16 = 31, and Sunday is 64.
 */
const [weekdays, sunday, everyDay] = [31, 64, 127];

const from = (startTime: string, dayOfWeek: number): RuleDto => ({
  id: startTime,
  triggers: [{ type: 'CustomTrigger', properties: { startTime, dayOfWeek } }],
  actions: [{ type: 'SetState', target: '', params: { pointTemperature: { type: 'Constant', value: 20 } } }],
});

beforeEach(() => {
  vi.useFakeTimers();
  standIn('Europe/Berlin', 60);
  languageService.setLanguage('en');
});
afterEach(() => void vi.useRealTimers());

// Berlin is an hour ahead of these winter times. In the second case it is Friday, 22:30, so 22:00
// is over, Saturday has no rule and Sunday comes next.
test.each<[string, string, RuleDto[], string]>([
  ['later today', '2026-12-28T18:00Z', [from('06:00', everyDay), from('22:00', everyDay)], 'today, 22:00'],
  ['on another day', '2027-01-01T21:30Z', [from('22:00', weekdays), from('08:30', sunday)], 'Sunday, 08:30'],
  // By the home's clock it is Monday already.
  ['in a week', '2026-12-27T23:30Z', [from('00:15', 1)], 'Monday, 00:15'],
])('a heating plan acts next %s', (_when, now, rules, expected) => {
  vi.setSystemTime(now);
  const plan: InteractionDto = { id: 'p', name: 'Plan', tags: { TemplateId: 'HeatingRoom' }, rules };
  expect(getNextChangeText(plan)).toBe(`Next: ${expected}.`);
  // The same rules without the template's tag are no heating plan and give no text.
  expect(getNextChangeText({ ...plan, tags: {} })).toBe('');
});
