/** What goes wrong later, say with a rule that was stored half, must not end the server. */
function runSafely(run: () => void): void {
  try {
    run();
  } catch (error) {
    console.error(error);
  }
}

interface Waiting {
  timer: NodeJS.Timeout;
  /** In simulated time. */
  left: number;
  since: number;
  run: () => void;
}

/** The delays of the simulated home. */
export class Schedule {
  /** The moment whose values the home begins with, if not the present one. */
  beginsAt: number | undefined;
  #factor = 1;
  #waiting = new Set<Waiting>();
  #timers = new Set<NodeJS.Timeout>();

  get factor(): number {
    return this.#factor;
  }
  /** Also for what waits already. With 0 everything runs at once, in its order. */
  set factor(factor: number) {
    const now = Date.now();
    for (const each of this.#waiting) {
      clearTimeout(each.timer);
      if (this.#factor > 0) each.left -= (now - each.since) / this.#factor;
    }
    this.#factor = factor;
    for (const each of [...this.#waiting].toSorted((a, b) => a.left - b.left)) this.#start(each);
  }

  #start(each: Waiting): void {
    each.since = Date.now();
    each.timer = setTimeout(
      () => {
        this.#waiting.delete(each);
        runSafely(each.run);
      },
      Math.max(0, each.left) * this.#factor,
    );
  }

  after(milliseconds: number, run: () => void): () => void {
    const waiting = { left: milliseconds, run } as Waiting;
    this.#waiting.add(waiting);
    this.#start(waiting);
    return () => {
      clearTimeout(waiting.timer);
      this.#waiting.delete(waiting);
    };
  }

  wait(milliseconds: number): Promise<void> {
    return new Promise((resolve) => this.after(milliseconds, resolve));
  }

  /** In real time, whatever the factor. */
  every(milliseconds: number, run: () => void): () => void {
    const timer = setInterval(() => runSafely(run), milliseconds).unref();
    this.#timers.add(timer);
    return () => {
      clearInterval(timer);
      this.#timers.delete(timer);
    };
  }

  clear(): void {
    for (const { timer } of this.#waiting) clearTimeout(timer);
    for (const timer of this.#timers) clearInterval(timer);
    this.#waiting.clear();
    this.#timers.clear();
  }
}
