import { expect, test, vi } from 'vitest';
import * as cipher from './documentCipher.ts';

const refusing = function refusing() {
  throw new Error('Not here');
};
class Missing extends Worker {
  constructor() {
    super(URL.createObjectURL(new Blob(['throw new Error("made to fail")'])));
  }
}

test.each([refusing, Missing])('where no worker runs, documents stay readable: %o', async (NoWorker) => {
  const Real = Worker;
  const content = { name: 'Grüne Höhe 7 🏡' };
  const stored = await cipher.encipher(content, 'phrase');
  const started = vi.fn();
  vi.stubGlobal('Worker', function start() {
    started();
    return new (NoWorker as typeof Missing)();
  });
  const address = `./documentCipher.ts?without=${NoWorker.name}`;
  const other: typeof cipher = await import(/* @vite-ignore */ address);
  expect(await other.decipher(stored, 'phrase')).toEqual(content);
  expect(started).toHaveBeenCalledOnce();
  const written = await other.encipher(content, 'phrase');
  vi.stubGlobal('Worker', Real);
  expect(await cipher.decipher(written, 'phrase')).toEqual(content);
  await expect(cipher.decipher(written, 'other')).rejects.toThrow();
});
