import { isPlainObject, mapValues } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { PluginRecord, PluginRoute } from '../records/pluginRecord.ts';
import type { Wording } from '../records/wording.ts';

const { OPERATOR_UNKNOWN, SHC_TYPE } = staticConfig.generalStatic;

export const getPluginByName = (id: string): PluginRecord | undefined =>
  entityCache.plugins.first((plugin) => plugin.id === id);

export const getPlugInLocalisation = (id: string): Wording | undefined => {
  const plugin = getPluginByName(id);
  return plugin ? plugin.localization : {};
};

export const getShcPlugin = (): PluginRecord | undefined =>
  entityCache.plugins.first(({ type }) => type === 'shc');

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

/** A plug-in that names no kinds of central unit runs on all but the virtual one. */
export function isPluginSupportedBySHC(
  id: string,
  shcType: string,
  fallback = shcType !== SHC_TYPE.VIRTUAL,
): boolean {
  const plugin = getPluginByName(id);
  return plugin ? (plugin.SHCSupported?.includes(shcType) ?? fallback) : false;
}

/** What a kind of device offers to rules. */
export interface ScenarioPlugInData {
  /** For triggers and conditions. */
  interactionCapabilities?: Record<string, any>[];
  /** For actions. */
  actionMapping?: Record<string, any>[];
  deviceUid: string;
  plugInName: string;
}

/** Copies lists and records, but no component: a copy of `memo(…)` is another component, and loses its state. */
function copyOf<T>(declared: T): T {
  if (Array.isArray(declared)) return declared.map(copyOf) as T;
  if (!isPlainObject(declared) || '$$typeof' in declared) return declared;
  return mapValues(declared, copyOf) as T;
}

/** With an unknown behaviour in `mappingId` every capability gets one to match. */
export function getScenarioPlugInsData({ mappingId }: { mappingId?: string } = {}): ScenarioPlugInData[] {
  const withUnknown = mappingId?.includes(OPERATOR_UNKNOWN);
  return entityCache.plugins.all().flatMap(({ id, SupportedDevices = [] }) =>
    SupportedDevices.map(({ InteractionCapabilities, ActionMapping, DeviceUid }) => {
      const interactionCapabilities: Record<string, any>[] | undefined = copyOf(InteractionCapabilities);
      if (withUnknown) interactionCapabilities?.forEach(addUnknownBehaviour);
      return {
        interactionCapabilities,
        actionMapping: copyOf(ActionMapping),
        deviceUid: DeviceUid,
        plugInName: id,
      };
    }),
  );
}

function addUnknownBehaviour(capability: Record<string, any>): void {
  const behaviour = {
    Id: `${capability.CapabilityType}_${OPERATOR_UNKNOWN}`,
    Type: undefined,
    SettingType: undefined,
    DomainModelTriggerType: undefined,
    SkipDefaultAction: false,
    NoUiValue: false,
  };
  for (const side of ['Conditions', 'Triggers']) (capability[side] ??= []).push(behaviour);
}
