/**
 * Checks and tidies typed IP and MAC addresses, as single parts or as a whole. Tidying an IP part
 * only cuts its length: 999 stays, and `isValidIp` is what refuses it.
 */
export const normalizeIp = (text: string): string => text.slice(0, 3);

export function isValidIp(address: string): boolean {
  const parts = address.split('.');
  return (
    parts.length === 4 &&
    parts.every((part) => /^\d+$/.test(part) && Number(part) <= 255) &&
    Number(parts[0]) > 0
  );
}

/**
 * Asks only for the right number of parts with none empty, not whether they are valid.
 */
const isComplete = (fields: string[], count: number): boolean =>
  fields.length === count && !fields.includes('');

export const isIpComplete = (fields: string[]): boolean => isComplete(fields, 4);

/** What is no part of an address becomes "0". */
export const normalizeMac = (text: string): string => (/^[\da-f]{0,2}$/i.test(text) ? text : '0');

export const isValidMac = (address: string): boolean => /^[\da-f]{1,2}(:[\da-f]{1,2}){5}$/i.test(address);

export const isMacComplete = (fields: string[]): boolean => isComplete(fields, 6);
