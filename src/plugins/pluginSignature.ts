import { ed25519 } from '@noble/curves/ed25519.js';
import { staticConfig } from '../config/staticConfig.ts';
import type { RawPlugin } from '../records/records.ts';
import { toBytes } from '../text/textBytes.ts';

const bytes = (base64: string) => Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));

const signedBytes = ({ id, version, type, content }: RawPlugin) =>
  toBytes(JSON.stringify([id, version, type, content]));

/** What the answer depends on. */
const partsOf = ({ id, version, type, content, signature }: RawPlugin) => [
  staticConfig.constants.pluginPublicKey,
  ...[id, version, type, content, signature],
];
const foundValid = new WeakMap<RawPlugin, unknown[]>();

function isKnown(raw: RawPlugin): boolean {
  const parts = partsOf(raw);
  return foundValid.get(raw)?.every((part, index) => part === parts[index]) ?? false;
}

/**
 * Checks many bundles at once by the web view's own means, so that `isSignatureValid` has its answer ready. They take a
 * hundredth of the time, but are missing on plain HTTP and in older web views.
 */
export async function checkSignatures(bundles: readonly RawPlugin[]): Promise<void> {
  const { pluginPublicKey } = staticConfig.constants;
  const open = bundles.filter((raw) => raw.signature && !isKnown(raw));
  if (!pluginPublicKey || !open.length || !globalThis.crypto?.subtle) return;
  try {
    const key = await crypto.subtle.importKey('raw', bytes(pluginPublicKey), 'Ed25519', false, ['verify']);
    await Promise.all(
      open.map(async (raw) => {
        const parts = partsOf(raw);
        const isValid = await crypto.subtle.verify('Ed25519', key, bytes(raw.signature!), signedBytes(raw));
        if (isValid) foundValid.set(raw, parts);
      }),
    );
  } catch {
    // `isSignatureValid` finds out by itself.
  }
}

/** Whether the publisher signed exactly this id, version, type and script. Without a public key nothing is trusted. */
export function isSignatureValid(raw: RawPlugin): boolean {
  const { pluginPublicKey } = staticConfig.constants;
  if (!pluginPublicKey || !raw.signature) return false;
  if (isKnown(raw)) return true;
  try {
    const isValid = ed25519.verify(bytes(raw.signature), signedBytes(raw), bytes(pluginPublicKey));
    if (isValid) foundValid.set(raw, partsOf(raw));
    return isValid;
  } catch {
    return false;
  }
}
