import { createHash } from 'node:crypto';

/** Everything that looks random in the demo comes from texts, so that two starts give the same home. */
export function chance(text: string): number {
  return createHash('sha256').update(text).digest().readUInt32BE(0) / 2 ** 32;
}

/** A version-4 UUID without hyphens, always the same for the same text. */
export function idOf(text: string): string {
  const id = createHash('sha256').update(text).digest('hex').slice(0, 32).split('');
  id[12] = '4';
  id[16] = '89ab'[parseInt(id[16], 16) % 4];
  return id.join('');
}

export function digitsOf(text: string, length: number): string {
  let digits = '';
  for (let part = 0; digits.length < length; part++) digits += String(chance(`${text}#${part}`)).slice(2, 10);
  return digits.slice(0, length);
}
