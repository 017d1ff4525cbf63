/*
 * Signs one content with a fresh Ed25519 key pair and expects `findSigned` to accept only the
 * untouched pair of content and signature.
 */
import { ed25519 } from '@noble/curves/ed25519.js';
import { expect, test, vi } from 'vitest';
import { toBytes } from '../../text/textBytes.ts';
import { findSigned } from './jsonSignature.ts';

const base64 = (bytes: Uint8Array) => btoa(String.fromCharCode(...bytes));

test.each([
  ['by the web view', crypto],
  ['without its help', {}],
])('a changed content or a broken signature is found %s', async (_, available) => {
  const { secretKey, publicKey } = ed25519.keygen();
  const content = ['Küche', 1, null];
  const signature = base64(ed25519.sign(toBytes(JSON.stringify(content)), secretKey));
  // Follows `keygen`, which needs random bytes from the global `crypto`. With `{}` there,
  // `crypto.subtle.importKey` throws and `findSigned` takes its fallback.
  vi.stubGlobal('crypto', available);
  const list = [
    { content, signature },
    { content: ['Küche', 2, null], signature },
    { content, signature: 'none at all' },
    { content, signature: '' },
  ];
  expect(await findSigned(list, base64(publicKey))).toEqual([true, false, false, false]);
});
