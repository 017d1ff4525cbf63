import { isEmptyObject, isEqual, mapKeys, mapValues, omitBy, partition, pickBy } from 'es-toolkit';
import type { NamedValue, ValueChange } from '../../records/componentProps.ts';
import { hasAdvancedSetting } from '../../rules/model/behaviourDataHelpers.ts';
import type { BehaviourItem, DeviceValues } from '../../rules/model/behaviourItem.ts';
import { isPerChild } from '../../rules/model/chosenValues.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import type { ScenarioGroupedDevicesBySettingTypeModel } from '../../rules/model/scenarioModelBuilders.ts';
import { getStateName, type PluginData } from '../../rules/offer/interactionPluginData.ts';
import { getSharedValue, withoutSettings } from '../../rules/offer/sharedValue.ts';

// The values of an interaction as its page edits them. A change gives a changed copy, and the same interaction when
// it brings nothing new: an editor that reports at every drawing would never rest.

export type DeviceLine = ScenarioGroupedDevicesBySettingTypeModel;

export interface SettingChange extends ValueChange {
  /** Of the advanced setting. */
  id: string;
}

/** Holds the pressed buttons of all devices, among the values of each. */
const BUTTONS = 'buttonValues';

const buttonsOf = ({ dataValue }: BehaviourItem, deviceId: string): DeviceValues =>
  dataValue[BUTTONS]?.[deviceId] ?? {};

const setButtons = (behaviour: BehaviourItem, deviceId: string, buttons: DeviceValues): void =>
  void behaviour.addDataValue(BUTTONS, { [deviceId]: buttons });

const brings = (values: DeviceValues, known: DeviceValues): boolean =>
  Object.keys(values).some((name) => !isEqual(values[name], known[name]));

/** Each kind of device may have a name of its own for the value that the editor of another kind sets. */
const nameFor = (line: DeviceLine, shown: DeviceLine | undefined, name: string): string =>
  (name === shown?.stateName && line.stateName) || name;

/** `deviceId`: the device whose editor reports. The change is meant for all lines. */
export function changeValue(
  interaction: ScenarioInteraction,
  lines: readonly DeviceLine[],
  deviceId: string,
  { name, value, type }: ValueChange,
): ScenarioInteraction {
  const behaviour = interaction.behaviour!;
  const isButton = type === 'button';
  const shown = lines.find((line) => line.deviceId === deviceId);
  const differing = lines
    .map((line) => ({ id: line.deviceId, change: { [nameFor(line, shown, name)]: value } }))
    .filter(({ id, change }) =>
      brings(change, isButton ? buttonsOf(behaviour, id) : behaviour.getDataValue(id)),
    );
  if (!differing.length) return interaction;
  const copy = interaction.getCopy();
  for (const { id, change } of differing) {
    copy.behaviour!.addDataValue(id, change);
    if (isButton) setButtons(copy.behaviour!, id, { ...buttonsOf(behaviour, id), ...change });
  }
  return copy;
}

const settingsOf = (data: PluginData, { deviceId, behaviourId }: DeviceLine): PluginData[string][string] =>
  data[deviceId]?.[behaviourId] ?? {};

const withSettings = (
  data: PluginData,
  { deviceId, behaviourId }: DeviceLine,
  settings: PluginData[string][string],
): PluginData => ({ ...data, [deviceId]: { ...data[deviceId], [behaviourId]: settings } });

export const recordSetting = (
  data: PluginData,
  lines: readonly DeviceLine[],
  { id, name, value }: SettingChange,
): PluginData =>
  lines.reduce((changed, line) => {
    const settings = settingsOf(changed, line);
    if (!brings({ [name]: value }, settings[id] ?? {})) return changed;
    return withSettings(changed, line, { ...settings, [id]: { ...settings[id], [name]: value } });
  }, data);

/** What was recorded for one advanced setting also counts among the values of the devices. */
export function takeSettingValues(
  interaction: ScenarioInteraction,
  data: PluginData,
  lines: readonly DeviceLine[],
  settingId: string,
): ScenarioInteraction {
  const changes = lines
    .map((line) => ({ id: line.deviceId, values: settingsOf(data, line)[settingId] ?? {} }))
    .filter(({ id, values }) => brings(values, interaction.behaviour!.getDataValue(id)));
  if (!changes.length) return interaction;
  const copy = interaction.getCopy();
  for (const { id, values } of changes) copy.behaviour!.addDataValue(id, values);
  return copy;
}

/** For the plug-in: every setting of the line, an empty record where nothing was recorded. */
export const allSettings = (data: PluginData, line: DeviceLine): Record<string, object> =>
  Object.fromEntries(line.advancedSettings.map(({ id }) => [id, settingsOf(data, line)[id] ?? {}]));

/** A list with a value for each child fits its own device only. */
const takeOver = (own: DeviceValues, shown: DeviceValues): DeviceValues => ({
  ...omitBy(shown, isPerChild),
  ...pickBy(own, isPerChild),
});

/** Gives all devices what the page shows for one of them. */
export function shareValues(
  interaction: ScenarioInteraction,
  data: PluginData,
  lines: readonly DeviceLine[],
  shownId: string,
): { interaction: ScenarioInteraction; settings: PluginData } {
  const copy = interaction.getCopy();
  const behaviour = copy.behaviour!;
  const [[shown], others] = partition(lines, ({ deviceId }) => deviceId === shownId);
  if (!shown) return { interaction: copy, settings: data };
  for (const line of others) {
    const { deviceId } = line;
    const values = mapKeys(behaviour.getDataValue(shownId), (_value, name) => nameFor(line, shown, name));
    behaviour.setDataValue(deviceId, takeOver(behaviour.getDataValue(deviceId), values));
    if (BUTTONS in behaviour.dataValue) setButtons(behaviour, deviceId, buttonsOf(behaviour, shownId));
  }
  const settings = others.reduce((changed, line) => {
    const own = settingsOf(changed, line);
    const shared = mapValues(settingsOf(data, shown), (values, id) => takeOver(own[id] ?? {}, values));
    return withSettings(changed, line, shared);
  }, data);
  return { interaction: copy, settings };
}

/**
 * Lets the newly chosen behaviour keep its values when it is the one from before: a user who only changes the lamp of a
 * rule does not mean its time. Only a value that all devices shared fits others.
 */
export function keepValues(interaction: ScenarioInteraction, before: BehaviourItem | undefined): void {
  const behaviour = interaction.behaviour!;
  interaction.deviceByDeviceSelected = undefined;
  if (before?.item?.id !== behaviour.item?.id || before?.behaviourType !== behaviour.behaviourType) return;
  const shared = getSharedValue(interaction, before);
  // An old button would be named beside the new one.
  if (!shared && BUTTONS in before.dataValue) return;
  for (const { id, deviceUid } of interaction.devices) {
    if (shared) behaviour.setDataValue(id, shared(deviceUid));
    else if (before.hasDataValue(id)) {
      const stateName = getStateName(interaction, deviceUid);
      behaviour.setDataValue(id, withoutSettings(before, before.getDataValue(id), stateName));
      // One editor for all would hide how they differ.
      interaction.deviceByDeviceSelected = true;
    }
  }
}

/** Values as plug-ins get them. */
export const namedValues = (values: DeviceValues): NamedValue[] =>
  Object.entries(values)
    .filter(([name]) => name !== BUTTONS)
    .map(([name, value]) => ({ name, value }));

/** Some plug-ins write their part of the rule at once. */
export const hasValue = ({ ruleId, id, behaviour }: ScenarioInteraction, deviceId: string): boolean =>
  behaviour!.hasDataValue(deviceId) ||
  !isEmptyObject(buttonsOf(behaviour!, deviceId)) ||
  hasAdvancedSetting(deviceId, ruleId, id, behaviour!.behaviourType);

export const pressedButtons = (interaction: ScenarioInteraction, deviceId: string): DeviceValues =>
  buttonsOf(interaction.behaviour!, deviceId);
