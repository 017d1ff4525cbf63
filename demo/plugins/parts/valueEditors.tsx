/*
 * Makes the controls with which a user sets the values of a rule or of an advanced setting. In the
 * rule editors stored values come in as a list that valuesOf turns into an object, changes leave
 * through onStateChangeEvent, and pageIsValidEvent tells whether the user may go on. levelEditors
 * picks sliders or typed fields by the length of the range. Several functions here return
 * components: call them once, outside of rendering, because React takes each new function for
 * another component and drops its state.
 */
import { type ReactNode, useEffect, useState } from 'react';
import type { SettingEditorProps, ValueEditorProps } from '../../../src/records/componentProps.ts';
import { components, core } from './host.ts';
import type { Values } from './ruleParts.ts';

const { CheckBox, InputField, Slider } = components;

/**
 * Without a dataObject the result is empty, and of two entries with the same name the later one
 * wins.
 */
export const valuesOf = ({ dataObject = [] }: ValueEditorProps): Values =>
  Object.fromEntries(dataObject.map(({ name, value }) => [name, value]));

/** The rule editor knows no start values: an editor tells it those that it shows. */
export function useStart({ onStateChangeEvent, pageIsValidEvent }: ValueEditorProps, values: Values): void {
  // Runs once after the first render. Values go out before the page is called valid, and with an
  // empty object only the validity is reported.
  useEffect(() => {
    for (const [name, value] of Object.entries(values)) onStateChangeEvent({ name, value });
    pageIsValidEvent(true);
    // oxlint-disable-next-line react-hooks/exhaustive-deps -- the values that it was made with
  }, []);
}

export const Row = ({ children }: { children: ReactNode }) => <div className="list_item">{children}</div>;

interface Level {
  state: string;
  /** Tags. */
  title: string;
  unit: string;
  range: readonly [min: number, max: number];
  decimals?: number;
}

/** Where the range is too long for a finger, the value is typed. */
const longestTrack = 1000;

/**
 * Checks the type and does not round: 21.5 passes, while the text '21' gives undefined, so that
 * the ?? after it moves on to the next choice. A stored 0 is kept.
 */
const whole = (value: unknown): number | undefined => (typeof value === 'number' ? value : undefined);

interface NumberFieldProps {
  title: string;
  unit: string;
  range: readonly [min: number, max: number];
  /**
   * Read at the first render only; a later change does not reach the text.
   */
  start: number;
  /**
   * Called only with a number inside the range.
   */
  onChange: (value: number) => void;
  /**
   * Called at every edit, with true as well as false.
   */
  onValid: (isValid: boolean) => void;
}

/**
 * Holds what was typed as text of its own, so that an empty or unfinished entry can stay in the
 * field without reaching the rule.
 */
export function NumberField({ title, unit, range, start, onChange, onValid }: NumberFieldProps) {
  const [text, setText] = useState(String(start));
  const [min, max] = range;
  // The empty text needs its own test: Number('') is 0, which would count as right in a range that
  // begins at 0. Both bounds belong to the range.
  const isRight = (typed: string) => typed !== '' && Number(typed) >= min && Number(typed) <= max;
  // With a range of 1 to 720, typing 72 passes on 72. A further 1 makes 721, which only reports
  // the field as wrong, so the rule still holds 72 while the page is invalid.
  const edit = ({ value }: { value: string }) => {
    setText(value);
    if (isRight(value)) onChange(Number(value));
    onValid(isRight(value));
  };
  return (
    <InputField
      labelHtml={title}
      inputValue={text}
      inputControlRegExp={/^\d*$/}
      smallTextOnRight={unit}
      doNotPropagateChange
      hasError={!isRight(text)}
      errorMessage={`${min} – ${max}`}
      onChange={edit}
    />
  );
}

/** People mean a pleasant room. */
const usual: Record<string, [low: number, high: number]> = { Degrees: [18, 24] };

/**
 * Returns a component with one knob, or with two for a range. The start positions are worked out
 * once, when the editor is made.
 */
function slider({ state, title, unit, range: [min, max], decimals }: Level, isRange: boolean) {
  // A range of 0 to 100 gives 25 and 75, unless the unit has usual values.
  const at = (part: number) => Math.round(min + (max - min) * part);
  const [low, high] = usual[unit] ?? [at(0.25), at(0.75)];
  return (props: ValueEditorProps) => {
    const values = valuesOf(props);
    useStart(props, {});
    // A single value is looked for under the name of the state, then under 'value', and last set
    // to the middle of the usual range: 21 for degrees, from 18 and 24.
    const dataObject = isRange
      ? [
          { name: 'min', value: whole(values.min) ?? low },
          { name: 'max', value: whole(values.max) ?? high },
        ]
      : [{ name: state, value: whole(values[state]) ?? whole(values.value) ?? Math.round((low + high) / 2) }];
    return (
      <Row>
        <Slider
          dataObject={dataObject}
          dataObjectSupplied
          propertyName={dataObject.map(({ name }) => name)}
          displayName={title}
          localisationMetadata={props.localisationMetadata}
          unit={core.localize(unit)}
          range={{ min: [min], max: [max] }}
          step={decimals ? 0.5 : 1}
          sliderType={isRange ? 'slider_double' : undefined}
          onChange={({ name, value }) => props.onStateChangeEvent({ name, value })}
        />
      </Row>
    );
  };
}

/**
 * Returns a component with one typed field for each name. Their validity is gathered here because
 * the page has a single answer for all of them.
 */
function fields({ state, title, unit, range }: Level, isRange: boolean) {
  const names = isRange ? ['min', 'max'] : [state];
  return (props: ValueEditorProps) => {
    const known = valuesOf(props);
    const [isValid, setValid] = useState<Record<string, boolean>>({});
    // With nothing stored, 'max' begins at the upper bound and other names at the lower one.
    const startOf = (name: string) => whole(known[name]) ?? (name === 'max' ? range[1] : range[0]);
    // The numbers shown are reported at once, so a rule saved without an edit has them too.
    useStart(props, Object.fromEntries(names.map((name) => [name, startOf(name)])));
    const judge = (name: string) => (fieldIsValid: boolean) => {
      // Built by hand because isValid changes only with the next render. Fields nobody has edited
      // are missing and count as right; after { min: false }, a correct 'max' still leaves the
      // page invalid.
      const next = { ...isValid, [name]: fieldIsValid };
      setValid(next);
      props.pageIsValidEvent(!Object.values(next).includes(false));
    };
    return (
      <Row>
        {names.map((name) => (
          <NumberField
            key={name}
            title={
              isRange ? core.localize(name === 'min' ? 'LowestValue' : 'HighestValue') : core.localize(title)
            }
            unit={core.localize(unit)}
            range={range}
            start={startOf(name)}
            onChange={(value) => props.onStateChangeEvent({ name, value })}
            onValid={judge(name)}
          />
        ))}
      </Row>
    );
  };
}

/** For one value, and for two bounds. */
export function levelEditors(level: Level) {
  const [min, max] = level.range;
  // The limit itself still gets a slider: 0 to 1000 slides, 0 to 1001 is typed.
  const editor = max - min > longestTrack ? fields : slider;
  return { single: editor(level, false), between: editor(level, true) };
}

/** For a device with parts: a percentage for each, by the names of their values. */
export const partsEditor = (titles: Record<string, string>) => (props: ValueEditorProps) => {
  // A part without a number of its own takes the common 'value', and 50 if that is missing too.
  const values = valuesOf(props);
  useStart(props, {});
  return Object.entries(titles).map(([name, title]) => (
    <Row key={name}>
      <Slider
        dataObject={[{ name, value: whole(values[name]) ?? whole(values.value) ?? 50 }]}
        dataObjectSupplied
        propertyName={name}
        displayName={title}
        localisationMetadata={props.localisationMetadata}
        unit="%"
        range={{ min: [0], max: [100] }}
        step={1}
        onChange={({ value }) => props.onStateChangeEvent({ name, value })}
      />
    </Row>
  ));
};

/** How long a state has to last, or lasts. The rule keeps seconds. */
const minutes = (title: string, name: string, usually: number) => (props: ValueEditorProps) => {
  const seconds = valuesOf(props)[name] ?? usually;
  // The seconds go back unrounded. A stored 90 shows as 2 minutes but stays 90 until the field is
  // edited; typing 2 then makes it 120.
  useStart(props, { [name]: seconds });
  return (
    <Row>
      <NumberField
        title={core.localize(title)}
        unit={core.localize('minutes')}
        range={[1, 720]}
        start={Math.round(seconds / 60)}
        onChange={(value) => props.onStateChangeEvent({ name, value: value * 60 })}
        onValid={props.pageIsValidEvent}
      />
    </Row>
  );
};

/**
 * Starts at 5 minutes, the timer below at 2.
 */
export const minutesEditor = minutes('LastsFor', 'time', 300);
export const offTimerEditor = minutes('OffAfter', 'offDelaySeconds', 120);

/** For an advanced setting: the seconds that a lamp takes to its new brightness. */
export const rampTimeControl = ({
  dataObject,
  localisationMetadata,
  onStateChangeEvent,
}: SettingEditorProps) => (
  <Row>
    <Slider
      dataObject={[{ name: 'rampTime', value: dataObject.rampTime ?? 5 }]}
      dataObjectSupplied
      propertyName="rampTime"
      displayName="RampTime"
      localisationMetadata={localisationMetadata}
      range={{ min: [1], max: [60] }}
      step={1}
      sliderType="time"
      onChange={({ name, value }) => onStateChangeEvent({ name, value })}
    />
  </Row>
);

/** Which of the device's buttons. */
export const buttonsEditor =
  (count: number) =>
  ({ deviceId, changedValues, onStateChangeEvent, pageIsValidEvent }: ValueEditorProps) => {
    const isAnyChosen = Object.values(changedValues).some(Boolean);
    // Has no dependency list, so the validity is told again after each render and follows the
    // boxes as they are ticked. An unticked box is stored as 0, which does not count as chosen.
    useEffect(() => pageIsValidEvent(isAnyChosen));
    // Names count from 0 and labels from 1: the value '0' belongs to the box that reads 1.
    return (
      <>
        {Array.from({ length: count }, (_, index) => (
          <CheckBox
            key={index}
            id={`${deviceId}_${index}`}
            label={`${core.localize('PushButton')} ${index + 1}`}
            checked={Boolean(changedValues[index])}
            onChange={({ checked }) =>
              onStateChangeEvent({ name: String(index), value: checked ? 1 : 0, type: 'button' })
            }
          />
        ))}
      </>
    );
  };

/**
 * English comes first, then German. levelText fills the two # of Bounds from left to right, so the
 * lower number has to stand first in both languages: 18 and 22 become '18 and 22'.
 */
export const editorWords = {
  LowestValue: ['From', 'Von'],
  HighestValue: ['To', 'Bis'],
  Bounds: ['# and #', 'von # bis #'],
  LastsFor: ['For longer than', 'Länger als'],
  OffAfter: ['Off again after', 'Wieder aus nach'],
  RampTime: ['Takes', 'Dauert'],
} as const;
