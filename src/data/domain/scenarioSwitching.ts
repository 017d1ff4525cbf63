import { log } from '../../log/log.ts';
import { entityCache } from '../storage/entityCache.ts';
import { pendingScenarioTracker, updatePendingState } from './pendingScenarioTracker.ts';
import { setActive } from './scenarioDtoHelpers.ts';
import { findScenarioRecord } from './scenarioLookups.ts';
import { changeStoredScenario } from './scenarioQueries.ts';
import { createTimestamp } from './shcTimeHelpers.ts';
import { endWindowReduction } from './windowReduction.ts';

/** A change of the rule set is on its way. */
export const isScenarioPending = (scenarioId: string): boolean => {
  const pending: { id: string }[] | undefined = entityCache.scenarioData.getObject('PendingScenarios');
  return Boolean(pending?.some(({ id }) => id === scenarioId));
};

/**
 * Nothing but the validity of the stored record changes: the editor's model may hold less than that. Completes with
 * false when the change could not be sent.
 */
export async function switchScenario(scenarioId: string, active: boolean): Promise<boolean> {
  pendingScenarioTracker.addElement(scenarioId);
  try {
    if (!active) await endWindowReduction(findScenarioRecord(scenarioId));
    await changeStoredScenario(scenarioId, (record) => {
      setActive(record, active);
      record.created = record.modified = createTimestamp();
    });
    return true;
  } catch (error) {
    log.warn('The scenario could not be switched', error);
    updatePendingState(scenarioId);
    return false;
  }
}
