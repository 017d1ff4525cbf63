import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from '../stores/actionSets.ts';
import { getScenarioById as fetchScenario } from '../transport/homeOperations.ts';

/** A rule set whose change the central unit has not confirmed yet. */
interface PendingScenario {
  id: string;
  /** When it was last changed. */
  date: Date;
}

const pending = (): PendingScenario[] => entityCache.scenarioData.getObject('PendingScenarios') ?? [];
const keep = (list: PendingScenario[]) =>
  entityCache.scenarioData.addOrUpdateObject('PendingScenarios', list);

export const updatePendingState = (id: string): void => keep(pending().filter((entry) => entry.id !== id));

/** For a change of which no event told. */
export async function updateInteractionWithId(id: string): Promise<void> {
  updatePendingState(id);
  try {
    systemActions.changeInteraction(await fetchScenario(id));
  } catch (error) {
    log.error('updateInteractionWithId error', error);
  }
}

let poll: ReturnType<typeof setInterval> | undefined;

export const pendingScenarioTracker = {
  addElement(id: string): void {
    updatePendingState(id);
    keep([...pending(), { id, date: new Date() }]);
    poll ??= setInterval(
      pendingScenarioTracker.clearTimedOutItems,
      staticConfig.generalStatic.MEDIUM_TIMEOUT,
    );
  },

  /** Reads every pending rule set anew, however young, and has nothing left to wait for then. */
  clearTimedOutItems(): void {
    for (const { id } of pending()) void updateInteractionWithId(id);
    clearInterval(poll);
    poll = undefined;
  },
};
