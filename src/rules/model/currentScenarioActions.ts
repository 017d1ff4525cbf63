import { action, createActionSet } from '../../data/stores/actionSet.ts';
import type { Scenario, ScenarioMetadata } from './scenario.ts';
import type { ScenarioInteraction } from './scenarioInteraction.ts';

/** The scenario being viewed or edited in the rule editor. */
export const currentScenarioActions = createActionSet({
  setScenario: action<[scenarioId: string]>(),
  setEditMode: action<[editing: boolean]>(),
  updateMetadata: action<[metadata: ScenarioMetadata]>(),
  addRule: action(),
  deleteRule: action<[ruleId: string]>(),
  addOrUpdateInteraction: action<[ruleId: string, interaction: ScenarioInteraction]>(),
  deleteInteraction: action<[ruleId: string, interactionId: string]>(),
  setFreezeTime: action<[seconds: number]>(),
  updateScenario: action<[scenario: Scenario]>(),
  updateScenarioInStorage: action<[scenario: Scenario]>(),
  deleteScenario: action(),
});
