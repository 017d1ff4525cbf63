import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { SupportedDevice } from '../../records/pluginRecord.ts';
import type { PlugInGroup, ScenarioTemplate, TemplateStep } from '../../records/scenarioTemplate.ts';
import { completeScenario } from '../completeScenario.ts';
import { Scenario } from '../model/scenario.ts';
import { furnish } from '../sampleHome.ts';
import { prepareScenarioSummary } from './predefinedScenarioSupport.ts';

vi.mock('../../data/storage/localDatabase.ts');

/** Plugs of one kind, which people use as they like. */
const plug: SupportedDevice = {
  DeviceUid: 'a.b.Plug.1',
  ActionMapping: [
    {
      CapabilityClass: 'OnOff',
      CapabilityType: 'Switch',
      Action: 'on',
      Actions: [{ Id: 'TurnOn', Value: true }],
    },
  ],
};
const uses = { 'Reading lamp': 'TCLight', 'Coffee machine': 'TCKitchen', 'Floor lamp': 'TCLight' };

beforeEach(() => {
  furnish(
    [{ id: 'Plugs', localization: {}, SupportedDevices: [plug] }],
    Object.entries(uses).map(([id, typeCategory]) => ({
      id,
      uid: plug.DeviceUid,
      capabilities: ['Switch'],
      tags: { typeCategory },
    })),
  );
});

/** As its page opens it. */
function open(PlugInGroups: Record<string, PlugInGroup>, step: TemplateStep): Scenario {
  const template = {
    ScenarioId: 'Ready',
    localization: { en: { When: '{when|}', Then: '{then|}' } },
    PlugInGroups,
    Rules: [{ Description: 'rule', Steps: [{ HyperLinkedWhen: 'When', HyperLinkedThen: 'Then', ...step }] }],
  } as unknown as ScenarioTemplate;
  entityCache.predefinedScenarios.set([template]);
  const scenario = new Scenario();
  scenario.isPredefinedScenario = true;
  scenario.addTag({ [staticConfig.generalStatic.TEMPLATE_ID]: 'Ready' });
  prepareScenarioSummary(scenario);
  completeScenario(scenario);
  return scenario;
}

test.each<[string, Partial<PlugInGroup>, string[]]>([
  ['all devices', {}, ['Reading lamp', 'Coffee machine', 'Floor lamp']],
  ['one device', { Selection: 'Single' }, ['Coffee machine']],
  ['lamps', { FilterTypeCategory: { TCLight: {} } }, ['Reading lamp', 'Floor lamp']],
  ['one lamp', { Selection: 'Single', FilterTypeCategory: { TCLight: {} } }, ['Floor lamp']],
])('a template for %s begins with no others', (_name, group, labels) => {
  const plugs = { Filter: [plug.DeviceUid], AutoSelect: {}, ...group };
  const { rules } = open(
    { plugs },
    {
      Then: [{ Id: 'then', PlugInGroup: { GroupId: 'plugs' }, Actions: { TurnOn: {} } }],
    },
  );
  expect(rules[0]!.actions[0]!.devices.map(({ label }) => label)).toEqual(labels);
});
