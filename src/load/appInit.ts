import { staticConfig } from '../config/staticConfig.ts';
import { resetQueue } from '../data/events/eventSequencer.ts';
import { openConnection } from '../data/events/webSocketConnection.ts';
import { expectNewStates } from '../data/homeStores/capabilityState.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { inTime } from '../data/storage/inTime.ts';
import { actions, loadActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { log } from '../log/log.ts';
import { isAppOutdated } from '../pluginApi/pluginInstaller.ts';
import type { ErrorRecord } from '../records/records.ts';
import { isMobile } from '../signIn/environmentChecks.ts';
import { renewToken } from '../signIn/signInEnd.ts';
import { readRightsAnew } from '../signIn/userHelpers.ts';
import { homeNotLoaded } from './catchUp.ts';
import { handleVersionMismatchError, isSpecialError, isVersionMismatch } from './errorHandlers.ts';
import { HomeLoad } from './homeLoad.ts';
import { hasCode, LoadGate } from './loadGate.ts';
import { showLoginError, showRequiredAppUpdate } from './startupChecks.ts';

const { serviceTimeout, userHasNoShc } = staticConfig.errorCodes;

/**
 * Loads the home of the signed-in account: at a start, after a long pause and when the central unit came back.
 * The application store holds one object, and replaces it when a new load must begin while one runs.
 */
export class AppInit {
  initStarted = false;
  initFailed = false;
  readonly #gate = new LoadGate();
  readonly #home = new HomeLoad(this.#gate);

  isInitStarted(): boolean {
    return this.initStarted;
  }

  get isDifferentUser(): boolean {
    return this.#home.isDifferentUser;
  }

  setIsDifferentUser(isDifferentUser: boolean): void {
    this.#home.isDifferentUser = isDifferentUser;
  }

  /** Final: the object does nothing any more. */
  stopInit(reason: string): void {
    this.#gate.close(reason);
  }

  /** At a start. Completes with the outcome; fails only when the object was stopped or the app is in the background. */
  async initializeAppData(isRetry = false): Promise<unknown> {
    this.#begin('initializeAppData');
    loadActions.resetCompletedTasks();
    this.initStarted = true;
    if (isRetry) log.warn('Retrying init flow');
    else log.info('Starting init flow');
    return this.#withValidToken(() => this.#load(false).catch(this.#orElse(this.#startFailed)));
  }

  /** After a pause; after a short one only the event stream is opened again. */
  async reinitializeAppData(isFull: boolean): Promise<unknown> {
    this.#begin('reinitializeAppData');
    return this.#withValidToken(() => (isFull ? this.#resume() : openConnection()));
  }

  async #resume(): Promise<unknown> {
    this.initStarted = true;
    log.info('Starting reinit (resume) flow');
    getStore('capabilityState').reset();
    expectNewStates();
    actions.statesLoaded(false);
    loadActions.resetCompletedTasks();
    resetQueue();
    return this.#load(true).catch(this.#orElse(this.#resumeFailed));
  }

  /** After the central unit came back. Fails with the load's error. `catchUp` waits for a part that is still that of before. */
  async updateShcData(): Promise<void> {
    this.#begin('updateShcData');
    loadActions.resetCompletedTasks();
    this.initStarted = true;
    log.info('Starting updateShcData init flow');
    try {
      await this.#load(false);
    } catch (error) {
      await this.#gate.run('updateShcDataError', () => this.#markFailed(), error);
      homeNotLoaded();
      throw error;
    }
  }

  #begin(form: string): void {
    this.#gate.open(form);
    this.initFailed = false;
  }

  #load(forceTermsCheck: boolean): Promise<void> {
    return this.#home.run(forceTermsCheck, () => (this.initStarted = false));
  }

  /** Tested once per load: with the phone's clock ahead a fresh token looks expired too. */
  #withValidToken<T>(run: () => T | Promise<T>): Promise<T | undefined> {
    return Credentials.isExpired ? this.#refreshToken(run) : Promise.resolve(run());
  }

  /**
   * Where a new token is refused the user is signed out. With the server out of reach `run` meets the same failure, and what the
   * phone knows need not wait until that is certain.
   */
  async #refreshToken<T>(run: () => T | Promise<T>): Promise<T | undefined> {
    const outcome = await inTime(renewToken(), 'sign-in server').catch(() => 'unreachable');
    // The app may have been put away meanwhile.
    if (outcome !== 'refused') return this.#gate.run('refreshToken', run);
    if (!this.#gate.isClosed) actions.logout();
    return undefined;
  }

  // Failures

  #markFailed(): void {
    this.initStarted = false;
    this.initFailed = true;
  }

  /** Nothing is shown of a load that was stopped, or cut off by a pause. */
  #orElse = (handle: (error: unknown) => unknown) => (error: unknown) =>
    this.#gate.run('failure', () => handle(error), error).catch((refusal: unknown) => refusal);

  #startFailed = async (error: unknown): Promise<unknown> => {
    this.#markFailed();
    log.error('Startup failed', error);
    // There may be an alarm.
    if (!this.#gate.isHomeShown) this.#home.loadMessagesAlone();
    if (isSpecialError(error)) {
      // Only the owner is offered a new unit in place of one that is dead.
      if (entityCache.relationships.length() === 0) void readRightsAnew();
      loadActions.error(error);
      actions.changePendingState(false);
      return error;
    }
    // A pause has closed the event stream, and the notice of that would lie over the takeover for good.
    openConnection();
    // The user has been told, and is led out of the home.
    if (hasCode(error, userHasNoShc)) return error;
    if (isVersionMismatch(error)) await handleVersionMismatchError();
    else if (isMobile() && isAppOutdated(error as ErrorRecord)) showRequiredAppUpdate();
    else {
      showLoginError(error);
      loadActions.error(error);
    }
    return error;
  };

  /** The whole load once more, as at a start: "/loading" shows it, and repeats it while the unit is offline. */
  #resumeFailed = (error: unknown): Promise<unknown> => {
    const restart = () => {
      actions.deinitialize();
      return this.initializeAppData(true);
    };
    log.warn('Reinit failed, retrying init flow', error);
    return hasCode(error, serviceTimeout) && Credentials.isExpired ? this.#refreshToken(restart) : restart();
  };
}
