import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { getLocalShcAvailableWifiNetworks } from '../data/transport/accountOperations.ts';
import type { DetectedShc } from './detectedShcDevicesStore.ts';

interface FtuState {
  /** As the unit tells them through its own Wi-Fi. */
  detectedWifiNetworks: unknown[];
  registrationPin?: string;
  registrationSerialNumber?: string;
  /** Of the last registration that failed. */
  errorMessage?: string;
  invalidPin: boolean;
  invalidSerialNumber: boolean;
  /** The kind of unit that the user has chosen. */
  selectedShc?: string;
}

const { SHC_URL, SHORT_TIMEOUT } = staticConfig.generalStatic;
const noMarks = { errorMessage: undefined, invalidPin: false, invalidSerialNumber: false };

/** The first set-up under way: which unit, and with what it is registered. */
export class FtuStore extends Store<FtuState> {
  #nextPoll: ReturnType<typeof setTimeout> | undefined;
  /** Changes with each start and end: an answer to an earlier poll is nobody's any more. */
  #poll = 0;
  /**
   * PINs by serial number. A unit tells its PIN for some minutes after each press of its button: what was tried once is
   * not tried again by itself until then.
   */
  readonly #takenOver = new Map<string, string>();

  constructor() {
    super(
      () => ({
        detectedWifiNetworks: [],
        registrationPin: undefined,
        registrationSerialNumber: undefined,
        selectedShc: undefined,
        ...noMarks,
      }),
      actions,
    );
  }

  override reset(): void {
    this.onEndWifiNetworksPolling();
    this.#takenOver.clear();
    entityCache.wifiNetworks.clear();
    super.reset();
  }

  onSelectShc(selectedShc: string): void {
    this.#takenOver.clear();
    this.setState({ selectedShc });
  }

  onSetRegistrationData(registrationPin?: string, registrationSerialNumber?: string): void {
    this.setState({ registrationPin, registrationSerialNumber, ...noMarks });
  }

  onResetRegistrationData(): void {
    this.#takenOver.clear();
    this.onSetRegistrationData();
  }

  onSetInvalidRegistrationData(
    invalidPin: boolean,
    invalidSerialNumber: boolean,
    errorMessage?: string,
  ): void {
    this.setState({ invalidPin, invalidSerialNumber, errorMessage });
  }

  /** The user begins to look for the unit once more: a button that is still pressed counts again. */
  forgetTakenOver(): void {
    this.#takenOver.clear();
  }

  /** Whether one of the units has offered its PIN: its numbers are the registration data then. */
  takeOver(units: DetectedShc[]): boolean {
    for (const { serialNumber, registrationPin } of units) {
      if (!registrationPin) this.#takenOver.delete(serialNumber);
      else if (this.#takenOver.get(serialNumber) !== registrationPin) {
        this.#takenOver.set(serialNumber, registrationPin);
        actions.setRegistrationData(registrationPin, serialNumber);
        return true;
      }
    }
    return false;
  }

  /** The registration data come from the unit itself, whatever was chosen before. */
  get isTakenOver(): boolean {
    const { registrationSerialNumber, registrationPin } = this.state;
    return (
      registrationPin !== undefined && this.#takenOver.get(registrationSerialNumber ?? '') === registrationPin
    );
  }

  onStartWifiNetworksPolling(): void {
    this.onEndWifiNetworksPolling();
    void this.#pollWifiNetworks(this.#poll);
  }

  onEndWifiNetworksPolling(): void {
    clearTimeout(this.#nextPoll);
    this.#poll += 1;
  }

  async #pollWifiNetworks(poll: number): Promise<void> {
    const networks = await getLocalShcAvailableWifiNetworks(SHC_URL).catch(() => undefined);
    if (poll !== this.#poll) return;
    if (Array.isArray(networks)) {
      entityCache.wifiNetworks.set(networks);
      this.setState({ detectedWifiNetworks: networks });
    } else this.#nextPoll = setTimeout(() => void this.#pollWifiNetworks(poll), SHORT_TIMEOUT);
  }
}
