import { onDeInitialize } from '../data/deInitialisation.ts';
import { interval, timeout, type Timer } from '../data/transport/promiseUtils.ts';

const running = new Set<Timer<unknown>>();

/** The next sign-in runs all scripts again: what the first run left behind would then work twice. */
onDeInitialize(() => {
  for (const timer of running) timer.cancel();
});

function followed<T extends Timer<unknown>>(timer: T): T {
  const forget = () => void running.delete(timer);
  running.add(timer);
  timer.promise.then(forget, forget);
  return timer;
}

export const pluginTimer = {
  delay: <T>(callback: () => T, milliseconds: number) => followed(timeout(callback, milliseconds)),
  period: (callback: () => void, milliseconds: number) => followed(interval(callback, milliseconds)),
};
