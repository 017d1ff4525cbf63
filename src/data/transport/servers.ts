import { staticConfig } from '../../config/staticConfig.ts';
import { asSegment } from '../../text/linkHelpers.ts';
import { onDeInitialize } from '../stores/cleanUps.ts';
import {
  type CallerOptions,
  type Method,
  requestAccountManagement,
  requestServerApi,
  requestServerData,
} from './requestLayer.ts';

/** The notation of the catalogue of operations: one server, one method, one address, one body. */

export interface Options extends CallerOptions {
  timeout?: number;
  /** Names what the body holds, if that is a part of the record: writes of other parts don't take its place. */
  part?: string;
}

/** A text goes out unchanged, everything else as JSON. */
type Body = string | object;
/** Nothing where the address lacks the id it needs. */
type Path = string | undefined;

interface Write {
  outcome?: Promise<unknown>;
  /** The next one of the same record. */
  newer?: Promise<unknown>;
}

/** The last write of each record, by its address. */
const lastWrites = new Map<string, Write>();
onDeInitialize(() => lastWrites.clear());

/** Some addresses stand for all records of a kind: only the body says which one is written. */
function addressOfRecord(path: string, body: object): string {
  const { id, accountName, name } = body as Partial<Record<string, string>>;
  const key = id ?? accountName ?? name;
  return key && !path.endsWith(asSegment(key)) ? join(path, key) : path;
}

/**
 * Sends a write that gives way to the next one of the same record: repeated after a failure, the older choice would
 * replace the newer one.
 */
function sendWrite<T>(address: string, send: (options: CallerOptions) => Promise<T>): Promise<T> {
  const former = lastWrites.get(address);
  const write: Write = {};
  lastWrites.set(address, write);
  const outcome = send({ newerWrite: () => write.newer });
  write.outcome = outcome;
  if (former) former.newer = outcome;
  return outcome;
}

function server(send: typeof requestServerApi) {
  const start = <T>(noAnswer: boolean, method: Method, path: Path, body?: Body, options: Options = {}) => {
    if (path === undefined) {
      const { missingArgument } = staticConfig.errorCodes;
      // Without its id the address would name the whole collection.
      return Promise.reject({ errorcode: missingArgument, description: 'The id or type is missing.' });
    }
    const text = typeof body === 'string' ? body : JSON.stringify(body);
    const timeout = options.timeout ?? staticConfig.generalStatic.LONG_TIMEOUT;
    const call = (more?: CallerOptions) =>
      send<T>(method, path, timeout, text, noAnswer, { ...options, ...more });
    const isWrite = method === 'PUT' || method === 'DELETE';
    // A list tells what has changed in it, not all that there is.
    if (!isWrite || Array.isArray(body)) return call();
    return sendWrite(join(addressOfRecord(path, Object(body)), options.part), call);
  };
  return {
    /** Resolves with the JSON answer. */
    ask: <T = any>(method: Method, path: Path, body?: Body, options?: Options): Promise<T> =>
      start<T>(false, method, path, body, options),
    /** Expects no answer: an empty one is right. */
    tell: (method: Method, path: Path, body?: Body, options?: Options): Promise<string> =>
      start<string>(true, method, path, body, options),
    /**
     * Reads a record that is to be changed. A change that is still on its way must be in it: the write that follows takes
     * its place, and it would be lost.
     */
    async latest<T = any>(path: Path): Promise<T> {
      await lastWrites.get(path ?? '')?.outcome?.catch(() => {});
      return start<T>(false, 'GET', path);
    },
  };
}

export const api = server(requestServerApi);
export const data = server(requestServerData);
export const account = server(requestAccountManagement);

type Value = string | number | boolean | null | undefined;
const isGiven = (value: Value): boolean => value !== undefined && value !== null;

/** The address of one entity, or of something `below` it; none without its id. */
export const entity = (collection: string, id: string | undefined, ...below: string[]): Path =>
  id ? [collection, asSegment(id), ...below].join('/') : undefined;

/** Leaves out the parts that are not given. Only the first one is taken as it stands. */
export const join = (start: string, ...parts: Value[]): string =>
  [start, ...parts.filter(isGiven).map((part) => asSegment(String(part)))].join('/');

/** "?" and the given parameters, URL-encoded; "" when there are none. */
export function formQuery(parameters: Record<string, Value>): string {
  const given = Object.entries(parameters).filter(([, value]) => isGiven(value));
  return given.length ? `?${new URLSearchParams(given as [string, string][])}` : '';
}

/** The given parameters, in which only what would end them is encoded, each but the last possible one followed by "&". */
export function plainQuery(parameters: Record<string, Value>): string {
  const last = Object.keys(parameters).at(-1);
  const pairs = Object.entries(parameters).filter(([, value]) => isGiven(value));
  return `?${pairs.map(([name, value]) => `${name}=${asSegment(String(value))}${name === last ? '' : '&'}`).join('')}`;
}
