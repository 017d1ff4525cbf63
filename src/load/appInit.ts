import { staticConfig } from '../config/staticConfig.ts';
import { changeSlot, configVersionOf, currentSlot } from '../data/domain/accountSlot.ts';
import { resetQueue } from '../data/events/eventSequencer.ts';
import { openConnection } from '../data/events/webSocketConnection.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { inTime } from '../data/storage/inTime.ts';
import { skipStoredHome } from '../data/storage/storageReset.ts';
import { actions, loadActions, systemActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { getUserStorageData } from '../data/transport/dataOperations.ts';
import { getControllerStatus } from '../data/transport/homeOperations.ts';
import { expiry, idle } from '../data/transport/promiseUtils.ts';
import { log } from '../log/log.ts';
import { checkSignatures } from '../pluginApi/pluginEvaluator.ts';
import { isAppOutdated } from '../pluginApi/pluginInstaller.ts';
import { createDevicePluginDictionary } from '../plugins/devicePluginDictionary.ts';
import type { ErrorRecord } from '../records/records.ts';
import { isMobile } from '../signIn/environmentChecks.ts';
import { readRightsAnew } from '../signIn/userHelpers.ts';
import { catchUpWithLoad, homeNotLoaded, isIncomplete } from './catchUp.ts';
import {
  endsLoad,
  handleVersionMismatchError,
  isSpecialError,
  isVersionMismatch,
  renewToken,
} from './errorHandlers.ts';
import { askInTime, homeParts, loadPart } from './homeParts.ts';
import { hasCode, LoadGate } from './loadGate.ts';
import { loadMessages, loadMessagesAlone } from './messageLoad.ts';
import { newsForPlugins } from './missedChanges.ts';
import { PluginLoad } from './pluginLoad.ts';
import { mendRules } from './ruleMending.ts';
import {
  checkAppVersion,
  checkTermsOfUser,
  findOutdated,
  forgetFormerHome,
  isUpdateRequired,
  noteUnit,
  recallUnit,
  showLoginError,
  showRequiredAppUpdate,
} from './startupChecks.ts';
import { StatesLoad } from './statesLoad.ts';

const { controllerOffline, serviceTimeout, userHasNoShc } = staticConfig.errorCodes;

const offlineRecord: ErrorRecord = { errorcode: controllerOffline, description: 'Controller offline' };

const offlineNoticeDelay = 1500;

const parts = [
  'devices',
  'capabilityConfigs',
  'locations',
  'scenarios',
  'homeSetup',
  'relationship',
] as const;

/**
 * Loads the home of the signed-in account: at a start, after a long pause and when the central unit came back.
 * The application store holds one object, and replaces it when a new load must begin while one runs.
 */
export class AppInit {
  initStarted = false;
  initFailed = false;
  /** Another account has used this phone since. */
  isDifferentUser = false;
  readonly #gate = new LoadGate();
  readonly #plugins = new PluginLoad(this.#gate);
  readonly #states = new StatesLoad(this.#gate);

  isInitStarted(): boolean {
    return this.initStarted;
  }

  setIsDifferentUser(isDifferentUser: boolean): void {
    this.isDifferentUser = isDifferentUser;
  }

  /** Final: the object does nothing any more. */
  stopInit(reason: string): void {
    this.#gate.close(reason);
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
      if (!this.#gate.isHomeShown) this.#loadMessagesAlone();
      // Only the owner is offered a new unit in place of one that is dead.
      if (isSpecialError(error) && entityCache.relationships.length() === 0) void readRightsAnew();
      return this.#handle(error, [
        ['startupFailure', (failure) => this.#startupFailure(failure)],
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
        ['checkReinitFail', (failure) => this.#checkReinitFail(failure)],
        ['startupFailure', (failure) => this.#startupFailure(failure)],
        [
          'reinitError',
          (failure) => {
            this.#markFailed();
            log.error('Reinit failed. SHC might be offline', failure);
            openConnection();
            setTimeout(() => {
              if (!this.#gate.isClosed) systemActions.shcDisconnected(failure);
            }, offlineNoticeDelay);
            actions.changePendingState(false);
            return failure;
          },
        ],
      ]);
    }
  }

  /** After the central unit came back. Fails with the load's error, also when a part is still that of before. */
  async updateShcData(): Promise<void> {
    this.#begin('updateShcData');
    loadActions.resetCompletedTasks();
    this.initStarted = true;
    log.info('Starting updateShcData init flow');
    try {
      await this.#load(false);
      if (isIncomplete()) throw new Error('Some of the home could not be loaded');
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

  // The load

  async #load(forceTermsCheck: boolean): Promise<void> {
    const releaseWrites = entityCache.holdWrites();
    const tellPlugins = newsForPlugins();
    // What hangs must not hold up an alarm.
    const messagesAlone = expiry(() => this.#loadMessagesAlone(), staticConfig.generalStatic.SHORT_TIMEOUT);
    let configVersion: number | undefined;
    try {
      configVersion = await this.#loadHome();
      this.#showHome();
      messagesAlone();
      await this.#loadRest(forceTermsCheck);
    } finally {
      messagesAlone();
      releaseWrites();
    }
    if (this.#gate.isClosed) return;
    tellPlugins();
    catchUpWithLoad(configVersion);
    void mendRules();
    // Evaluates the templates for rules ahead: whoever opens a category is offered them.
    void idle().then(() => entityCache.predefinedScenarios.all());
  }

  /** What the user waits for. Gives the version of the home's configuration. */
  async #loadHome(): Promise<number | undefined> {
    const begun = Date.now();
    checkAppVersion();
    if (this.isDifferentUser) changeSlot({ pluginMetadataHash: '0' });
    const opened = entityCache.open(Credentials.accountName);
    forgetFormerHome();
    // They are checked while the first answers are under way.
    opened.then(() => checkSignatures(entityCache.rawPlugins.all())).catch(() => {});
    const configVersion = await this.#checkUnit();
    await Promise.all([
      this.#loadStorage(),
      this.#plugins.loadNeeded(),
      ...parts.map((name) => loadPart(name, this.#gate)),
    ]);
    this.#gate.check('createDictionaries');
    createDevicePluginDictionary();
    log.info(`[#2SEC] App initialisation took: ${Date.now() - begun}ms`);
    return configVersion;
  }

  async #checkUnit(): Promise<number | undefined> {
    const asked = { ...homeParts.devices, ask: () => getControllerStatus() };
    const status = (await askInTime('status', asked, this.#gate))?.answer;
    if (!status) {
      recallUnit();
      return undefined;
    }
    noteUnit(status);
    const isAway =
      !status.gateway.connected ||
      // While the unit installs its update, the user is not asked for it once more.
      (findOutdated() === 'shc' && Date.now() < (currentSlot().unitBackBy ?? 0));
    if (isAway) throw offlineRecord;
    if (findOutdated()) {
      this.#loadMessagesAlone();
      isUpdateRequired();
      // A pause has closed the event stream, and the notice of that would lie over the takeover.
      openConnection();
      this.stopInit('Update required');
    }
    this.#gate.check('startingInitFlow');
    skipStoredHome();
    return configVersionOf(status);
  }

  async #loadStorage(): Promise<void> {
    await entityCache.opened();
    const load = getStore('cloudStorage').load((...place) =>
      this.#gate.fetch('getUserStorage', () => getUserStorageData(...place)),
    );
    await this.#soon(load, 'user storage');
  }

  /** The last task makes the app usable, so the event stream is opened before it. */
  #showHome(): void {
    this.initStarted = false;
    this.#gate.isHomeShown = Boolean(Credentials.serialNumber);
    openConnection();
    loadActions.plugins();
    actions.clearTakeOvers();
    log.info('Startup complete');
  }

  /** What the user need not wait for: the values, the messages, the other plug-ins. */
  async #loadRest(forceTermsCheck: boolean): Promise<void> {
    checkTermsOfUser(forceTermsCheck, this.#gate).catch((error: unknown) =>
      log.warn('It could not be checked whether the terms are accepted', error),
    );
    // The home is drawn first.
    const drawn = idle();
    const others = drawn.then(() => this.#plugins.loadOthers());
    loadMessages(others, this.#gate).catch(() => {});
    await Promise.all([this.#states.load(drawn), this.#soon(others, 'plug-ins')]);
  }

  /** Gives the work ten seconds. It goes on by itself, and `catchUp` does what fails. */
  async #soon(work: Promise<unknown>, name: string): Promise<void> {
    try {
      await inTime(work, name);
    } catch (error) {
      this.#gate.check(name, error);
      if (endsLoad(error)) throw error;
      log.warn(`The ${name} could not be loaded`, error);
    }
  }

  /** Of a home that cannot be loaded, or not yet: there may be an alarm. */
  #loadMessagesAlone(): void {
    this.#gate.run('loadMessagesAlone', loadMessagesAlone).catch(() => {});
  }

  // Failures

  /** Tested once per load: with the phone's clock ahead a fresh token looks expired too. */
  #withValidToken<T>(run: () => T | Promise<T>): Promise<T | undefined> {
    return Credentials.isExpired ? this.#refreshToken(run) : Promise.resolve(run());
  }

  /** Where a new token is refused the user is signed out. With the server out of reach `run` meets the same failure. */
  async #refreshToken<T>(run: () => T | Promise<T>): Promise<T | undefined> {
    const outcome = await renewToken();
    // The app may have been put away meanwhile.
    if (outcome !== 'refused') return this.#gate.run('refreshToken', run);
    if (!this.#gate.isClosed) actions.logout();
    return undefined;
  }

  /** Each handler gets the failure of the one before it. What still fails ends the load without a word. */
  async #handle(
    error: unknown,
    handlers: [step: string, handle: (failure: unknown) => unknown][],
  ): Promise<unknown> {
    let failure = error;
    for (const [step, handle] of handlers) {
      try {
        return await this.#gate.run(step, () => handle(failure), failure);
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

  async #startupFailure(error: unknown): Promise<unknown> {
    this.#markFailed();
    log.error('Startup failed', error);
    if (isSpecialError(error)) throw error;
    // A pause has closed the event stream, and the notice of that would lie over the takeover for good.
    openConnection();
    // The user has been told, and is led out of a home that is not his any more.
    if (hasCode(error, userHasNoShc)) return error;
    if (isVersionMismatch(error)) await handleVersionMismatchError();
    else if (isMobile() && isAppOutdated(error as ErrorRecord)) showRequiredAppUpdate();
    else {
      showLoginError(error);
      loadActions.error(error);
    }
    return error;
  }

  /** The whole load once more, as at a start: "/loading" shows it, and repeats it while the unit is offline. */
  async #checkReinitFail(error: unknown): Promise<unknown> {
    const restart = () => {
      actions.deinitialize();
      return this.initializeAppData(true);
    };
    if (hasCode(error, serviceTimeout) && Credentials.isExpired) {
      log.warn('Reinit failed, refreshing token and retrying init flow', error);
      return this.#refreshToken(restart);
    }
    log.warn('Reinit failed, retrying init flow', error);
    return restart();
  }
}
