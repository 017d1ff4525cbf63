import { gcm } from '@noble/ciphers/aes.js';
import { concatBytes, randomBytes } from '@noble/ciphers/utils.js';
import { gcm as nativeGcm } from '@noble/ciphers/webcrypto.js';
import { sha256 } from '@noble/hashes/sha2.js';
import { toBytes } from '../../text/textBytes.ts';

const NONCE_LENGTH = 12;

/** The web view's own cipher is many times faster and leaves the screen alone, but it is missing on plain HTTP. */
function cipher(passPhrase: string, nonce: Uint8Array) {
  const key = sha256(new TextEncoder().encode(passPhrase));
  return (crypto.subtle ? nativeGcm : gcm)(key, nonce);
}

/** AES-256-GCM with a fresh nonce in front, as one base64 text. */
export async function encryptJson(content: unknown, passPhrase: string): Promise<string> {
  const text = toBytes(JSON.stringify(content ?? null));
  const nonce = randomBytes(NONCE_LENGTH);
  return toBase64(concatBytes(nonce, await cipher(passPhrase, nonce).encrypt(text)));
}

/** Fails when the text was enciphered with another pass phrase, or changed since. */
export async function decryptJson(enciphered: string, passPhrase: string): Promise<unknown> {
  const bytes = fromBase64(enciphered);
  const nonce = bytes.slice(0, NONCE_LENGTH);
  const text = await cipher(passPhrase, nonce).decrypt(bytes.slice(NONCE_LENGTH));
  return JSON.parse(new TextDecoder().decode(text));
}

/** The web view's own conversion takes next to no time, but older ones lack it. */
declare global {
  interface Uint8Array<TArrayBuffer extends ArrayBufferLike> {
    toBase64?(): string;
  }
  interface Uint8ArrayConstructor {
    fromBase64?(text: string): Uint8Array<ArrayBuffer>;
  }
}

function toBase64(bytes: Uint8Array): string {
  if (bytes.toBase64) return bytes.toBase64();
  let characters = '';
  // In small pieces and without spreading: on megabytes that is many times faster.
  for (let start = 0; start < bytes.length; start += 1024) {
    const piece = bytes.subarray(start, start + 1024) as unknown as number[];
    characters += String.fromCharCode.apply(null, piece);
  }
  return btoa(characters);
}

function fromBase64(text: string): Uint8Array {
  if (Uint8Array.fromBase64) return Uint8Array.fromBase64(text);
  const characters = atob(text);
  const bytes = new Uint8Array(characters.length);
  // A plain loop: documents grow to megabytes.
  for (let index = 0; index < bytes.length; index++) bytes[index] = characters.charCodeAt(index);
  return bytes;
}
