/*
 * Runs through the interactions that the template tells of, has each one generated from it, and
 * removes those that end up without a capability. A scenario whose template is not found stays as
 * it is.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { log } from '../log/log.ts';
import type { Scenario } from './model/scenario.ts';
import { generateInteraction } from './readyMade/predefinedInteractionGenerator.ts';
import { findTemplate } from './readyMade/templateLookups.ts';
import { createSaveCallbacks } from './stored/saveCallbacks.ts';

/** Completes what the template of a ready-made scenario tells of. A part that no plug-in knows goes. */
export function completeScenario(scenario: Scenario): void {
  const template = findTemplate(scenario.tags[staticConfig.generalStatic.TEMPLATE_ID]);
  if (!template) return;
  // flatMap builds a list of its own, so deleting an interaction from its rule below does not
  // disturb the loop.
  const interactions = scenario.rules.flatMap((rule) => rule.interactions);
  for (const interaction of interactions.filter((each) => scenario.isToldByTemplate(each))) {
    const { id, ruleId } = interaction;
    const callbacks = createSaveCallbacks({ ruleId, interactionId: id });
    generateInteraction(scenario, interaction, template, callbacks);
    // The capability is the sign of success: generateInteraction is expected to set it on the
    // interaction passed in.
    if (interaction.capability) continue;
    log.warn(`No plug-in knows the capability of ${id}: the rule goes on without this part.`);
    scenario.deleteInteractionFromRule(ruleId, id);
  }
}
