import { onDeInitialize } from '../data/deInitialisation.ts';
import { getAllConfigs } from '../data/domain/capabilityConfigLookups.ts';
import { getDeviceName } from '../data/domain/deviceHelpers.ts';
import { getIdFromLinkPath } from '../data/domain/linkHelpers.ts';
import { clearAdditionalSettingsCache } from '../plugins/additionalSettingsCache.ts';
import type { Device } from '../records/records.ts';
import { SelectionComponentStore } from '../ui/choices/selectionComponentStore.ts';
import { ChangeTracker } from '../ui/pages/changeTracker.ts';

type Values = Record<string, unknown>;

export interface DeviceSettingsValues {
  name: string;
  /** Settings of the device's capabilities. */
  capabilityConfigChanges: Values;
  deviceConfig: Values;
  tagChanges: Values;
  typeCategory: string;
  type: string;
  /** A room's id. */
  location: string;
  /** For the plug-in's own save function. */
  custom: Values;
  loggingSwitch: boolean;
}

/** What the device settings hold before they are saved; it outlives the screen. */
export const deviceSettingsTracker = new ChangeTracker<DeviceSettingsValues>({
  name: '',
  capabilityConfigChanges: {},
  deviceConfig: {},
  tagChanges: {},
  typeCategory: '',
  type: '',
  location: '',
  custom: {},
  loggingSwitch: false,
});

/** What the plug-in's part of the settings said last. */
let isPluginValid = true;

export const setPluginValidity = (isValid: boolean): void => void (isPluginValid = isValid);

export const hasUnsavedChanges = (): boolean => deviceSettingsTracker.hasChanges;

/** The one rule for what can be saved. */
export const canSaveChanges = (): boolean =>
  deviceSettingsTracker.hasChanges && isPluginValid && deviceSettingsTracker.getCurrent('name').trim() !== '';

/** These fields hold edits alone, not what the device has: once the edits are saved, they are empty. */
const noEdits = () => ({ capabilityConfigChanges: {}, deviceConfig: {}, tagChanges: {}, custom: {} });

export function deleteUnsavedChanges(): void {
  deviceSettingsTracker.follow(noEdits());
  deviceSettingsTracker.resetAll();
  isPluginValid = true;
  for (const choice of ['CategoryType', 'DeviceLocation']) SelectionComponentStore.deleteComponent(choice);
}
onDeInitialize(() => setPluginValidity(true));

/** To be called before a device is edited: it forgets the unsaved edits of any other device. */
export function claimChangesFor(deviceId: string): void {
  if (!deviceSettingsTracker.claim(deviceId)) return;
  isPluginValid = true;
  clearAdditionalSettingsCache();
}

/** Follows the device wherever the user has changed nothing. */
export function followDevice(device: Device): void {
  const { tags, location } = device;
  deviceSettingsTracker.follow({
    ...noEdits(),
    name: getDeviceName(device.id),
    typeCategory: tags?.typeCategory ?? '',
    type: tags?.type ?? '',
    location: getIdFromLinkPath(location),
    loggingSwitch: getAllConfigs(device.id).some(({ config }) => config?.activityLogActive),
  });
}
