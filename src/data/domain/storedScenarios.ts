/*
 * Finds rule sets in the cache, deletes them on the server and starts their rules. Which sets and
 * rules are meant is told by the presence of a tag's key, whatever its value.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import type { ErrorRecord } from '../../records/records.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from '../stores/actionSets.ts';
import { deleteScenario, getAllScenarios, postTriggerRule } from '../transport/homeOperations.ts';
import { postStateRequest } from '../transport/ruleRunRecord.ts';

export const getScenarioById = (id: string | undefined): InteractionDto | undefined =>
  id ? entityCache.scenarios.get(id) : undefined;

export async function deleteScenarioFromServer(id: string | undefined): Promise<void> {
  if (!id) return;
  // Comes first, so that a failed request rejects here and the store isn't told to remove the set.
  await deleteScenario(id);
  systemActions.removeInteraction(id);
}

/** Deletes every rule set that belongs to a home category. */
export async function deleteScenarios(): Promise<void> {
  const scenarios = await getAllScenarios();
  const ofUser = scenarios.filter(({ tags }) => tags && staticConfig.generalStatic.CategoryTag in tags);
  await Promise.all(
    ofUser.map(({ id }) =>
      deleteScenario(id).catch((error: ErrorRecord) => {
        // An error that brings its own `retry` gets one more attempt. Any other rejects the whole
        // call, though deletions already under way run on.
        if (!error.retry) throw error;
        return error.retry(error.errorcode);
      }),
    ),
  );
}

/** Runs the rules that the user may start by hand. */
export const triggerScenario = (scenario: InteractionDto): Promise<unknown[]> =>
  Promise.all(
    scenario.rules
      .filter(({ tags }) => tags && staticConfig.generalStatic.RunFromUiTag in tags)
      .map(async ({ id }) => postTriggerRule(postStateRequest(id))),
  );
