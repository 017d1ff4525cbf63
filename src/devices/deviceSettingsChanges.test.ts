import { expect, test } from 'vitest';
import { SelectionComponentStore } from '../ui/choices/selectionComponentStore.ts';
import { deleteUnsavedChanges, deviceSettingsTracker, hasUnsavedChanges } from './deviceSettingsChanges.ts';

test('dropped edits leave the saved values, and the choices are made anew', () => {
  deviceSettingsTracker.follow({ name: 'Lamp' });
  deviceSettingsTracker.setChange('name', 'Lantern');
  SelectionComponentStore.set('DeviceLocation', { items: [], selectedItem: 'hall' });
  expect(hasUnsavedChanges()).toBe(true);
  deleteUnsavedChanges();
  expect(hasUnsavedChanges()).toBe(false);
  expect(deviceSettingsTracker.getCurrent('name')).toBe('Lamp');
  expect(SelectionComponentStore.get('DeviceLocation')).toBeUndefined();
});
