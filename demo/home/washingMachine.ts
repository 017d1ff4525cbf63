/*
 * Simulates a washing machine: washing tells its past, made up from the demo messages, and
 * followWashing carries the current run on with the clock. Both take the run to have begun an hour
 * ago, so history and live states fit together.
 */
import { messages } from '../data/messages.ts';
import type { Home } from './home.ts';
import { addMessage } from './messages.ts';
import type { SignalKind } from './signals.ts';
import { day, hour } from './timeSpans.ts';

const minute = hour / 60;
const program = 108 * minute;
const finished = 'WashingMachineFinished';

/** It has been running for an hour. Each run before that one ended with its message. */
export const washing =
  (running: unknown, idle: unknown): SignalKind =>
  () => {
    const now = Date.now();
    const runs = messages
      .filter(({ type }) => type === finished)
      .flatMap(({ hoursAgo }) => [
        { time: now - hoursAgo * hour, value: idle },
        { time: now - hoursAgo * hour - program, value: running },
      ]);
    // Built from the newest to the oldest and then reversed. This gives the order of time as long
    // as the messages are listed newest first.
    const changes = [{ time: now - hour, value: running }, ...runs].toReversed();
    return {
      at: () => running,
      changes: (from, to) => changes.filter(({ time }) => time >= from && time <= to),
    };
  };

/** The program ends with a message, and on the day after next another one begins. */
export function followWashing(home: Home): void {
  const begin = Date.now() - hour;
  // Rounds up to whole minutes and stays at 0 from the end of a run until two days after its
  // start.
  const minutesLeft = (time: number) =>
    Math.max(0, Math.ceil((program - ((time - begin) % (2 * day))) / minute));
  let last = minutesLeft(Date.now());
  home.onClock((_from, now) => {
    const remaining = minutesLeft(now);
    // While the home is disconnected, last stays as it was, so the first tick after that reports
    // the difference.
    if (!home.connected || remaining === last) return;
    const isOn = remaining > 0;
    // State and isOn are sent when the count leaves or reaches 0; in between, just the minutes.
    const changed = isOn === last > 0 ? {} : { state: isOn ? 'Active' : 'Inactive', isOn };
    last = remaining;
    for (const { id, type, product: namespace } of home.devices.values()) {
      if (type !== 'WashingMachine') continue;
      home.operate(id, { remaining, ...changed });
      if (!isOn) addMessage(home, { type: finished, device: id, namespace });
    }
  });
}
