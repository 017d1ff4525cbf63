import { entityCache } from '../data/storage/entityCache.ts';
import type { Scenario } from './scenario.ts';
import { getScenarioById as convertScenario } from './scenarioConversion.ts';

/** Rule sets whose save the central unit has not confirmed yet. */
const pendingSaves = new Set<string>();

export const updatePendingState = (scenarioId: string): void => void pendingSaves.delete(scenarioId);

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

export const getScenarioCategoryID = (scenarioId: string): string | undefined =>
  convertScenario(scenarioId)?.category;

/** Scenarios that no template stands behind come back as they are; templates come with the rule editor. */
export const prepareScenarioSummary = <S extends Scenario | undefined>(scenario: S): S => scenario;
