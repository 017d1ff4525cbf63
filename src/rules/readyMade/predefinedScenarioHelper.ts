/*
 * Reads from a template what it lays down for a behaviour, and supplies the behaviour item that
 * such values are put into. Values and advanced settings are resolved alike: the general part is
 * merged with the part whose filter names the kind of device. getTemplateBehaviours and
 * getBehaviourRule belong together, the first choosing where to look and the second picking the
 * behaviour there.
 */
import { cloneDeep, isPlainObject, toMerged } from 'es-toolkit';
import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import type { PlugInGroup, TemplateBehaviour, TemplateEntry } from '../../records/scenarioTemplate.ts';
import { hasAdvancedSetting } from '../model/behaviourDataHelpers.ts';
import { BehaviourItem } from '../model/behaviourItem.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { getBehaviourModel } from '../offer/behaviourModel.ts';

type Values = Record<string, any>;

/** What the template lays down for all devices, and the kind of device's own over it. */
function refined(general: Values | undefined, own: Values | undefined): Values | undefined {
  // The merge is deep and changes neither side: { a: 1, b: 2 } with an own { b: 3 } gives { a: 1,
  // b: 3 }.
  if (isPlainObject(general) && isPlainObject(own)) return toMerged(general, own);
  // If one side is missing or no plain object, the own part wins as a whole. The copy keeps
  // callers from changing the template through the result; with neither part it is undefined.
  return cloneDeep(own ?? general);
}

/**
 * An entry without a Filter applies to no kind of device.
 */
const isFor =
  (deviceUid: string) =>
  ({ Filter }: { Filter?: string[] }): boolean =>
    Boolean(Filter?.includes(deviceUid));

function needsNewItem({ behaviour, devices, ruleId, id }: ScenarioInteraction): boolean {
  if (!behaviour?.item) return false;
  const [device] = devices;
  // Without a device no value can have been chosen that a new item would lose.
  if (!device) return true;
  // A value in the item, or a stored advanced setting of the first device, keeps the item as it
  // is.
  return !behaviour.item.dataValue && !hasAdvancedSetting(device.id, ruleId, id, 'Actions');
}

/** What a template says of its behaviours. */
export const PredefinedScenarioHelper = {
  getDefaultValue: (
    { Values, CustomValues = [] }: TemplateBehaviour,
    deviceUid: string,
  ): Values | undefined => refined(Values, CustomValues.find(isFor(deviceUid))?.Values),

  getAdvancedSettingsForDeviceFromRule: (
    { AdvancedSettings, CustomAdvancedSettings = [] }: TemplateBehaviour,
    deviceUid: string,
  ): Record<string, Values> | undefined =>
    refined(AdvancedSettings, CustomAdvancedSettings.find(isFor(deviceUid))?.AdvancedSettings),

  // Actions stand directly in the entry, triggers and conditions under its Behaviours.
  getTemplateBehaviours: (entry: TemplateEntry, behaviourType: BehaviourType) =>
    behaviourType === 'Actions' ? entry : entry.Behaviours,

  getBehaviourRule(
    map: TemplateEntry | TemplateEntry['Behaviours'],
    behaviourType: BehaviourType,
    behaviourId: string,
  ): TemplateBehaviour | undefined {
    // Accepts a whole entry as well as its inner map: Behaviours is unwrapped where there is one,
    // else the map is used as given.
    const maps = ((map as TemplateEntry)?.Behaviours ?? map) as Record<string, Values> | undefined;
    return maps?.[behaviourType]?.[behaviourId];
  },

  /** The interaction's behaviour, taken anew from the plug-in as long as nobody has given it a value. */
  getBehaviour(
    interaction: ScenarioInteraction,
    behaviourType: BehaviourType,
    behaviourId: string,
    group: PlugInGroup,
  ): BehaviourItem {
    const current = interaction.behaviour?.item;
    if (!needsNewItem(interaction)) return new BehaviourItem(current, behaviourType);
    // The first device decides whose declaration is used; before there are devices, it is the
    // first kind in the group's filter.
    const deviceUid = interaction.devices[0]?.deviceUid ?? group.Filter[0];
    // Where the plug-in doesn't know the behaviour for this kind, the present item stays in use.
    const item = getBehaviourModel(deviceUid, behaviourId, behaviourType) ?? current;
    interaction.behaviour = new BehaviourItem(item, behaviourType);
    return interaction.behaviour;
  },
};
