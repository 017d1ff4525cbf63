import { refreshCategoryOptions } from '../../categories/categoryOptionDefaults.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from '../../data/domain/capabilityHelpers.ts';
import { isShcClassic } from '../../data/domain/currentShc.ts';
import { addDevice } from '../../data/domain/deviceOperations.ts';
import { claimProposedState } from '../../data/domain/proposedStates.ts';
import { getScenariosByDeviceId } from '../../data/domain/scenarioQueries.ts';
import {
  createVariableActuator,
  generateValidDeviceId,
  isVariableActuatorIdUnique,
} from '../../data/domain/variableActuators.ts';
import { updateCapabilityStatesForDevice } from '../../data/homeStores/capabilityState.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { actions, deviceDetectionActions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { expiry } from '../../data/transport/promiseUtils.ts';
import { log } from '../../log/log.ts';
import type { Device } from '../../records/records.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';

const { ADD_VARIABLE_ACTUATOR_DEVICE_UID, EXTRA_LONG_TIMEOUT, LONG_TIMEOUT, PRODUCT_TYPE } =
  staticConfig.generalStatic;

/** A device as the unit proposes it. */
interface Found {
  data?: Device;
}

/** The creation of one state device. */
interface Request {
  cancelExpiry: () => void;
  deviceId?: string;
  /** The back end has it, and its states were read. */
  isSaved: boolean;
}

/** A rule can use it. */
const isKnown = (deviceId: string): boolean =>
  entityCache.devices.has(deviceId) &&
  getCapabilityByDeviceIdAndCapabilityType(deviceId, 'BooleanStateActuator') !== undefined;

/**
 * Creates the state device that the protection from mould works with where there is no fan. Publishes its id, or none
 * when there will be no device.
 */
export class MouldProtectionStore extends Store<{ id?: string }> {
  #request: Request | undefined;
  /**
   * Begun last. A pause of the phone may swallow the answer or the news of the device, and its rule may be refused and
   * given up: whoever asks next gets this one, unless a rule has it.
   */
  #latestId: string | undefined;

  constructor() {
    super(() => ({}), actions);
    getStore('detectedDevices').subscribe(({ originator, data }) =>
      this.#onDetection(originator, data as Found | undefined),
    );
    // Also after the whole home was loaded anew: the event for the device may have been lost.
    getStore('capabilities').subscribe(() => this.#publishOnceKnown());
  }

  override reset(): void {
    this.#request?.cancelExpiry();
    this.#request = this.#latestId = undefined;
    this.state = {};
    super.reset();
  }

  /** Whoever asks again meanwhile gets the same device. */
  onAddMouldProtectionState(): void {
    if (this.#request) return;
    if (getScenariosByDeviceId(this.#latestId).length) this.#latestId = undefined;
    const spareId = this.#latestId;
    if (spareId && isKnown(spareId)) return this.#publish(spareId);
    // After a sleep of the phone, `addDevice` first has to find out what came of it.
    const cancelExpiry = expiry(() => this.#fail(), EXTRA_LONG_TIMEOUT, LONG_TIMEOUT);
    this.#request = { cancelExpiry, isSaved: false };
    if (isShcClassic()) deviceDetectionActions.startDeviceDiscovery(ADD_VARIABLE_ACTUATOR_DEVICE_UID);
    else void this.#create(this.#request, spareId ?? generateValidDeviceId(isVariableActuatorIdUnique));
  }

  /** The rule can only be made once the caches hold the device. A pause may swallow what is told of it. */
  #publishOnceKnown(): void {
    const request = this.#request;
    if (!request || (request.deviceId && !request.isSaved)) return;
    const deviceId = request.deviceId ?? this.#latestId;
    if (!deviceId || !isKnown(deviceId)) return;
    if (!request.isSaved && isShcClassic()) deviceDetectionActions.endDeviceDiscovery();
    this.#publish(deviceId);
  }

  /** A classic unit offers states like devices that wait to be found. */
  #onDetection(originator: string | undefined, entry: Found | undefined): void {
    const request = this.#request;
    const device = entry?.data;
    if (!request || !device || !isShcClassic()) return;
    if (originator === 'deviceAndCapabilitiesReady' && device.id === request.deviceId) {
      return this.#publish(device.id);
    }
    // One that is in use already would get another name.
    const isFree = device.product === PRODUCT_TYPE.VARIABLE_ACTUATOR && !entityCache.devices.has(device.id);
    if (request.deviceId || !isFree) return;
    if (originator === 'deviceDetected' && (device.id === this.#latestId || claimProposedState(device.id))) {
      deviceDetectionActions.deviceSelected(entry);
    }
    if (originator === 'deviceSelected') void this.#create(request, device.id);
  }

  async #create(request: Request, deviceId: string): Promise<void> {
    request.deviceId = this.#latestId = deviceId;
    const device = createVariableActuator(deviceId, coreLocalise('MouldAbstractStateName'));
    const isCurrent = () => this.#request === request;
    try {
      await addDevice(device);
      if (!isCurrent()) return;
      refreshCategoryOptions();
      await updateCapabilityStatesForDevice(device);
    } catch (error) {
      log.warn('The state for the protection from mould could not be created', error);
      if (isCurrent()) this.#fail();
      return;
    }
    if (!isCurrent()) return;
    request.isSaved = true;
    if (isShcClassic()) deviceDetectionActions.endDeviceDiscovery();
    this.#publishOnceKnown();
  }

  #fail(): void {
    if (isShcClassic()) deviceDetectionActions.endDeviceDiscovery();
    this.#publish(undefined);
  }

  #publish(id: string | undefined): void {
    this.#request?.cancelExpiry();
    this.#request = undefined;
    this.setState({ id });
  }
}
