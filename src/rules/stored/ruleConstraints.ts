/*
 * Builds the conditions of a rule for a save. RecordGroups hands back the stored ones of unchanged
 * interactions and calls constraintsOf for the others, which goes through devices, suffixes and
 * capabilities and lets constraintOf make at most one condition for each. The conditions that
 * plug-ins filed in InteractionValueStore follow.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { ConstraintDto } from '../../records/ruleRecords.ts';
import type { BehaviourModel } from '../model/behaviourItem.ts';
import { chosenValues, isLeftOut } from '../model/chosenValues.ts';
import { InteractionValueStore } from '../model/interactionValueStore.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import type { CapabilityModel, ScenarioDeviceModel } from '../model/scenarioModels.ts';
import { getScenarioWhenCapabilityByIdAndDeviceId } from '../offer/whenCapabilityHelpers.ts';
import { capabilitiesMeant } from './capabilitiesMeant.ts';
import { createConstraintConditionDTO, createWhileInBetweenConstraint } from './constraintDtoBuilders.ts';
import { RecordGroups } from './recordGroups.ts';

const { OPERATOR_BETWEEN } = staticConfig.generalStatic;

function constraintOf(
  item: BehaviourModel,
  device: string,
  capabilityId: string,
  model: CapabilityModel,
  suffix?: string,
): ConstraintDto | undefined {
  if (isLeftOut(item, device, model, suffix)) return undefined;
  const { id: constraintMappingId, operator, dependentState, dependentCapabilityType } = item;
  const { stateName = 'value' } = model;
  const { value, min, max, suffixed, perChild } = chosenValues(item, device, stateName, suffix);
  if (perChild) return undefined;
  // Carries everything that either builder may need; values that are missing stay undefined.
  const spec = {
    ...{ stateName, capabilityId, device, operator, value, min, max },
    ...{ dependentState, dependentCapabilityType, constraintMappingId },
  };
  // A value of the suffix's own comes before all others, so neither the range nor a dependent
  // state is looked at.
  if (suffixed !== undefined) return createConstraintConditionDTO({ ...spec, value: suffixed });
  // A value of 0 or false is enough, as is a lower bound or another state to compare with. An
  // upper bound alone is not.
  if (value === undefined && min === undefined && !dependentState) return undefined;
  return operator === OPERATOR_BETWEEN
    ? createWhileInBetweenConstraint(spec)
    : createConstraintConditionDTO(spec);
}

function constraintsOf(interaction: ScenarioInteraction): ConstraintDto[] {
  const { capability, behaviour, devices } = interaction;
  const item = behaviour?.item;
  // Such an item gets no conditions here; those that its plug-in filed are still added.
  if (!item || item.skipDefaultAction === true) return [];

  const ofDevice = (device: ScenarioDeviceModel): ConstraintDto[] => {
    const { id, deviceUid } = device;
    const model = getScenarioWhenCapabilityByIdAndDeviceId(capability?.nameId, deviceUid);
    if (!model) {
      log.error(
        `Cannot find capability for scenario condition by device: ${id} - ${deviceUid} and capability type:`,
        capability,
      );
      return [];
    }
    // Without suffixes the list holds one undefined, so the plain type is asked for once. With
    // suffixes A and B a type T is asked for as TA and TB.
    const suffixes = model.stateSuffix?.length ? model.stateSuffix : [undefined];
    return suffixes
      .flatMap((suffix) =>
        capabilitiesMeant(interaction, device, `${model.capabilityType}${suffix ?? ''}`).map(
          ({ capabilityId }) => constraintOf(item, id, capabilityId, model, suffix),
        ),
      )
      .filter((constraint) => constraint !== undefined);
  };
  return devices.flatMap(ofDevice);
}

/** What must hold for the rule to act. */
export function createConstraintDto(
  interactions: readonly ScenarioInteraction[],
  ruleId: string,
  groups = new RecordGroups(interactions),
): ConstraintDto[] {
  const fragments = InteractionValueStore.getConditions(ruleId);
  log.info(`Found ${fragments.length} elements in the store`);
  // A plug-in may make a trigger and a condition for one interaction: their group is what the reader joins them by.
  const owners = [...interactions, ...groups.begun];
  // Groups.begun was read just before: it names a trigger's interaction only if the triggers were
  // built earlier with the same groups. A fragment without an owner goes in as it was filed,
  // without group tags.
  return [...groups.records('constraints', interactions, constraintsOf), ...groups.filed(fragments, owners)];
}
