/*
 * Holds a time of day as numbers and shows it as text in a field that opens a dialog with
 * spinners. The dialog gets the time from the state and hands back a new one only on saving, so
 * closing it otherwise leaves the time alone.
 */
import { Component } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { twoDigits } from '../../text/localizedNumbers.ts';
import { PickerField } from './pickerField.tsx';
import type { TimeOfDay } from './timeSpinnerMath.ts';
import { TimeSpinnerPanel } from './timeSpinnerPanel.tsx';

export interface TimePickerProps {
  /** "HH:mm", read once, when the picker is made. */
  dateTime?: string;
  /** Says which time it is. */
  label?: string;
  onChange?: (change: { value: string }) => void;
}

const textOf = ({ hour, minute }: Pick<TimeOfDay, 'hour' | 'minute'>): string =>
  [hour, minute].map(twoDigits).join(':');

/** A time of day. The field always shows 24 hours; the dialog follows the clock of the language. */
export class TimePicker extends Component<TimePickerProps, TimeOfDay & { showModal: boolean }> {
  constructor(props: TimePickerProps) {
    super(props);
    // Without a text the time is midnight, and "7" alone is 7:00, as a missing minute counts as 0.
    const [hour = 0, minute = 0] = (props.dateTime || '0:0').split(':').map(Number);
    const fullClock = coreLocalise('DateFormat') !== 'MM-DD-YYYY';
    this.state = { hour, minute, fullClock, showModal: false };
  }

  #save = (time: Pick<TimeOfDay, 'hour' | 'minute'>) => {
    // The owner hears of it once the new state is in place. Hour 7 and minute 5 go out as "07:05".
    this.setState({ ...time, showModal: false }, () => this.props.onChange?.({ value: textOf(time) }));
  };

  override render() {
    return (
      <PickerField
        label={this.props.label ?? coreLocalise('PickerTimeTag')}
        icon="GR_Icons_System_clock"
        text={textOf(this.state)}
        isOpen={this.state.showModal}
        onOpen={() => this.setState({ showModal: true })}
        onClose={() => this.setState({ showModal: false })}
      >
        <TimeSpinnerPanel time={this.state} onSave={this.#save} />
      </PickerField>
    );
  }
}
