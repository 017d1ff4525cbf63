import { isEmptyObject } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { findScenarioRecord } from '../../data/domain/scenarioLookups.ts';
import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import type {
  PlugInGroup,
  ScenarioTemplate,
  TemplateEntry,
  TemplateStep,
} from '../../records/scenarioTemplate.ts';
import { metadataLocalise } from '../../text/localisationHelpers.ts';
import { BehaviourItem } from '../model/behaviourItem.ts';
import type { Scenario } from '../model/scenario.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { createScenarioDeviceModel } from '../model/scenarioModelBuilders.ts';
import type { CapabilityModel, ScenarioDeviceModel } from '../model/scenarioModels.ts';
import { ScenarioRule } from '../model/scenarioRule.ts';
import {
  getAllAvailableDevicesForInteraction,
  getScenarioDevicesByPredefinedGroup,
} from '../offer/scenarioDeviceHelpers.ts';
import { getTemplateInteractionFromStepById } from './templateInteractionLookups.ts';
import {
  findRuleById,
  findTemplate,
  getPlugInGroup,
  getTemplateBehaviourKey,
  getTemplateCapability,
} from './templateLookups.ts';
import { settleByEntry } from './templateMarks.ts';
import {
  getIdFromTemplateInteractionText,
  readTemplateSegment,
  splitTemplateInteractionText,
  splitTemplateTextInInteractionsText,
} from './templateTextParser.ts';

const {
  DescriptionTag,
  TEMPLATE_BEHAVIOUR_ID,
  TEMPLATE_GROUP_ID,
  TEMPLATE_ID,
  TEMPLATE_RULE_ID,
  TEMPLATE_STEP_ID,
} = staticConfig.generalStatic;

const isFilled = (map: object | undefined): boolean => map !== undefined && !isEmptyObject(map);

/** Nothing for an entry that asks for a trigger or condition and names none. */
export function getBehaviourTypeOfEntry({ Behaviours }: TemplateEntry): BehaviourType | undefined {
  if (!Behaviours) return 'Actions';
  if (isFilled(Behaviours.Triggers)) return 'Triggers';
  return isFilled(Behaviours.Conditions) ? 'Conditions' : undefined;
}

/** The capability behind the template's behaviour, over all kinds of devices of its group. */
export const getCapabilityOfEntry = (
  entry: TemplateEntry,
  behaviourType: BehaviourType,
  { Filter }: PlugInGroup,
): CapabilityModel | undefined =>
  getTemplateCapability(
    entry.Behaviours ?? entry,
    behaviourType,
    Filter,
    getTemplateBehaviourKey(entry, behaviourType),
  );

/** What the template chooses from the start. */
export function preselectedDevices(
  group: PlugInGroup,
  capability: CapabilityModel | undefined,
  type: ScenarioCapabilityType,
): ScenarioDeviceModel[] {
  const { AutoSelect, FilterTypeCategory: filterTypeCategory, Selection } = group;
  let devices = createScenarioDeviceModel(getScenarioDevicesByPredefinedGroup(group, capability));
  if (capability) {
    const offered = getAllAvailableDevicesForInteraction(type, { ...capability, filterTypeCategory }, true);
    const able = new Set(offered.map(({ id }) => id));
    devices = devices.filter(({ id }) => able.has(id));
  }
  const isOne = Selection === 'Single' || AutoSelect?.Selection === 'First';
  if (!isOne || !devices.length) return devices;
  return [devices.reduce((first, device) => (device.label < first.label ? device : first))];
}

/** The interaction that a piece of the template's sentence tells of; nothing if the rule has it already. */
export function createPredefinedInteraction(
  templateId: string,
  rule: ScenarioRule,
  step: TemplateStep,
  text: string,
  skipDevices = false,
): ScenarioInteraction | undefined {
  const id = getIdFromTemplateInteractionText(text);
  if (!id || rule.getInteractionByTag({ [TEMPLATE_GROUP_ID]: id })) return undefined;
  const entry = getTemplateInteractionFromStepById(step, id);
  const behaviourType = entry && getBehaviourTypeOfEntry(entry);
  if (!behaviourType) return undefined;

  const type = behaviourType === 'Actions' ? ScenarioCapabilityType.ACTION : ScenarioCapabilityType.CONDITION;
  const interaction = new ScenarioInteraction(type, rule.id);
  interaction.predefinedStoreText = text;
  interaction.addTag({
    [TEMPLATE_BEHAVIOUR_ID]: entry.Id,
    [TEMPLATE_STEP_ID]: step.Id ?? '',
    [TEMPLATE_GROUP_ID]: entry.Id,
  });
  // Not without an item: only an existing one gets the plug-in's behaviour.
  interaction.behaviour = new BehaviourItem({}, behaviourType);
  settleByEntry(interaction, entry, findTemplate(templateId)!);

  const group = getPlugInGroup(templateId, entry.PlugInGroup?.GroupId);
  if (group && !skipDevices) {
    const capability = getCapabilityOfEntry(entry, behaviourType, group);
    interaction.devices = preselectedDevices(group, capability, type);
  }
  return interaction;
}

/** Whether the user can, in the sentence itself. */
export const canChooseDevices = ({ deviceReadOnly, predefinedStoreText }: ScenarioInteraction): boolean =>
  !deviceReadOnly &&
  (splitTemplateInteractionText(predefinedStoreText) ?? [])
    .map(readTemplateSegment)
    .some((segment) => segment?.kind === 'device');

/**
 * Gives the rule all interactions that the template's sentences tell of. What it has already stays. A stored rule works
 * without the others: they take over no devices, and are offered where the user can choose some. Only what has lost its
 * devices gets new ones along with the parts that share them.
 */
function fillRule(template: ScenarioTemplate, rule: ScenarioRule, isStored: boolean): void {
  const templateRule = findRuleById(template.Rules, rule.tags[TEMPLATE_RULE_ID]);
  if (!templateRule) return;
  const say = (tag: string | undefined) => (tag ? metadataLocalise(template.localization, tag) : '');
  rule.addTag({ [DescriptionTag]: say(templateRule.Description) });
  const hasLost = {
    Triggers: !rule.triggers.length,
    Conditions: rule.conditions.some(({ isLost }) => isLost),
    Actions: !rule.actions.length,
  };
  for (const step of templateRule.Steps ?? []) {
    const texts = splitTemplateTextInInteractionsText(say(step.HyperLinkedWhen), say(step.HyperLinkedThen));
    for (const text of texts) {
      const interaction = createPredefinedInteraction(template.ScenarioId, rule, step, text, isStored);
      if (!interaction) continue;
      if (isStored) {
        const { behaviourType } = interaction.behaviour!;
        interaction.optional = true;
        if (!hasLost[behaviourType]) interaction.syncId = undefined;
        const isNeeded = hasLost[behaviourType] && behaviourType !== 'Conditions';
        if (!isNeeded && !interaction.syncId && !canChooseDevices(interaction)) continue;
      }
      rule.addInteraction(interaction);
    }
  }
}

/** Adds the rules of the template that a new scenario still lacks. */
function addRules(scenario: Scenario, { Rules = [] }: ScenarioTemplate): void {
  for (const { Description, Steps } of Rules) {
    const tag = { [TEMPLATE_RULE_ID]: Description };
    if (scenario.getRuleByTag(tag)) continue;
    const rule = new ScenarioRule();
    rule.addTag(tag);
    const delay = Steps?.[0]?.Delay;
    if (delay) {
      const { Time = 0, ReadOnly = false, Range, DisplayTime } = delay;
      Object.assign(rule, {
        delayTime: Time,
        delayReadOnly: ReadOnly,
        delayRange: Range,
        delayDisplayTime: DisplayTime,
      });
    }
    scenario.addRule(rule);
  }
}

/**
 * Gives a scenario that is being opened what its template tells of. Not while a stored one is edited: what the user has
 * taken out stays out.
 */
export function prepareScenarioSummary(scenario: Scenario): void {
  const template = findTemplate(scenario.tags[TEMPLATE_ID]);
  const isStored = findScenarioRecord(scenario.id) !== undefined;
  if (!template || !scenario.isPredefinedScenario || (isStored && scenario.isInEditMode)) return;
  if (!isStored) addRules(scenario, template);
  for (const rule of scenario.rules) fillRule(template, rule, isStored);
}
