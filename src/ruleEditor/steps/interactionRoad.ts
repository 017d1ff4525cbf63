import { entityCache } from '../../data/storage/entityCache.ts';
import type { InteractionKey } from '../../rules/model/interactionValueStore.ts';
import type { ScenarioCapabilityType } from '../../rules/model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
// Fills in how the store follows the home while a rule is edited.
import '../../rules/scenarioService.ts';

// One trigger, condition or action is built page by page. Until a page writes it into its rule, it stands apart, and
// whoever leaves the road has changed nothing.

export type InteractionPage =
  | 'specifyCapability'
  | 'specifyDevices'
  | 'specifyBehaviour'
  | 'specifyAction'
  | 'specifyBehaviourValue';

export const getCurrentInteraction = (): ScenarioInteraction | undefined =>
  entityCache.scenarioData.currentInteraction;

export const routeTo = (page: InteractionPage, { ruleId, interactionId }: InteractionKey): string =>
  `/${page}/${ruleId}/${interactionId}`;

function enter(interaction: ScenarioInteraction, page: InteractionPage): string {
  entityCache.scenarioData.currentInteraction = interaction;
  return routeTo(page, { ruleId: interaction.ruleId, interactionId: interaction.id });
}

/** Begins a new trigger, condition or action, and gives the route to its first page. */
export const startInteraction = (type: ScenarioCapabilityType, ruleId: string): string =>
  enter(new ScenarioInteraction(type, ruleId), 'specifyCapability');

/** The pages change a copy, in place. */
export const editInteraction = (interaction: ScenarioInteraction, page: InteractionPage): string =>
  enter(interaction.getCopy(), page);
