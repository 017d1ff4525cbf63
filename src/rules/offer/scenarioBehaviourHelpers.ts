/*
 * Finds the triggers or conditions that kinds of devices declare and turns them into models. Each
 * lookup fetches plug-in records, picks candidates with a function of its own and leaves the rest
 * to one shared step, which flattens them, drops repeated ids and builds the models. The test for
 * a capability type serves the action lookups as well.
 */
import { uniqBy } from 'es-toolkit';
import { getScenarioPlugInsData, type ScenarioPlugInData } from '../../plugins/pluginLookup.ts';
import type { InteractionCapabilityDeclaration } from '../../records/ruleDeclarations.ts';
import type { BehaviourModel } from '../model/behaviourItem.ts';
import { type BehaviourCandidate, createScenarioBehaviourModel } from '../model/scenarioModelBuilders.ts';
import type { CapabilityModel } from '../model/scenarioModels.ts';

type AskingType = 'Triggers' | 'Conditions';

/**
 * Takes undefined among the capabilities, so the result of a failed search can be passed in
 * unchecked. Each behaviour is copied with its plug-in's name, which the model builder needs to
 * find the wording; the declaration itself stays untouched.
 */
const behavioursOf = (
  plugInName: string,
  behaviourType: AskingType,
  capabilities: readonly (InteractionCapabilityDeclaration | undefined)[],
): BehaviourCandidate[] =>
  capabilities.flatMap((capability) =>
    (capability?.[behaviourType] ?? []).map((behaviour) => ({ ...behaviour, plugInName })),
  );

/** Of several with one id the first stays. */
const joined = (
  records: readonly ScenarioPlugInData[],
  choose: (data: ScenarioPlugInData) => BehaviourCandidate[],
): BehaviourModel[] => createScenarioBehaviourModel(uniqBy(records.flatMap(choose), ({ Id }) => Id));

/** What the user can choose for these kinds of devices: all that at least one of them offers. */
export function getScenarioBehavioursByWhenCapabilityAndDevices(
  capability: CapabilityModel | undefined,
  deviceUids: readonly string[],
  behaviourType: AskingType,
): BehaviourModel[] {
  if (!capability) return [];
  return joined(getScenarioPlugInsData({ deviceUids }), ({ interactionCapabilities = [], plugInName }) => {
    // A capability of the right class is passed over if it has no list for the asked type, so a
    // later one with conditions can still be found behind one with triggers only. An empty list
    // does end the search.
    const first = interactionCapabilities.find(
      (each) => each.CapabilityClass === capability.nameId && each[behaviourType],
    );
    return behavioursOf(plugInName, behaviourType, [first]);
  });
}

export function getScenarioBehavioursByDeviceUidAndMappingId(
  deviceUid: string,
  mappingId: string,
  behaviourType: AskingType,
): BehaviourModel | undefined {
  // The id goes into the lookup as well as into the filter below, since behaviours that no plug-in
  // declares can only come from the records returned here.
  const records = getScenarioPlugInsData({ mappingId, deviceUids: [deviceUid] });
  const [found] = joined(records, ({ interactionCapabilities = [], plugInName }) =>
    behavioursOf(plugInName, behaviourType, interactionCapabilities).filter(({ Id }) => Id === mappingId),
  );
  return found;
}

/** The type may be that of a capability with one of its suffixes. */
export const isOfCapabilityType = (
  { CapabilityType, StateSuffix }: Pick<InteractionCapabilityDeclaration, 'CapabilityType' | 'StateSuffix'>,
  capabilityType: string,
): boolean =>
  CapabilityType === capabilityType ||
  (Array.isArray(StateSuffix) && StateSuffix.some((suffix) => CapabilityType + suffix === capabilityType));

/**
 * All fitting capabilities contribute, not just the first. `LightTop` fits a capability of exactly
 * that type and also one of type `Light` with the suffix `Top`.
 */
export const getBehavioursByDeviceUidAndCapabilityType = (
  behaviourType: AskingType,
  deviceUid: string,
  capabilityType: string,
): BehaviourModel[] =>
  joined(
    getScenarioPlugInsData({ deviceUids: [deviceUid] }),
    ({ interactionCapabilities = [], plugInName }) =>
      behavioursOf(
        plugInName,
        behaviourType,
        interactionCapabilities.filter((each) => isOfCapabilityType(each, capabilityType)),
      ),
  );
