import { staticConfig } from '../config/staticConfig.ts';
import { findSigned } from '../data/storage/documentCipher.ts';
import type { SignedJson } from '../data/storage/jsonSignature.ts';
import type { RawPlugin } from '../records/records.ts';

const signedParts = ({ id, version, type, content, signature = '' }: RawPlugin): SignedJson => ({
  content: [id, version, type, content],
  signature,
});

/** What the answer depends on. */
const partsOf = ({ id, version, type, content, signature }: RawPlugin) => [
  staticConfig.constants.pluginPublicKey,
  ...[id, version, type, content, signature],
];
const foundValid = new WeakMap<RawPlugin, unknown[]>();

async function check(bundles: readonly RawPlugin[]): Promise<void> {
  const { pluginPublicKey } = staticConfig.constants;
  const open = bundles.filter((raw) => raw.signature && !isSignatureValid(raw));
  if (!pluginPublicKey || !open.length) return;
  const parts = open.map(partsOf);
  const answers = await findSigned(open.map(signedParts), pluginPublicKey);
  for (const [index, raw] of open.entries()) if (answers[index]) foundValid.set(raw, parts[index]!);
}

let lastCheck: Promise<void> = Promise.resolve();

/**
 * What `isSignatureValid` then answers. Many bundles at once, beside the app. One call after the other: a start asks for
 * the same ones again while they are being checked.
 */
export function checkSignatures(bundles: readonly RawPlugin[]): Promise<void> {
  const done = lastCheck.then(() => check(bundles));
  lastCheck = done.catch(() => {});
  return done;
}

/** Whether the publisher signed exactly this id, version, type and script. What nobody has checked is not trusted. */
export function isSignatureValid(raw: RawPlugin): boolean {
  const parts = partsOf(raw);
  return foundValid.get(raw)?.every((part, index) => part === parts[index]) ?? false;
}
