import { staticConfig } from '../../config/staticConfig.ts';

/** A store of the phone that hangs must not hold up the start: it counts as failing. */
export function inTime<T>(answer: Promise<T>, store: string): Promise<T> {
  return new Promise((resolve, reject) => {
    const late = () => reject(new Error(`The ${store} does not answer`));
    const timer = setTimeout(late, staticConfig.generalStatic.SHORT_TIMEOUT);
    answer.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
