import { noop } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { changeSlot, currentSlot } from '../../data/domain/accountSlot.ts';
import { untilAnswered } from '../../data/domain/askAgain.ts';
import { actions, systemActions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { log } from '../../log/log.ts';
import type { ErrorRecord } from '../../records/records.ts';
import { type Poll, probeShc, startPoll } from './shcPolls.ts';

interface RestartState {
  /** Between the end of a data load and the next pause. */
  active: boolean;
  /** The central unit's data are being loaded again. */
  checking: boolean;
  isFactoryResetInitiated: boolean;
  polling?: Poll;
}

/** Twice as long as the user is told. */
export const LONGEST_UPDATE = 20 * 60_000;
const FIRST_PROBE = 60_000;
const PROBE_PAUSE = 20_000;

/** Notices that the central unit went away, waits for it, and has its data loaded again. */
export class RestartStore extends Store<RestartState> {
  /** A reload was cut off by another data load, which ends with `initialized`. */
  #reloadStopped = false;

  constructor() {
    super(
      () => ({
        active: false,
        checking: false,
        isFactoryResetInitiated: false,
        polling: undefined,
      }),
      actions,
      systemActions,
    );
  }

  override reset(): void {
    this.state.polling?.cancel();
    this.#reloadStopped = false;
    super.reset();
  }

  expectReturn(within: number = staticConfig.generalStatic.EXTRA_LONG_TIMEOUT): void {
    // Its restart must not cut short the time that a whole update has.
    changeSlot({ unitBackBy: Math.max(currentSlot().unitBackBy ?? 0, Date.now() + within) });
  }

  expectNoReturn(): void {
    changeSlot({ unitBackBy: undefined });
  }

  #startPoll(): void {
    if (this.state.polling) return;
    this.setState({
      polling: startPoll((isCancelled) => this.#probe(isCancelled), FIRST_PROBE, PROBE_PAUSE),
    });
  }

  #endPoll(): void {
    this.state.polling?.cancel();
    this.setState({ polling: undefined });
  }

  async #probe(isCancelled: () => boolean): Promise<void> {
    if (!this.state.active) return this.#endPoll();
    const result = await probeShc();
    // The reload refreshes an expired token; the probes don't.
    if (result !== 'failed' && !isCancelled()) actions.checkShc();
  }

  onInitialized(): void {
    // A reset ends with the next home: its unit's restart must not find the mark.
    this.setState({ active: true, isFactoryResetInitiated: false });
    this.expectNoReturn();
    // Data were just loaded: only a reload of this store's own still needs its poll.
    if (!this.state.checking || this.#reloadStopped) this.#loadedElsewhere();
  }

  onShcDisconnected(error?: ErrorRecord): void {
    log.error('ShcDisconnected', error);
    if (this.state.polling) return;
    const { updating, moving } = getStore('shc').state;
    if (updating || moving) this.expectReturn(LONGEST_UPDATE);
    if (!this.state.isFactoryResetInitiated) actions.changePendingState(false);
    this.#startPoll();
  }

  onCheckShc(): void {
    // A second call would take the place of the one that repeats the reload under way, should that fail.
    if (!this.state.checking) void untilAnswered('home', () => this.#reload(), noop);
  }

  /** Loads the home again. Rejects when that has failed and neither a poll nor another load will repeat it. */
  #reload(): Promise<void> {
    if (!this.state.active || this.state.checking) return Promise.resolve();
    this.setState({ checking: true });
    const current = this.untilReset();
    return new Promise((resolve, reject) => {
      systemActions.updateShcData(
        () => {
          if (current()) this.#reloaded();
          resolve();
        },
        (error) => {
          if (current()) this.#reloadFailed(error);
          if (current() && !this.state.checking && !this.state.polling) {
            // What one step of the load was refused, the next load may not even ask for.
            reject(new Error('The home could not be loaded', { cause: error }));
          } else resolve();
        },
      );
    });
  }

  #reloaded(): void {
    this.#endPoll();
    this.setState({ checking: false, isFactoryResetInitiated: false });
    systemActions.shcConnected();
  }

  #reloadFailed(error?: ErrorRecord): void {
    const { appInBackground, appInitStopped, controllerOffline } = staticConfig.errorCodes;
    if (error?.errorcode === appInBackground) return;
    if (error?.errorcode === appInitStopped) {
      this.#reloadStopped = true;
      // The other load may have ended before this one noticed.
      if (getStore('shc').state.connected) this.#loadedElsewhere();
      return;
    }
    this.setState({ checking: false });
    if (error?.errorcode === controllerOffline) systemActions.shcDisconnected(error);
  }

  #loadedElsewhere(): void {
    this.#reloadStopped = false;
    this.setState({ checking: false });
    this.#endPoll();
  }

  onResetShc(): void {
    this.setState({ isFactoryResetInitiated: true });
  }

  onPause(): void {
    const { isFactoryResetInitiated } = this.state;
    this.reset();
    this.setState({ isFactoryResetInitiated });
  }

  /** A short pause ends without a data load, and nobody else would look after a unit that went away meanwhile. */
  onResume(): void {
    const { initialized, online } = getStore('application').state;
    if (!initialized || !online) return;
    this.setState({ active: true });
    if (!getStore('shc').state.connected) this.#startPoll();
  }
}
