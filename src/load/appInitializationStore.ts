/*
 * Turns the reports of a load's tasks into a percentage and, once all eight are in, into the
 * actions that open the app. The handlers pass their task's name to `#ready`, which keeps the
 * names in a set and calls `#complete` when it is full. An error sets a timer instead, which asks
 * for a whole new load. That load has to begin with `resetCompletedTasks`: it cancels the timer
 * and empties the set, without which old tasks would count for the new load.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { withDefaultTags } from '../data/domain/deviceCategoryHelpers.ts';
import { openConnection } from '../data/events/webSocketConnection.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, loadActions, systemActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { growingWait } from '../data/transport/promiseUtils.ts';
import { log } from '../log/log.ts';
import type { ErrorRecord } from '../records/records.ts';

interface InitializationState {
  error: boolean;
  /** The central unit is offline. */
  offline: boolean;
  /** Percent. */
  progressValue: number;
}

const UNIT_RETRY_DELAY = 15_000;
const totalTasksReady = 8;

/** Counts the tasks of the data-load flow and declares the app initialised after the last one. */
export class AppInitializationStore extends Store<InitializationState> {
  #progressOffset = 0;
  readonly #progressStep = 100 / totalTasksReady;
  readonly #completedTasks = new Set<string>();
  #retry: ReturnType<typeof setTimeout> | undefined;
  /** Of loads in a row, for other reasons than an offline unit. */
  #failures = 0;

  constructor() {
    super(() => ({ error: false, offline: false, progressValue: 0 }), loadActions);
  }

  /**
   * Leaves the finished tasks and the offset as they are; only `onResetCompletedTasks` empties the
   * set.
   */
  override reset(): void {
    clearTimeout(this.#retry);
    this.#failures = 0;
    super.reset();
    if (this.#progressOffset) this.setState({ progressValue: this.#progressOffset });
  }

  #ready(task: string): void {
    if (!this.#completedTasks.has(task)) {
      this.#completedTasks.add(task);
      const progressValue = this.#progressOffset + this.#progressStep * this.#completedTasks.size;
      log.info(`${task} ready. Progress: ${progressValue}%`);
      this.setState({ error: false, offline: false, progressValue });
    }
    // Outside the branch above, so a task that is reported again after the eighth completes the
    // load once more.
    if (this.#completedTasks.size === totalTasksReady) this.#complete();
  }

  #complete(): void {
    this.#failures = 0;
    const { devices } = entityCache;
    // At a start they came before their plug-ins.
    if (devices.first((device) => withDefaultTags(device) !== device)) {
      // Has to precede `initialized`, whose listeners may read the devices at once.
      devices.setWith(devices.getAll().map(withDefaultTags), ({ id }) => id);
    }
    systemActions.initialized();
    actions.checkDefaultVariableActuators();
    actions.changePendingState(false);
  }

  onDevices(): void {
    this.#ready('devices');
  }
  onProducts(): void {
    this.#ready('products');
  }
  onHome(): void {
    this.#ready('home');
  }
  onRelationship(): void {
    this.#ready('relationship');
  }
  onLocations(): void {
    this.#ready('locations');
  }
  onScenarios(): void {
    this.#ready('scenarios');
  }
  onPlugins(): void {
    this.#ready('plugins');
  }
  onCapabilityConfigs(): void {
    this.#ready('capability-configs');
  }

  onResetCompletedTasks(): void {
    // A load begins, perhaps by a resume: the timer would cut it off.
    clearTimeout(this.#retry);
    this.#completedTasks.clear();
    // An error shown before stays until the first task of the new load is ready.
    this.setState({ progressValue: this.#progressOffset });
  }

  onSetProgressValue(value: number, offset?: number): void {
    // A missing offset keeps the former one, while 0 replaces it.
    this.#progressOffset = offset ?? this.#progressOffset;
    this.setState({ progressValue: value + this.#progressOffset });
  }

  onError(error?: Partial<ErrorRecord>): void {
    const offline = error?.errorcode === staticConfig.errorCodes.controllerOffline;
    if (offline) openConnection();
    this.setState({ offline, error: true, progressValue: this.#progressOffset });
    // One timer at most: a further error starts the wait over.
    clearTimeout(this.#retry);
    // The first failure passes 0, the next 1; an offline unit has a fixed wait and isn't counted.
    const wait = offline ? UNIT_RETRY_DELAY : growingWait(this.#failures++);
    this.#retry = setTimeout(() => systemActions.initialize(true), wait);
  }
}
