import { getCustomNameOf } from '../../data/domain/deviceHelpers.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import { InteractionValueStore } from '../model/interactionValueStore.ts';
import type { Scenario } from '../model/scenario.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import type { ScenarioRule } from '../model/scenarioRule.ts';
import { createLostCondition } from './ruleDtoConverter.ts';
import { getCapabilityLinkForBehaviour, getDeviceFromLinkDTO, type RulePart } from './ruleLinkHelpers.ts';

const isThere = ({ id }: { id: string }): boolean => entityCache.devices.has(id);

/** Parts that name no device, such as a time of day, stay. */
function withoutGone<P extends RulePart>(parts: P[] | undefined, type: BehaviourType): P[] {
  return (parts ?? []).filter((part) => {
    const link = getCapabilityLinkForBehaviour(part, type);
    return !link?.includes('capability/') || getDeviceFromLinkDTO(link);
  });
}

function loseDevices(rule: ScenarioRule, interaction: ScenarioInteraction, isOfTemplate: boolean): void {
  const { storedParts, behaviour } = interaction;
  interaction.devices = interaction.devices.filter(isThere);
  if (interaction.devices.length) {
    interaction.storedParts = storedParts && {
      triggers: withoutGone(storedParts.triggers, 'Triggers'),
      constraints: withoutGone(storedParts.constraints, 'Conditions'),
      actions: withoutGone(storedParts.actions, 'Actions'),
    };
    return;
  }
  // The template's sentence stays, and asks for another device.
  if (isOfTemplate) {
    interaction.storedParts = undefined;
    delete behaviour?.item?.dataValue;
  } else rule.deleteInteractionById(interaction.id);
  // A plug-in may keep the value of its trigger in a condition, which held for the whole rule.
  if (behaviour?.behaviourType === 'Conditions' || storedParts?.constraints?.length) {
    rule.addInteraction(createLostCondition(rule.id, storedParts?.constraints));
  }
}

/**
 * The devices of the rule that is being edited get their present names, and those that somebody has removed go. As when
 * a stored rule is read, a condition without any device stays as an unknown one.
 */
export function followDevices(scenario: Scenario): void {
  // In caches that were just emptied no device is known, and none of them is gone for that.
  if (!entityCache.devices.getAll().length) return;
  for (const rule of scenario.rules) {
    for (const interaction of [...rule.interactions]) {
      for (const model of interaction.devices) {
        const device = entityCache.devices.get(model.id);
        if (device) model.label = getCustomNameOf(device);
        else InteractionValueStore.deleteDevice(model.id);
      }
      if (!interaction.devices.every(isThere)) {
        loseDevices(rule, interaction, scenario.isToldByTemplate(interaction));
      }
    }
  }
}
