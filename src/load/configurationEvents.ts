/*
 * Applies a configuration event to the running home. An event is dropped while the home isn't
 * initialized, when the slot has no version yet, or when it brings the version already noted
 * there. Otherwise the deletions start first, the new and changed entities follow, and the version
 * is noted last, all in one synchronous pass. The removal of devices is the exception: it waits
 * until the deletion of their rules has ended or failed, and so finishes after the pass.
 */
import { followRules } from '../categories/categoryOptionDefaults.ts';
import { changeSlot, currentSlot } from '../data/domain/accountSlot.ts';
import { transformCapability, updateCapabilityConfig } from '../data/domain/capabilityHelpers.ts';
import { getPluginEntry } from '../data/domain/deviceHelpers.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import { groupDeletedEntityIds } from '../data/events/eventPayloads.ts';
import type { WebSocketEvent } from '../data/events/webSocketEvent.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { deviceDetectionActions, systemActions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { addOrUpdateDevice } from '../devices/deviceArrival.ts';
import { removeDeviceFromCacheAndCategoryOptions } from '../devices/deviceRemoval.ts';
import { log } from '../log/log.ts';
import {
  list,
  readCapability,
  readDevice,
  readHome,
  readHomeSetup,
  readInteraction,
  readLocation,
  readMember,
  record,
  text,
} from '../records/readRecords.ts';
import type { Capability, Device, Home, HomeSetup, Location, Member } from '../records/records.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';
import { getIdFromLinkPath } from '../text/linkHelpers.ts';
import { readPluginIndex } from './catchUp.ts';
import { tryRemoveScenarios } from './deviceDeletionCleanup.ts';
import { mendRulesSoon } from './ruleMending.ts';

interface ConfigurationChange {
  configVersion?: number | string;
  /** Links. */
  deleted?: string[];
  devices?: Device[];
  capabilities?: Capability[];
  locations?: Location[];
  interactions?: InteractionDto[];
  home?: Home;
  homeSetups?: HomeSetup[];
  homeMembers?: Member[];
}

const readChange = record<ConfigurationChange>({
  deleted: list(text),
  devices: list(readDevice),
  capabilities: list(readCapability),
  locations: list(readLocation),
  interactions: list(readInteraction),
  home: readHome,
  homeSetups: list(readHomeSetup),
  homeMembers: list(readMember),
});

/** Applies a change once: its version is noted in the account's slot when everything is done. */
export function handleConfigurationChanged({ data }: WebSocketEvent): void {
  const change = readChange(data) ?? {};
  const { config } = currentSlot();
  if (config === undefined || !getStore('application').state.initialized) return;
  // '42' and 42 must compare equal. A missing version stays undefined, as Number would make NaN of
  // it, which would then be noted in the slot.
  const version = change.configVersion === undefined ? undefined : Number(change.configVersion);
  // Only equality counts: with 42 noted, another 42 is skipped, while 41 and 43 are both applied.
  // A change without a version isn't skipped here.
  if (version === config) return;

  if (change.deleted) handleDeletedMessages(change.deleted);
  handleUpdatedMessages(change);
  if (version !== undefined) changeSlot({ config: version });
}

function handleUpdatedMessages(change: ConfigurationChange): void {
  // Sorted out before addOrUpdateDevice runs, while the cache still tells new devices from known
  // ones.
  const newDevices = (change.devices ?? []).filter(({ id }) => !entityCache.devices.has(id));
  newDevices.forEach(announceNewDevice);
  change.devices?.forEach(addOrUpdateDevice);
  // Its plug-in may have come out after the app was started. Many devices may come at once.
  const isBeingRead = isUnread('pluginIndex') || isUnread('bundles');
  // One read serves all new devices of the change. readPluginIndex marks the index as unread at
  // once, so a second change that arrives meanwhile starts no other.
  if (!isBeingRead && newDevices.some((device) => !getPluginEntry(device).plugin)) void readPluginIndex();
  for (const capability of change.capabilities ?? []) {
    updateCapabilityConfig(capability.id, transformCapability(capability));
    deviceDetectionActions.deviceCapabilityReady(capability.id);
  }
  change.locations?.forEach((location) => systemActions.changeLocation(location));
  change.interactions?.forEach((interaction) => systemActions.changeInteraction(interaction));
  if (change.interactions) followRules(change.interactions);
  if (change.home) systemActions.setHome(change.home);
  change.homeSetups?.forEach((homeSetup) => systemActions.setSetup(homeSetup));
  change.homeMembers?.forEach((member) => systemActions.changeMember(member));
}

function announceNewDevice({ id, capabilities }: Device): void {
  if (capabilities) {
    deviceDetectionActions.deviceConfigSaveMessageReceived(id, capabilities.map(getIdFromLinkPath));
  }
  deviceDetectionActions.deviceReady(id);
  deviceDetectionActions.removeDetectedDevice(id);
}

/**
 * Nothing waits for removeDevices, so the devices that the same change brings are handled before
 * it goes on to the cache.
 */
function handleDeletedMessages(links: readonly string[]): void {
  const { device, capability, interaction, location, member } = groupDeletedEntityIds(links);
  if (device) void removeDevices(device);
  if (capability) systemActions.removeCapabilities(capability);
  interaction?.forEach((id) => systemActions.removeInteraction(id));
  location?.forEach((id) => systemActions.removeLocation(id));
  if (member) systemActions.removeMembers(member);
}

/** Every phone tries to delete the rules bound to a device; where another was faster, the device still has to go. */
async function removeDevices(ids: string[]): Promise<void> {
  const isSameUser = Credentials.untilSignOut();
  // The cached objects as they were before the wait: for the comparison below, and for their
  // capability links, which are needed after the removal.
  const former = new Map(ids.map((id) => [id, entityCache.devices.get(id)]));
  try {
    await tryRemoveScenarios(ids);
  } catch (error) {
    log.error('tryRemoveScenarios error', error);
  }
  // The user may have signed out during the wait; the cache is then no longer this user's to
  // change.
  if (!isSameUser()) return;
  // The change that removes a device may also bring it anew, able to do other things.
  const isGone = (id: string) => [undefined, former.get(id)].includes(entityCache.devices.get(id));
  // Compared by identity: of 'a' and 'b', if the cache now holds another object for 'b', only 'a'
  // goes. An id without a cached device is passed on too.
  removeDeviceFromCacheAndCategoryOptions(ids.filter(isGone));
  // Takes the links of the former devices, including those that stayed; an id that was unknown
  // from the start adds nothing.
  mendRulesSoon([...former.values()].flatMap((device) => device?.capabilities ?? []).map(getIdFromLinkPath));
}
