/*
 * Checks in which order the shared sequencer delivers events and when it reports missed ones, with
 * fake timers in place of the real wait. The event handler and the listener for missed events
 * write to the same list, so its order shows how deliveries and reports interleave. Each test
 * starts with 5 as the next expected number, and the queue is reset afterwards because the
 * sequencer outlives the test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { log } from '../../log/log.ts';
import { listenTo } from '../stores/actionSet.ts';
import { socketActions } from '../stores/actionSets.ts';
import { eventHandlerRegistry } from './eventHandlerRegistry.ts';
import { processMessage, processMessages, resetQueue, streamOpened } from './eventSequencer.ts';

const delivered: (number | string)[] = [];
const missed = vi.fn(() => void delivered.push('missed'));
listenTo({ onEventsMissed: missed }, socketActions);
const note = vi.fn((event) => void delivered.push(event.sequenceNumber ?? event.timestamp ?? event.type));
const types = [
  'statechanged',
  'configurationchanged',
  'newmessagereceived',
  'heartbeat',
  'controllerconnectivitychanged',
];
const event = (sequenceNumber: number, type = 'StateChanged') => ({
  type: `/events/${type}`,
  sequenceNumber,
});

beforeEach(() => {
  vi.useFakeTimers();
  for (const type of types) eventHandlerRegistry.registerHandler(type, note);
  // The first number seen after a reset starts the sequence, so 4 is delivered at once; its traces
  // are then wiped.
  processMessage(event(4));
  delivered.length = 0;
  missed.mockClear();
});
afterEach(() => {
  for (const type of types) eventHandlerRegistry.removeHandler(type, note);
  resetQueue();
  vi.useRealTimers();
});

test('early events wait for those before them', () => {
  for (const number of [7, 6, 5, 8]) processMessage(event(number));
  expect(delivered).toEqual([5, 6, 7, 8]);
  // The timers of 7 and 6 are not cancelled. They fire here, find their events no longer waiting
  // and must do nothing.
  vi.advanceTimersByTime(3000);
  expect(delivered).toHaveLength(4);
  expect(missed).not.toHaveBeenCalled();
});

test('a gap that stays means that events were missed, but costs no configuration change and no message', () => {
  processMessage(event(9, 'ConfigurationChanged'));
  processMessage(event(6));
  processMessage(event(7, 'NewMessageReceived'));
  processMessage(event(8, 'ConfigurationChanged'));
  vi.advanceTimersByTime(2999);
  expect(delivered).toEqual([]);
  vi.advanceTimersByTime(1);
  // The timer of 9 gives up the gap for all four waiting events: the loss is reported first, the
  // state change 6 is dropped, and the rest follows by number.
  expect(delivered).toEqual(['missed', 7, 8, 9]);
  // No number is expected after a gap was given up, so 20 starts a new sequence instead of
  // waiting.
  processMessage(event(20));
  vi.advanceTimersByTime(3000);
  expect(delivered.slice(4)).toEqual([20]);
});

test('a message behind a gap tells of it, too', () => {
  processMessage(event(6, 'NewMessageReceived'));
  vi.advanceTimersByTime(3000);
  processMessage(event(7));
  expect(delivered).toEqual(['missed', 6, 7]);
});

test('events outside the sequence come at once; a change of connectivity begins a new one', () => {
  processMessage({ type: 'ControllerConnectivityChanged' });
  // Without the new sequence, 1 would wait, as 5 was expected.
  processMessage(event(1));
  processMessage({ hbeat: 'pong' });
  processMessage({});
  // The pong is dropped; the undefined stems from the empty event, which has no number, time or
  // type to note.
  expect(delivered).toEqual(['ControllerConnectivityChanged', 1, undefined]);
});

test('whatever came before an opening of the stream was missed: nothing waits for it', () => {
  processMessage(event(6, 'NewMessageReceived'));
  streamOpened();
  for (const number of [9, 10]) processMessage(event(number));
  vi.advanceTimersByTime(3000);
  expect(delivered).toEqual(['missed', 6, 9, 10]);
});

test('a list is taken in the order of time, whatever else it holds', () => {
  const at = (second: string) => ({ type: 'StateChanged', timestamp: `2026-01-01T10:00:${second}Z` });
  // null and 5 are no records and are dropped. The event without a timestamp counts as happening
  // now, so it comes last.
  processMessages([{ type: 'StateChanged' }, null, at('02'), 5, at('01')]);
  expect(delivered).toEqual([at('01').timestamp, at('02').timestamp, 'StateChanged']);
});

test('a handler that fails or leaves during the delivery costs nobody the event', () => {
  const error = vi.spyOn(log, 'error').mockImplementation(() => {});
  const leaving = vi.fn(() => eventHandlerRegistry.removeHandler('heartbeat', leaving));
  const last = vi.fn();
  const failing = () => {
    throw new Error('broken');
  };
  for (const handler of [leaving, failing, last]) eventHandlerRegistry.registerHandler('heartbeat', handler);
  processMessage({});
  processMessage({});
  eventHandlerRegistry.removeHandler('heartbeat', failing);
  // `leaving` removes itself during the first event, yet the handlers after it still get that one.
  // `failing` throws both times, hence two logged errors.
  expect([leaving.mock.calls.length, last.mock.calls.length, error.mock.calls.length]).toEqual([1, 2, 2]);
});
