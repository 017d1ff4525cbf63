/*
 * Ties addresses to one plug-in's record and merges them with the navigation functions that all
 * plug-ins share. The getters look their address up at each read, so a destructured copy keeps the
 * value of that moment.
 */
import { staticConfig } from '../config/staticConfig.ts';
import type { RawPlugin } from '../records/records.ts';
import { open } from '../signIn/mobileBridge.ts';
import { getRootPath } from '../text/linkHelpers.ts';
import { getBaseHelpLink, getHotlineLink, replaceLinks } from '../text/linkPlaceholders.ts';
import { pluginNavigation } from './pluginNavigation.ts';

/** Addresses and navigation, told for one plug-in. */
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
    ...pluginNavigation,
    // Hands on two arguments and drops further ones; without the second, inApp is false.
    open: (url: string, inApp = false) => open(url, inApp),
  };
}
