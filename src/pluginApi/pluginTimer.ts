import { onDeInitialize } from '../data/deInitialisation.ts';
import { interval, timeout, type Timer } from '../data/transport/promiseUtils.ts';

/** Those of the scripts that run since the last sign-in. */
const scripts = new Set<PluginTimer>();

/** What one run of a script starts. Once that run has ended, it starts nothing any more. */
export class PluginTimer {
  readonly #running = new Set<Timer<unknown>>();
  readonly #pluginId: string;
  #hasEnded = false;

  constructor(pluginId: string) {
    this.#pluginId = pluginId;
    scripts.add(this);
  }

  #followed<T extends Timer<unknown>>(timer: T): T {
    const forget = () => void this.#running.delete(timer);
    this.#running.add(timer);
    timer.promise.then(forget, forget);
    if (this.#hasEnded) timer.cancel();
    return timer;
  }

  // Plug-ins take these out of their record.
  readonly delay = <T>(callback: () => T, milliseconds: number) =>
    this.#followed(timeout(callback, milliseconds));
  readonly period = (callback: () => void, milliseconds: number) =>
    this.#followed(interval(callback, milliseconds));

  end(): void {
    this.#hasEnded = true;
    scripts.delete(this);
    for (const timer of this.#running) timer.cancel();
  }

  /** This run takes the place of all others of the plug-in. What they left behind would work twice. */
  endOthers(): void {
    for (const other of scripts) if (other !== this && other.#pluginId === this.#pluginId) other.end();
  }
}

/** The next sign-in runs all scripts again. */
onDeInitialize(() => {
  for (const script of scripts) script.end();
});
