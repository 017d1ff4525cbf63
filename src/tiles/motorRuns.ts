// Some motors tell nothing until they have come to their end. The store takes such a request back long before.
import { staticConfig } from '../config/staticConfig.ts';
import { getPropertyStateName } from '../data/domain/capabilityStateHelpers.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions } from '../data/stores/actionSets.ts';
import { onDeInitialize } from '../data/stores/cleanUps.ts';
import type { CapabilityState, StateMap } from '../records/records.ts';

interface Run {
  target: number;
  end: () => void;
}

/** By capability. */
const runs = new Map<string, Run>();
onDeInitialize(() => runs.forEach(({ end }) => end()));

/** Where a tap has sent the motor, if it may still be under way. */
export const getRunTarget = (capabilityId = ''): number | undefined => runs.get(capabilityId)?.target;

/** Until another order, or a report that tells of no run. Returns what ends it when the home has refused. */
export function followRun({ capabilityId = '', stateEntity }: CapabilityState, target: number): () => void {
  const name = getPropertyStateName(stateEntity)!;
  const distanceFrom = (value: unknown) => Math.abs(target - Number(value));
  let left = distanceFrom(stateEntity[name]!.value);
  const stopListening = listenTo(
    {
      onCapabilityStateChangeRequested: (requested?: CapabilityState) =>
        requested?.capabilityId === capabilityId && run.end(),
      onCapabilityStateChanged(id: string, properties: StateMap) {
        const report = id === capabilityId && properties[name];
        if (!report) return;
        const distance = distanceFrom(report.value);
        if (distance > 0 && distance < left) left = distance;
        else run.end();
      },
    },
    actions,
  );
  const run: Run = {
    target,
    end() {
      stopListening();
      clearTimeout(timer);
      if (runs.get(capabilityId) === run) runs.delete(capabilityId);
    },
  };
  const giveUp = () => {
    run.end();
    actions.refreshCapabilityStates(capabilityId);
  };
  const timer = setTimeout(giveUp, staticConfig.generalStatic.LONG_TIMEOUT);
  runs.set(capabilityId, run);
  return giveUp;
}
