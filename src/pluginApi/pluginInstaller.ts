import { chunk } from 'es-toolkit';
import { entityCache } from '../data/storage/entityCache.ts';
import { getPlugins } from '../data/transport/dataOperations.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { PluginMetadata, RawPlugin } from '../records/records.ts';
import { checkSignatures, evaluate, isTrusted } from './pluginEvaluator.ts';

/** Keeps a request's query short. */
const idsPerRequest = 11;

const listOfKind = {
  device: 'plugins',
  service: 'plugins',
  shc: 'plugins',
  tips: 'tips',
  insight: 'insights',
  scenario: 'predefinedScenarios',
  category: 'categories',
} as const;

/** The app is too old for the resource server. */
export const isAppOutdated = (error: { code?: number } | undefined): boolean => error?.code === 101;

/**
 * The bundles of these ids, each given as "id@version". What was damaged or forged on the way is left out: stored, it
 * would count as the current version and never be fetched again.
 */
export async function fetchBundles(ids: string[]): Promise<RawPlugin[]> {
  const answers = await Promise.all(
    chunk(ids, idsPerRequest).map(async (some) => {
      const bundles = await getPlugins(some);
      await checkSignatures(bundles);
      return bundles;
    }),
  );
  return answers.flat().filter(isTrusted);
}

/** Fetches the bundles whose stored version differs from the index; stores nothing. */
export async function loadOutdatedPlugins(index: PluginMetadata): Promise<RawPlugin[]> {
  const stored = new Map(entityCache.rawPlugins.all().map(({ id, version }) => [id, version]));
  const outdated = Object.entries(index)
    .map(([id, { versions }]) => ({ id, version: Object.keys(versions ?? {})[0] }))
    // Asked for without a version, one id would fail the whole request.
    .filter(({ id, version }) => version !== undefined && stored.get(id) !== version)
    .map(({ id, version }) => `${id}@${version}`);
  return fetchBundles(outdated);
}

/** Evaluates the new and changed bundles and files them by kind. What fails leaves the version in use. */
export function installPlugins(): void {
  const lists = {
    plugins: [...entityCache.plugins.all()],
    tips: [...entityCache.tips.all()],
    insights: [...entityCache.insights.all()],
    predefinedScenarios: [...entityCache.predefinedScenarios.all()],
    categories: [...entityCache.categories.all()],
  } satisfies Record<string, PluginRecord[]>;

  for (const raw of entityCache.rawPlugins.all()) {
    const kind = listOfKind[raw.type as keyof typeof listOfKind];
    if (!kind) continue;
    const list: PluginRecord[] = lists[kind];
    const position = list.findIndex(({ id }) => id === raw.id);
    if (position >= 0 && list[position]!.version === raw.version) continue;
    const plugin = evaluate(raw);
    if (!plugin) continue;
    if (position >= 0) list[position] = plugin;
    else list.push(plugin);
  }

  entityCache.plugins.set(lists.plugins);
  entityCache.tips.set(lists.tips);
  entityCache.insights.set(lists.insights);
  entityCache.predefinedScenarios.set(lists.predefinedScenarios);
  entityCache.categories.set(lists.categories);
}
