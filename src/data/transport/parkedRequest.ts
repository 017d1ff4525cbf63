import type { ErrorRecord } from '../../records/records.ts';
import type { RequestContext } from './requestLayer.ts';

/** A failed call whose outcome is still open, because it waits for something to happen. */
export class ParkedRequest {
  readonly context: RequestContext;
  readonly error: ErrorRecord;
  readonly #settled = Promise.withResolvers<any>();
  readonly outcome = this.#settled.promise;

  constructor(context: RequestContext, error: ErrorRecord) {
    this.context = context;
    this.error = error;
  }

  /** Sends the call again, by default for the code it failed with. */
  retry(code = this.error.errorcode): void {
    this.settleWith(this.context.retry(code));
  }

  cancel(): void {
    this.settleWith(Promise.reject(this.error));
  }

  settleWith(outcome: Promise<any>): void {
    this.#settled.resolve(outcome);
  }
}
