import { ed25519 } from '@noble/curves/ed25519.js';
import { toBytes } from '../../text/textBytes.ts';

export interface SignedJson {
  content: unknown;
  /** Of the content's JSON, by Ed25519, as base64 text. */
  signature: string;
}

const fromBase64 = (text: string) => Uint8Array.from(atob(text), (character) => character.charCodeAt(0));

function isSigned({ content, signature }: SignedJson, publicKey: string): boolean {
  try {
    return ed25519.verify(fromBase64(signature), toBytes(JSON.stringify(content)), fromBase64(publicKey));
  } catch {
    return false;
  }
}

/**
 * Tells for each whether the signature fits. The web view's own means take a hundredth of the time, but are missing on
 * plain HTTP and in older web views.
 */
export async function findSigned(list: readonly SignedJson[], publicKey: string): Promise<boolean[]> {
  try {
    const key = await crypto.subtle.importKey('raw', fromBase64(publicKey), 'Ed25519', false, ['verify']);
    return await Promise.all(
      list.map(({ content, signature }) =>
        crypto.subtle.verify('Ed25519', key, fromBase64(signature), toBytes(JSON.stringify(content))),
      ),
    );
  } catch {
    return list.map((signed) => isSigned(signed, publicKey));
  }
}
