import type { IncomingMessage } from 'node:http';
import { text } from 'node:stream/consumers';
import { Refusal } from './answers.ts';

/** Path and query; whatever cannot be read is the start page. */
export const addressOf = ({ url }: IncomingMessage): URL =>
  URL.parse(`http://home${url}`) ?? new URL('http://home/');

/** Where the phone found this server: a proxy in between passes that on, such as the one of a cloud workspace. */
export function originOf({ headers }: IncomingMessage): string {
  // Each of several proxies adds its own at the end.
  const forwarded = (name: string) => headers[`x-forwarded-${name}`]?.toString().split(',')[0]!.trim();
  return `${forwarded('proto') || 'http'}://${forwarded('host') || headers.host}`;
}

/** JSON and forms are parsed; anything else stays text. */
export async function readBody(request: IncomingMessage): Promise<unknown> {
  if (request.method === 'GET' || request.method === 'HEAD') return undefined;
  const body = await text(request);
  if (!body) return undefined;
  const type = request.headers['content-type'] ?? '';
  if (type.includes('form-urlencoded')) return Object.fromEntries(new URLSearchParams(body));
  if (!type.includes('json')) return body;
  try {
    return JSON.parse(body);
  } catch {
    throw new Refusal('requestContentInvalid', 'The body is no JSON');
  }
}
