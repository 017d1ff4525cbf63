import type { RawPlugin } from '../records/records.ts';
import { log } from '../log/log.ts';
import { createCoreApi } from './pluginCoreApi.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';

const sharedDependencies = {};
const sharedHelpers = {};

let environment: typeof import('./pluginEnvironment.ts') | undefined;

/** To be awaited once before the first plug-in is evaluated; from then on `evaluate` answers at once. */
export async function loadPluginEnvironment(): Promise<void> {
  environment ??= await import('./pluginEnvironment.ts');
}

/** Checks origin and integrity, runs the script once and returns the installed record; nothing when either fails. */
export function evaluate(raw: RawPlugin): PluginRecord | undefined {
  try {
    if (!environment) throw new Error('the plug-in environment is not loaded');
    if (!environment.isSignatureValid(raw)) throw new Error('its signature is missing or wrong');
    const api = { core: createCoreApi(raw), sharedDependencies, sharedHelpers };
    const module: { exports?: { default?: unknown } } = {};
    // oxlint-disable-next-line typescript/no-implied-eval, no-new-func -- how plug-ins run, behind the check above
    new Function('__api__', '__sys__', 'module', 'exports', raw.content)(
      api,
      environment.libraries,
      module,
      {},
    );
    const plugin = module.exports?.default;
    if (typeof plugin !== 'object') return undefined;
    // Whatever else the bundle holds is not signed: it must not add routes or rules to the plug-in.
    const { id, version, type, content, signature } = raw;
    return { id, version, content, signature, ...plugin, type };
  } catch (error) {
    log.error(`Error loading plugin ${raw.id}: `, error);
    return undefined;
  }
}
