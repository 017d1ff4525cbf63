/** What goes wrong later, say with a rule that was stored half, must not end the server. */
function runSafely(run: () => void): void {
  try {
    run();
  } catch (error) {
    console.error(error);
  }
}

/** The delays of the simulated home. A factor of 0 runs everything at once, in its order. */
export class Schedule {
  factor = 1;
  #timers = new Set<NodeJS.Timeout>();

  after(milliseconds: number, run: () => void): () => void {
    const timer = setTimeout(() => {
      this.#timers.delete(timer);
      runSafely(run);
    }, milliseconds * this.factor);
    this.#timers.add(timer);
    return () => {
      clearTimeout(timer);
      this.#timers.delete(timer);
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
    for (const timer of this.#timers) clearTimeout(timer);
    this.#timers.clear();
  }
}
