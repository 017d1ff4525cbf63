/*
 * Loads a fresh copy of the cipher module for each of three broken workers: one that cannot be
 * constructed, one whose script throws, and one that never answers. What the copy reads and writes
 * without a worker must fit what the module produces with a real one.
 */
import { expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import * as cipher from './documentCipher.ts';

const refusing = function refusing() {
  throw new Error('Not here');
};
class Missing extends Worker {
  constructor() {
    super(URL.createObjectURL(new Blob(['throw new Error("made to fail")'])));
  }
}
class Silent extends Worker {
  constructor() {
    super(URL.createObjectURL(new Blob([''])));
  }
}

test.each([refusing, Missing, Silent])(
  'where no worker runs, documents stay readable: %o',
  async (NoWorker) => {
    const Real = Worker;
    const content = { name: 'Grüne Höhe 7 🏡' };
    const stored = await cipher.encipher(content, 'phrase');
    const started = vi.fn();
    vi.stubGlobal('Worker', function start() {
      started();
      return new (NoWorker as typeof Missing)();
    });
    const asked = vi.spyOn(Real.prototype, 'postMessage');
    vi.spyOn(staticConfig.generalStatic, 'SHORT_TIMEOUT', 'get' as never).mockReturnValue(100 as never);
    // The differing query makes the browser load a separate module, whose worker and failure flag
    // start unset.
    const address = `./documentCipher.ts?without=${NoWorker.name}`;
    const other: typeof cipher = await import(/* @vite-ignore */ address);
    expect(await other.decipher(stored, 'phrase')).toEqual(content);
    const written = await other.encipher(content, 'phrase');
    // Only the first question waited for an answer.
    expect(started).toHaveBeenCalledOnce();
    // None when the constructor throws, otherwise one: after the first failure the module stops
    // asking.
    expect(asked.mock.calls.length).toBeLessThan(2);
    vi.stubGlobal('Worker', Real);
    expect(await cipher.decipher(written, 'phrase')).toEqual(content);
    await expect(cipher.decipher(written, 'other')).rejects.toThrow();
  },
);
