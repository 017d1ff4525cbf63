import { partition } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { failureOf } from '../../data/transport/failureOf.ts';
import { deepCopy } from '../../plugins/deepCopy.ts';
import type { CategoryRecord } from '../../records/categoryRecord.ts';
import type { ErrorRecord } from '../../records/records.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import { isRuleValid } from '../../rules/model/ruleValidity.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import type { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import { findTemplate } from '../../rules/readyMade/templateLookups.ts';
import { outcomeRoute, unanswered } from '../../rules/ruleRoutes.ts';

const { errorCodes, generalStatic } = staticConfig;
const { POSITIVE_FEEDBACK_ERROR_PARAMETER, POSITIVE_FEEDBACK_TIMEOUT_PARAMETER } = generalStatic;

/**
 * What is stored was finished once. What a plug-in failed to make was finished by the user: the save has to refuse it.
 */
const isFinished = (interaction: ScenarioInteraction): boolean =>
  interaction.isValid() ||
  interaction.storedParts !== undefined ||
  InteractionValueStore.hasFailure(interaction.ruleId, interaction.id);

/** Takes out what the user has begun and not finished, with all that plug-ins have filed for it. */
export function dropUnfinishedInteractions(rules: readonly ScenarioRule[]): void {
  for (const rule of rules) {
    const [finished, begun] = partition(rule.interactions, isFinished);
    rule.interactions = finished;
    for (const { id } of begun) InteractionValueStore.deleteInteraction(rule.id, id);
  }
}

/** Nothing in it is fixed by the template any more. */
export function withoutTemplate(scenario: Scenario): Scenario {
  const own = deepCopy(scenario);
  own.deleteTagByName(generalStatic.TEMPLATE_ID);
  own.isPredefinedScenario = false;
  for (const rule of own.rules) {
    rule.deleteTagByName(generalStatic.TEMPLATE_RULE_ID);
    for (const interaction of rule.interactions) {
      Object.assign(interaction, {
        singleSelection: false,
        optional: false,
        syncId: undefined,
        deviceReadOnly: false,
        behaviourValueReadOnly: false,
        behaviourBubbleReadOnly: false,
      });
    }
  }
  dropUnfinishedInteractions(own.rules);
  // Parts that only the template's sentences filled.
  const complete = own.rules.filter(isRuleValid);
  if (complete.length) own.rules = complete;
  return own;
}

/** The page that tells why a scenario was not saved. Nowhere, if only its page was left. */
export function failureRoute(
  id: string,
  { errorcode, description, canceled }: ErrorRecord & { canceled?: boolean },
): string | undefined {
  if (canceled) return undefined;
  if (errorcode === errorCodes.serviceTimeout) return outcomeRoute(POSITIVE_FEEDBACK_TIMEOUT_PARAMETER, id);
  const refusal = errorcode === errorCodes.invalidInteraction ? description : undefined;
  const reason = failureOf({ errorcode }) === 'refused' ? refusal : unanswered;
  return outcomeRoute(POSITIVE_FEEDBACK_ERROR_PARAMETER, id, reason);
}

/** A template belongs to some of the home's categories; a scenario of the user's own fits all. */
export function categoriesFor(
  { isPredefinedScenario, tags }: Scenario,
  categories: readonly CategoryRecord[],
): readonly CategoryRecord[] {
  const offered = isPredefinedScenario
    ? findTemplate(tags[generalStatic.TEMPLATE_ID])?.Categories
    : undefined;
  return offered ? categories.filter(({ CategoryId }) => offered.includes(CategoryId)) : categories;
}
