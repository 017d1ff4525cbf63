/*
 * Ties a stored scenario back to the ready-made template it came from. The scenario is tagged
 * first, then its rules are matched with those of the template, and last each usable interaction
 * gets the id of its template entry, its sentence and its read-only flags. The group tags on a
 * rule's interactions are shared state: every match reads which entries are taken and then adds
 * its own, so the order of matching decides the result.
 */
import { partition } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { getScenarioTemplateId } from '../../data/domain/scenarioDtoHelpers.ts';
import { getShc } from '../../data/domain/shcDeviceHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { log } from '../../log/log.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import type { ScenarioTemplate, TemplateEntry, TemplateRule } from '../../records/scenarioTemplate.ts';
import { metadataLocalise } from '../../text/localisationHelpers.ts';
import { BehaviourItem } from '../model/behaviourItem.ts';
import type { Scenario } from '../model/scenario.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { createScenarioDeviceModel } from '../model/scenarioModelBuilders.ts';
import type { ScenarioRule } from '../model/scenarioRule.ts';
import {
  getTemplateInteractionFromStepById,
  isBehaviourBubbleReadOnly,
  isBehaviourValueReadOnly,
} from './templateInteractionLookups.ts';
import { findRuleById, findTemplate, getGroupIdByBehaviourId } from './templateLookups.ts';
import {
  getIdFromTemplateInteractionText,
  splitTemplateTextInInteractionsText,
} from './templateTextParser.ts';

const {
  DescriptionTag,
  SPECIAL_DEVICES_IDS,
  TEMPLATE_BEHAVIOUR_ID,
  TEMPLATE_GROUP_ID,
  TEMPLATE_ID,
  TEMPLATE_RULE_ID,
} = staticConfig.generalStatic;

/** What the template lays down for an interaction. */
export function settleByEntry(
  interaction: ScenarioInteraction,
  entry: TemplateEntry,
  { PlugInGroups }: ScenarioTemplate,
): void {
  const { GroupId = '', ReadOnly = false, SyncId } = entry.PlugInGroup ?? {};
  // The behaviour has to be set before this is called. Within this module the filter in markRule
  // sees to that; other callers must do it themselves.
  const { behaviourType } = interaction.behaviour!;
  // Each of the six fields is overwritten, so settling an interaction again leaves no flag behind
  // from an earlier entry.
  Object.assign(interaction, {
    singleSelection: PlugInGroups?.[GroupId]?.Selection === 'Single',
    optional: entry.Optional === true,
    deviceReadOnly: ReadOnly,
    behaviourValueReadOnly: isBehaviourValueReadOnly(entry, behaviourType),
    behaviourBubbleReadOnly: isBehaviourBubbleReadOnly(entry, behaviourType),
    syncId: SyncId,
  });
}

/** Finds the entry of the template that the interaction stands for. */
function markInteraction(
  interaction: ScenarioInteraction,
  template: ScenarioTemplate,
  rule: TemplateRule,
  texts: readonly string[],
  taken: readonly (string | undefined)[],
): void {
  const { behaviour, devices } = interaction;
  // The kind of the first device alone is compared, while the cached devices go along as a further
  // hint. Ids that the cache doesn't hold drop out of that list.
  const id = getGroupIdByBehaviourId(
    rule,
    behaviour!.item!.id ?? '',
    devices[0]!.deviceUid,
    template.PlugInGroups,
    taken,
    devices.flatMap(({ id: deviceId }) => entityCache.devices.get(deviceId) ?? []),
  );
  // Both tags are written even if no entry was found. The group tag is what markRule reads as
  // taken in its next round.
  interaction.addTag({ [TEMPLATE_BEHAVIOUR_ID]: id, [TEMPLATE_GROUP_ID]: id });
  interaction.predefinedStoreText = texts.find((text) => getIdFromTemplateInteractionText(text) === id);
  const entry = getTemplateInteractionFromStepById(rule.Steps?.[0] ?? {}, id);
  if (!entry) return;
  settleByEntry(interaction, entry, template);
}

/** A stored start by hand names neither device nor behaviour. By these the template's sentence is found. */
function completeStartByHand(interaction: ScenarioInteraction): void {
  // Without the unit the interaction keeps its gaps, and the filter in markRule may then pass over
  // it.
  const unit = getShc();
  if (!unit || interaction.capability?.nameId !== SPECIAL_DEVICES_IDS.ViaUiId) return;
  interaction.devices = createScenarioDeviceModel([unit]);
  interaction.behaviour = new BehaviourItem({ id: 'RunFromUi' }, 'Triggers');
}

function markRule(rule: ScenarioRule, position: number, template: ScenarioTemplate): void {
  // The position counts only for a rule without a tag: an untagged rule at position 1 takes the
  // description of the template's second rule. A tag that is there already wins over the position.
  if (!rule.tags[TEMPLATE_RULE_ID]) {
    const description = template.Rules?.[position]?.Description;
    if (!description) return log.error('Error when trying to identify rule');
    rule.addTag({ [TEMPLATE_RULE_ID]: description });
  }
  const templateRule = findRuleById(template.Rules, rule.tags[TEMPLATE_RULE_ID]);
  if (!templateRule) return;
  const [step] = templateRule.Steps ?? [];
  if (step?.Delay) {
    const { ReadOnly, Range, DisplayTime } = step.Delay;
    Object.assign(rule, { delayReadOnly: ReadOnly, delayRange: Range, delayDisplayTime: DisplayTime });
  }
  const say = (tag: string | undefined) => (tag ? metadataLocalise(template.localization, tag) : '');
  const texts = splitTemplateTextInInteractionsText(say(step?.HyperLinkedWhen), say(step?.HyperLinkedThen));
  // Has to run before the filter below, which would otherwise drop a start by hand for lack of a
  // device and a behaviour.
  rule.interactions.forEach(completeStartByHand);
  const known = rule.interactions.filter(({ behaviour, devices }) => behaviour?.item && devices.length);
  const groups = Object.values(template.PlugInGroups ?? {});
  // What is left of the sentences may stand for devices that the template doesn't know.
  const isListed = ({ devices }: ScenarioInteraction) =>
    groups.some(({ Filter }) => Filter?.includes(devices[0]!.deviceUid));
  // The listed ones come first. With a lamp that a group lists and an unlisted device before it,
  // the lamp still chooses first.
  for (const interaction of partition(known, isListed).flat()) {
    // Read anew in each round, because markInteraction has just added a tag.
    const taken = rule.interactions.map(({ tags }) => tags[TEMPLATE_GROUP_ID]);
    markInteraction(interaction, template, templateRule, texts, taken);
    rule.addTag({ [DescriptionTag]: say(templateRule.Description) });
  }
}

/** Of a scenario made from a ready-made template. One that a wizard made stays as it is. */
export function addTemplateMarks(scenario: Scenario, record: InteractionDto): void {
  const templateId = getScenarioTemplateId(record);
  const template = findTemplate(templateId);
  // An unknown template passes this check, so that its id is still kept as a tag below; an
  // abstract one leaves the scenario without any mark.
  if (!templateId || template?.IsAbstract) return;
  scenario.addTag({ [TEMPLATE_ID]: templateId });
  // Its plug-in may be missing for a while only.
  if (!template) return;
  scenario.isPredefinedScenario = true;
  scenario.rules.forEach((rule, position) => markRule(rule, position, template));
}
