import { isEmptyObject, isUndefined, omit, omitBy } from 'es-toolkit';
import type { TextTag } from '../config/laterTexts.ts';
import { getAllConfigs, hasSetting } from '../data/domain/capabilityConfigLookups.ts';
import { changeRecord } from '../data/domain/changeRecord.ts';
import { withDefaultTags } from '../data/domain/deviceCategoryHelpers.ts';
import { isVrcc } from '../data/domain/deviceHelpers.ts';
import { callPluginForPromise } from '../data/domain/pluginCalls.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { NamedValue } from '../records/componentProps.ts';
import type { Device } from '../records/records.ts';
import {
  type DeviceSettingsValues,
  deviceSettingsTracker as tracker,
  getSettingEdits,
} from './deviceSettingsChanges.ts';
import { findCircuitsToLeave } from './heatingCircuits.ts';

/** Tells what is being done, by its tag. */
export type Announce = (tag: TextTag) => void;

const supportedDeviceOf = ({ id }: Device) => entityCache.devicePluginByDeviceId.get(id)?.supportedDevice;

/** What the camera's plug-in says about address and password; nothing when there is nothing to ask. */
export async function checkCamera(device: Device, announce: Announce): Promise<NamedValue[] | undefined> {
  if (!supportedDeviceOf(device)?.IsCamera) return undefined;
  announce('CheckDataValidationTag');
  const changes = tracker.getCurrent('deviceConfig');
  const { config } = device;
  const { IP = config.IP, password, username } = changes;
  // An empty one is none.
  if (!password) tracker.setChange('deviceConfig', omit(changes, ['password']));
  const isEdited = (name: string) => (changes[name] ?? config[name] ?? '') !== (config[name] ?? '');
  // A doorbell without address may belong to the same plug-in, which is not told which device it is about.
  if (!password && (IP || !['IP', 'username'].some(isEdited))) return undefined;
  const { plugin } = entityCache.devicePluginByDeviceId.get(device.id) ?? {};
  const validate = () => plugin?.ValidateSettings?.(IP, password, username);
  return (await callPluginForPromise<NamedValue[]>(validate)) ?? [];
}

type Edits = Partial<DeviceSettingsValues>;

async function saveCustomSettings(device: Device, { custom }: Edits): Promise<void> {
  const ui = supportedDeviceOf(device)?.ConfigureUi;
  if (custom) await callPluginForPromise(() => ui?.JsSaveFunction?.({ device, changes: custom }));
}

/** A setting goes to each capability that has one of its name, unless it is for one type alone. */
async function writeCapabilityConfigs(id: string, edits: Edits): Promise<void> {
  const all = getSettingEdits(id, edits);
  if (edits.loggingSwitch !== undefined) all.push({ name: 'activityLogActive', value: edits.loggingSwitch });
  for (const capability of getAllConfigs(id)) {
    const { capabilityId, type } = capability;
    const own = all.filter(({ capabilityType = type }) => capabilityType === type);
    if (!own.some(({ name }) => hasSetting(capability, name))) continue;
    await changeRecord('capability', capabilityId, (copy) => {
      for (const { name, value } of own) if (hasSetting(copy, name)) copy.config[name] = value;
    });
  }
}

/** Writes into the record what it can hold. */
function applyEdits(device: Device, edits: Edits): void {
  const { name, typeCategory, type, location, tagChanges, deviceConfig } = edits;
  if (name !== undefined) device.config.name = name;
  if (isVrcc(device)) return;
  const tags = { ...omitBy({ typeCategory, type }, isUndefined), ...tagChanges };
  // Of two that belong together perhaps only one was changed.
  if (!isEmptyObject(tags)) device.tags = { ...withDefaultTags(device).tags, ...tags };
  if (location !== undefined) device.location = `/location/${location}`;
  const { password, ...config } = deviceConfig ?? {};
  Object.assign(device.config, config);
  if (password) device.volatile = { password };
}

/** Saves all edits, one kind after the other. Rejects with the first failure; what was saved before stays saved. */
export const saveDeviceSettings = (device: Device, announce: Announce): Promise<void> =>
  tracker.send(async (edits, stored) => {
    const { id } = device;
    const formerRoom = tracker.getDefault('location');
    announce('AdditionalSettingsSaveMessageTag');
    await saveCustomSettings(device, edits);
    stored('custom');
    announce('SaveCapabilityMessageTag');
    await writeCapabilityConfigs(id, edits);
    stored('capabilityConfigChanges', 'ofOneType', 'loggingSwitch');
    announce('SaveDeviceMessageTag');
    const leaveCircuits = edits.location !== undefined && findCircuitsToLeave(id, formerRoom);
    await changeRecord('device', id, (copy) => applyEdits(copy, edits));
    if (!leaveCircuits) return;
    announce('AdditionalSettingsUpdateMessageTag');
    await leaveCircuits();
  });
