/** Standard base64 over the UTF-8 bytes of the text. */
export function toBase64(text: string): string {
  return btoa(Array.from(new TextEncoder().encode(text), (byte) => String.fromCharCode(byte)).join(''));
}

/** Any text, such as the path of the page to open afterwards, as one segment of a path. */
export const toPathSegment = (text: string): string => encodeURIComponent(toBase64(text));

/** Nothing for a text that is no base64. */
export function fromBase64(base64: string): string | undefined {
  try {
    const bytes = Uint8Array.from(atob(base64), (character) => character.charCodeAt(0));
    return new TextDecoder('utf-8', { fatal: true }).decode(bytes);
  } catch {
    return undefined;
  }
}
