/*
 * Runs the lookups of triggers, conditions and actions against a small made-up home with two kinds
 * of devices. Dimmer and plug share the capability class `Light` but declare different behaviours,
 * which makes a union of their offers distinguishable from an intersection. The home is furnished
 * anew before each test. The last test also stores values as plug-in code would and reads them
 * back for the value page.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { languageService } from '../../text/languageService.ts';
import { saveActionData, saveCustomTriggerData } from '../model/behaviourDataHelpers.ts';
import { BehaviourItem } from '../model/behaviourItem.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { furnish } from '../sampleHome.ts';
import { getBehaviourModel } from './behaviourModel.ts';
import { getPluginDataForInteractionDevices } from './interactionPluginData.ts';
import {
  getActionsByDeviceUidAndCapabilityType,
  getScenarioActionsByCapabilityAndDevices,
} from './scenarioActionHelpers.ts';
import {
  getBehavioursByDeviceUidAndCapabilityType,
  getScenarioBehavioursByWhenCapabilityAndDevices,
} from './scenarioBehaviourHelpers.ts';
import {
  getScenarioThenCapabilityByIdAndDeviceId,
  getThenCapabilityByBehaviourMappingIdAndDeviceUid,
} from './thenCapabilityHelpers.ts';
import {
  getSupportedDevicesScenarioWhenCapabilities,
  getWhenCapabilityByBehaviourMappingIdAndDeviceUid,
} from './whenCapabilityHelpers.ts';

// Vitest moves this call above the imports, so the modules under test load with the replaced
// database.
vi.mock('../../data/storage/localDatabase.ts');

/**
 * These are uids of kinds of devices. The devices themselves have the ids `dimmer` and `plug`.
 */
const [dimmer, plug] = ['a.b.Dimmer.1', 'a.b.Plug.1'];
const AdvancedSettings = [{ Id: 'FadeTop' }];
const light = { CapabilityClass: 'Light', CapabilityType: 'Light' };

// `Off` is hidden for the dimmer but not for the plug. The dimmer's second mapping repeats `On`
// and `Dim` without an `Action`, so `stateName` tells which of the two declarations was taken.
beforeEach(() => {
  languageService.setLanguage('en');
  furnish(
    [
      {
        id: 'Dimmers',
        localization: { en: { Light: 'Light', WhenOn: 'goes on', On: 'switch on', WhenDim: 'dims' } },
        SupportedDevices: [
          {
            DeviceUid: dimmer,
            InteractionCapabilities: [
              {
                ...light,
                StateName: 'level',
                StateSuffix: ['Top', 'Bottom'],
                Triggers: [{ Id: 'WhenOn' }, { Id: 'WhenDim' }],
              },
              { CapabilityClass: 'Secret', CapabilityType: 'LightTop', IsHidden: true },
            ],
            ActionMapping: [
              {
                ...light,
                StateSuffix: ['Top', 'Bottom'],
                Action: 'level',
                Actions: [
                  { Id: 'On', Name: 'On', AdvancedSettings },
                  { Id: 'Dim' },
                  { Id: 'Off', IsHidden: true },
                ],
              },
              // The same action declared twice by one kind of device.
              { ...light, Actions: [{ Id: 'On', Name: 'On' }, { Id: 'Dim' }] },
            ],
          },
        ],
      },
      {
        id: 'Plugs',
        SupportedDevices: [
          {
            DeviceUid: plug,
            InteractionCapabilities: [
              { ...light, Triggers: [{ Id: 'WhenOn', Value: 1 }, { Id: 'WhenUsed' }] },
            ],
            ActionMapping: [{ ...light, Actions: [{ Id: 'On' }, { Id: 'Off' }] }],
          },
        ],
      },
    ],
    [
      { id: 'dimmer', uid: dimmer, capabilities: ['LightTop', 'LightBottom'] },
      { id: 'plug', uid: plug, capabilities: ['Light'] },
    ],
  );
});

const idsOf = (list: { id?: string }[]) => list.map(({ id }) => id);

test('several kinds of devices offer the triggers of any, but only the actions of all', () => {
  const [capability] = getSupportedDevicesScenarioWhenCapabilities();
  expect(capability).toMatchObject({ nameId: 'Light', deviceUid: [dimmer, plug] });
  // The plug is named first, yet the dimmer's triggers lead the result: the order is that of the
  // furnished plug-ins, not that of the argument.
  const triggers = getScenarioBehavioursByWhenCapabilityAndDevices(capability, [plug, dimmer], 'Triggers');
  expect(idsOf(triggers)).toEqual(['WhenOn', 'WhenDim', 'WhenUsed']);
  // Both kinds declare `WhenOn`, and the dimmer's comes first and stays. Its value is therefore
  // undefined, although the plug declares 1.
  expect(triggers[0]).toMatchObject({ name: 'goes on', value: undefined, plugInName: 'Dimmers' });

  const actions = (uids: string[], hidden?: boolean) =>
    idsOf(getScenarioActionsByCapabilityAndDevices(capability, uids, hidden).actions);
  // The same uid twice counts as one kind, and the actions that the dimmer declares twice appear
  // once.
  expect(actions([dimmer, dimmer])).toEqual(['On', 'Dim']);
  // `Dim` drops out because the plug lacks it, `Off` because it is hidden for the dimmer.
  expect(actions([dimmer, plug])).toEqual(['On']);
  // With hidden actions let in, both kinds have `Off`. `Dim` is still missing from the plug.
  expect(actions([dimmer, plug], true)).toEqual(['On', 'Off']);
  expect(actions([])).toEqual([]);
});

test('the id of a behaviour leads back to it and to its capability', () => {
  const found = getBehaviourModel(dimmer, 'Dim', 'Actions');
  // `Dim` names no state of its own, so `level` comes from the `Action` of the first mapping. The
  // second mapping would have given none.
  expect(found).toMatchObject({ id: 'Dim', stateName: 'level', deviceUid: dimmer });
  expect(getBehaviourModel(plug, 'Dim', 'Actions')).toBeUndefined();
  expect(getThenCapabilityByBehaviourMappingIdAndDeviceUid('Dim', dimmer)?.action).toBe('level');
  expect(getScenarioThenCapabilityByIdAndDeviceId('Light', plug)?.deviceUid).toEqual([plug]);
  // Asked alone, the plug answers with its own declaration and its value 1, unlike in the joined
  // list of the test above.
  expect(getBehaviourModel(plug, 'WhenOn', 'Triggers')?.value).toBe(1);
  // The behaviour type is part of the question: `WhenOn` exists for the dimmer, but as a trigger.
  expect(getWhenCapabilityByBehaviourMappingIdAndDeviceUid('WhenOn', dimmer, 'Conditions')).toBeUndefined();
});

test('a comparison that no plug-in declares is found by the type of its capability', () => {
  const { OPERATOR_UNKNOWN } = staticConfig.generalStatic;
  const id = `LightTop_${OPERATOR_UNKNOWN}`;
  const behaviour = getBehaviourModel(dimmer, id, 'Conditions');
  expect(behaviour).toMatchObject({ id, name: 'Something this app does not know' });
  // `LightTop` is the type of the hidden capability and also `Light` with the suffix `Top`. The
  // expected class shows that the hidden one with the exact type is found.
  const capability = getWhenCapabilityByBehaviourMappingIdAndDeviceUid(id, dimmer, 'Conditions');
  expect(capability?.nameId).toBe('Secret');
});

// `LightTop` reaches the behaviours of `Light` through the suffix `Top`, while `LightTup` fits no
// type and no suffix. `Off` is expected although it is hidden, since the lookup by type does not
// sort out hidden actions.
test.each([
  ['Light', ['WhenOn', 'WhenDim'], ['On', 'Dim', 'Off']],
  ['LightTop', ['WhenOn', 'WhenDim'], ['On', 'Dim', 'Off']],
  ['LightTup', [], []],
])('the capability type %s finds what its suffixes belong to', (type, triggers, actions) => {
  expect(idsOf(getBehavioursByDeviceUidAndCapabilityType('Triggers', dimmer, type))).toEqual(triggers);
  expect(idsOf(getActionsByDeviceUidAndCapabilityType(dimmer, type).actions)).toEqual(actions);
});

test('the value page reads back what plug-in code has stored for the advanced settings', () => {
  const line = { deviceId: 'dimmer', deviceUId: dimmer, behaviourId: 'On', stateName: 'level' };
  const advancedSettings = [{ id: 'FadeTop' }, { id: 'Other' }];
  // Saving is left to a callback because the values have to be stored under the id of the
  // interaction, which exists only once it has been created here.
  const read = (type: 'Actions' | 'Triggers', save: (key: object) => void) => {
    const interaction = new ScenarioInteraction(ScenarioCapabilityType.ACTION, 'rule');
    interaction.capability = getScenarioThenCapabilityByIdAndDeviceId('Light', dimmer);
    interaction.behaviour = new BehaviourItem({ id: 'On' }, type);
    save({ ruleId: 'rule', interactionId: interaction.id });
    return getPluginDataForInteractionDevices(interaction, [{ ...line, advancedSettings }]);
  };
  const constant = (value: unknown) => ({ type: 'Constant', value });
  const action = { params: { level: constant(50), seconds: constant(0) } };
  // `FadeTop` contains the suffix `Top` and so reads the part `OnTop`. There `level` is the main
  // parameter and is left out, and `seconds` is unwrapped to 0. `Other` looks for a part `On`,
  // which was not stored, and stays empty.
  expect(read('Actions', (key: any) => saveActionData('dimmer', 'OnTop', action, key))).toEqual({
    dimmer: { On: { FadeTop: { seconds: 0 }, Other: {} } },
  });
  const trigger = { properties: { startTime: '06:00' } };
  // Only a part `On` is stored this time, so `FadeTop` falls back to it and both settings show the
  // same properties.
  expect(read('Triggers', (key: any) => saveCustomTriggerData('dimmer', 'On', trigger, key))).toEqual({
    dimmer: { On: { FadeTop: { startTime: '06:00' }, Other: { startTime: '06:00' } } },
  });
});
