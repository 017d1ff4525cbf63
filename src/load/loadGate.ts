import { staticConfig } from '../config/staticConfig.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { log } from '../log/log.ts';
import type { ErrorRecord } from '../records/records.ts';
import { isAppInForeground } from '../signIn/environmentChecks.ts';

const { appInitStopped, appInBackground } = staticConfig.errorCodes;

const stoppedRecord: ErrorRecord = {
  errorcode: appInitStopped,
  description: 'App (re)init stopped. Cannot perform this action.',
};
const backgroundRecord: ErrorRecord = {
  errorcode: appInBackground,
  description: 'App in background. Cannot perform this action.',
};

export const hasCode = (error: unknown, code: number): boolean =>
  (error as Partial<ErrorRecord> | undefined)?.errorcode === code;

/** Every step of a load passes here: none runs once the load was stopped, the user changed or the app was put away. */
export class LoadGate {
  initStopped = false;
  initStopReason: string | undefined;
  /** Whose home is being loaded. */
  protected account: string | undefined;
  /** The user has his home, and may leave it while the rest is being loaded. */
  protected isHomeShown = false;
  readonly #early = new Map<string, Promise<unknown>>();

  /** Final: the object does nothing any more. */
  stopInit(reason: string): void {
    this.initStopped = true;
    this.initStopReason = reason;
  }

  protected isAccountGone(): boolean {
    const hasLeftHome = this.isHomeShown && !Credentials.serialNumber;
    return !this.account || Credentials.accountName !== this.account || hasLeftHome;
  }

  logInitStopped(step: string): ErrorRecord {
    log.warn('App (re)init stopped.', this.initStopReason, step);
    return stoppedRecord;
  }

  logAppInBackground(step: string): ErrorRecord {
    log.warn('App in background, we can ignore this action.', step);
    return backgroundRecord;
  }

  /** Throws when the step must not run. A failure that comes from the background is not handled either. */
  checkGate(step: string, error?: unknown): void {
    if (this.initStopped || this.isAccountGone()) throw this.logInitStopped(step);
    if (!isAppInForeground() || hasCode(error, appInBackground)) throw this.logAppInBackground(step);
  }

  async checkBeforeCalling<T>(step: string, run: () => T | Promise<T>, error?: unknown): Promise<T> {
    this.checkGate(step, error);
    return run();
  }

  /** Sends the request of a later step, which then takes the answer or the failure: each wait for the network counts. */
  protected fetchEarly(step: string, request: () => Promise<unknown>): void {
    const answer = this.checkBeforeCalling(step, request);
    answer.catch(() => {});
    this.#early.set(step, answer);
  }

  /** Drops the answers that a failed load has asked for and never used. */
  protected forgetEarly(): void {
    this.#early.clear();
  }

  /** An answer that comes too late is dropped, not stored. */
  protected async fetch<T>(step: string, request: () => Promise<T>): Promise<T> {
    const early = this.#early.get(step) as Promise<T> | undefined;
    this.#early.delete(step);
    const answer = await this.checkBeforeCalling(step, early ? () => early : request);
    this.checkGate(step);
    return answer;
  }
}
