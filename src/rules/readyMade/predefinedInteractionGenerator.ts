import { isEmptyObject, mapValues, memoize } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { getDeviceUid } from '../../data/domain/deviceHelpers.ts';
import { findScenarioRecord } from '../../data/domain/scenarioLookups.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { log } from '../../log/log.ts';
import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import type {
  PlugInGroup,
  ScenarioTemplate,
  TemplateBehaviour,
  TemplateEntry,
} from '../../records/scenarioTemplate.ts';
import { type FilingCallbacks, saveAdvancedSetting } from '../model/advancedSettings.ts';
import {
  addsConditions,
  type BehaviourItem,
  type BehaviourModel,
  type DeviceValues,
} from '../model/behaviourItem.ts';
import { InteractionValueStore } from '../model/interactionValueStore.ts';
import type { Scenario } from '../model/scenario.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import type { ScenarioDeviceModel } from '../model/scenarioModels.ts';
import { getBehaviourModel, getFixedValue } from '../offer/behaviourModel.ts';
import { getStateName } from '../offer/interactionPluginData.ts';
import { getScenarioDeviceGroupListed } from '../offer/scenarioDeviceLines.ts';
import { getSharedValue, renameValue } from '../offer/sharedValue.ts';
import { PredefinedScenarioHelper } from './predefinedScenarioHelper.ts';
import {
  canChooseDevices,
  getBehaviourTypeOfEntry,
  getCapabilityOfEntry,
  preselectedDevices,
} from './predefinedScenarioSupport.ts';
import { findBehaviour, getPlugInGroup, getTemplateBehaviourKey } from './templateLookups.ts';
import { behaviourCanBeModified } from './templateTextParser.ts';
import { getTemplateValues } from './templateValues.ts';

const { TEMPLATE_BEHAVIOUR_ID, TEMPLATE_GROUP_ID, TEMPLATE_ID, TEMPLATE_RULE_ID } =
  staticConfig.generalStatic;

function findEntry(scenario: Scenario, { ruleId, tags }: ScenarioInteraction): TemplateEntry | undefined {
  const templateRuleId = scenario.getRule(ruleId)?.tags[TEMPLATE_RULE_ID];
  if (!templateRuleId) {
    log.error(`Error: Empty tags for rule ${ruleId}`);
    return undefined;
  }
  const entry = findBehaviour(scenario.tags[TEMPLATE_ID], templateRuleId, tags[TEMPLATE_BEHAVIOUR_ID]);
  if (!entry) log.warn('No behaviour group can be found');
  return entry;
}

function setCapability(
  interaction: ScenarioInteraction,
  entry: TemplateEntry,
  behaviourType: BehaviourType,
  group: PlugInGroup,
): void {
  const { Filter: deviceUid, FilterTypeCategory: filterTypeCategory } = group;
  const capability = interaction.capability ?? getCapabilityOfEntry(entry, behaviourType, group);
  if (capability) interaction.capability = { ...capability, deviceUid, filterTypeCategory };
}

/** Whether the sentence leads to an editor of the plug-in. What is stored is complete as it is. */
function isLeftToUser(
  { behaviourValueReadOnly, storedParts, tags }: ScenarioInteraction,
  { js, advancedSettings = [] }: BehaviourModel,
  template: ScenarioTemplate,
): boolean {
  const hasEditor = Boolean(js) || advancedSettings.some(({ jsControl }) => jsControl);
  return (
    hasEditor &&
    !storedParts &&
    !behaviourValueReadOnly &&
    behaviourCanBeModified(template, tags[TEMPLATE_GROUP_ID] ?? '')
  );
}

/** The template may call a value as another of its kinds of devices does. "value" means that of any kind. */
function underOwnName(interaction: ScenarioInteraction) {
  const stateNameOf = memoize((deviceUid: string) => getStateName(interaction, deviceUid));
  return (values: DeviceValues, deviceUid: string): DeviceValues => {
    const own = stateNameOf(deviceUid);
    if (!own || own in values || 'value' in values) return values;
    const names = interaction.capability?.deviceUid.map(stateNameOf) ?? [];
    const given = Object.keys(values).find((name) => names.includes(name));
    return renameValue(values, given, own);
  };
}

/**
 * What the template lays down, else what the choice by hand would give. Nothing leaves the interaction open: a trigger
 * without a value would fire at every change.
 */
function defaultsIn(
  interaction: ScenarioInteraction,
  { item, behaviourType, hasAdvancedSettings }: BehaviourItem,
  definition: TemplateBehaviour,
  template: ScenarioTemplate,
) {
  const rename = underOwnName(interaction);
  const resolve = (values: DeviceValues, deviceUid: string) =>
    rename(getTemplateValues(values, template), deviceUid);
  return ({ id, deviceUid }: ScenarioDeviceModel): DeviceValues | undefined => {
    const values = PredefinedScenarioHelper.getDefaultValue(definition, deviceUid);
    if (values && !isEmptyObject(values)) return resolve(values, deviceUid);
    const isSettled = behaviourType !== 'Actions' || !hasAdvancedSettings;
    const own = getBehaviourModel(deviceUid, item?.id, behaviourType);
    const fixed = getFixedValue(own, item);
    if (isSettled && fixed != null) return { value: fixed };
    const settings = PredefinedScenarioHelper.getAdvancedSettingsForDeviceFromRule(definition, deviceUid);
    if (!settings) return own && isLeftToUser(interaction, own, template) ? undefined : values;
    const [single, ...others] = Object.values(settings);
    // Several may have the same names, and a stored rule may say something else.
    const isMeant = !others.length && !InteractionValueStore.hasParts(interaction.ruleId, interaction.id, id);
    return single && isMeant ? resolve(single, deviceUid) : {};
  };
}

/** Lets the plug-in make its parts of the rule from what the template lays down. */
function fileSettings(
  { ruleId, id }: ScenarioInteraction,
  behaviour: BehaviourItem,
  device: ScenarioDeviceModel,
  definition: TemplateBehaviour,
  template: ScenarioTemplate,
  callbacks: FilingCallbacks,
): void {
  const settings = PredefinedScenarioHelper.getAdvancedSettingsForDeviceFromRule(
    definition,
    device.deviceUid,
  );
  if (!settings || InteractionValueStore.hasParts(ruleId, id, device.id)) return;
  const changes = mapValues(settings, (values) => getTemplateValues(values, template));
  saveAdvancedSetting(changes, device.id, behaviour, callbacks);
}

/**
 * Who chooses another lamp doesn't mean another brightness. Only a new kind of device may have a value of its own: one that
 * the template lays down for it, or that nobody can choose.
 */
function valueOfOthersIn(
  interaction: ScenarioInteraction,
  behaviour: BehaviourItem,
  { CustomValues = [], CustomAdvancedSettings = [] }: TemplateBehaviour,
) {
  const shared = getSharedValue(interaction, behaviour);
  const laidDown = [...CustomValues, ...CustomAdvancedSettings].flatMap(({ Filter }) => Filter);
  const kinds = Object.keys(behaviour.dataValue).map((id) => getDeviceUid(entityCache.devices.get(id)));
  return ({ deviceUid }: ScenarioDeviceModel): DeviceValues | undefined => {
    const { behaviourType, item } = behaviour;
    const declared = getBehaviourModel(deviceUid, item?.id, behaviourType);
    // Its event says it all, and never comes with another kind's value.
    if (declared?.noUiValue && declared.value == null && !declared.advancedSettings?.length) return undefined;
    const isFixed = declared?.value != null && !declared.js;
    const hasOwn = isFixed || laidDown.includes(deviceUid);
    return hasOwn && !kinds.includes(deviceUid) ? undefined : shared?.(deviceUid);
  };
}

/** What somebody has added to a trigger, such as "only while it is dry", counts for its next device, too. */
function takeOverConditions(
  { ruleId, id }: ScenarioInteraction,
  behaviour: BehaviourItem,
  device: ScenarioDeviceModel,
  callbacks: FilingCallbacks,
): void {
  const own = getBehaviourModel(device.deviceUid, behaviour.item?.id, behaviour.behaviourType);
  if (!addsConditions(own) || InteractionValueStore.hasParts(ruleId, id, device.id)) return;
  const settings = Object.fromEntries(own!.advancedSettings!.map((each) => [each.id, {}]));
  saveAdvancedSetting(settings, device.id, behaviour, callbacks);
}

/** Whether some sentence does. The rule's own parts are asked: a copy that is being edited has no sentence. */
const letsChooseDevices = ({ rules }: Scenario, { id, syncId }: ScenarioInteraction): boolean =>
  rules
    .flatMap(({ interactions }) => interactions)
    .some((each) => (each.id === id || (syncId && each.syncId === syncId)) && canChooseDevices(each));

/** Completes an interaction by its template: capability, behaviour, and the values to begin with. */
export function generateInteraction(
  scenario: Scenario,
  interaction: ScenarioInteraction,
  template: ScenarioTemplate,
  callbacks: FilingCallbacks,
): void {
  const entry = findEntry(scenario, interaction);
  if (!entry) return;
  const behaviourType = getBehaviourTypeOfEntry(entry) ?? 'Actions';
  const behaviourId = getTemplateBehaviourKey(entry, behaviourType);
  const group = getPlugInGroup(template.ScenarioId, entry.PlugInGroup?.GroupId);
  if (!behaviourId || !group) return;
  setCapability(interaction, entry, behaviourType, group);

  const isOpen = scenario.isInEditMode || !findScenarioRecord(scenario.id);
  if (!interaction.devices.length && isOpen && !letsChooseDevices(scenario, interaction)) {
    // Such as a service that was installed since.
    const { capability, scenarioCapabilityType } = interaction;
    interaction.devices = preselectedDevices(group, capability, scenarioCapabilityType);
  }

  if (interaction.devices.length) {
    const behaviour = PredefinedScenarioHelper.getBehaviour(interaction, behaviourType, behaviourId, group);
    const map = PredefinedScenarioHelper.getTemplateBehaviours(entry, behaviourType);
    const definition = PredefinedScenarioHelper.getBehaviourRule(map, behaviourType, behaviourId);
    if (definition) {
      const valueOfOthers = valueOfOthersIn(interaction, behaviour, definition);
      const defaultsOf = defaultsIn(interaction, behaviour, definition, template);
      for (const device of interaction.devices) {
        const isChosen = behaviour.hasDataValue(device.id);
        const ofOthers = isChosen ? undefined : valueOfOthers(device);
        const values = isChosen ? undefined : (ofOthers ?? defaultsOf(device));
        if (values) behaviour.setDataValue(device.id, values);
        fileSettings(interaction, behaviour, device, definition, template, callbacks);
        if (ofOthers) takeOverConditions(interaction, behaviour, device, callbacks);
      }
    }
    const isSingle = interaction.devices.length === 1;
    const hasOneValue = behaviour.item?.dataValue === undefined || getSharedValue(interaction, behaviour);
    if (isSingle || !hasOneValue || getScenarioDeviceGroupListed(interaction).length > 1) {
      interaction.deviceByDeviceSelected ??= true;
    }
  }
  if (!interaction.behaviour?.item) log.warn('Behaviour Item was not created correctly.');
}
