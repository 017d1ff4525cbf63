/*
 * Lets the user turn day, month and year on one spinner each, in the order of the format. The
 * state starts as a copy of the given date, and each step replaces it through dateSteps. The owner
 * learns of the choice when it is saved, which is blocked while the date lies before minDate.
 */
import { Component, type ReactNode } from 'react';
import { dayjs, type Dayjs, type TimeInput } from '../../data/domain/time.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { type DateFormat, daySuffix } from './dateFormats.ts';
import { dateSteps, type DayOfYear } from './dateSpinnerMath.ts';
import { PickerPanel } from './pickerField.tsx';
import { Spinner } from './spinner.tsx';

interface DateSpinnerPanelProps {
  /** Where the choice starts; from then on it is the panel's own. */
  date: DayOfYear;
  format: DateFormat;
  minDate?: TimeInput;
  onSave: (date: DayOfYear, value: Dayjs) => void;
}

const months = 'January February March April May June July August September October November December';
/**
 * In calendar order, so that month 1 finds "MonthJanuaryTag" at index 0.
 */
const monthTags = months.split(' ').map((name) => `Month${name}Tag`);

const labels = { day: 'PickerDayTag', month: 'PickerMonthTag', year: 'PickerYearTag' } as const;

/** The chosen date at the current local time of day. */
function atThisTime({ day, month, year }: DayOfYear): Dayjs {
  const now = new Date();
  // All three in one call: with the month set alone, 31 January would turn into early March
  // instead of February.
  now.setFullYear(year, month - 1, day);
  return dayjs(now);
}

export class DateSpinnerPanel extends Component<DateSpinnerPanelProps, DayOfYear> {
  override state = { ...this.props.date };

  /**
   * The time of day is that of the press, not of the dialog's opening.
   */
  #save = () => this.props.onSave(this.state, atThisTime(this.state));

  #value(part: keyof DayOfYear): ReactNode {
    const { day, month, year } = this.state;
    // The state counts months from 1, the list from 0.
    if (part === 'month') return coreLocalise(monthTags[month - 1]);
    if (part === 'year') return year;
    return (
      <span>
        {day}
        {this.props.format.hasSuffix && daySuffix(day) && <sup>{daySuffix(day)}</sup>}
      </span>
    );
  }

  override render() {
    const { format, minDate } = this.props;
    // Compares moments, not days: with the start of today as minDate, today can be saved at any
    // hour, but with a time later today it can't yet.
    const isTooEarly = minDate != null && atThisTime(this.state).isBefore(minDate);
    return (
      <PickerPanel disabled={isTooEarly} onSave={this.#save}>
        {format.order.map((part) => (
          <Spinner
            key={part}
            label={coreLocalise(labels[part])}
            value={this.state[part]}
            wide={part === 'month'}
            valueText={part === 'month' ? coreLocalise(monthTags[this.state.month - 1]) : undefined}
            onStep={(step) => this.setState((date) => dateSteps[part](date, step))}
          >
            {this.#value(part)}
          </Spinner>
        ))}
      </PickerPanel>
    );
  }
}
