import { getAllConfigs, hasSetting } from '../data/domain/capabilityConfigLookups.ts';
import { isSame } from '../data/domain/changeRecord.ts';
import { getDeviceName } from '../data/domain/deviceHelpers.ts';
import { onDeInitialize } from '../data/stores/cleanUps.ts';
import { clearAdditionalSettingsCache } from '../plugins/additionalSettingsCache.ts';
import type { ConfigChange } from '../records/componentProps.ts';
import type { Device } from '../records/records.ts';
import { getIdFromLinkPath } from '../text/linkHelpers.ts';
import { SelectionComponentStore } from '../ui/choices/selectionComponentStore.ts';
import { ChangeTracker } from '../ui/pages/changeTracker.ts';

type Values = Record<string, unknown>;

export interface DeviceSettingsValues {
  name: string;
  /** Settings of the device's capabilities. Plug-ins read them here. */
  capabilityConfigChanges: Values;
  /** Those that are for one type of capability alone, by name and type: the halves of a device have the same names. */
  ofOneType: Record<string, Values>;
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

type Callbacks = { [K in keyof DeviceSettingsValues]?: (value: DeviceSettingsValues[K]) => void };

/** Plug-ins are handed it, and rely on the operations here. The app's own forms have `setStored` and `send`. */
class DeviceSettingsTracker extends ChangeTracker<DeviceSettingsValues> {
  /** Plug-ins save and reset the settings without knowing that some are for one type alone. */
  override isChanged(field: keyof DeviceSettingsValues): boolean {
    return super.isChanged(field) && (field !== 'ofOneType' || super.isChanged('capabilityConfigChanges'));
  }

  setDefault(values: Partial<DeviceSettingsValues>): void {
    Object.assign(this.defaultValue, values);
    Object.assign(this.currentValue, values);
  }

  save<K extends keyof DeviceSettingsValues>(
    field: K,
    onChanged: (value: DeviceSettingsValues[K]) => void,
  ): void {
    if (!this.isChanged(field)) return;
    this.defaultValue[field] = this.currentValue[field];
    onChanged(this.currentValue[field]);
  }

  saveAll(callbacks: Callbacks): void {
    for (const field of Object.keys(callbacks) as (keyof Callbacks)[]) {
      this.save(field, callbacks[field] as (value: unknown) => void);
    }
  }
}

/** What the device settings hold before they are saved; it outlives the screen. */
export const deviceSettingsTracker = new DeviceSettingsTracker({
  name: '',
  capabilityConfigChanges: {},
  ofOneType: {},
  deviceConfig: {},
  tagChanges: {},
  typeCategory: '',
  type: '',
  location: '',
  custom: {},
  loggingSwitch: false,
});

/** What the plug-in's part of the settings has refused. */
let refused: ConfigChange[] = [];

/** From a plug-in. Without a type it is for all capabilities that have a setting of the name. */
export function editSetting(change: ConfigChange): void {
  const { name, value, capabilityType, isValid } = change;
  const { [name]: ofTypes, ...others } = deviceSettingsTracker.getCurrent('ofOneType');
  const ofOneType = capabilityType && { [name]: { ...ofTypes, [capabilityType]: value } };
  deviceSettingsTracker.setChange('ofOneType', { ...others, ...ofOneType });
  deviceSettingsTracker.appendChange('capabilityConfigChanges', name, value);
  // Of one setting a plug-in may tell the type at times only.
  const isOther = (one: ConfigChange) =>
    one.name !== name || (one.capabilityType && capabilityType && one.capabilityType !== capabilityType);
  refused = [...refused.filter(isOther), ...(isValid === false ? [change] : [])];
}

const capabilitiesWith = (deviceId: string, name: string) =>
  getAllConfigs(deviceId).filter((each) => hasSetting(each, name));

function wasEdited({ name, capabilityType }: ConfigChange): boolean {
  const { ofOneType, capabilityConfigChanges } = deviceSettingsTracker.currentValue;
  const ofTypes = ofOneType[name];
  return capabilityType && ofTypes ? capabilityType in ofTypes : name in capabilityConfigChanges;
}

/** Fields report the value that they start with, too. A setting that was edited before may well be set back to it. */
export function isEdit(deviceId: string, change: ConfigChange): boolean {
  if (change.isValid === false || wasEdited(change)) return true;
  const { name, value, capabilityType } = change;
  const all = capabilitiesWith(deviceId, name);
  const ofType = all.filter(({ type }) => type === capabilityType);
  const concerned = ofType.length > 0 ? ofType : all;
  return concerned.length === 0 || concerned.some(({ config }) => !isSame(config[name], value));
}

/**
 * The edited settings, one for each type of capability that has its own. Where the plug-in has named a type that lacks the
 * setting, it is for all.
 */
export function getSettingEdits(
  deviceId: string,
  { capabilityConfigChanges = {}, ofOneType = {} }: Partial<DeviceSettingsValues>,
): ConfigChange[] {
  return Object.entries(capabilityConfigChanges).flatMap(([name, value]): ConfigChange[] => {
    const ofTypes = ofOneType[name];
    if (!ofTypes) return [{ name, value }];
    const types = capabilitiesWith(deviceId, name).map(({ type }) => type);
    return Object.entries(ofTypes).map(([type, own]) => ({
      name,
      value: own,
      capabilityType: types.includes(type) ? type : undefined,
    }));
  });
}

export const hasUnsavedChanges = (): boolean => deviceSettingsTracker.hasChanges;

/** The one rule for what can be saved. */
export const canSaveChanges = (): boolean =>
  deviceSettingsTracker.hasChanges &&
  refused.length === 0 &&
  deviceSettingsTracker.getCurrent('name').trim() !== '';

/** These fields hold edits alone, not what the device has: once the edits are saved, they are empty. */
const noEdits = () => ({
  capabilityConfigChanges: {},
  ofOneType: {},
  deviceConfig: {},
  tagChanges: {},
  custom: {},
});

export function deleteUnsavedChanges(): void {
  deviceSettingsTracker.setStored(noEdits());
  deviceSettingsTracker.resetAll();
  refused = [];
  for (const choice of ['CategoryType', 'DeviceLocation']) SelectionComponentStore.deleteComponent(choice);
}
onDeInitialize(() => void (refused = []));

/** To be called before a device is edited: it forgets the unsaved edits of any other device. */
export function claimChangesFor(deviceId: string): void {
  if (!deviceSettingsTracker.claim(deviceId)) return;
  refused = [];
  clearAdditionalSettingsCache();
}

/** Where the user has changed nothing, the page shows what is stored. */
export function setStoredDevice(device: Device): void {
  const { tags, location } = device;
  deviceSettingsTracker.setStored({
    ...noEdits(),
    name: getDeviceName(device.id),
    typeCategory: tags?.typeCategory ?? '',
    type: tags?.type ?? '',
    location: getIdFromLinkPath(location),
    loggingSwitch: getAllConfigs(device.id).some(({ config }) => config?.activityLogActive),
  });
}
