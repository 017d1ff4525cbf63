/*
 * Checks which devices a capability or a template offers and how the devices of an interaction are
 * gathered into lines. Before each test a sample home is furnished whose kinds declare the same
 * Level capability with small differences in range, compatibility id or suffix, so an expected
 * list shows which difference counts.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import { saveActionData } from '../model/behaviourDataHelpers.ts';
import { BehaviourItem } from '../model/behaviourItem.ts';
import { InteractionValueStore } from '../model/interactionValueStore.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { furnish } from '../sampleHome.ts';
import { getDevices, getThenCapabilities, getWhenCapabilities } from './scenarioCapabilityQueries.ts';
import {
  getAllAvailableDevicesForInteraction,
  getScenarioDevicesByPredefinedGroup,
} from './scenarioDeviceHelpers.ts';
import { getScenarioDeviceGroupListed, getScenarioDevices } from './scenarioDeviceLines.ts';

vi.mock('../../data/storage/localDatabase.ts');

const uid = (type: string) => `a.b.${type}.1`;
const idsOf = (list: { id: string }[]) => list.map(({ id }) => id);

/**
 * Declares Level on both sides, so one kind serves action and condition tests alike. Without
 * suffixes the device needs the plain type Level; with Top it needs LevelTop.
 */
function kind(type: string, declared: { action?: object; trigger?: object; suffixes?: string[] }) {
  const capability = { CapabilityClass: 'Level', CapabilityType: 'Level', StateSuffix: declared.suffixes };
  return {
    DeviceUid: uid(type),
    ActionMapping: [{ ...capability, Actions: [{ Id: 'Set', ...declared.action }] }],
    InteractionCapabilities: [{ ...capability, Triggers: [{ Id: 'WhenAbove', ...declared.trigger }] }],
  };
}

beforeEach(() => {
  InteractionValueStore.clearStore();
  const range = { SettingType: 'Slider', Min: 0, Max: 100 };
  const fits = { CompatibilityId: 'fits' };
  // Max 50 instead of 100 sets its trigger apart, and the id other its action.
  const other = { trigger: { ...range, Max: 50 }, action: { CompatibilityId: 'other' } };
  furnish(
    [
      {
        id: 'Levels',
        localization: { en: {} },
        SupportedDevices: [
          kind('One', { trigger: range, action: fits }),
          kind('Two', { trigger: range, action: fits }),
          kind('Other', other),
          kind('Split', { trigger: range, suffixes: ['Top'] }),
          kind('Plain', {}),
          kind('Bare', {}),
          { DeviceUid: uid('Room') },
        ],
      },
    ],
    [
      ...['One', 'Two', 'Other', 'Plain', 'Bare'].map((type) => ({
        id: type,
        uid: uid(type),
        capabilities: ['Level'],
        tags: { typeCategory: 'TCLight', type: type === 'One' ? 'TLamp' : 'TFan', internalStateId: type },
      })),
      { id: 'Split', uid: uid('Split'), capabilities: ['LevelTop'] },
      { id: 'room', uid: uid('Room'), capabilities: [], config: { underlyingDeviceIds: '/device/One' } },
      {
        id: 'empty room',
        uid: uid('Room'),
        capabilities: [],
        config: { underlyingDeviceIds: '/device/Two' },
      },
    ],
  );
});

/**
 * Leaves out Other, Plain and Bare, although they declare the same class; the restricted query
 * below relies on that gap.
 */
const level = { nameId: 'Level', deviceUid: [uid('One'), uid('Two'), uid('Split')] };

test('a capability offers the devices that it covers, as far as they fit', () => {
  const { CONDITION } = ScenarioCapabilityType;
  expect(idsOf(getDevices(level))).toEqual(['One', 'Two', 'Split']);
  // One is a TLamp and Split carries no tags, so only Two, a TFan, remains.
  expect(idsOf(getDevices({ ...level, filterTypeCategory: { TCLight: { Types: ['TFan'] } } }))).toEqual([
    'Two',
  ]);
  // Both rooms are of the listed kind, but only the first has device One beneath it. The required
  // name differs from that device's uid in case and lacks the trailing number, and still has to
  // match.
  const grouping = { nameId: 'Room', deviceUid: [uid('Room')], vrccRequiredDevices: ['A.B.one'] };
  expect(idsOf(getDevices(grouping))).toEqual(['room']);

  const offered = (restrict: boolean) =>
    idsOf(getAllAvailableDevicesForInteraction(CONDITION, level, restrict));
  // Unrestricted, the devices of all kinds with the class are offered, in the order of the kinds:
  // Split comes before Plain although it was furnished later.
  expect(offered(false)).toEqual(['One', 'Two', 'Other', 'Split', 'Plain', 'Bare']);
  expect(offered(true)).toEqual(['One', 'Two', 'Split']);
});

// Filter covers One and Two. No AutoSelect at all selects nothing, while an empty one sets no
// condition and selects both. A uid in Types may differ in case.
test.each([
  [undefined, []],
  [{}, ['One', 'Two']],
  [{ Types: [uid('TWO')] }, ['Two']],
  [{ TypeCategories: { TCLight: { Types: ['TLamp'] } } }, ['One']],
  [{ InternalStateId: 'Two' }, ['Two']],
])('a template that preselects by %j begins with %j', (AutoSelect, ids) => {
  expect(
    idsOf(getScenarioDevicesByPredefinedGroup({ Filter: level.deviceUid.slice(0, 2), AutoSelect })),
  ).toEqual(ids);
});

function interactionOn(types: string[], behaviourType: BehaviourType, id: string): ScenarioInteraction {
  const interaction = new ScenarioInteraction(ScenarioCapabilityType.CONDITION, 'rule');
  interaction.devices = types.map((type) => ({ id: type, label: type, deviceUid: uid(type) }));
  interaction.capability = level;
  interaction.behaviour = new BehaviourItem({ id }, behaviourType);
  return interaction;
}
/**
 * Writes a line as its kinds joined by a plus sign, taking the third part of the uid: a.b.One.1
 * gives One.
 */
const linesOf = (interaction: ScenarioInteraction) =>
  getScenarioDeviceGroupListed(interaction).map(({ capabilityData }) =>
    capabilityData.map(({ deviceUid }) => deviceUid.split('.')[2]).join('+'),
  );

test('devices that one setting serves share a line', () => {
  const triggers = interactionOn(['One', 'Two', 'Other', 'Split', 'Plain', 'Bare'], 'Triggers', 'WhenAbove');
  // Split has the same range as One but needs a suffixed type, and Plain and Bare declare no
  // range, so none of them joins another.
  expect(linesOf(triggers)).toEqual(['One+Two', 'Other', 'Split', 'Plain', 'Bare']);

  const actions = interactionOn(['Two', 'One', 'Other', 'Plain', 'Bare'], 'Actions', 'Set');
  expect(linesOf(actions)).toEqual(['One+Two', 'Other', 'Plain', 'Bare']);
  const key = { ruleId: 'rule', interactionId: actions.id };
  // Only One has saved parameters at this point, so it parts from Two. Once Two saves the same
  // parameter names they share a line again, whatever the order of the names.
  saveActionData('One', 'Set', { params: { level: {}, seconds: {} } }, key);
  expect(linesOf(actions)).toEqual(['One', 'Two', 'Other', 'Plain', 'Bare']);
  saveActionData('Two', 'Set', { params: { seconds: {}, level: {} } }, key);
  expect(linesOf(actions)).toEqual(['One+Two', 'Other', 'Plain', 'Bare']);

  const lines = getScenarioDevices(actions.devices, 'Actions', { id: 'Set', stateName: 'level' });
  expect(lines).toMatchObject(
    ['One', 'Two', 'Other', 'Plain', 'Bare'].map((deviceId) => ({ deviceId, stateName: 'level' })),
  );
  expect(getScenarioDeviceGroupListed(interactionOn([], 'Actions', 'Set'))).toEqual([]);
});

test('an empty list of classes asks for all', () => {
  // Array lengths are compared too, so this also shows that the six kinds with Level are told as a
  // single entry.
  expect([getWhenCapabilities([]), getThenCapabilities(['Level']), getThenCapabilities(['x'])]).toMatchObject(
    [[{ nameId: 'Level' }], [{ nameId: 'Level' }], []],
  );
});
