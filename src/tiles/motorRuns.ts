// Some motors tell nothing until they have come to their end. The store takes such a request back long before.
import { staticConfig } from '../config/staticConfig.ts';
import { getPropertyStateName } from '../data/domain/capabilityStateHelpers.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { onDeInitialize } from '../data/stores/cleanUps.ts';
import type { CapabilityState, StateMap } from '../records/records.ts';

interface Run {
  target: number;
  end: () => void;
}

/** By the state that tells how far it is. */
const runs = new Map<string, Run>();
onDeInitialize(() => runs.forEach(({ end }) => end()));

const keyOf = ({ capabilityId, stateEntity }: CapabilityState): string =>
  `${capabilityId}/${getPropertyStateName(stateEntity)}`;

/** Where a tap has sent the motor, if it may still be under way. */
export const getRunTarget = (state: CapabilityState): number | undefined => runs.get(keyOf(state))?.target;

/** Until it is sent elsewhere, or something tells that there is no run. */
export function followRun(state: CapabilityState, target: number): void {
  const key = keyOf(state);
  runs.get(key)?.end();
  const { capabilityId = '', stateEntity } = state;
  const name = getPropertyStateName(stateEntity)!;
  const distanceFrom = (value: unknown) => Math.abs(target - Number(value));
  let left = distanceFrom(stateEntity[name]!.value);
  let hasReported = false;
  const giveUp = () => {
    end();
    actions.refreshCapabilityStates(capabilityId);
  };
  const stopListening = listenTo(
    {
      onCapabilityStateChangeRequested(requested: CapabilityState | undefined, value: unknown) {
        // The plug-in may tell the app of this run itself.
        if (requested && keyOf(requested) === key && Number(value) !== target) end();
      },
      onCapabilityStateChanged(id: string, properties: StateMap) {
        const report = id === capabilityId && properties[name];
        if (!report) return;
        const distance = distanceFrom(report.value);
        // One that sleeps to save its battery first tells where it starts from.
        const isUnderWay = distance < left || (distance === left && !hasReported);
        hasReported = true;
        if (distance === 0 || !isUnderWay) return end();
        left = distance;
        waitForMore();
      },
      onOrderMissed(id: string, property = name) {
        if (id === capabilityId && property === name) giveUp();
      },
    },
    actions,
    systemActions,
  );
  let timer: ReturnType<typeof setTimeout> | undefined;
  const waitForMore = () => {
    clearTimeout(timer);
    timer = setTimeout(giveUp, staticConfig.generalStatic.LONG_TIMEOUT);
  };
  waitForMore();
  const end = () => {
    stopListening();
    clearTimeout(timer);
    runs.delete(key);
  };
  runs.set(key, { target, end });
}
