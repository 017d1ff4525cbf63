import { Component } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { DatePickerControl, type DatePickerProps } from './datePickerControl.tsx';

/** A date in the format of the language. */
export class DatePicker extends Component<DatePickerProps> {
  override render() {
    return <DatePickerControl {...this.props} dateFormat={coreLocalise('DateFormat')} />;
  }
}
