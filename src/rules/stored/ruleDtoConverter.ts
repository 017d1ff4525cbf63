/*
 * Turns the stored triggers, conditions or actions of a rule into interactions for the editor.
 * From the link of a part, readPart finds the device and the plug-in behaviour, and fills a copy
 * of that behaviour with the stored values. Parts with the same group id share an interaction,
 * while a part that cannot be read gets an unknown one. Either way the stored part is kept beside
 * it, so that an unchanged interaction can be saved as it was.
 */
import { cloneDeep } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { getCapability } from '../../data/domain/capabilityHelpers.ts';
import { getCustomNameOf, getDeviceUid } from '../../data/domain/deviceHelpers.ts';
import { getFirstIdFromLocationPathArray, getLocationById } from '../../data/domain/locationHelpers.ts';
import { log } from '../../log/log.ts';
import { deepCopy } from '../../plugins/deepCopy.ts';
import type { Device } from '../../records/records.ts';
import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import type { ActionDto, ConstraintDto, RecordTags, TriggerDto } from '../../records/ruleRecords.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { newId } from '../../text/uniqueId.ts';
import { addsConditions, BehaviourItem } from '../model/behaviourItem.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import { ScenarioInteraction, type StoredRuleParts } from '../model/scenarioInteraction.ts';
import type { ScenarioDeviceModel } from '../model/scenarioModels.ts';
import { getBehaviourModel } from '../offer/behaviourModel.ts';
import { getThenCapabilityByBehaviourMappingIdAndDeviceUid } from '../offer/thenCapabilityHelpers.ts';
import { getWhenCapabilityByBehaviourMappingIdAndDeviceUid } from '../offer/whenCapabilityHelpers.ts';
import { storeActionId } from './actionIdStore.ts';
import { getBehaviourTemplateId } from './behaviourTemplateIds.ts';
import {
  getCalendarLink,
  getCapabilityLinkForBehaviour,
  getDeviceFromLinkDTO,
  type RulePart,
} from './ruleLinkHelpers.ts';
import { handleAdvanceSettings } from './storedFragments.ts';
import {
  getBounds,
  readActionValues,
  readAddedConditions,
  readConditionValues,
  readCustomTriggerValues,
  readSuffixedValues,
  readTriggerValues,
  type ValueReading,
} from './storedValues.ts';

const {
  DEVICE_BY_DEVICE_TAG,
  EVENT_TYPE_STATE_TYPE,
  GROUP_ID_TAG,
  OPERATOR_BETWEEN,
  OPERATOR_UNKNOWN,
  TRIGGER_TYPE,
} = staticConfig.generalStatic;

/** The rule whose parts are read. */
export interface RuleReading {
  ruleId: string;
  /**
   * The conditions of the whole rule, needed for triggers too: a trigger finds those of its own
   * group here.
   */
  constraints: readonly ConstraintDto[];
  /** Those that a plug-in made of one trigger, together with a look at them at certain times. */
  watched: ReadonlySet<RulePart>;
}

/**
 * The names of the lists in storedParts, which say "constraints" where the editor says
 * "Conditions".
 */
const listOf = { Triggers: 'triggers', Conditions: 'constraints', Actions: 'actions' } as const;

export const groupIdOf = ({ tags }: { tags?: RecordTags }): string | undefined => tags?.[GROUP_ID_TAG];

/** Made by a plug-in to go with a condition; the editor doesn't show it. */
export const isTimeTrigger = ({ type, subtype }: TriggerDto): boolean =>
  ['BySecondTrigger', 'DailyTrigger'].some((kind) =>
    (type === TRIGGER_TYPE.CUSTOM ? subtype : type)?.includes(kind),
  );

/** The interaction is saved with this part as it is now, until somebody changes it. */
export function keepPart(
  interaction: ScenarioInteraction,
  list: keyof StoredRuleParts,
  part: RulePart,
): void {
  // RecordGroups takes an interaction without storedParts for a changed one and builds it anew.
  // The part is cloned, so later changes to the stored record don't reach what will be saved.
  const parts: Partial<Record<typeof list, RulePart[]>> = (interaction.storedParts ??= {});
  (parts[list] ??= []).push(cloneDeep(part));
}

/**
 * Triggers and conditions share one type of capability; only the behaviour type tells them apart
 * later.
 */
const createInteraction = (behaviourType: BehaviourType, ruleId: string): ScenarioInteraction => {
  const { ACTION, CONDITION } = ScenarioCapabilityType;
  return new ScenarioInteraction(behaviourType === 'Actions' ? ACTION : CONDITION, ruleId);
};

const deviceModelOf = (device: Device): ScenarioDeviceModel => ({
  id: device.id,
  label: getCustomNameOf(device),
  locationName: getLocationById(getFirstIdFromLocationPathArray(device.location))?.config.name ?? '',
  deviceUid: getDeviceUid(device),
});

/** Stands for a part that no plug-in knows. The editor shows it as not supported, and the user may delete it. */
export function createUnknownInteraction(
  part: RulePart,
  behaviourType: BehaviourType,
  ruleId: string,
): ScenarioInteraction {
  const interaction = createInteraction(behaviourType, ruleId);
  // The device is shown where the part has a link to a known one; otherwise the list stays empty.
  const device = getDeviceFromLinkDTO(getCapabilityLinkForBehaviour(part, behaviourType) ?? '');
  interaction.devices = device ? [deviceModelOf(device)] : [];
  interaction.behaviour = new BehaviourItem({ id: OPERATOR_UNKNOWN }, behaviourType);
  return interaction;
}

/** Stands for a condition whose devices have left the home. */
export function createLostCondition(ruleId: string, constraints: ConstraintDto[] = []): ScenarioInteraction {
  // This part is made up and names no device. The real conditions go into storedParts, from where
  // a save writes them back.
  const interaction = createUnknownInteraction({ type: '' }, 'Conditions', ruleId);
  return Object.assign(interaction, { isLost: true, storedParts: { constraints } });
}

/** Ranges are stored as other comparisons; plug-ins declare them as one. */
function withRangeOperator(part: RulePart, behaviourType: BehaviourType): RulePart {
  // A range from 18 to 22 is stored as Equal, with InBetween on its left side and true on its
  // right. Looked up by its stored type it would pass for a plain comparison. The part itself is
  // not altered, as the result is a copy.
  if (behaviourType === 'Conditions') {
    const isRange = (part as ConstraintDto).params?.leftOp?.type === 'InBetween';
    return isRange ? { ...part, type: OPERATOR_BETWEEN } : part;
  }
  const trigger = part as TriggerDto;
  // Where the conditions of a trigger form a range, the copy has just the first of them, with the
  // operator for ranges. Actions have no ranges.
  if (behaviourType === 'Actions' || !getBounds(trigger)) return part;
  return { ...trigger, conditions: [{ ...trigger.conditions![0]!, type: OPERATOR_BETWEEN }] };
}

/** The conditions that were stored for the same interaction. */
function getGroup(part: RulePart, { constraints }: RuleReading): ConstraintDto[] {
  const groupId = groupIdOf(part);
  // Without this check, a part that has no group id would match every condition that has none
  // either.
  return groupId ? constraints.filter((constraint) => groupIdOf(constraint) === groupId) : [];
}

function readTrigger(
  trigger: TriggerDto,
  reading: ValueReading,
  pairs: readonly ConstraintDto[],
  group: readonly ConstraintDto[],
): boolean {
  const { item, deviceId, deviceUid } = reading;
  const isOfDevice = (constraint: ConstraintDto) =>
    getDeviceFromLinkDTO(getCapabilityLinkForBehaviour(constraint, 'Conditions') ?? '')?.id === deviceId;
  // One group may span several devices. The conditions of the trigger's own device are preferred,
  // and all of the group serve when it has none.
  const ofDevice = pairs.filter(isOfDevice);
  const own = ofDevice.length ? ofDevice : pairs;
  const isAdded = addsConditions(getBehaviourModel(deviceUid, item.id, 'Triggers'));
  let hasValues = true;
  // A trigger of another type than an event counts as having values, whatever is read from it.
  if (trigger.type !== TRIGGER_TYPE.EVENT) readCustomTriggerValues(trigger, reading);
  // Beside a trigger that has no value, what its plug-in has added doesn't hold it.
  else hasValues = readTriggerValues(trigger, reading, isAdded && !item.js ? undefined : own[0], group);
  // Comes after the trigger's own values, and only for behaviours whose plug-in adds conditions.
  if (isAdded && own.length) readAddedConditions(own, reading);
  return hasValues;
}

/** False when the part says nothing that the editor could show. */
function readValues(part: RulePart, behaviourType: BehaviourType, reading: ValueReading, rule: RuleReading) {
  const pairs = getGroup(part, rule);
  // When the rule has a single condition the group is passed on as empty, while a trigger still
  // gets that condition through pairs.
  const group = rule.constraints.length > 1 ? pairs : [];
  if (behaviourType === 'Triggers') return readTrigger(part as TriggerDto, reading, pairs, group);
  if (behaviourType === 'Actions') readActionValues(part as ActionDto, reading);
  else readConditionValues(part as ConstraintDto, reading, group);
  return true;
}

/** Reads a part into its interaction. False when no plug-in behaviour stands behind it. */
function readPart(
  stored: RulePart,
  storedType: BehaviourType,
  link: string,
  interaction: ScenarioInteraction,
  rule: RuleReading,
): boolean {
  const device = getDeviceFromLinkDTO(link);
  const capability = getCapability(getIdFromLinkPath(link));
  // Fails for a device that has left the home as well as for a capability that is not known. The
  // caller then makes an unknown interaction.
  if (!device || !capability) return false;
  const deviceUid = getDeviceUid(device);
  // Set when an earlier part of the same group was read. Its behaviour is then used again, so the
  // values of all parts gather in one item.
  const known = interaction.behaviour?.item;
  let part = stored;
  let behaviourType = storedType;

  // A watched condition is tried as the trigger it was made of: an event at the same link with
  // this condition inside. It is read that way only if the behaviour found adds conditions;
  // otherwise it goes on as a plain condition.
  if (rule.watched.has(stored)) {
    const trigger: TriggerDto = {
      type: TRIGGER_TYPE.EVENT,
      eventType: EVENT_TYPE_STATE_TYPE,
      source: link,
      conditions: [withRangeOperator(stored, storedType) as ConstraintDto],
      tags: stored.tags,
    };
    const id = getBehaviourTemplateId(trigger, 'Triggers', link);
    const behaviour = id ? (known ?? getBehaviourModel(deviceUid, id, 'Triggers')) : undefined;
    if (addsConditions(behaviour)) {
      part = trigger;
      behaviourType = 'Triggers';
    }
  }

  // Only the lookup gets the part with the range operator; the values are read from the part
  // itself further down.
  const mappingId =
    known?.id ?? getBehaviourTemplateId(withRangeOperator(part, behaviourType), behaviourType, link);
  if (!mappingId) {
    log.warn(`No mapping id found for the rule id ${rule.ruleId}`);
    return false;
  }
  const model = known ?? getBehaviourModel(deviceUid, mappingId, behaviourType);
  if (!model) return false;

  const declared =
    behaviourType === 'Actions'
      ? getThenCapabilityByBehaviourMappingIdAndDeviceUid(mappingId, deviceUid)
      : getWhenCapabilityByBehaviourMappingIdAndDeviceUid(mappingId, deviceUid, behaviourType);
  // The editor would leave it out of its group at the first change.
  if (!declared) return false;
  // The first change to the interaction. Each failure returns before it, so a part that cannot be
  // read leaves what earlier parts of its group have filled in.
  interaction.capability = declared;
  const suffixes = declared.stateSuffix ?? [];
  const { capabilityId, type: capabilityType } = capability;
  // The readers write values into the item, so they get a copy and the declared model stays as it
  // was. A later action of a group also brings the state name of its own device, since kinds of
  // devices may name the value of a shared action differently.
  const reading = {
    item: deepCopy(model),
    deviceId: device.id,
    deviceUid,
    capabilityId,
    capabilityType,
    suffixes,
    ownStateName:
      known && behaviourType === 'Actions'
        ? getBehaviourModel(deviceUid, mappingId, behaviourType)?.stateName
        : undefined,
  };
  const hasValues = readValues(part, behaviourType, reading, rule);
  const behaviour = new BehaviourItem(reading.item, behaviourType);

  if (behaviour.hasAdvancedSettings) {
    // A trigger without conditions of its own whose group has some is taken together with them.
    // For a stored condition, being watched decides instead.
    const isPaired = !(part as TriggerDto).conditions?.length && getGroup(part, rule).length > 0;
    const isTogether = storedType === 'Triggers' ? isPaired : rule.watched.has(stored);
    const key = { ruleId: rule.ruleId, interactionId: interaction.id };
    handleAdvanceSettings({ part, capability, key, suffixes }, behaviour, isTogether);
  }
  if (behaviourType !== 'Actions') {
    readSuffixedValues(part as TriggerDto | ConstraintDto, reading, declared.stateName);
  }
  // Without values the interaction keeps its device and capability but has no item. The next part
  // of the group then finds no known behaviour and looks it up again.
  interaction.behaviour = hasValues ? behaviour : new BehaviourItem(undefined, behaviourType);
  // Several parts may concern one device, which is listed once.
  if (!interaction.devices.some(({ id }) => id === device.id))
    interaction.devices.push(deviceModelOf(device));
  return true;
}

/** The interactions behind the triggers, the conditions or the actions of a stored rule. */
export function createInteractionConditionsForBehaviours(
  parts: readonly RulePart[],
  behaviourType: BehaviourType,
  rule: RuleReading,
): ScenarioInteraction[] {
  // Keyed by interaction id. A Map keeps the order of insertion, and that becomes the order of the
  // result.
  const read = new Map<string, ScenarioInteraction>();
  for (const part of parts) {
    // Conditions on the present time name no capability, so they are tried with the calendar's
    // link.
    const link =
      getCapabilityLinkForBehaviour(part, behaviourType) ??
      (behaviourType === 'Conditions' ? getCalendarLink(part as ConstraintDto) : undefined);
    if (!part.tags) log.debug('No tags found for the behaviour', part.type);
    // A part without a group gets a new id and thereby an interaction of its own.
    const groupId = groupIdOf(part) ?? newId();
    let interaction = read.get(groupId) ?? createInteraction(behaviourType, rule.ruleId);
    // The first part of a group settles the id and the choice by device. A missing tag counts as
    // "true", though a save writes "false" when nothing is selected.
    if (!read.has(groupId)) {
      interaction.id = groupId;
      interaction.deviceByDeviceSelected = (part.tags?.[DEVICE_BY_DEVICE_TAG] ?? 'true') === 'true';
    }
    if (!link || !readPart(part, behaviourType, link, interaction, rule)) {
      // Replaces the interaction for this part alone. If the group was begun by a readable part,
      // that one stays in the map under its own id.
      interaction = createUnknownInteraction(part, behaviourType, rule.ruleId);
    }
    if (behaviourType === 'Actions') {
      const { target, id } = part as ActionDto;
      // From here on interaction may be the unknown one, and the id has to be filed under the
      // interaction that now stands for the action.
      if (id) storeActionId(interaction.id, getIdFromLinkPath(target), id);
    }
    keepPart(interaction, listOf[behaviourType], part);
    // Its place is that of its last part.
    read.delete(interaction.id);
    // With parts of the groups a, b, a the result is b, a.
    read.set(interaction.id, interaction);
  }
  return [...read.values()];
}
