function decode(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** The query of an address; it ends at a "#" that follows the "?". */
export function queryStringToJSON(text: string): Record<string, string> {
  const query = text.split('?')[1]?.split('#')[0];
  const values: Record<string, string> = {};
  for (const piece of query?.split('&') ?? []) {
    if (!piece) continue;
    // Codes may hold "=" themselves.
    const end = piece.indexOf('=');
    if (end < 0) values[piece] = '';
    else values[piece.slice(0, end)] = decode(piece.slice(end + 1));
  }
  return values;
}
