import { onDeInitialize } from '../data/deInitialisation.ts';
import { interval, timeout, type Timer } from '../data/transport/promiseUtils.ts';

/** The timers of the scripts that run since the last sign-in. */
let current = new Set<Timer<unknown>>();

/** The next sign-in runs all scripts again: what the first run left behind would then work twice. */
onDeInitialize(() => {
  const ended = current;
  current = new Set();
  for (const timer of ended) timer.cancel();
});

/** For a script that is about to run. Once its run has ended, it starts no timer any more. */
export function createPluginTimer() {
  const running = current;

  function followed<T extends Timer<unknown>>(timer: T): T {
    const forget = () => void running.delete(timer);
    running.add(timer);
    timer.promise.then(forget, forget);
    if (running !== current) timer.cancel();
    return timer;
  }

  return {
    delay: <T>(callback: () => T, milliseconds: number) => followed(timeout(callback, milliseconds)),
    period: (callback: () => void, milliseconds: number) => followed(interval(callback, milliseconds)),
  };
}
