/*
 * Gives a plug-in's run timers that are cancelled when the run ends; a timer stays in the shared
 * set until its promise settles.
 */
import { interval, timeout, type Timer } from '../data/transport/promiseUtils.ts';
import type { PluginRun } from './pluginRun.ts';

export function createPluginTimer(run: PluginRun) {
  const running = new Set<Timer<unknown>>();
  run.onEnd(() => {
    for (const timer of running) timer.cancel();
  });

  function followed<T extends Timer<unknown>>(timer: T): T {
    const forget = () => void running.delete(timer);
    running.add(timer);
    timer.promise.then(forget, forget);
    // A run that has ended won't go through its endings again, so a late timer is cancelled here.
    if (run.hasEnded) timer.cancel();
    return timer;
  }

  return {
    delay: <T>(callback: () => T, milliseconds: number) => followed(timeout(callback, milliseconds)),
    period: (callback: () => void, milliseconds: number) => followed(interval(callback, milliseconds)),
  };
}
