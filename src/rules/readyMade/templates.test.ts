/*
 * Checks the lookups in a ready-made template and the question whether a home has the devices for
 * it. One small template and a home with a single lamp are put in the cache before each test. Some
 * tests replace the cached template with a variant, as the lookups by id and the recommendations
 * read it from there.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { ScenarioTemplate, TemplateEntry, TemplateRequirement } from '../../records/scenarioTemplate.ts';
import { addNewScenario } from '../model/editorScenarioList.ts';
import { Scenario } from '../model/scenario.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { furnish } from '../sampleHome.ts';
import { getMissingDeviceUids, getTemplatesForDevice, hasMissingDevice } from './templateAvailability.ts';
import {
  getTemplateInteractionByIdAndBehaviourType,
  isBehaviourBubbleReadOnly,
  isBehaviourValueReadOnly,
} from './templateInteractionLookups.ts';
import {
  findBehaviour,
  findGroupById,
  getGroupIdByBehaviourId,
  getTemplateCapability,
  getTriggersArrayFromTemplate,
  isTemplateActive,
} from './templateLookups.ts';

vi.mock('../../data/storage/localDatabase.ts');

const { TEMPLATE_GROUP_ID, TEMPLATE_ID } = staticConfig.generalStatic;
/**
 * The last numbers are 9 and 10 on purpose: compared as text, 10 would come before 9.
 */
const lamp = 'a.b.Lamp.1.9';
const lamp10 = 'a.b.Lamp.1.10';

const motion: TemplateEntry = {
  Id: 'motion',
  PlugInGroup: { GroupId: 'sensors' },
  Behaviours: { Triggers: { WhenOn: {} }, Conditions: { WhileOn: { ReadOnly: true } } },
};
/**
 * Has the same behaviours as "motion", so only the filter of its group can tell the two apart.
 */
const other: TemplateEntry = { ...motion, Id: 'other', PlugInGroup: { GroupId: 'lamps' } };
const light: TemplateEntry = {
  Id: 'light',
  PlugInGroup: { GroupId: 'lamps' },
  Actions: { ReadOnly: {}, On: { ReadOnly: true, BubbleReadOnly: false } },
};

/**
 * The gaps are wanted: "late" stands in a second step, names no group, and "bare" has no steps at
 * all. They show what the lookups give when there is nothing to find.
 */
const template = {
  ScenarioId: 'OnMotion',
  Deactivatable: false,
  PlugInGroups: { lamps: { Filter: [lamp, lamp10] }, sensors: { Filter: ['a.b.Sensor.1'] } },
  Rules: [
    { Description: 'on', Steps: [{ When: [motion, other], Then: [light] }] },
    { Description: 'off', Steps: [{}, { Then: [{ Id: 'late' }] }] },
    { Description: 'bare' },
  ],
} as unknown as ScenarioTemplate;

beforeEach(() => {
  entityCache.predefinedScenarios.set([template]);
  // Used for both triggers and actions of the lamp, so the class counts on both sides of a rule.
  // Only "WhenHigh" has a range, which the MinAvailable rows rely on.
  const level = {
    CapabilityClass: 'Level',
    CapabilityType: 'Level',
    Triggers: [{ Id: 'WhenOn' }, { Id: 'WhenHigh', Range: { Min: 5 } }],
  };
  furnish(
    [
      {
        id: 'Lamps',
        localization: { en: {} },
        SupportedDevices: [
          { DeviceUid: lamp, InteractionCapabilities: [level], ActionMapping: [level] },
          { DeviceUid: lamp10 },
        ],
      },
    ],
    [{ id: 'lamp', uid: lamp, capabilities: ['Level'], tags: { typeCategory: 'TCLight' } }],
  );
});

test('the parts of a template are found, and what it lacks is no failure', () => {
  // The template with Deactivatable set to false isn't active here, whereas an id without a
  // template counts as active.
  expect([isTemplateActive('OnMotion'), isTemplateActive('gone'), isTemplateActive('')]).toEqual([
    false,
    true,
    true,
  ]);
  // toBe asks for the very entry of the template, not an equal copy.
  expect(findBehaviour('OnMotion', 'on', 'light')).toBe(light);
  expect([findBehaviour('OnMotion', 'bare', 'light'), findBehaviour('gone', 'on', 'light')]).toEqual([
    undefined,
    undefined,
  ]);
  expect(findGroupById('OnMotion', 'motion')?.Filter).toEqual(['a.b.Sensor.1']);
  expect([findGroupById('OnMotion', 'late'), findGroupById('OnMotion', 'gone')]).toEqual([
    undefined,
    undefined,
  ]);
  expect(getTemplateInteractionByIdAndBehaviourType(template, 'late', 'Actions')).toBeUndefined();

  const [rule, , bare] = template.Rules!;
  const idOf = (behaviour: string, uid: string) =>
    getGroupIdByBehaviourId(rule!, behaviour, uid, template.PlugInGroups);
  // "WhenOn" fits two entries, and the lamp's kind decides for "other". The kind "x" is in no
  // filter but still gets "light", as no entry is taken yet.
  expect([idOf('WhenOn', lamp), idOf('WhileOn', 'a.b.Sensor.1'), idOf('On', lamp), idOf('On', 'x')]).toEqual([
    'other',
    'motion',
    'light',
    'light',
  ]);
  // Only a free one may stand for a kind of device that the template doesn't know.
  expect(getGroupIdByBehaviourId(rule!, 'On', 'x', template.PlugInGroups, ['light'])).toBe('');
  expect(getGroupIdByBehaviourId(bare!, 'On', lamp, template.PlugInGroups)).toBe('');
  // Each list has one place per rule, with an empty object where the first step names nothing. The
  // ReadOnly flag of "WhileOn" isn't carried over.
  expect(getTriggersArrayFromTemplate(template)).toEqual({
    trigger: [{ WhenOn: {} }, {}, {}],
    conditions: [{ WhileOn: {} }, {}, {}],
    actions: [{ ReadOnly: {} }, {}, {}],
  });
  // The first kind is unknown, so the capability has to come from the second; the result still
  // names both.
  expect(getTemplateCapability(motion.Behaviours, 'Triggers', ['x', lamp], 'WhenOn')).toMatchObject({
    nameId: 'Level',
    deviceUid: ['x', lamp],
  });
  expect(getTemplateCapability(motion.Behaviours, 'Actions', [lamp], 'WhenOn')).toBeUndefined();
});

// "light" fixes the value but frees the bubble expressly. The condition of "motion" says nothing
// of its bubble, which then follows the value. An entry without behaviours of the asked type has a
// free value and a fixed bubble.
test.each([
  [light, 'Actions', true, false],
  [motion, 'Conditions', true, true],
  [motion, 'Triggers', false, false],
  [motion, 'Actions', false, true],
] as const)('%#: a value and its bubble may be fixed, each for itself', (entry, type, value, bubble) => {
  expect([isBehaviourValueReadOnly(entry, type), isBehaviourBubbleReadOnly(entry, type)]).toEqual([
    value,
    bubble,
  ]);
});

// The single lamp is enough for a Number of 4 but not 5, and a class without a Number isn't met.
// One alternative that is met suffices, so an empty list fails. Plug-in names match in any case of
// letters; "a.b.Lam" fails although "amp" passes. MinAvailable 5 needs the range of "WhenHigh",
// while 2 is met without one.
test.each<[boolean, TemplateRequirement[]]>([
  // One device, whose kind has the class on both sides of a rule.
  [true, [{ CapabilityClass: 'Level', Number: 4 }]],
  [false, [{ CapabilityClass: 'Level', Number: 5 }]],
  [false, [{ CapabilityClass: 'Level' }]],
  [true, [{ CapabilityClass: 'Level', Number: 5 }, { Plugin: 'A.b.LAMP' }]],
  [false, [{ Plugin: 'a.b.Lamp', Number: 2 }]],
  [false, [{ Plugin: 'a.b.Lam' }]],
  [true, [{ Plugin: 'amp' }]],
  [false, [{ Plugin: 'a.b.Lamp', TypeCategoryFilter: { TCDoor: {} } }]],
  [true, [{ CapabilityClass: 'Level', MinAvailable: 5, Id: 'WhenHigh' }]],
  [false, [{ CapabilityClass: 'Level', MinAvailable: 5, Id: 'WhenOn' }]],
  [true, [{ CapabilityClass: 'Level', MinAvailable: 2, Id: 'WhenOn' }]],
  [false, []],
])('is %s that the home has %j', (met, alternatives) => {
  // The inner list holds alternatives, the outer one requirements. The table says what is met, the
  // function what is missing, hence the negation.
  expect(hasMissingDevice({ ...template, RequiredPlugins: [alternatives] })).toBe(!met);
});

// The order of the filter matters: 10 after 9 leaves only 10, but 10 before 9 keeps both. A kind
// that no plug-in supports is left out.
test.each([
  [[lamp, lamp10], [lamp10]],
  [
    [lamp10, lamp],
    [lamp10, lamp],
  ],
  [[lamp, 'unknown'], [lamp]],
])('of the kinds %j the user is told to buy %j', (Filter, missing) => {
  entityCache.predefinedScenarios.set([{ ...template, PlugInGroups: { lamps: { Filter } } }]);
  const scenario = new Scenario();
  scenario.addTag({ [TEMPLATE_ID]: 'OnMotion' });
  const interaction = new ScenarioInteraction(ScenarioCapabilityType.ACTION, 'rule');
  // The tag names the entry "light", through which the group "lamps" and its filter are reached.
  interaction.addTag({ [TEMPLATE_GROUP_ID]: 'light' });
  expect(getMissingDeviceUids(addNewScenario(scenario), interaction)).toEqual(missing);
});

test('a device has the templates recommended that use it and miss nothing', () => {
  const device = entityCache.devices.get('lamp')!;
  expect(getTemplatesForDevice(device)).toEqual([template]);
  // The first variant requires a plug-in that the home lacks, and the second has no group that
  // uses the lamp. The third has no groups either, but its requirement names the lamp's plug-in,
  // so it is the one that remains.
  entityCache.predefinedScenarios.set([
    { ...template, RequiredPlugins: [[{ Plugin: 'x.y.z' }]] },
    { ...template, PlugInGroups: {} },
    { ...template, PlugInGroups: undefined, RequiredPlugins: [[{ Plugin: 'A.B.Lamp' }]] },
  ]);
  expect(getTemplatesForDevice(device)).toHaveLength(1);
});
