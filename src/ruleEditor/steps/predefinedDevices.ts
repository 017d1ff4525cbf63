import { isEqual } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { findScenarioRecord } from '../../data/domain/scenarioLookups.ts';
import { getScenarioEditRoute, syncInteractionsDevices } from '../../rules/model/editorScenarioList.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { generateInteraction } from '../../rules/readyMade/predefinedInteractionGenerator.ts';
import { findTemplate } from '../../rules/readyMade/templateLookups.ts';
import { behaviourCanBeModified } from '../../rules/readyMade/templateTextParser.ts';
import { createSaveCallbacks } from '../../rules/stored/saveCallbacks.ts';
import { keepSharedValue } from './behaviourValues.ts';

const { TEMPLATE_GROUP_ID, TEMPLATE_ID } = staticConfig.generalStatic;

/** Whether the scenario's template leaves the value to the user. */
function canChangeValue({ tags }: Scenario, interaction: ScenarioInteraction): boolean {
  const template = findTemplate(tags[TEMPLATE_ID]);
  return (
    template !== undefined && behaviourCanBeModified(template, interaction.tags[TEMPLATE_GROUP_ID] ?? '')
  );
}

/** Completes the interaction from the scenario's template. */
function completeFromTemplate(scenario: Scenario, interaction: ScenarioInteraction): void {
  const { id: interactionId, ruleId, behaviourValueReadOnly } = interaction;
  const template = findTemplate(scenario.tags[TEMPLATE_ID]);
  if (!template) return;
  const callbacks = createSaveCallbacks({ ruleId, interactionId });
  // A value that the user may change is written by its page.
  const addToRule = !canChangeValue(scenario, interaction) || behaviourValueReadOnly;
  generateInteraction(scenario, interaction, template, callbacks, addToRule);
}

function writeWithoutValues(scenario: Scenario, interaction: ScenarioInteraction): void {
  const { id, ruleId, behaviour } = interaction;
  InteractionValueStore.deleteInteraction(ruleId, id);
  delete behaviour?.item?.dataValue;
  scenario.getRule(ruleId)!.addOrUpdateInteraction(interaction);
}

const deviceIds = (interaction: ScenarioInteraction | undefined): string[] =>
  interaction?.devices.map(({ id }) => id).sort() ?? [];

/** Values belong to the devices that they were chosen for. */
function forgetOldValues(interaction: ScenarioInteraction): void {
  const { id, ruleId, behaviour } = interaction;
  if (behaviour?.item?.dataValue) {
    delete behaviour.item.dataValue;
    interaction.deviceByDeviceSelected = false;
  }
  InteractionValueStore.deleteInteraction(ruleId, id);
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
 * Who chooses another lamp doesn't mean another brightness. For another kind of device the template may lay down its own
 * value.
 */
function keepValue(interaction: ScenarioInteraction, before: ScenarioInteraction | undefined): void {
  const kinds = new Set(before?.devices.map(({ deviceUid }) => deviceUid));
  if (interaction.devices.every(({ deviceUid }) => kinds.has(deviceUid))) {
    keepSharedValue(interaction, before?.behaviour);
  }
}

/**
 * Takes the devices just chosen for an interaction over into the scenario, which the caller publishes. Gives the path
 * of the page that comes next: that of the value, or a way back.
 */
export function takeOverDevices(
  scenario: Scenario,
  interaction: ScenarioInteraction,
  valuePage: string,
): string | undefined {
  const { id, ruleId, syncId, devices, behaviourValueReadOnly } = interaction;
  const hasValuePage = !behaviourValueReadOnly && devices.length > 0;
  const nextPage = () =>
    hasValuePage && canChangeValue(scenario, interaction) ? valuePage : getScenarioEditRoute(scenario);
  const former = scenario.getInteractionFromRule(ruleId, id);
  const hasSameDevices = isEqual(deviceIds(former), deviceIds(interaction));
  const before = scenario.rules.flatMap(({ interactions }) => interactions.map((each) => each.getCopy()));
  // After a mere look at the devices all values stay, also those of the parts that share them.
  const isUnchanged = hasSameDevices && former?.isValid();
  const synced = syncId && !isUnchanged ? syncInteractionsDevices(scenario, id, syncId, devices) : [];
  if (!hasSameDevices) forgetOldValues(interaction);
  if (findScenarioRecord(scenario.id) && !scenario.isInEditMode) {
    if (!devices.length) writeWithoutValues(scenario, interaction);
    return hasValuePage ? valuePage : undefined;
  }
  if (isUnchanged) return nextPage();
  if (!devices.length && isToldElsewhere(scenario, interaction)) {
    // Without a device it would keep the rule from being saved.
    scenario.deleteInteractionFromRule(ruleId, id);
    return getScenarioEditRoute(scenario);
  }
  for (const each of [interaction, ...synced]) {
    writeWithoutValues(scenario, each);
    completeFromTemplate(scenario, each);
    // Where a plug-in writes the value into the rule, the value's page has to follow: it does so for the first one alone.
    if (each === interaction || !each.behaviour?.hasAdvancedSettings) {
      keepValue(
        each,
        before.find((copy) => copy.id === each.id),
      );
    }
  }
  return nextPage();
}
