/*
 * Puts a device's declarations straight into entityCache and runs saveAdvancedSetting on them with
 * one mocked generateFunction. Its recorded calls show which settings reach the plug-in, with what
 * values and which save callback, while tellOutcome gives the combined result. The mocks are
 * shared by all steps, so calls add up until mockClear.
 */
import { expect, test, vi } from 'vitest';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { PluginRecord, SupportedDevice } from '../../records/pluginRecord.ts';
import { saveAdvancedSetting } from './advancedSettings.ts';
import { BehaviourItem } from './behaviourItem.ts';

vi.mock('../../data/storage/localDatabase.ts');

test('a plug-in gets its settings, with as much of the value as it asks for', () => {
  const generateFunction = vi.fn();
  const JsFunction = { generateFunction };
  const AdvancedSettings = [
    { Id: 'all', JsFunction },
    { Id: 'none', JsFunction, MainParamName: false },
    { Id: 'one', JsFunction, MainParamName: 'level', isCondition: true },
    { Id: 'mute' },
  ];
  // The action has the id WhenOn too, but a behaviour of type Triggers is looked up in
  // InteractionCapabilities alone.
  const supportedDevice = {
    DeviceUid: 'lamp',
    InteractionCapabilities: [{ Triggers: [{ Id: 'WhenOn', AdvancedSettings }] }],
    ActionMapping: [{ Actions: [{ Id: 'WhenOn', AdvancedSettings: [{ Id: 'all', JsFunction }] }] }],
  } as unknown as SupportedDevice;
  entityCache.devicePluginByDeviceId.define('lamp', { plugin: {} as PluginRecord, supportedDevice });

  const dataValue = { lamp: { level: 0, time: 5 } };
  const behaviour = new BehaviourItem({ id: 'WhenOn', dataValue }, 'Triggers');
  const callbacks = {
    saveAction: vi.fn(),
    saveCondition: vi.fn(),
    saveTrigger: vi.fn(),
    saveCustomTrigger: vi.fn(),
    tellOutcome: vi.fn(),
  };
  const changes = { all: { time: 1 }, none: { time: 1 }, one: { time: 1 }, mute: {}, unknown: {} };
  saveAdvancedSetting(changes, 'lamp', behaviour, callbacks);
  const sharedId = generateFunction.mock.calls[0]![3];
  expect(sharedId).toMatch(/^[0-9a-f]{32}$/);
  // The device's values are spread over the changed ones: for "all" time 5 replaces 1, while "one"
  // keeps time 1 and gains only level, whose 0 counts as present.
  expect(generateFunction.mock.calls).toEqual([
    [{ level: 0, time: 5 }, 'lamp', callbacks.saveTrigger, sharedId],
    [{ time: 1 }, 'lamp', callbacks.saveTrigger, sharedId],
    [{ time: 1, level: 0 }, 'lamp', callbacks.saveCondition, sharedId],
  ]);

  // Only the first of the three calls throws. The other two still run, but one false outcome makes
  // the whole save count as failed.
  generateFunction.mockImplementationOnce(() => {
    throw new Error('made to fail');
  });
  saveAdvancedSetting(changes, 'lamp', behaviour, callbacks);
  expect(callbacks.tellOutcome.mock.calls).toEqual([
    ['lamp', true],
    ['lamp', false],
  ]);

  generateFunction.mockClear();
  saveAdvancedSetting(changes, 'unknown', behaviour, callbacks);
  expect(generateFunction).not.toHaveBeenCalled();
});
