import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import { isWhole } from '../../records/readRecords.ts';
import type { UserStorageEntry } from '../../records/records.ts';
import { getUserDataVersion, setUserDataVersion } from '../domain/accountSlot.ts';
import { untilAnswered } from '../domain/askAgain.ts';
import { isConnectionOpen } from '../events/webSocketConnection.ts';
import { entityCache } from '../storage/entityCache.ts';
import { KeyPartitionTable } from '../storage/keyPartitionTable.ts';
import { systemActions } from '../stores/actionSets.ts';
import { Store } from '../stores/store.ts';
import { getUserStorageData, putUserStorageData } from '../transport/dataOperations.ts';
import { failureOf } from '../transport/failureOf.ts';
import { growingWait } from '../transport/promiseUtils.ts';

const FIRST_DELAY = 1000;
const NEXT_DELAY = 5000;
const versionPlace = { partition: 'Version', key: 'UserData' } as const;

type Place = Pick<UserStorageEntry, 'partition' | 'key'>;
const isAt =
  ({ partition, key }: Place) =>
  (entry: Place) =>
    entry.partition === partition && entry.key === key;

function versionIn(entries: readonly UserStorageEntry[] | null | undefined): number {
  return Number(entries?.find(isAt(versionPlace))?.value) || 0;
}

const isNothingStored = (error: any): boolean =>
  error?.errorcode === staticConfig.errorCodes.entityNotFound || error?.status === 404;

/** Keeps the user storage here and at the back end the same, told apart by a version number. */
export class UserStorageSyncStore extends Store<{ pending: boolean }> {
  queued = false;
  #timer: ReturnType<typeof setTimeout> | undefined;
  /** Passes since the last success. */
  #failures = 0;
  /** A reload failed: until one succeeds, an upload could write over newer settings. */
  #reloadOwed = false;

  constructor() {
    super(() => ({ pending: false }), systemActions);
  }

  /** What was under way belongs to the account that signed out. */
  override reset(): void {
    clearTimeout(this.#timer);
    this.#reloadOwed = false;
    this.queued = false;
    this.#failures = 0;
    super.reset();
  }

  /** Fills the table at the start of a load. `fetch` throws when that load was stopped meanwhile. */
  async load(fetch = getUserStorageData): Promise<void> {
    const current = this.untilReset();
    const stored = entityCache.userStorage.all();
    KeyPartitionTable.load(stored);
    // The app may have ended after a new version was noted, but before its entries were written.
    setUserDataVersion(versionIn(stored));
    if (getUserDataVersion() !== 0) {
      try {
        await this.#renew(fetch);
      } catch (error) {
        log.warn('[Userstorage] The stored copy is used, it could not be compared', error);
      }
    } else {
      await this.#reload(fetch);
    }
    if (current()) this.#sendUnconfirmed();
  }

  /** Edits that never reached the back end, perhaps of an earlier run. */
  #sendUnconfirmed = (): void => {
    if (KeyPartitionTable.unconfirmed().length > 0) this.onUpdateUserStorage();
  };

  onUpdateUserStorage(): void {
    this.#keepUnconfirmed();
    if (this.state.pending) this.queued = true;
    else this.#startPass(FIRST_DELAY);
  }

  onRefreshUserStorage(): Promise<unknown> {
    return untilAnswered(
      'user storage',
      (send) => this.#renew((...place) => send(() => getUserStorageData(...place))),
      this.#sendUnconfirmed,
    );
  }

  /** A restart must not lose them. */
  #keepUnconfirmed(): void {
    for (const entry of KeyPartitionTable.unconfirmed()) {
      entityCache.userStorage.replaceOrPush({ ...entry, changed: true }, isAt(entry));
    }
  }

  async #renew(fetch = getUserStorageData): Promise<void> {
    const current = this.untilReset();
    this.#reloadOwed = true;
    const entries = await fetch(versionPlace.partition, versionPlace.key).catch((error: unknown) => {
      if (!isNothingStored(error)) throw error;
      return [];
    });
    const version = versionIn(entries);
    if (!current()) return;
    if (version !== getUserDataVersion()) await this.#reload(fetch);
    else this.#reloadOwed = false;
  }

  /** Stored copy, table and version change together, and only once everything is here. */
  async #reload(fetch = getUserStorageData): Promise<void> {
    const current = this.untilReset();
    this.#reloadOwed = true;
    const entries = (await fetch()) ?? [];
    if (!current()) return;
    // The stored copy keeps its former version, so that the next start reads all again.
    if (isWhole(entries)) void entityCache.userStorage.set(entries);
    KeyPartitionTable.load(entries);
    this.#keepUnconfirmed();
    setUserDataVersion(versionIn(entries));
    this.#reloadOwed = false;
    this.setState({});
  }

  #startPass(delay: number): void {
    clearTimeout(this.#timer);
    this.setState({ pending: true });
    this.#timer = setTimeout(() => void this.#pass(), delay);
  }

  async #pass(): Promise<void> {
    const current = this.untilReset();
    try {
      // Another phone may have changed what this one never heard of.
      if (this.#reloadOwed || KeyPartitionTable.unconfirmed().length > 0) await this.#renew();
      if (current()) await this.#upload();
      this.#failures = 0;
    } catch (error) {
      log.warn('[Userstorage] The upload failed', error);
      if (current() && failureOf(error) !== 'refused') this.#tryLater();
    }
    if (!current()) return;
    this.setState({ pending: false });
    if (!this.queued) return;
    this.queued = false;
    this.#startPass(NEXT_DELAY);
  }

  /** A stream that opens anew has everything compared, and sent, too. */
  #tryLater(): void {
    this.#timer = setTimeout(
      () => {
        if (isConnectionOpen()) this.#sendUnconfirmed();
      },
      growingWait(this.#failures++),
    );
  }

  async #upload(): Promise<void> {
    const current = this.untilReset();
    const changes = entityCache.pullChanges();
    if (changes.length === 0) return;
    const version = getUserDataVersion() + 1;
    const modifiedTime = new Date().toISOString();
    const entries = [...changes, { ...versionPlace, value: String(version) }].map((entry) => ({
      ...entry,
      modifiedTime,
    }));
    try {
      await putUserStorageData(entries);
    } catch (error) {
      if (current()) KeyPartitionTable.giveBack(changes);
      throw error;
    }
    if (!current()) return;
    KeyPartitionTable.confirm(changes);
    for (const entry of entries) entityCache.userStorage.replaceOrPush(entry, isAt(entry));
    this.#keepUnconfirmed();
    setUserDataVersion(version);
  }
}
