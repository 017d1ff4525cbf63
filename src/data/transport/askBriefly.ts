import { staticConfig } from '../../config/staticConfig.ts';
import { delay } from './promiseUtils.ts';

/**
 * For what a save has to ask the home, such as what others have changed in a record: right after a pause the app doesn't
 * know it yet. Gives nothing when the request fails, or isn't answered soon: the user waits for the save, which can take its
 * own time then.
 */
export function askBriefly<T>(request: Promise<T>): Promise<T | undefined> {
  const tooLate = delay(staticConfig.generalStatic.MEDIUM_TIMEOUT).promise.then(() => undefined);
  return Promise.race([request.catch(() => undefined), tooLate]);
}
