/*
 * Turns a table keyed by method and path into a list of routes and finds the handler for a request
 * in it. The constructor expands optional segments and sorts the list once, so that the search can
 * take the first route that fits and hand back its handler with the values of the ":" segments.
 */
import type { PathParams, Request } from './answers.ts';

export type Handler<R extends Request = Request> = (request: R) => unknown;

interface Route<R extends Request> {
  method: string;
  segments: string[];
  handler: Handler<R>;
}

const segmentsOf = (path: string) => path.split('/').filter(Boolean);

function decoded(segment: string): string {
  try {
    return decodeURIComponent(segment);
  } catch {
    // A malformed escape such as "%zz" is taken literally, where decodeURIComponent would throw.
    return segment;
  }
}

/** Literal segments win over ids, whatever the order of the table. */
function isMoreLiteral(a: Route<any>, b: Route<any>): number {
  // One digit per segment, compared from the left: "device/list" weighs 00 and "device/:id" 01, so
  // the literal route is tried first.
  const weight = ({ segments }: Route<any>) =>
    segments.map((segment) => (segment.startsWith(':') ? '1' : '0')).join('');
  return weight(a).localeCompare(weight(b));
}

/** Paths are written "GET device/:id"; a last segment ":name?" may be missing. */
export class Routes<R extends Request = Request> {
  #routes: Route<R>[] = [];

  constructor(base: string, table: Record<string, Handler<R>>) {
    for (const [key, handler] of Object.entries(table)) {
      const [method, path] = key.split(' ') as [string, string];
      const segments = segmentsOf(base + path);
      const names = segments.map((segment) => segment.replace('?', ''));
      this.#routes.push({ method, segments: names, handler });
      // Each optional segment at the end adds a shorter route: "a/:b?" is stored as "a/:b" and as
      // "a".
      for (let end = segments.length; segments[end - 1]?.endsWith('?'); end--) {
        this.#routes.push({ method, segments: names.slice(0, end - 1), handler });
      }
    }
    this.#routes = this.#routes.toSorted(isMoreLiteral);
  }

  find(method: string, path: string): { handler: Handler<R>; params: PathParams } | undefined {
    // Split first, decoded afterwards: an encoded slash (%2F) stays inside its segment.
    const given = segmentsOf(path.replace(/&$/, '')).map(decoded);
    for (const { method: wanted, segments, handler } of this.#routes) {
      if (wanted !== method || segments.length !== given.length) continue;
      const params: Record<string, string> = {};
      const fits = given.every((text, index) => {
        const segment = segments[index]!;
        if (!segment.startsWith(':')) return segment === text;
        params[segment.slice(1)] = text;
        return true;
      });
      if (fits) return { handler, params: params as PathParams };
    }
    return undefined;
  }
}
