import { sortBy } from 'es-toolkit';
import { getScenarioTemplateId } from '../../data/domain/scenarioDtoHelpers.ts';
import { getScenariosByCategoryId } from '../../data/domain/scenarioQueries.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { hasMissingDevice } from './templateAvailability.ts';

/** A home needs these once: a category that has one offers no further one. */
const oneOfAKind = {
  categories: ['ClimateId', 'SecurityId'],
  templates: ['EcoOverwrite', 'VirtualResident'],
};

/** The ready-made scenarios that a category offers. Those that the home lacks devices for come last. */
export function getPredefinedScenarios(
  templates: readonly ScenarioTemplate[],
  categoryId: string,
): ScenarioTemplate[] {
  const isLimited = oneOfAKind.categories.includes(categoryId);
  const existing = new Set(isLimited ? getScenariosByCategoryId(categoryId).map(getScenarioTemplateId) : []);
  const offered = templates.filter(
    ({ Categories, ScenarioId }) =>
      Categories?.includes(categoryId) &&
      !(oneOfAKind.templates.includes(ScenarioId) && existing.has(ScenarioId)),
  );
  return sortBy(offered, [hasMissingDevice, ({ PositionInCategory }) => PositionInCategory ?? Infinity]);
}
