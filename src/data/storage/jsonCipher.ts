import { gcm } from '@noble/ciphers/aes.js';
import { concatBytes, randomBytes } from '@noble/ciphers/utils.js';
import { gcm as nativeGcm } from '@noble/ciphers/webcrypto.js';
import { sha256 } from '@noble/hashes/sha2.js';

const NONCE_LENGTH = 12;

/** The web view's own cipher is many times faster, but it is missing on plain HTTP. */
function cipher(passPhrase: string, nonce: Uint8Array) {
  const key = sha256(new TextEncoder().encode(passPhrase));
  return (crypto.subtle ? nativeGcm : gcm)(key, nonce);
}

const through = (content: BlobPart, stream: CompressionStream | DecompressionStream): Response =>
  new Response(new Blob([content]).stream().pipeThrough(stream));

/** Packed, then AES-256-GCM with a fresh nonce in front. */
export async function encryptJson(content: unknown, passPhrase: string): Promise<Uint8Array<ArrayBuffer>> {
  const packed = through(JSON.stringify(content ?? null), new CompressionStream('deflate-raw'));
  const nonce = randomBytes(NONCE_LENGTH);
  const bytes = new Uint8Array(await packed.arrayBuffer());
  return concatBytes(nonce, await cipher(passPhrase, nonce).encrypt(bytes));
}

/**
 * Fails when the content was enciphered with another pass phrase, or changed since. The first versions of the app have
 * stored it unpacked, as base64 text.
 */
export async function decryptJson(
  enciphered: Uint8Array<ArrayBuffer> | string,
  passPhrase: string,
): Promise<unknown> {
  const isPacked = typeof enciphered !== 'string';
  const bytes = isPacked
    ? enciphered
    : Uint8Array.from(atob(enciphered), (character) => character.charCodeAt(0));
  const nonce = bytes.slice(0, NONCE_LENGTH);
  const content = await cipher(passPhrase, nonce).decrypt(bytes.slice(NONCE_LENGTH));
  return (isPacked ? through(content, new DecompressionStream('deflate-raw')) : new Response(content)).json();
}
