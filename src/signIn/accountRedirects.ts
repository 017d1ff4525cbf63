import { staticConfig } from '../config/staticConfig.ts';
import { inTime } from '../data/storage/inTime.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { log } from '../log/log.ts';
import { languageService } from '../text/languageService.ts';
import { TokenEnded } from './inAppBrowserFlows.ts';
import { platformAdapter } from './platformAdapter.ts';

const { redirectTo } = platformAdapter;

/** "failed": the page could not be loaded, which the user has to be told. */
type PageOutcome = 'done' | 'closed' | 'failed';

/** The screen that opened the page stays when it is closed. */
async function quietly(name: string, flow: Promise<void>): Promise<PageOutcome> {
  try {
    await flow;
    return 'done';
  } catch (error) {
    log.warn(`${name} Error: `, error);
    return error === undefined ? 'closed' : 'failed';
  }
}

export function redirectToLogin(): Promise<PageOutcome> {
  const { paths, constants } = staticConfig;
  const address =
    `${paths.authServerIp}${constants.azure ? '' : '/AUTH'}/authorize?response_type=code` +
    `&client_id=${constants.clientId}&redirect_uri=${encodeURIComponent(paths.redirectURL)}` +
    `&scope=&lang=${languageService.getCurrentCulture()}`;
  return quietly('oAuth', redirectTo.login(address));
}

export function redirectToSignUp(): Promise<PageOutcome> {
  const { paths, constants } = staticConfig;
  const address =
    `${paths.apiServerIp}${constants.azure ? '' : '/account/1.1'}/signup?clientId=${constants.clientId}` +
    `&redirectUrl=${encodeURIComponent(paths.redirectURL)}&lang=${languageService.getCurrentCulture()}&caller=app`;
  return quietly('signUp', redirectTo.signUp(address));
}

/**
 * For pages that are handed the token: with one that has run out they only ask to sign in again. Who goes on in them after its
 * end, such as with the phone put away in between, gets the page anew. Without a new token they get that of now.
 */
async function withNewToken(open: (token: string, culture: string) => Promise<void>): Promise<void> {
  const isSameUser = Credentials.untilSignOut();
  actions.changePendingState(true);
  const isRenewed = await inTime(platformAdapter.refreshToken(), 'sign-in server').catch(() => false);
  actions.changePendingState(false);
  // As if the page had been closed.
  if (!isSameUser()) return Promise.reject();
  // An iPhone shows no way out of a page that only asks to sign in.
  if (!isRenewed && Credentials.isExpired) throw new Error('The page would need a new token');
  try {
    await open(Credentials.accessToken ?? '', languageService.getCurrentCulture());
  } catch (error) {
    if (!(error instanceof TokenEnded)) throw error;
    await withNewToken(open);
  }
}

export function redirectToChangePassword(): Promise<PageOutcome> {
  const { paths, endpoints } = staticConfig;
  const address = `${paths.apiServerIp}${endpoints.accountManagementEndPoint.ACCOUNT_URL}user/password`;
  const open = withNewToken((...identity) => redirectTo.changePassword(address, ...identity));
  return quietly('changePassword', open);
}

let openTerms: Promise<void> | undefined;

/**
 * The caller decides what a closed or failed page means. A load of the home that asks while the page is open waits for
 * the same one, so that its reader isn't interrupted.
 */
export function redirectToTermsAndCondition(): Promise<void> {
  const { authServerIp, tacUrl } = staticConfig.paths;
  openTerms ??= withNewToken((...identity) =>
    redirectTo.termsAndConditions(`${authServerIp}${tacUrl}`, ...identity),
  ).finally(() => (openTerms = undefined));
  return openTerms;
}

/** @public */
export function redirectToWebShop(): Promise<PageOutcome> {
  const address = staticConfig.paths.servicesLink.replace('{lang}', languageService.getCurrentLanguage());
  return quietly('webShop', redirectTo.webShop(address));
}
