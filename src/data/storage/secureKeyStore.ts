import { staticConfig } from '../../config/staticConfig.ts';
import { phone, type SecureKeyValueStore } from '../../shell/bridge/phone.ts';

function service(): SecureKeyValueStore {
  const store = phone().secureStore;
  if (!store) throw new Error('This phone offers no secure key store');
  return store;
}

/** A key store that hangs must not hold up the start. */
function inTime<T>(answer: Promise<T>): Promise<T> {
  return new Promise((resolve, reject) => {
    const late = () => reject(new Error('The secure key store does not answer'));
    const timer = setTimeout(late, staticConfig.generalStatic.SHORT_TIMEOUT);
    answer.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

const reads = new Map<string, Promise<string | undefined>>();

/** The phone's secure key-value store. Every operation fails rather than waits for ever. */
export const secureKeyStore = {
  /** Nothing when there is no such key. Whoever asks while a read hangs shares its fate, and waits no second time. */
  async get(key: string): Promise<string | undefined> {
    let read = reads.get(key);
    if (!read) {
      const answer = service().get(key);
      read = inTime(answer);
      reads.set(key, read);
      const settled = () => void reads.delete(key);
      answer.then(settled, settled);
    }
    return (await read) ?? undefined;
  },

  async set(key: string, value: string): Promise<void> {
    await inTime(service().set(key, value));
  },

  async remove(key: string): Promise<void> {
    await inTime(service().remove(key));
  },
};
