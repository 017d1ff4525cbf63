import { staticConfig } from '../../config/staticConfig.ts';
import type { ErrorRecord } from '../../records/records.ts';
import type { RequestContext } from './requestLayer.ts';

/** Decides the outcome of a failed call. */
export type ErrorHandler = (context: RequestContext, error: ErrorRecord, response: Response) => Promise<any>;

/** Keyed by text, so that 7 and "7" meet. */
const handlers = new Map<string, ErrorHandler>();

/** One handler per error code. The request layer knows this table only, never the handlers themselves. */
export const errorHandlerRegistry = {
  withHandler(code: number, handler: ErrorHandler): void {
    handlers.set(String(code), handler);
  },

  withoutHandler(code: number): void {
    handlers.delete(String(code));
  },

  async handle(response: Response, context: RequestContext, error: ErrorRecord): Promise<any> {
    // A call of a former account must not put up overlays or mark the unit offline for the next one.
    if (context.stop || context.stale?.()) throw error;
    const handler =
      handlers.get(String(staticConfig.errorCodes.all)) ?? handlers.get(String(error.errorcode));
    if (!handler) throw error;
    return handler(context, error, response);
  },
};
