/*
 * Creates whichever of the two default states is missing when a check is requested. On a unit that
 * is not classic, each gets a generated id and is posted at once. On a classic unit a discovery is
 * started, and each suitable find is given to the next missing state. A check counts as running
 * while a discovery or a post is open, and further requests are ignored until then.
 */
import type { TextTag } from '../config/laterTexts.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { isShcClassic } from '../data/domain/currentShc.ts';
import { addDevice } from '../data/domain/deviceOperations.ts';
import { claimProposedState, releaseProposedState } from '../data/domain/proposedStates.ts';
import {
  addVariableActuatorTags,
  createVariableActuator,
  generateValidDeviceId,
  getVariableActuatorDevices,
  isVariableActuatorIdUnique,
} from '../data/domain/variableActuators.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, deviceDetectionActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { log } from '../log/log.ts';
import { getProduct, isProductActive, isSet } from '../plugins/productHelpers.ts';
import type { Device } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';

const {
  ADD_VARIABLE_ACTUATOR_DEVICE_UID,
  EXTRA_LONG_TIMEOUT,
  PRODUCT_TYPE,
  internalStateId,
  internalStates,
} = staticConfig.generalStatic;

/** One of the two states that every home has. */
interface DefaultState {
  readonly deviceName: TextTag;
  /** Under the tag that marks the app's own states. */
  readonly value: string;
  /** Of the device being created. */
  deviceId?: string;
  /**
   * Once true it stays true until a reset, whether the state was found or posted.
   */
  isAdded: boolean;
}

/**
 * Gives new objects at each call, so a post that outlives a reset changes only the old ones.
 */
const defaultStates = (): DefaultState[] => [
  { deviceName: 'HomeAwayStateName', value: internalStates.homeAway, isAdded: false },
  { deviceName: 'VacationStateName', value: internalStates.vacation, isAdded: false },
];

/** Sees to it that the states "home or away" and "vacation" exist. Publishes nothing. */
export class VariableActuatorStore extends Store<object> {
  #states = defaultStates();
  #isChecking = false;
  /** Runs while a discovery of this store's own is awaited: other screens discover states, too. */
  #discovery: ReturnType<typeof setTimeout> | undefined;

  constructor() {
    super(() => ({}), actions);
    // The subscription lasts across resets; finds outside this store's own discovery are dropped
    // in the handler.
    getStore('detectedDevices').subscribe(({ originator, data }) => {
      if (originator === 'deviceDetected') this.#detected((data as { data?: Device } | undefined)?.data);
    });
  }

  override reset(): void {
    clearTimeout(this.#discovery);
    this.#discovery = undefined;
    this.#isChecking = false;
    this.#states = defaultStates();
    super.reset();
  }

  onCheckDefaultVariableActuators(): void {
    log.info('Checking default Variable Actuators');
    const product = getProduct(PRODUCT_TYPE.VARIABLE_ACTUATOR);
    // These returns come before the flag is set, so a product that is absent or inactive does not
    // block a later check.
    if (!isSet(product?.provisioned) || !isProductActive(product) || this.#isChecking) return;
    this.#isChecking = true;
    const missing = this.#findMissing();
    if (!isShcClassic()) {
      for (const state of missing)
        void this.#create(state, generateValidDeviceId(isVariableActuatorIdUnique));
    } else if (missing.length) {
      // The timer must be set before the discovery starts, since a find is ignored while there is
      // none.
      this.#awaitDetection();
      deviceDetectionActions.startDeviceDiscovery(ADD_VARIABLE_ACTUATOR_DEVICE_UID);
    }
    // Frees the flag at once if nothing was missing. Otherwise the timer, or the ids that the
    // creations have already set, keep it true.
    this.#settle();
  }

  /** Those that neither exist nor are being created. */
  #findMissing(): DefaultState[] {
    const present = new Set(getVariableActuatorDevices().map(({ tags }) => tags?.[internalStateId]));
    for (const state of this.#states) state.isAdded ||= present.has(state.value);
    return this.#states.filter(({ isAdded, deviceId }) => !isAdded && !deviceId);
  }

  #awaitDetection(): void {
    clearTimeout(this.#discovery);
    // If the time runs out, states without a find stay missing until another check.
    this.#discovery = setTimeout(() => this.#endDiscovery(), EXTRA_LONG_TIMEOUT);
  }

  #endDiscovery(): void {
    clearTimeout(this.#discovery);
    this.#discovery = undefined;
    deviceDetectionActions.endDeviceDiscovery();
    this.#settle();
  }

  #detected(device: Device | undefined): void {
    if (!this.#discovery || device?.product !== PRODUCT_TYPE.VARIABLE_ACTUATOR) return;
    // The same device may be reported again while its post is pending and it is not yet in the
    // cache, so the ids in use are compared too.
    if (entityCache.devices.has(device.id) || this.#states.some(({ deviceId }) => deviceId === device.id))
      return;
    // Each new find restarts the full waiting time, even if no state is left for it.
    this.#awaitDetection();
    const [state] = this.#findMissing();
    // If the claim is refused, the state stays missing and can take a later find.
    if (state && claimProposedState(device.id)) void this.#create(state, device.id);
  }

  async #create(state: DefaultState, id: string): Promise<void> {
    // Taken before the wait, so that a reset in the meantime can be noticed afterwards.
    const current = this.untilReset();
    const name = coreLocalise(state.deviceName);
    const device = createVariableActuator(id, name);
    addVariableActuatorTags(device, { [internalStateId]: state.value });
    // Set before the first await, so that a find arriving during the post goes to the other state
    // and a repeat is recognised.
    state.deviceId = id;
    log.info(`Variable Actuator "${name}" missing. Creating now with id ${id}`);
    try {
      await addDevice(device);
      state.isAdded = true;
    } catch (error) {
      log.warn(`The state "${name}" could not be created`, error);
      // Without an id the state counts as missing again, and releasing the claim frees this id.
      state.deviceId = undefined;
      releaseProposedState(id);
    }
    // After a reset the timer and the flag belong to the new session, which an old answer must not
    // end or unlock.
    if (!current()) return;
    if (this.#discovery && this.#states.every(({ isAdded }) => isAdded)) this.#endDiscovery();
    this.#settle();
  }

  /** Lets the next check run once nothing of this one is under way. */
  #settle(): void {
    // With the id "one" and isAdded false, a post is pending and the check goes on. Success sets
    // isAdded and failure clears the id, so either one ends that state's part.
    this.#isChecking =
      Boolean(this.#discovery) || this.#states.some(({ deviceId, isAdded }) => deviceId && !isAdded);
  }
}
