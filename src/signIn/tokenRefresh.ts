import { staticConfig } from '../config/staticConfig.ts';
import { insist } from '../data/domain/askAgain.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { refreshToken, type TokenAnswer } from '../data/transport/accountOperations.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { failureOf } from '../data/transport/failureOf.ts';
import { log } from '../log/log.ts';
import type { ErrorRecord } from '../records/records.ts';
import { authenticate } from './authentication.ts';
import { prepareDataForRefresh, prepareRequestPayload } from './tokenRequestBodies.ts';

const getRefreshToken = (): string | undefined =>
  entityCache.credentials.get()?.refresh || Credentials.refreshToken;

const { errorCodes } = staticConfig;

const outOfReach: ErrorRecord = {
  errorcode: errorCodes.brokenPipe,
  description: 'The sign-in server is out of reach.',
};

const knownCodes = new Set<unknown>(Object.values(errorCodes));

/** A gateway may have codes of its own, which say nothing about the sign-in. */
function isRefusal(failure: any): boolean {
  const { errorcode, status } = failure;
  if (errorcode === errorCodes.tokenLifeTimeExpired) return true;
  return failureOf(failure) === 'refused' && (knownCodes.has(errorcode) || status === 400 || status === 401);
}

function signInWith(answer: TokenAnswer, sent: string): boolean {
  try {
    authenticate({
      access: answer.access_token,
      expires: answer.expires_in,
      refresh: answer.refresh_token ?? sent,
    });
    return true;
  } catch (error) {
    log.warn('The refreshed token cannot be used', error);
    return false;
  }
}

async function refresh(sent: string): Promise<boolean> {
  const { encodedClient } = staticConfig.constants;
  const { mode, credentials, payload } = prepareRequestPayload(encodedClient, prepareDataForRefresh(sent));
  const isReplaced = () => getRefreshToken() !== sent;
  const ask = () =>
    refreshToken(mode, credentials, payload).catch((failure: unknown) => {
      if (isRefusal(failure)) return 'refused' as const;
      throw outOfReach;
    });
  const answer = await insist(async () => (isReplaced() ? undefined : ask())).catch(() => undefined);
  // Another token in its place comes from a new sign-in, which the answer to the old one must not touch.
  if (isReplaced()) return getRefreshToken() !== undefined;
  if (!answer) throw outOfReach;
  return answer !== 'refused' && signInWith(answer, sent);
}

let running: { promise: Promise<boolean>; resolve(success: boolean): void } | undefined;

/**
 * One refresh at a time, shared by all who ask while it runs. True: the new token is installed. False: it can't be
 * had, and the sign-in is over. Rejects when there is no refresh token at all, and with an error record when the
 * server is out of reach: that says nothing about the sign-in.
 */
export function refreshSignIn(): Promise<boolean> {
  if (running) return running.promise;
  const token = getRefreshToken();
  if (!token) return Promise.reject(new Error('No value'));
  const mine = Promise.withResolvers<boolean>();
  running = mine;
  const end = () => {
    if (running === mine) running = undefined;
  };
  refresh(token).finally(end).then(mine.resolve, mine.reject);
  return mine.promise;
}

/** For the sign-out: callers that wait get "false" at once. A late answer is dropped: its token is stored no more. */
export function abandonTokenRefresh(): void {
  running?.resolve(false);
  running = undefined;
}
