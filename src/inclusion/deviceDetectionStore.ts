import { cloneDeep } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { getDeviceUid } from '../data/domain/deviceHelpers.ts';
import { activateDeviceDiscovery, deactivateDeviceDiscovery } from '../data/domain/deviceOperations.ts';
import { getDeviceTypeFromDeviceUid } from '../data/domain/validationHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import {
  deviceDetectionActions,
  errorActions,
  pluginActions,
  socketActions,
} from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { log } from '../log/log.ts';
import { doesDeviceBelongToPlugin } from '../plugins/supportedDeviceHelpers.ts';
import type { Device } from '../records/records.ts';

/** A "devicefound" event; its `data` is the device as the central unit proposes it. */
export interface DetectedDevice {
  data: Device;
  [member: string]: any;
}

interface Memory {
  devices: DetectedDevice[];
  /** Results that their plug-in marks as virtual: never listed for the user. */
  virtualDevices: DetectedDevice[];
  /** A copy: the pages of the inclusion write into it. */
  selectedDevice?: DetectedDevice;
  manualInclusion: boolean;
  included: boolean;
  deviceCapabilities: { id: string; savedOnClient: boolean }[];
  deviceDiscoveryFailureList: { deviceType?: string; manufacturer?: string; failureCode?: unknown }[];
  isDiscoveryModeActive: boolean;
  detectionProductFilter?: string | false;
}

const emptyMemory = (): Memory => ({
  devices: [],
  virtualDevices: [],
  manualInclusion: false,
  included: false,
  deviceCapabilities: [],
  deviceDiscoveryFailureList: [],
  isDiscoveryModeActive: false,
});

/** What listeners hear. */
export interface DetectionEvent {
  data?: unknown;
  originator: string;
}

/** What discovery found, and the one device that is being included. */
export class DeviceDetectionStore extends Store<Partial<DetectionEvent>> {
  /** Empty, so that nobody follows it: whoever has heard an event asks the methods. */
  declare readonly state: {};
  #memory = emptyMemory();
  #forgetTimer: ReturnType<typeof setTimeout> | undefined;
  #renewalTimer: ReturnType<typeof setTimeout> | undefined;
  #begun = 0;
  /** What was asked for last: answers of the unit may come after the user has changed their mind. */
  #isDiscoveryWanted = false;

  constructor() {
    super(() => ({}), deviceDetectionActions, pluginActions, errorActions, socketActions);
  }

  override reset(): void {
    clearTimeout(this.#forgetTimer);
    clearTimeout(this.#renewalTimer);
    this.#isDiscoveryWanted = false;
    this.#memory = emptyMemory();
    super.reset();
  }

  #tell(originator: string, data?: unknown): void {
    this.notify({ data, originator });
  }

  /** The store's own list: whoever sorts it works on a copy. */
  getDevices(): DetectedDevice[] {
    return this.#memory.devices;
  }

  /** Those that a plug-in can include, the newest first. */
  getValidDevices(): DetectedDevice[] {
    const hasPlugin = ({ data }: DetectedDevice) =>
      entityCache.devicePluginByUid.get(getDeviceUid(data))?.plugin !== undefined;
    return this.#memory.devices.filter(hasPlugin).toReversed();
  }

  /** The oldest come first. */
  getFilteredDevices(pluginId: string, deviceUid?: string): DetectedDevice[] {
    const type = deviceUid && getDeviceTypeFromDeviceUid(deviceUid);
    return this.#memory.devices.filter(
      ({ data }) => doesDeviceBelongToPlugin(data, pluginId) && (!type || data.type === type),
    );
  }

  getDeviceData(entry: DetectedDevice | undefined): Device | undefined {
    return entry?.data;
  }

  getDeviceId(entry: DetectedDevice | undefined): string | undefined {
    return entry?.data?.id;
  }

  getDeviceSerialNumber(entry: DetectedDevice | undefined): string | undefined {
    return entry?.data?.serialNumber;
  }

  getDeviceProtocol(entry: DetectedDevice | undefined): string {
    return entry?.data?.config?.protocolId ?? '';
  }

  getSelectedDevice(): DetectedDevice | undefined {
    return this.#memory.selectedDevice;
  }

  getSelectedDeviceData(): Device | undefined {
    return this.#memory.selectedDevice?.data;
  }

  getSelectedDeviceUid(): string | undefined {
    return getDeviceUid(this.getSelectedDeviceData());
  }

  /** Of this app: others may search, too. */
  isSearching(): boolean {
    return this.#isDiscoveryWanted;
  }

  isManualInclusion(): boolean {
    return this.#memory.manualInclusion;
  }

  getDeviceDiscoveryFailureList(): Memory['deviceDiscoveryFailureList'] {
    return this.#memory.deviceDiscoveryFailureList;
  }

  addDeviceDiscoveryFailure(deviceType?: string, manufacturer?: string, failureCode?: unknown): void {
    this.#memory.deviceDiscoveryFailureList.push({ deviceType, manufacturer, failureCode });
  }

  onDeviceDetected(entry: DetectedDevice): void {
    const serialNumber = this.getDeviceSerialNumber(entry);
    if (!serialNumber) return;
    const { devices, virtualDevices } = this.#memory;
    const known = devices.findLastIndex(({ data }) => data.serialNumber === serialNumber);
    if (known >= 0) devices[known] = entry;
    else (this.isVirtualDeviceDiscovery(entry) ? virtualDevices : devices).push(entry);
    // Somebody else's search has found it.
    if (!this.#isDiscoveryWanted) this.#forgetLater();
    this.#tell('deviceDetected', entry);
  }

  isVirtualDeviceDiscovery({ data }: DetectedDevice): boolean {
    const entry = entityCache.devicePluginByUid.get(getDeviceUid(data));
    const key =
      entry?.supportedDevice?.PreDetection?.SkipListOfDevicesIfConfigNameEmpty ??
      entry?.plugin?.PreDetection?.SkipListOfDevicesIfConfigNameEmpty;
    return key !== undefined && data.config[key] === -1;
  }

  /** Forgets what the unit has told of a device that was chosen before and not added. */
  #select(entry: DetectedDevice): void {
    this.onResetInclusion();
    this.#memory.selectedDevice = cloneDeep(entry);
  }

  onDeviceSelected(entry: DetectedDevice): void {
    const found = this.#memory.devices.findLast(({ data }) => data.id === entry.data.id);
    if (found) this.#select(found);
    else if (!this.#memory.selectedDevice) {
      log.error('Error: Device not found in detected devices: ', this.#memory.devices);
    }
    this.#tell('deviceSelected', this.#memory.selectedDevice);
  }

  /** For pages of a plug-in, which choose in the user's place. Gives the UID of the chosen device. */
  autoSelectDevice(pluginId: string, entry?: DetectedDevice, isVirtual = true): string | false {
    const candidates = isVirtual ? this.#memory.virtualDevices : [entry ?? []].flat();
    const found = candidates.find(({ data }) => doesDeviceBelongToPlugin(data, pluginId));
    if (!found) return false;
    this.#select(found);
    this.#memory.manualInclusion = true;
    return getDeviceUid(found.data);
  }

  onDeviceReady(deviceId: string): void {
    this.#included(deviceId, 'deviceReady');
  }

  onHalvexDeviceReady(deviceId: string): void {
    this.#included(deviceId, 'halvexDeviceReady');
  }

  #included(deviceId: string, originator: string): void {
    const { selectedDevice } = this.#memory;
    if (!selectedDevice || selectedDevice.data.id !== deviceId) return;
    this.#memory.included = true;
    this.checkIfDeviceAndCapabilitiesReady();
    this.#tell(originator, selectedDevice);
  }

  onDeviceInclusionFailed(): void {
    this.#tell('deviceInclusionFailed', this.#memory.selectedDevice);
  }

  onDevicePinInclusionFailed(): void {
    this.#tell('devicePinInclusionFailed', this.#memory.selectedDevice);
  }

  onDeviceConfigSaveMessageReceived(deviceId: string, capabilityIds: string[]): void {
    if (this.#memory.selectedDevice?.data.id !== deviceId) return;
    this.#memory.deviceCapabilities = capabilityIds.map((id) => ({ id, savedOnClient: false }));
  }

  onDeviceCapabilityReady(capabilityId: string): void {
    const capability = this.#memory.deviceCapabilities.find(({ id }) => id === capabilityId);
    if (!this.#memory.selectedDevice || !capability) return;
    capability.savedOnClient = true;
    this.checkIfDeviceAndCapabilitiesReady();
  }

  /** The device counts as included once the unit has saved it with all its capabilities. */
  checkIfDeviceAndCapabilitiesReady(): boolean {
    const { deviceCapabilities, selectedDevice, included } = this.#memory;
    if (!selectedDevice || !deviceCapabilities.length) return false;
    if (deviceCapabilities.some(({ savedOnClient }) => !savedOnClient)) return false;
    if (included) this.#tell('deviceAndCapabilitiesReady', selectedDevice);
    return included;
  }

  /** Also what a plug-in's page chooses: it would take the device for the next one, and write over its settings. */
  onRemoveDetectedDevice(deviceId: string): void {
    const isOther = ({ data }: DetectedDevice) => data.id !== deviceId;
    const { devices, virtualDevices } = this.#memory;
    this.#memory.devices = devices.filter(isOther);
    this.#memory.virtualDevices = virtualDevices.filter(isOther);
  }

  /** Sets the mark again: the event of a former end may have taken it away after the answer to this start. */
  onDeviceDiscoveryStarted(): void {
    if (this.#isDiscoveryWanted) this.#memory.isDiscoveryModeActive = true;
    this.#tell('deviceDiscoveryStarted');
  }

  /** Whoever leaves a search ends those of all. Late news of a former end are followed by those of the new start. */
  onDeviceDiscoveryEnded(): void {
    this.#memory.isDiscoveryModeActive = false;
    this.#tell('deviceDiscoveryEnded');
    clearTimeout(this.#renewalTimer);
    this.#renewalTimer = setTimeout(() => {
      if (!this.#memory.isDiscoveryModeActive) this.#renew();
    }, 1000);
  }

  /** The unit tells each find once, unless it begins to search again. */
  onEventsMissed(): void {
    this.#renew();
  }

  #renew(): void {
    const isOver = Date.now() - this.#begun >= staticConfig.generalStatic.EXTRA_LONG_TIMEOUT;
    if (!this.#isDiscoveryWanted || isOver) return;
    this.#activate();
    this.#tell('deviceDiscoveryRenewed');
  }

  onStartDeviceDiscovery(filter?: string | false): void {
    clearTimeout(this.#forgetTimer);
    this.#isDiscoveryWanted = true;
    this.#begun = Date.now();
    if (filter !== this.#memory.detectionProductFilter) {
      this.onResetInclusion(true);
      this.#memory.detectionProductFilter = filter;
    }
    this.#activate();
  }

  #activate(): void {
    const current = this.untilReset();
    activateDeviceDiscovery(this.#memory.detectionProductFilter || undefined).then(
      () => {
        if (!current()) return;
        this.#memory.isDiscoveryModeActive = true;
        if (!this.#isDiscoveryWanted) this.#deactivate();
      },
      (error: unknown) => {
        log.warn('The discovery could not be started', error);
        // Only the answer may have got lost: the event has told that the search runs.
        const isRunning = this.#memory.isDiscoveryModeActive;
        if (current() && this.#isDiscoveryWanted && !isRunning) this.#tell('deviceDiscoveryRefused');
      },
    );
  }

  /** The results stay for a while, so that a page opened again shows them at once. */
  onEndDeviceDiscovery(): void {
    this.#isDiscoveryWanted = false;
    this.#forgetLater();
    if (this.#memory.isDiscoveryModeActive) this.#deactivate();
  }

  #forgetLater(): void {
    clearTimeout(this.#forgetTimer);
    const { EXTRA_LONG_TIMEOUT } = staticConfig.generalStatic;
    // Not what the unit has told of the device that is being added.
    this.#forgetTimer = setTimeout(() => this.#forgetFinds(), EXTRA_LONG_TIMEOUT);
  }

  #deactivate(): void {
    deactivateDeviceDiscovery().then(
      () => {
        if (!this.#isDiscoveryWanted) this.#memory.isDiscoveryModeActive = false;
      },
      (error: unknown) => log.warn('The discovery could not be ended', error),
    );
  }

  onResetInclusion(forgetDetected = false): void {
    Object.assign(this.#memory, { included: false, deviceCapabilities: [] });
    if (forgetDetected) this.#forgetFinds();
  }

  #forgetFinds(): void {
    log.info('Reset Detected Devices list');
    Object.assign(this.#memory, { devices: [], virtualDevices: [] });
  }

  onClearDeviceDiscoveryFailureList(): void {
    this.#memory.deviceDiscoveryFailureList = [];
  }

  onDeviceInclusionFinished(deviceId = this.#memory.selectedDevice?.data.id): void {
    if (deviceId) this.onRemoveDetectedDevice(deviceId);
    this.onResetInclusion();
    Object.assign(this.#memory, { manualInclusion: false, selectedDevice: undefined, virtualDevices: [] });
  }

  onManualInclusionStarted(): void {
    this.#memory.manualInclusion = true;
  }

  onManualInclusionAborted(): void {
    this.#memory.manualInclusion = false;
  }

  onLocationSelected(locationId: string): void {
    const device = this.#memory.selectedDevice?.data;
    if (device && locationId) device.location = `/location/${locationId}`;
  }

  onTypeAndTypeCategorySelected(type: string, typeCategory: string): void {
    const device = this.#memory.selectedDevice?.data;
    if (device && type && typeCategory) device.tags = { ...device.tags, typeCategory, type };
  }

  onDeviceNameAdded(name: string): void {
    const device = this.#memory.selectedDevice?.data;
    if (device) device.config = { ...device.config, name };
  }

  onDeviceTagAdded(tags: Record<string, unknown>): void {
    const device = this.#memory.selectedDevice?.data;
    if (device) device.tags = { ...device.tags, ...tags };
  }

  onDiscardDetectedDevices(product: string): void {
    this.#memory.devices = this.#memory.devices.filter(({ data }) => data.product !== product);
  }

  onDeviceConfigChangedByPlugin(change: Partial<Pick<Device, 'config' | 'volatile' | 'tags'>>): void {
    const device = this.#memory.selectedDevice?.data;
    if (!device) return;
    for (const member of ['config', 'volatile', 'tags'] as const) {
      if (change[member]) device[member] = { ...device[member], ...change[member] };
    }
  }

  onDeviceDiscoveryFailure(failureCode: unknown, deviceType?: string, manufacturer?: string): void {
    // Of somebody else's search.
    if (!this.#isDiscoveryWanted) return;
    this.addDeviceDiscoveryFailure(deviceType, manufacturer, failureCode);
    this.#tell('deviceDiscoveryFailure', { failureCode, deviceType, manufacturer });
  }
}
