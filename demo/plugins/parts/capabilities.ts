import { mapKeys } from 'es-toolkit';
import type { SummaryEntry } from '../../../src/records/pluginRecord.ts';
import type {
  ActionDeclaration,
  ActionMappingDeclaration,
  BehaviourDeclaration,
  InteractionCapabilityDeclaration,
} from '../../../src/records/ruleDeclarations.ts';
import { core } from './host.ts';
import { selfMadeAction, selfMadeTrigger } from './ruleParts.ts';
import { editorWords, levelEditors, minutesEditor, offTimerEditor } from './valueEditors.tsx';
import { levelText, type ValueText } from './valueTexts.ts';
import type { Words } from './wording.ts';

type Text = readonly [english: string, german: string];

/** One capability as a plug-in describes it: its line on the tile, and what rules can do with it. */
export interface Capability {
  summary?: SummaryEntry;
  interaction?: InteractionCapabilityDeclaration;
  actions?: ActionMappingDeclaration;
  /** Of behaviours whose value the user sets. */
  valueText?: ValueText;
  words: Words;
}

/** One that rules can tell something to do. */
export interface Tool extends Capability {
  actions: ActionMappingDeclaration & { Actions: [ActionDeclaration, ...ActionDeclaration[]] };
}

/** What the rule editor says before somebody has chosen anything: who looks for the shutters finds "Position". */
interface Introduction {
  /** Name of the class in rules. */
  klass: string;
  name: Text;
  /** The line below the name, in the words of a household. */
  about: Text;
}

const introductionWords = ({ klass, name, about }: Introduction): Words => ({
  ...editorWords,
  [klass]: name,
  [`${klass}Desc`]: about,
});

/** A trigger says what happens, "closes", a condition what is, "is closed": they stand on one page. */
interface Flag extends Introduction {
  type: string;
  state: string;
  /** Tags of the two values, shown on the tile. */
  values?: { true: string; false: string };
  /** Behaviour ids with their texts. */
  turnsTrue: [string, Text];
  turnsFalse: [string, Text];
  /** Both of them. */
  changes: Text;
  isTrue: [string, Text];
  isFalse: [string, Text];
  /** A trigger for a state that lasts, if there is one. */
  staysTrue?: [string, Text];
}

/** The unit itself watches the state. */
const lasting = ({ type, state }: Flag, id: string): BehaviourDeclaration => ({
  ...selfMadeTrigger(id, type, {
    type: 'StateMonitoringTrigger',
    namespace: 'core.ORX',
    valuesOf: ({ time = 300 }) => ({ stateProperty: state, stateValue: true, delaySeconds: time }),
  }),
  // Without one, each kind of sensor would need an editor of its own.
  SettingType: 'Minutes',
  Js: minutesEditor,
});

const equal = (Id: string, Value: unknown): BehaviourDeclaration => ({
  Id,
  Operator: 'Equal',
  Value,
  NoUiValue: true,
});

function flagInteraction(flag: Flag): InteractionCapabilityDeclaration {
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

const flagWords = (flag: Flag): Words => {
  const { turnsTrue, turnsFalse, changes, isTrue, isFalse, staysTrue } = flag;
  return {
    ...introductionWords(flag),
    WhenStateChanges: changes,
    ...Object.fromEntries([turnsTrue, turnsFalse, isTrue, isFalse, ...(staysTrue ? [staysTrue] : [])]),
  };
};

const minutesText: ValueText = ({ time, offDelaySeconds = time }) =>
  offDelaySeconds
    ? `${offDelaySeconds / 60} ${core.localize(offDelaySeconds === 60 ? 'minute' : 'minutes')}`
    : '';

/** A sensor with two values: its text on the tile, triggers and conditions. */
export function flagSensor(flag: Flag): Capability {
  return {
    summary: {
      DisplayType: 'Text',
      CapabilityType: flag.type,
      Property: flag.state,
      DisplayValues: flag.values,
    },
    interaction: flagInteraction(flag),
    valueText: minutesText,
    words: flagWords(flag),
  };
}

/** With its name before it, where several values of one unit stand together. */
export const labelled = (capability: Capability, summary: Partial<SummaryEntry> = {}): Capability => ({
  ...capability,
  summary: capability.summary && {
    ...capability.summary,
    DisplayText: capability.interaction?.CapabilityClass,
    ...summary,
  },
});

/** The unit itself switches it off again. */
const onForAWhile = (type: string, state: string): ActionDeclaration => ({
  ...selfMadeAction('SwitchOnFor', type, {
    type: 'SwitchOnWithOffTimer',
    namespace: 'core.ORX',
    valuesOf: ({ offDelaySeconds = 120 }) => ({ [state]: true, offDelaySeconds }),
  }),
  Js: offTimerEditor,
});

/** Something that is switched on and off. */
export function onOffSwitch(type: string, state: string): Capability {
  const { actions, words, ...capability } = flagSwitch(type, state, {
    klass: 'OnOffSwitch',
    name: ['Switch', 'Schalter'],
    about: [
      'Plugs, simple lamps and much else, on or off',
      'Stecker, einfache Lampen und vieles andere, an oder aus',
    ],
  });
  return {
    ...capability,
    actions: { ...actions, Actions: [...actions.Actions, onForAWhile(type, state)] },
    valueText: minutesText,
    words: { ...words, SwitchOnFor: ['switch on for', 'einschalten für'] },
  };
}

/** The same without a timer. */
export function flagSwitch(type: string, state: string, introduction: Introduction): Tool {
  const { klass } = introduction;
  const flag: Flag = {
    ...introduction,
    type,
    state,
    turnsTrue: ['WhenOn', ['turns on', 'eingeschaltet wird']],
    turnsFalse: ['WhenOff', ['turns off', 'ausgeschaltet wird']],
    changes: ['turns on or off', 'ein- oder ausgeschaltet wird'],
    isTrue: ['WhileOn', ['is on', 'an ist']],
    isFalse: ['WhileOff', ['is off', 'aus ist']],
  };
  const action = (Id: string, Value: boolean): ActionDeclaration => ({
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
      ...flagWords(flag),
      SwitchOn: ['switch on', 'einschalten'],
      SwitchOff: ['switch off', 'ausschalten'],
    },
  };
}

type Comparison = 'RisesAbove' | 'FallsBelow' | 'Enters' | 'IsAbove' | 'IsBelow' | 'IsBetween';

/** How rules compare a level. The value follows: "is above 21 °C". */
const measured: Record<Comparison, Text> = {
  RisesAbove: ['rises above', 'höher steigt als'],
  FallsBelow: ['falls below', 'tiefer fällt als'],
  Enters: ['gets between', 'in den Bereich kommt'],
  IsAbove: ['is above', 'höher ist als'],
  IsBelow: ['is below', 'niedriger ist als'],
  IsBetween: ['is between', 'im Bereich liegt'],
};

export const light: Partial<typeof measured> = {
  RisesAbove: ['gets brighter than', 'heller wird als'],
  FallsBelow: ['gets darker than', 'dunkler wird als'],
  IsAbove: ['is brighter than', 'heller ist als'],
  IsBelow: ['is darker than', 'dunkler ist als'],
};

interface Level extends Introduction {
  type: string;
  state: string;
  /** Where the level has words of its own. */
  compared?: Partial<typeof measured>;
  /** Above its editor, if the name alone doesn't say which end is which. */
  scale?: Text;
  /** Tag of the unit. */
  unit: string;
  decimals?: number;
  /** What can be measured or set, where the unit doesn't say it. */
  range?: readonly [min: number, max: number];
  summary?: Partial<SummaryEntry>;
  isHidden?: boolean;
}

const ranges: Record<string, readonly [min: number, max: number]> = {
  Percent: [0, 100],
  Degrees: [-20, 50],
  Ppm: [400, 5000],
  Decibel: [0, 120],
};

/** A measured or adjustable value. */
export function level(declaration: Level): Capability {
  const {
    type,
    state,
    klass,
    name,
    compared,
    scale = name,
    unit,
    decimals = 0,
    range = ranges[unit] ?? [0, 10_000],
    summary,
    isHidden,
  } = declaration;
  const [Min, Max] = range;
  const title = `${klass}Scale`;
  const { single, between } = levelEditors({ state, title, unit, range, decimals });
  const setting: Omit<BehaviourDeclaration, 'Id'> = { SettingType: unit, Min, Max, Js: single };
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
      ...introductionWords(declaration),
      [title]: scale,
      ...mapKeys({ ...measured, ...compared }, (_text, comparison) => `${klass}${comparison}`),
    },
  };
}

/** Lets rules set the value of a level. Kinds of devices with one `CompatibilityId` share an editor. */
export function adjustable(
  capability: Capability,
  action: string,
  text: Text,
  CompatibilityId?: string,
): Tool {
  const { CapabilityClass, CapabilityType, StateName, Description, Triggers } = capability.interaction!;
  // The class may have the same name.
  const Name = `${action}Action`;
  return {
    ...capability,
    actions: {
      CapabilityClass,
      CapabilityType,
      Action: StateName,
      Description,
      Actions: [{ Id: action, Name, ActionUrl: 'SetState', CompatibilityId, Js: Triggers?.[0]?.Js }],
    },
    words: { ...capability.words, [Name]: text },
  };
}
