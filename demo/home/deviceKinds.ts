/*
 * Describes what each kind of device consists of and how its states behave over time. The table at
 * the end maps a UID to a device kind, put together from shared building blocks, and kindOf is the
 * way into it. A state is not a value but a SignalKind: a function that, given a text, returns a
 * signal with its value at a time and its changes within a span. Blocks are spread into several
 * entries, so a change to one reaches all kinds built on it, and fields written after a spread
 * replace those from it.
 */
import { generalStatic } from '../../src/config/generalStatic.ts';
import { airing, byPlan, lowWhileOpen, usualMode } from './heatingPlans.ts';
import { ambientLight, metered } from './meters.ts';
import { course, habit, occasions, sometimes, type SignalKind, steady } from './signals.ts';
import { daylight, nextSunEvent, shutterBySun } from './sun.ts';
import { heatedBy } from './warmth.ts';
import { washing } from './washingMachine.ts';

/**
 * The states here are recipes, keyed by the name under which each state is reported. Those names
 * matter elsewhere: actions.ts finds the level to ramp by looking for shutterLevel, dimLevel or
 * brightness.
 */
export interface CapabilityKind {
  type: string;
  states: Record<string, SignalKind>;
  /** States that change by themselves: a sensor's, not an actuator's. */
  senses?: boolean;
  /** All of one room have the same states. */
  isCommon?: boolean;
  /**
   * Settings of this one capability, apart from those of the device. For heating, the range given
   * here is what updateClimateControl copies to the room.
   */
  config?: Record<string, unknown>;
}

export interface DeviceKind {
  manufacturer?: string;
  protocolId?: string;
  typeCategory?: string;
  type?: string;
  battery?: boolean;
  firmware?: string;
  /** It goes along only with those who know it. */
  pin?: string;
  config?: Record<string, unknown>;
  /**
   * The order counts for heating: followHeating takes the first capability as the setpoint and the
   * second as the thermometer, and skips devices where these lack pointTemperature or temperature.
   */
  capabilities: CapabilityKind[];
}

const { PRODUCT_TYPE, clasicDeviceUIds, deviceUIds, deviceType, vrccSliderOptions } = generalStatic;
/**
 * Also the product under which kindOf looks a second time. It tries the UID as it is first, so the
 * central units, which are listed under CORE, are found before CORE is replaced by this.
 */
const wenra = PRODUCT_TYPE.WENRA_DEVICES;
const halvex = PRODUCT_TYPE.HALVEX_BLE;

/**
 * Shared by the lamps and plugs, so they have the same rhythm; dimmable ones add their levels. The
 * cast keeps the hours a pair, where TypeScript would otherwise infer an array of any length.
 */
const evenings = { perDay: 2, hours: [17, 23] as [number, number], minutes: 110 };

const onOff: CapabilityKind = { type: 'SwitchActuator', states: { onState: habit(evenings) } };
/** Such as the light in the hall, which a rule puts out after two minutes. */
const onInPassing: CapabilityKind = {
  ...onOff,
  states: { onState: habit({ perDay: 14, hours: [6, 23], minutes: 2 }) },
};
/**
 * Moves between 0 and 60. Bright lamps have the same evenings but call their level brightness, so
 * the two cannot be swapped without changing the state's name.
 */
const dimmable: CapabilityKind = {
  type: 'DimmerActuator',
  states: { dimLevel: habit({ ...evenings, on: 60, off: 0 }) },
};
/**
 * Only the classification, without capabilities: whoever spreads this must add them.
 */
const lamp = { typeCategory: 'TCLightId', type: 'TLampId' };
const bright: DeviceKind = {
  ...lamp,
  capabilities: [{ type: 'Brightness', states: { brightness: habit({ ...evenings, on: 45, off: 0 }) } }],
};
const plug = { typeCategory: 'TCOtherId', type: 'TOtherId' };

/**
 * Spread for its type and settings or used for its states alone: the outdoor sensor replaces the
 * states, while the room climate takes just these under another type. It is not common to the
 * room, since each thermostat has a humidity of its own.
 */
const damp: CapabilityKind = {
  type: 'HumiditySensor',
  senses: true,
  states: { humidity: course({ middle: 47, daily: -4, wander: 5 }) },
};
/**
 * Serves both as configuration and, through its minimum, as the temperature for open windows, so
 * the signal does not fall below what the device allows.
 */
const setPointRange = { minTemperature: 6, maxTemperature: 30, isOffSupported: true, isHiSupported: true };
/**
 * Built from the inside out: 21 degrees once a day for 900 minutes, which is 15 hours, and 17
 * otherwise; then the plan; then now and then an extreme; and outermost the window, which so has
 * the last word over all the others. With satisfies the shape is checked while both names stay
 * known to the compiler, so that pointTemperature can be used below without a check for undefined.
 */
const setPoint = {
  // Now and then all the way up or down: the app knows these two as "Hi" and "Off".
  pointTemperature: lowWhileOpen(setPointRange.minTemperature)(
    sometimes([vrccSliderOptions.hiTemp, vrccSliderOptions.offTemp])(
      byPlan(habit({ perDay: 1, hours: [6, 22], minutes: 900, on: 21, off: 17 })),
    ),
  ),
  operationMode: sometimes(['Manu'])(usualMode),
} satisfies Record<string, SignalKind>;
/** Until now: from then on it follows what the room is set to. */
const warmth: CapabilityKind = {
  type: 'TemperatureSensor',
  states: { temperature: heatedBy(setPoint.pointTemperature) },
  isCommon: true,
};

/**
 * The states come as a parameter because newer units add setpointTemperature, a second name for
 * the same signal. Setpoint and thermometer must stay first and second for followHeating. The
 * range is only a start: once a thermostat is in the room, updateClimateControl copies that of the
 * first one. If that is a narrow one, 6 to 30 becomes 16 to 26, and "Hi" is no longer supported.
 */
const roomClimate = (setPointStates: Record<string, SignalKind>): DeviceKind => ({
  protocolId: 'Virtual',
  typeCategory: 'TCHeatingId',
  type: 'TRoomClimateId',
  capabilities: [
    { type: 'RoomSetpoint', states: setPointStates, isCommon: true, config: setPointRange },
    { ...warmth, type: 'RoomTemperature' },
    { type: 'RoomHumidity', senses: true, states: damp.states },
  ],
});

/** Newer units report the target of a room by two names. */
export const sameStates: Record<string, string> = { setpointTemperature: 'pointTemperature' };

/**
 * Setpoint and warmth are common to the room, so several heaters in it agree, and the warmth is
 * derived from the very signal that the setpoint uses. The order is the one followHeating reads:
 * setpoint first, thermometer second.
 */
const thermostat: DeviceKind = {
  typeCategory: 'TCHeatingId',
  type: 'TRadiatorId',
  battery: true,
  capabilities: [
    { type: 'ThermostatActuator', states: setPoint, isCommon: true, config: setPointRange },
    warmth,
    damp,
  ],
};
/** Cannot heat as much as it would. */
const narrowThermostat: DeviceKind = {
  ...thermostat,
  capabilities: [
    {
      type: 'ThermostatActuator',
      states: setPoint,
      isCommon: true,
      config: { minTemperature: 16, maxTemperature: 26, isOffSupported: true, isHiSupported: false },
    },
    warmth,
    damp,
  ],
};
/**
 * Keep it at one capability: climateControl.ts counts a device of the type DZL as a member of the
 * room's climate only if it has exactly one. With a second, windows would drop out of the climate
 * control.
 */
const openings: DeviceKind = {
  typeCategory: 'TCWindowId',
  type: 'TWindowId',
  battery: true,
  capabilities: [
    {
      type: 'WindowDoorSensor',
      senses: true,
      states: { isOpen: airing },
      isCommon: true,
    },
  ],
};
/** People go in and out; in between, the door is shut and locked. */
const inAndOut = (open: boolean) => () =>
  habit({ perDay: 4, hours: [6, 22], minutes: 1, on: open, off: !open })('front door');
/**
 * The factor scales the daylight that the sensor sees: 0.5 for the indoor type, 1 for the outdoor
 * one. Motion has the same 14 times a day between 6 and 23 as the light in the hall, so change
 * both together if they are to match.
 */
const motion = (light: number): DeviceKind => ({
  typeCategory: 'TCMotionId',
  type: 'TMotionId',
  battery: true,
  capabilities: [
    {
      type: 'MotionDetectionSensor',
      senses: true,
      states: { motionDetectedCount: occasions({ perDay: 14, hours: [6, 23] }) },
      config: { pauseSeconds: 60, sensitivity: 'medium' },
    },
    {
      type: 'LuminanceSensor',
      senses: true,
      states: { luminance: ambientLight(light) },
    },
  ],
});

/**
 * Stands under two UIDs, of different makers, with the same signals. The daily swings have
 * opposite signs, 7 for the temperature and -18 for the humidity, so that the air is driest when
 * it is warmest.
 */
const outdoorSensor: DeviceKind = {
  protocolId: 'Lan',
  typeCategory: 'TCWeatherId',
  type: 'TOutdoorId',
  capabilities: [
    {
      type: 'TemperatureSensor',
      senses: true,
      states: { temperature: course({ middle: 10, daily: 7, yearly: 18, wander: 3, decimals: 1 }) },
    },
    { ...damp, states: { humidity: course({ middle: 70, daily: -18, wander: 8 }) } },
  ],
};

/** A reading that only grows: the meter's own display. */
const counter =
  (start: number, perDay: number): SignalKind =>
  () => {
    // The time divided by the milliseconds of a day gives days since 1970, and the start value
    // belongs to day 20,000. With 8120 and 9.4 a day, ten days later the meter shows 8214. The
    // reading depends on the time alone, so it needs no memory and is the same after a restart. As
    // toFixed gives text, Number turns it back.
    const at = (time: number) => Number((start + (time / 86_400_000 - 20_000) * perDay).toFixed(1));
    // One change per span, at its end, however long the span is. Whoever wants a finer curve has
    // to ask for shorter spans or call at.
    return { at, changes: (_from, to) => [{ time: to, value: at(to) }] };
  };
/**
 * Each key of the states becomes a capability of that type, in the order written, and its value
 * holds that capability's states. All are marked as sensing, so this does not suit anything that
 * can be switched. The first parameter ends up as the type of the device.
 */
const meter = (use: string, states: Record<string, Record<string, SignalKind>>): DeviceKind => ({
  protocolId: 'Lan',
  typeCategory: 'TCEnergyId',
  type: use,
  capabilities: Object.entries(states).map(([type, own]) => ({ type, senses: true, states: own })),
});

/** A classic unit has the maker's devices under its own product. */
export const kindOf = (uid: string): DeviceKind | undefined =>
  deviceKinds[uid] ?? deviceKinds[uid.replace(PRODUCT_TYPE.CORE, wenra)];

/** Every device that the demo home knows, by its UID: those that stand there and those that can be found. */
const deviceKinds: Record<string, DeviceKind> = {
  [`${wenra}.HLL.1.0`]: { ...plug, capabilities: [onOff] },
  [`${wenra}.ULL2.1.1`]: { ...lamp, capabilities: [onInPassing] },
  [`${wenra}.HLZ.1.0`]: { ...lamp, capabilities: [dimmable] },
  [`${wenra}.ULZ2.1.0`]: { ...lamp, capabilities: [dimmable] },
  [`${halvex}.BT-HLL.1.0`]: { ...plug, capabilities: [onOff] },
  [`${halvex}.BT-HLL.1.1`]: { ...plug, capabilities: [onOff] },
  [`${halvex}.BT-QQA.1.0`]: { ...lamp, capabilities: [dimmable] },
  [`${halvex}.BT-KWA.1.0`]: { ...bright, pin: '1234' },
  'Glow.Lumora.LightStrip.2.0': { ...bright, protocolId: 'Lan' },
  [`${wenra}.ULK2.1.0`]: {
    typeCategory: 'TCShutterId',
    type: 'TShutterId',
    capabilities: [
      {
        type: 'RollerShutterActuator',
        states: { shutterLevel: () => shutterBySun },
      },
    ],
  },
  [`${wenra}.DZL.1.0`]: openings,
  [`${halvex}.BT-DZL.1.0`]: {
    typeCategory: 'TCDoorId',
    type: 'TDoorId',
    battery: true,
    capabilities: [{ type: 'WindowDoorSensor', senses: true, states: { isOpen: inAndOut(true) } }],
  },
  // Indoors there is half as much light.
  [`${wenra}.DYZ.1.0`]: motion(0.5),
  [`${wenra}.DYZE.1.0`]: motion(1),
  [`${deviceUIds.KLN}.1.0`]: thermostat,
  [`${deviceUIds.KLN2}.1.0`]: thermostat,
  [`${deviceUIds.BT_KLN}.1.0`]: narrowThermostat,
  [`${deviceUIds.DKN}.1.0`]: { ...thermostat, type: 'TWallThermostatId' },
  [`${deviceUIds.VRCC}.2.1`]: roomClimate({ ...setPoint, setpointTemperature: setPoint.pointTemperature }),
  [`${clasicDeviceUIds.VRCC}.2.1`]: roomClimate(setPoint),
  [`${PRODUCT_TYPE.SMART_MULTLOCK}.ENTR.1.0`]: {
    protocolId: 'BLE',
    typeCategory: 'TCDoorId',
    type: 'TLockId',
    battery: true,
    config: { isDevicePaired: true },
    capabilities: [
      { type: 'DoorLock', senses: true, states: { lockState: inAndOut(false) }, config: { hasPin: true } },
    ],
  },
  'DemoCamera.ORX.Camera.1.0': {
    protocolId: 'Lan',
    typeCategory: 'TCCameraId',
    type: 'TCameraId',
    capabilities: [
      {
        type: 'CameraActuator',
        states: { isRecording: steady(false) },
        config: { resolution: '1920 × 1080' },
      },
    ],
  },
  'DemoWeather.ORX.Forecast.1.0': {
    protocolId: 'Virtual',
    typeCategory: 'TCWeatherId',
    type: 'TOutdoorId',
    // Nobody has chosen one yet.
    config: { region: -1 },
    capabilities: [
      {
        type: 'TemperatureSensor',
        senses: true,
        states: { temperature: course({ middle: 11, yearly: 18, wander: 4, decimals: 0 }) },
      },
    ],
  },
  'DemoTariff.ORX.TariffLight.1.0': { ...lamp, protocolId: 'Lan', capabilities: [onOff] },
  'WifiPlugs.ORX.WifiPlug.1.0': { ...plug, protocolId: 'Lan', capabilities: [onOff] },
  'DemoWeather.ORX.OutdoorModule.1.0': outdoorSensor,
  'WeatherStation.Airenza.OutdoorModule.2.0': outdoorSensor,
  'DemoWeather.ORX.IndoorModule.1.0': {
    protocolId: 'Lan',
    typeCategory: 'TCWeatherId',
    type: 'TIndoorId',
    capabilities: [
      {
        type: 'CarbonDioxideSensor',
        senses: true,
        states: { carbonDioxideLevel: course({ middle: 740, daily: 260, wander: 120, min: 410 }) },
      },
      {
        type: 'NoiseSensor',
        senses: true,
        states: { noiseLevel: course({ middle: 41, daily: 9, wander: 5 }) },
      },
    ],
  },
  'DemoHousehold.ORX.WashingMachine.1.0': {
    protocolId: 'Lan',
    typeCategory: 'TCHouseholdId',
    type: 'TWashingMachineId',
    capabilities: [
      { type: 'StateSensor', states: { state: washing('Active', 'Inactive'), isOn: washing(true, false) } },
      { type: 'TimeSensor', states: { remaining: washing(48, 0) }, config: { reminder: false } },
    ],
  },
  [`EnergyMeter.ORX.${deviceType.Tessaril}.1.0`]: meter('TMeterId', {
    EnergyConsumptionSensor: { energyConsumption: counter(8120, 9.4) },
    PowerConsumptionSensor: { powerConsumption: metered('consumption') },
  }),
  [`EnergyMeter.ORX.${deviceType.TessarilSolarGenerationMeter}.1.0`]: meter('TSolarId', {
    EnergyGenerationSensor: { energyGeneration: counter(3410, 12.1) },
    PowerGenerationSensor: { powerGeneration: metered('generation') },
  }),
  [`EnergyMeter.ORX.${deviceType.StorageBasic}.1.0`]: meter('TStorageId', {
    BatterySensor: { stateOfCharge: metered('charge') },
  }),
  [`EnergyMeter.ORX.${deviceType.Orbelix}.1.0`]: meter('TWaterMeterId', {
    WaterConsumptionSensor: { waterConsumption: counter(212, 0.31) },
  }),
  [generalStatic.HEATINGDEVICEUID]: {
    protocolId: 'Lan',
    typeCategory: 'TCHeatingId',
    type: 'THeatingSystemId',
    capabilities: ['1', '2'].map((circuitId) => ({
      type: 'ThermostatActuator',
      states: { ...setPoint, operationMode: sometimes(['Manu'])(steady('Auto')), clockSetpoint: steady(21) },
      config: { circuitId, ...setPointRange },
    })),
  },
  [`${wenra}.SmokeDetector.1.0`]: {
    typeCategory: 'TCSecurityId',
    type: 'TSmokeDetectorId',
    battery: true,
    capabilities: [{ type: 'SmokeDetectorSensor', states: { isSmokeAlarm: steady(false) } }],
  },
  [generalStatic.ADD_VARIABLE_ACTUATOR_DEVICE_UID]: {
    protocolId: 'Virtual',
    typeCategory: 'TCStatesId',
    type: 'TStateId',
    capabilities: [{ type: 'BooleanStateActuator', states: { value: steady(false) } }],
  },
  [`${wenra}.WSC4.1.0`]: {
    typeCategory: 'TCButtonsId',
    type: 'TButtonsId',
    battery: true,
    capabilities: [{ type: 'PushButtonSensor', states: {} }],
  },
  'Glow.Lumora.Luminaire.2.0': {
    ...lamp,
    protocolId: 'Lan',
    capabilities: ['Top', 'Bottom'].map((half) => ({
      type: `Brightness${half}`,
      states: { brightness: habit({ ...evenings, on: 40, off: 0 }) },
    })),
  },
  ...Object.fromEntries(
    [generalStatic.SHC_CLASSIC, generalStatic.SHC_QUOREL, generalStatic.SHC_VIRTUAL].map((type) => [
      `${PRODUCT_TYPE.CORE}.${type}.1.0`,
      { capabilities: ['Calendar', 'VirtualResident'].map((each) => ({ type: each, states: {} })) },
    ]),
  ),
  'NotificationSender.ORX.NotificationSender.1.0': {
    protocolId: 'Virtual',
    capabilities: [{ type: 'NotificationMessage', states: {} }],
  },
  ...Object.fromEntries(
    ['Sms', 'Email'].map((type) => [
      `MessageSender.ORX.${type}.1.0`,
      { protocolId: 'Virtual', capabilities: [{ type, states: {} }] },
    ]),
  ),
  'Presence.ORX.PresenceDevice.1.0': { protocolId: 'Virtual', capabilities: [] },
  'core.ORX.SunriseSunsetSensor.1.0': {
    protocolId: 'Virtual',
    typeCategory: 'TCWeatherId',
    type: 'TSunId',
    capabilities: [
      {
        type: 'SunriseSunsetSensor',
        senses: true,
        states: {
          // Already a finished signal, not a recipe, hence the function around it. It ignores the
          // text it is given: the sun is the same for every device.
          isDay: () => daylight,
          // Wrapped for the same reason; without the function, whoever builds the signal would
          // call something that is not callable as a recipe.
          nextTimeEvent: () => nextSunEvent,
        },
      },
    ],
  },
};
