import { chunk } from 'es-toolkit';
import { log } from '../../log/log.ts';
import { GlobalValue } from '../../phone/globalValue.ts';
import { newId } from '../../text/uniqueId.ts';
import { decipher, encipher, prepareCipher } from './documentCipher.ts';
import { ConflictError, DocumentStore } from './documentStore.ts';
import { secureKeyStore } from './secureKeyStore.ts';

const PASS_PHRASE_KEY = 'PassPhrase';
const BULK = 100;

interface Loadable {
  load(): Promise<void>;
}

interface WaitingWrite {
  content: unknown;
  written: Promise<boolean>;
}

let account = '';
let passPhrase: string | undefined;
let preparing: Promise<string> | undefined;
let lastOperation: Promise<unknown> = Promise.resolve();
const registered = new Set<Loadable>();
const stores = new Map<string, DocumentStore>();
/** Writes at the end of the queue that haven't begun, by partition and id. */
const waitingWrites = new Map<string, WaitingWrite>();

/**
 * Documents that could neither be written nor removed, by partition and id. A database may hang until the app is closed
 * and be well at the next start: it would then serve what is outdated.
 */
const outdated = new GlobalValue<string[]>('brivola.outdatedDocuments');
const placeOf = (partition: string, id: string): string => JSON.stringify([partition, id]);

function setOutdated(places: readonly string[]): void {
  if (places.length !== (outdated.get()?.length ?? 0))
    outdated.set(places.length > 0 ? [...places] : undefined);
}

const markOutdated = (place: string): void => setOutdated([...new Set([...(outdated.get() ?? []), place])]);

/** Without an id: all documents of the partition. */
function unmarkOutdated(partition: string, id?: string): void {
  const isMeant = (place: string) =>
    id === undefined ? JSON.parse(place)[0] === partition : place === placeOf(partition, id);
  setOutdated((outdated.get() ?? []).filter((place) => !isMeant(place)));
}

const longestHold = 10_000;
let holds = 0;
/** Begins the writes that are held back. */
const held: (() => void)[] = [];

/** Called before any other operation, which must find what was written before. Later changes get their own write. */
function beginWrites(): void {
  for (const begin of held.splice(0)) begin();
  waitingWrites.clear();
}

/** One operation after the other, for all accounts. A failed one doesn't stop the next. */
function enqueue<T>(operation: () => Promise<T>): Promise<T> {
  const done = lastOperation.then(operation);
  lastOperation = done.catch(() => {});
  return done;
}

function storeOf(partition: string): DocumentStore {
  let store = stores.get(partition);
  if (!store) {
    store = new DocumentStore(`BrivolaData-${partition}`);
    stores.set(partition, store);
  }
  return store;
}

/** A new pass phrase is made only when the key store says that it has none: a failing one may still hold it. */
async function preparePassPhrase(): Promise<string> {
  const stored = await secureKeyStore.get(PASS_PHRASE_KEY);
  if (stored) return (passPhrase ??= stored);
  const made = newId();
  if (!passPhrase) await secureKeyStore.set(PASS_PHRASE_KEY, made);
  return (passPhrase ??= made);
}

async function obtainPassPhrase(): Promise<string> {
  if (passPhrase) return passPhrase;
  preparing ??= preparePassPhrase().finally(() => (preparing = undefined));
  return preparing;
}

async function read(id: string, partition: string): Promise<unknown> {
  if (outdated.get()?.includes(placeOf(partition, id))) return undefined;
  try {
    const phrase = await obtainPassPhrase();
    const document = await storeOf(partition).get(id);
    if (!document?.secure) return document?.content;
    return await decipher(document.content, phrase);
  } catch (error) {
    log.warn(`The local document ${id} cannot be read`, error);
    return undefined;
  }
}

async function write(id: string, content: unknown, secure: boolean, partition: string): Promise<boolean> {
  const store = storeOf(partition);
  let failure: unknown;
  for (let attempt = 0; attempt < 2; attempt++) {
    try {
      const phrase = await obtainPassPhrase();
      const _rev = await store.revision(id);
      // Enciphered before the transaction opens: that closes itself while anything else is awaited.
      await store.put({
        _id: id,
        _rev,
        secure,
        content: secure ? await encipher(content, phrase) : content,
      });
      unmarkOutdated(partition, id);
      return true;
    } catch (error) {
      failure = error;
    }
  }
  log.warn(`The local document ${id} cannot be written`, failure);
  // Without a document the next start fetches; with the old one it would serve what is outdated.
  if (!(failure instanceof ConflictError)) await erase(id, partition);
  return false;
}

async function erase(id: string, partition: string): Promise<void> {
  try {
    const store = storeOf(partition);
    const _rev = await store.revision(id);
    if (_rev) await store.remove([{ _id: id, _rev, _deleted: true }]);
    unmarkOutdated(partition, id);
  } catch (error) {
    markOutdated(placeOf(partition, id));
    log.warn(`The local document ${id} cannot be removed`, error);
  }
}

/**
 * The app's documents on the phone: one database per partition, by default that of the current account at the
 * moment of the call. Documents are enciphered with a pass phrase that only the phone's secure key store keeps.
 */
export const LocalDatabase = {
  get account(): string {
    return account;
  },

  /** Makes the account current and loads every registered container from its database. */
  async open(name: string): Promise<void> {
    account = name;
    prepareCipher();
    await Promise.all([...registered].map((container) => container.load()));
  },

  /** No account is current any more. */
  close(): void {
    account = '';
  },

  consider(container: Loadable): void {
    registered.add(container);
  },

  ignore(container: Loadable): void {
    registered.delete(container);
  },

  /** Nothing when there is no such document or it cannot be read, or if `isWanted` says no when it is its turn. */
  get(id: string, partition = account, isWanted = () => true): Promise<unknown> {
    beginWrites();
    return enqueue(async () => (isWanted() ? read(id, partition) : undefined));
  },

  /** True when the document is written, false when it is given up after two attempts. */
  set(id: string, content: unknown, clear = false, partition = account): Promise<boolean> {
    const place = JSON.stringify([partition, id, clear]);
    const waiting = waitingWrites.get(place);
    if (waiting) {
      // A burst of changes to one container costs one write.
      waiting.content = content;
      return waiting.written;
    }
    const { promise: written, resolve } = Promise.withResolvers<boolean>();
    const next: WaitingWrite = { content, written };
    const begin = () =>
      resolve(
        enqueue(() => {
          if (waitingWrites.get(place) === next) waitingWrites.delete(place);
          return write(id, next.content, !clear, partition);
        }),
      );
    waitingWrites.set(place, next);
    if (holds > 0) held.push(begin);
    else begin();
    return written;
  },

  /**
   * Writes wait until the function that it returns is called, for a few seconds at most: enciphering megabytes slows
   * down what the user waits for. Any other operation lets them go before itself.
   */
  holdWrites(): () => void {
    holds++;
    const release = () => {
      if (!timer) return;
      clearTimeout(timer);
      timer = undefined;
      holds--;
      if (holds === 0) for (const begin of held.splice(0)) begin();
    };
    let timer: ReturnType<typeof setTimeout> | undefined = setTimeout(release, longestHold);
    return release;
  },

  remove(id: string, partition = account): Promise<void> {
    beginWrites();
    return enqueue(() => erase(id, partition));
  },

  ids(partition = account): Promise<string[]> {
    beginWrites();
    return enqueue(async () => {
      try {
        return await storeOf(partition).ids();
      } catch (error) {
        log.warn('The local documents cannot be listed', error);
        return [];
      }
    });
  },

  /** Deletes every document of the partition. */
  clear(partition = account): Promise<{ ok: true }> {
    beginWrites();
    return enqueue(async () => {
      const store = storeOf(partition);
      const feed = await store.changes();
      const markers = feed.map(({ id, revision }) => ({ _id: id, _rev: revision, _deleted: true }) as const);
      for (const bulk of chunk(markers, BULK)) await store.remove(bulk);
      unmarkOutdated(partition);
      return { ok: true };
    });
  },

  /** Deletes the partition with its name. */
  destroy(partition: string): Promise<void> {
    beginWrites();
    return enqueue(async () => {
      await storeOf(partition).destroy();
      unmarkOutdated(partition);
    });
  },

  /** Documents enciphered with an earlier pass phrase cannot be read any more. */
  pass(phrase: string): void {
    passPhrase = phrase;
    secureKeyStore
      .set(PASS_PHRASE_KEY, phrase)
      .catch((error: unknown) => log.error('The pass phrase cannot be stored', error));
  },
};
