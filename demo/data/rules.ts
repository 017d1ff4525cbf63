/*
 * Writes the rule sets of the sample home in a short form and turns them into full interaction
 * records. makeRules first binds the parts to the home, then defines small helpers over them,
 * lists the sets and adds those of makeWizardRules. A final mapping gives each set its ids, tags
 * and dates and fills the fields that a rule left out. Since the parts give empty lists for
 * devices that the home lacks, a rule may end up with fewer triggers or actions, but it stays in
 * the list.
 */
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { ActionDto, InteractionDto } from '../../src/records/ruleRecords.ts';
import { idOf } from '../home/chance.ts';
import type { Home } from '../home/home.ts';
import { storedTime, timeOfDay } from '../home/ruleTriggers.ts';
import { compare, partsOf, type RuleSet, tags } from './ruleParts.ts';
import { makeWizardRules } from './wizardRules.ts';

const {
  AddToHomeScreenTag,
  CategoryTag,
  DescriptionTag,
  DEVICE_BY_DEVICE_TAG,
  PRODUCT_TYPE,
  RunFromUiTag,
  TEMPLATE_ID,
  TEMPLATE_RULE_ID,
} = generalStatic;

/**
 * Start and end are one moment in the past, so a set that carries these dates has no span in which
 * it is valid.
 */
const off = { validFrom: '2000-01-01T12:00:00.000Z', validTo: '2000-01-01T12:00:00.000Z' };

/** The family's rules. */
export function makeRules(home: Home): InteractionDto[] {
  // Called once and handed on to makeWizardRules, so that both draw their group numbers from the
  // same counter.
  const parts = partsOf(home);
  // These can be taken out of the object because they keep their counter and home in a closure and
  // do not use this.
  const { when, whileClosed, whileIs, custom, between, act } = parts;
  // Takes one name or a list: 'Fan' and ['Fan'] both end as ['Fan']. Each device gets an action of
  // its own with the same value, and a device that the home lacks adds none.
  const set = (devices: string | string[], type: string, state: string, value: unknown) =>
    [devices]
      .flat()
      .flatMap((device) => act(device, type, 'SetState', { [state]: value }, PRODUCT_TYPE.CORE));
  /** The editor shows them as one action. */
  const together = (group: string, ...actions: ActionDto[]) =>
    actions.map((action) => ({ ...action, tags: { ...tags(group), [DEVICE_BY_DEVICE_TAG]: 'false' } }));
  // Both lamps get the same level under one group. The group name must differ between rules, as
  // 'LightOn' and 'LightOff' do, or their actions would count as one block.
  const dim = (group: string, level: number) =>
    together(group, ...set(['Dining table', 'Ceiling light'], 'DimmerActuator', 'dimLevel', level));
  /** The one in the office does not answer. */
  const moveShutters = (level: number) =>
    set(
      ['Terrace shutter', 'Kitchen shutter', 'Bedroom shutter'],
      'RollerShutterActuator',
      'shutterLevel',
      level,
    );
  /** As the wizard for open windows does it: a fixed temperature afterwards would overrule the heating plan. */
  const reduce = (room: string, value: boolean) =>
    act(
      room,
      'RoomSetpoint',
      value ? 'OnWindowReduction' : 'OffWindowReduction',
      { value },
      PRODUCT_TYPE.WENRA_DEVICES,
    );
  // Used for the triggers and for the constraints of one set, so that the windows that start the
  // reduction are also the ones that must be closed to end it.
  const upstairs = ['Bedroom window', "Mia's window"];
  // Compares isOpen with the given value, so opening and closing need a rule each. Passing a group
  // puts several windows into one block; without it each window stands alone.
  const whenOpen = (device: string, isOpen: boolean, group?: string) =>
    when(device, 'WindowDoorSensor', [compare('Equal', 'isOpen', isOpen)], group);
  // Binds the home, so that the wizard rules can turn a time such as '06:00:00' into its stored
  // form without knowing how.
  const stored = (time: string) => storedTime(home, timeOfDay(time, 0));
  /** On every day of the week. */
  const at = (time: string) =>
    custom(home.unitDevice.config.name!, 'Calendar', 'PointInTimeTrigger', {
      startTime: stored(time),
      recurrenceInterval: 1,
      dayOfWeek: 127,
    });

  // Order matters within a set, as a rule's index goes into its id. "Hall light" uses one motion
  // trigger twice: the first rule switches on at once, the second has a delay of 120 and switches
  // off. "Fresh air upstairs" starts when either window opens but ends only when both are closed:
  // if one closes while the other is open, the constraint on the other does not hold and the
  // heating stays reduced.
  const sets: RuleSet[] = [
    {
      name: 'Good night',
      description: 'Lights out and the shutters down.',
      category: 'LightingId',
      onHomeScreen: true,
      rules: [
        {
          tags: { [RunFromUiTag]: 'True' },
          actions: [
            ...together(
              'switched off',
              ...set(
                ['Floor lamp', 'Hall light', 'Mirror light', 'Fairy lights'],
                'SwitchActuator',
                'onState',
                false,
              ),
            ),
            ...together(
              'dimmed',
              ...set(
                ['Reading lamp', 'Night light', 'Dining table', 'Ceiling light', 'Desk lamp'],
                'DimmerActuator',
                'dimLevel',
                0,
              ),
              ...set(['Globe lamp', 'Shelf light'], 'Brightness', 'brightness', 0),
            ),
            ...together(
              'both halves',
              ...['BrightnessTop', 'BrightnessBottom'].flatMap((half) =>
                act('Uplighter', half, 'SetState', { brightness: 0 }, 'Glow.Lumora'),
              ),
            ),
            ...together('lowered', ...moveShutters(0)),
          ],
        },
      ],
    },
    {
      name: 'Hall light',
      description: 'On when somebody comes, off two minutes later.',
      category: 'LightingId',
      rules: [
        {
          triggers: when('Hall motion', 'MotionDetectionSensor'),
          actions: set('Hall light', 'SwitchActuator', 'onState', true),
        },
        {
          triggers: when('Hall motion', 'MotionDetectionSensor'),
          conditionsEvaluationDelay: 120,
          actions: set('Hall light', 'SwitchActuator', 'onState', false),
        },
      ],
    },
    {
      name: 'Shutters with the sun',
      description: 'Down when it sets, up when it rises.',
      category: 'OutsideId',
      rules: [false, true].map((isDay) => ({
        triggers: when('Sunrise and sunset', 'SunriseSunsetSensor', [compare('Equal', 'isDay', isDay)]),
        actions: moveShutters(isDay ? 100 : 0),
      })),
    },
    {
      name: 'Terrace door open',
      description: 'No heating for the garden.',
      category: 'ClimateId',
      rules: [
        {
          triggers: whenOpen('Terrace door', true),
          actions: reduce('Living room', true),
        },
        {
          triggers: whenOpen('Terrace door', false),
          actions: reduce('Living room', false),
        },
      ],
    },
    {
      name: 'Fresh air upstairs',
      description: 'The bedroom cools down while a window upstairs is open.',
      category: 'DoorsId',
      rules: [
        {
          triggers: upstairs.flatMap((window) => whenOpen(window, true, 'upstairs')),
          actions: reduce('Bedroom', true),
        },
        {
          triggers: upstairs.flatMap((window) => whenOpen(window, false, 'upstairs again')),
          constraints: upstairs.flatMap((window) => whileClosed(window, 'upstairs closed')),
          actions: reduce('Bedroom', false),
        },
      ],
    },
    {
      name: 'Dry bathroom',
      description: 'The fan runs after a shower, unless it is cold.',
      category: 'ClimateId',
      rules: [
        {
          triggers: when('Bathroom radiator', 'HumiditySensor', [
            compare('Greater', 'humidity', 65),
            compare('Less', 'humidity', 95),
          ]),
          constraints: between('Bathroom radiator', 'TemperatureSensor', 'temperature', 18, 30),
          actions: set('Fan', 'SwitchActuator', 'onState', true),
        },
      ],
    },
    {
      name: 'Front door left open',
      description: 'Tells Anna and Ben after ten minutes.',
      category: 'DoorsId',
      rules: [
        {
          triggers: custom('Front door', 'WindowDoorSensor', 'StateMonitoringTrigger', {
            stateProperty: 'isOpen',
            stateValue: true,
            delaySeconds: 600,
          }),
          actions: act(
            'Notifications',
            'NotificationMessage',
            'SendNotification',
            {
              notificationBody: 'The front door is still open.',
              recipientAccountNames: ['anna.berg', 'ben.berg'],
              sendLimitCount: 3,
              sendLimitInterval: 'Day',
            },
            'NotificationSender.ORX',
          ),
        },
      ],
    },
    {
      // Made from the template, for one detector and two lamps.
      name: 'Light on motion',
      description: 'Lights your way, and switches off by itself.',
      category: 'LightingId',
      off: true,
      tags: { [TEMPLATE_ID]: 'LightOnMotion' },
      rules: [
        {
          tags: { [TEMPLATE_RULE_ID]: 'LightOn' },
          triggers: when('Hall motion', 'MotionDetectionSensor'),
          actions: dim('LightOn', 40),
        },
        {
          tags: { [TEMPLATE_RULE_ID]: 'LightOff' },
          triggers: when('Hall motion', 'MotionDetectionSensor'),
          conditionsEvaluationDelay: 120,
          actions: dim('LightOff', 0),
        },
      ],
    },
    {
      name: 'When guests come',
      description: 'Not finished yet.',
      rules: [{ triggers: when('Guests', 'BooleanStateActuator', [compare('Equal', 'value', true)]) }],
    },
    {
      // Made with another app: no plug-in knows how it compares, or what it waits for.
      name: 'Garden party',
      description: 'Lights for a bright evening, and whenever the door shakes.',
      category: 'OutsideId',
      rules: [
        {
          triggers: when('Garden motion', 'LuminanceSensor', [compare('GreaterOrEqual', 'luminance', 90)]),
          actions: set('Fairy lights', 'SwitchActuator', 'onState', true),
        },
        {
          triggers: custom('Front door', 'WindowDoorSensor', 'VibrationTrigger', { strength: 3 }),
          actions: set('Hall light', 'SwitchActuator', 'onState', true),
        },
      ],
    },
    {
      name: 'Heating circuits',
      description: 'Kept by the heating system.',
      tags: { uiManaged: 'true' },
      rules: [
        {
          triggers: at('04:00'),
          constraints: whileIs('Heating system', 'ThermostatActuator', 'operationMode', 'Auto'),
          actions: set('Heating system', 'ThermostatActuator', 'pointTemperature', 20),
        },
      ],
    },
    {
      name: 'Unit housekeeping',
      description: '',
      internal: true,
      rules: [{ triggers: at('03:00') }],
    },
    ...makeWizardRules(home, parts, stored),
  ];

  // One fixed time for all sets, so that building the rules twice gives the same dates.
  const created = '2025-03-09T18:20:00.000Z';
  // Later spreads win: a set's own tags replace those made from its description or category, and a
  // rule's fields replace the empty defaults. An absent category or flag spreads undefined, which
  // adds no key. Ids come from the name and the index, so the second rule of "Hall light" uses
  // 'rule Hall light 1'. Set names must therefore be unique, and renaming a set or moving a rule
  // changes its ids.
  return sets.map(
    ({ name, description, category, rules, onHomeScreen, off: isOff, tags: own, internal }) => ({
      id: idOf(`rule set ${name}`),
      name,
      tags: {
        [DescriptionTag]: description,
        ...(category && { [CategoryTag]: category }),
        ...(onHomeScreen && { [AddToHomeScreenTag]: 'true' }),
        ...own,
      },
      created,
      modified: created,
      freezeTime: 0,
      rules: rules.map((rule, index) => ({
        id: idOf(`rule ${name} ${index}`),
        triggers: [],
        constraints: [],
        actions: [],
        conditionsEvaluationDelay: 0,
        ...rule,
      })),
      ...(isOff && off),
      ...(internal && { isInternal: true }),
    }),
  );
}
