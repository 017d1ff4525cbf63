import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import {
  getCapabilityStates,
  replaceCapabilityStates,
  replaceDeviceStates,
} from '../data/stores/capabilityState.ts';
import { getUser } from '../data/transport/accountOperations.ts';
import { getAllCapabilityStates, getAllDeviceStates } from '../data/transport/homeOperations.ts';
import { log } from '../log/log.ts';
import { createMessageDictionaries, getMessages } from '../messages/messageProcessing.ts';
import { loadPluginEnvironment } from '../pluginApi/pluginEvaluator.ts';
import { createDevicePluginDictionary } from '../plugins/devicePluginDictionary.ts';
import type { ErrorRecord } from '../records/records.ts';
import { redirectToTermsAndCondition } from '../signIn/accountRedirects.ts';
import { isMobile } from '../signIn/environmentChecks.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { statesQuestion } from './catchUp.ts';
import { EntityLoads } from './entityLoads.ts';
import { isSpecialError } from './errorHandlers.ts';
import { hasCode } from './loadGate.ts';

const { statesFetchFail } = staticConfig.errorCodes;

const statesRecord: ErrorRecord = { errorcode: statesFetchFail, description: 'Failed to fetch states.' };

type StateKind = 'devices' | 'capabilities';

/** What the user need not wait for: the other plug-ins, all states, the messages. */
export class BackgroundLoads extends EntityLoads {
  readonly maxStatesRetries = 3;
  /** Silent retries used so far; a load that succeeds doesn't reset them. */
  readonly statesRetries = new Map<StateKind, number>();
  initFailed = false;
  readonly #loadedStates = new Set<StateKind>();
  /** Ends when the plug-ins are installed: they bring the texts. */
  #messageTexts: Promise<void> = Promise.resolve();

  /** Completes with the states and messages; the terms hold nothing up. */
  async afterInitFlow(forceTermsCheck = false): Promise<void> {
    this.beside('checkUserTac', () => this.checkUserTac(forceTermsCheck));
    this.#messageTexts = this.#loadMessageTexts();
    try {
      await Promise.all([
        this.#messageTexts,
        this.checkBeforeCalling('loadAllStatesAndMessages', () => this.loadAllStatesAndMessages()),
      ]);
    } catch (error) {
      // The user was asked already, and the app can be used without.
      if (!hasCode(error, statesFetchFail)) throw error;
    }
  }

  async #loadMessageTexts(): Promise<void> {
    const hasNewPlugins = await this.checkBeforeCalling('loadRemainingPlugins', () =>
      this.loadRemainingPlugins(),
    );
    await this.checkBeforeCalling('createMessageDictionaries', () =>
      createMessageDictionaries(this.shouldResetPlugins() || hasNewPlugins),
    );
  }

  protected beside(step: string, run: () => Promise<unknown>): void {
    this.checkBeforeCalling(step, run).catch((error: unknown) => log.warn(`${step} failed`, error));
  }

  /** Tells whether there were new plug-ins. */
  async loadRemainingPlugins(): Promise<boolean> {
    const fetched = await this.reloadPlugins(entityCache.pluginMetadata.get());
    const hasNewPlugins = fetched !== false && fetched.length > 0;
    await this.installPlugins();
    // Devices that had to wait for their plug-in find it now.
    if (hasNewPlugins) {
      createDevicePluginDictionary();
      systemActions.pluginsInstalled();
    }
    systemActions.refreshProducts();
    return hasNewPlugins;
  }

  // States and messages

  async loadAllStatesAndMessages(): Promise<void> {
    this.#loadedStates.clear();
    await this.#loadMissingStates();
  }

  protected fetchStatesEarly(): void {
    this.fetchEarly('getAllDeviceStates', getAllDeviceStates);
    this.fetchEarly('getAllCapabilityStates', () => getAllCapabilityStates());
  }

  async #loadMissingStates(): Promise<void> {
    const loads = {
      devices: () => this.getDeviceStatesAndMessages(),
      capabilities: () => this.getCapabilityStates(),
    };
    const missing = (['devices', 'capabilities'] as const).filter((kind) => !this.#loadedStates.has(kind));
    await Promise.all(missing.map((kind) => loads[kind]()));
  }

  #markLoaded(kind: StateKind): void {
    if (this.#loadedStates.has(kind)) return;
    this.#loadedStates.add(kind);
    if (this.#loadedStates.size === 2 || this.initFailed) this.#showStates();
  }

  #showStates(): void {
    actions.statesLoaded();
    actions.refreshCapabilityStates();
  }

  async getDeviceStatesAndMessages(): Promise<void> {
    try {
      replaceDeviceStates(await this.fetch('getAllDeviceStates', getAllDeviceStates));
      await this.#loadMessages();
      this.checkGate('getMessages');
      this.#markLoaded('devices');
    } catch (error) {
      const retry = () => this.getDeviceStatesAndMessages();
      await this.checkBeforeCalling(
        'handleStatesFail',
        () => this.handleStatesFail(error, retry, 'devices'),
        error,
      );
    }
  }

  /** Of a home that cannot be loaded: there may be an alarm. The plug-ins on the phone have the texts. */
  protected async loadOnlyMessages(): Promise<void> {
    try {
      await loadPluginEnvironment();
      await this.installPlugins();
      await createMessageDictionaries();
      createDevicePluginDictionary();
    } catch (error) {
      log.warn('The texts of the messages are missing', error);
    }
    await this.checkBeforeCalling('getMessages', getMessages);
  }

  async #loadMessages(): Promise<void> {
    // `afterInitFlow` handles their failure. The messages are read without them, too.
    await this.#messageTexts.catch(() => {});
    await this.checkBeforeCalling('getMessages', getMessages);
  }

  async getCapabilityStates(): Promise<void> {
    try {
      const states = await this.fetch('getAllCapabilityStates', () => getAllCapabilityStates());
      replaceCapabilityStates(getCapabilityStates(states));
      this.#markLoaded('capabilities');
    } catch (error) {
      const retry = () => this.getCapabilityStates();
      await this.checkBeforeCalling(
        'handleStatesFail',
        () => this.handleStatesFail(error, retry, 'capabilities'),
        error,
      );
    }
  }

  /** Tries again a few times without a word, then asks the user. */
  async handleStatesFail(error: unknown, load: () => Promise<void>, kind: StateKind): Promise<void> {
    if (isSpecialError(error as ErrorRecord)) throw error;
    if (!this.initFailed) {
      const retries = this.statesRetries.get(kind) ?? 0;
      if (retries < this.maxStatesRetries) {
        this.statesRetries.set(kind, retries + 1);
        return load();
      }
      this.#offerRetry();
      // However the user answers, the home shows what is known, and the next resume loads it anew.
      this.initFailed = true;
      this.#showStates();
    }
    log.warn('Failed to fetch states.', error);
    // There may be an alarm among them.
    if (kind === 'devices') await this.#loadMessages();
    throw statesRecord;
  }

  #offerRetry(): void {
    actions.newTakeOver({
      id: statesQuestion,
      type: 'GenericOverlay',
      iconName: '',
      buttonStyle: 'button_square positive',
      buttonTitle: coreLocalise('StatesRetryTag'),
      confirmAction: () => this.#retryStates(),
      rejectButtonTitle: coreLocalise('StatesProceedTag'),
      rejectAction: () => {},
      title: coreLocalise('StatesFailedTitle'),
      message: coreLocalise('StatesFailedBody'),
    });
  }

  /** Both kinds share one overlay, so one tap loads all that is missing. */
  #retryStates(): void {
    this.initFailed = false;
    // A pause that cuts this off begins a new load.
    actions.statesLoaded(false);
    for (const kind of ['devices', 'capabilities'] as const) {
      if (!this.#loadedStates.has(kind)) this.statesRetries.set(kind, 0);
    }
    this.beside('retryStates', () => this.#loadMissingStates());
  }

  // Terms and conditions

  /** True when no check is due or the latest terms are accepted; else the terms page opens. */
  async checkUserTac(force: boolean): Promise<boolean> {
    const now = Math.floor(Date.now() / 1000);
    const idleTime = staticConfig.generalStatic.APP_MAX_IDLE_TIME / 1000;
    const isDue = force || now - (entityCache.termsLastCheck.get() ?? 0) > idleTime;
    if (!isMobile() || !isDue) return true;
    try {
      const { data } = await this.fetch('getUser', getUser);
      if (!data) throw new Error('The user record has no data');
      entityCache.termsLastCheck.set(Math.floor(Date.now() / 1000));
      if (data.latestTaCAccepted === true) return true;
    } catch (error) {
      log.warn('It could not be checked whether the terms are accepted', error);
      return true;
    }
    await redirectToTermsAndCondition();
    return false;
  }
}
