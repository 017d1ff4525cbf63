import { staticConfig } from '../../config/staticConfig.ts';
import { type ErrorHandler, errorHandlerRegistry } from './errorHandlerRegistry.ts';
import { ParkedRequest } from './parkedRequest.ts';
import { forgetTermsPrompt } from './termsPrompt.ts';

const { all, tokenLifeTimeExpired } = staticConfig.errorCodes;

/** Present while the queue is installed. */
let parked: { request: ParkedRequest; response: Response }[] | undefined;

const park: ErrorHandler = (context, error, response) => {
  if (context.stop || context.options.isAskedOnce || !parked) return Promise.reject(error);
  const request = new ParkedRequest(context, error);
  parked.push({ request, response });
  return request.outcome;
};

function uninstall(): { request: ParkedRequest; response: Response }[] {
  const waiting = parked ?? [];
  parked = undefined;
  errorHandlerRegistry.withoutHandler(all);
  return waiting;
}

/** From now on every failing request waits. */
export function withQueue(): void {
  if (parked) return;
  parked = [];
  errorHandlerRegistry.withHandler(all, park);
}

/** Sends the waiting requests again, in their order; what fails now meets the usual handlers. */
export function withoutQueue(): void {
  for (const { request, response } of uninstall()) {
    const { context, error } = request;
    // The retry would go out with the old token, and its refusal be taken for that of a new one.
    if (error.errorcode === tokenLifeTimeExpired) {
      request.settleWith(errorHandlerRegistry.handle(response, context, error));
    } else {
      request.retry();
    }
  }
}

/** For the sign-out: whatever waits fails. */
export function cancelQueue(): void {
  for (const { request } of uninstall()) request.cancel();
  forgetTermsPrompt();
}
