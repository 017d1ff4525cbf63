/** The page that was asked for; pages count from 1. */
export function cutPage<T>(all: T[], query: URLSearchParams): T[] {
  const size = Number(query.get('pagesize') ?? query.get('pageSize')) || all.length;
  const page = Math.max(1, Number(query.get('page')) || 1);
  return all.slice((page - 1) * size, page * size);
}

/** From "start" to "end" in milliseconds, never before the oldest data. */
export function timeRange(query: URLSearchParams, oldest: number): [from: number, to: number] {
  const at = (name: string) => Date.parse(query.get(name) ?? '');
  const from = at('start');
  const to = at('end');
  return [
    Math.max(oldest, Number.isNaN(from) ? 0 : from),
    Number.isNaN(to) ? Date.now() : Math.min(to, Date.now()),
  ];
}
