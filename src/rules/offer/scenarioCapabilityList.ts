/*
 * Collects the capabilities of the installed plug-ins and answers which of them rules can use, by
 * side, class and kind of device. The plug-in objects are built on first read and kept in a module
 * variable that the getters share; sorting and availability are worked out again at each read.
 * Narrower queries build on wider ones: all, then those that a device can serve, then those that
 * are also not hidden. The hooks at the end drop the kept plug-ins on installation, storage reset
 * and de-initialization.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { getDevicesByDeviceUid } from '../../data/domain/deviceHelpers.ts';
import { onClearStorage } from '../../data/domain/storageReset.ts';
import { onDeInitialize } from '../../data/stores/cleanUps.ts';
import { onPluginsInstalled } from '../../plugins/installedPlugins.ts';
import { getScenarioPlugInsData } from '../../plugins/pluginLookup.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import type {
  ScenarioActionCapability,
  ScenarioCapability,
  ScenarioConditionCapability,
} from './scenarioCapability.ts';
import { ScenarioCapabilityGroup, scenarioCapabilityGroupingFunction } from './scenarioCapabilityGroup.ts';
import { ScenarioPlugin } from './scenarioPlugin.ts';

type AnyCapability = ScenarioActionCapability | ScenarioConditionCapability;

/**
 * Undefined means not collected yet; an empty array is a valid result and is not collected again.
 */
let plugins: ScenarioPlugin[] | undefined;

/** By character code: upper case comes first. */
const sorted = <C extends ScenarioCapability>(capabilities: C[]): C[] =>
  capabilities.toSorted(({ name: one }, { name: other }) => (one === other ? 0 : one < other ? -1 : 1));

/**
 * The sort is stable, so capabilities of equal name keep the order of their plug-ins. That order
 * decides which one leads a group and gives it its wording.
 */
const actionsOf = (kinds: readonly ScenarioPlugin[]): ScenarioActionCapability[] =>
  sorted(kinds.flatMap(({ allActionCapabilities }) => allActionCapabilities));
const conditionsOf = (kinds: readonly ScenarioPlugin[]): ScenarioConditionCapability[] =>
  sorted(kinds.flatMap(({ allConditionCapabilities }) => allConditionCapabilities));

const isAvailable = (capability: ScenarioCapability): boolean => capability.isAvailable;
/**
 * The hidden flag is tested first, which spares the device lookup for hidden ones.
 */
const isOffered = (capability: ScenarioCapability): boolean => !capability.isHidden && capability.isAvailable;

/**
 * All that the installed plug-ins let rules ask and do. "Available" is what the user's devices can serve, which is
 * looked up at each call. A caller that knows the class, and the kind of device, names them: in a large home that
 * saves most of the work.
 */
export const ScenarioCapabilityList = {
  get plugins(): ScenarioPlugin[] {
    if (!plugins) {
      plugins = getScenarioPlugInsData().map((data) => new ScenarioPlugin(data));
      const { constants, generalStatic } = staticConfig;
      // In debug mode the collected plug-ins are dropped after SHORT_TIMEOUT, so later reads build
      // them from current data. The function is passed without its object, which works because it
      // touches the module variable and not this.
      if (constants.debugModeEnabled) setTimeout(this.clearPlugins, generalStatic.SHORT_TIMEOUT);
    }
    return plugins;
  },
  /** The next read collects them anew. */
  clearPlugins(): void {
    plugins = undefined;
  },

  get allActions(): ScenarioActionCapability[] {
    return actionsOf(this.plugins);
  },
  get allAvailableActions(): ScenarioActionCapability[] {
    return this.allActions.filter(isAvailable);
  },
  get availableActions(): ScenarioActionCapability[] {
    return this.allActions.filter(isOffered);
  },

  get allConditions(): ScenarioConditionCapability[] {
    return conditionsOf(this.plugins);
  },
  get allAvailableConditions(): ScenarioConditionCapability[] {
    return this.allConditions.filter(isAvailable);
  },
  get availableConditions(): ScenarioConditionCapability[] {
    return this.allConditions.filter(isOffered);
  },

  getAllByScenarioCapabilityType(type: ScenarioCapabilityType): AnyCapability[] {
    return type === ScenarioCapabilityType.CONDITION ? this.allConditions : this.allActions;
  },
  getAllAvailableByScenarioCapabilityType(type: ScenarioCapabilityType): AnyCapability[] {
    return this.getAllByScenarioCapabilityType(type).filter(isAvailable);
  },
  getAvailableByScenarioCapabilityType(type: ScenarioCapabilityType): AnyCapability[] {
    return this.getAllByScenarioCapabilityType(type).filter(isOffered);
  },

  // Picks the plug-ins first and reads capabilities only from those, instead of sorting everything
  // and then filtering. Without deviceUid all plug-ins take part; with one, it must match exactly,
  // including case.
  getAllByCapabilityClass(
    type: ScenarioCapabilityType,
    capabilityClass: string | undefined,
    deviceUid?: string,
  ): AnyCapability[] {
    const kinds = this.plugins.filter((plugin) => deviceUid === undefined || plugin.deviceUid === deviceUid);
    const capabilities: AnyCapability[] =
      type === ScenarioCapabilityType.CONDITION ? conditionsOf(kinds) : actionsOf(kinds);
    return capabilities.filter((each) => each.capabilityClass === capabilityClass);
  },
  getAllAvailableByCapabilityClass(
    type: ScenarioCapabilityType,
    capabilityClass: string | undefined,
    deviceUid?: string,
  ): AnyCapability[] {
    const found = this.getAllByCapabilityClass(type, capabilityClass, deviceUid);
    // The only device of its kind may have been updated while its rule stands open: it can do what it could before.
    const isFormerKind = deviceUid !== undefined && !getDevicesByDeviceUid(deviceUid).length;
    return isFormerKind ? found : found.filter(isAvailable);
  },
  // Makes no exception for a kind that has lost its last device: the result is then empty, unlike
  // that of the method above.
  getAvailableByCapabilityClass(
    type: ScenarioCapabilityType,
    capabilityClass: string | undefined,
    deviceUid?: string,
  ): AnyCapability[] {
    return this.getAllByCapabilityClass(type, capabilityClass, deviceUid).filter(isOffered);
  },

  group(
    capabilities: readonly AnyCapability[],
    areAlike = scenarioCapabilityGroupingFunction,
  ): ScenarioCapabilityGroup[] {
    const groups: ScenarioCapabilityGroup[] = [];
    for (const capability of capabilities) {
      // addToGroup both tests and adds, and some stops at the first group that accepts, so a
      // capability lands in one group only. For OnOff, OnOff, dim the second OnOff joins the first
      // group, and dim, refused there, opens another.
      if (groups.some((group) => group.addToGroup(capability))) continue;
      const group = new ScenarioCapabilityGroup(areAlike);
      group.addToGroup(capability);
      groups.push(group);
    }
    return groups;
  },
};

onPluginsInstalled(ScenarioCapabilityList.clearPlugins);
onClearStorage(ScenarioCapabilityList.clearPlugins);
onDeInitialize(ScenarioCapabilityList.clearPlugins);
