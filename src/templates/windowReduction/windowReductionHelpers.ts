/*
 * Finds the sensors and heating devices of a room and the rooms in which this template can work.
 * Which device types count depends on the unit, so each search starts by asking for it. The view
 * model passes getTriggers and getActions to getOffer, which adds devices of a stored rule that
 * are now elsewhere. The location page uses getLocations for its choice of rooms.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { isShcQuorelOrVirtual } from '../../data/domain/currentShc.ts';
import { getDeviceType } from '../../data/domain/deviceHelpers.ts';
import { getLocationIdForDevice } from '../../data/domain/deviceLocationHelpers.ts';
import { getDevicesByTypes } from '../../data/domain/deviceOperations.ts';
import { createScenarioDeviceModel } from '../../rules/model/scenarioModelBuilders.ts';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { getDevices, getWhenCapabilities } from '../../rules/offer/scenarioCapabilityQueries.ts';
import { byName } from '../../text/nameOrder.ts';

const { deviceType } = staticConfig.generalStatic;

export interface RoomChoice {
  id: string;
  label: string;
}

const getOpeningSensors = (): ScenarioDeviceModel[] =>
  getDevices(getWhenCapabilities(['OpenCloseDetection'])[0]);

/**
 * Made for use in filter. With an undefined id it matches the devices that have no location.
 */
const isInRoom =
  (locationId: string | undefined) =>
  ({ id }: ScenarioDeviceModel): boolean =>
    getLocationIdForDevice(id) === locationId;

export const windowReductionHelpers = {
  /** The sensors at the windows and doors of the room. */
  getTriggers(locationId: string | undefined): ScenarioDeviceModel[] {
    const { DZL, BT_DZL, RF_DZL } = deviceType;
    const types = isShcQuorelOrVirtual() ? [DZL, BT_DZL, RF_DZL] : [DZL];
    return getOpeningSensors()
      .filter(({ id }) => types.includes(getDeviceType(id)))
      .filter(isInRoom(locationId));
  },

  /** What heats the room. Newer units have one device that stands for its thermostats. */
  getActions(locationId: string | undefined, isNewerUnit = isShcQuorelOrVirtual()): ScenarioDeviceModel[] {
    const { DKN, KLN, KLN2, VRCC } = deviceType;
    const devices = getDevicesByTypes(isNewerUnit ? [VRCC] : [DKN, KLN, KLN2]);
    return createScenarioDeviceModel(devices).filter(isInRoom(locationId));
  },

  /** The devices of the room, and those in use that have moved to another one. */
  getOffer(
    find: (locationId: string | undefined) => ScenarioDeviceModel[],
    locationId: string | undefined,
    used: readonly ScenarioDeviceModel[],
  ): ScenarioDeviceModel[] {
    // If the rule of room A uses a1 and b1, and b1 is now in room B, moved holds only b1. The
    // search in B may find b1 and b2, and the filter by id keeps b1. Used devices of another kind
    // drop out, since find does not return them.
    const moved = used.filter(({ id }) => getLocationIdForDevice(id) !== locationId);
    return [
      ...find(locationId),
      ...moved.flatMap(({ id }) => find(getLocationIdForDevice(id)).filter((device) => device.id === id)),
    ];
  },

  /** The rooms that have both. */
  getLocations(): RoomChoice[] {
    const rooms = new Map<string, RoomChoice>();
    for (const { id, locationName = '' } of getOpeningSensors()) {
      const room = getLocationIdForDevice(id);
      // The first sensor of a room supplies the label. Sensors without a room are passed over.
      if (room && !rooms.has(room)) rooms.set(room, { id: room, label: locationName });
    }
    // Starting from the sensors is enough, as a room without one would be dropped anyway. The
    // filter then asks for both kinds, and a length of 0 counts as no.
    const { getTriggers, getActions } = windowReductionHelpers;
    return [...rooms.values()]
      .filter(({ id }) => getTriggers(id).length && getActions(id).length)
      .toSorted(byName(({ label }) => label));
  },
};
