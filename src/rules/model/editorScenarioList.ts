/*
 * Looks up, adds, replaces and removes scenarios in the one array that the entity cache holds. The
 * functions fetch that array through `working` when they are called, and `fillScenarios` changes
 * its contents in place, so the array itself stays the same object. The adding functions return an
 * id, which is what the lookups and `dropEditedScenario` take afterwards. An id that matches
 * nothing leaves the list as it is.
 */
import { entityCache } from '../../data/storage/entityCache.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { summaryRoute } from '../ruleRoutes.ts';
import { Scenario, type ScenarioMetadata } from './scenario.ts';
import type { ScenarioInteraction } from './scenarioInteraction.ts';
import type { ScenarioDeviceModel } from './scenarioModels.ts';
import { ScenarioRule } from './scenarioRule.ts';

/** The scenarios that the editor works on, stored and new ones alike. */
const working = (): Scenario[] => entityCache.scenarioData.scenarios;

export const getEditedScenario = (id: string | undefined): Scenario | undefined =>
  working().find((scenario) => scenario.id === id);

export function fillScenarios(scenarios: readonly Scenario[]): void {
  working().splice(0, Infinity, ...scenarios);
}

/** @public */
export const clearScenarios = (): void => fillScenarios([]);

/**
 * True when exactly one scenario went: with three scenarios and one match, 3 - 2 = 1. An unknown
 * id gives 0 and so false.
 */
export function dropEditedScenario(id: string): boolean {
  // Read before the list is refilled, since the refill changes the same array and would make both
  // lengths equal.
  const before = working().length;
  fillScenarios(working().filter((scenario) => scenario.id !== id));
  return before - working().length === 1;
}

function createCustomScenario(): Scenario {
  const scenario = new Scenario();
  scenario.setMetadata({ isActive: true, showActive: true });
  scenario.addRule(new ScenarioRule());
  return scenario;
}

/**
 * Without an argument each call builds a fresh scenario with one empty rule. The cleared edit mode
 * makes `getScenarioEditRoute` lead to the page for new scenarios until `setEditMode` says
 * otherwise.
 */
export function addNewScenario(scenario = createCustomScenario()): string {
  scenario.isInEditMode = false;
  working().push(scenario);
  return scenario.id;
}

export function addNewPredefinedScenario(
  given?: Scenario,
  isPredefinedScenario = true,
  name?: string,
): string {
  // The flag and the name count only when no scenario is given; a given one is added unchanged.
  const scenario = given ?? Object.assign(new Scenario(), { isPredefinedScenario, name, isActive: true });
  working().push(scenario);
  return scenario.id;
}

/** @public */
export const updateMetadata = (id: string, metadata: ScenarioMetadata): void =>
  getEditedScenario(id)?.setMetadata(metadata);

export function setEditMode(id: string, editing: boolean): void {
  const scenario = getEditedScenario(id);
  if (scenario) scenario.isInEditMode = editing;
}

/** @public */
export const getScenarioNameByRuleWithId = (ruleId: string): string | undefined =>
  working().find((scenario) => scenario.getRule(ruleId))?.name;

type MappingIds = (string | undefined)[][];

/** The ids of the chosen behaviours, rule by rule. @public */
export function getMappingIds({ rules }: Scenario): Record<'trigger' | 'conditions' | 'actions', MappingIds> {
  // An interaction without a chosen behaviour yields undefined instead of being left out, so
  // positions match those in the rule.
  const idsOf = (interactions: ScenarioInteraction[]) =>
    interactions.map(({ behaviour }) => behaviour?.item?.id);
  return {
    trigger: rules.map(({ triggers }) => idsOf(triggers)),
    conditions: rules.map(({ conditions }) => idsOf(conditions)),
    actions: rules.map(({ actions }) => idsOf(actions)),
  };
}

/** Interactions of a ready-made rule may share their devices: the others take them over. */
export function syncInteractionsDevices(
  { rules }: Scenario,
  interactionId: string,
  syncId: string,
  devices: ScenarioDeviceModel[],
): ScenarioInteraction[] {
  const others = rules
    .flatMap(({ interactions }) => interactions)
    .filter((interaction) => interaction.id !== interactionId && interaction.syncId === syncId);
  // The interactions all get the same array, not copies of it. Their stored records are dropped
  // because a save would otherwise write those, with the former devices.
  for (const interaction of others) Object.assign(interaction, { devices, storedParts: undefined });
  return others;
}

/** Where the pages that edit a part of the scenario lead back to: to where it stood, so by `goBackTo`. */
export function getScenarioEditRoute({ id, isPredefinedScenario, isInEditMode }: Scenario): string {
  // Comes first, so for a ready-made scenario the edit mode has no say in the route.
  if (isPredefinedScenario) {
    const route = summaryRoute(id);
    // The address may go on with the carousel's slide.
    return NavigationHistoryCache.getFilteredBackUrl([route.slice(1)], null, route);
  }
  return isInEditMode ? '/editScenario' : '/newScenario';
}
