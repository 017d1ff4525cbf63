import { isEmptyObject, omit, pickBy } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { changeSlot, currentSlot } from '../../data/domain/accountSlot.ts';
import { isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import { updateShcSoftware } from '../../data/domain/shcCommands.ts';
import { getShc, isShc } from '../../data/domain/shcDeviceHelpers.ts';
import { isUnread } from '../../data/domain/unreadParts.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { actions, loadActions, systemActions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { failureOf } from '../../data/transport/failureOf.ts';
import { getAllDevices } from '../../data/transport/homeOperations.ts';
import { delay } from '../../data/transport/promiseUtils.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import type { PluginRecord } from '../../records/pluginRecord.ts';
import type { Device, StateMap } from '../../records/records.ts';
import { platformAdapter } from '../../signIn/platformAdapter.ts';
import { toPathSegment } from '../../text/base64Text.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { LONGEST_UPDATE } from './restartStore.ts';
import { type Leaving, resetFull, resetPartial } from './shcMaintenance.ts';
import { type Poll, probeShc, startPoll } from './shcPolls.ts';
import { type ShcSettings, getSettings } from './shcSettings.ts';

interface ShcState {
  device?: Device;
  state: StateMap;
  /** One flat record of the unit's settings and system state. */
  settings?: ShcSettings;
  /** Minutes. */
  utcOffset: number;
  /** The unit is reachable. */
  connected: boolean;
  /** Newer software is offered. */
  updateAvailable: boolean;
  /** A software update was started and has not finished. */
  updating: boolean;
  /** The installation is being moved to another unit. */
  migration: boolean;
  /** The unit that it moves to gets its software, and is waited for. */
  moving: boolean;
}

const { SHORT_TIMEOUT } = staticConfig.generalStatic;
const MIGRATION_PROBE_PAUSE = 20_000;
const MIGRATION_PROBES = LONGEST_UPDATE / MIGRATION_PROBE_PAUSE;

function isUpdateOffered({ updateAvailable, firmware, software }: ShcSettings): boolean {
  const offered: unknown = updateAvailable;
  return typeof offered === 'string' && offered !== '' && offered !== `${firmware}-${software}`;
}

const osStateName = (): string => (isShcQuorelOrVirtual() ? 'operationStatus' : 'OSState');

/** False if one of them is unknown. */
const isUpTo = (time: string | undefined, other: string | undefined): boolean =>
  Date.parse(time ?? '') <= Date.parse(other ?? '');

/** A unit that has given up its update may go on saying that it is updating, which would lock the user out. */
function withoutGivenUpUpdate(states: StateMap): StateMap {
  const name = osStateName();
  return isUpTo(states[name]?.lastChanged, currentSlot().updateGivenUp) ? omit(states, [name]) : states;
}

/** An event tells only the record, or only the states that have changed. All else holds. `null` is told: the unit has none. */
const toldBy = (device: Device, change: StateMap = {}): ShcSettings =>
  pickBy(getSettings(device, withoutGivenUpUpdate(change)), (value) => value !== undefined);

const isUpdateUnderWay = ({ osState }: ShcSettings): boolean =>
  osState === (isShcQuorelOrVirtual() ? 'updating' : 'Downloading');

const isUpdateFinished = ({ osState }: ShcSettings): boolean =>
  osState === (isShcQuorelOrVirtual() ? 'active' : 'Rebooted');

/** The central unit: its record and state, its software update and the move to another one. */
export class ShcStore extends Store<ShcState> {
  /** Has the unit itself told its offset? It comes with the device states, after the data load. */
  #offsetKnown = false;
  #migrationPoll: Poll | undefined;
  #leaving: Promise<Leaving> | undefined;
  /** The unit has said that it updates itself since it was last told to. */
  #hasBegunUpdate = false;

  constructor() {
    super(
      () => ({
        device: undefined,
        state: {},
        settings: undefined,
        utcOffset: 0,
        connected: false,
        updateAvailable: false,
        updating: false,
        migration: false,
        moving: false,
      }),
      actions,
      systemActions,
    );
  }

  override reset(): void {
    this.#migrationPoll?.cancel();
    this.#offsetKnown = false;
    super.reset();
  }

  #applyOffset({ utcOffset: told }: ShcSettings): number {
    this.#offsetKnown ||= typeof told === 'number';
    const kept = this.#offsetKnown ? this.state.utcOffset : entityCache.utcOffset.get();
    const utcOffset = typeof told === 'number' ? told : kept;
    // As long as no unit has told one, it isn't 0 but unknown.
    if (utcOffset !== undefined) systemActions.setUtcOffset(utcOffset);
    return utcOffset ?? 0;
  }

  onInitialized(): void {
    // The home can be used. Whether its unit is still busy, its states tell.
    this.setState({ updating: false });
    const device = getShc();
    if (!device) return;
    const state = entityCache.deviceConfigs.get(device.id) ?? {};
    const settings = getSettings(device, withoutGivenUpUpdate(state));
    this.setState({ device, state, settings, utcOffset: this.#applyOffset(settings), connected: true });
  }

  onAddOrUpdateDevice(device: Device): void {
    if (!isShc(device)) return;
    const settings = { ...this.state.settings, ...toldBy(device) };
    this.setState({
      device,
      utcOffset: this.#applyOffset(settings),
      settings,
      updateAvailable: isUpdateOffered(settings),
    });
  }

  onRemoveDevice(deviceId: string): void {
    if (deviceId !== this.state.device?.id) return;
    systemActions.setUtcOffset(0);
    this.setState({ device: undefined, state: {}, settings: undefined, utcOffset: 0 });
  }

  onUpdateDeviceState(deviceId: string, change: StateMap): void {
    const { device } = this.state;
    if (device?.id === deviceId) this.#applyState(device, change);
  }

  onSetDeviceStates(states: { id: string; state?: StateMap }[]): void {
    const { device } = this.state;
    const state = device && states.find(({ id }) => id === device.id)?.state;
    if (state) this.#applyState(device, state);
  }

  #applyState(device: Device, change: StateMap): void {
    const told = toldBy(device, change);
    const settings = { ...this.state.settings, ...told };
    // Whoever looks for it in the middle, perhaps after a new start, must not pull its plug.
    if (isUpdateUnderWay(told)) {
      getStore('restart').expectReturn(LONGEST_UPDATE);
      this.#hasBegunUpdate = true;
      actions.deleteTakeOver('UpdateRefused');
    } else if (this.state.updating && isUpdateFinished(told)) getStore('restart').expectNoReturn();
    this.setState({
      utcOffset: this.#applyOffset(settings),
      updateAvailable: isUpdateOffered(settings),
      state: { ...this.state.state, ...change },
      settings,
      // By what is told now: the merged state is that of a finished update before the update has begun, too.
      updating: isUpdateUnderWay(told) || (this.state.updating && !isUpdateFinished(told)),
    });
  }

  /** The account has left its unit. Whether the next one is connected is yet to be told. */
  onLogin(): void {
    if (!Credentials.serialNumber && this.state.connected) this.setState({ connected: false });
  }

  onShcConnected(): void {
    this.setState({ connected: true });
  }

  onShcDisconnected(): void {
    this.setState({ connected: false });
  }

  onAddShcPlugin(plugin: PluginRecord): void {
    entityCache.plugins.replaceOrPush(plugin, ({ id }) => id === plugin.id);
  }

  onSetConfig(config: number): void {
    changeSlot({ config });
  }

  onUpdateShc(): void {
    void this.#updateOffered();
  }

  async #updateOffered(): Promise<void> {
    const current = this.untilReset();
    const isAccepted = await this.#update();
    if (!isAccepted && current()) actions.newTakeOver('UpdateRefused');
  }

  /** Fails when the unit has not accepted the command. That only its answer was lost shows when the unit begins. */
  async #orderUpdate(): Promise<void> {
    this.#hasBegunUpdate = false;
    try {
      await updateShcSoftware();
    } catch (error) {
      // Without the answer, the unit has a moment to show that it has got the order.
      if (failureOf(error) === 'unheard' && !this.#hasBegunUpdate) await delay(SHORT_TIMEOUT).promise;
      if (!this.#hasBegunUpdate) throw error;
      log.info('The software update was started without an answer', error);
    }
  }

  /** Whether the unit has accepted the command. */
  async #update(): Promise<boolean> {
    const current = this.untilReset();
    this.setState({ updating: true });
    try {
      await this.#orderUpdate();
      if (current()) this.setState({ updateAvailable: false });
      return current();
    } catch (error) {
      log.warn('The software update was not started', error);
      if (current()) this.setState({ updating: false });
      return false;
    }
  }

  /** The unit has given up. Every load tells of it again, perhaps in the middle of the next update. */
  onShcUpdateCanceled(at: string): void {
    if (isUpTo(at, currentSlot().updateGivenUp)) return;
    changeSlot({ updateGivenUp: at });
    if (isUpTo(at, this.state.state[osStateName()]?.lastChanged)) return;
    actions.changePendingState(false);
    const settings = { ...this.state.settings, osState: undefined };
    this.setState({ updating: false, settings, updateAvailable: isUpdateOffered(settings) });
    getStore('restart').expectNoReturn();
  }

  /** The data load has ended at a unit that is too old: update it, and let the load start again until it is back. */
  onShcUpdateTriggered(): void {
    void this.#updateOutdated();
  }

  async #updateOutdated(): Promise<void> {
    const current = this.untilReset();
    let isAccepted = false;
    try {
      if (!getShc()) {
        const devices = await getAllDevices();
        if (!current()) return;
        entityCache.devices.setWith(devices, ({ id }) => id);
      }
      this.setState({ device: getShc() });
      isAccepted = await this.#update();
    } catch (error) {
      log.warn('The outdated unit could not be read', error);
    }
    if (!current()) return;
    if (!isAccepted) return actions.newTakeOver('ShcOutdated');
    // Until then the load does not ask for the update again.
    getStore('restart').expectReturn(LONGEST_UPDATE);
    actions.deinitialize();
    loadActions.error({
      errorcode: staticConfig.errorCodes.controllerOffline,
      description: 'Controller offline',
    });
  }

  onStartMigration(): void {
    actions.changePendingState(true, coreLocalise('MigrationLoading'));
    // Before the reset: it decides by this mark.
    this.setState({ migration: true });
    actions.resetShc();
    void this.#endUnbegunMigration();
  }

  onResetShc(): void {
    const { connected, migration } = this.state;
    this.#leaving = connected || migration ? resetFull() : resetPartial();
  }

  /** The old unit could not be left: it goes on as before. */
  async #endUnbegunMigration(): Promise<void> {
    const current = this.untilReset();
    if ((await this.#leaving) !== 'kept' || !current()) return;
    this.setState({ migration: false });
    NavigationHistoryCache.goBackTo('/migrate');
  }

  onMigrateShc(): void {
    void this.#migrate();
  }

  async #migrate(): Promise<void> {
    const current = this.untilReset();
    actions.changePendingState(true);
    this.setState({ moving: true });
    try {
      await this.#orderUpdate();
      if (!current()) return;
      if (await this.#waitForNewUnit()) actions.finishMigration();
      else actions.changePendingState(false);
    } catch (error) {
      log.warn('The migration was not started', error);
      if (!current()) return;
      actions.changePendingState(false);
      // A new unit may have fetched its software during the set-up, and refuses what it doesn't have.
      if (failureOf(error) === 'refused' && this.#isUpToDate()) actions.finishMigration();
      else actions.newTakeOver('UpdateRefused');
    }
    this.setState({ moving: false });
  }

  /** Before the unit has told its states, nobody knows. */
  #isUpToDate(): boolean {
    const { state, updateAvailable } = this.state;
    return !updateAvailable && !isEmptyObject(state) && !isUnread('deviceStates');
  }

  /** Never ends once the store was reset. */
  #waitForNewUnit(): Promise<boolean> {
    let failures = 0;
    let refreshed = false;
    const probe = async () => {
      const result = await probeShc();
      if (result !== 'tokenExpired' || refreshed) return result;
      refreshed = true;
      await platformAdapter.refreshToken().catch(() => false);
      return probeShc();
    };
    return new Promise((resolve) => {
      const end = (found: boolean) => {
        this.#migrationPoll?.cancel();
        resolve(found);
      };
      this.#migrationPoll?.cancel();
      this.#migrationPoll = startPoll(
        async (isCancelled) => {
          if (failures === MIGRATION_PROBES) return end(false);
          const result = await probe();
          if (isCancelled()) return;
          // A unit answers until it restarts with its new software.
          if (result === 'answered' && !this.state.updating) end(true);
          else failures += 1;
        },
        MIGRATION_PROBE_PAUSE,
        MIGRATION_PROBE_PAUSE,
      );
    });
  }

  onFinishMigration(): void {
    const { migration } = this.state;
    if (migration) {
      actions.changePendingState(false);
      this.setState({ migration: false });
    }
    // The owner of a unit that has not moved is led on to the home screen.
    const next = migration ? `/${toPathSegment('/accountInformation')}` : '';
    NavigationHistoryCache.goTo(`/loading${next}`);
  }
}
