import { onDeInitialize } from '../data/stores/cleanUps.ts';

/** Those since the last sign-in. */
const runs = new Set<PluginRun>();

/** One run of a plug-in's script. With it end its timers and event notifications, and it gets no new ones. */
export class PluginRun {
  hasEnded = false;
  readonly #pluginId: string;
  readonly #endings: (() => void)[] = [];

  constructor(pluginId: string) {
    this.#pluginId = pluginId;
    runs.add(this);
  }

  onEnd(stop: () => void): void {
    this.#endings.push(stop);
  }

  end(): void {
    this.hasEnded = true;
    runs.delete(this);
    for (const stop of this.#endings) stop();
  }

  /** It takes the place of all others of the plug-in. What they left behind would work twice. */
  endOthers(): void {
    for (const other of runs) if (other !== this && other.#pluginId === this.#pluginId) other.end();
  }
}

/** The next sign-in runs all scripts again. */
onDeInitialize(() => {
  for (const run of runs) run.end();
});
