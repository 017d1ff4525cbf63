/*
 * Answers locking, unlocking and the query for the PIN state of a door. Wrong PINs are counted per
 * home, so its locks share one count and one block. Each action reads that count through the same
 * function, which also lifts a block that has run out.
 */
import type { Run } from './actions.ts';
import { findIn, type Home } from './home.ts';

const pin = '1234';
const attempts = 3;
const blockedFor = 5 * 60_000;

interface Tries {
  left: number;
  blockedUntil: number;
}

const tries = new WeakMap<Home, Tries>();

function triesOf(home: Home): Tries {
  const found = tries.get(home) ?? { left: attempts, blockedUntil: 0 };
  // A block ends at the next look after its time, not by a timer.
  if (found.left === 0 && found.blockedUntil <= Date.now()) found.left = attempts;
  tries.set(home, found);
  return found;
}

const failure = (type: string) => ({ resultCode: 'UnexpectedFailure', properties: { type } });

/** Everybody may lock; whoever unlocks needs the PIN of the door. */
const turn =
  (locked: boolean): Run =>
  (home, capabilityId, values) => {
    const { config } = findIn(home.capabilities, capabilityId, 'lock');
    const state = triesOf(home);
    if (!locked && config.hasPin) {
      if (state.left === 0) return failure('TooManyAttempts');
      if (String(values.pin) !== pin) {
        // Of 3 attempts the first two misses answer InvalidPin; the third leaves 0 and starts five
        // minutes in which even the right PIN is refused.
        state.left--;
        if (state.left > 0) return failure('InvalidPin');
        state.blockedUntil = Date.now() + blockedFor;
        return failure('TooManyAttempts');
      }
      state.left = attempts;
    }
    // The answer comes at once, the new state as a report 1.2 seconds later.
    home.schedule.after(1200, () => home.report(`/capability/${capabilityId}`, { lockState: locked }));
    return { resultCode: 'Success' };
  };

export const lockActions: Record<string, Run> = {
  Lock: turn(true),
  Unlock: turn(false),
  GetPinLockState: (home) => {
    const { left, blockedUntil } = triesOf(home);
    return {
      properties: {
        NumberOfAvailableRetries: left,
        BlockedUntil: new Date(blockedUntil).toISOString(),
      },
    };
  },
};
