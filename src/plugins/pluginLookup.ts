import { entityCache } from '../data/storage/entityCache.ts';
import type { PluginRecord, PluginRoute } from '../records/pluginRecord.ts';

export const getPluginByName = (id: string): PluginRecord | undefined =>
  entityCache.plugins.first((plugin) => plugin.id === id);

/** The screen that a plug-in offers under exactly this path. */
export function getRoute(path: string): PluginRoute | undefined {
  const { plugins, categories, insights, predefinedScenarios, tips } = entityCache;
  for (const list of [plugins, categories, insights, predefinedScenarios, tips]) {
    for (const { Routes } of list.all()) {
      const route = Routes?.find(({ url }) => url === path);
      if (route) return route;
    }
  }
  return undefined;
}
