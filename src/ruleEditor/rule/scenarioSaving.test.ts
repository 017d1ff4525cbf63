/*
 * Checks, on rules built in memory, how unfinished interactions are dropped and how a scenario is
 * cut loose from its template. The first test looks at both places that hold something for an
 * interaction, the rule's own list and InteractionValueStore, which are tied by rule id and
 * interaction id. The second passes through the same dropping, because withoutTemplate does it
 * before it filters the rules.
 */
import { expect, test } from 'vitest';
import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import { BehaviourItem } from '../../rules/model/behaviourItem.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import { Scenario } from '../../rules/model/scenario.ts';
import { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import { dropUnfinishedInteractions, withoutTemplate } from './scenarioSaving.ts';

test('what was begun and not finished goes with all that belongs to it; what is stored stays', () => {
  const rule = new ScenarioRule();
  const [begun, stored] = ['begun', 'stored'].map((id) => {
    const interaction = new ScenarioInteraction(1, rule.id);
    interaction.id = id;
    interaction.behaviour = new BehaviourItem(undefined, 'Triggers');
    InteractionValueStore.setTriggerData('lamp', 'f', {}, 'Lights', { ruleId: rule.id, interactionId: id });
    return interaction;
  });
  // Apart from its id, this is all that sets the second interaction apart: storedParts that are
  // not undefined make it count as finished, whatever isValid says.
  stored!.storedParts = { triggers: [{ type: 'Event' }] };
  rule.addInteractionArray([begun!, stored!]);
  dropUnfinishedInteractions([rule]);
  const left = InteractionValueStore.getTriggers(rule.id).map(({ interactionId }) => interactionId);
  expect([rule.interactions, left]).toEqual([[stored], ['stored']]);
});

test('a rule that leaves its template is open everywhere, without what only the template told of', () => {
  const part = (type: BehaviourType, rule: ScenarioRule, deviceId?: string) => {
    const interaction = new ScenarioInteraction(1, rule.id);
    interaction.devices = deviceId ? [{ id: deviceId, label: deviceId, deviceUid: 'a.b.c.1' }] : [];
    interaction.behaviour = new BehaviourItem({ id: 'x', noUiValue: true }, type);
    Object.assign(interaction, { singleSelection: true, optional: true, syncId: 's', deviceReadOnly: true });
    rule.addInteraction(interaction);
  };
  const [whole, half] = [new ScenarioRule(), new ScenarioRule()];
  // The condition has no device and is dropped, so two of the three interactions in whole are
  // left. In half the action goes the same way, and the trigger alone does not make a valid rule.
  part('Triggers', whole, 'detector');
  part('Conditions', whole);
  part('Actions', whole, 'lamp');
  part('Triggers', half, 'detector');
  part('Actions', half);
  const scenario = Object.assign(new Scenario(), { isPredefinedScenario: true, rules: [whole, half] });
  const own = withoutTemplate(scenario);
  expect(own.rules.map(({ id }) => id)).toEqual([whole.id]);
  const open = { singleSelection: false, optional: false, syncId: undefined, deviceReadOnly: false };
  expect(own.rules[0]!.interactions).toMatchObject([open, open]);
});
