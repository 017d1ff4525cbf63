import { cloneDeep, isEqual, noop, omit } from 'es-toolkit';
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

type Field = keyof DeviceSettingsValues;

/** Edits count as saved while their step is under way; a step that fails gives them back. */
async function committing(fields: Field[], step: () => Promise<void>): Promise<void> {
  const former = fields.map((field) => [field, tracker.getDefault(field)] as const);
  try {
    await step();
  } catch (error) {
    Object.assign(tracker.defaultValue, Object.fromEntries(former));
    throw error;
  }
}

function saveCustomSettings(device: Device): Promise<void> {
  return committing(['custom'], async () => {
    let saved: Promise<unknown> | undefined;
    const save = supportedDeviceOf(device)?.ConfigureUi?.JsSaveFunction;
    tracker.save('custom', (changes) => {
      saved = callPluginForPromise(save, { device, changes });
    });
    await saved;
  });
}

const readCapabilitiesAnew = (deviceId: string) =>
  askBriefly(
    Promise.allSettled(
      getAllConfigs(deviceId).map(({ capabilityId }) => updateCapabilityConfigOnClientSide(capabilityId)),
    ),
  );

function saveCapabilityConfig({ id }: Device): Promise<void> {
  return committing(['capabilityConfigChanges', 'loggingSwitch'], async () => {
    if (!tracker.isChanged('capabilityConfigChanges') && !tracker.isChanged('loggingSwitch')) return;
    await readCapabilitiesAnew(id);
    const configs = getAllConfigs(id);
    const changed = new Set<string>();
    const change = (name: string, value: unknown) =>
      setCapabilityConfig(configs, { name, value }).forEach((capabilityId) => changed.add(capabilityId));
    tracker.save('capabilityConfigChanges', (changes) => {
      for (const [name, value] of Object.entries(changes)) change(name, value);
    });
    tracker.save('loggingSwitch', (isOn) => change('activityLogActive', isOn));
    if (changed.size === 0) return;
    const results = await updateCapabilityConfigsOnServer([...changed]);
    if (results.length < changed.size) throw new Error('The unit did not save all settings of a device');
  });
}

/** The record with all edits that it can hold. */
function changedRecord(device: Device): Device {
  const copy = cloneDeep(device);
  tracker.save('name', (name) => (copy.config.name = name));
  if (isVrcc(device)) return copy;
  const setTag = (tag: string, value: unknown) => {
    copy.tags ??= {};
    updateDeviceTag(copy, tag, value);
  };
  tracker.save('typeCategory', (id) => setTag('typeCategory', id));
  tracker.save('type', (id) => setTag('type', id));
  tracker.save('location', (id) => (copy.location = `/location/${id}`));
  tracker.save('tagChanges', (tags) => Object.entries(tags).forEach(([tag, value]) => setTag(tag, value)));
  tracker.save('deviceConfig', ({ password, ...config }) => {
    Object.assign(copy.config, config);
    // Sent once, never stored.
    if (password) copy.volatile = { password };
  });
  return copy;
}

const recordFields: Field[] = ['name', 'typeCategory', 'type', 'location', 'tagChanges', 'deviceConfig'];

function saveRecord({ id }: Device): Promise<void> {
  return committing(recordFields, async () => {
    const told = await askBriefly(getDevice(id));
    if (told) addOrUpdateDevice(told);
    const stored = entityCache.devices.get(id);
    const changed = stored && changedRecord(stored);
    if (!changed || isEqual(changed, stored)) return;
    // The event may come before the answer. The cache takes the record from it.
    const updated = waitForDeviceUpdated(id);
    // When the request fails, the wait still runs out, with nobody listening.
    updated.catch(noop);
    await putDevice(changed);
    await updated;
  });
}

/** Saves all edits, one kind after the other. Rejects with the first failure; what was saved before stays saved. */
export async function saveDeviceSettings(device: Device, announce: Announce): Promise<void> {
  announce('AdditionalSettingsSaveMessageTag');
  await saveCustomSettings(device);
  announce('AdditionalSettingsUpdateMessageTag');
  if (tracker.isChanged('location')) await remapHeatingCircuits(device.id, tracker.getDefault('location'));
  announce('SaveCapabilityMessageTag');
  await saveCapabilityConfig(device);
  announce('SaveDeviceMessageTag');
  await saveRecord(device);
}
