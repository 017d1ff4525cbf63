import { staticConfig } from '../config/staticConfig.ts';
import { changeSlot, configVersionOf, currentSlot } from '../data/domain/accountSlot.ts';
import { skipStoredHome } from '../data/domain/storageReset.ts';
import { noteUnread } from '../data/domain/unreadParts.ts';
import { openConnection } from '../data/events/webSocketConnection.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { inTime } from '../data/storage/inTime.ts';
import { actions, loadActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { getUserStorageData } from '../data/transport/dataOperations.ts';
import { getControllerStatus } from '../data/transport/homeOperations.ts';
import { expiry, idle } from '../data/transport/promiseUtils.ts';
import { log } from '../log/log.ts';
import { checkSignatures } from '../pluginApi/pluginEvaluator.ts';
import { createDevicePluginDictionary } from '../plugins/devicePluginDictionary.ts';
import type { ErrorRecord } from '../records/records.ts';
import { catchUpWithLoad } from './catchUp.ts';
import { endsLoad } from './errorHandlers.ts';
import { askInTime, homeParts, loadPart } from './homeParts.ts';
import { LoadGate } from './loadGate.ts';
import { loadMessages, loadMessagesAlone } from './messageLoad.ts';
import { newsForPlugins } from './missedChanges.ts';
import { stateKinds } from './missingStates.ts';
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
} from './startupChecks.ts';

const offlineRecord: ErrorRecord = {
  errorcode: staticConfig.errorCodes.controllerOffline,
  description: 'Controller offline',
};

const parts = [
  'devices',
  'capabilityConfigs',
  'locations',
  'scenarios',
  'homeSetup',
  'relationship',
] as const;

/** One load after the other, from the first question to what the user need not wait for. */
export class HomeLoad {
  /** Another account has used this phone since. */
  isDifferentUser = false;
  readonly #gate: LoadGate;
  readonly #plugins: PluginLoad;

  constructor(gate: LoadGate) {
    this.#gate = gate;
    this.#plugins = new PluginLoad(gate);
  }

  /** Completes with the values; the home is shown before. */
  async run(forceTermsCheck: boolean, onShown: () => void): Promise<void> {
    const releaseWrites = entityCache.holdWrites();
    const tellPlugins = newsForPlugins();
    // What hangs must not hold up an alarm.
    const cancelMessages = expiry(() => this.loadMessagesAlone(), staticConfig.generalStatic.SHORT_TIMEOUT);
    let configVersion: number | undefined;
    try {
      configVersion = await this.#loadHome();
      this.#showHome(onShown);
      cancelMessages();
      await this.#loadRest(forceTermsCheck);
    } finally {
      cancelMessages();
      releaseWrites();
    }
    if (this.#gate.isClosed) return;
    tellPlugins();
    this.#gate.isOver = true;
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
      this.#gate.isBackEndSilent = true;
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
      this.loadMessagesAlone();
      isUpdateRequired();
      // A pause has closed the event stream, and the notice of that would lie over the takeover.
      openConnection();
      this.#gate.close('Update required');
    }
    this.#gate.check('startingInitFlow');
    skipStoredHome();
    return configVersionOf(status);
  }

  async #loadStorage(): Promise<void> {
    await entityCache.opened();
    const load = getStore('cloudStorage').load((...place) =>
      this.#gate.fetch('getUserStorage', () =>
        this.#gate.askUnlessSilent(() => getUserStorageData(...place)),
      ),
    );
    await this.#soon(load, 'user storage');
  }

  /** The last task makes the app usable, so the event stream is opened before it. */
  #showHome(onShown: () => void): void {
    onShown();
    // Read once the load is over. A pause may cut it off, and only what is noted is read on return.
    for (const name of ['household', 'members', 'homeState'] as const) noteUnread(name, true);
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
    await Promise.all([this.#loadStates(drawn), this.#soon(others, 'plug-ins')]);
  }

  /** The requests are sent at once, the answers are taken when the home is drawn. */
  async #loadStates(drawn: Promise<void>): Promise<void> {
    await Promise.all(stateKinds.map((kind) => loadPart(kind, this.#gate, drawn)));
    actions.statesLoaded();
    actions.refreshCapabilityStates();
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
  loadMessagesAlone(): void {
    this.#gate.run('loadMessagesAlone', loadMessagesAlone).catch(() => {});
  }
}
