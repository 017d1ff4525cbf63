import { staticConfig } from '../../config/staticConfig.ts';
import type { ErrorRecord } from '../../records/records.ts';
import { ParkedRequest } from './parkedRequest.ts';
import type { RequestContext } from './requestLayer.ts';

const { termsAndConditions } = staticConfig.errorCodes;

/** The calls refused for want of accepted terms, while the prompt is open. */
let refused: ParkedRequest[] | undefined;

/** All refused calls share one prompt. Once the terms are accepted each is sent again, otherwise each fails. */
export function retryAfterTerms(
  context: RequestContext,
  error: ErrorRecord,
  prompt: () => Promise<unknown>,
): Promise<any> {
  if (context.errors.includes(termsAndConditions)) return Promise.reject(error);
  const request = new ParkedRequest(context, error);
  if (refused) {
    refused.push(request);
    return request.outcome;
  }
  const mine = (refused = [request]);
  const close = (settle: (call: ParkedRequest) => void) => {
    // After a sign-out the prompt is the former user's, and the next user may have their own.
    if (refused !== mine) return;
    refused = undefined;
    mine.forEach(settle);
  };
  prompt().then(
    () => close((call) => call.retry(termsAndConditions)),
    () => close((call) => call.cancel()),
  );
  return request.outcome;
}

/** For the sign-out, which takes the prompt away without an answer. */
export function forgetTermsPrompt(): void {
  const waiting = refused ?? [];
  refused = undefined;
  for (const call of waiting) call.cancel();
}
