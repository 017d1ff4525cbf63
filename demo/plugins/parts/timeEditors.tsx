/*
 * Gives rules a time of day on chosen weekdays, or a span of whole days. Both editors read their
 * values with valuesOf, report the defaults through useStart, and send each change on together
 * with whether the page is valid. Days are picked by the home's clock but kept as UTC moments, so
 * dateAtHome turns a moment into a day, and firstMoment and lastMoment turn a day back.
 */
import type { ValueEditorProps } from '../../../src/records/componentProps.ts';
import { components, core, shared } from './host.ts';
import { Row, useStart, valuesOf } from './valueEditors.tsx';

const { CheckBox, DatePicker, TimePicker } = components;

const day = 86_400_000;
/**
 * Seven bits, one for each weekday: 1 + 2 + 4 + 8 + 16 + 32 + 64.
 */
export const everyDay = 127;

/** Monday is the first bit of the mask. */
export function weekdays(weekday: 'short' | 'long'): string[] {
  const { format } = new Intl.DateTimeFormat(core.language, { weekday, timeZone: 'UTC' });
  // This date was a Monday. It is formatted in UTC as well, since a zone to the west would still
  // show Sunday.
  const monday = Date.UTC(2024, 0, 1);
  return [0, 1, 2, 3, 4, 5, 6].map((index) => format(monday + index * day));
}

/** As the user reads it: a stored one may be a moment in UTC. */
const shownTime = (time: string) =>
  (time.includes('T') ? shared.sharedScenarios().getShcTimeFromBackendTime(time) : time)?.slice(0, 5);

/** A time of day, on some days of the week. */
export const TimeOfDayEditor = (props: ValueEditorProps) => {
  const { startTime = '12:00', dayOfWeek = everyDay, recurrenceInterval = 1 } = valuesOf(props);
  const { onStateChangeEvent, pageIsValidEvent } = props;
  useStart(props, { startTime, dayOfWeek, recurrenceInterval });
  // Takes the whole new mask: 127 with bit 2 flipped is 123, all days but Wednesday. A mask of 0
  // is sent too, but makes the page invalid.
  const change = (mask: number) => {
    onStateChangeEvent({ name: 'dayOfWeek', value: mask });
    pageIsValidEvent(mask > 0);
  };
  return (
    <>
      <Row>
        <TimePicker
          dateTime={shownTime(startTime)}
          onChange={({ value }) => onStateChangeEvent({ name: 'startTime', value })}
        />
      </Row>
      {weekdays('long').map((name, index) => (
        <CheckBox
          key={name}
          id={`day_${index}`}
          label={name}
          checked={(dayOfWeek & (1 << index)) > 0}
          onChange={() => change(dayOfWeek ^ (1 << index))}
        />
      ))}
    </>
  );
};

/** The day of the home's clock, "2026-06-01". */
export const dateAtHome = (time?: string): string =>
  shared.sharedScenarios().toShcTime(time).format('YYYY-MM-DD');

/**
 * Needs midnight of UTC as its input. If the offset is 13 hours then but was still 12 hours at the
 * first guess, the second lookup makes it 12.
 */
function midnightOf(date: number): number {
  const offsetAt = (time: number) => shared.sharedScenarios().toShcTime(time).utcOffset() * 60_000;
  // The clock may change between midnight there and midnight of UTC.
  return date - offsetAt(date - offsetAt(date));
}
const firstMoment = (date: string) => new Date(midnightOf(Date.parse(date))).toISOString();
/**
 * Goes back one millisecond from the next midnight, so days of 23 or 25 hours end correctly too.
 */
const lastMoment = (date: string) => new Date(midnightOf(Date.parse(date) + day) - 1).toISOString();

const inAWeek = () => new Date(Date.now() + 7 * day).toISOString();

export const TimespanEditor = (props: ValueEditorProps) => {
  const { min = firstMoment(dateAtHome()), max = lastMoment(dateAtHome(inAWeek())) } = valuesOf(props);
  const { onStateChangeEvent, pageIsValidEvent } = props;
  useStart(props, { min, max });
  const change = (name: 'min' | 'max', value: string) => {
    onStateChangeEvent({ name, value });
    // The props still hold the old bound here, so the new one is laid over them. ISO texts of the
    // same form in UTC sort as their moments do.
    const span = { min, max, [name]: value };
    pageIsValidEvent(span.min < span.max);
  };
  return (
    <Row>
      <p>{core.localize('LowestValue')}</p>
      <DatePicker
        selected={dateAtHome(min)}
        onChange={({ value }) => change('min', firstMoment(value.format('YYYY-MM-DD')))}
      />
      <p>{core.localize('HighestValue')}</p>
      <DatePicker
        selected={dateAtHome(max)}
        onChange={({ value }) => change('max', lastMoment(value.format('YYYY-MM-DD')))}
      />
    </Row>
  );
};
