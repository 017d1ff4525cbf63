import { failureOf } from './failureOf.ts';
import { delay } from './promiseUtils.ts';
import { askOnce } from './requestLayer.ts';

/** For what has to be done now, and by nobody later: anything but a refusal has it sent again, 1 s and 3 s later. */
export async function insist<T>(send: () => Promise<T>): Promise<T> {
  for (const wait of [1000, 3000]) {
    try {
      return await askOnce(send);
    } catch (error) {
      if (failureOf(error) === 'refused') throw error;
    }
    await delay(wait).promise;
  }
  return send();
}
