import { staticConfig } from '../config/staticConfig.ts';
import { configVersionOf, currentSlot } from '../data/domain/accountSlot.ts';
import { resetQueue } from '../data/events/eventSequencer.ts';
import { openConnection } from '../data/events/webSocketConnection.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { clearStoredData } from '../data/storage/storageReset.ts';
import { firstStoragePlace, type StoragePlace } from '../data/storage/userStorageSync.ts';
import { actions, loadActions, systemActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { getUserStorageData } from '../data/transport/dataOperations.ts';
import { type ControllerStatus, getControllerStatus } from '../data/transport/homeOperations.ts';
import { idle } from '../data/transport/promiseUtils.ts';
import { log } from '../log/log.ts';
import { checkSignatures, loadPluginEnvironment } from '../pluginApi/pluginEvaluator.ts';
import { isAppOutdated } from '../pluginApi/pluginInstaller.ts';
import type { ErrorRecord } from '../records/records.ts';
import { isMobile } from '../signIn/environmentChecks.ts';
import { BackgroundLoads } from './backgroundLoads.ts';
import { catchUpWithLoad, homeNotLoaded } from './catchUp.ts';
import {
  handleVersionMismatchError,
  isSpecialError,
  isVersionMismatch,
  renewToken,
} from './errorHandlers.ts';
import { hasCode } from './loadGate.ts';
import { newsForPlugins } from './missedChanges.ts';
import { mendRules } from './ruleMending.ts';
import {
  checkAppVersionMismatch,
  checkConfigMismatch,
  clearVersionSlots,
  findOutdated,
  isUpdateRequired,
  showLoginError,
  showRequiredAppUpdate,
} from './startupChecks.ts';

const { controllerOffline, serviceTimeout, userHasNoShc } = staticConfig.errorCodes;

const offlineRecord: ErrorRecord = { errorcode: controllerOffline, description: 'Controller offline' };

const storageStep = (place: StoragePlace): string => `getUserStorage ${place.join(' ')}`;

const offlineNoticeDelay = 1500;

/**
 * Loads the home of the signed-in account: at a start, after a long pause and when the central unit came back.
 * The application store holds one object, and replaces it when a new load must begin while one runs.
 */
export class AppInit extends BackgroundLoads {
  initStarted = false;
  initStartTime = 0;
  initEndTime = 0;
  /** The version of the home's configuration when the load began. */
  #configVersion: number | undefined;
  #opened: Promise<void> | undefined;

  isInitStarted(): boolean {
    return this.initStarted;
  }

  setIsDifferentUser(isDifferentUser: boolean): void {
    this.isDifferentUser = isDifferentUser;
  }

  // The three forms of the load

  /** Completes with the outcome; fails only when the object was stopped or the app is in the background. */
  async initializeAppData(isRetry = false): Promise<unknown> {
    this.#begin('initializeAppData');
    loadActions.resetCompletedTasks();
    this.initStarted = true;
    if (isRetry) log.warn('Retrying init flow');
    else log.info('Starting init flow');
    return this.#withValidToken(() => this.#start());
  }

  async #start(): Promise<unknown> {
    try {
      return await this.#load(false);
    } catch (error) {
      if (!this.isHomeShown) this.beside('loadOnlyMessages', () => this.loadOnlyMessages());
      return this.#handle(error, [
        ['startupFailure', (failure) => this.startupFailure(failure)],
        [
          'initError',
          (failure) => {
            this.#markFailed();
            log.error('Init error', failure);
            loadActions.error(failure);
            actions.changePendingState(false);
            return failure;
          },
        ],
      ]);
    }
  }

  /** After a short pause only the event stream is opened again. */
  async reinitializeAppData(isFull: boolean): Promise<unknown> {
    this.#begin('reinitializeAppData');
    return this.#withValidToken(() => (isFull ? this.#resume() : openConnection()));
  }

  async #resume(): Promise<unknown> {
    this.initStarted = true;
    log.info('Starting reinit (resume) flow');
    getStore('capabilityState').reset();
    actions.statesLoaded(false);
    loadActions.resetCompletedTasks();
    resetQueue();
    try {
      return await this.#load(true);
    } catch (error) {
      return this.#handle(error, [
        ['checkReinitFail', (failure) => this.checkReinitFail(failure)],
        ['startupFailure', (failure) => this.startupFailure(failure)],
        [
          'reinitError',
          (failure) => {
            this.#markFailed();
            log.error('Reinit failed. SHC might be offline', failure);
            openConnection();
            setTimeout(() => {
              if (!this.initStopped && !this.isAccountGone()) systemActions.shcDisconnected(failure);
            }, offlineNoticeDelay);
            actions.changePendingState(false);
            return failure;
          },
        ],
      ]);
    }
  }

  /** After the central unit came back. Fails with the load's error. */
  async updateShcData(): Promise<void> {
    this.#begin('updateShcData');
    loadActions.resetCompletedTasks();
    this.initStarted = true;
    log.info('Starting updateShcData init flow');
    try {
      await this.#load(false);
    } catch (error) {
      await this.checkBeforeCalling('updateShcDataError', () => this.#markFailed(), error);
      homeNotLoaded();
      throw error;
    }
  }

  #begin(form: string): void {
    this.account = Credentials.accountName;
    this.isHomeShown = false;
    this.forgetEarly();
    this.checkGate(form);
    this.initFailed = false;
  }

  async #load(forceTermsCheck: boolean): Promise<void> {
    const releaseWrites = entityCache.holdWrites();
    const tellPlugins = newsForPlugins();
    try {
      await this.checkBeforeCalling('startingInitFlow', () => this.startingInitFlow());
      await this.checkBeforeCalling('endingInitFlow', () => this.endingInitFlow());
      // The home is drawn first.
      this.fetchStatesEarly();
      await idle();
      await this.afterInitFlow(forceTermsCheck);
    } finally {
      releaseWrites();
    }
    if (this.isAccountGone()) return;
    tellPlugins();
    catchUpWithLoad(this.#configVersion);
    void mendRules();
    // Evaluates the templates for rules ahead: whoever opens a category is offered them.
    void idle().then(() => entityCache.predefinedScenarios.all());
  }

  // The token

  /** Tested once per load: with the phone's clock ahead a fresh token looks expired too. */
  #withValidToken<T>(run: () => T | Promise<T>): Promise<T | undefined> {
    return Credentials.isExpired ? this.refreshToken(run) : Promise.resolve(run());
  }

  /** Where a new token is refused the user is signed out. With the server out of reach `run` meets the same failure. */
  async refreshToken<T>(run: () => T | Promise<T>): Promise<T | undefined> {
    const outcome = await renewToken();
    // The app may have been put away meanwhile.
    if (outcome !== 'refused') return this.checkBeforeCalling('refreshToken', run);
    if (!this.initStopped && !this.isAccountGone()) actions.logout();
    return undefined;
  }

  // Begin and end of the part that the user waits for

  async startingInitFlow(): Promise<void> {
    this.initStartTime = Date.now();
    this.checkAppVersion();
    this.#opened = this.syncDatabase();
    // Ahead of time: the steps that need it ask again, and meet its failure.
    loadPluginEnvironment().catch(() => {});
    // They are checked while the first answers are under way.
    this.#opened.then(() => checkSignatures(entityCache.rawPlugins.all())).catch(() => {});
    await this.checkBeforeCalling('checkControllerStatus', () => this.checkControllerStatus());
    await this.checkBeforeCalling('loadBasicInfo', () => this.loadBasicInfo());
  }

  /** Another version of the app may not understand what this one stored, for any account on the phone. */
  checkAppVersion(): void {
    const { version } = staticConfig.constants;
    if (!checkAppVersionMismatch(version)) return;
    log.warn('[App] Application version changed, clearing the cache of all users...');
    for (const account of Object.keys(entityCache.slots.get() ?? {})) void entityCache.destroy(account);
    clearVersionSlots();
    entityCache.appVersion.set(version);
  }

  syncDatabase(): Promise<void> {
    return entityCache.open(this.account!);
  }

  async checkControllerStatus(): Promise<ControllerStatus | undefined> {
    const status = await this.fetch('getControllerStatus', () => getControllerStatus());
    this.#configVersion = configVersionOf(status);
    const isChanged = checkConfigMismatch(status);
    this.isConfigMismatch ||= isChanged;
    if (status.gateway.connected && !findOutdated()) {
      // Before the database is read: it need not read what is outdated.
      if (this.isConfigMismatch) clearStoredData();
      // Sent now, while the database is being read.
      const place = firstStoragePlace();
      this.fetchEarly(storageStep(place), () => getUserStorageData(...place));
      this.fetchHashesEarly();
      if (this.isConfigMismatch) this.fetchHomeEarly();
    }
    await this.#opened;
    this.checkGate('syncDatabase');
    if (!status.gateway.connected) throw offlineRecord;
    // While the unit installs its update, the user is not asked for it once more.
    if (Date.now() < (currentSlot().unitBackBy ?? 0) && findOutdated() === 'shc') throw offlineRecord;
    if (isUpdateRequired()) {
      // A pause has closed the event stream, and the notice of that would lie over the takeover.
      openConnection();
      this.stopInit('Update required');
      return undefined;
    }
    return status;
  }

  async loadBasicInfo(): Promise<void> {
    await Promise.all([this.loadStorage(), this.checkProductsHash(), this.checkPluginHash()]);
  }

  loadStorage(): Promise<void> {
    return getStore('cloudStorage').load((...place) =>
      this.fetch(storageStep(place), () => getUserStorageData(...place)),
    );
  }

  async endingInitFlow(): Promise<void> {
    await this.checkBeforeCalling('loadInitialData', () => this.loadInitialData());
    await this.checkBeforeCalling('startupComplete', () => this.startupComplete());
    this.initEndTime = Date.now();
    log.info(`[#2SEC] App initialisation took: ${this.initEndTime - this.initStartTime}ms`);
  }

  /** The last task makes the app usable, so the event stream is opened before it. */
  startupComplete(): void {
    this.initStarted = false;
    this.isHomeShown = Boolean(Credentials.serialNumber);
    openConnection();
    loadActions.plugins();
    actions.clearTakeOvers();
    log.info('Startup complete');
  }

  // Failures

  /** Each handler gets the failure of the one before it. What still fails ends the load without a word. */
  async #handle(
    error: unknown,
    handlers: [step: string, handle: (failure: unknown) => unknown][],
  ): Promise<unknown> {
    let failure = error;
    for (const [step, handle] of handlers) {
      try {
        return await this.checkBeforeCalling(step, () => handle(failure), failure);
      } catch (next) {
        failure = next;
      }
    }
    return failure;
  }

  #markFailed(): void {
    this.initStarted = false;
    this.initFailed = true;
  }

  async startupFailure(error: unknown): Promise<unknown> {
    const record = error as ErrorRecord;
    this.#markFailed();
    log.error('Startup failed', error);
    if (isSpecialError(record)) throw error;
    // A pause has closed the event stream, and the notice of that would lie over the takeover for good.
    openConnection();
    // The user has been told, and is led out of a home that is not his any more.
    if (hasCode(error, userHasNoShc)) return error;
    if (isVersionMismatch(record)) await handleVersionMismatchError();
    else if (isMobile() && isAppOutdated(record)) showRequiredAppUpdate();
    else {
      showLoginError(error);
      loadActions.error(error);
    }
    return error;
  }

  /** The whole load once more, as at a start: "/loading" shows it, and repeats it while the unit is offline. */
  async checkReinitFail(error: unknown): Promise<unknown> {
    const restart = () => {
      actions.deinitialize();
      return this.initializeAppData(true);
    };
    if (hasCode(error, serviceTimeout) && Credentials.isExpired) {
      log.warn('Reinit failed, refreshing token and retrying init flow', error);
      return this.refreshToken(restart);
    }
    log.warn('Reinit failed, retrying init flow', error);
    return restart();
  }
}
