export type RouteParams = Record<string, string>;

export interface RoutePattern {
  match(path: string): RouteParams | undefined;
}

const escaped = (text: string) => text.replace(/[.*+?^${}|[\]\\]/g, '\\$&');

/** A value that cannot be decoded is handed over as it stands. */
function decoded(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    return segment;
  }
}

/**
 * ":name" takes one path segment, a part in parentheses may be missing. The whole path must match, letter case and a
 * "/" at the end included.
 */
export function routePattern(pattern: string): RoutePattern {
  const names: string[] = [];
  const source = pattern
    .split(/(:\w+|[()])/)
    .map((piece) => {
      if (piece === '(') return '(?:';
      if (piece === ')') return ')?';
      if (!piece.startsWith(':')) return escaped(piece);
      names.push(piece.slice(1));
      return '([^/]+)';
    })
    .join('');
  const expression = new RegExp(`^${source}$`);
  return {
    match(path) {
      const found = expression.exec(path);
      if (!found) return undefined;
      const values = names.flatMap((name, index) => {
        const value = found[index + 1];
        return value === undefined ? [] : [[name, decoded(value)]];
      });
      return Object.fromEntries(values) as RouteParams;
    },
  };
}
