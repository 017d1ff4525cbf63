/*
 * Builds the actions of a rule for a save. RecordGroups hands back the stored actions of unchanged
 * interactions and calls build for the others, which makes an action for each device and
 * capability meant. Fragments that plug-ins filed in InteractionValueStore come after these, and
 * last of all repeated ids are replaced. A caller that passes its own groups gets the same group
 * ids here as in other lists made with that object.
 */
import { getProductFromUid } from '../../data/domain/deviceHelpers.ts';
import { log } from '../../log/log.ts';
import type { ActionDto } from '../../records/ruleRecords.ts';
import { newId } from '../../text/uniqueId.ts';
import type { BehaviourModel } from '../model/behaviourItem.ts';
import { chosenValues } from '../model/chosenValues.ts';
import { InteractionValueStore } from '../model/interactionValueStore.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import type { ScenarioDeviceModel } from '../model/scenarioModels.ts';
import { getBehaviourModel } from '../offer/behaviourModel.ts';
import { ScenarioActionCapability } from '../offer/scenarioCapability.ts';
import { ScenarioCapabilityList } from '../offer/scenarioCapabilityList.ts';
import { createActionDTO, removeDuplicateActionsFromDTO } from './actionDtoBuilders.ts';
import { addIdToAction } from './actionIdStore.ts';
import { capabilitiesMeant } from './capabilitiesMeant.ts';
import { RecordGroups } from './recordGroups.ts';

/** An action of the device's own belongs to its driver, a plain change of state to the unit. */
const namespaceOf = ({ namespace, actionUrl }: BehaviourModel, deviceUid: string): string | undefined =>
  namespace || (actionUrl === 'SetState' ? undefined : getProductFromUid(deviceUid));

function actionsOf(interaction: ScenarioInteraction, device: ScenarioDeviceModel): ActionDto[] {
  const { id: interactionId, capability, behaviour } = interaction;
  const { id, deviceUid } = device;
  const item = behaviour?.item;
  if (!item) return [];
  // Kinds of devices that share an action may each have their own name for its value.
  const declared = getBehaviourModel(deviceUid, item.id, 'Actions') ?? item;
  const all = ScenarioCapabilityList.getAllAvailableByCapabilityClass(
    ScenarioCapabilityType.ACTION,
    capability?.nameId,
    deviceUid,
  ).filter((each) => each instanceof ScenarioActionCapability);
  // A capability without an action of its own fits as well as one named like the declared state.
  // The order matters: the type is compared only when no name fits.
  const offered =
    all.find(({ action }) => !action || action === declared.stateName) ??
    // One that its driver carries out, such as "Party" beside the level of a fan, has a parameter of its own.
    all.find(({ capabilityType }) => capabilityType === declared.capabilityType);
  if (!offered) {
    log.error(
      `Cannot find capability for scenario action by device: ${id} - ${deviceUid} and capability type:`,
      capability,
    );
    return [];
  }
  // Only the first suffixed type counts for an action; conditions go through all suffixes.
  const targets = capabilitiesMeant(interaction, device, offered.suffixedCapabilityTypes[0]!);
  if (!targets.length) {
    log.error(
      `Cannot find capability for scenario action by deviceId: ${id} and capability type:`,
      capability,
    );
    return [];
  }
  // The value is looked up and sent under this one name, so both uses must agree.
  const parameterName = declared.stateName ?? offered.action ?? 'value';
  const { value, perChild } = chosenValues(item, id, parameterName);
  // Only undefined is missing: 0 and false are values. With noUiValue the action goes out without
  // any value.
  const isComplete = value !== undefined || declared.noUiValue === true;
  // Nothing is built here in these cases, but fragments that a plug-in filed for the interaction
  // are still added by createActionsDto.
  if (perChild || !isComplete || declared.skipDefaultAction === true) return [];

  return targets.map(({ capabilityId }) => {
    const action = createActionDTO(
      {
        actionUrl: declared.actionUrl,
        namespace: namespaceOf(declared, deviceUid),
        ...(value !== undefined && { value: [{ parameterName, value }] }),
      },
      capabilityId,
    );
    addIdToAction(interactionId, action);
    return action;
  });
}

/** Of the actions that an interaction had for one capability, only one id is remembered. */
const withOwnIds = (actions: ActionDto[]): ActionDto[] =>
  actions.map((action, index) => {
    // The first action keeps the id: of a, a, b the second a gets a new one. An action without an
    // id stays without.
    const isTaken = action.id && actions.findIndex(({ id }) => id === action.id) < index;
    return isTaken ? { ...action, id: newId() } : action;
  });

/** What a rule does. */
export function createActionsDto(
  interactions: readonly ScenarioInteraction[],
  ruleId: string,
  groups = new RecordGroups(interactions),
): ActionDto[] {
  // Used twice: build compares its actions with those of the same interaction, and filed adds them
  // to the list.
  const fragments = InteractionValueStore.getActions(ruleId);
  const build = (interaction: ScenarioInteraction) =>
    removeDuplicateActionsFromDTO(
      interaction.devices.flatMap((device) => actionsOf(interaction, device)),
      fragments.filter(({ interactionId }) => interactionId === interaction.id).map(({ value }) => value),
    );
  // The ids are compared over the whole list, so a filed action cannot share one with a built or
  // stored action.
  return withOwnIds([
    ...groups.records('actions', interactions, build),
    ...groups.filed(fragments, interactions),
  ]);
}
