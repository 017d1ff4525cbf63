import { expect, test } from 'vitest';
import { BehaviourItem } from '../../rules/model/behaviourItem.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import { dropUnfinishedInteractions } from './scenarioSaving.ts';

test('what was begun and not finished goes with all that belongs to it; what is stored stays', () => {
  const rule = new ScenarioRule();
  const [begun, stored] = ['begun', 'stored'].map((id) => {
    const interaction = new ScenarioInteraction(1, rule.id);
    interaction.id = id;
    interaction.behaviour = new BehaviourItem(undefined, 'Triggers');
    InteractionValueStore.setTriggerData('lamp', 'f', {}, 'Lights', { ruleId: rule.id, interactionId: id });
    return interaction;
  });
  stored!.storedParts = { triggers: [{ type: 'Event' }] };
  rule.addInteractionArray([begun!, stored!]);
  dropUnfinishedInteractions([rule]);
  const left = InteractionValueStore.getTriggers(rule.id).map(({ interactionId }) => interactionId);
  expect([rule.interactions, left]).toEqual([[stored], ['stored']]);
});
