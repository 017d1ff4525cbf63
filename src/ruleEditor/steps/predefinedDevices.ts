import { isEqual, pick } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import type { BehaviourModel } from '../../rules/model/behaviourItem.ts';
import { getScenarioEditRoute, syncInteractionsDevices } from '../../rules/model/editorScenarioList.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { getBehaviourModel } from '../../rules/offer/behaviourModel.ts';
import { generateInteraction } from '../../rules/readyMade/predefinedInteractionGenerator.ts';
import { findTemplate } from '../../rules/readyMade/templateLookups.ts';
import { behaviourCanBeModified } from '../../rules/readyMade/templateTextParser.ts';
import { createSaveCallbacks } from '../../rules/stored/saveCallbacks.ts';

const { TEMPLATE_GROUP_ID, TEMPLATE_ID } = staticConfig.generalStatic;

/** Whether the scenario's template leaves the value to the user. */
function canChangeValue({ tags }: Scenario, interaction: ScenarioInteraction): boolean {
  const template = findTemplate(tags[TEMPLATE_ID]);
  return (
    template !== undefined && behaviourCanBeModified(template, interaction.tags[TEMPLATE_GROUP_ID] ?? '')
  );
}

const deviceIds = (interaction: ScenarioInteraction | undefined): string[] =>
  interaction?.devices.map(({ id }) => id).toSorted() ?? [];

/** Of the devices left. Where one has none, none counts: a trigger without a value would fire at every change. */
function forgetOldValues({ id, ruleId, devices }: ScenarioInteraction, item: BehaviourModel): void {
  const { buttonValues, ...dataValue } = item.dataValue ?? {};
  const ids = devices.map((device) => device.id);
  const isComplete = ids.length > 0 && ids.every((each) => dataValue[each] ?? buttonValues?.[each]);
  if (isComplete) {
    item.dataValue = {
      ...pick(dataValue, ids),
      ...(buttonValues && { buttonValues: pick(buttonValues, ids) }),
    };
    return;
  }
  delete item.dataValue;
  // What was made of them would pass for a value.
  if (!item.noUiValue) InteractionValueStore.deleteInteraction(ruleId, id);
}

/**
 * Writes the interaction into its rule with its new devices. Those that stay keep their values, the others get one: the
 * user may leave the page of the value, which comes next.
 */
function complete(scenario: Scenario, interaction: ScenarioInteraction): void {
  const { id: interactionId, ruleId, devices, behaviour } = interaction;
  const ids = devices.map(({ id }) => id);
  InteractionValueStore.deleteInteraction(ruleId, interactionId, ids);
  const { item, behaviourType } = behaviour ?? {};
  const declared = behaviourType && getBehaviourModel(devices[0]?.deviceUid, item?.id, behaviourType);
  if (declared) behaviour!.item = { ...declared, dataValue: item!.dataValue };
  interaction.deviceByDeviceSelected = undefined;
  const template = findTemplate(scenario.tags[TEMPLATE_ID]);
  const callbacks = createSaveCallbacks({ ruleId, interactionId });
  if (template) generateInteraction(scenario, interaction, template, callbacks);
  if (interaction.behaviour?.item) forgetOldValues(interaction, interaction.behaviour.item);
  scenario.getRule(ruleId)!.addOrUpdateInteraction(interaction);
}

/** Earlier versions stored a plug-in's own triggers one by one: the template's sentence stands there for each device. */
const isToldElsewhere = (scenario: Scenario, { id, ruleId, tags }: ScenarioInteraction): boolean =>
  scenario
    .getRule(ruleId)!
    .interactions.some(
      (other) =>
        other.id !== id &&
        other.devices.length > 0 &&
        other.tags[TEMPLATE_GROUP_ID] === tags[TEMPLATE_GROUP_ID],
    );

/**
 * Takes the devices just chosen for an interaction over into the scenario, which the caller publishes. Gives the path
 * of the page that comes next: that of the value, or a way back.
 */
export function takeOverDevices(
  scenario: Scenario,
  interaction: ScenarioInteraction,
  valuePage: string,
): string {
  const { id, ruleId, syncId, devices, behaviourValueReadOnly } = interaction;
  const hasValuePage = !behaviourValueReadOnly && devices.length > 0 && canChangeValue(scenario, interaction);
  const nextPage = hasValuePage ? valuePage : getScenarioEditRoute(scenario);
  const former = scenario.getInteractionFromRule(ruleId, id);
  // After a mere look at the devices all values stay, also those of the parts that share them.
  if (isEqual(deviceIds(former), deviceIds(interaction)) && former?.isValid()) return nextPage;
  if (!devices.length && isToldElsewhere(scenario, interaction)) {
    // Without a device it would keep the rule from being saved.
    scenario.deleteInteractionFromRule(ruleId, id);
    InteractionValueStore.deleteInteraction(ruleId, id);
    return nextPage;
  }
  const synced = syncId ? syncInteractionsDevices(scenario, id, syncId, devices) : [];
  for (const each of [interaction, ...synced]) complete(scenario, each);
  return nextPage;
}
