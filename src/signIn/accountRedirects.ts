import { staticConfig } from '../config/staticConfig.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { log } from '../log/log.ts';
import { languageService } from '../text/languageService.ts';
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

const tokenAndCulture = () => [Credentials.accessToken ?? '', languageService.getCurrentCulture()] as const;

export function redirectToChangePassword(): Promise<PageOutcome> {
  const { paths, endpoints } = staticConfig;
  const address = `${paths.apiServerIp}${endpoints.accountManagementEndPoint.ACCOUNT_URL}user/password`;
  return quietly('changePassword', redirectTo.changePassword(address, ...tokenAndCulture()));
}

let openTerms: Promise<void> | undefined;

/**
 * The caller decides what a closed or failed page means. A load of the home that asks while the page is open waits for
 * the same one, so that its reader isn't interrupted.
 */
export function redirectToTermsAndCondition(): Promise<void> {
  const { authServerIp, tacUrl } = staticConfig.paths;
  openTerms ??= redirectTo
    .termsAndConditions(`${authServerIp}${tacUrl}`, ...tokenAndCulture())
    .finally(() => (openTerms = undefined));
  return openTerms;
}

/** @public */
export function redirectToWebShop(): Promise<PageOutcome> {
  const address = staticConfig.paths.servicesLink.replace('{lang}', languageService.getCurrentLanguage());
  return quietly('webShop', redirectTo.webShop(address));
}
