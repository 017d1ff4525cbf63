/*
 * Takes the app's interfaces from two globals and passes them on under shorter names, so that
 * other parts can import them. They are read as soon as the module loads, so both globals have to
 * exist before then. An action sent through act has each of its values wrapped as a constant.
 */
import type { createCoreApi } from '../../../src/pluginApi/pluginCoreApi.ts';
import type { libraries } from '../../../src/pluginApi/pluginEnvironment.ts';
import type { PluginComponents } from '../../../src/pluginApi/providePluginComponents.ts';
import type { createSharedDependencies } from '../../../src/pluginApi/sharedDependencies.ts';
import type { sharedHelpers } from '../../../src/pluginApi/sharedHelpers.ts';

/** What the app hands to every plug-in's script. */
declare const __api__: {
  core: ReturnType<typeof createCoreApi>;
  sharedDependencies: ReturnType<typeof createSharedDependencies>;
  sharedHelpers: typeof sharedHelpers;
};
declare const __sys__: typeof libraries;

export const { core, sharedDependencies: shared, sharedHelpers: helpers } = __api__;
export const components = core.components as PluginComponents;
export const { Store: AppStore } = __sys__.storeFramework;
export const { uiFramework: appReact, aesLibrary } = __sys__;

/** Sends an action of the plug-in's own to one of its devices. */
export function act(
  type: string,
  capabilityId: string,
  namespace: string,
  values: object = {},
): Promise<any> {
  const { sharedNetworkServices, uuid } = shared;
  // For example { count: 3 } becomes { count: { type: 'Constant', value: 3 } }; without values the
  // params are an empty object.
  const params = Object.fromEntries(
    Object.entries(values).map(([name, value]) => [name, { type: 'Constant', value }]),
  );
  const target = `/capability/${capabilityId}`;
  return sharedNetworkServices().postAction({ id: uuid(), type, namespace, target, params });
}
