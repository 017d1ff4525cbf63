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

/** Posts the fields as a hidden form of the app's own page. */
export function postWithOpenURL(address: string, fields: Record<string, string>, newWindow = false): void {
  const form = document.createElement('form');
  form.method = 'post';
  form.action = address;
  form.hidden = true;
  if (newWindow) form.target = '_blank';
  for (const [name, value] of Object.entries(fields)) {
    const input = document.createElement('input');
    input.type = 'hidden';
    input.name = name;
    input.value = value;
    form.append(input);
  }
  document.body.append(form);
  form.submit();
  form.remove();
}
