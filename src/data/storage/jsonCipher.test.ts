import { expect, test, vi } from 'vitest';
import { decryptJson, encryptJson } from './jsonCipher.ts';

test('what either cipher wrote, both read; another pass phrase or a changed text fails', async () => {
  const content = { name: 'Küche 🏡', values: [0, null, ''], long: 'x'.repeat(100_000) };
  const native = await encryptJson(content, 'phrase');
  expect(await encryptJson(content, 'phrase')).not.toBe(native);
  vi.stubGlobal('crypto', { getRandomValues: crypto.getRandomValues.bind(crypto) });
  const own = await encryptJson(content, 'phrase');
  expect(await decryptJson(native, 'phrase')).toEqual(content);
  vi.unstubAllGlobals();
  expect(await decryptJson(own, 'phrase')).toEqual(content);
  await expect(decryptJson(own, 'other')).rejects.toThrow();
  await expect(decryptJson(`${own.slice(0, 40)}AAAA${own.slice(44)}`, 'phrase')).rejects.toThrow();
});
