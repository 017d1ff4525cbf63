import { minBy } from 'es-toolkit';
import { getScenarioTemplateId } from '../../data/domain/scenarioDtoHelpers.ts';
import { clockAtHome, currentFormats } from '../../data/domain/shcTimeHelpers.ts';
import type { Dayjs } from '../../data/domain/time.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { languageService } from '../../text/languageService.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { readPoint } from './heatingRoomConverter.ts';

/** Also the same day of next week: today's times may all be over. */
function findNextChange({ rules }: InteractionDto, now: Dayjs): Dayjs | undefined {
  const points = rules.map(readPoint).filter((point) => point !== undefined);
  const moments = Array.from({ length: 8 }, (_, days) => now.startOf('day').add(days, 'day')).flatMap(
    (day) => {
      const weekday = 1 << ((day.day() + 6) % 7);
      return points.filter(({ dayOfWeek }) => dayOfWeek & weekday).map(({ hour }) => day.add(hour, 'hour'));
    },
  );
  return minBy(
    moments.filter((moment) => moment.isAfter(now)),
    (moment) => moment.valueOf(),
  );
}

/**
 * "Next: today, 22:00." A heating plan acts at its times alone: whoever is cold and makes a warm time longer waits
 * for the next one. Nothing for other rules.
 */
export function getNextChangeText(scenario: InteractionDto): string {
  const now = clockAtHome(Date.now());
  const next = getScenarioTemplateId(scenario) === 'HeatingRoom' ? findNextChange(scenario, now) : undefined;
  if (!next) return '';
  const day = next.isSame(now, 'day')
    ? coreLocalise('HeatingPlanToday')
    : next.locale(languageService.getCurrentLanguage()).format('dddd');
  return coreLocalise('HeatingPlanNextChange')
    .replace('{day}', () => day)
    .replace('{time}', () => next.format(currentFormats().hour));
}
