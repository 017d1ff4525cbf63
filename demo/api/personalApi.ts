/*
 * Keeps the settings entries and push subscriptions of an account directly on the account object,
 * and derives a Wi-Fi key from a PIN. Entries are picked by partition and key through one shared
 * test, for reading, writing and deleting alike. Changes to entries are announced to the account's
 * other sessions once they are done; changes to subscriptions are not announced.
 */
import { createHash, randomUUID } from 'node:crypto';
import { endpoints } from '../../src/config/endpoints.ts';
import type { UserStorageEntry } from '../../src/records/records.ts';
import type { UserRequest } from '../home/world.ts';
import { type PathParams, Refusal } from '../server/answers.ts';
import type { Handler } from '../server/routes.ts';

const api = endpoints.serviceApiEndPoint;
const storage = api.USERSTORAGE_PATH;
const subscription = api.SUBSCRIPTION;

/** Other sessions of the same account hear of it; the one that wrote knows already. */
function tellOthers({ world, account, session }: UserRequest, type: string): void {
  world.send((other) => other.account === account.accountName && other.session !== session, {
    type,
    timestamp: new Date().toISOString(),
    sequenceNumber: 0,
  });
}

/**
 * A part that is undefined matches everything: a partition without a key picks the whole
 * partition, and neither of them picks all entries, so a DELETE without both empties the storage.
 */
const isNamed =
  ({ partition, key }: Pick<PathParams, 'partition' | 'key'>) =>
  (entry: UserStorageEntry) =>
    (partition === undefined || entry.partition === partition) && (key === undefined || entry.key === key);

function putEntries(request: UserRequest): void {
  const { account, body } = request;
  // Checked before the loop, so a body that is no list changes nothing and announces nothing.
  if (!Array.isArray(body)) throw new Refusal('requestContentInvalid', 'A list of entries is expected');
  for (const entry of body as UserStorageEntry[]) {
    const stored = { ...entry, modifiedTime: entry.modifiedTime ?? new Date().toISOString() };
    // An entry with the same partition and key is replaced in its place, otherwise the new one is
    // appended. If a list names the same pair twice, the later entry wins.
    const index = account.storage.findIndex(isNamed({ partition: entry.partition, key: entry.key }));
    if (index < 0) account.storage.push(stored);
    else account.storage[index] = stored;
  }
  tellOthers(request, 'UserDataChanged');
}

function findSubscription({ account, params }: UserRequest): number {
  const index = account.subscriptions.findIndex(({ id }) => id === params.id);
  // The refusal also protects the callers: with -1, splice would remove the last subscription.
  if (index < 0) throw new Refusal('entityNotFound', `There is no subscription ${params.id}`);
  return index;
}

/** What belongs to the account alone: its stored settings and its push subscriptions. */
export const personalApi: Record<string, Handler<UserRequest>> = {
  [`GET ${storage}/:partition?/:key?`]: ({ account, params }) => account.storage.filter(isNamed(params)),
  [`PUT ${storage}`]: putEntries,
  [`DELETE ${storage}/:partition?/:key?`]: (request) => {
    const { account, params } = request;
    const goes = isNamed(params);
    account.storage = account.storage.filter((entry) => !goes(entry));
    tellOthers(request, 'UserDataDeleted');
  },

  [`GET ${subscription}`]: ({ account, query }) =>
    account.subscriptions.filter(({ channel }) => (query.get('channel') ?? channel) === channel),
  [`POST ${subscription}`]: ({ account, body }) => {
    // An id that the client sends is kept; otherwise a random UUID without its hyphens serves, 32
    // hexadecimal digits.
    account.subscriptions.push({ ...body, id: body?.id ?? randomUUID().replaceAll('-', '') });
  },
  [`PUT ${subscription}/:id`]: (request) => {
    const index = findSubscription(request);
    // The id of the path comes last, so the body cannot rename the subscription. The rest is
    // replaced, not merged.
    request.account.subscriptions[index] = { ...request.body, id: request.params.id };
  },
  [`DELETE ${subscription}/:id`]: (request) => {
    request.account.subscriptions.splice(findSubscription(request), 1);
  },

  /** The key that a device's Wi-Fi credentials are enciphered with; its PIN stands on the device. */
  [`GET ${api.WIFI}/:pin`]: ({ params }) => {
    if (!/^[0-9]{8}$/.test(params.pin)) throw new Refusal('entityNotFound', 'No device has this PIN');
    // The MD5 digest has 16 bytes, which makes 24 characters of base64. The same PIN gives the
    // same key each time.
    return { key: createHash('md5').update(params.pin).digest('base64') };
  },
};
