/*
 * Answers questions about plug-ins by searching `entityCache` anew on each call, so the answers
 * follow the cache and nothing has to be refreshed here. Most lookups hand out the cached objects
 * themselves, which callers share with the rest of the app. The data for rules is the exception:
 * it is copied first, because behaviours may be added to it. What is not found gives undefined, an
 * empty wording, false or an empty list, not an error.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { normalisePath } from '../history/hashHistory.ts';
import type { PluginRecord, PluginRoute } from '../records/pluginRecord.ts';
import type {
  ActionMappingDeclaration,
  InteractionCapabilityDeclaration,
} from '../records/ruleDeclarations.ts';
import type { Wording } from '../records/wording.ts';
import { deepCopy } from './deepCopy.ts';

const { OPERATOR_UNKNOWN, SHC_TYPE } = staticConfig.generalStatic;

/**
 * Ids must match in their case, unlike the product types below.
 */
export const getPluginByName = (id: string): PluginRecord | undefined =>
  entityCache.plugins.first((plugin) => plugin.id === id);

export function getPluginByProductType(type: string | undefined): PluginRecord | undefined {
  // An empty or missing type ends the search here. Otherwise undefined would equal the missing
  // `ProductType` of some plug-in, and that one would be returned.
  const wanted = type?.toLowerCase();
  return wanted
    ? entityCache.plugins.first(({ ProductType }) => ProductType?.toLowerCase() === wanted)
    : undefined;
}

export const getPlugInLocalisation = (id: string): Wording | undefined => {
  // An unknown plug-in gives an empty wording, a known one without wording gives undefined.
  // Callers have to cope with both.
  const plugin = getPluginByName(id);
  return plugin ? plugin.localization : {};
};

/** @public */
export const getShcPlugin = (): PluginRecord | undefined =>
  entityCache.plugins.first(({ type }) => type === 'shc');

/** The screen that a plug-in offers under exactly this path. Umlauts and blanks may be written as the browser does. */
export function getRoute(path: string): PluginRoute | undefined {
  const wanted = normalisePath(path);
  const { plugins, categories, insights, predefinedScenarios, tips } = entityCache;
  // The order matters when two records declare the same path: the first one found wins, and
  // plug-ins come before the other kinds.
  for (const list of [plugins, categories, insights, predefinedScenarios, tips]) {
    for (const { Routes } of list.all()) {
      const route = Routes?.find(({ url }) => normalisePath(url) === wanted);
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
  // Only a missing list leads to the fallback. An empty one supports nothing, since `some` then
  // gives false and `??` keeps it.
  return plugin ? (plugin.SHCSupported?.some((type) => type === shcType) ?? fallback) : false;
}

/** What a kind of device offers to rules. */
export interface ScenarioPlugInData {
  /** For triggers and conditions. */
  interactionCapabilities?: InteractionCapabilityDeclaration[];
  /** For actions. */
  actionMapping?: ActionMappingDeclaration[];
  deviceUid: string;
  plugInName: string;
}

/** With an unknown behaviour in `mappingId` every capability gets one to match. Without UIDs: of all devices. */
export function getScenarioPlugInsData({
  mappingId,
  deviceUids,
}: { mappingId?: string; deviceUids?: readonly string[] } = {}): ScenarioPlugInData[] {
  const withUnknown = mappingId?.includes(OPERATOR_UNKNOWN);
  // An empty `deviceUids` selects no device; just leaving it out selects all of them.
  return entityCache.plugins.all().flatMap(({ id, SupportedDevices = [] }) =>
    SupportedDevices.filter(({ DeviceUid }) => deviceUids?.includes(DeviceUid) ?? true).map(
      ({ InteractionCapabilities, ActionMapping, DeviceUid }) => {
        // The copy must come before the next step, which writes into it. On the cached
        // declaration, every such call would leave one more unknown behaviour behind.
        const interactionCapabilities = deepCopy(InteractionCapabilities);
        if (withUnknown) interactionCapabilities?.forEach(addUnknownBehaviour);
        return {
          interactionCapabilities,
          actionMapping: deepCopy(ActionMapping),
          deviceUid: DeviceUid,
          plugInName: id,
        };
      },
    ),
  );
}

/**
 * Changes the capability it is given, so pass a copy. A `CapabilityType` of "Switch" gets the id
 * "Switch_" followed by the unknown operator.
 */
function addUnknownBehaviour(capability: InteractionCapabilityDeclaration): void {
  const behaviour = {
    Id: `${capability.CapabilityType}_${OPERATOR_UNKNOWN}`,
    Type: undefined,
    SettingType: undefined,
    DomainModelTriggerType: undefined,
    SkipDefaultAction: false,
    NoUiValue: false,
  };
  // Missing lists are created. Both sides receive the same object, so a later change through one
  // shows in the other.
  for (const side of ['Conditions', 'Triggers'] as const) (capability[side] ??= []).push(behaviour);
}
