import { log } from '../../log/log.ts';

type Exported = ((...args: any[]) => any) | undefined | null;

/** Calls a function that a plug-in exports. One that throws, or that is missing, gives no answer. */
export function callPlugin<R = any>(exported: Exported, ...args: unknown[]): R | undefined {
  if (typeof exported !== 'function') return undefined;
  try {
    return exported(...args);
  } catch (error) {
    log.error('A function of a plug-in failed', error);
    return undefined;
  }
}

/** The same for a function whose promise counts: a throw is a rejection. */
export async function callPluginForPromise<R = any>(
  exported: Exported,
  ...args: unknown[]
): Promise<R | undefined> {
  try {
    return await exported?.(...args);
  } catch (error) {
    log.error('A function of a plug-in failed', error);
    throw error;
  }
}
