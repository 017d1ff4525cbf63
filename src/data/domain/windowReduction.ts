import { staticConfig } from '../../config/staticConfig.ts';
import type { ConstraintDto, InteractionDto, RuleDto } from '../../records/ruleRecords.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { entityCache } from '../storage/entityCache.ts';
import { postTriggerRule } from '../transport/homeOperations.ts';
import { askBriefly } from './askAgain.ts';
import { getCapabilityStateByName } from './capabilityStateHelpers.ts';
import { createRuleRunRequest } from './ruleRunRecord.ts';
import { isActive } from './scenarioDtoHelpers.ts';

/** The part that brings the temperature back. A classic unit does that by itself. */
const getLastPart = ({ tags, rules }: InteractionDto): RuleDto | undefined =>
  tags?.[staticConfig.generalStatic.TEMPLATE_ID] === 'WindowReduction' ? rules[1] : undefined;

/** The state that the condition asks for is known to be another one. */
function isKnownToFail({ params }: ConstraintDto): boolean {
  const { entityId, targetPropertyName } = params?.leftOp?.params ?? {};
  const { state } =
    entityCache.deviceStates.firstBy('capabilityId', getIdFromLinkPath(entityId?.value)) ?? {};
  const known = getCapabilityStateByName(state, targetPropertyName?.value)?.stateEntity;
  const value = known?.[targetPropertyName?.value]?.value;
  return value !== undefined && value !== params?.rightOp?.value;
}

/** Whether one of the rule's windows is still open. */
export const isWindowOpen = (scenario: InteractionDto): boolean =>
  Boolean(getLastPart(scenario)?.constraints?.some(isKnownToFail));

/**
 * For a rule that turns the heating down while a window is open, before it goes or is switched off: nothing else would
 * bring the temperature back, and the room stays cold. Any other rule is left alone, also one that was off: another may
 * have taken its place.
 */
export async function endWindowReduction(scenario: InteractionDto | undefined): Promise<void> {
  const last = scenario && isActive(scenario) && getLastPart(scenario);
  if (last) await askBriefly(postTriggerRule(createRuleRunRequest(last.id)));
}
