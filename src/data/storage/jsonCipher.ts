import { gcm } from '@noble/ciphers/aes.js';
import { managedNonce } from '@noble/ciphers/utils.js';
import { sha256 } from '@noble/hashes/sha2.js';

// A fresh random nonce for every text, kept in front of it.
const cipher = (passPhrase: string) => managedNonce(gcm)(sha256(new TextEncoder().encode(passPhrase)));

/** AES-256-GCM, as one base64 text. */
export function encryptJson(content: unknown, passPhrase: string): string {
  const text = new TextEncoder().encode(JSON.stringify(content ?? null));
  return toBase64(cipher(passPhrase).encrypt(text));
}

/** Throws when the text was enciphered with another pass phrase, or changed since. */
export function decryptJson(enciphered: string, passPhrase: string): unknown {
  const text = cipher(passPhrase).decrypt(Uint8Array.from(atob(enciphered), (byte) => byte.charCodeAt(0)));
  return JSON.parse(new TextDecoder().decode(text));
}

function toBase64(bytes: Uint8Array): string {
  let characters = '';
  // In pieces: a call takes only so many arguments.
  for (let start = 0; start < bytes.length; start += 0x8000) {
    characters += String.fromCharCode(...bytes.subarray(start, start + 0x8000));
  }
  return btoa(characters);
}
