import { cloneDeep, groupBy, isEqual, noop, partition, pick } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { getCapability } from '../../data/domain/capabilityHelpers.ts';
import { getCapabilityIdFromLinkDTO } from '../../data/domain/capabilityReportLookups.ts';
import { getDeviceUid } from '../../data/domain/deviceHelpers.ts';
import { getShc } from '../../data/domain/shcDeviceHelpers.ts';
import { isUnread } from '../../data/domain/unreadParts.ts';
import type { BehaviourType, SaveFragment } from '../../records/ruleDeclarations.ts';
import type { ConstraintDto, RecordTags, RuleDto, TriggerDto } from '../../records/ruleRecords.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { newId } from '../../text/uniqueId.ts';
import { saveAdvancedSetting } from '../model/advancedSettings.ts';
import { saveConditionData } from '../model/behaviourDataHelpers.ts';
import { BehaviourItem } from '../model/behaviourItem.ts';
import { InteractionValueStore } from '../model/interactionValueStore.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { ScenarioRule } from '../model/scenarioRule.ts';
import { getBehaviourModel } from '../offer/behaviourModel.ts';
import { getWhenCapabilityByBehaviourMappingIdAndDeviceUid } from '../offer/whenCapabilityHelpers.ts';
import {
  createInteractionConditionsForBehaviours,
  createLostCondition,
  createUnknownInteraction,
  groupIdOf,
  isTimeTrigger,
  keepPart,
} from './ruleDtoConverter.ts';
import { getCapabilityLinkForBehaviour, getDeviceFromLinkDTO, type RulePart } from './ruleLinkHelpers.ts';

const { GROUP_ID_TAG, RunFromUiTag, SPECIAL_DEVICES_IDS, TEMPLATE_RULE_ID, TRIGGER_TYPE } =
  staticConfig.generalStatic;

/** Those whose devices are still there, and those whose devices are gone. An older list may lack the newest ones. */
const byPresence = <P extends RulePart>(parts: readonly P[] = [], behaviourType: BehaviourType): [P[], P[]] =>
  partition(parts, (part) => {
    const id = getCapabilityIdFromLinkDTO(getCapabilityLinkForBehaviour(part, behaviourType));
    return !id || getCapability(id) !== undefined || isUnread('capabilityConfigs');
  });

/** Of several devices that one condition asks about, some may go. */
const isLost = (gone: ConstraintDto, left: readonly ConstraintDto[]): boolean =>
  !groupIdOf(gone) || !left.some((constraint) => groupIdOf(constraint) === groupIdOf(gone));

/** The trigger of a rule that the user may start by hand. */
function startByHand(tags: RecordTags | undefined, ruleId: string): ScenarioInteraction | undefined {
  if (!tags?.[RunFromUiTag]) return undefined;
  const interaction = new ScenarioInteraction(ScenarioCapabilityType.CONDITION, ruleId);
  interaction.behaviour = new BehaviourItem(undefined, 'Triggers');
  const declared = getWhenCapabilityByBehaviourMappingIdAndDeviceUid(
    'RunFromUi',
    getDeviceUid(getShc()) ?? '',
    'Triggers',
  );
  // No plug-in may know the unit yet, after an update. A save recognises the start by hand by its capability class.
  interaction.capability = declared ?? {
    name: coreLocalise('Accessibility_Play_Scenario'),
    nameId: SPECIAL_DEVICES_IDS.ViaUiId,
    deviceUid: [],
  };
  return interaction;
}

const deviceIdOf = (link = ''): string | undefined => getDeviceFromLinkDTO(link)?.id;

/** The settings of each device by which its plug-in adds conditions. Of several kinds of devices one may have none. */
const conditionSettings = ({ behaviour, devices }: ScenarioInteraction) =>
  devices.flatMap(({ id: deviceId, deviceUid }) => {
    const { advancedSettings = [] } = getBehaviourModel(deviceUid, behaviour?.item?.id, 'Triggers') ?? {};
    return advancedSettings.filter(({ isCondition }) => isCondition).map(({ id }) => ({ id, deviceId }));
  });

/**
 * Whether the plug-in would add it again to a changed trigger. It may have a name of its own for the value, which no record
 * tells: the condition would go, and the rule act in the rain.
 */
function isAddedAgain(constraint: ConstraintDto, interaction: ScenarioInteraction): boolean {
  const made: unknown[] = [];
  const saveCondition: SaveFragment = (_device, _id, { type, params }) => made.push({ type, params });
  const callbacks = { saveCondition, saveAction: noop, saveTrigger: noop, saveCustomTrigger: noop };
  for (const { id, deviceId } of conditionSettings(interaction)) {
    saveAdvancedSetting({ [id]: {} }, deviceId, interaction.behaviour!, { ...callbacks, tellOutcome: noop });
  }
  return made.some((each) => isEqual(each, pick(constraint, ['type', 'params'])));
}

/**
 * A plug-in may keep the value of a trigger in a condition of the same group, or add a condition to the trigger: together
 * they are one interaction.
 */
function joinTrigger(constraint: ConstraintDto, { interactions }: ScenarioRule): boolean {
  const groupId = groupIdOf(constraint);
  const belongsTo = (interaction: ScenarioInteraction, { conditions }: TriggerDto) =>
    conditionSettings(interaction).length ? isAddedAgain(constraint, interaction) : !conditions?.length;
  const partners = interactions.filter((interaction) =>
    interaction.storedParts?.triggers?.some(
      (trigger) => groupIdOf(trigger) === groupId && belongsTo(interaction, trigger),
    ),
  );
  // Where a plug-in is missing, each of its devices has an interaction of its own.
  const deviceId = deviceIdOf(getCapabilityLinkForBehaviour(constraint, 'Conditions'));
  const isOfSame = ({ storedParts }: ScenarioInteraction) =>
    storedParts!.triggers!.some(({ source }) => deviceIdOf(source) === deviceId);
  const owner = groupId && (partners.find(isOfSame) ?? partners[0]);
  if (!owner) return false;
  keepPart(owner, 'constraints', constraint);
  return true;
}

/** A ready-made rule whose devices change is written from fragments. Of some triggers the plug-in has made them anew. */
function fileAddedConditions({ id: ruleId, triggers }: ScenarioRule): void {
  const isFiled = new Set(InteractionValueStore.getConditions(ruleId).map((each) => each.interactionId));
  for (const interaction of triggers) {
    const { id: interactionId, devices, storedParts } = interaction;
    if (isFiled.has(interactionId) || !conditionSettings(interaction).length) continue;
    for (const constraint of storedParts?.constraints ?? []) {
      const deviceId = deviceIdOf(getCapabilityLinkForBehaviour(constraint, 'Conditions'));
      const owner = devices.find(({ id }) => id === deviceId) ?? devices[0]!;
      saveConditionData(owner.id, newId(), constraint, { ruleId, interactionId });
    }
  }
}

/** Triggers, conditions and actions may share a group. Its id becomes that of an interaction: only one kind keeps it. */
function separate(parts: readonly RulePart[], rule: ScenarioRule): void {
  const ids = new Map<string, string>();
  for (const part of parts) {
    const groupId = groupIdOf(part);
    if (!groupId || !rule.getInteraction(groupId)) continue;
    const id = ids.get(groupId) ?? newId();
    ids.set(groupId, id);
    part.tags![GROUP_ID_TAG] = id;
  }
}

/** The conditions that are looked at then. Where no group says which, it is all of them. */
function watchedBy(times: readonly TriggerDto[], constraints: readonly ConstraintDto[]): Set<ConstraintDto> {
  const groups = new Set(times.map(groupIdOf));
  const together = constraints.filter((each) => groupIdOf(each) && groups.has(groupIdOf(each)));
  return new Set(together.length || !times.length ? together : constraints);
}

/** A look at certain times belongs to the interaction whose plug-in would make the same one again. */
function placeTimeTriggers(triggers: readonly TriggerDto[], rule: ScenarioRule): void {
  const made = InteractionValueStore.getCustomTriggers(rule.id);
  const named = new Set(triggers.map(({ source }) => deviceIdOf(source)));
  for (const trigger of triggers) {
    const place = made.findIndex(
      ({ value, deviceId }) =>
        value?.subtype === trigger.subtype &&
        (deviceId === deviceIdOf(trigger.source) || !named.has(deviceId)),
    );
    const [fragment] = place < 0 ? [] : made.splice(place, 1);
    let owner = fragment && rule.getInteraction(fragment.interactionId);
    if (!owner) {
      owner = createUnknownInteraction(trigger, 'Triggers', rule.id);
      rule.addInteraction(owner);
    }
    keepPart(owner, 'triggers', trigger);
  }
}

/** The editor's model of a stored rule. The fragments that plug-ins have of it are filed anew. */
export function readRule(record: RuleDto): ScenarioRule {
  const { id, tags, conditionsEvaluationDelay, ...lists } = cloneDeep(record);
  const [triggers] = byPresence(lists.triggers, 'Triggers');
  const [constraints, gone] = byPresence(lists.constraints, 'Conditions');
  const [actions] = byPresence(lists.actions, 'Actions');
  InteractionValueStore.deleteRule(id);
  const rule = new ScenarioRule();
  rule.id = id;
  rule.delayTime = conditionsEvaluationDelay ?? 0;

  const [times, shown] = partition(triggers, isTimeTrigger);
  const [custom, events] = partition(shown, ({ type }) => type === TRIGGER_TYPE.CUSTOM);
  const reading = { ruleId: id, constraints, watched: watchedBy(times, constraints) };
  const read = (parts: readonly RulePart[], behaviourType: BehaviourType) => {
    separate(parts, rule);
    rule.addInteractionArray(createInteractionConditionsForBehaviours(parts, behaviourType, reading));
  };
  read(events, 'Triggers');
  read(custom, 'Triggers');
  const byHand = startByHand(tags, id);
  if (byHand) rule.addInteraction(byHand);
  const conditions = constraints.filter((constraint) => !joinTrigger(constraint, rule));
  fileAddedConditions(rule);
  read(conditions, 'Conditions');
  const lost = gone.filter((constraint) => isLost(constraint, constraints));
  for (const group of Object.values(groupBy(lost, (constraint) => groupIdOf(constraint) ?? newId()))) {
    rule.addInteraction(createLostCondition(id, group));
  }
  read(actions, 'Actions');
  placeTimeTriggers(times, rule);
  if (tags?.[TEMPLATE_RULE_ID]) rule.addTag({ [TEMPLATE_RULE_ID]: tags[TEMPLATE_RULE_ID] });
  return rule;
}
