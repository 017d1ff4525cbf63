import { isEqual, pick } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { ConstraintDto, TriggerDto } from '../../records/ruleRecords.ts';
import type { BehaviourModel } from '../model/behaviourItem.ts';
import { chosenValues, isLeftOut } from '../model/chosenValues.ts';
import { InteractionValueStore } from '../model/interactionValueStore.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import type { ScenarioDeviceModel } from '../model/scenarioModels.ts';
import { endsWithSuffix } from '../model/stateSuffix.ts';
import { getBehaviourModel } from '../offer/behaviourModel.ts';
import { getScenarioWhenCapabilityByIdAndDeviceId } from '../offer/whenCapabilityHelpers.ts';
import { capabilitiesMeant } from './capabilitiesMeant.ts';
import { createConstraintConditionDTO, createDependentStatePart } from './constraintDtoBuilders.ts';
import { withoutEmpty } from './editedRecords.ts';
import { RecordGroups } from './recordGroups.ts';
import { createTriggerConditionDTO, createTriggerWithNoConditionsDTO } from './triggerDtoBuilders.ts';

const { EVENT_TYPE_BUTTON, EVENT_TYPE_STATE_TYPE, OPERATOR_BETWEEN, SPECIAL_DEVICES_IDS, TRIGGER_TYPE } =
  staticConfig.generalStatic;

/** The capability types to build for. A plug-in may name the type together with its first suffix. */
function suffixedTypes(
  capabilityType: string,
  suffixes: readonly string[],
): [type: string, suffix?: string][] {
  const [first] = suffixes;
  if (!first) return [[capabilityType]];
  const base = endsWithSuffix(capabilityType, first)
    ? capabilityType.slice(0, -first.length)
    : capabilityType;
  return suffixes.map((suffix) => [base + suffix, suffix]);
}

/** Nothing when plug-in code makes the trigger itself; no conditions when every event counts. */
function conditionsOf(
  item: BehaviourModel,
  device: string,
  stateName = 'value',
  suffix?: string,
): ConstraintDto[] | undefined {
  const { operator, dependentState, dependentCapabilityType } = item;
  const { value, min, max, suffixed, perChild } = chosenValues(item, device, stateName, suffix);
  if (perChild || Array.isArray(value)) return undefined;
  if (suffixed !== undefined) return [createTriggerConditionDTO(stateName, suffixed, operator)];
  if (operator === OPERATOR_BETWEEN && min !== undefined && max !== undefined) {
    return [
      createTriggerConditionDTO(stateName, min, 'Greater'),
      createTriggerConditionDTO(stateName, max, 'Less'),
    ];
  }
  if (value !== undefined) return [createTriggerConditionDTO(stateName, value, operator)];
  const dependent = { stateName, device, operator, dependentState, dependentCapabilityType };
  return createDependentStatePart(dependent) ? [createConstraintConditionDTO(dependent)] : [];
}

/** A template's marks aren't read: then nothing is written, where any button would start the rule. */
const marksButtons = ({ dataValue }: BehaviourModel, device: string): boolean =>
  dataValue?.buttonValues?.[device] !== undefined ||
  Object.keys(dataValue?.[device] ?? {}).some((name) => /^\d+$/.test(name));

/** One trigger for each button that was chosen. */
function buttonTriggers(
  { dataValue }: BehaviourModel,
  device: string,
  capabilityId: string,
  eventType: string,
): TriggerDto[] {
  const chosen = Object.entries(dataValue?.buttonValues?.[device] ?? {}).filter(([, mark]) => mark);
  return chosen.map(([index]) => ({
    ...createTriggerWithNoConditionsDTO(capabilityId, eventType),
    conditions: [createTriggerConditionDTO('index', Number(index))],
  }));
}

function triggersOf(interaction: ScenarioInteraction, groups: RecordGroups): TriggerDto[] {
  const { ruleId, capability, behaviour, devices } = interaction;
  const item = behaviour?.item;
  // A start by hand is a tag of the rule.
  const isByHand = capability?.nameId === SPECIAL_DEVICES_IDS.ViaUiId;
  if (!item || item.skipDefaultAction === true || isByHand) return [];

  const ofDevice = (device: ScenarioDeviceModel): TriggerDto[] => {
    const { id, deviceUid } = device;
    const model = getScenarioWhenCapabilityByIdAndDeviceId(capability?.nameId, deviceUid);
    if (!model) {
      log.error(
        `Cannot find capability for scenario trigger by device: ${id} - ${deviceUid} and capability type:`,
        capability,
      );
      return [];
    }
    const eventType = model.eventType || EVENT_TYPE_STATE_TYPE;
    // A long press may be an event of its own.
    const isOfButtons =
      eventType === EVENT_TYPE_BUTTON || (eventType !== EVENT_TYPE_STATE_TYPE && marksButtons(item, id));
    return suffixedTypes(model.capabilityType ?? '', model.stateSuffix ?? []).flatMap(([type, suffix]) => {
      const sources = capabilitiesMeant(interaction, device, type);
      const [first] = sources;
      if (!first) {
        log.error(
          `Cannot find capability for scenario trigger by deviceId: ${id} and capability type:`,
          capability,
        );
        return [];
      }
      if (isOfButtons) return buttonTriggers(item, id, first.capabilityId, eventType);
      if (isLeftOut(item, id, model, suffix)) return [];
      const conditions = conditionsOf(item, id, model.stateName, suffix);
      if (!conditions) return [];
      const own = item.id === undefined ? item : getBehaviourModel(deviceUid, item.id, 'Triggers');
      // The plug-in may keep the value in a part of its own.
      const hasParts = InteractionValueStore.hasParts(ruleId, interaction.id, id);
      if (!conditions.length && !hasParts) {
        // The choice holds what any of the chosen kinds offers. One that lacks it got no value, and would always fire.
        if (!own) return [];
        const { value, operator } = own;
        if (value != null) {
          conditions.push(createTriggerConditionDTO(model.stateName ?? 'value', value, operator));
        } else if (operator) {
          // So would a comparison with nothing.
          groups.incomplete.add(interaction);
          return [];
        }
      }
      return sources.map(({ capabilityId }) => ({
        ...createTriggerWithNoConditionsDTO(capabilityId, eventType),
        conditions,
      }));
    });
  };
  return devices.flatMap(ofDevice);
}

/** What the interaction was read from is filed for its plug-in, also where the app writes the trigger. */
const isSame = (one: TriggerDto, other: TriggerDto): boolean => {
  const said = (trigger: TriggerDto) => withoutEmpty(pick(trigger, ['source', 'eventType', 'conditions']));
  return isEqual(said(one), said(other));
};

/** What starts a rule, but for what plug-ins make up themselves. */
export function createTriggerDto(
  interactions: readonly ScenarioInteraction[],
  ruleId: string,
  groups = new RecordGroups(interactions),
): TriggerDto[] {
  const fragments = InteractionValueStore.getTriggers(ruleId);
  log.info(`Found ${fragments.length} elements in the store`);
  const build = (interaction: ScenarioInteraction) => {
    const made = fragments.filter(({ interactionId }) => interactionId === interaction.id);
    return triggersOf(interaction, groups).filter((each) => !made.some(({ value }) => isSame(each, value)));
  };
  return [...groups.records('triggers', interactions, build), ...groups.filed(fragments, interactions)];
}

/** Triggers that plug-ins make up, such as a time of day. */
export const createCustomTriggersDto = (
  interactions: readonly ScenarioInteraction[],
  ruleId: string,
  groups = new RecordGroups(interactions),
): TriggerDto[] =>
  groups
    .filed(InteractionValueStore.getCustomTriggers(ruleId), interactions)
    .map((trigger: TriggerDto) => ({ ...trigger, type: TRIGGER_TYPE.CUSTOM }));
