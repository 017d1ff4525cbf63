/*
 * Sends lines through a logger prepared by `setupLogLevel` and checks three outlets: the console,
 * the list of kept entries and the counters for errors and warnings. Kept entries are written in
 * bursts by a timer, so the tests move a fake clock to the millisecond before and after each
 * write.
 */
import loglevel from 'loglevel';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { listenTo } from '../data/stores/actionSet.ts';
import { usageMetricsActions } from '../data/stores/actionSets.ts';
import { LogEntryStore } from '../data/usage/logEntryStore.ts';
import { registerExceptionHandler, setupLogLevel } from './logSetup.ts';

const store = new LogEntryStore();
const counted = {
  errors: 0,
  warnings: 0,
  onRecordError: () => counted.errors++,
  onRecordWarning: () => counted.warnings++,
};
listenTo(counted, usageMetricsActions);
const output = vi.fn();

const logger = loglevel.getLogger('test');
// Has to be set before `setupLogLevel`, which wraps the factory that it finds; set later, it would
// replace the wrapper.
logger.methodFactory = () => output;
setupLogLevel(logger);

const kept = () => entityCache.logs.all().map(({ message }) => message);

beforeEach(() => {
  // Months count from 0, so this is 2 January, and the 6 ms appear as ".006" in the expected
  // times.
  vi.useFakeTimers({ now: new Date(2027, 0, 2, 15, 4, 5, 6) });
  entityCache.logs.clear();
  output.mockClear();
  Object.assign(counted, { errors: 0, warnings: 0 });
});
afterEach(() => {
  // Lets waiting entries be written while the clock is still fake, so that none reaches the next
  // test.
  vi.runAllTimers();
  vi.useRealTimers();
  staticConfig.constants.debugModeEnabled = false;
});

test('a burst is kept together, a second after its first entry', () => {
  const append = vi.spyOn(entityCache.logs, 'pushAll');
  // Ten steps of 50 ms put the warning at 500 ms. Another 499 make 999, where nothing is kept yet;
  // the next one completes the second since "entry 0", and all 11 go in one call.
  for (let i = 0; i < 10; i++) {
    logger.info(`entry ${i}`);
    vi.advanceTimersByTime(50);
  }
  logger.warn('careful', 1, { a: 2 });
  vi.advanceTimersByTime(499);
  expect(kept()).toEqual([]);
  vi.advanceTimersByTime(1);
  expect(append).toHaveBeenCalledOnce();
  expect(kept()).toHaveLength(11);
  expect(entityCache.logs.at(0)).toEqual({
    time: '02/01/27 15:04:05.006',
    message: 'entry 0',
    extraData: [],
  });
  expect(entityCache.logs.at(10)?.extraData).toEqual([1, { a: 2 }]);
});

test('what the keeping logs itself follows 5 s later', () => {
  const original = entityCache.logs.pushAll.bind(entityCache.logs);
  // Only the first write logs a line of its own. It happens at 1000 ms, so that line is still
  // missing at 5999 and is there at 6000.
  vi.spyOn(entityCache.logs, 'pushAll').mockImplementationOnce((entries) => {
    logger.warn('while keeping');
    original(entries);
  });
  logger.info('first');
  vi.advanceTimersByTime(1000);
  expect(kept()).toEqual(['first']);
  vi.advanceTimersByTime(4999);
  expect(kept()).toEqual(['first']);
  vi.advanceTimersByTime(1);
  expect(kept()).toEqual(['first', 'while keeping']);
});

test('a sign-out loses no entry', () => {
  logger.info('before');
  store.reset();
  logger.info('after');
  vi.advanceTimersByTime(1000);
  expect(kept()).toEqual(['before', 'after']);
});

test('the console sees lines in debug mode only, and debug lines are never kept', () => {
  logger.error('hidden');
  expect(output).not.toHaveBeenCalled();
  staticConfig.constants.debugModeEnabled = true;
  logger.debug('fine detail', 1);
  // An empty message is dropped before anything else happens: no output, no entry, and the error
  // count stays at the 1 from "hidden".
  logger.error('');
  expect(output.mock.calls).toEqual([['02/01/27 15:04:05.006', 'fine detail', [1]]]);
  vi.advanceTimersByTime(1000);
  expect(kept()).toEqual(['hidden']);
  expect(counted).toMatchObject({ errors: 1, warnings: 0 });
});

test('an uncaught error is logged and raised again within the handler', () => {
  const handlers: ((event: unknown) => void)[] = [];
  // Only collects the handlers, so that the test can call one directly and catch what it throws.
  const page = { addEventListener: (_: string, handler: (event: unknown) => void) => handlers.push(handler) };
  registerExceptionHandler(logger, page as unknown as EventTarget);
  const error = new Error('broken');
  expect(() => handlers[0]!({ error, message: 'Uncaught' })).toThrow(error);
  // Without an error object the message itself is logged and thrown, as a plain string.
  expect(() => handlers[0]!({ message: 'Script error.' })).toThrow('Script error.');
  vi.advanceTimersByTime(1000);
  expect(entityCache.logs.all().map(({ message, extraData }) => [message, ...extraData])).toEqual([
    ['Client error', error],
    ['Client error', 'Script error.'],
  ]);
});
