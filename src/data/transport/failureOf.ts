import { staticConfig } from '../../config/staticConfig.ts';

const { errorCodes } = staticConfig;

/**
 * - "refused": whoever is asked again will say no again.
 * - "later": nothing was done, for a reason that passes.
 * - "unheard": it may have been done. What is stored tells.
 */
export type Failure = 'refused' | 'later' | 'unheard';

/** Every other code is a refusal. */
const passing: Record<number, Failure> = {
  [errorCodes.controllerOffline]: 'later',
  [errorCodes.configurationLocked]: 'later',
  [errorCodes.connectionAlreadyExist]: 'later',
  [errorCodes.sessionNotFound]: 'later',
  [errorCodes.statesNotAvailable]: 'later',
  [errorCodes.serviceUnavailable]: 'later',
  [errorCodes.serviceBusy]: 'later',
  [errorCodes.appInBackground]: 'later',
  [errorCodes.appInitStopped]: 'later',
  [errorCodes.statesFetchFail]: 'later',
  [errorCodes.unknownError]: 'unheard',
  [errorCodes.communicationFailed]: 'unheard',
  [errorCodes.serviceTimeout]: 'unheard',
  [errorCodes.brokenPipe]: 'unheard',
  // Also the code of a time-out, when the token had run out.
  [errorCodes.tokenLifeTimeExpired]: 'unheard',
};

/**
 * What a failed call means for what it was to do. An exception without a code, such as that of an unreadable answer, tells
 * nothing.
 */
export function failureOf(error: any): Failure {
  const isException = error instanceof Error && !('errorcode' in error);
  return isException ? 'unheard' : (passing[error?.errorcode] ?? 'refused');
}

export const isGone = (error: any): boolean => error?.errorcode === errorCodes.entityNotFound;

/** For the failure of a removal: what is gone already counts as removed. */
export function unlessGone(error: unknown): void {
  if (!isGone(error)) throw error;
}
