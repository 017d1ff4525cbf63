import type { PluginRecord } from '../../records/pluginRecord.ts';
import type { Device, StateMap } from '../../records/records.ts';
import { isShc } from '../domain/shcDeviceHelpers.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from '../stores/actionSets.ts';
import { Store } from '../stores/store.ts';
import { noteReport } from './stateReports.ts';

interface DevicesState {
  plugins: PluginRecord[];
  /** By id. Without the central unit until the first change of a device: rely on neither. */
  devices: Record<string, Device>;
  /** By device id. The same map for good: one event must not cost a copy of the whole home. */
  states: Record<string, StateMap>;
}

/** The devices, their states and the plug-ins that serve them. */
export class DevicePluginStore extends Store<DevicesState> {
  constructor() {
    super(() => ({ plugins: [], devices: {}, states: {} }), systemActions);
  }

  override reset(): void {
    entityCache.plugins.clear();
    entityCache.deviceConfigs.clear();
    entityCache.devices.unload();
    super.reset();
  }

  #publishDevices(): void {
    this.setState({ devices: { ...entityCache.devices.value() } });
  }

  onInitialized(): void {
    const devices = Object.entries(entityCache.devices.value()).filter(([, device]) => !isShc(device));
    this.setState({
      plugins: entityCache.plugins.filter(({ type }) => type === 'device'),
      devices: Object.fromEntries(devices),
      states: entityCache.deviceConfigs.value(),
    });
  }

  /** Follows every installation in the background: the plug-ins of devices that nobody has yet come only then. */
  onRefreshProducts(): void {
    this.setState({ plugins: entityCache.plugins.filter(({ type }) => type === 'device') });
  }

  onAddDevicePlugin(plugin: PluginRecord): void {
    entityCache.plugins.replaceOrPush(plugin, ({ id }) => id === plugin.id);
    this.onRefreshProducts();
  }

  onAddOrUpdateDevice(device: Device): void {
    entityCache.devices.define(device.id, device);
    this.#publishDevices();
  }

  onRemoveDevice(deviceId: string): void {
    void entityCache.devices.undefine(deviceId);
    void entityCache.devicePluginByDeviceId.undefine(deviceId);
    this.#publishDevices();
  }

  onUpdateDeviceState(deviceId: string, change: StateMap): void {
    noteReport(deviceId, change);
    entityCache.deviceConfigs.define(deviceId, { ...entityCache.deviceConfigs.get(deviceId), ...change });
    this.setState({ states: entityCache.deviceConfigs.value() });
  }

  onSetDeviceStates(states: { id: string; state: StateMap }[]): void {
    entityCache.deviceConfigs.set(Object.fromEntries(states.map(({ id, state }) => [id, state])));
    this.setState({ states: entityCache.deviceConfigs.value() });
  }
}
