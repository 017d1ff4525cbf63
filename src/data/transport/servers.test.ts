/*
 * Checks what becomes of a failed write when other calls touch the same record or another one. The
 * calls run through the real request code down to a stubbed `fetch`, which logs each request in
 * `sent` and refuses those whose text holds `refused`. Each test marks its older write with "old",
 * moves the fake clock, then compares `sent` and the outcomes.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { Device } from '../../records/records.ts';
import { setCurrentShc } from '../domain/currentShc.ts';
import { saveConfig } from '../domain/shcCommands.ts';
import { standIn } from '../domain/timeZoneFixture.ts';
import { putHomeState } from './accountOperations.ts';
import { errorHandlerRegistry } from './errorHandlerRegistry.ts';
import { deleteDevice, fetchDevice, putDevice } from './homeOperations.ts';
import { delay } from './promiseUtils.ts';

vi.mock('../storage/localDatabase.ts');

const { configurationLocked, invalidParameter } = staticConfig.errorCodes;
const { QUOREL } = staticConfig.generalStatic.SHC_TYPE;
setCurrentShc('1.2', QUOREL);
standIn('Europe/Berlin', 60);

const home = (name: string, value: string) =>
  putHomeState({ name, type: '/entity/Constant', constant: { value } });
const device = (id: string, name: string) => putDevice({ id, config: { name } } as Device);

/** What reaches the back end, in its order. */
let sent: string[] = [];
/** Whatever holds this text is refused. */
let refused = '';
let refusal = configurationLocked;

beforeEach(() => {
  vi.useFakeTimers();
  for (const level of ['info', 'error'] as const) vi.spyOn(log, level).mockImplementation(() => {});
  sent = [];
  refusal = configurationLocked;
  // Five fake seconds between refusal and repetition leave a test time to send something newer or
  // to lift the refusal.
  errorHandlerRegistry.withHandler(configurationLocked, async (context) => {
    await delay(5000).promise;
    return context.retry(configurationLocked);
  });
  vi.stubGlobal('fetch', async (url: string, { method, body }: RequestInit) => {
    const text = `${method} ${url} ${body}`;
    sent.push(text);
    // The method, address and body are all searched, so a word in the body is enough. The
    // `errorcode` sent here replaces the `brokenPipe` that `errorBody` would fill in for status
    // 500.
    return text.includes(refused)
      ? Response.json({ errorcode: refusal }, { status: 500 })
      : new Response(method === 'GET' ? '{"id":"d"}' : '');
  });
});

afterEach(() => {
  // The registry outlives a single test, so its handler has to be taken out again.
  errorHandlerRegistry.withoutHandler(configurationLocked);
  vi.useRealTimers();
});

test.each<[string, first: () => Promise<unknown>, second: () => Promise<unknown>]>([
  ['the same state', () => home('mode', 'old'), () => home('mode', 'new')],
  ['the same device', () => device('d1', 'old'), () => device('d1', 'new')],
  ['a device that is removed', () => device('d1', 'old'), () => deleteDevice('d1')],
  [
    'the same device, sent while it waits to be repeated',
    () => device('d1', 'old'),
    () => delay(1000).promise.then(() => device('d1', 'new')),
  ],
])('a write is not repeated after a newer one of %s, and ends as that one does', async (_, first, second) => {
  refused = 'old';
  const outcomes = Promise.allSettled([first(), second()]);
  await vi.advanceTimersByTimeAsync(60_000);
  // In the last row the first write fails at 0 s, the newer one goes out at 1 s, and `retry` at 5
  // s finds it and adopts its outcome: two requests, not three.
  expect(sent).toHaveLength(2);
  expect((await outcomes).map(({ status }) => status)).toEqual(['fulfilled', 'fulfilled']);
});

test('an older write that is refused for good is no failure either; the newest one is', async () => {
  refusal = invalidParameter;
  refused = 'old';
  await expect(Promise.all([device('d1', 'old'), device('d1', 'new')])).resolves.toEqual(['', '']);
  // Sent alone, the same write has no newer one to take an outcome from, so its own error comes
  // through.
  await expect(device('d1', 'old')).rejects.toMatchObject({ errorcode: invalidParameter });
});

test('a record is read with the change that is still on its way: the next one would undo it', async () => {
  refused = 'old';
  const outcomes = Promise.all([device('d1', 'old'), fetchDevice('d2'), fetchDevice('d1')]);
  await vi.advanceTimersByTimeAsync(1);
  // The GET is that of d2; d1 is still waiting for its PUT to settle.
  expect(sent.map((text) => text.slice(0, 3))).toEqual(['PUT', 'GET']);
  refused = 'nothing';
  await vi.advanceTimersByTimeAsync(60_000);
  await outcomes;
  expect(sent.map((text) => text.slice(0, 3))).toEqual(['PUT', 'GET', 'PUT', 'GET']);
});

test.each<[string, first: () => Promise<unknown>, second: () => Promise<unknown>]>([
  ['another state', () => home('mode', 'old'), () => home('somebodyAtHome', 'new')],
  ['another device', () => device('d1', 'old'), () => device('d2', 'new')],
  ['another setting of the unit', () => saveConfig({ name: 'old' }), () => saveConfig({ timeZone: 'new' })],
])('a write is repeated, whatever happens to %s', async (_, first, second) => {
  refused = 'old';
  const outcomes = Promise.all([first(), second()]);
  await vi.advanceTimersByTimeAsync(1);
  // Lifted after the first refusal, so that the repetition at 5 s succeeds and `outcomes` can
  // resolve.
  refused = 'nothing';
  await vi.advanceTimersByTimeAsync(60_000);
  await outcomes;
  // Old, new, and old once more.
  expect(sent).toHaveLength(3);
});
