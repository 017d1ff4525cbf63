import { createHash } from 'node:crypto';

/**
 * Everything that looks random in the demo comes from texts, so that two starts give the same home. Histories ask
 * by the ten thousand: a small hash will do.
 */
export function chance(text: string): number {
  let hash = 0x811c9dc5;
  for (let index = 0; index < text.length; index++) {
    hash = Math.imul(hash ^ text.charCodeAt(index), 0x01000193);
  }
  hash = Math.imul(hash ^ (hash >>> 16), 0x85ebca6b);
  hash = Math.imul(hash ^ (hash >>> 13), 0xc2b2ae35);
  return ((hash ^ (hash >>> 16)) >>> 0) / 2 ** 32;
}

/** A version-4 UUID without hyphens, always the same for the same text. */
export function idOf(text: string): string {
  const id = createHash('sha256').update(text).digest('hex').slice(0, 32).split('');
  id[12] = '4';
  id[16] = '89ab'[parseInt(id[16]!, 16) % 4]!;
  return id.join('');
}

export function digitsOf(text: string, length: number): string {
  let digits = '';
  for (let part = 0; digits.length < length; part++) digits += String(chance(`${text}#${part}`)).slice(2, 10);
  return digits.slice(0, length);
}
