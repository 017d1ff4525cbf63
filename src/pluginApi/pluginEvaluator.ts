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
  await loadPluginEnvironment();
  await environment!.checkSignatures(bundles);
}

const refuse = (id: string, reason: unknown): void => log.error(`Error loading plugin ${id}: `, reason);

/** Whether the bundle comes from the publisher, unchanged. Says so when it doesn't. */
export function isTrusted(raw: RawPlugin): boolean {
  const isValid = environment?.isSignatureValid(raw) ?? false;
  if (!isValid) refuse(raw.id, new Error('its signature is missing or wrong'));
  return isValid;
}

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
    const plugin = readPluginRecord(module.exports?.default);
    if (!plugin) throw new TypeError('it exports nothing');
    run.endOthers();
    // The bundle's own id and version stay in force, or each load would take the plug-in for a new one.
    return { ...raw, ...plugin, id, version, type };
  } catch (error) {
    run.end();
    refuse(id, error);
    return undefined;
  }
}
