import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { ErrorRecord } from '../../records/records.ts';
import { Credentials } from './credentials.ts';
import { errorHandlerRegistry } from './errorHandlerRegistry.ts';
import { fetchInTime, textOf } from './timedFetch.ts';

const { endpoints, errorCodes, generalStatic, paths } = staticConfig;
const { ACTION_PATH, API_URL, HOME_STATE_PATH, WIFI } = endpoints.serviceApiEndPoint;

export type Method = 'GET' | 'POST' | 'PUT' | 'DELETE';

/** One call: the same record goes out in every attempt. */
export interface RequestOptions {
  requestType: Method;
  /** Stands between the server root and the path. */
  apiUrl: string;
  path: string;
  params?: string;
  /** Codes of the earlier failures that led to a retry. All attempts share the list. */
  errors: number[];
  /** Bounds the wait for the response head, and that for each further piece of the answer, in milliseconds. */
  timeout?: number;
  contentType: string;
  authenticationKey?: string;
  authenticationValue?: string;
  noResponseExpected: boolean;
  /** No error handler acts on a failure. */
  stop: boolean;
  /** Callers ask again themselves: no error handler repeats the call. */
  isAskedOnce: boolean;
  isSilent: boolean;
  isOutdated?: () => boolean;
  newerWrite?: () => Promise<any> | undefined;
}

export interface CallerOptions {
  errors?: number[];
  stop?: boolean;
  /** The home can do without: no notice covers it while the service is busy. A page that waits for this shows so itself. */
  isSilent?: boolean;
  /** Something newer has taken the call's place: it is not repeated any more. */
  isOutdated?: () => boolean;
  /** A later write of the same record, if there is one: a failed call is not repeated then, and ends as that one does. */
  newerWrite?: () => Promise<any> | undefined;
}

/** What the error handlers learn about a failed attempt. */
export interface RequestContext {
  url: string;
  options: RequestOptions;
  json: boolean;
  stop: boolean;
  errors: number[];
  /** Nobody has answered. The error may still be that of an expired token. */
  timedOut?: boolean;
  retry(code: number): Promise<any>;
  /** The user who was signed in when the call began is not signed in any more. */
  stale?(): boolean;
}

/** When a repetition of the call would do harm. */
interface Limits {
  isStale(): boolean;
  isLate(): boolean;
}

const synthesised = {
  expired: {
    status: 401,
    record: { errorcode: errorCodes.tokenLifeTimeExpired, description: 'Token has expired.' },
  },
  timedOut: {
    status: 408,
    record: { errorcode: errorCodes.serviceTimeout, description: 'The given timeout was exceeded.' },
  },
  networkFailure: {
    status: 500,
    record: { errorcode: errorCodes.brokenPipe, description: 'A network error occurred.' },
  },
};

const pinInAddress = new RegExp(`((?:^|/)${WIFI}/).+`);

/** A browser takes "\" for "/", and ".." leads it up to whatever else the server does. */
const leadingElsewhere = /^[^?#]*?(?:[\\\p{Cc}]|\/(?:\.|%2e){1,2}\s*(?:[/?#]|$))/iu;

/** One operation has a PIN as the last part of its address. */
export const withoutPin = (address: string): string => address.replace(pinInAddress, '$1***');

/** Logged lines are kept and uploaded: neither credentials nor the body may be in them. */
function loggable({ url, options, json, stop, errors }: RequestContext): object {
  const {
    authenticationValue: _value,
    params: _body,
    isOutdated: _test,
    newerWrite: _newer,
    ...harmless
  } = options;
  return {
    url: withoutPin(url),
    options: { ...harmless, path: withoutPin(options.path), errors: [...errors] },
    json,
    stop,
  };
}

const summary = ({ canceled, ok, status, statusText, url }: any): object => ({
  canceled,
  ok,
  status,
  statusText,
  url: url && withoutPin(url),
});

function responseHead(url: string, options: RequestOptions): Promise<Response> {
  const { requestType, contentType, authenticationKey, authenticationValue, params, timeout } = options;
  const headers: Record<string, string> = { 'Content-Type': contentType };
  if (authenticationKey && authenticationValue) {
    headers['Authorization'] = `${authenticationKey} ${authenticationValue}`;
  }
  const body = requestType === 'GET' ? undefined : params;
  return fetchInTime(url, { method: requestType, headers, body }, timeout);
}

/** Servers like to quote the address they refuse, and callers log the record. */
async function errorBody(response: Response, timeout?: number): Promise<ErrorRecord> {
  const text = await textOf(response, timeout).catch(() => 'The answer broke off.');
  if (response.headers.get('Content-Type')?.includes('json')) {
    try {
      const body: unknown = JSON.parse(text, (_key, value) =>
        typeof value === 'string' ? withoutPin(value) : value,
      );
      if (typeof body === 'object' && body !== null && !Array.isArray(body)) {
        // A gateway speaks for itself, and may say "Not found": the server behind it has refused nothing.
        const isRefusal = response.status === 400 || response.status === 401;
        return { ...(!isRefusal && { errorcode: errorCodes.brokenPipe }), ...body } as ErrorRecord;
      }
    } catch {
      // Not the back end's own answer; told as text.
    }
  }
  return { errorcode: errorCodes.brokenPipe, description: `A network error occurred: ${withoutPin(text)}` };
}

async function attempt(root: string, options: RequestOptions, limits: Limits): Promise<any> {
  const url = root + options.apiUrl + options.path;
  const target = `[${options.requestType}] /${withoutPin(options.path)}`;
  const started = Date.now();
  const took = () => `${target} took: ${Date.now() - started}ms`;
  let error: ErrorRecord | undefined;

  const context: RequestContext = {
    url,
    options,
    json: !options.noResponseExpected,
    stop: options.stop,
    errors: options.errors,
    stale: limits.isStale,
    async retry(code) {
      if (limits.isStale() || limits.isLate()) throw error;
      options.errors.push(code);
      return options.newerWrite?.() ?? attempt(root, options, limits);
    },
  };

  /** The response for a request that got none, so that both kinds of failure go the same way. */
  const withoutAnswer = (failure: any): Response => {
    log.info(`[#2SEC Error]${took()}`);
    log.error('Request error', loggable(context), summary(failure));
    context.timedOut = Boolean(failure.canceled);
    const isWithOldToken = options.authenticationKey === 'Bearer' && Credentials.isExpired;
    const timeoutCause = isWithOldToken ? 'expired' : 'timedOut';
    const { status, record } = synthesised[failure.canceled ? timeoutCause : 'networkFailure'];
    error = { ...record };
    return new Response(null, { status });
  };

  log.info(`[#2SEC Request Started]${target}]`);
  let response = await responseHead(url, options).catch(withoutAnswer);
  log.info(`[#2SEC Response]${took()}`);
  if (response.ok) {
    try {
      const text = await textOf(response, options.timeout);
      // Its caller would show or store it as the next user's.
      if (!limits.isStale()) return context.json ? JSON.parse(text) : text;
    } catch (failure) {
      // Anything else means that the network has failed in the middle of the answer.
      if (failure instanceof SyntaxError) throw failure;
      response = withoutAnswer(failure);
    }
    if (limits.isStale()) throw new Error('The user who sent the request is not signed in any more');
  }

  error ??= await errorBody(response, options.timeout);
  error.status = response.status;
  log.error('Request error response', loggable(context), summary(response), { ...error });
  error.retry = context.retry;
  return options.newerWrite?.() ?? errorHandlerRegistry.handle(response, context, error);
}

/** A garage door must not move long after the tap, nor may "Nobody is at home" hold for those who have come since. */
const commands = new Set([`POST ${API_URL}${ACTION_PATH}`, `PUT ${API_URL}${HOME_STATE_PATH}`]);

/** Sends the call and lets the handlers of its failures have their turn. */
export function request<T>(root: string, options: RequestOptions): Promise<T> {
  if (leadingElsewhere.test(`${options.apiUrl}${options.path}`)) {
    const { invalidParameter } = errorCodes;
    return Promise.reject({ errorcode: invalidParameter, description: 'The address leads elsewhere.' });
  }
  const isForUser = options.authenticationKey === 'Bearer' && Credentials.accountName !== '';
  const isSameUser = Credentials.untilSignOut();
  const begun = Date.now();
  const isCommand = commands.has(`${options.requestType} ${options.apiUrl}${options.path}`);
  return attempt(root, options, {
    isStale: () => isForUser && !isSameUser(),
    isLate: () => options.isOutdated?.() || (isCommand && Date.now() - begun >= generalStatic.LONG_TIMEOUT),
  });
}

function build(
  apiUrl: string,
  [authenticationKey, authenticationValue]: [key?: string, value?: string],
  requestType: Method,
  path: string,
  timeout?: number,
  params?: string,
  noResponseExpected?: boolean,
  options?: CallerOptions,
): RequestOptions {
  return {
    requestType,
    apiUrl,
    path: path.replace(/^\//, ''),
    params,
    errors: options?.errors ?? [],
    timeout: askingOnce?.timeout ?? timeout,
    contentType: 'application/json',
    authenticationKey,
    authenticationValue,
    noResponseExpected: Boolean(noResponseExpected),
    stop: Boolean(options?.stop),
    isAskedOnce: askingOnce !== undefined,
    isSilent: Boolean(options?.isSilent),
    isOutdated: options?.isOutdated,
    newerWrite: options?.newerWrite,
  };
}

/** While `askOnce` calls its question. */
let askingOnce: { timeout?: number } | undefined;

/**
 * For callers that decide when to ask again: a failure of what `ask` sends before its first `await` comes at once.
 * A new token, new terms and a lost session are seen to as always. `timeout` takes the place of the call's own.
 */
export function askOnce<T>(ask: () => T, timeout?: number): T {
  const outer = askingOnce;
  askingOnce = { timeout };
  try {
    return ask();
  } finally {
    askingOnce = outer;
  }
}

const bearer = (): [string, string | undefined] => ['Bearer', Credentials.accessToken];

type ServerRoot = 'apiServerIp' | 'dataServerIp' | 'authServerIp';

const signedInServer =
  (root: ServerRoot, apiUrl: string) =>
  <T = any>(
    method: Method,
    path: string,
    timeout?: number,
    body?: string,
    noResponseExpected?: boolean,
    options?: CallerOptions,
  ): Promise<T> =>
    request(paths[root], build(apiUrl, bearer(), method, path, timeout, body, noResponseExpected, options));

const serverWithOwnScheme =
  (root: ServerRoot) =>
  <T = any>(
    method: Method,
    path: string,
    timeout?: number,
    body?: string,
    options?: CallerOptions,
    scheme?: string,
    value?: string,
  ): Promise<T> =>
    request(paths[root], build('/', [scheme, value], method, path, timeout, body, false, options));

export const requestServerApi = signedInServer('apiServerIp', API_URL);
export const requestServerData = signedInServer('dataServerIp', endpoints.serviceDataEndPoint.DATA_API_URL);
export const requestAccountManagement = signedInServer(
  'apiServerIp',
  endpoints.accountManagementEndPoint.ACCOUNT_URL,
);
export const requestServerAuth = serverWithOwnScheme('authServerIp');
/** @public */
export const requestServerRoot = serverWithOwnScheme('apiServerIp');

export function requestServerResources<T = any>(method: Method, path: string, timeout?: number): Promise<T> {
  return request(paths.resourcesServerIp, build('/', bearer(), method, path, timeout, ''));
}

/** Plain HTTP to whoever answered the search in the local network: the token stays here. */
export function requestLocalShc<T = any>(
  method: Method,
  address: string,
  path: string,
  timeout?: number,
  body?: string,
  noResponseExpected?: boolean,
  options?: CallerOptions,
): Promise<T> {
  return request('http://', build(address, [], method, path, timeout, body, noResponseExpected, options));
}
