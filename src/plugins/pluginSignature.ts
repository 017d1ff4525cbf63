import { ed25519 } from '@noble/curves/ed25519.js';
import { staticConfig } from '../config/staticConfig.ts';
import type { RawPlugin } from '../records/records.ts';

const bytes = (base64: string) => Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));

/** Whether the publisher signed exactly this id, version, type and script. Without a public key nothing is trusted. */
export function isSignatureValid({ id, version, type, content, signature }: RawPlugin): boolean {
  const { pluginPublicKey } = staticConfig.constants;
  if (!pluginPublicKey || !signature) return false;
  try {
    const signed = new TextEncoder().encode(JSON.stringify([id, version, type, content]));
    return ed25519.verify(bytes(signature), signed, bytes(pluginPublicKey));
  } catch {
    return false;
  }
}
