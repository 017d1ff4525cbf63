/*
 * Round trips through `encryptJson` and `decryptJson`, crossing the web view's cipher with the
 * JavaScript one, and a text in the older base64 form.
 */
import { expect, test, vi } from 'vitest';
import { decryptJson, encryptJson } from './jsonCipher.ts';

test('what either cipher wrote, both read; another pass phrase or a changed content fails', async () => {
  const content = { name: 'Küche 🏡', values: [0, null, ''], long: 'x'.repeat(100_000) };
  const native = await encryptJson(content, 'phrase');
  // The fresh nonce makes each result differ.
  expect(await encryptJson(content, 'phrase')).not.toEqual(native);
  // Without `subtle` the JavaScript cipher is chosen; the nonce still needs random values.
  vi.stubGlobal('crypto', { getRandomValues: crypto.getRandomValues.bind(crypto) });
  const own = await encryptJson(content, 'phrase');
  expect(await decryptJson(native, 'phrase')).toEqual(content);
  vi.unstubAllGlobals();
  expect(await decryptJson(own, 'phrase')).toEqual(content);
  await expect(decryptJson(own, 'other')).rejects.toThrow();
  // Byte 40 lies behind the 12 bytes of nonce, so the enciphered content no longer matches its GCM
  // tag.
  own[40]! ^= 1;
  await expect(decryptJson(own, 'phrase')).rejects.toThrow();
});

test('what the first versions of the app have stored stays readable', async () => {
  const stored = 'yxHwoQnjdQRi0L8La7AyH/Ap96FFzlTdPY3lQ2BZ6WhFNEOkBI6izCcMCmVXEkM4zFY=';
  expect(await decryptJson(stored, 'phrase')).toEqual({ name: 'Küche 🏡' });
});
