import { staticConfig } from '../config/staticConfig.ts';
import type { Send } from '../data/domain/askAgain.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { askOnce } from '../data/transport/requestLayer.ts';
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
  /** The user is in the home, and may leave it while the rest is being loaded. */
  isHomeShown = false;
  /** What fails now is not noticed by the load any more. */
  isOver = false;
  /** The first question got no answer. */
  isBackEndSilent = false;
  #stopReason: string | undefined;
  #isSameUser = (): boolean => false;

  /** For the next load. Throws when it may not begin. */
  open(form: string): void {
    this.#isSameUser = Credentials.untilSignOut();
    this.isHomeShown = false;
    this.isOver = false;
    this.isBackEndSilent = false;
    this.check(form);
  }

  /** Final: nothing passes any more. */
  close(reason: string): void {
    this.#stopReason = reason;
  }

  get isClosed(): boolean {
    const hasLeftHome = this.isHomeShown && !Credentials.serialNumber;
    return this.#stopReason !== undefined || !Credentials.accountName || !this.#isSameUser() || hasLeftHome;
  }

  /** Throws when the step must not run. A failure that comes from the background is not handled either. */
  check(step: string, error?: unknown): void {
    if (this.isClosed) {
      log.warn('App (re)init stopped.', this.#stopReason, step);
      throw stoppedRecord;
    }
    if (!isAppInForeground() || hasCode(error, appInBackground)) {
      log.warn('App in background, we can ignore this action.', step);
      throw backgroundRecord;
    }
  }

  async run<T>(step: string, work: () => T | Promise<T>, error?: unknown): Promise<T> {
    this.check(step, error);
    return work();
  }

  /** An answer that comes too late is dropped, not stored. */
  async fetch<T>(step: string, request: () => Promise<T>): Promise<T> {
    const answer = await this.run(step, request);
    this.check(step);
    return answer;
  }

  /** For what can wait: whoever goes on without it asks again later. */
  readonly askUnlessSilent: Send = async (request) => {
    if (this.isBackEndSilent) throw new Error('The back end does not answer');
    return askOnce(request);
  };
}
