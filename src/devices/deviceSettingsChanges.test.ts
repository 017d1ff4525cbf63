/*
 * Takes the settings tracker through the two ways an edit can end: dropped, or saved by a plug-in.
 * Both tests share the one tracker of the module and never renew it, so the second needs the first
 * to leave nothing unsaved.
 */
import { expect, test, vi } from 'vitest';
import { SelectionComponentStore } from '../ui/choices/selectionComponentStore.ts';
import {
  deleteUnsavedChanges,
  deviceSettingsTracker,
  editSetting,
  hasUnsavedChanges,
} from './deviceSettingsChanges.ts';

test('dropped edits leave the saved values, and the choices are made anew', () => {
  deviceSettingsTracker.setStored({ name: 'Lamp' });
  deviceSettingsTracker.setChange('name', 'Lantern');
  SelectionComponentStore.set('DeviceLocation', { items: [], selectedItem: 'hall' });
  expect(hasUnsavedChanges()).toBe(true);
  deleteUnsavedChanges();
  expect(hasUnsavedChanges()).toBe(false);
  expect(deviceSettingsTracker.getCurrent('name')).toBe('Lamp');
  expect(SelectionComponentStore.get('DeviceLocation')).toBeUndefined();
});

test('a plug-in may fill the form, and save its settings itself', () => {
  const write = vi.fn();
  deviceSettingsTracker.setDefault({ custom: { level: 1 } });
  expect(hasUnsavedChanges()).toBe(false);
  editSetting({ name: 'delay', value: 9, capabilityType: 'Switch' });
  // The second tap writes nothing, as the first made the edit the default. ofOneType still differs
  // then, but counts as changed only together with capabilityConfigChanges.
  for (let tap = 0; tap < 2; tap++) {
    deviceSettingsTracker.saveAll({ custom: write, capabilityConfigChanges: write });
  }
  expect(write.mock.calls).toEqual([[{ delay: 9 }]]);
  expect(hasUnsavedChanges()).toBe(false);
});
