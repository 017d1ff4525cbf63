/*
 * Finds the actions that kinds of devices declare and turns them into models. The lookups share
 * one flat list of candidates, with an entry for each action of each mapping, and narrow it by
 * class, id or capability type. One kind may declare an id more than once; the first declaration
 * is then the one used.
 */
import { uniq, uniqBy } from 'es-toolkit';
import { getScenarioPlugInsData } from '../../plugins/pluginLookup.ts';
import type { BehaviourModel } from '../model/behaviourItem.ts';
import {
  type ActionCandidate,
  createEmptyScenarioActionModel,
  createScenarioActionModel,
  type ScenarioActionModel,
} from '../model/scenarioModelBuilders.ts';
import type { CapabilityModel } from '../model/scenarioModels.ts';
import { isOfCapabilityType } from './scenarioBehaviourHelpers.ts';

const actionsOf = (deviceUids: readonly string[]): ActionCandidate[] =>
  getScenarioPlugInsData({ deviceUids }).flatMap(({ actionMapping = [], deviceUid, plugInName }) =>
    actionMapping.flatMap((mapping) =>
      (mapping.Actions ?? []).map((action) => ({ action, mapping, deviceUid, plugInName })),
    ),
  );

const idOf = ({ action }: ActionCandidate): string => action.Id;

/** What the user can choose for these kinds of devices: only what all of them offer. */
export function getScenarioActionsByCapabilityAndDevices(
  capability: CapabilityModel | undefined,
  deviceUids: readonly string[],
  includeHidden = false,
): ScenarioActionModel {
  // `every` holds for an empty list, so without kinds no candidate would be turned down below.
  if (!capability || !deviceUids.length) return createEmptyScenarioActionModel();
  const kinds = uniq(deviceUids);
  const offered = actionsOf(kinds).filter(
    ({ action, mapping }) =>
      mapping.CapabilityClass === capability.nameId && (includeHidden || !action.IsHidden),
  );
  const isOfferedByAll = (candidate: ActionCandidate) =>
    kinds.every((uid) => offered.some((each) => each.deviceUid === uid && idOf(each) === idOf(candidate)));
  // Repeated ids are removed only from the list to choose from. `isOfferedByAll` has to search the
  // whole of `offered`: in the shortened list `On` would remain for the first kind alone and seem
  // to be missing from the second.
  return createScenarioActionModel(uniqBy(offered, idOf).filter(isOfferedByAll));
}

/**
 * Finds hidden actions too, and gives undefined if this kind does not declare the id.
 */
export function getScenarioActionByDeviceUidAndMappingId(
  deviceUid: string,
  mappingId: string,
): BehaviourModel | undefined {
  const found = actionsOf([deviceUid]).find((candidate) => idOf(candidate) === mappingId);
  return found && createScenarioActionModel([found]).actions[0];
}

export const getActionsByDeviceUidAndCapabilityType = (
  deviceUid: string,
  capabilityType: string,
): ScenarioActionModel =>
  createScenarioActionModel(
    uniqBy(
      actionsOf([deviceUid]).filter(({ mapping }) => isOfCapabilityType(mapping, capabilityType)),
      idOf,
    ),
  );
