import { core } from './host.ts';
import { selfMadeAction, selfMadeTrigger } from './ruleParts.ts';
import { editorWords, levelEditors, minutesEditor, offTimerEditor } from './valueEditors.tsx';
import { levelText, type ValueText } from './valueTexts.ts';
import type { Words } from './wording.ts';

/** One capability as a plug-in describes it: its line on the tile, and what rules can do with it. */
export interface Capability {
  summary?: Record<string, unknown>;
  interaction?: Record<string, unknown>;
  actions?: Record<string, unknown>;
  /** Of behaviours whose value the user sets. */
  valueText?: ValueText;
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
  /** A trigger for a state that lasts, if there is one. */
  staysTrue?: [string, readonly [string, string]];
}

/** The unit itself watches the state. */
const lasting = ({ type, state }: Flag, id: string) => ({
  ...selfMadeTrigger(id, type, {
    type: 'StateMonitoringTrigger',
    namespace: 'core.ORX',
    valuesOf: ({ time = 300 }) => ({ stateProperty: state, stateValue: true, delaySeconds: time }),
  }),
  // Without one, each kind of sensor would need an editor of its own.
  SettingType: 'Minutes',
  Js: minutesEditor,
});

const equal = (Id: string, Value: unknown) => ({ Id, Operator: 'Equal', Value, NoUiValue: true });

function flagInteraction(flag: Flag) {
  const { type, state, klass, turnsTrue, turnsFalse, isTrue, isFalse, staysTrue } = flag;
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
      ...(staysTrue ? [lasting(flag, staysTrue[0])] : []),
    ],
    Conditions: [equal(isTrue[0], true), equal(isFalse[0], false)],
  };
}

const flagWords = (
  { klass, turnsTrue, turnsFalse, isTrue, isFalse, staysTrue }: Flag,
  name: readonly [string, string],
): Words => ({
  ...editorWords,
  [klass]: name,
  [`${klass}Desc`]: ['Notice when it changes', 'Bemerken, wenn sich etwas ändert'],
  WhenStateChanges: ['changes', 'sich ändert'],
  ...Object.fromEntries([turnsTrue, turnsFalse, isTrue, isFalse, ...(staysTrue ? [staysTrue] : [])]),
});

const minutesText: ValueText = ({ time, offDelaySeconds = time }) =>
  offDelaySeconds
    ? `${offDelaySeconds / 60} ${core.localize(offDelaySeconds === 60 ? 'minute' : 'minutes')}`
    : '';

/** A sensor with two values: its text on the tile, triggers and conditions. */
export function flagSensor(flag: Flag, name: readonly [string, string]): Capability {
  return {
    summary: {
      DisplayType: 'Text',
      CapabilityType: flag.type,
      Property: flag.state,
      DisplayValues: flag.values,
    },
    interaction: flagInteraction(flag),
    valueText: minutesText,
    words: flagWords(flag, name),
  };
}

/** With its name before it, where several values of one unit stand together. */
export const labelled = (capability: Capability, summary: Record<string, unknown> = {}): Capability => ({
  ...capability,
  summary: {
    ...capability.summary,
    DisplayText: capability.interaction?.CapabilityClass,
    ...summary,
  },
});

/** The unit itself switches it off again. */
const onForAWhile = (type: string, state: string) => ({
  ...selfMadeAction('SwitchOnFor', type, {
    type: 'SwitchOnWithOffTimer',
    namespace: 'core.ORX',
    valuesOf: ({ offDelaySeconds = 120 }) => ({ [state]: true, offDelaySeconds }),
  }),
  Js: offTimerEditor,
});

/** Something that is switched on and off. */
export function onOffSwitch(type: string, state: string): Capability {
  const capability = flagSwitch(type, state, 'OnOffSwitch', ['Switch', 'Schalter']);
  const { Actions, ...mapping } = capability.actions as { Actions: object[] };
  return {
    ...capability,
    actions: { ...mapping, Actions: [...Actions, onForAWhile(type, state)] },
    valueText: minutesText,
    words: {
      ...capability.words,
      OnOffSwitchDesc: ['Lights and much else, on and off', 'Licht und vieles andere, an und aus'],
      SwitchOnFor: ['switch on for', 'einschalten für'],
    },
  };
}

/** The same without a timer. */
export function flagSwitch(
  type: string,
  state: string,
  klass: string,
  name: readonly [string, string],
): Capability {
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
      DisplayValues: { true: 'On', false: 'Off' },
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
      ...flagWords(flag, name),
      [`${klass}Desc`]: ['Switch on and off', 'Ein- und ausschalten'],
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
  /** What can be measured or set, where the unit doesn't say it. */
  range?: readonly [min: number, max: number];
  summary?: Record<string, unknown>;
  isHidden?: boolean;
}

const ranges: Record<string, readonly [min: number, max: number]> = {
  Percent: [0, 100],
  Degrees: [-20, 50],
  Ppm: [400, 5000],
  Decibel: [0, 120],
};

/** A measured or adjustable value. */
export function level({
  type,
  state,
  klass,
  name,
  unit,
  decimals = 0,
  range = ranges[unit] ?? [0, 10_000],
  summary,
  isHidden,
}: Level): Capability {
  const [Min, Max] = range;
  const { single, between } = levelEditors({ state, title: klass, unit, range, decimals });
  const setting = { SettingType: unit, Min, Max, Js: single };
  return {
    summary: {
      DisplayType: 'Value',
      CapabilityType: type,
      Property: state,
      Unit: unit,
      NumberOfDecimals: decimals,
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
        { Id: `${klass}RisesAbove`, Operator: 'Greater', ...setting },
        { Id: `${klass}FallsBelow`, Operator: 'Less', ...setting },
        { Id: `${klass}Enters`, Operator: 'Between', ...setting, Js: between },
      ],
      Conditions: [
        { Id: `${klass}IsAbove`, Operator: 'Greater', ...setting },
        { Id: `${klass}IsBelow`, Operator: 'Less', ...setting },
        { Id: `${klass}IsBetween`, Operator: 'Between', ...setting, Js: between },
      ],
    },
    valueText: levelText(state, unit, decimals),
    words: {
      ...editorWords,
      [klass]: name,
      [`${klass}Desc`]: ['Compare what is measured', 'Messwerte vergleichen'],
      [`${klass}RisesAbove`]: ['rises above', 'höher steigt als'],
      [`${klass}FallsBelow`]: ['falls below', 'tiefer fällt als'],
      [`${klass}Enters`]: ['gets between', 'zwischen diese Werte kommt'],
      [`${klass}IsAbove`]: ['is above', 'höher ist als'],
      [`${klass}IsBelow`]: ['is below', 'niedriger ist als'],
      [`${klass}IsBetween`]: ['is between', 'zwischen diesen Werten liegt'],
    },
  };
}

/** Lets rules set the value of a level. Kinds of devices with one `CompatibilityId` share an editor. */
export function adjustable(
  capability: Capability,
  action: string,
  text: readonly [string, string],
  CompatibilityId?: string,
): Capability {
  const { CapabilityClass, CapabilityType, StateName, Description, Triggers } = capability.interaction!;
  const [{ Js }] = Triggers as { Js: unknown }[];
  // The class may have the same name.
  const Name = `${action}Action`;
  return {
    ...capability,
    actions: {
      CapabilityClass,
      CapabilityType,
      Action: StateName,
      Description,
      Actions: [{ Id: action, Name, ActionUrl: 'SetState', CompatibilityId, Js }],
    },
    words: {
      ...capability.words,
      [String(Description)]: ['Set it, or compare it', 'Einstellen oder vergleichen'],
      [Name]: text,
    },
  };
}
