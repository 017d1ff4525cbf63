import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { expiry } from '../data/transport/promiseUtils.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { log } from '../log/log.ts';
import { type InAppBrowserEvent, type InAppBrowserEventType, phone } from '../phone/phone.ts';
import { newId } from '../text/uniqueId.ts';
import { autoPostingPage } from './autoPostingPage.ts';
import {
  checkForPasswordChangeAbortion,
  checkUrlForTokenCode,
  getLoadUrl,
  isCorrectRedirectUrl,
} from './redirectUrlChecks.ts';
import { queryStringToJSON } from './urlFormHelpers.ts';

/** A busy server may never answer, and the app waits behind its overlay. */
const LONGEST_LOAD = 30_000;
const eventTypes: InAppBrowserEventType[] = ['loadstart', 'loadstop', 'loaderror', 'exit'];

/** The flow under way. */
let current: { end(): void; draw(): void } | undefined;
/** Draws each other page that is open. */
const pages = new Set<() => void>();
let isAlarm = false;

/** As if the user had closed it. */
export function closeInAppBrowser(): void {
  current?.end();
}

/** The browser lies above the whole app: it gives way to an alarm, and comes back afterwards. */
export function yieldToAlarm(hasAlarm: boolean): void {
  if (isAlarm === hasAlarm) return;
  isAlarm = hasAlarm;
  current?.draw();
  for (const draw of pages) draw();
}

/** For a page from which the app awaits nothing. */
export function openInApp(address: string, options?: string): void {
  const browser = phone().inAppBrowser?.open(address, '_blank', options);
  if (!browser) return;
  const draw = () => (isAlarm ? browser.hide() : browser.show());
  pages.add(draw);
  browser.addEventListener('exit', () => pages.delete(draw));
  if (isAlarm) draw();
}

/** It only posts its form. An iPhone reports it as loaded before the server is even asked for the page that shows. */
const isOwnPage = ({ url = '' }: InAppBrowserEvent): boolean => url.startsWith('data:');

/** Queries hold sign-in codes, and a "data:" page the access token. */
const loggable = (event: InAppBrowserEvent) => ({
  type: event.type,
  code: event.code,
  url: isOwnPage(event) ? 'data:' : event.url?.split(/[?#]/, 1)[0],
});

function isNetworkError(code: number | undefined): boolean {
  const { nameNotResolvedError, internetConnectionError, certificateError } = staticConfig.generalStatic;
  return [nameNotResolvedError, internetConnectionError, certificateError].some((known) => known === code);
}

/** A page has gone on after the end of the token that it was handed: it can only ask to sign in again. */
export class TokenEnded extends Error {}

/**
 * Resolves with the address on which the page sent the browser back to the app. Rejects with an error if the page could not
 * be loaded or has outlived its token, and without one if the browser was closed.
 */
function watchFlow(address: string, options: string): Promise<string> {
  closeInAppBrowser();
  const { promise, resolve, reject } = Promise.withResolvers<string>();
  const browser = phone().inAppBrowser?.open(address, '_blank', options);
  if (!browser) return Promise.reject(new Error('The phone offers no in-app browser'));
  let done = false;
  let isLoaded = false;
  const tokenEnd = Date.now() + (Credentials.lifetime ?? Infinity);
  const cannotLoad = () => end(() => reject(new Error('The page could not be loaded')));
  const cancelExpiry = expiry(cannotLoad, LONGEST_LOAD);

  const end = (settle: () => void) => {
    if (done) return;
    done = true;
    current = undefined;
    cancelExpiry();
    browser.close();
    actions.changePendingState(false);
    settle();
  };
  const draw = () => {
    if (isAlarm || !isLoaded) browser.hide();
    else browser.show();
  };
  current = { end: () => end(reject), draw };

  actions.changePendingState(true);
  draw();

  const onEvent = (event: InAppBrowserEvent) => {
    log.info('InAppBrowserEvent', loggable(event));
    if (done) return;
    if (isNetworkError(event.code)) cannotLoad();
    else if (isCorrectRedirectUrl(event.url)) end(() => resolve(event.url!));
    else if (event.type === 'exit') end(reject);
    else if (event.type !== 'loadstop' || isOwnPage(event)) return;
    else if (isLoaded) {
      if (Date.now() > tokenEnd) end(() => reject(new TokenEnded('The token of the page has run out')));
    } else {
      isLoaded = true;
      cancelExpiry();
      actions.changePendingState(false);
      draw();
    }
  };
  for (const type of eventTypes) browser.addEventListener(type, onEvent);
  return promise;
}

async function runFlow(name: string, address: string, options = 'location=no'): Promise<string> {
  try {
    return await watchFlow(address, options);
  } catch (error) {
    log.error(`${name} Redirect Detection Error`, error);
    throw error;
  }
}

/** For pages that also lead back to the app when the user declines. That counts as closing them. */
async function runToConsent(...flow: Parameters<typeof runFlow>): Promise<void> {
  const { error_description } = queryStringToJSON(await runFlow(...flow));
  if (error_description) return Promise.reject();
}

/** The usual, hyphenated form. */
const createState = (): string => newId().replace(/^(.{8})(.{4})(.{4})(.{4})/, '$1-$2-$3-$4-');

export async function signIn(address: string): Promise<void> {
  const state = createState();
  entityCache.antiForgeryToken.set(state);
  const target = await runFlow('login', `${address}&state=${state}`);
  if (checkUrlForTokenCode(target)) NavigationHistoryCache.goTo(getLoadUrl(target));
}

export async function signUp(address: string): Promise<void> {
  await runToConsent('signUp', address);
}

export async function changePassword(address: string, token: string, language: string): Promise<void> {
  const { clientId } = staticConfig.constants;
  const page = autoPostingPage(address, {
    clientId,
    token,
    language,
    redirectUrl: staticConfig.paths.redirectURL,
  });
  const target = await runFlow('changePassword', page, 'location=no,hidden=yes');
  if (!checkForPasswordChangeAbortion(target)) actions.logout();
}

export async function termsAndConditions(address: string, token: string, language: string): Promise<void> {
  const page = autoPostingPage(address, { token, language, redirectUrl: staticConfig.paths.redirectURL });
  await runToConsent('TAC', page, 'location=no,hidden=yes,toolbar=no');
}

/** The phone's own browser: nothing comes back from it. */
export async function webShop(address: string): Promise<void> {
  phone().inAppBrowser?.open(address, '_system', 'hidden=yes,location=no');
}
