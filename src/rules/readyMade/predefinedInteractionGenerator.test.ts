import { expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { BehaviourItem } from '../model/behaviourItem.ts';
import { Scenario } from '../model/scenario.ts';
import { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { createScenarioDeviceModel } from '../model/scenarioModelBuilders.ts';
import { ScenarioRule } from '../model/scenarioRule.ts';
import { furnish } from '../sampleHome.ts';
import { createSaveCallbacks } from '../stored/saveCallbacks.ts';
import { createRuleDTO } from '../stored/scenarioWriter.ts';
import { generateInteraction } from './predefinedInteractionGenerator.ts';

vi.mock('../../data/storage/localDatabase.ts');

const { TEMPLATE_BEHAVIOUR_ID, TEMPLATE_ID, TEMPLATE_RULE_ID } = staticConfig.generalStatic;

test('a trigger with a fixed value has it, each kind of device its own, though the template names none', () => {
  const kind = (DeviceUid: string, Value: unknown) => ({
    DeviceUid,
    InteractionCapabilities: [
      { CapabilityClass: 'X', CapabilityType: 'X', StateName: 'open', Triggers: [{ Id: 'Opens', Value }] },
    ],
  });
  const [window, door] = ['a.b.Window.1', 'a.b.Door.1'] as const;
  furnish(
    [{ id: 'p', localization: {}, SupportedDevices: [kind(window, true), kind(door, 'wide')] }],
    [
      { id: 'window', uid: window, capabilities: ['X'] },
      { id: 'door', uid: door, capabilities: ['X'] },
    ],
  );
  const template = {
    ScenarioId: 'Airing',
    PlugInGroups: { sensors: { Filter: [window, door] } },
    Rules: [
      {
        Description: 'rule',
        Steps: [
          {
            When: [
              {
                Id: 'when',
                PlugInGroup: { GroupId: 'sensors' },
                Behaviours: { Triggers: { Opens: { Values: {} } } },
              },
            ],
          },
        ],
      },
    ],
  } as unknown as ScenarioTemplate;
  entityCache.predefinedScenarios.set([template]);
  const scenario = new Scenario();
  scenario.addTag({ [TEMPLATE_ID]: 'Airing' });
  const rule = new ScenarioRule();
  rule.addTag({ [TEMPLATE_RULE_ID]: 'rule' });
  scenario.addRule(rule);
  const interaction = new ScenarioInteraction(1, rule.id);
  interaction.behaviour = new BehaviourItem({}, 'Triggers');
  interaction.addTag({ [TEMPLATE_BEHAVIOUR_ID]: 'when' });
  rule.addInteraction(interaction);

  const callbacks = createSaveCallbacks({ ruleId: rule.id, interactionId: interaction.id });
  // One joins the other.
  for (const device of createScenarioDeviceModel(entityCache.devices.getAll())) {
    interaction.devices.push(device);
    generateInteraction(scenario, interaction, template, callbacks);
  }
  const compared = createRuleDTO(rule).triggers!.map(({ conditions }) => conditions![0]?.params?.rightOp);
  expect(compared).toEqual([true, 'wide'].map((value) => ({ type: 'Constant', value })));
});
