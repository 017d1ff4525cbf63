/*
 * Builds rule sets in the shape of four templates: heating plans, open windows, mould protection
 * and a lived-in look. The inner functions share the home and the parts they are given, and the
 * list at the end calls each with its rooms. The tags hold the answers, such as device ids, a
 * location or base temperatures, while the rules hold what follows from them, so the two have to
 * be changed together. Times pass through stored, except for the date range of the lived-in look,
 * which is worked out here.
 */
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { RuleDto, TriggerDto } from '../../src/records/ruleRecords.ts';
import { isDrierOutside } from '../../src/templates/mouldProtection/waterContent.ts';
import { idOf } from '../home/chance.ts';
import { type Home, idOfLink } from '../home/home.ts';
import { offsetOf } from '../home/localTime.ts';
import { day } from '../home/timeSpans.ts';
import { baseTemperature, type HeatingPlan, heatingPlans } from './heatingPlans.ts';
import { compare, constant, type partsOf, type RuleSet } from './ruleParts.ts';

const {
  EVENT_TYPE_STATE_TYPE,
  mouldConverterDeviceKeys,
  PRODUCT_TYPE,
  TEMPLATE_BASE_TEMPERATURE_ID,
  TEMPLATE_ID,
  TRIGGER_TYPE,
  windowReductionKeys,
} = generalStatic;

/**
 * Derived from partsOf, so a part that is renamed there fails to compile here.
 */
type Parts = ReturnType<typeof partsOf>;

/** Records as the app's wizards write them. They reopen there, with the answers that they were made from. */
export function makeWizardRules(
  home: Home,
  { act, custom, linkOf, when, whileClosed }: Parts,
  stored: (time: string) => string,
): RuleSet[] {
  // An unknown name gives an empty string, so that the tags made from it stay strings.
  const deviceOf = (name: string) =>
    [...home.devices.values()].find(({ config }) => config.name === name)?.id ?? '';

  // Needs four measured values and one state, and gives no set at all if one of them is missing.
  function mouldProtection(): RuleSet[] {
    const sources = [
      ...linkOf('Bathroom', 'RoomTemperature'),
      ...linkOf('Bathroom', 'RoomHumidity'),
      ...linkOf('Weather station', 'TemperatureSensor'),
      ...linkOf('Weather station', 'HumiditySensor'),
    ];
    const state = 'Drier air outside';
    const [target] = linkOf(state, 'BooleanStateActuator');
    // Relies on the order of sources and on linkOf giving at most one link each. If one is
    // missing, the later ones move up a place and the last name stays undefined, so the check
    // below catches a gap anywhere in the list.
    const [temperature, humidity, outsideTemperature, outsideHumidity] = sources.map(idOfLink);
    if (!temperature || !humidity || !outsideTemperature || !outsideHumidity || !target) return [];
    const inside = { temperatureId: temperature, humidityId: humidity };
    const outside = { temperatureId: outsideTemperature, humidityId: outsideHumidity };
    const notice = {
      notificationBody: 'The air outside is drier. Time to open a window.',
      recipientAccountNames: ['anna.berg'],
      sendLimitCount: 100,
      sendLimitInterval: 'Month',
    };
    // The two rules form a chain. An event from any of the four sources sets the state to the
    // outcome of isDrierOutside, and the second rule sends the notice when that state becomes
    // true.
    return [
      {
        name: 'Fresh air for the bathroom',
        description: 'Says when to open the window.',
        category: 'ClimateId',
        // In summer nobody needs it.
        off: true,
        tags: {
          [TEMPLATE_ID]: 'MouldProtection',
          [mouldConverterDeviceKeys.VRCCIndoor_ID]: deviceOf('Bathroom'),
          [mouldConverterDeviceKeys.VRCCOutdoor_ID]: deviceOf('Weather station'),
          [mouldConverterDeviceKeys.VariableActuator_ID]: deviceOf(state),
          [mouldConverterDeviceKeys.Notification_ID]: deviceOf('Notifications'),
        },
        rules: [
          {
            triggers: sources.map((source) => ({
              type: TRIGGER_TYPE.EVENT,
              eventType: EVENT_TYPE_STATE_TYPE,
              source,
              conditions: [],
            })),
            actions: [
              {
                id: idOf('action drier air'),
                type: 'SetState',
                target,
                namespace: PRODUCT_TYPE.CORE,
                params: { value: isDrierOutside(inside, outside) },
              },
            ],
          },
          {
            triggers: when(state, 'BooleanStateActuator', [compare('Equal', 'value', true)]),
            actions: act(
              'Notifications',
              'NotificationMessage',
              'SendNotification',
              notice,
              'NotificationSender.ORX',
            ),
          },
        ],
      },
    ];
  }

  // Two kinds of trigger work together: an Initiator starts within a span of time, and a Follower
  // refers to it by id.
  function livedInLook(): RuleSet {
    const [source] = linkOf(home.unitDevice.config.name!, 'VirtualResident');
    const trigger = (subtype: string, properties: object, tags = {}): TriggerDto => ({
      type: TRIGGER_TYPE.CUSTOM,
      subtype,
      source,
      namespace: PRODUCT_TYPE.CORE,
      properties,
      tags,
    });
    // Midnight of the home's current day. The offset is added before rounding down and taken off
    // again afterwards: with an offset of one hour, 23:30 UTC is already 00:30 of the next day,
    // and the result is 23:00 UTC. Rounding without it would give midnight in UTC.
    const today = Math.floor((Date.now() + offsetOf(home)) / day) * day - offsetOf(home);
    const at = (time: number) => constant(new Date(time).toISOString());
    const now = { type: 'GetCurrentDateTime', params: {} };
    // Covers 14 days, today included. The last millisecond is taken off so that the range ends
    // just before the fifteenth day.
    const leftOp = {
      type: 'InBetween',
      params: { operand: now, leftOp: at(today), rightOp: at(today + 14 * day - 1) },
    };
    const constraints = [{ type: 'Equal', params: { leftOp, rightOp: constant(true) } }];

    // Gives two rules for a lamp. The first takes the initiators and values[0], the second the
    // followers and values[1]: for [true, false] the lamp goes on and later off.
    const rulesOf = (lamp: string, type: string, state: string, values: unknown[]): Partial<RuleDto>[] => {
      // The lamp's name is part of the text, so two lamps do not share trigger ids. Both rules
      // must use these same ids, or the follower would point to no initiator.
      const [morning, evening] = ['morning', 'evening'].map((span) => idOf(`${lamp} ${span}`));
      const span = { startTime: stored('06:00:00'), endTime: stored('08:00:00'), maxSwitchCount: 1 };
      const late = { startTime: stored('19:00:00'), endTime: stored('22:30:00'), maxSwitchCount: 1 };
      const after = { minDelayTime: 600, maxDelayTime: 3600 };
      const triggers = [
        [
          trigger('Initiator', { id: morning, ...span }, { virtualResidentMorningTimespan: 'true' }),
          trigger('Initiator', { id: evening, ...late }),
        ],
        [morning, evening].map((id) => trigger('Follower', { masterTriggerId: id, ...after })),
      ];
      // The position in triggers selects the value, so the initiators have to stay first.
      return triggers.map((own, index) => ({
        triggers: own,
        constraints,
        actions: linkOf(lamp, type).map((target) => ({
          id: idOf(`${lamp} ${index}`),
          type: 'SetState',
          target,
          namespace: PRODUCT_TYPE.CORE,
          params: { [state]: constant(values[index]) },
        })),
      }));
    };
    return {
      name: 'Lived-in look',
      description: 'Light in the morning and in the evening while the family is away.',
      category: 'SecurityId',
      off: true,
      tags: { [TEMPLATE_ID]: 'VirtualResident' },
      rules: [
        ...rulesOf('Floor lamp', 'SwitchActuator', 'onState', [true, false]),
        ...rulesOf('Reading lamp', 'DimmerActuator', 'dimLevel', [100, 0]),
      ],
    };
  }

  // The keys of plans are masks of weekdays. Each mask gives one rule at midnight with the base
  // temperature and one for each entry of its plan, so a mask with three entries gives four rules.
  function heatingPlan(room: string, description: string, plans: HeatingPlan) {
    const at = (startTime: string, dayOfWeek: number) =>
      custom(home.unitDevice.config.name!, 'Calendar', 'PointInTimeTrigger', {
        startTime: stored(startTime),
        recurrenceInterval: 1,
        dayOfWeek,
      });
    // Object keys are strings, so they are turned back into numbers. Keys that are whole numbers
    // come in rising order, however the plan was written.
    const days = Object.keys(plans).map(Number);
    return {
      name: `Warm ${room.toLowerCase()}`,
      description,
      category: 'ClimateId',
      tags: {
        [TEMPLATE_ID]: 'HeatingRoom',
        ...Object.fromEntries(
          days.map((mask) => [`${TEMPLATE_BASE_TEMPERATURE_ID}_${mask}`, String(baseTemperature)]),
        ),
      },
      rules: days.flatMap((mask) =>
        [['00:00:00', baseTemperature] as const, ...plans[mask]!].map(([time, target]) => ({
          triggers: at(time, mask),
          actions: act(room, 'RoomSetpoint', 'SetState', { pointTemperature: target }, PRODUCT_TYPE.CORE),
        })),
      ),
    };
  }

  // The unit's type decides both the device that is set and the number of rules: one on a classic
  // unit, two on others.
  function openWindow(room: string, window: string): RuleSet {
    const classic = home.unit.type === generalStatic.SHC_CLASSIC;
    // On a classic unit the values are dropped and the room's radiator is addressed. On others the
    // action goes to the room's own setpoint and carries them.
    const reduce = (type: string, values: Record<string, unknown>) =>
      classic
        ? act(`${room} radiator`, 'ThermostatActuator', type, {}, PRODUCT_TYPE.CORE)
        : act(room, 'RoomSetpoint', type, values, PRODUCT_TYPE.WENRA_DEVICES);
    return {
      name: `${room}: open windows`,
      description: 'Turns the heating down while a window is open.',
      category: 'DoorsId',
      onHomeScreen: true,
      tags: {
        [TEMPLATE_ID]: 'WindowReduction',
        [windowReductionKeys.locationId]: idOfLink(home.devices.get(deviceOf(window))?.location ?? ''),
      },
      rules: [
        {
          triggers: when(window, 'WindowDoorSensor', [compare('Equal', 'isOpen', true)]),
          actions: reduce('OnWindowReduction', { value: true }),
        },
        // A classic unit ends it by itself.
        ...(classic
          ? []
          : [
              {
                triggers: when(window, 'WindowDoorSensor'),
                constraints: whileClosed(window),
                actions: reduce('OffWindowReduction', { value: false }),
              },
            ]),
      ],
    };
  }

  return [
    heatingPlan('Living room', 'From six on weekdays, later at the weekend.', heatingPlans.living),
    heatingPlan('Bedroom', 'Warm for getting up and for going to bed.', heatingPlans.bedroom),
    openWindow('Kitchen', 'Kitchen window'),
    ...mouldProtection(),
    livedInLook(),
  ];
}
