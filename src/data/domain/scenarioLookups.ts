/*
 * Looks up rule sets by id, by one of their rules or by category. The lookups by id read the
 * entity cache; the category lists filter what the caller passes in.
 */
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { entityCache } from '../storage/entityCache.ts';

export const findScenarioRecord = (id: string | undefined): InteractionDto | undefined =>
  id ? entityCache.scenarios.get(id) : undefined;

/**
 * Takes the id of a single rule and gives the name of the rule set that contains it.
 */
export const getScenarioNameByRuleId = (ruleId: string): string | undefined =>
  entityCache.scenarios.first(({ rules }) => rules?.some(({ id }) => id === ruleId))?.name;

export const getScenarioCategoryID = (id: string): string | undefined =>
  findScenarioRecord(id)?.tags?.category;

export const getScenariosForCategory = (
  scenarios: readonly InteractionDto[],
  categoryId: string,
): InteractionDto[] => scenarios.filter(({ tags }) => tags?.category === categoryId);

/** Those that the home screen shows, in its order. */
export function getCurrentScenarioListForCategory(
  scenarios: readonly InteractionDto[],
  { ShowScenarios }: { ShowScenarios?: readonly string[] },
): InteractionDto[] {
  // The result follows `ShowScenarios`, not `scenarios`: with ['C', 'gone', 'b'] it is C, then b,
  // and the unknown id drops out.
  const byId = new Map(scenarios.map((scenario) => [scenario.id, scenario]));
  return (ShowScenarios ?? []).map((id) => byId.get(id)).filter((scenario) => scenario !== undefined);
}
