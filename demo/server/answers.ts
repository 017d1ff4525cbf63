import type { IncomingHttpHeaders, ServerResponse } from 'node:http';
import { gzipSync } from 'node:zlib';
import { errorCodes } from '../../src/config/errorCodes.ts';

const statuses: Partial<Record<keyof typeof errorCodes, number>> = {
  tokenLifeTimeExpired: 401,
  accessNotAllowed: 403,
  entityNotFound: 404,
  unsupportedRequest: 404,
  serviceUnavailable: 503,
  serviceBusy: 503,
};

/** Thrown anywhere while a request is served: becomes the error answer. */
export class Refusal extends Error {
  readonly status: number;
  readonly body: Record<string, unknown>;

  constructor(code: keyof typeof errorCodes, description: string, data?: unknown) {
    super(description);
    this.status = statuses[code] ?? 400;
    this.body = { errorcode: errorCodes[code], description, data };
  }
}

/** An answer that is not plain JSON: a page, a picture, a redirect. */
export class Answer {
  readonly body: string | Buffer;
  readonly type: string;
  readonly status: number;
  readonly headers: Record<string, string>;

  constructor(body: string | Buffer, type: string, status = 200, headers: Record<string, string> = {}) {
    this.body = body;
    this.type = type;
    this.status = status;
    this.headers = headers;
  }
}

export const page = (html: string, status = 200) => new Answer(html, 'text/html; charset=utf-8', status);
export const redirect = (address: string) => new Answer('', 'text/plain', 302, { Location: address });

/** Answers whose body follows their head later. */
export const lateBodies = new WeakMap<ServerResponse, Promise<unknown>>();

/** Answers that never arrive. */
export const lostAnswers = new WeakSet<ServerResponse>();

/** As every server does it: a slow phone gets the home in a third of the time. */
const isPacked = ({ body, type }: Answer, response: ServerResponse): boolean =>
  body.length > 1000 &&
  /^text|json|javascript|svg/.test(type) &&
  Boolean(response.req.headers['accept-encoding']?.includes('gzip'));

export function send(response: ServerResponse, result: unknown): void {
  if (lostAnswers.has(response)) {
    response.destroy();
    return;
  }
  const answer =
    result instanceof Answer
      ? result
      : result === undefined
        ? new Answer('', 'text/plain')
        : new Answer(JSON.stringify(result), 'application/json');
  const packed = isPacked(answer, response);
  const body = packed ? gzipSync(answer.body) : answer.body;
  response.writeHead(answer.status, {
    'Content-Type': answer.type,
    'Cache-Control': 'no-store',
    ...(packed && { 'Content-Encoding': 'gzip' }),
    ...answer.headers,
  });
  const late = lateBodies.get(response);
  if (!late) {
    response.end(body);
    return;
  }
  response.flushHeaders();
  void late.then(() => response.end(body));
}

export function sendRefusal(response: ServerResponse, refusal: Refusal): void {
  send(response, new Answer(JSON.stringify(refusal.body), 'application/json', refusal.status));
}

/** The ":name" segments of the paths. A handler reads those of its own path only. */
export type PathParams = Record<
  | 'account'
  | 'file'
  | 'host'
  | 'id'
  | 'insight'
  | 'kind'
  | 'member'
  | 'part'
  | 'pin'
  | 'serialNumber'
  | 'type'
  | 'x'
  | 'y'
  | 'z',
  string
> &
  Partial<Record<'key' | 'partition' | 'series', string>>;

/** One request, as the handlers see it. */
export interface Request {
  method: string;
  path: string;
  /** The address that the browser knows this server by. */
  origin: string;
  query: URLSearchParams;
  headers: IncomingHttpHeaders;
  /** The parsed JSON or form body. */
  body: any;
  params: PathParams;
}
