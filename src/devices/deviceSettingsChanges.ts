import { ChangeTracker } from '../ui/pages/changeTracker.ts';
import { SelectionComponentStore } from '../ui/choices/selectionComponentStore.ts';

/** What the device settings hold before they are saved; it outlives the screen. */
export const deviceSettingsTracker = new ChangeTracker<Record<string, unknown>>({});

export const hasUnsavedChanges = (): boolean => deviceSettingsTracker.hasChanges;

export function deleteUnsavedChanges(): void {
  deviceSettingsTracker.resetAll();
  for (const choice of ['CategoryType', 'DeviceLocation']) SelectionComponentStore.deleteComponent(choice);
}
