import { cloneDeep, isEqual, isUndefined, noop, omit, omitBy, uniq } from 'es-toolkit';
import { getAllConfigs } from '../data/domain/capabilityConfigLookups.ts';
import { updateCapabilityConfigOnClientSide } from '../data/domain/capabilityHelpers.ts';
import { updateCapabilityConfigsOnServer } from '../data/domain/capabilityUpdates.ts';
import { isVrcc } from '../data/domain/deviceHelpers.ts';
import { setCapabilityConfig } from '../data/domain/deviceOperations.ts';
import { updateDeviceTag } from '../data/domain/deviceTagHelpers.ts';
import { callPluginForPromise } from '../data/domain/pluginCalls.ts';
import { waitForDeviceUpdated } from '../data/events/eventWaiters.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { askBriefly } from '../data/transport/askBriefly.ts';
import { getDevice, putDevice } from '../data/transport/homeOperations.ts';
import type { Device } from '../records/records.ts';
import { addOrUpdateDevice } from './deviceArrival.ts';
import { type DeviceSettingsValues, deviceSettingsTracker as tracker } from './deviceSettingsChanges.ts';
import { remapHeatingCircuits } from './heatingCircuits.ts';
import type { NamedValue } from './pluginConfigureUiHost.tsx';

/** Tells what is being done, by its tag. */
export type Announce = (tag: string) => void;

const supportedDeviceOf = ({ id }: Device) => entityCache.devicePluginByDeviceId.get(id)?.supportedDevice;

/** What the camera's plug-in says about address and password; nothing when there is nothing to ask. */
export async function checkCamera(device: Device, announce: Announce): Promise<NamedValue[] | undefined> {
  if (!supportedDeviceOf(device)?.IsCamera) return undefined;
  announce('CheckDataValidationTag');
  const changes = tracker.getCurrent('deviceConfig');
  const { IP = device.config.IP, password, username } = changes;
  // An empty one is none.
  if (!password) tracker.setChange('deviceConfig', omit(changes, ['password']));
  if (!password && IP) return undefined;
  const validate = entityCache.devicePluginByDeviceId.get(device.id)?.plugin?.ValidateSettings;
  return (await callPluginForPromise<NamedValue[]>(validate, IP, password, username)) ?? [];
}

type Edits = Partial<DeviceSettingsValues>;

const saveCustomSettings = (device: Device): Promise<void> =>
  tracker.send(({ custom }) => {
    const save = supportedDeviceOf(device)?.ConfigureUi?.JsSaveFunction;
    return custom && callPluginForPromise(save, { device, changes: custom });
  }, 'custom');

const readCapabilitiesAnew = (deviceId: string) =>
  askBriefly(
    Promise.allSettled(
      getAllConfigs(deviceId).map(({ capabilityId }) => updateCapabilityConfigOnClientSide(capabilityId)),
    ),
  );

async function writeCapabilityConfigs(id: string, edits: Edits): Promise<void> {
  const { capabilityConfigChanges, loggingSwitch } = edits;
  const logging = loggingSwitch !== undefined && { activityLogActive: loggingSwitch };
  const values = { ...capabilityConfigChanges, ...logging };
  if (isEqual(values, {})) return;
  await readCapabilitiesAnew(id);
  const configs = getAllConfigs(id);
  const changed = uniq(
    Object.entries(values).flatMap(([name, value]) => setCapabilityConfig(configs, { name, value })),
  );
  if (changed.length === 0) return;
  const results = await updateCapabilityConfigsOnServer(changed);
  if (results.length < changed.length) throw new Error('The unit did not save all settings of a device');
}

/** The record with all edits that it can hold. */
function changedRecord(device: Device, edits: Edits): Device {
  const { name, typeCategory, type, location, tagChanges, deviceConfig } = edits;
  const copy = cloneDeep(device);
  if (name !== undefined) copy.config.name = name;
  if (isVrcc(device)) return copy;
  const tags = { ...omitBy({ typeCategory, type }, isUndefined), ...tagChanges };
  if (!isEqual(tags, {})) copy.tags ??= {};
  for (const [tag, value] of Object.entries(tags)) updateDeviceTag(copy, tag, value);
  if (location !== undefined) copy.location = `/location/${location}`;
  const { password, ...config } = deviceConfig ?? {};
  Object.assign(copy.config, config);
  // Sent once, never stored.
  if (password) copy.volatile = { password };
  return copy;
}

async function writeRecord(id: string, edits: Edits): Promise<void> {
  const told = await askBriefly(getDevice(id));
  if (told) addOrUpdateDevice(told);
  const stored = entityCache.devices.get(id);
  const changed = stored && changedRecord(stored, edits);
  if (!changed || isEqual(changed, stored)) return;
  // The event may come before the answer. The cache takes the record from it.
  const updated = waitForDeviceUpdated(id);
  // When the request fails, the wait still runs out, with nobody listening.
  updated.catch(noop);
  await putDevice(changed);
  await updated;
}

/** Saves all edits, one kind after the other. Rejects with the first failure; what was saved before stays saved. */
export async function saveDeviceSettings(device: Device, announce: Announce): Promise<void> {
  announce('AdditionalSettingsSaveMessageTag');
  await saveCustomSettings(device);
  announce('AdditionalSettingsUpdateMessageTag');
  if (tracker.isChanged('location')) await remapHeatingCircuits(device.id, tracker.getDefault('location'));
  announce('SaveCapabilityMessageTag');
  await tracker.send(
    (edits) => writeCapabilityConfigs(device.id, edits),
    'capabilityConfigChanges',
    'loggingSwitch',
  );
  announce('SaveDeviceMessageTag');
  const recordFields = ['name', 'typeCategory', 'type', 'location', 'tagChanges', 'deviceConfig'] as const;
  await tracker.send((edits) => writeRecord(device.id, edits), ...recordFields);
}
