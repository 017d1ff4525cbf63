import { staticConfig } from '../../config/staticConfig.ts';
import type { ConstraintDto, InteractionDto, RuleDto } from '../../records/ruleRecords.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { entityCache } from '../storage/entityCache.ts';
import { Credentials } from '../transport/credentials.ts';
import { failureOf } from '../transport/failureOf.ts';
import { getScenarioById, postTriggerRule } from '../transport/homeOperations.ts';
import { insist } from './askAgain.ts';
import { getCapabilityStateByName } from './capabilityStateHelpers.ts';
import { createRuleRunRequest } from './ruleRunRecord.ts';
import { isActive } from './scenarioDtoHelpers.ts';

const { MEDIUM_TIMEOUT, TEMPLATE_ID } = staticConfig.generalStatic;

/** The part that brings the temperature back: it alone has a condition. A classic unit does that by itself. */
const getEndingPart = ({ tags, rules }: InteractionDto): RuleDto | undefined =>
  tags?.[TEMPLATE_ID] === 'WindowReduction'
    ? rules.find(({ constraints }) => constraints?.length)
    : undefined;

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
  Boolean(getEndingPart(scenario)?.constraints?.some(isKnownToFail));

type Test = () => boolean;

const run = ({ id }: RuleDto, isWanted: Test): Promise<unknown> => {
  const request = createRuleRunRequest(id);
  return insist(async () => isWanted() && postTriggerRule(request, { timeout: MEDIUM_TIMEOUT }));
};

async function runEndingPart(scenario: InteractionDto, known: RuleDto, isWanted: Test): Promise<void> {
  try {
    await run(known, isWanted);
  } catch (error) {
    if (failureOf(error) !== 'refused') throw error;
    // Another phone may just have saved the rule, which gives its parts new ids.
    const newest = getEndingPart(await getScenarioById(scenario.id));
    if (newest && newest.id !== known.id) await run(newest, isWanted);
  }
}

/**
 * For a rule that turns the heating down while a window is open, before it goes, is switched off or forgets that window:
 * nothing else would bring the temperature back, and the room stays cold. Any other rule is left alone, also one that was
 * off: another may have taken its place. Fails when the rule has to stay as it is, since nobody could tell the home.
 */
export async function endWindowReduction(scenario: InteractionDto | undefined): Promise<void> {
  const ending = scenario && isActive(scenario) && getEndingPart(scenario);
  if (!ending) return;
  const isSameUser = Credentials.untilSignOut();
  const isSettled = await runEndingPart(scenario, ending, isSameUser).then(
    () => true,
    // A home that refuses would do so each time, and the rule could never go.
    (error: unknown) => failureOf(error) === 'refused',
  );
  if (!isSameUser()) throw new Error('The user who has changed the rule is not signed in any more');
  if (isSettled || !isWindowOpen(scenario)) return;
  const { serviceUnavailable } = staticConfig.errorCodes;
  throw Object.assign(new Error('The room would stay cold'), { errorcode: serviceUnavailable });
}
