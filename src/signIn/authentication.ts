import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, systemActions } from '../data/stores/actionSets.ts';
import { getToken } from '../data/transport/accountOperations.ts';
import { type LoginToken, TokenClaims } from '../data/transport/tokenClaims.ts';
import { startUsageTelemetry } from '../data/usage/usageTelemetry.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { prepareDataForCode, prepareDataForLogin, prepareRequestPayload } from './tokenRequestBodies.ts';

interface LoginParameters {
  code?: string;
  credentials?: { userName: string; password: string };
}

function prepareBody(parameters?: LoginParameters): object {
  if (parameters?.code) return prepareDataForCode(parameters.code, staticConfig.paths.redirectURL);
  if (!parameters || !staticConfig.constants.local) throw new Error('Invalid login parameters');
  const { userName = '', password = '' } = parameters.credentials ?? {};
  return prepareDataForLogin(userName, password);
}

export async function login(parameters?: LoginParameters): Promise<void> {
  const body = prepareBody(parameters);
  actions.changePendingState(true);
  try {
    const { mode, credentials, payload } = prepareRequestPayload(staticConfig.constants.encodedClient, body);
    const answer = await getToken(mode, credentials, payload);
    authenticate({
      access: answer.access_token,
      expires: answer.expires_in,
      refresh: answer.refresh_token ?? '',
    });
    // It may be the page on which another user signed out.
    entityCache.pageLeftMemory.clear();
  } catch (error) {
    actions.changePendingState(false);
    throw error;
  }
}

/** Signs the token's user in before it returns. Fails, and changes nothing, when the token can't be read. */
export function authenticate(token: LoginToken): void {
  // The action below wouldn't tell, and the guards would ask for the stored sign-in again and again.
  const { accountName } = new TokenClaims(token);
  if (typeof accountName !== 'string') throw new Error('The access token names no account');
  systemActions.login(token);
  startUsageTelemetry();
}

/** `encodedPath` is the base64 text of the page to open once the home is loaded. */
export function redirectAfterLogin(encodedPath?: string): void {
  actions.changePendingState(false);
  // The landing and sign-in pages would send a signed-in user forward again: the back press would look dead.
  if (!encodedPath) NavigationHistoryCache.clear();
  NavigationHistoryCache.goInto(encodedPath ? `/loading/${encodeURIComponent(encodedPath)}` : '/loading');
}

/** Forgets the sign-in that is stored on the phone. */
export function clearSignIn(): void {
  entityCache.credentials.clear();
  entityCache.notificationInfo.set();
}
