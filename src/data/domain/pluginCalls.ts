import { log } from '../../log/log.ts';

/**
 * Holds a call of a function that a plug-in exports: one that throws gives no answer. Call it on the record that it stands
 * in, `callPlugin(() => category.IsHidden?.())`: it may use `this`.
 */
export function callPlugin<R = any>(call: () => any): R | undefined {
  try {
    return call();
  } catch (error) {
    log.error('A function of a plug-in failed', error);
    return undefined;
  }
}

/** The answer to an order that the device has not obeyed. */
export const isFailedOrder = (answer: any): boolean => answer?.resultCode === 'UnexpectedFailure';

/** The same for a function whose promise counts: a throw is a rejection. */
export async function callPluginForPromise<R = any>(call: () => any): Promise<R | undefined> {
  try {
    return await call();
  } catch (error) {
    log.error('A function of a plug-in failed', error);
    throw error;
  }
}
