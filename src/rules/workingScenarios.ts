import { entityCache } from '../data/storage/entityCache.ts';
import type { Scenario } from './scenario.ts';

const working = (): Scenario[] => entityCache.scenarioData.scenarios;

export const getScenarioById = (scenarioId: string | undefined): Scenario | undefined =>
  working().find(({ id }) => id === scenarioId);

export function addNewScenario(scenario: Scenario): string {
  scenario.isInEditMode = false;
  working().push(scenario);
  return scenario.id;
}

export function deleteScenarioWithId(scenarioId: string): boolean {
  const list = working();
  const kept = list.filter(({ id }) => id !== scenarioId);
  const removed = list.length - kept.length;
  list.splice(0, list.length, ...kept);
  return removed === 1;
}

/** Scenarios that no template stands behind come back as they are; templates come with the rule editor. */
export const prepareScenarioSummary = <S extends Scenario | undefined>(scenario: S): S => scenario;
