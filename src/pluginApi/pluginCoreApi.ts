import { staticConfig } from '../config/staticConfig.ts';
import type { RawPlugin } from '../records/records.ts';
import type { Wording } from '../records/wording.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { eventHandlerRegistry } from '../data/events/eventHandlerRegistry.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { getBaseHelpLink, getHotlineLink, replaceLinks } from '../text/linkPlaceholders.ts';
import { localise } from '../text/localisationHelpers.ts';

const components: Record<string, any> = {};
const stores: Record<string, any> = {};
const capabilities: Record<string, any> = {};
const shared: Record<string, any> = {};

/** A later registration under a name replaces the earlier one. */
export const provideComponent = (name: string, component: unknown): void =>
  void (components[name] = component);
export const provideStore = (name: string, store: unknown): void => void (stores[name] = store);
export const provideCapability = (name: string, capability: unknown): void =>
  void (capabilities[name] = capability);

function createLinks({ id, version }: RawPlugin) {
  const { paths, constants } = staticConfig;
  const resources = [paths.resourcesServerIp, id, version, constants.tenant].join('/');
  return {
    get hotline() {
      return getHotlineLink();
    },
    get help() {
      return getBaseHelpLink();
    },
    resources,
    replacePlaceholders: (text: string) => replaceLinks(text, resources),
    goTo: (path: string) => NavigationHistoryCache.goTo(path),
    goInto: (path: string) => NavigationHistoryCache.goInto(path),
    goBack: () => NavigationHistoryCache.goBack(),
  };
}

/**
 * What a plug-in's script gets as `__api__.core`: the app's basic services, told for that plug-in. Its texts are known
 * once its script has run.
 */
export function createCoreApi(raw: RawPlugin, exportedTexts: () => Wording | undefined = () => undefined) {
  return {
    metadata: raw,
    shared,
    components,
    stores,
    capabilities,
    links: createLinks(raw),
    get language() {
      return entityCache.language.get();
    },
    get version() {
      return entityCache.appVersion.get();
    },
    localize: (key: string, withTag = false, silent = false) => {
      const { localization } = raw as { localization?: Wording };
      return localise(exportedTexts() ?? localization, withTag ? `${key}Tag` : key, silent);
    },
    on: eventHandlerRegistry.registerHandler,
    off: eventHandlerRegistry.removeHandler,
  };
}
