/*
 * Checks how values and advanced settings spread from one device to the others. Values lie under
 * device and name, settings under device, behaviour, setting and name. The functions hand back a
 * changed copy, and several tests use `toBe` to prove that a change without news returns the very
 * object that went in.
 */
import { expect, test, vi } from 'vitest';
import { BehaviourItem, type DeviceValues } from '../../rules/model/behaviourItem.ts';
import { ScenarioCapabilityType } from '../../rules/model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import type { PluginData } from '../../rules/offer/interactionPluginData.ts';
import {
  changeValue,
  type DeviceLine,
  recordSetting,
  shareValues,
  takeSettingValues,
} from './behaviourValues.ts';

vi.mock('../../data/storage/localDatabase.ts');

/**
 * Only the fields that most of these functions read; `stateName` is added where names differ.
 */
const lines = ['one', 'two'].map((deviceId) => ({ deviceId, behaviourId: 'Dim' }) as DeviceLine);
const ids = ['one', 'two'];

function interactionWith(dataValue?: Record<string, DeviceValues>): ScenarioInteraction {
  const interaction = new ScenarioInteraction(ScenarioCapabilityType.ACTION, 'rule');
  interaction.behaviour = new BehaviourItem({ id: 'Dim', dataValue }, 'Actions');
  return interaction;
}
const valuesIn = ({ behaviour }: ScenarioInteraction) => behaviour!.dataValue;

test('a value reaches all devices that lack it, in a copy; what brings nothing new leaves all as it is', () => {
  const before = interactionWith({ one: { level: [1] } });
  const after = changeValue(before, lines, 'one', { name: 'level', value: [1] });
  expect(valuesIn(after)).toEqual({ one: { level: [1] }, two: { level: [1] } });
  expect(valuesIn(before)).toEqual({ one: { level: [1] } });
  // `toBe`, not `toEqual`: an equal copy would already count as a change. The list `[1]` is a new
  // one, so values are compared by content.
  expect(changeValue(after, lines, 'one', { name: 'level', value: [1] })).toBe(after);
});

test('kinds of devices that share an editor each get the value under their own name', () => {
  const kinds = lines.map((line, index) => ({ ...line, stateName: ['dimLevel', 'brightness'][index]! }));
  // The editor of `one` reports `dimLevel`, its own `stateName`, so `two` gets the 5 as
  // `brightness`.
  const level = changeValue(interactionWith(), kinds, 'one', { name: 'dimLevel', value: 5 });
  expect(valuesIn(level)).toEqual({ one: { dimLevel: 5 }, two: { brightness: 5 } });
  const { interaction } = shareValues(
    interactionWith({ one: { dimLevel: 7 }, two: { brightness: 9 } }),
    {},
    kinds,
    'one',
  );
  expect(valuesIn(interaction)).toEqual({ one: { dimLevel: 7 }, two: { brightness: 7 } });
});

test('buttons stand among the values, and apart', () => {
  const first = changeValue(interactionWith(), [lines[0]!], 'one', { name: '2', value: 1, type: 'button' });
  const both = changeValue(first, [lines[0]!], 'one', { name: '0', value: 1, type: 'button' });
  // The second press is added to the first: `setButtons` gets the known buttons spread together
  // with the new one.
  expect(valuesIn(both)).toEqual({ one: { 2: 1, 0: 1 }, buttonValues: { one: { 2: 1, 0: 1 } } });
});

test('the value of an advanced setting is recorded, and counts among the values of the devices', () => {
  const data = recordSetting({}, lines, { id: 'Time', name: 'seconds', value: 5 });
  // For `one` this is `{ Dim: { Time: { seconds: 5 } } }`, and the same for `two`.
  expect(data).toEqual(Object.fromEntries(ids.map((id) => [id, { Dim: { Time: { seconds: 5 } } }])));
  expect(recordSetting(data, lines, { id: 'Time', name: 'seconds', value: 5 })).toBe(data);
  const interaction = takeSettingValues(interactionWith(), data, lines, 'Time');
  expect(valuesIn(interaction)).toEqual({ one: { seconds: 5 }, two: { seconds: 5 } });
  expect(takeSettingValues(interaction, data, lines, 'Time')).toBe(interaction);
});

test('all devices take over what is shown for one, but for values of its children', () => {
  const children = (capabilityId: string) => [{ capabilityId, value: 1 }];
  const interaction = interactionWith({
    one: { level: 10, parts: children('a') },
    two: { level: 90, old: true, parts: children('b') },
    buttonValues: { one: { 3: 1 }, two: { 1: 1 } },
  });
  const data: PluginData = {
    one: { Dim: { Time: { seconds: 5 } } },
    two: { Dim: { Time: { seconds: 60 } } },
  };
  const shared = shareValues(interaction, data, lines, 'one');
  // `two` takes over level 10 and button 3 and loses `old`, which `one` doesn't have. It keeps its
  // own `parts`, since those belong to its own children.
  expect(valuesIn(shared.interaction)).toEqual({
    one: { level: 10, parts: children('a') },
    two: { level: 10, parts: children('b') },
    buttonValues: { one: { 3: 1 }, two: { 3: 1 } },
  });
  // The 60 seconds of `two` give way to the 5 of `one`.
  expect(shared.settings.two).toEqual(data.one);
});
