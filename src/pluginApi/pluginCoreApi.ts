import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { cancelable } from '../data/transport/promiseUtils.ts';
import type { InstalledPlugin } from '../records/pluginRecord.ts';
import type { RawPlugin } from '../records/records.ts';
import type { Wording } from '../records/wording.ts';
import { localise } from '../text/localisationHelpers.ts';
import { pluginDate } from './pluginDate.ts';
import { pluginEvents } from './pluginEvents.ts';
import { createPluginLinks } from './pluginLinks.ts';
import { pluginQueries } from './pluginQueries.ts';
import { capabilities, components, stores } from './pluginRegistry.ts';
import type { PluginRun } from './pluginRun.ts';
import { pluginSystemInfo } from './pluginSystemInfo.ts';
import { createPluginTimer } from './pluginTimer.ts';

const shared: Record<string, any> = {};

/**
 * What a plug-in's script gets as `__api__.core`: the app's basic services, told for that plug-in. Its texts are known
 * once its script has run.
 *
 * The next sign-in, maybe somebody else's, runs the script again. What it has begun by `timer` or `pluginEventHandler` ends
 * with the sign-out, and so does what `getCustomContentStore` holds. A `setInterval`, a listener of `on` or a subscription
 * to a store goes on, beside that of the next run: they belong in a component, which ends them when it goes.
 */
export function createCoreApi(
  raw: RawPlugin,
  run: PluginRun,
  exportedTexts: () => Wording | undefined = () => undefined,
) {
  return {
    get plugins(): InstalledPlugin[] {
      const { plugins, categories, insights, tips, predefinedScenarios } = entityCache;
      return [plugins, categories, insights, tips, predefinedScenarios].flatMap((list): InstalledPlugin[] =>
        list.all(),
      );
    },
    /**
     * One record for all plug-ins, to read and to write. It outlives the sign-out: nothing of the user belongs here, such
     * as their account with the maker of a device. A variable of the script holds that, which each sign-in makes anew.
     */
    shared,
    metadata: raw,
    capabilities,
    queries: pluginQueries,
    components,
    get language() {
      return entityCache.language.get();
    },
    links: createPluginLinks(raw),
    date: pluginDate,
    system: pluginSystemInfo,
    stores,
    get version() {
      return entityCache.appVersion.get();
    },
    timer: createPluginTimer(run),

    // Taken as it is, the global function refuses to work as a member.
    fetch: (...request: Parameters<typeof fetch>) => globalThis.fetch(...request),
    cancelable,
    icon: (name: string) => (staticConfig.icons as Record<string, string>)[name],
    localize(key: string, withTag = false, silent = false): any {
      const { localization } = raw as { localization?: Wording };
      return localise(exportedTexts() ?? localization, withTag ? `${key}Tag` : key, silent);
    },
    on: pluginEvents.addListener,
    off: pluginEvents.removeListener,
  };
}
