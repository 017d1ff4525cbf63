import { staticConfig } from '../config/staticConfig.ts';
import { newId } from '../data/domain/uniqueId.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import { type InAppBrowserEvent, type InAppBrowserEventType, phone } from '../phone/phone.ts';
import { autoPostingPage } from './autoPostingPage.ts';
import {
  checkForPasswordChangeAbortion,
  checkUrlForTokenCode,
  getLoadUrl,
  isCorrectRedirectUrl,
} from './redirectUrlChecks.ts';
import { queryStringToJSON } from './urlFormHelpers.ts';

const eventTypes: InAppBrowserEventType[] = ['loadstart', 'loadstop', 'loaderror', 'exit'];

/** Ends the flow under way as if the user had closed its browser. */
let endCurrent: (() => void) | undefined;

export function closeInAppBrowser(): void {
  endCurrent?.();
}

/** Queries hold sign-in codes, and a "data:" page the access token. */
const loggable = ({ type, code, url = '' }: InAppBrowserEvent) => ({
  type,
  code,
  url: url.startsWith('data:') ? 'data:' : url.split(/[?#]/, 1)[0],
});

function isNetworkError(code: number | undefined): boolean {
  const { nameNotResolvedError, internetConnectionError, certificateError } = staticConfig.generalStatic;
  return [nameNotResolvedError, internetConnectionError, certificateError].some((known) => known === code);
}

/**
 * Resolves with the address on which the page sent the browser back to the app. Rejects with an error if the page could not
 * be loaded, and without one if the browser was closed.
 */
function watchFlow(address: string, hideUntilLoaded: boolean, options: string): Promise<string> {
  closeInAppBrowser();
  const { promise, resolve, reject } = Promise.withResolvers<string>();
  const browser = phone().inAppBrowser?.open(address, '_blank', options);
  if (!browser) return Promise.reject(new Error('The phone offers no in-app browser'));
  let done = false;
  let shown = false;

  const end = (settle: () => void) => {
    if (done) return;
    done = true;
    endCurrent = undefined;
    browser.close();
    actions.changePendingState(false);
    settle();
  };
  endCurrent = () => end(reject);

  if (hideUntilLoaded) {
    actions.changePendingState(true);
    browser.hide();
  }

  const onEvent = (event: InAppBrowserEvent) => {
    log.info('InAppBrowserEvent', loggable(event));
    if (done) return;
    if (isNetworkError(event.code)) end(() => reject(new Error('The page could not be loaded')));
    else if (isCorrectRedirectUrl(event.url)) end(() => resolve(event.url!));
    else if (event.type === 'exit') end(reject);
    else if (event.type === 'loadstop' && !shown) {
      shown = true;
      if (hideUntilLoaded) {
        actions.changePendingState(false);
        browser.show();
      }
    }
  };
  for (const type of eventTypes) browser.addEventListener(type, onEvent);
  return promise;
}

async function runFlow(name: string, address: string, hideUntilLoaded: boolean, options: string) {
  try {
    return await watchFlow(address, hideUntilLoaded, options);
  } catch (error) {
    log.error(`${name} Redirect Detection Error`, error);
    throw error;
  }
}

/** For pages that also lead back to the app when the user declines. That counts as if he had closed them. */
async function runToConsent(...flow: Parameters<typeof runFlow>): Promise<void> {
  const { error_description } = queryStringToJSON(await runFlow(...flow));
  if (error_description) return Promise.reject();
}

/** The usual, hyphenated form. */
const createState = (): string => newId().replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');

export async function login(address: string, hideUntilLoaded: boolean, options: string): Promise<void> {
  const state = createState();
  entityCache.antiForgeryToken.set(state);
  const target = await runFlow('login', `${address}&state=${state}`, hideUntilLoaded, options);
  if (checkUrlForTokenCode(target)) NavigationHistoryCache.goTo(getLoadUrl(target));
}

export async function signUp(address: string, hideUntilLoaded: boolean, options: string): Promise<void> {
  await runToConsent('signUp', address, hideUntilLoaded, options);
}

export async function changePassword(
  address: string,
  token: string,
  language: string,
  hideUntilLoaded: boolean,
): Promise<void> {
  const { clientId } = staticConfig.constants;
  const page = autoPostingPage(address, {
    clientId,
    token,
    language,
    redirectUrl: staticConfig.paths.redirectURL,
  });
  const target = await runFlow('changePassword', page, hideUntilLoaded, 'location=no,hidden=yes');
  if (!checkForPasswordChangeAbortion(target)) actions.logout();
}

export async function termsAndConditions(
  address: string,
  token: string,
  language: string,
  hideUntilLoaded: boolean,
): Promise<void> {
  const page = autoPostingPage(address, { token, language, redirectUrl: staticConfig.paths.redirectURL });
  await runToConsent('TAC', page, hideUntilLoaded, 'location=no,hidden=yes,toolbar=no');
}

/** The phone's own browser: nothing comes back from it. */
export async function webShop(address: string, options: string): Promise<void> {
  phone().inAppBrowser?.open(address, '_system', options);
}
