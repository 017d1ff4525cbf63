import { systemActions } from '../stores/actionSets.ts';
import { Credentials } from '../transport/credentials.ts';
import { isGone } from '../transport/failureOf.ts';
import { changeRecord } from './changeRecord.ts';
import { isActive, setActive } from './scenarioDtoHelpers.ts';
import { findScenarioRecord } from './scenarioLookups.ts';
import { createTimestamp } from './shcTimeHelpers.ts';
import { tellIfRefused } from './tellIfRefused.ts';
import { endWindowReduction } from './windowReduction.ts';

const switching = new Map<string, Promise<unknown>>();

/** Completes with the change of the switch that is on its way, if there is one. */
export const findSwitching = (scenarioId: string): Promise<unknown> | undefined => switching.get(scenarioId);

async function change(scenarioId: string, active: boolean): Promise<void> {
  const isSameUser = Credentials.untilSignOut();
  const now = createTimestamp();
  if (!active) await endWindowReduction(findScenarioRecord(scenarioId));
  try {
    await changeRecord('interaction', scenarioId, (record) => {
      if (isActive(record) === active) return;
      setActive(record, active);
      record.created = record.modified = now;
    });
  } catch (error) {
    if (!isGone(error) || !isSameUser()) throw error;
    systemActions.removeInteraction(scenarioId);
  }
}

/**
 * Nothing but the validity of the stored record changes: the editor's model may hold less than that. Completes when it is
 * settled, one way or the other.
 */
export function switchScenario(scenarioId: string, active: boolean): Promise<unknown> {
  const settled = tellIfRefused(change(scenarioId, active), 'RuleNotSwitched').finally(() =>
    switching.delete(scenarioId),
  );
  switching.set(scenarioId, settled);
  return settled;
}
