/*
 * Collects the device queries and changes that plug-ins call, many of them passed through as they
 * are. The members for a device that is being added ask the store 'detectedDevices' at each call
 * and keep nothing themselves, so they follow the selection made there. Settings of that device
 * take two paths: setDeviceCapabilityConfig hands its capability configs to setCapabilityConfig,
 * while updateCapabilityConfigOnCache replaces a single record through updateCapabilityConfig.
 */
import { retryOnce } from '../data/domain/askAgain.ts';
import { hasSetting } from '../data/domain/capabilityConfigLookups.ts';
import { getDeviceCapabilityArray, updateCapabilityConfig } from '../data/domain/capabilityHelpers.ts';
import { getPropertyStateName, type PropertyEntity } from '../data/domain/capabilityStateHelpers.ts';
import { setCapabilityConfig } from '../data/domain/capabilityUpdates.ts';
import { convertDeviceStatesToPluginDataObject } from '../data/domain/deviceCategoryHelpers.ts';
import {
  getAllVrccs,
  getConvertedDeviceUid,
  getDeviceUid,
  getDeviceUIdWithoutVersion,
} from '../data/domain/deviceHelpers.ts';
import {
  getDevice,
  getDevicesByCategories,
  getDevicesByCategoriesAndLocations,
  getDevicesByLocations,
  getDevicesByTypes,
  getProductType,
  saveDevice,
} from '../data/domain/deviceOperations.ts';
import { getScenariosByDeviceId } from '../data/domain/scenarioQueries.ts';
import { getShcConfig } from '../data/domain/shcDeviceHelpers.ts';
import { getVRCCByUnderlyingDeviceID } from '../data/domain/vrccLookup.ts';
import {
  getSliderRangeFromVrccTemperatureConfig,
  getSliderValueTagsFromVrccTemperatureConfig,
  getVrccTemperatureConfigByDeviceId,
} from '../data/domain/vrccTemperature.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { getAESSymmetricKey } from '../data/transport/accountOperations.ts';
import { unlessGone } from '../data/transport/failureOf.ts';
// oxlint-disable-next-line no-restricted-imports -- handed to plug-ins
import { deleteScenario, getAllScenarios } from '../data/transport/homeOperations.ts';
import type { DetectedDevice } from '../inclusion/deviceDetectionStore.ts';
import type { CapabilityConfig, Device } from '../records/records.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';

/** Of the device that is being added. */
function selectedConfigs(): CapabilityConfig[] {
  // Without a selected device the list is empty, so callers find nothing to change and need no
  // check of their own.
  const device = getStore('detectedDevices').getSelectedDeviceData();
  return device ? getDeviceCapabilityArray(device.id) : [];
}

/** Each is tried twice; all are over when it completes or fails. */
async function deleteInteractions(rules: readonly Pick<InteractionDto, 'id'>[]): Promise<void> {
  // allSettled waits for each deletion, where Promise.all would reject at the first failure with
  // others still under way. unlessGone sees the error left after the retry; only what it throws
  // counts as a failure here.
  const deletions = await Promise.allSettled(
    rules.map(({ id }) => retryOnce(deleteScenario(id)).catch(unlessGone)),
  );
  // The first in the order of the rules, not in time: if the second and third of three fail, the
  // second's reason is thrown and the third's is dropped. An empty list simply completes.
  const failed = deletions.find(({ status }) => status === 'rejected');
  if (failed) throw (failed as PromiseRejectedResult).reason;
}

/** What plug-ins ask and do about devices. Names and arguments are a contract with them. */
export const sharedDeviceOperations = {
  getAllVrccs,
  getDevicesByTypes,
  getDevicesByCategories,
  getDevicesByLocations,
  getDevicesByCategoriesAndLocations,

  // The scenarios are fetched before the query runs, so a failed fetch rejects and no partial
  // answer is given.
  getInteractionsForDeviceAsync: async (deviceId: string): Promise<InteractionDto[]> =>
    getScenariosByDeviceId(deviceId, true, await getAllScenarios()),
  // Answers at once, without a fetch: the list of scenarios is left out and getScenariosByDeviceId
  // has to find its own.
  getInteractionsForDevice: (deviceId: string): InteractionDto[] => getScenariosByDeviceId(deviceId, true),
  deleteInteractions,

  // The device that is being added

  getDeviceData(entry?: DetectedDevice): Device | undefined {
    // An entry that is handed in wins over the selection.
    const store = getStore('detectedDevices');
    return store.getDeviceData(entry ?? store.getSelectedDevice());
  },
  getSelectedDevice: () => getStore('detectedDevices').getSelectedDevice(),
  autoSelectDevice: (pluginId: string, entry?: DetectedDevice, isVirtual?: boolean) =>
    getStore('detectedDevices').autoSelectDevice(pluginId, entry, isVirtual),
  setDeviceConfiguration: (change: Partial<Pick<Device, 'config' | 'volatile' | 'tags'>>) =>
    getStore('detectedDevices').onDeviceConfigChangedByPlugin(change),

  putDevice: saveDevice,
  // The configs are read at the time of the call; with nothing selected, setCapabilityConfig gets
  // an empty list.
  setDeviceCapabilityConfig: (name: string, value: unknown): string[] =>
    setCapabilityConfig(selectedConfigs(), { name, value }),

  getDevice,
  // The arrow passes on one argument only, so an index added by map, for example, never reaches
  // getDeviceUid.
  getDeviceUId: (device: Device) => getDeviceUid(device),
  getDeviceUIdWithoutVersion,

  /** `state` is {property name: value}. */
  updateCapabilityConfigOnCache(state: PropertyEntity): void {
    // With the state {Level: 5}, the name is 'Level', and a config {Level: 1, Other: 2} becomes
    // {Level: 5, Other: 2}.
    const name = getPropertyStateName(state);
    if (name === undefined) return;
    // Only the first capability that has the setting is changed, even if several have it.
    const entry = selectedConfigs().find((record) => hasSetting(record, name));
    if (!entry) return;
    // Record and config are both copied, so the objects found above stay as they were and the
    // other settings are kept.
    updateCapabilityConfig(entry.capabilityId, {
      ...entry,
      config: { ...entry.config, [name]: state[name] },
    });
  },

  // Filters the cache as it is now; the product must match exactly, including upper and lower
  // case.
  getDevicesByProduct: (product: string): Device[] =>
    entityCache.devices.filter((device) => device.product === product),
  getShcConfiguration: getShcConfig,
  getVRCCByUnderlyingDeviceID,
  getProductType,
  getConvertedDeviceUid,
  getVrccTemperatureConfigByDeviceId,
  getSliderRangeFromVrccTemperatureConfig,
  getSliderValueTagsFromVrccTemperatureConfig,
  convertDeviceStatesToPluginDataObject,
  validateESPTouchPin: getAESSymmetricKey,
};
