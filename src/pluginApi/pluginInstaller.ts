import { chunk } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import type { Send } from '../data/domain/askAgain.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { getPlugins } from '../data/transport/dataOperations.ts';
import { failureOf } from '../data/transport/failureOf.ts';
import { timeout, type Timer } from '../data/transport/promiseUtils.ts';
import { silence } from '../data/transport/timedFetch.ts';
import { log } from '../log/log.ts';
import type { AnyPlugin } from '../records/readPluginRecord.ts';
import type { PluginMetadata, RawPlugin } from '../records/records.ts';
import { checkSignatures, evaluate, isInForce, isTrusted } from './pluginEvaluator.ts';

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

/** Whoever serves files may say no more than "Not found". */
const isRefusal = (error: any): boolean =>
  !isAppOutdated(error) && (failureOf(error) === 'refused' || error.status === 404);

/** In milliseconds. While answers still come in, the line is slow, and a second request would make it slower. */
const longestGap = 5000;

/** On the day of a release an answer takes its time. One that got lost would be waited for as long: it is asked for again. */
function askForBundles(ids: string[], send: Send): Promise<RawPlugin[]> {
  const ask = () => send(() => getPlugins(ids));
  let pause: Timer<void>;
  const askAgain = async () => {
    for (let rest = staticConfig.generalStatic.MEDIUM_TIMEOUT; rest > 0; rest = longestGap - silence()) {
      pause = timeout(() => {}, rest);
      await pause.promise;
    }
    return ask();
  };
  const second = askAgain();
  const first = ask().finally(() => pause.cancel());
  return Promise.any([first, second]).catch(({ errors }: AggregateError) => {
    throw errors[0];
  });
}

/**
 * The bundles of these ids, each given as "id@version". What was damaged or forged on the way is left out: stored, it
 * would count as the current version and never be fetched again. So is what the server refuses, but not all: then it
 * refuses whatever it is asked.
 */
export async function fetchBundles(ids: string[], send: Send = (request) => request()): Promise<RawPlugin[]> {
  const refusals: unknown[] = [];
  const ask = async (some: string[]): Promise<RawPlugin[]> => {
    try {
      return await askForBundles(some, send);
    } catch (error) {
      if (!isRefusal(error)) throw error;
      // Which one it refuses, it doesn't say.
      if (some.length > 1) return (await Promise.all(some.map((id) => ask([id])))).flat();
      log.warn(`The plug-in ${some[0]} is refused`, error);
      refusals.push(error);
      return [];
    }
  };
  const answers = await Promise.all(
    chunk(ids, idsPerRequest).map(async (some) => {
      const bundles = await ask(some);
      await checkSignatures(bundles);
      return bundles;
    }),
  );
  const bundles = answers.flat();
  if (refusals.length > 0 && bundles.length === 0) throw refusals[0];
  return bundles.filter(isTrusted);
}

/** Fetches the bundles whose stored version differs from the index; stores nothing. */
export async function loadOutdatedPlugins(index: PluginMetadata, send?: Send): Promise<RawPlugin[]> {
  const stored = new Map(entityCache.rawPlugins.all().map(({ id, version }) => [id, version]));
  const outdated = Object.entries(index)
    .map(([id, { versions }]) => ({ id, version: Object.keys(versions ?? {})[0] }))
    // Asked for without a version, one id would fail the whole request.
    .filter(({ id, version }) => version !== undefined && stored.get(id) !== version)
    .map(({ id, version }) => `${id}@${version}`);
  return fetchBundles(outdated, send);
}

type Kind = (typeof listOfKind)[keyof typeof listOfKind];

/** The list with the new and changed bundles of its kind, evaluated. What fails leaves the version in use. */
function withInstalled<Plugin extends RawPlugin>(
  kind: Kind,
  installed: readonly Plugin[],
  bundles: readonly RawPlugin[],
): (Plugin | AnyPlugin)[] {
  const list: (Plugin | AnyPlugin)[] = [...installed];
  for (const raw of bundles) {
    if (listOfKind[raw.type as keyof typeof listOfKind] !== kind) continue;
    const position = list.findIndex(({ id }) => id === raw.id);
    if (position >= 0 && isInForce(list[position]!, raw)) continue;
    const plugin = evaluate(raw);
    if (!plugin) continue;
    if (position >= 0) list[position] = plugin;
    else list.push(plugin);
  }
  return list;
}

/** The templates for rules take a while, and the home is drawn without them: they are evaluated for their first reader. */
export function installPlugins(): void {
  const { rawPlugins, plugins, tips, insights, categories, predefinedScenarios } = entityCache;
  const trusted = rawPlugins.filter(isTrusted);
  // Damaged on the phone: what is missing is fetched anew.
  if (trusted.length < rawPlugins.length()) void rawPlugins.set(trusted);
  plugins.set(withInstalled('plugins', plugins.all(), trusted));
  tips.set(withInstalled('tips', tips.all(), trusted));
  insights.set(withInstalled('insights', insights.all(), trusted));
  categories.set(withInstalled('categories', categories.all(), trusted));
  predefinedScenarios.changeLater((list) => withInstalled('predefinedScenarios', list, trusted));
}
