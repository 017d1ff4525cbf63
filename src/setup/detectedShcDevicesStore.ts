import { isEqual } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { getLocalShcStatus } from '../data/transport/accountOperations.ts';
import { phone } from '../phone/phone.ts';

/** What a central unit tells about itself on the local network. */
export interface DetectedShc {
  operationStatus: string;
  serialNumber: string;
  /** Told once its button was pressed. */
  registrationPin?: string;
  /** The host that answered. */
  hostname: string;
  [field: string]: unknown;
}

const searchTarget = 'urn:schemas-upnp-org:device:Basic:1';
const { SHCQ_STATUS, SHORT_TIMEOUT } = staticConfig.generalStatic;

/** "http://192.168.1.20:49000/desc.xml" gives "192.168.1.20/". Any device may answer, with any text. */
function hostOf(location: unknown): string | undefined {
  const host = /^[^/]*\/\/([\w.-]+)(?:[:/]|$)/.exec(String(location))?.[1];
  return host && `${host}/`;
}

function isWaitingShc(status: any): status is DetectedShc {
  return (
    typeof status?.serialNumber === 'string' &&
    [SHCQ_STATUS.UPDATING, SHCQ_STATUS.REGISTERING].includes(status.operationStatus)
  );
}

/** Central units on the local network that are updating or wait to be registered. */
export class DetectedShcDevicesStore extends Store<{ detectedShcDevices: DetectedShc[] }> {
  #repetition: ReturnType<typeof setInterval> | undefined;
  /** Counts the searches that were ended: what they still bring is dropped. */
  #ended = 0;

  constructor() {
    super(() => ({ detectedShcDevices: [] }), actions);
  }

  override reset(): void {
    this.onEndShcPolling();
    entityCache.shcDevices.clear();
    super.reset();
  }

  onDetectShcDevices(): void {
    if (!phone().serviceDiscovery) return;
    clearInterval(this.#repetition);
    const search = () => void this.#search();
    this.#repetition = setInterval(search, SHORT_TIMEOUT);
    search();
  }

  onEndShcPolling(): void {
    clearInterval(this.#repetition);
    this.#ended += 1;
  }

  /** It has found its owner. */
  forget(serialNumber: string): void {
    entityCache.shcDevices.removeAll((shc) => shc.serialNumber === serialNumber);
    this.#publish();
  }

  async #search(): Promise<void> {
    const ended = this.#ended;
    try {
      const answers = (await phone().serviceDiscovery?.search(searchTarget)) ?? [];
      const hosts = new Set(answers.map((answer) => hostOf(answer?.LOCATION)));
      for (const host of hosts) if (host) void this.#ask(host, ended);
    } catch (cause) {
      reportError(new Error('Error calling Service Discovery Plugin', { cause }));
    }
  }

  async #ask(hostname: string, ended: number): Promise<void> {
    const status = await getLocalShcStatus(hostname).catch(() => undefined);
    if (ended !== this.#ended || !isWaitingShc(status)) return;
    entityCache.shcDevices.replaceOrPush(
      { ...status, hostname },
      ({ serialNumber }) => serialNumber === status.serialNumber,
    );
    this.#publish();
  }

  /** A copy: the cache changes its list in place. */
  #publish(): void {
    const detectedShcDevices = [...entityCache.shcDevices.all()];
    if (!isEqual(detectedShcDevices, this.state.detectedShcDevices)) this.setState({ detectedShcDevices });
  }
}
