export interface Cancelable<T> {
  promise: Promise<T>;
  /** From now on there is no success: the promise fails when the work settles. */
  cancel(): void;
  /** Fails the promise at once; the work's own outcome is ignored. */
  cancelAndStop(): void;
}

export interface Timer<T> {
  promise: Promise<T>;
  cancel(): void;
}

const canceled = () => ({ canceled: true });

/** A cancelled promise is often nobody's any more: its failure must not surface as an uncaught one. */
function quiet<T>(promise: Promise<T>): Promise<T> {
  promise.catch(() => {});
  return promise;
}

export function cancelable<T>(work: Promise<T>): Cancelable<T> {
  const { promise, resolve, reject } = Promise.withResolvers<T>();
  let isCanceled = false;
  work.then(
    (value) => (isCanceled ? reject(canceled()) : resolve(value)),
    (error) => reject(isCanceled ? canceled() : error),
  );
  return {
    promise: quiet(promise),
    cancel: () => {
      isCanceled = true;
    },
    cancelAndStop: () => reject(canceled()),
  };
}

export function delay(milliseconds: number): { promise: Promise<void> } {
  return { promise: new Promise((resolve) => setTimeout(resolve, milliseconds)) };
}

export function timeout<T>(callback: () => T, milliseconds: number): Timer<Awaited<T>> {
  const { promise, resolve, reject } = Promise.withResolvers<Awaited<T>>();
  const timer = setTimeout(() => resolve(callback() as Awaited<T>), milliseconds);
  return {
    promise: quiet(promise),
    cancel: () => {
      clearTimeout(timer);
      reject(canceled());
    },
  };
}

export function interval(callback: () => void, milliseconds: number): Timer<never> {
  const { promise, reject } = Promise.withResolvers<never>();
  const timer = setInterval(callback, milliseconds);
  return {
    promise: quiet(promise),
    cancel: () => {
      clearInterval(timer);
      reject(canceled());
    },
  };
}
