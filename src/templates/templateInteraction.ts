import type { BehaviourType } from '../records/ruleDeclarations.ts';
import { BehaviourItem, type BehaviourModel } from '../rules/model/behaviourItem.ts';
import { ScenarioCapabilityType } from '../rules/model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from '../rules/model/scenarioInteraction.ts';
import type { CapabilityModel, ScenarioDeviceModel } from '../rules/model/scenarioModels.ts';
import type { ScenarioRule } from '../rules/model/scenarioRule.ts';

interface InteractionSpec {
  scenarioCapabilityType?: ScenarioCapabilityType;
  capability: CapabilityModel | undefined;
  devices: ScenarioDeviceModel[];
  behaviourType: BehaviourType;
  /** Nothing when no plug-in offers it. */
  item: BehaviourModel | undefined;
  /** For each of the devices. False is a value, too. */
  value?: unknown;
}

/** A trigger, condition or action that a wizard writes. It still has to be added to the rule. */
export function createTemplateInteraction(rule: ScenarioRule, spec: InteractionSpec): ScenarioInteraction {
  const { scenarioCapabilityType = ScenarioCapabilityType.NONE, capability, devices, value } = spec;
  const interaction = new ScenarioInteraction(scenarioCapabilityType, rule.id);
  interaction.capability = capability;
  interaction.devices = devices;
  interaction.behaviour = new BehaviourItem(spec.item && { ...spec.item }, spec.behaviourType);
  if (value !== undefined) for (const { id } of devices) interaction.behaviour.setDataValue(id, { value });
  return interaction;
}
