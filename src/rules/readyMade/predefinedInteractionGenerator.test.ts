/*
 * Checks what generateInteraction puts into a rule when devices of two kinds join one trigger.
 * begin furnishes a small home from the given trigger declarations, sets up a template with a
 * matching scenario, and runs the generator after each added device. The tests then look at the
 * triggers and constraints of the resulting rule record.
 */
import { expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { BehaviourDeclaration, SaveFragment } from '../../records/ruleDeclarations.ts';
import type { ScenarioTemplate, TemplateBehaviour } from '../../records/scenarioTemplate.ts';
import { BehaviourItem } from '../model/behaviourItem.ts';
import { Scenario } from '../model/scenario.ts';
import { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { createScenarioDeviceModel } from '../model/scenarioModelBuilders.ts';
import { ScenarioRule } from '../model/scenarioRule.ts';
import { furnish } from '../sampleHome.ts';
import { createSaveCallbacks } from '../stored/saveCallbacks.ts';
import { createRuleDTO } from '../stored/scenarioWriter.ts';
import { generateInteraction } from './predefinedInteractionGenerator.ts';

// Vitest hoists this call above the imports, so the modules loaded there already get the mocked
// database.
vi.mock('../../data/storage/localDatabase.ts');

const { TEMPLATE_BEHAVIOUR_ID, TEMPLATE_ID, TEMPLATE_RULE_ID } = staticConfig.generalStatic;

/** A rule that begins when a window or door opens, before it has devices. */
function begin(triggers: Record<string, Partial<BehaviourDeclaration>>, Opens: TemplateBehaviour) {
  // The keys serve as kinds of device, as ids of the devices and as the filter of the template's
  // group, so the three always fit together.
  const uids = Object.keys(triggers);
  const SupportedDevices = uids.map((DeviceUid) => ({
    DeviceUid,
    InteractionCapabilities: [
      {
        CapabilityClass: 'X',
        CapabilityType: 'X',
        StateName: 'open',
        Triggers: [{ Id: 'Opens', ...triggers[DeviceUid] }],
      },
    ],
  }));
  furnish(
    [{ id: 'p', localization: {}, SupportedDevices }],
    uids.map((uid) => ({ id: uid, uid, capabilities: ['X'] })),
  );
  const when = { Id: 'when', PlugInGroup: { GroupId: 'sensors' }, Behaviours: { Triggers: { Opens } } };
  const template = {
    ScenarioId: 'Airing',
    PlugInGroups: { sensors: { Filter: uids } },
    Rules: [{ Description: 'rule', Steps: [{ When: [when] }] }],
  } as unknown as ScenarioTemplate;
  // The generator also looks its entry up by ids, so handing it the template is not enough: it
  // must be in the cache as well.
  entityCache.predefinedScenarios.set([template]);
  const scenario = new Scenario();
  // The three tags lead to the template's entry: 'Airing' for the scenario, 'rule' for the rule
  // and 'when' for the behaviour. Without the rule's tag the generator stops with an error in the
  // log.
  scenario.addTag({ [TEMPLATE_ID]: 'Airing' });
  const rule = new ScenarioRule();
  rule.addTag({ [TEMPLATE_RULE_ID]: 'rule' });
  scenario.addRule(rule);
  const interaction = new ScenarioInteraction(1, rule.id);
  // The empty item has no value yet, which makes the generator replace it by one from the plug-in.
  interaction.behaviour = new BehaviourItem({}, 'Triggers');
  interaction.addTag({ [TEMPLATE_BEHAVIOUR_ID]: 'when' });
  rule.addInteraction(interaction);
  const callbacks = createSaveCallbacks({ ruleId: rule.id, interactionId: interaction.id });
  // One device joins the other.
  for (const device of createScenarioDeviceModel(entityCache.devices.getAll())) {
    // The second run meets the first device again, now with its value and parts, so this also
    // shows that a repeated run adds nothing twice.
    interaction.devices.push(device);
    generateInteraction(scenario, interaction, template, callbacks);
  }
  return createRuleDTO(rule);
}

test('a trigger with a fixed value has it, each kind of device its own, though the template names none', () => {
  const values = { 'a.b.Window.1': { Value: true }, 'a.b.Door.1': { Value: 'wide' } };
  // Empty Values lay nothing down, so the fixed value of each kind's declaration has to step in.
  const compared = begin(values, { Values: {} }).triggers!.map(
    ({ conditions }) => conditions![0]?.params?.rightOp,
  );
  expect(compared).toEqual([true, 'wide'].map((value) => ({ type: 'Constant', value })));
});

test('a plug-in makes its part of a trigger once for each device, also if it makes a condition', () => {
  // Saves one part that names its device, which makes the parts countable below.
  const generateFunction = (_values: object, device: string, save: SaveFragment, id?: string) =>
    save(device, id!, { type: 'Equal', device });
  // As a condition, the part lands among the constraints and not among the triggers.
  const made = { AdvancedSettings: [{ Id: 'Opens', isCondition: true, JsFunction: { generateFunction } }] };
  const { constraints } = begin(
    { 'a.b.Window.1': made, 'a.b.Door.1': made },
    { AdvancedSettings: { Opens: {} } },
  );
  // For arrays toMatchObject also compares the length, so a second part for the window would fail
  // here.
  expect(constraints).toMatchObject([{ device: 'a.b.Window.1' }, { device: 'a.b.Door.1' }]);
});
