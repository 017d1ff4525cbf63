import type { Words } from './wording.ts';

/** One capability as a plug-in describes it: its line on the tile, and what rules can do with it. */
export interface Capability {
  summary?: Record<string, unknown>;
  interaction: Record<string, unknown>;
  actions?: Record<string, unknown>;
  words: Words;
}

interface Flag {
  type: string;
  state: string;
  /** Name of the class in rules. */
  klass: string;
  /** Tags of the two values, shown on the tile. */
  values?: { true: string; false: string };
  /** Behaviour ids with their texts. */
  turnsTrue: [string, readonly [string, string]];
  turnsFalse: [string, readonly [string, string]];
  isTrue: [string, readonly [string, string]];
  isFalse: [string, readonly [string, string]];
}

const equal = (Id: string, Value: unknown) => ({ Id, Operator: 'Equal', Value, NoUiValue: true });

function flagInteraction({ type, state, klass, turnsTrue, turnsFalse, isTrue, isFalse }: Flag) {
  return {
    CapabilityClass: klass,
    CapabilityType: type,
    StateName: state,
    Description: `${klass}Desc`,
    EventType: 'StateChanged',
    Triggers: [
      equal(turnsTrue[0], true),
      equal(turnsFalse[0], false),
      { Id: 'WhenStateChanges', NoUiValue: true },
    ],
    Conditions: [equal(isTrue[0], true), equal(isFalse[0], false)],
  };
}

const flagWords = (
  { klass, turnsTrue, turnsFalse, isTrue, isFalse }: Flag,
  name: readonly [string, string],
): Words => ({
  [`${klass}Desc`]: name,
  WhenStateChanges: ['changes', 'sich ändert'],
  ...Object.fromEntries([turnsTrue, turnsFalse, isTrue, isFalse]),
});

/** A sensor with two values: its text on the tile, triggers and conditions. */
export function flagSensor(flag: Flag, name: readonly [string, string]): Capability {
  return {
    summary: {
      DisplayType: 'Text',
      CapabilityType: flag.type,
      Property: flag.state,
      DisplayValues: { ...flag.values, AltText: name[0] },
    },
    interaction: flagInteraction(flag),
    words: flagWords(flag, name),
  };
}

/** Something that is switched on and off. */
export function onOffSwitch(type: string, state: string, klass = 'OnOffSwitch'): Capability {
  const flag: Flag = {
    type,
    state,
    klass,
    turnsTrue: ['WhenOn', ['is switched on', 'eingeschaltet wird']],
    turnsFalse: ['WhenOff', ['is switched off', 'ausgeschaltet wird']],
    isTrue: ['WhileOn', ['is on', 'eingeschaltet ist']],
    isFalse: ['WhileOff', ['is off', 'ausgeschaltet ist']],
  };
  const action = (Id: string, Value: boolean) => ({
    Id,
    Name: Id,
    Value,
    NoUiValue: true,
    ActionUrl: 'SetState',
  });
  return {
    summary: {
      DisplayType: 'Switch',
      CapabilityType: type,
      Property: state,
      DisplayValues: { true: 'On', false: 'Off', AltText: 'On' },
    },
    interaction: flagInteraction(flag),
    actions: {
      CapabilityClass: klass,
      CapabilityType: type,
      Action: state,
      Description: `${klass}Desc`,
      Actions: [action('SwitchOn', true), action('SwitchOff', false)],
    },
    words: {
      ...flagWords(flag, ['Switch', 'Schalten']),
      SwitchOn: ['switch on', 'einschalten'],
      SwitchOff: ['switch off', 'ausschalten'],
    },
  };
}

interface Level {
  type: string;
  state: string;
  klass: string;
  name: readonly [string, string];
  /** Tag of the unit. */
  unit: string;
  decimals?: number;
  summary?: Record<string, unknown>;
  isHidden?: boolean;
}

/** A measured or adjustable value. */
export function level({
  type,
  state,
  klass,
  name,
  unit,
  decimals = 0,
  summary,
  isHidden,
}: Level): Capability {
  return {
    summary: {
      DisplayType: 'Value',
      CapabilityType: type,
      Property: state,
      Unit: unit,
      NumberOfDecimals: decimals,
      DisplayValues: { AltText: name[0] },
      ...summary,
    },
    interaction: {
      CapabilityClass: klass,
      CapabilityType: type,
      StateName: state,
      Description: `${klass}Desc`,
      EventType: 'StateChanged',
      IsHidden: isHidden,
      Triggers: [
        { Id: `${klass}RisesAbove`, Operator: 'Greater', Value: 0 },
        { Id: `${klass}FallsBelow`, Operator: 'Less', Value: 0 },
      ],
      Conditions: [
        { Id: `${klass}IsAbove`, Operator: 'Greater', Value: 0 },
        { Id: `${klass}IsBelow`, Operator: 'Less', Value: 0 },
      ],
    },
    words: {
      [`${klass}Desc`]: name,
      [`${klass}RisesAbove`]: ['rises above', 'steigt über'],
      [`${klass}FallsBelow`]: ['falls below', 'fällt unter'],
      [`${klass}IsAbove`]: ['is above', 'liegt über'],
      [`${klass}IsBelow`]: ['is below', 'liegt unter'],
    },
  };
}

/** Lets rules set the value of a level. */
export function adjustable(
  capability: Capability,
  action: string,
  text: readonly [string, string],
): Capability {
  const { CapabilityClass, CapabilityType, StateName, Description } = capability.interaction;
  return {
    ...capability,
    actions: {
      CapabilityClass,
      CapabilityType,
      Action: StateName,
      Description,
      Actions: [{ Id: action, Name: action, ActionUrl: 'SetState' }],
    },
    words: { ...capability.words, [action]: text },
  };
}
