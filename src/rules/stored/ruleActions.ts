import { getCapabilitiesByDeviceIdAndCapabilityType } from '../../data/domain/capabilityHelpers.ts';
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
import { isToldApart, ScenarioActionCapability } from '../offer/scenarioCapability.ts';
import { ScenarioCapabilityList } from '../offer/scenarioCapabilityList.ts';
import { createActionDTO, removeDuplicateActionsFromDTO } from './actionDtoBuilders.ts';
import { addIdToAction } from './actionIdStore.ts';
import { RecordGroups } from './recordGroups.ts';

/** An action of the device's own belongs to its driver, a plain change of state to the unit. */
const namespaceOf = ({ namespace, actionUrl }: BehaviourModel, deviceUid: string): string | undefined =>
  namespace || (actionUrl === 'SetState' ? undefined : getProductFromUid(deviceUid));

function actionsOf(
  { id: interactionId, ruleId, capability, behaviour }: ScenarioInteraction,
  { id, deviceUid }: ScenarioDeviceModel,
): ActionDto[] {
  const item = behaviour?.item;
  if (!item) return [];
  // Kinds of devices that share an action may each have their own name for its value.
  const declared = getBehaviourModel(deviceUid, item.id, 'Actions') ?? item;
  const offered = ScenarioCapabilityList.getAllAvailableByCapabilityClass(
    ScenarioCapabilityType.ACTION,
    capability?.nameId,
    deviceUid,
  )
    .filter((each) => each instanceof ScenarioActionCapability)
    .find(
      ({ action, capabilityType }) =>
        !action || action === declared.stateName || capabilityType === declared.capabilityType,
    );
  if (!offered) {
    const device = `${id} - ${deviceUid}`;
    log.error(
      `Cannot find capability for scenario action by device: ${device} and capability type:`,
      capability,
    );
    return [];
  }
  const type = offered.suffixedCapabilityTypes[0]!;
  const alike = getCapabilitiesByDeviceIdAndCapabilityType(id, type);
  const [first] = alike;
  if (!first) {
    log.error(
      `Cannot find capability for scenario action by deviceId: ${id} and capability type:`,
      capability,
    );
    return [];
  }
  // One that its driver carries out, such as "Party" beside the level of a fan, has a parameter of its own.
  const parameterName = declared.stateName ?? offered.action ?? 'value';
  const { value, perChild } = chosenValues(item, id, parameterName);
  const isSettled = declared.noUiValue === true;
  const isComplete = value !== undefined || isSettled;
  if (perChild || !isComplete || declared.skipDefaultAction === true) return [];

  // "Off" means all outlets of a strip, as the switch on its tile does. A plug-in that writes the action itself knows
  // which it means: another valve would open, and for ever.
  const meansAll =
    isSettled &&
    isToldApart(first, ScenarioCapabilityType.ACTION) &&
    !InteractionValueStore.hasParts(ruleId, interactionId, id);
  const targets = meansAll ? alike : [first];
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
    const isTaken = action.id && actions.findIndex(({ id }) => id === action.id) < index;
    return isTaken ? { ...action, id: newId() } : action;
  });

/** What a rule does. */
export function createActionsDto(
  interactions: readonly ScenarioInteraction[],
  ruleId: string,
  groups = new RecordGroups(interactions),
): ActionDto[] {
  const fragments = InteractionValueStore.getActions(ruleId);
  const build = (interaction: ScenarioInteraction) =>
    removeDuplicateActionsFromDTO(
      interaction.devices.flatMap((device) => actionsOf(interaction, device)),
      fragments.filter(({ interactionId }) => interactionId === interaction.id).map(({ value }) => value),
    );
  return withOwnIds([
    ...groups.records('actions', interactions, build),
    ...groups.filed(fragments, interactions),
  ]);
}
