/** Joins segments that may be empty or hold any character to the path of a page. */
export const pathOf = (...segments: (string | undefined)[]): string =>
  segments.map((segment) => `/${encodeURIComponent(segment || '-1')}`).join('');
