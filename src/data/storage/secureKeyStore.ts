import { phone, type SecureKeyValueStore } from '../../phone/phone.ts';
import { inTime } from './inTime.ts';

function service(): SecureKeyValueStore {
  const store = phone().secureStore;
  if (!store) throw new Error('This phone offers no secure key store');
  return store;
}

const answering = <T>(answer: Promise<T>): Promise<T> => inTime(answer, 'secure key store');

const reads = new Map<string, Promise<string | undefined>>();

/** The phone's secure key-value store. Every operation fails rather than waits for ever. */
export const secureKeyStore = {
  /** Nothing when there is no such key. While a read of the key hangs, further callers get the same read. */
  async get(key: string): Promise<string | undefined> {
    let read = reads.get(key);
    if (!read) {
      const answer = service().get(key);
      read = answering(answer);
      reads.set(key, read);
      const settled = () => void reads.delete(key);
      answer.then(settled, settled);
    }
    return (await read) ?? undefined;
  },

  async set(key: string, value: string): Promise<void> {
    await answering(service().set(key, value));
  },

  async remove(key: string): Promise<void> {
    await answering(service().remove(key));
  },
};
