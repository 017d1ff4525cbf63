/*
 * Fills the shared entityCache with a small home for tests. From short samples it derives plug-in
 * records, devices and capabilities, and ids tie them together: a device links to its capabilities
 * by path, and each capability names its device. The uid dictionary and the list of plug-in offers
 * may still describe an earlier home, so they are reset once the new plug-ins and devices are in
 * place.
 */
import { entityCache } from '../data/storage/entityCache.ts';
import { createDevicePluginDictionary, forgetDeviceUids } from '../plugins/devicePluginDictionary.ts';
import type { PluginRecord, SupportedDevice } from '../records/pluginRecord.ts';
import type { CapabilityConfig, Device } from '../records/records.ts';
import { ScenarioCapabilityList } from './offer/scenarioCapabilityList.ts';

interface SampleDevice extends Pick<Device, 'id' | 'config' | 'tags' | 'location'> {
  /** "maker.brand.type.version" */
  uid: string;
  /** Types, with settings if they have some. The first one of "lamp" has the id "lamp-0". */
  capabilities: (string | [type: string, config: CapabilityConfig['config']])[];
}

interface SamplePlugin extends Partial<PluginRecord> {
  id: string;
  SupportedDevices: SupportedDevice[];
}

const capabilitiesOf = ({ id, capabilities }: SampleDevice): CapabilityConfig[] =>
  capabilities.map((each, index) => {
    const [type, config] = typeof each === 'string' ? [each, {}] : each;
    return { id, capabilityId: `${id}-${index}`, device: `/device/${id}`, type, config };
  });

/**
 * The uid "a.b.Sensor.1" gives the product "a.b", the type "Sensor" and the version "1".
 * Everything after the third dot is joined again, so a version "1.0" stays whole.
 */
function deviceOf({ uid, capabilities: _types, ...sample }: SampleDevice): Device {
  const [maker, brand, type, ...version] = uid.split('.');
  return { ...sample, product: `${maker}.${brand}`, type: type!, version: version.join('.') };
}

/** For tests: a home with these plug-ins and devices, and nothing else. */
export function furnish(
  plugins: SamplePlugin[],
  devices: (Omit<SampleDevice, 'config'> & { config?: Device['config'] })[],
): void {
  // A device without a name in its config is called by its id; a given name wins because it is
  // spread last.
  const samples = devices.map((sample): SampleDevice => ({
    ...sample,
    config: { name: sample.id, ...sample.config },
  }));
  const capabilities = samples.flatMap(capabilitiesOf);
  const linksOf = ({ id }: Device) =>
    capabilities.filter((each) => each.id === id).map(({ capabilityId }) => `/capability/${capabilityId}`);
  const installed = plugins.map((plugin) => ({ type: 'device', ...plugin }) as PluginRecord);
  entityCache.plugins.set(installed);
  entityCache.devices.setWith(
    samples.map(deviceOf).map((device) => ({ ...device, capabilities: linksOf(device) })),
    ({ id }) => id,
  );
  void entityCache.capabilityConfigs.set(capabilities);
  forgetDeviceUids();
  createDevicePluginDictionary();
  ScenarioCapabilityList.clearPlugins();
  const entries = installed.flatMap((plugin) =>
    plugin.SupportedDevices!.map((supportedDevice) => [
      supportedDevice.DeviceUid,
      { plugin, supportedDevice },
    ]),
  );
  // Keyed by uid: if two plug-ins support the same uid, the later entry wins.
  entityCache.devicePluginByUid.set(Object.fromEntries(entries));
}
