/*
 * Keeps its own copy of a time while the user turns the spinners, and gives it away only on
 * saving. The copy is in the form of the clock shown, so it is converted once on the way in and
 * once on the way out.
 */
import { Component } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { twoDigits } from '../../text/localizedNumbers.ts';
import { PickerPanel } from './pickerField.tsx';
import { Spinner } from './spinner.tsx';
import { type SpinnerTime, type TimeOfDay, timeSpinnerMath } from './timeSpinnerMath.ts';

interface TimeSpinnerPanelProps {
  /** Where the choice starts; from then on it is the panel's own. */
  time: TimeOfDay;
  onSave: (time: Pick<TimeOfDay, 'hour' | 'minute'>) => void;
}

const meridiems = ['AM', 'PM'];

const spinners = [
  { part: 'hour', tag: 'PickerHourTag', show: twoDigits },
  { part: 'minute', tag: 'PickerMinuteTag', show: twoDigits },
  { part: 'meridiem', tag: 'PickerHalfOfDayTag', show: (value: number) => meridiems[value]! },
] as const;

export class TimeSpinnerPanel extends Component<TimeSpinnerPanelProps, SpinnerTime> {
  override state = timeSpinnerMath.outsideTime(this.props.time);

  #step(part: (typeof spinners)[number]['part'], step: 1 | -1): void {
    // One swipe may call this several times before the state is renewed. Each step must count from
    // the one before: three steps up from 10 give 13, where reading this.state would give 11.
    this.setState((time) => {
      const steps = part === 'hour' ? timeSpinnerMath.hour(time.fullClock) : timeSpinnerMath[part];
      return { ...time, [part]: steps[step === 1 ? 'next' : 'previous'](time[part]) };
    });
  }

  override render() {
    // The half of the day comes last in the list, so cutting after two leaves it out.
    const shown = this.state.fullClock ? spinners.slice(0, 2) : spinners;
    return (
      <PickerPanel onSave={() => this.props.onSave(timeSpinnerMath.userTime(this.state))}>
        {shown.map(({ part, tag, show }) => (
          <Spinner
            key={part}
            label={coreLocalise(tag)}
            value={this.state[part]}
            valueText={show(this.state[part])}
            onStep={(step) => this.#step(part, step)}
          >
            {show(this.state[part])}
          </Spinner>
        ))}
      </PickerPanel>
    );
  }
}
