const signs: Record<string, string> = { '&': '&amp;', '<': '&lt;', '>': '&gt;', '"': '&quot;', "'": '&#39;' };

/** For foreign text, such as a device's name, that is filled into wording shown as markup. */
export const escapeMarkup = (value: unknown): string =>
  String(value ?? '').replace(/[&<>"']/g, (sign) => signs[sign]!);
