/*
 * Describes the demo home as plain data: its rooms, the devices in them and those that a discovery
 * can still find. Entries are made by one small helper and tell devices apart by uid, name and
 * room, as several share a uid. The list for a classic unit is derived from the full one when the
 * module loads, so a device added there appears in both if its uid fits. The waiting devices, in
 * contrast, are made anew at each call, seven for either sort of unit.
 */
import { generalStatic } from '../../src/config/generalStatic.ts';
import { idOf } from '../home/chance.ts';

const { PRODUCT_TYPE, deviceUIds, deviceType } = generalStatic;
/**
 * Leading part of many uids below. classicDevices selects by it and then swaps it for
 * PRODUCT_TYPE.CORE, so devices written with it reach classic units as well.
 */
const wenra = PRODUCT_TYPE.WENRA_DEVICES;
const halvex = PRODUCT_TYPE.HALVEX_BLE;

/** Name and type of each room. */
export const rooms = {
  living: ['Living room', 'Livingroom'],
  kitchen: ['Kitchen', 'Kitchen'],
  bedroom: ['Bedroom', 'Bedroom'],
  mia: ["Mia's room", 'Childrensroom'],
  bathroom: ['Bathroom', 'Bathroom'],
  hall: ['Hall', 'Hall'],
  office: ['Office', 'Office'],
  garden: ['Garden', 'Garden'],
} as const;
/**
 * Derived from the table, so a new room there is at once a valid key, and a mistyped room in a
 * device entry fails the type check.
 */
export type RoomKey = keyof typeof rooms;
/**
 * The link is made from the room's key and not from its shown name, so a room can be shown under
 * another name without breaking links to it. The parameter is a plain string: a mistyped key is
 * not caught here and yields a link to no room.
 */
export const linkOfRoom = (key: string): string => `/location/${idOf(`room ${key}`)}`;

export interface DeviceEntry {
  /** The kind's UID. */
  uid: string;
  /**
   * Empty for the devices that wait for discovery.
   */
  name: string;
  /**
   * Left out for what stands in no room, such as the heating system, the variables and the message
   * senders.
   */
  room?: RoomKey;
  /**
   * Tells apart devices that share a uid: the variables for being at home and for vacation carry
   * an internal state's id here, while "Guests" has the same uid and no tag.
   */
  tags?: Record<string, string>;
  /**
   * Settings such as a camera's IP and user name. Meters have their meterId here, the field by
   * which checkMeter in meterApi.ts recognises a meter.
   */
  config?: Record<string, unknown>;
  /** Its activities are not kept. */
  unlogged?: boolean;
  /** Device states that differ from "all is well". */
  states?: Record<string, unknown>;
}

/**
 * What is in more comes last and would override the first three fields. Without it, the entry has
 * just uid, name and room, and room may be undefined.
 */
const device = (uid: string, name: string, room?: RoomKey, more?: Partial<DeviceEntry>): DeviceEntry => ({
  uid,
  name,
  room,
  ...more,
});
/**
 * Marks a switched socket as a lamp, which its uid does not tell. The pictures depend on it: isLit
 * in pictureApi.ts looks only at devices of the category TCLightId, and leaves out those in the
 * garden, such as the fairy lights. Entries made with this constant share one tags object, so
 * changing the tags of one in place would change the others.
 */
const asLamp = { tags: { typeCategory: 'TCLightId', type: 'TLampId' } };
/**
 * Sets the terrace door apart from the windows, which have the same uid.
 */
const asDoor = { tags: { typeCategory: 'TCDoorId', type: 'TDoorId' } };
/**
 * Sets the fan apart from the mirror light, which has the same uid and room.
 */
const asFan = { tags: { typeCategory: 'TCClimateId', type: 'TFanId' } };

/** A home that people live in. */
export const householdDevices: DeviceEntry[] = [
  device(`${wenra}.HLL.1.0`, 'Floor lamp', 'living', asLamp),
  device(`${wenra}.HLL.1.0`, 'Coffee machine', 'kitchen', { states: { updateState: 'UpdateAvailable' } }),
  device(`${wenra}.HLL.1.0`, 'Fairy lights', 'garden', asLamp),
  device(`${wenra}.ULL2.1.1`, 'Hall light', 'hall'),
  device(`${wenra}.ULL2.1.1`, 'Mirror light', 'bathroom'),
  device(`${wenra}.ULL2.1.1`, 'Fan', 'bathroom', asFan),
  device(`${wenra}.HLZ.1.0`, 'Reading lamp', 'living'),
  device(`${wenra}.HLZ.1.0`, 'Night light', 'mia', { unlogged: true }),
  device(`${wenra}.ULZ2.1.0`, 'Dining table', 'kitchen'),
  device(`${wenra}.ULZ2.1.0`, 'Ceiling light', 'bedroom'),
  device(`${halvex}.BT-HLL.1.1`, 'Stereo', 'living', {
    tags: { typeCategory: 'TCMusicId', type: 'TSpeakerId' },
  }),
  device(`${halvex}.BT-QQA.1.0`, 'Desk lamp', 'office'),
  device(`${halvex}.BT-KWA.1.0`, 'Globe lamp', 'mia'),
  device(`${wenra}.ULK2.1.0`, 'Terrace shutter', 'living'),
  device(`${wenra}.ULK2.1.0`, 'Kitchen shutter', 'kitchen'),
  device(`${wenra}.ULK2.1.0`, 'Bedroom shutter', 'bedroom'),
  device(`${wenra}.ULK2.1.0`, 'Office shutter', 'office', { states: { isReachable: false } }),
  device(`${wenra}.DZL.1.0`, 'Terrace door', 'living', asDoor),
  device(`${wenra}.DZL.1.0`, 'Kitchen window', 'kitchen'),
  device(`${wenra}.DZL.1.0`, 'Bedroom window', 'bedroom'),
  device(`${wenra}.DZL.1.0`, "Mia's window", 'mia', { states: { batteryLevel: 8 } }),
  device(`${wenra}.DZL.1.0`, 'Bathroom window', 'bathroom'),
  device(`${wenra}.DZL.1.0`, 'Office window', 'office'),
  device(`${halvex}.BT-DZL.1.0`, 'Front door', 'hall'),
  device(`${wenra}.DYZ.1.0`, 'Hall motion', 'hall'),
  device(`${wenra}.DYZE.1.0`, 'Garden motion', 'garden'),
  device(`${deviceUIds.KLN}.1.0`, 'Radiator by the sofa', 'living'),
  device(`${deviceUIds.KLN2}.1.0`, 'Radiator by the terrace', 'living'),
  device(`${deviceUIds.KLN2}.1.0`, 'Kitchen radiator', 'kitchen'),
  device(`${deviceUIds.KLN}.1.0`, 'Bedroom radiator', 'bedroom'),
  device(`${deviceUIds.BT_KLN}.1.0`, 'Bathroom radiator', 'bathroom'),
  device(`${deviceUIds.DKN}.1.0`, 'Living room thermostat', 'living'),
  device(`${PRODUCT_TYPE.SMART_MULTLOCK}.ENTR.1.0`, 'Front door lock', 'hall'),
  device('DemoCamera.ORX.Camera.1.0', 'Front door camera', 'hall', {
    config: { IP: '192.168.1.31', username: 'admin' },
  }),
  device('DemoCamera.ORX.Camera.1.0', 'Garden camera', 'garden', {
    config: { IP: '192.168.1.32', username: 'admin' },
  }),
  device('DemoWeather.ORX.OutdoorModule.1.0', 'Weather station', 'garden'),
  device('DemoWeather.ORX.IndoorModule.1.0', 'Air sensor', 'living'),
  device('core.ORX.SunriseSunsetSensor.1.0', 'Sunrise and sunset'),
  device('DemoHousehold.ORX.WashingMachine.1.0', 'Washing machine', 'bathroom'),
  device(`EnergyMeter.ORX.${deviceType.Tessaril}.1.0`, 'Electricity meter', 'hall', {
    config: { meterId: 'meter-electricity' },
  }),
  device(`EnergyMeter.ORX.${deviceType.TessarilSolarGenerationMeter}.1.0`, 'Solar panels', 'garden', {
    config: { meterId: 'meter-solar' },
  }),
  device(`EnergyMeter.ORX.${deviceType.StorageBasic}.1.0`, 'Battery storage', 'hall', {
    config: { meterId: 'meter-storage' },
  }),
  device(`EnergyMeter.ORX.${deviceType.Orbelix}.1.0`, 'Water meter', 'bathroom', {
    config: { meterId: 'meter-water' },
    tags: { usage: 'Water', units: 'CubicMetre' },
  }),
  device(generalStatic.HEATINGDEVICEUID, 'Heating system'),
  device(`${wenra}.SmokeDetector.1.0`, 'Smoke detector', 'hall'),
  ...(['homeAway', 'vacation'] as const).map((state) =>
    device(
      generalStatic.ADD_VARIABLE_ACTUATOR_DEVICE_UID,
      { homeAway: 'At home', vacation: 'Vacation' }[state],
      undefined,
      {
        tags: { [generalStatic.internalStateId]: generalStatic.internalStates[state] },
      },
    ),
  ),
  device(generalStatic.ADD_VARIABLE_ACTUATOR_DEVICE_UID, 'Guests'),
  device(generalStatic.ADD_VARIABLE_ACTUATOR_DEVICE_UID, 'Drier air outside'),
  device('NotificationSender.ORX.NotificationSender.1.0', 'Notifications'),
  device('MessageSender.ORX.Sms.1.0', 'Text messages'),
  device('MessageSender.ORX.Email.1.0', 'E-mails'),
  device(`${wenra}.WSC4.1.0`, 'Bedside buttons', 'bedroom'),
  device('Glow.Lumora.Luminaire.2.0', 'Uplighter', 'living'),
  device('Glow.Lumora.LightStrip.2.0', 'Shelf light', 'office'),
];

/**
 * Starts of uids, compared by prefix: the first lets the weather station in but not the air
 * sensor, whose uid goes on with IndoorModule. The filter below must see the uids before their
 * product is replaced, as it looks for the old one. The copies it yields are shallow: a classic
 * entry has its own uid but shares tags, config and states with the entry it came from.
 */
const alsoOfClassicUnits = ['DemoWeather.ORX.OutdoorModule', 'NotificationSender.ORX'];

/** A classic unit serves its own devices, under its own product, and few others. */
export const classicDevices: DeviceEntry[] = householdDevices
  .filter(({ uid }) => [`${wenra}.`, ...alsoOfClassicUnits].some((start) => uid.startsWith(start)))
  .map((entry) => ({ ...entry, uid: entry.uid.replace(wenra, PRODUCT_TYPE.CORE) }));

/**
 * What the next discovery finds: they lie on the table, in pairing mode. Some are seen only by a unit that has their
 * driver. A classic unit finds states, too.
 */
export const waitingDevices = (classic: boolean): DeviceEntry[] => [
  device(`${classic ? PRODUCT_TYPE.CORE : wenra}.HLL.1.0`, ''),
  device(`${classic ? PRODUCT_TYPE.CORE : wenra}.HLZ.1.0`, ''),
  device(classic ? `${PRODUCT_TYPE.CORE}.KLN2.1.0` : `${deviceUIds.KLN2}.1.0`, ''),
  device('WifiPlugs.ORX.WifiPlug.1.0', ''),
  device('DemoTariff.ORX.TariffLight.1.0', ''),
  ...(classic
    ? [1, 2].map(() => device(generalStatic.ADD_VARIABLE_ACTUATOR_DEVICE_UID, ''))
    : [device(`${halvex}.BT-KWA.1.0`, ''), device('DemoWeather.ORX.Forecast.1.0', '')]),
];
