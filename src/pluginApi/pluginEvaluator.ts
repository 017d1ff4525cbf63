import { getShcType } from '../data/domain/currentShc.ts';
import { lateFile } from '../data/transport/lateFile.ts';
import { log } from '../log/log.ts';
import type { AnyPlugin } from '../records/readPluginRecord.ts';
import type { RawPlugin } from '../records/records.ts';

let environment: typeof import('./pluginEnvironment.ts') | undefined;

/** To be awaited once before the first plug-in is evaluated; from then on `evaluate` answers at once. */
export async function loadPluginEnvironment(): Promise<void> {
  environment ??= await import('./pluginEnvironment.ts');
}

/** To be awaited before a bundle is evaluated: until then it isn't trusted. */
export async function checkSignatures(bundles: readonly RawPlugin[]): Promise<void> {
  await lateFile(loadPluginEnvironment);
  await environment!.checkSignatures(bundles);
}

const refuse = (id: string, reason: unknown): void => log.error(`Error loading plugin ${id}: `, reason);

/** Whether the bundle comes from the publisher, unchanged. Says so when it doesn't. */
export function isTrusted(raw: RawPlugin): boolean {
  const isValid = environment?.isSignatureValid(raw) ?? false;
  if (!isValid) refuse(raw.id, new Error('its signature is missing or wrong'));
  return isValid;
}

/** Which kind of central unit each script has run for: it may name its product and its devices by that. */
const unitTypes = new WeakMap<RawPlugin, string>();

/** The script need not run again. */
export const isInForce = (installed: RawPlugin, { version }: RawPlugin): boolean =>
  installed.version === version && unitTypes.get(installed) === getShcType();

/** Checks origin and integrity, runs the script once and returns the installed record; nothing when either fails. */
export function evaluate(bundle: RawPlugin): AnyPlugin | undefined {
  if (!isTrusted(bundle)) return undefined;
  // Whatever else the bundle holds is not signed: it must not add routes or rules to the plug-in.
  const { id, version, type, content, signature } = bundle;
  const raw = { id, version, type, content, signature };
  const { createCoreApi, createSharedDependencies, libraries, PluginRun, readPluginRecord, sharedHelpers } =
    environment!;
  const module: { exports?: { default?: any } } = {};
  const run = new PluginRun(id);
  const core = createCoreApi(raw, run, () => module.exports?.default?.localization);
  try {
    // oxlint-disable-next-line typescript/no-implied-eval, no-new-func -- how plug-ins run, behind the check above
    new Function('__api__', '__sys__', 'module', 'exports', content)(
      { core, sharedDependencies: createSharedDependencies(run), sharedHelpers },
      libraries,
      module,
      {},
    );
    const exported = readPluginRecord(module.exports?.default);
    if (!exported) throw new TypeError('it exports nothing');
    run.endOthers();
    // The bundle's own id and version stay in force, or each load would take the plug-in for a new one.
    const plugin = { ...raw, ...exported, id, version, type };
    unitTypes.set(plugin, getShcType());
    return plugin;
  } catch (error) {
    run.end();
    refuse(id, error);
    return undefined;
  }
}
