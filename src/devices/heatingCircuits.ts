/*
 * Tells a heating device's plug-in to delete or remap heating circuits when the device leaves the
 * home or a room. Both exported functions first find the plug-in's record for the device, then the
 * rules that tie it to its circuits, and stop when either is absent. Deletion happens within the
 * one call. The room change comes in two parts: the facts are gathered at once, and a function is
 * handed back for the caller to run after the move.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { getUnderlyingDeviceIds } from '../data/domain/deviceHelpers.ts';
import { getDevicesByTypes } from '../data/domain/deviceOperations.ts';
import { callPluginForPromise } from '../data/domain/pluginCalls.ts';
import { getScenariosByDeviceId } from '../data/domain/scenarioQueries.ts';
import { getVRCCByUnderlyingDeviceID } from '../data/domain/vrccLookup.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { RoomChange, SupportedDevice } from '../records/pluginRecord.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';

const { JLX_INTERACTION, System } = staticConfig.generalStatic;
const heatingController = 'JLX8';

/** The rules that join a heating device to its circuits; none without a controller for them. */
function circuitRulesOf(deviceId: string): InteractionDto[] {
  // With no JLX8 device both callers get an empty list, which ends their work before the plug-in
  // is called.
  if (getDevicesByTypes([heatingController]).length === 0) return [];
  return getScenariosByDeviceId(deviceId).filter(({ name }) => name === JLX_INTERACTION);
}

const showNotice = (): void =>
  actions.newTakeOver({
    id: 'GenericOverlay',
    type: 'GenericOverlay',
    iconName: System.OverlayError,
    buttonTitle: coreLocalise('OkTag'),
    title: coreLocalise('HeatingCircuitAssignmentTitleTag'),
    message: coreLocalise('HeatingCircuitAssignmentBodyTag'),
  });

const heatingDevice = (deviceId: string): SupportedDevice | undefined => {
  const supportedDevice = entityCache.devicePluginByDeviceId.get(deviceId)?.supportedDevice;
  return supportedDevice?.IsHeatingDevice ? supportedDevice : undefined;
};

/** The device is about to leave the home. */
export async function deleteHeatingCircuits(deviceId: string): Promise<void> {
  const device = heatingDevice(deviceId);
  // The plug-in may lack this method. The rules are then not looked up, and the empty list leads
  // to the same early return as a device without rules.
  const isAble = typeof device?.DeleteHeatingCircuits === 'function';
  const heatingControllerInteractions = isAble ? circuitRulesOf(deviceId) : [];
  if (heatingControllerInteractions.length === 0) return;
  showNotice();
  // A rejection is not caught here, so it reaches the caller.
  await callPluginForPromise(() => device!.DeleteHeatingCircuits?.({ heatingControllerInteractions }));
}

/**
 * What is left to do once the device has left this room: the rules that join it to the room's circuits are found only while
 * it is there.
 */
export function findCircuitsToLeave(deviceId: string, locationId: string): (() => Promise<void>) | undefined {
  const device = heatingDevice(deviceId);
  // Only the first matching rule is passed on, even if there are several.
  const [interaction] = device?.RemapClimateHierarchy ? circuitRulesOf(deviceId) : [];
  if (!interaction) return undefined;
  const roomClimate = getVRCCByUnderlyingDeviceID(deviceId);
  // Counted before the move: a length of 1 means that this device is the only one behind the room
  // climate. Without a room climate the value is undefined, and no notice precedes the remapping.
  const isLast = roomClimate && getUnderlyingDeviceIds(roomClimate).length === 1;
  const remap = (change: RoomChange) => callPluginForPromise(() => device!.RemapClimateHierarchy?.(change));
  return async () => {
    if (isLast) showNotice();
    try {
      // The two calls run one after the other. If the first fails, the second is skipped and the
      // notice appears.
      await remap({ locationId, interaction, deviceId });
      await remap({ locationId, excludedDeviceId: deviceId });
    } catch {
      showNotice();
    }
  };
}
