import { ChangeTracker } from '../ui/changeTracker.ts';

/** What the device settings hold before they are saved; it outlives the screen. */
export const deviceSettingsTracker = new ChangeTracker<Record<string, unknown>>({});

export const hasUnsavedChanges = (): boolean => deviceSettingsTracker.hasChanges;

export const deleteUnsavedChanges = (): void => deviceSettingsTracker.restart();
