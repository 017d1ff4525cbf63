import { staticConfig } from '../../config/staticConfig.ts';
import { expiry } from '../transport/promiseUtils.ts';

/**
 * A store of the phone that hangs must not hold up the start: it counts as failing. One that a sleep of the phone has held
 * up gets its whole time once more.
 */
export function inTime<T>(answer: Promise<T>, store: string): Promise<T> {
  return new Promise((resolve, reject) => {
    const { SHORT_TIMEOUT } = staticConfig.generalStatic;
    const late = () => reject(new Error(`The ${store} does not answer`));
    answer.then(resolve, reject).finally(expiry(late, SHORT_TIMEOUT, SHORT_TIMEOUT));
  });
}
