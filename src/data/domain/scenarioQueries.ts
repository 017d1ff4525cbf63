import { staticConfig } from '../../config/staticConfig.ts';
import type { ErrorRecord } from '../../records/records.ts';
import type { ConstraintDto, EquationPart, InteractionDto, RuleDto } from '../../records/ruleRecords.ts';
import { watchStream } from '../events/webSocketConnection.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from '../stores/actionSets.ts';
import {
  deleteScenario,
  getAllScenarios,
  getScenarioById,
  postTriggerRule,
} from '../transport/homeOperations.ts';
import { removeRecord } from './assure.ts';
import { getDeviceCapabilityArray } from './capabilityHelpers.ts';
import { getCapabilityIdFromLinkDTO } from './capabilityReportLookups.ts';
import { createRuleRunRequest } from './ruleRunRecord.ts';
import { isInternal } from './scenarioDtoHelpers.ts';
import { findScenarioRecord, getScenariosForCategory } from './scenarioLookups.ts';
import { endWindowReduction } from './windowReduction.ts';

const { AddToHomeScreenTag, CategoryTag, RunFromUiTag } = staticConfig.generalStatic;

// Which rule sets use what

/** Everything that an operand names; a range holds its state one level deeper. */
function valuesIn(operand: EquationPart | undefined): unknown[] {
  const { leftOp, operand: inner } = operand?.params ?? {};
  return [operand, leftOp, inner].flatMap((part) =>
    Object.values(part?.params ?? {}).map(({ value }) => value),
  );
}

const valuesOf = ({ params }: ConstraintDto): unknown[] => [
  ...valuesIn(params?.leftOp),
  ...valuesIn(params?.rightOp),
];

const linksOf = ({ triggers = [], constraints = [], actions = [] }: RuleDto): unknown[] => [
  ...triggers.flatMap(({ source, conditions = [] }) => [source, ...conditions.flatMap(valuesOf)]),
  ...constraints.flatMap(valuesOf),
  ...actions.map(({ target }) => target),
];

function getScenariosUsing(
  capabilityIds: readonly string[],
  skipInternal = false,
  scenarios: readonly InteractionDto[] = entityCache.scenarios.getAll(),
): InteractionDto[] {
  const wanted = new Set<unknown>(capabilityIds);
  const isUsed = (link: unknown) => typeof link === 'string' && wanted.has(getCapabilityIdFromLinkDTO(link));
  return scenarios.filter(
    (scenario) =>
      !(skipInternal && isInternal(scenario)) && scenario.rules?.some((rule) => linksOf(rule).some(isUsed)),
  );
}

export const getScenariosByDeviceId = (
  deviceId: string | undefined,
  skipInternal?: boolean,
  scenarios?: readonly InteractionDto[],
): InteractionDto[] =>
  deviceId
    ? getScenariosUsing(
        getDeviceCapabilityArray(deviceId).map(({ capabilityId }) => capabilityId),
        skipInternal,
        scenarios,
      )
    : [];

export const getScenariosByCapabilityId = (
  capabilityId: string | undefined,
  skipInternal?: boolean,
  scenarios?: readonly InteractionDto[],
): InteractionDto[] => (capabilityId ? getScenariosUsing([capabilityId], skipInternal, scenarios) : []);

export const getScenariosByCategoryId = (categoryId: string): InteractionDto[] =>
  getScenariosForCategory(entityCache.scenarios.getAll(), categoryId);

/** Any value of the tag counts. */
export const getScenariosByCategoryIdForHomeScreen = (categoryId: string): InteractionDto[] =>
  getScenariosByCategoryId(categoryId).filter(({ tags }) => AddToHomeScreenTag in tags!);

// Changes at the central unit

/** `told`: the wait for the event that confirms it, where the caller needs that. */
export async function deleteScenarioFromServer(
  id: string | undefined,
  told?: Promise<unknown>,
): Promise<void> {
  if (!id) return;
  await endWindowReduction(findScenarioRecord(id));
  await removeRecord(
    () => deleteScenario(id),
    () => getScenarioById(id, true),
    told,
  );
  systemActions.removeInteraction(id);
}

/** Deletes every rule set that belongs to a home category. One that cannot be deleted stays. */
export async function deleteScenarios(): Promise<void> {
  const scenarios = await getAllScenarios();
  const ofUser = scenarios.filter(({ tags }) => tags && CategoryTag in tags);
  await Promise.all(
    ofUser.map(({ id }) =>
      deleteScenarioFromServer(id).catch(async ({ errorcode, retry }: ErrorRecord) => {
        if (!retry) return;
        await retry(errorcode);
        systemActions.removeInteraction(id);
      }),
    ),
  );
}

/** Runs the rules that the user may start by hand. */
export async function triggerScenario({ rules }: InteractionDto): Promise<unknown[]> {
  const started = (rules ?? []).filter(({ tags }) => tags && RunFromUiTag in tags);
  // What they change is told at once. Watched for longer, the stream of a quiet home would count as dead each time.
  if (started.length) setTimeout(watchStream(), 10_900);
  return Promise.all(started.map(async ({ id }) => postTriggerRule(createRuleRunRequest(id))));
}
