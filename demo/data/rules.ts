import { generalStatic } from '../../src/config/generalStatic.ts';
import type { Capability } from '../../src/records/records.ts';
import type { ActionDto, InteractionDto, RuleDto } from '../../src/records/ruleRecords.ts';
import { idOf } from '../home/chance.ts';
import type { Home } from '../home/home.ts';

const {
  AddToHomeScreenTag,
  CategoryTag,
  DescriptionTag,
  DEVICE_BY_DEVICE_TAG,
  EVENT_TYPE_STATE_TYPE,
  GROUP_ID_TAG,
  PRODUCT_TYPE,
  RunFromUiTag,
  TRIGGER_TYPE,
} = generalStatic;

interface RuleSet {
  name: string;
  description: string;
  category: string;
  rules: Partial<RuleDto>[];
  onHomeScreen?: boolean;
  off?: boolean;
  internal?: boolean;
}

const constant = (value: unknown) => ({ type: 'Constant' as const, value });

/** The editor shows all parts with one group as one block. */
const tags = (group: string) => ({ [GROUP_ID_TAG]: idOf(`group ${group}`), [DEVICE_BY_DEVICE_TAG]: 'true' });

const off = { validFrom: '2000-01-01T12:00:00.000Z', validTo: '2000-01-01T12:00:00.000Z' };

/** The family's rules, over the devices that the home really has. */
export function makeRules(home: Home): InteractionDto[] {
  const capability = (device: string, type: string): Capability | undefined => {
    const found = [...home.devices.values()].find(({ config }) => config.name === device);
    return [...home.capabilities.values()].find(
      (each) => each.type === type && each.device === `/device/${found?.id}`,
    );
  };

  function when(device: string, type: string, state?: string, value?: unknown) {
    const source = capability(device, type);
    if (!source) return [];
    const compare = {
      type: 'Equal',
      params: {
        leftOp: { type: 'GetEventProperty', params: { eventPropertyName: constant(state) } },
        rightOp: constant(value),
      },
    };
    return [
      {
        type: TRIGGER_TYPE.EVENT,
        source: `/capability/${source.id}`,
        eventType: EVENT_TYPE_STATE_TYPE,
        conditions: state ? [compare] : [],
        tags: tags(`when ${device}`),
      },
    ];
  }

  function set(device: string, type: string, state: string, value: unknown): ActionDto[] {
    const target = capability(device, type);
    if (!target) return [];
    return [
      {
        id: idOf(`action ${device} ${state} ${value}`),
        type: 'SetState',
        target: `/capability/${target.id}`,
        namespace: PRODUCT_TYPE.CORE,
        params: { [state]: constant(value) },
        tags: tags(`set ${device} ${value}`),
      },
    ];
  }

  /** A time of day, on every day of the week. */
  const at = (startTime: string) => ({
    type: TRIGGER_TYPE.CUSTOM,
    subtype: 'DailyTrigger',
    source: `/device/${home.unitDevice.id}`,
    namespace: PRODUCT_TYPE.CORE,
    properties: { startTime, recurrenceInterval: 1, dayOfWeek: 127 },
    tags: tags(`at ${startTime}`),
  });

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
            ...['Floor lamp', 'Hall light', 'Mirror light', 'Fairy lights'].flatMap((lamp) =>
              set(lamp, 'SwitchActuator', 'onState', false),
            ),
            ...['Reading lamp', 'Dining table'].flatMap((lamp) => set(lamp, 'DimmerActuator', 'dimLevel', 0)),
            ...set('Terrace shutter', 'RollerShutterActuator', 'shutterLevel', 0),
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
      name: 'Shutters at sunset',
      description: 'Down when the sun goes.',
      category: 'OutsideId',
      rules: [
        {
          triggers: when('Sunrise and sunset', 'SunriseSunsetSensor', 'isDay', false),
          actions: ['Terrace shutter', 'Kitchen shutter', 'Bedroom shutter'].flatMap((shutter) =>
            set(shutter, 'RollerShutterActuator', 'shutterLevel', 0),
          ),
        },
      ],
    },
    {
      name: 'Warm living room',
      description: 'Warm from six in the morning, cooler from ten at night.',
      category: 'ClimateId',
      rules: [
        { triggers: [at('06:00:00')], actions: set('Living room', 'RoomSetpoint', 'pointTemperature', 21) },
        { triggers: [at('22:00:00')], actions: set('Living room', 'RoomSetpoint', 'pointTemperature', 17) },
      ],
    },
    {
      name: 'Terrace door open',
      description: 'No heating for the garden.',
      category: 'ClimateId',
      rules: [
        {
          triggers: when('Terrace door', 'WindowDoorSensor', 'isOpen', true),
          actions: set('Living room', 'RoomSetpoint', 'pointTemperature', 6),
        },
        {
          triggers: when('Terrace door', 'WindowDoorSensor', 'isOpen', false),
          actions: set('Living room', 'RoomSetpoint', 'pointTemperature', 21),
        },
      ],
    },
    {
      name: 'Lived-in look',
      description: 'Light in the evening while the family is away.',
      category: 'SecurityId',
      off: true,
      rules: [{ triggers: [at('19:30:00')], actions: set('Floor lamp', 'SwitchActuator', 'onState', true) }],
    },
    {
      name: 'Unit housekeeping',
      description: '',
      category: '',
      internal: true,
      rules: [{ triggers: [at('03:00:00')], actions: [] }],
    },
  ];

  const created = '2025-03-09T18:20:00.000Z';
  return sets.map(({ name, description, category, rules, onHomeScreen, off: isOff, internal }) => ({
    id: idOf(`rule set ${name}`),
    name,
    tags: {
      [DescriptionTag]: description,
      ...(category && { [CategoryTag]: category }),
      ...(onHomeScreen && { [AddToHomeScreenTag]: 'true' }),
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
  }));
}
