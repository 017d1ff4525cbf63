/*
 * Shows a date in a read-only field and lets it be changed in a dialog with spinners. The state
 * holds the saved date and whether the dialog is open. The panel in the dialog starts from that
 * date, keeps its own choice, and hands it back on saving; then the field takes it over and tells
 * the owner.
 */
import { Component } from 'react';
import { currentShcTime } from '../../data/domain/shcTimeHelpers.ts';
import { type Dayjs, type TimeInput } from '../../data/domain/time.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { dateFormatFor, formatDay } from './dateFormats.ts';
import type { DayOfYear } from './dateSpinnerMath.ts';
import { DateSpinnerPanel } from './dateSpinnerPanel.tsx';
import { PickerField } from './pickerField.tsx';

export interface DatePickerProps {
  /** A date-time value, read in its own zone, or ISO text; else today at home. */
  selected?: Dayjs | string;
  /** The earliest date that may be saved. */
  minDate?: TimeInput;
  /** Says which date it is. */
  label?: string;
  onChange?: (change: { value: Dayjs }) => void;
}

export interface DatePickerControlProps extends DatePickerProps {
  /**
   * A text that dateFormatFor knows; without one, or with another, the English format applies.
   */
  dateFormat?: string;
}

function dayOf(selected: DatePickerProps['selected']): DayOfYear {
  if (typeof selected === 'string') {
    // Takes the date as written, without converting zones: "2024-03-31T23:30:00-05:00" is 31 March
    // everywhere. Text that doesn't match falls through to today.
    const [, year, month, day] = /^(\d+)-(\d\d)-(\d\d)/.exec(selected) ?? [];
    if (day) return { day: Number(day), month: Number(month), year: Number(year) };
  }
  const date = typeof selected === 'object' && selected ? selected : currentShcTime();
  // Day.js counts months from 0, DayOfYear from 1.
  return { day: date.date(), month: date.month() + 1, year: date.year() };
}

export class DatePickerControl extends Component<DatePickerControlProps, DayOfYear & { showModal: boolean }> {
  readonly #format = dateFormatFor(this.props.dateFormat);

  override state = { ...dayOf(this.props.selected), showModal: false };

  override UNSAFE_componentWillReceiveProps({ selected }: DatePickerControlProps): void {
    // Without it the choice is the picker's own.
    if (selected) this.setState(dayOf(selected));
  }

  #close = () => this.setState({ showModal: false });

  #save = (date: DayOfYear, value: Dayjs) => {
    // The owner hears of it after the state is set, so a redraw from its callback finds the new
    // date.
    this.setState({ ...date, showModal: false }, () => this.props.onChange?.({ value }));
  };

  override render() {
    // The rest must be just day, month and year, since it becomes the panel's state.
    const { showModal, ...date } = this.state;
    return (
      <PickerField
        label={this.props.label ?? coreLocalise('PickerDateTag')}
        icon="GR_Icons_System_calendar"
        text={formatDay(date, this.#format)}
        isOpen={showModal}
        onOpen={() => this.setState({ showModal: true })}
        onClose={this.#close}
      >
        <DateSpinnerPanel
          date={date}
          format={this.#format}
          minDate={this.props.minDate}
          onSave={this.#save}
        />
      </PickerField>
    );
  }
}
