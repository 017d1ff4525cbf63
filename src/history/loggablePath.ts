const secretSegments = new Set(['load', 'auth']);

/** A path as it may stand in a log: the addresses of the sign-in carry its code. */
export function loggablePath(path: string): string {
  const [, segment = ''] = path.split(/[/?#]/, 2);
  return secretSegments.has(segment.toLowerCase()) ? `/${segment}` : path;
}
