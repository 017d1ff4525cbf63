import { staticConfig } from '../config/staticConfig.ts';
import { getRootPath } from '../data/domain/linkHelpers.ts';
import { type NavigationHistory, NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { RawPlugin } from '../records/records.ts';
import { open } from '../signIn/mobileBridge.ts';
import { getBaseHelpLink, getHotlineLink, replaceLinks } from '../text/linkPlaceholders.ts';

/**
 * Addresses and navigation, told for one plug-in. Plug-ins write `onClick={links.goBack}`: the functions need no
 * `this`, and pass on only what is theirs, not the click.
 */
export function createPluginLinks(raw: RawPlugin) {
  return {
    get home() {
      return staticConfig.constants.home;
    },
    get hotline() {
      return getHotlineLink();
    },
    get help() {
      return getBaseHelpLink();
    },
    get resources() {
      return getRootPath(raw);
    },
    replacePlaceholders: (text: string) => replaceLinks(text, getRootPath(raw)),
    /** The route of a page of this plug-in, or of another one. */
    custom: (path: string, pluginId = raw.id) => `/customContent/${encodeURIComponent(pluginId)}/${path}`,
    goTo: (path: string) => NavigationHistoryCache.goTo(path),
    goInto: (path: string) => NavigationHistoryCache.goInto(path),
    goBack: () => NavigationHistoryCache.goBack(),
    goForward: () => NavigationHistoryCache.goForward(),
    goBackTo: (path: string) => NavigationHistoryCache.goBackTo(path),
    getBackUrl: (from?: string) =>
      from ? NavigationHistoryCache.getBackUrlFrom(from) : NavigationHistoryCache.getBackUrl(),
    getFilteredBackUrl: (allowed: string[], denied: string[]) =>
      NavigationHistoryCache.getFilteredBackUrl(allowed, denied),
    wasNavigatedRecently: (...search: Parameters<NavigationHistory['wasNavigatedRecently']>) =>
      NavigationHistoryCache.wasNavigatedRecently(...search),
    open: (url: string, inApp = false) => open(url, inApp),
  };
}
