/*
 * Checks, on a small made-up home with two wind devices, that taking over a further device for a
 * trigger leaves the trigger invalid until a value is given for both.
 */
import { expect, test, vi } from 'vitest';
import { entityCache } from '../../data/storage/entityCache.ts';
import { BehaviourItem } from '../../rules/model/behaviourItem.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import { Scenario } from '../../rules/model/scenario.ts';
import { ScenarioCapabilityType } from '../../rules/model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { createScenarioDeviceModel } from '../../rules/model/scenarioModelBuilders.ts';
import { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import { furnish } from '../../rules/sampleHome.ts';
import { takeOverDevices } from './predefinedDevices.ts';

vi.mock('../../data/storage/localDatabase.ts');

test('a trigger waits for its value when a further device has none, also where its plug-in has made parts of it', () => {
  const Triggers = [{ Id: 'Blows' }];
  const wind = { CapabilityClass: 'Wind', CapabilityType: 'Wind', Triggers };
  // Both devices share one UID, so the same plug-in entry and trigger serve them.
  furnish(
    [{ id: 'p', SupportedDevices: [{ DeviceUid: 'a.b.X.1', InteractionCapabilities: [wind] }] }],
    ['roof', 'mast'].map((id) => ({ id, uid: 'a.b.X.1', capabilities: ['Wind'] })),
  );
  const scenario = new Scenario();
  const rule = new ScenarioRule();
  scenario.rules = [rule];
  const trigger = new ScenarioInteraction(ScenarioCapabilityType.CONDITION, rule.id);
  // A value stands for `roof` alone; `mast` is the device that has none.
  trigger.behaviour = new BehaviourItem({ id: 'Blows', dataValue: { roof: { value: 'north' } } }, 'Triggers');
  // Stands for the part a plug-in has made: left in the store, it could pass for a value.
  InteractionValueStore.setTriggerData('roof', 'Blows', {}, 'p', {
    ruleId: rule.id,
    interactionId: trigger.id,
  });
  rule.addInteraction(trigger);

  // The edit happens on a copy, so the rule still holds the former devices for `takeOverDevices`
  // to compare with.
  const edited = trigger.getCopy();
  edited.devices = createScenarioDeviceModel(entityCache.devices.getAll());
  takeOverDevices(scenario, edited, 'value');
  expect(rule.triggers.map((each) => each.isValid())).toEqual([false]);
});
