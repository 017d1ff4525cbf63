/*
 * Describes one plug-in with five supported devices and puts six devices of those kinds into a
 * test home. The constants at the top are fragments that its triggers, conditions and actions
 * share, and furnishSampleHome hands the finished description to furnish, which fills the caches.
 * Tests find things by the uids exported here and by capability ids such as "bath-0", so changing
 * a uid or the order of a device's capabilities breaks them.
 */
import { staticConfig } from '../config/staticConfig.ts';
import type { SaveFragment } from '../records/ruleDeclarations.ts';
import { InteractionValueStore } from './model/interactionValueStore.ts';
import { furnish } from './sampleHome.ts';

const { EVENT_TYPE_BUTTON, SHC_QUOREL, SPECIAL_DEVICES_IDS } = staticConfig.generalStatic;

/**
 * Names and uids pair up by position, so both lists must keep the same order.
 */
export const [sensor, heater, remote, lamp] = ['a.b.Sensor.1', 'a.b.Heater.1', 'a.b.Remote.1', 'a.b.Lamp.1'];
/**
 * The version "1.0" has a dot of its own, which furnish allows for by joining all parts after the
 * type.
 */
export const unit = `core.ORX.${SHC_QUOREL}.1.0`;

const warmth = { CapabilityClass: 'Warmth', CapabilityType: 'Temperature', StateName: 'temperature' };
/**
 * For Enters and Mild, which compare with a range instead of one limit.
 */
const between = { Operator: 'Between' };
/**
 * Reaches and Reached name a second state beside the temperature. Its capability type, Setpoint,
 * must be among the stove's capabilities, where it is "stove-1".
 */
const dependent = { DependentState: 'target', DependentCapabilityType: 'Setpoint' };
const light = { CapabilityClass: 'Light', CapabilityType: 'Brightness', StateName: 'brightness' };
/**
 * Added to the type Brightness, these give BrightnessTop and BrightnessBottom, the two capability
 * types that the globe has.
 */
const StateSuffix = ['Top', 'Bottom'];

const behaviours =
  'Rises Falls Enters Changes Made Warm Mild Reaches Reached Press Hold Brighter Bright RunFromUi Heat Boost Defrost Dim';
/**
 * Each id serves as its own English text, so a test can compare texts with ids. HeatFor, Pause and
 * Lock have no entry.
 */
const texts = Object.fromEntries(behaviours.split(' ').map((id) => [id, id]));

/** A trigger that its plug-in writes as a condition and regular looks at it. */
const AdvancedSettings = [
  {
    Id: 'Looks',
    JsFunction: {
      // Takes no value from the user: it saves the same fragment whatever was entered.
      generateFunction: (_values: object, device: string, save: SaveFragment) =>
        save(device, 'looks', { subtype: 'BySecondTrigger' }),
    },
  },
  {
    Id: 'Is',
    isCondition: true,
    JsFunction: {
      // Passes the entered value on as "made", so a value of 21 is saved as { type: 'Equal', made:
      // 21 } and can be recognised in the result.
      generateFunction: ({ value }: any, device: string, save: SaveFragment) =>
        save(device, 'is', { type: 'Equal', made: value }),
    },
  },
];

/** For tests: a home whose plug-ins offer one of each kind of trigger, condition and action. */
export function furnishSampleHome(): void {
  // The store is shared by the whole module graph, so values from an earlier test would otherwise
  // still be there.
  InteractionValueStore.clearStore();
  // The position in a device's list becomes part of the capability id: the stove's Temperature is
  // "stove-0" and its Setpoint "stove-1". Two devices share the sensor's uid, so a test can choose
  // several devices for one behaviour.
  furnish(
    [
      {
        id: 'Climate',
        localization: { en: texts },
        SupportedDevices: [
          {
            DeviceUid: sensor,
            InteractionCapabilities: [
              {
                ...warmth,
                Triggers: [
                  { Id: 'Rises', Operator: 'Greater' },
                  { Id: 'Falls', Operator: 'Less' },
                  { Id: 'Enters', ...between },
                  { Id: 'Changes' },
                  {
                    Id: 'Made',
                    Operator: 'Equal',
                    IsCustom: true,
                    SkipDefaultAction: true,
                    AdvancedSettings,
                  },
                ],
                Conditions: [
                  { Id: 'Warm', Operator: 'Greater' },
                  { Id: 'Mild', ...between },
                ],
              },
            ],
          },
          {
            DeviceUid: heater,
            InteractionCapabilities: [
              {
                ...warmth,
                Triggers: [
                  { Id: 'Reaches', Operator: 'Greater', ...dependent },
                  { Id: 'Falls', Operator: 'Less', Value: 5, NoUiValue: true },
                ],
                Conditions: [{ Id: 'Reached', Operator: 'Greater', ...dependent }],
              },
            ],
            ActionMapping: [
              {
                CapabilityClass: 'Heat',
                CapabilityType: 'Setpoint',
                Action: 'target',
                Actions: [
                  { Id: 'Heat' },
                  { Id: 'Boost', ActionUrl: 'Boost', NoUiValue: true },
                  { Id: 'HeatFor', ActionUrl: 'HeatFor', Action: 'minutes' },
                ],
              },
              {
                CapabilityClass: 'Heat',
                CapabilityType: 'Setpoint',
                Actions: [{ Id: 'Pause', ActionUrl: 'Pause' }],
              },
              {
                CapabilityClass: 'Defrost',
                CapabilityType: 'Setpoint',
                Actions: [{ Id: 'Defrost', ActionUrl: 'Defrost' }],
              },
            ],
          },
          {
            DeviceUid: remote,
            // Skips the first four arguments and returns the names of the values in the fifth, so
            // { a: 1, b: 2 } gives "a,b". This shows which values arrived.
            ScenarioJsValueFunction: (...[, , , , values]) => Object.keys(values).join(),
            InteractionCapabilities: [
              {
                CapabilityClass: 'Button',
                CapabilityType: 'Buttons',
                EventType: EVENT_TYPE_BUTTON,
                Triggers: [{ Id: 'Press' }],
              },
              {
                CapabilityClass: 'LongPress',
                CapabilityType: 'Buttons',
                StateName: 'index',
                EventType: 'ButtonHeld',
                Triggers: [{ Id: 'Hold' }],
              },
            ],
            ActionMapping: [
              {
                CapabilityClass: 'Bolt',
                CapabilityType: 'Bolt',
                Action: 'locked',
                Actions: [{ Id: 'Lock', Value: true, NoUiValue: true }],
              },
            ],
          },
          {
            DeviceUid: lamp,
            InteractionCapabilities: [
              { ...light, StateSuffix, Triggers: [{ Id: 'Brighter' }], Conditions: [{ Id: 'Bright' }] },
            ],
            ActionMapping: [
              {
                ...light,
                StateSuffix,
                Action: 'brightness',
                Actions: [{ Id: 'Dim', ActionUrl: 'SetState' }],
              },
            ],
          },
          {
            DeviceUid: unit,
            InteractionCapabilities: [
              {
                CapabilityClass: SPECIAL_DEVICES_IDS.ViaUiId,
                CapabilityType: 'ViaUi',
                Triggers: [{ Id: 'RunFromUi' }],
              },
            ],
          },
        ],
      },
    ],
    [
      { id: 'bath', uid: sensor, capabilities: ['Temperature'] },
      { id: 'hall', uid: sensor, capabilities: ['Temperature'] },
      { id: 'stove', uid: heater, capabilities: ['Temperature', 'Setpoint'] },
      { id: 'remote', uid: remote, capabilities: ['Buttons', 'Bolt'] },
      { id: 'globe', uid: lamp, capabilities: ['BrightnessTop', 'BrightnessBottom'] },
      { id: 'unit', uid: unit, capabilities: [] },
    ],
  );
}
