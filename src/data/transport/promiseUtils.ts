export interface Timer<T> {
  promise: Promise<T>;
  /** Fails the promise; of work under way, only once it has settled. There is no success any more. */
  cancel(): void;
}

interface Cancelable<T> extends Timer<T> {
  /** Fails the promise at once; the work's own outcome is ignored. */
  cancelAndStop(): void;
}

function settling<T>() {
  const { promise, resolve, reject } = Promise.withResolvers<T>();
  // A cancelled promise is often nobody's any more: its failure must not surface as an uncaught one.
  promise.catch(() => {});
  return { promise, resolve, reject, stop: () => reject({ canceled: true }) };
}

export function cancelable<T>(work: Promise<T>): Cancelable<T> {
  const { promise, resolve, reject, stop } = settling<T>();
  let isCanceled = false;
  work.then(
    (value) => (isCanceled ? stop() : resolve(value)),
    (error) => (isCanceled ? stop() : reject(error)),
  );
  return {
    promise,
    cancel: () => {
      isCanceled = true;
    },
    cancelAndStop: stop,
  };
}

export function delay(milliseconds: number): { promise: Promise<void> } {
  return { promise: new Promise((resolve) => setTimeout(resolve, milliseconds)) };
}

/** When the page has drawn what is due, at the latest after a second. Older web views don't tell. */
export const idle = (): Promise<void> =>
  new Promise((resolve) => {
    if ('requestIdleCallback' in globalThis) requestIdleCallback(() => resolve(), { timeout: 1000 });
    else setTimeout(resolve, 200);
  });

const FIRST_WAIT = 2000;
const LONGEST_WAIT = 300_000;

/** Before another attempt, in milliseconds. Differs from phone to phone: an outage sends them all back at once. */
export const growingWait = (failures: number): number =>
  Math.min(FIRST_WAIT * 2 ** failures, LONGEST_WAIT) * (0.5 + Math.random());

export function timeout<T>(callback: () => T, milliseconds: number): Timer<T> {
  const { promise, resolve, stop } = settling<T>();
  const timer = setTimeout(() => resolve(callback()), milliseconds);
  return {
    promise,
    cancel: () => {
      clearTimeout(timer);
      stop();
    },
  };
}

export function interval(callback: () => void, milliseconds: number): Timer<never> {
  const { promise, stop } = settling<never>();
  const timer = setInterval(callback, milliseconds);
  return {
    promise,
    cancel: () => {
      clearInterval(timer);
      stop();
    },
  };
}

const WAKING_TIME = 1000;

/**
 * Ends a wait for others. After a sleep of the phone it comes late: what the sleep held up then gets that much more time.
 * Returns the function that cancels it.
 */
export function expiry(callback: () => void, milliseconds: number, grace = WAKING_TIME): () => void {
  const due = Date.now() + milliseconds;
  let timer = setTimeout(() => {
    if (Date.now() - due > WAKING_TIME) timer = setTimeout(callback, grace);
    else callback();
  }, milliseconds);
  return () => clearTimeout(timer);
}
