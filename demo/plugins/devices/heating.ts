/*
 * Declares four plugins: thermostats, Bluetooth thermostats, the climate of a room and a heating
 * system. Small builders at the top make one capability or report each and take the capability
 * type as a parameter, since the same reading comes from 'ThermostatActuator' on a device and from
 * 'RoomSetpoint' for a room. `thermostat` bundles them for the wall, radiator and Bluetooth
 * models, whereas the room and the heating system combine the builders themselves. Their labels
 * are keys into the shared `words`, which each plugin therefore includes.
 */
import { deviceVocabulary } from '../../../src/config/deviceVocabulary.ts';
import { homeVocabulary } from '../../../src/config/homeVocabulary.ts';
import type { SummaryEntry } from '../../../src/records/pluginRecord.ts';
import type { ReportDefinition } from '../../../src/records/reportRecords.ts';
import type { ActionDeclaration, BehaviourDeclaration } from '../../../src/records/ruleDeclarations.ts';
import { adjustable, type Capability, labelled, level } from '../parts/capabilities.ts';
import { devicePlugin, type Kind } from '../parts/devicePlugin.ts';
import { circuitControl, modeSummary, targetControl } from '../parts/deviceUi.tsx';
import { curve, steps, wordList } from '../parts/reports.ts';
import { onlyUse } from '../parts/uses.ts';

const { deviceUIds, PRODUCT_TYPE } = deviceVocabulary;
const { HEATINGDEVICEUID } = homeVocabulary;

/**
 * A level from 6 to 30 degrees with one decimal, made adjustable by the wording 'heat to'.
 * `isHidden` is passed on as it is: undefined for thermostats and rooms, true for the heating
 * system.
 */
const target = (type: string, isHidden?: boolean) =>
  adjustable(
    level({
      type,
      state: 'pointTemperature',
      klass: 'TargetTemperature',
      name: ['Target temperature', 'Solltemperatur'],
      about: ['How warm a room should be', 'Wie warm ein Raum sein soll'],
      unit: 'Degrees',
      decimals: 1,
      range: [6, 30],
      isHidden,
    }),
    'TargetTemperature',
    ['heat to', 'heizen auf'],
  );
/**
 * The class stays 'ActualTemperature' for whichever type reads it, so a thermostat's
 * 'TemperatureSensor' and a room's 'RoomTemperature' count as the same kind of reading.
 */
const warmth = (type: string) =>
  level({
    type,
    state: 'temperature',
    klass: 'ActualTemperature',
    name: ['Temperature', 'Temperatur'],
    about: ['How warm a room is', 'Wie warm ein Raum ist'],
    unit: 'Degrees',
    decimals: 1,
  });
const damp = (type: string) =>
  level({
    type,
    state: 'humidity',
    klass: 'Humidity',
    name: ['Humidity', 'Luftfeuchtigkeit'],
    about: ['How damp the air is', 'Wie feucht die Luft ist'],
    unit: 'Percent',
  });

/**
 * The two tags stand for the ends of the scale, where a word is shown in place of a number. `more`
 * is spread last and could replace them; the heating system uses it to add `DiscriminantName`.
 */
const setPoint = (type: string, more: Partial<ReportDefinition> = {}) =>
  steps(type, 'pointTemperature', ['Target temperature', 'Solltemperatur'], '°C', {
    HiDisplayValueTag: 'HiSetting',
    OffDisplayValueTag: 'Off',
    ...more,
  });
/** Drawn from bottom to top. */
const modes = ['Auto', 'Manu'];
/**
 * The keys 'Auto' and 'Manu' are values of the state, and what they map to are keys of the
 * wording. `modes` repeats the same values to fix their order, so a new mode has to be added in
 * both places.
 */
const operation = (type: string, more: Partial<ReportDefinition> = {}) =>
  wordList(
    type,
    'operationMode',
    ['Operation mode', 'Betriebsart'],
    { Auto: 'ModeAuto', Manu: 'ModeManual' },
    { IndexOfValues: modes, ...more },
  );
const temperature = (type: string) => curve(type, undefined, ['Temperature', 'Temperatur'], '°C');
const humidity = (type: string) => curve(type, undefined, ['Humidity', 'Luftfeuchtigkeit'], '%');

/**
 * Without `as const` each pair would widen to an array of strings of any length and no longer be
 * known as one English and one German text.
 */
const words = {
  Wanted: ['Target', 'Soll'],
  Now: ['Now', 'Ist'],
  HiSetting: ['Full heat', 'Volle Wärme'],
  ModeAuto: ['By plan', 'Nach Plan'],
  ModeManual: ['By hand', 'Von Hand'],
} as const;

/**
 * Settings for the control of the target temperature, which moves in half degrees: 21, 21.5, 22.
 * `title` is a key of the wording; the heating system passes 'Circuit' instead of the default.
 */
const targetLook = (type: string, title = 'TargetTemperature') => ({
  type,
  state: 'pointTemperature',
  title,
  unit: '°C',
  step: 0.5,
  sliderType: 'with_bg',
  colorType: 'temperature',
});

/**
 * A window that opens turns the heating down. This belongs to the wizard, not to the editor. Declared beside the target
 * temperature, for the same class: it takes a value of its own.
 */
const reduction = (CapabilityType: string, ...actions: ActionDeclaration[]): Capability => ({
  actions: {
    CapabilityClass: 'TargetTemperature',
    CapabilityType,
    Description: 'TargetTemperatureDesc',
    Actions: actions.map((action): ActionDeclaration => ({
      ...action,
      Name: action.Id,
      ActionUrl: action.Id,
      IsHidden: true,
    })),
  },
  words: {
    OnWindowReduction: ['reduce for an open window', 'bei offenem Fenster absenken'],
    OffWindowReduction: ['end the reduction', 'Absenkung beenden'],
  },
});

/** Lists are for what matters most. */
const onPageOnly: Partial<SummaryEntry> = { ExtendedView: 'True' };
/** The page has a slider for it. */
const inListOnly: Partial<SummaryEntry> = { ExtendedView: 'False' };

/**
 * Refers to 'Wanted' and 'Now', so a plugin that spreads this has to include `words`. The target
 * is kept for lists, as the page has its slider, and the humidity for the page. The reduction has
 * only its starting action here, without a value, while the room declares both a start and an end.
 */
const thermostat: Kind = {
  icon: 'thermostat',
  uses: onlyUse('TCHeatingId', 'TRadiatorId'),
  capabilities: [
    labelled(target('ThermostatActuator'), { ...inListOnly, DisplayText: 'Wanted' }),
    labelled(warmth('TemperatureSensor'), { DisplayText: 'Now' }),
    labelled(damp('HumiditySensor'), onPageOnly),
    reduction('ThermostatActuator', { Id: 'OnWindowReduction', NoUiValue: true }),
  ],
  reports: [
    temperature('TemperatureSensor'),
    setPoint('ThermostatActuator'),
    operation('ThermostatActuator'),
    humidity('HumiditySensor'),
  ],
  more: { PropertiesUi: targetControl(targetLook('ThermostatActuator')) },
};

/** Only a wall thermostat has a wheel that somebody can turn. */
function roomTarget(): Capability {
  // `target` builds a new capability on each call, so the trigger added below can't reach the
  // targets of the thermostats.
  const capability = target('RoomSetpoint');
  const { interaction } = capability;
  // The text for this id isn't in the shared `words`; `roomClimate` adds it to its own wording.
  const turned: BehaviourDeclaration = {
    Id: 'WhenStateChanges',
    NoUiValue: true,
    VrccRequiredDevices: [deviceUIds.DKN],
  };
  // Copies each level down to the list of triggers instead of pushing into it. Existing triggers
  // keep their place and the new one goes to the end; a missing list counts as empty. A capability
  // without an interaction stays without one.
  return {
    ...capability,
    interaction: interaction && { ...interaction, Triggers: [...(interaction.Triggers ?? []), turned] },
  };
}

/**
 * For the wall thermostat, `uses` has to follow the spread. Written before it, the radiator's use
 * from `thermostat` would win.
 */
export const thermostats = () =>
  devicePlugin({
    name: ['Thermostats', 'Thermostate'],
    product: PRODUCT_TYPE.WENRA_DEVICES,
    category: 'CategoryHeating',
    devices: [
      { uid: `${deviceUIds.KLN}.1.0`, name: ['Radiator thermostat', 'Heizkörperthermostat'], ...thermostat },
      {
        uid: `${deviceUIds.KLN2}.1.0`,
        name: ['Small radiator thermostat', 'Kleiner Heizkörperthermostat'],
        ...thermostat,
      },
      {
        uid: `${deviceUIds.DKN}.1.0`,
        name: ['Wall thermostat', 'Wandthermostat'],
        ...thermostat,
        uses: onlyUse('TCHeatingId', 'TWallThermostatId'),
      },
    ],
    words,
  });

export const bluetoothThermostats = () =>
  devicePlugin({
    name: ['Bluetooth thermostats', 'Bluetooth-Thermostate'],
    product: PRODUCT_TYPE.HALVEX_BLE,
    category: 'CategoryHeating',
    devices: [
      {
        uid: `${deviceUIds.BT_KLN}.1.0`,
        name: ['Bluetooth thermostat', 'Bluetooth-Thermostat'],
        ...thermostat,
      },
    ],
    words,
  });

/**
 * Follows the same pattern as `thermostat`, but with the types of a room. The reduction carries
 * values: true starts it and false ends it. The reports must name the same types as the
 * capabilities, so 'RoomSetpoint' occurs in both, as well as in the settings of the control.
 */
export const roomClimate = () =>
  devicePlugin({
    name: ['Room climate', 'Raumklima'],
    product: PRODUCT_TYPE.WENRA_DEVICES,
    type: 'Virtual',
    devices: [
      {
        uid: `${deviceUIds.VRCC}.2.1`,
        name: ['Room climate control', 'Raumklimasteuerung'],
        icon: 'heating',
        uses: onlyUse('TCHeatingId', 'TRoomClimateId'),
        capabilities: [
          labelled(roomTarget(), { ...inListOnly, DisplayText: 'Wanted' }),
          labelled(warmth('RoomTemperature'), { DisplayText: 'Now' }),
          labelled(damp('RoomHumidity'), onPageOnly),
          reduction(
            'RoomSetpoint',
            { Id: 'OnWindowReduction', Value: true, NoUiValue: true },
            { Id: 'OffWindowReduction', Value: false, NoUiValue: true },
          ),
        ],
        more: {
          PropertiesUi: targetControl(targetLook('RoomSetpoint')),
        },
        reports: [
          temperature('RoomTemperature'),
          setPoint('RoomSetpoint'),
          operation('RoomSetpoint'),
          humidity('RoomHumidity'),
        ],
      },
    ],
    words: {
      ...words,
      WhenStateChanges: ['gets changed at the wall thermostat', 'am Wandthermostat verstellt wird'],
    },
  });

/**
 * The product is cut from the device's uid, so the two can't drift apart: a uid of the form
 * 'a.b.c.1.0' gives 'a.b'. The only capability is the hidden target, and `modeSummary` provides
 * the summary. Both reports are told apart by 'circuitId', since one system can have several
 * circuits. 'FaultTitle' and 'FaultBody' are the same in both languages because they consist of
 * placeholders; `Messages` refers to them by key.
 */
export const heatingSystem = () =>
  devicePlugin({
    name: ['Heating system', 'Heizungsanlage'],
    product: HEATINGDEVICEUID.split('.').slice(0, 2).join('.'),
    type: 'AddIn',
    category: 'CategoryHeating',
    devices: [
      {
        uid: HEATINGDEVICEUID,
        name: ['Heating system', 'Heizungsanlage'],
        icon: 'heating',
        uses: onlyUse('TCHeatingId', 'THeatingSystemId'),
        capabilities: [target('ThermostatActuator', true)],
        reports: [
          setPoint('ThermostatActuator', { DiscriminantName: 'circuitId' }),
          operation('ThermostatActuator', { DiscriminantName: 'circuitId' }),
        ],
        summary: modeSummary,
        more: {
          IsHeatingDevice: true,
          PropertiesUi: circuitControl(targetLook('ThermostatActuator', 'Circuit')),
        },
      },
    ],
    words: {
      ...words,
      ChangeMode: ['Change', 'Wechseln'],
      Circuit: ['Circuit', 'Heizkreis'],
      FaultTitle: ['{SituationCodeTitle}', '{SituationCodeTitle}'],
      FaultBody: ['{DeviceName}: {SituationCodeBody}', '{DeviceName}: {SituationCodeBody}'],
      LowPressureTitle: ['The heating needs water', 'Die Heizung braucht Wasser'],
      LowPressureBody: [
        'The pressure is below 1 bar. Please add water soon.',
        'Der Druck liegt unter 1 bar. Bitte füllen Sie bald nach.',
      ],
    },
    more: { Messages: { HeatingFault: { Title: 'FaultTitle', Body: 'FaultBody' } } },
  });
