/*
 * Draws a check box in a `SwitchRow` and passes each press to the owner as the value it would get.
 * The tick itself moves only when the owner draws the row again with that value.
 */
import { Component, type ReactNode } from 'react';
import { SwitchRow } from './switch.tsx';
import './checkBox.css';

export interface CheckBoxProps {
  id: string;
  label?: ReactNode;
  checked?: boolean;
  disabled?: boolean;
  isCheckBoxLeftSide?: boolean;
  /** Report the start value too. */
  propagateDefaultEvent?: boolean;
  onChange?: (change: { id: string; checked: boolean }) => void;
}

/** A row with a check box. Keeps no state: the owner passes the new `checked`. */
export class CheckBox extends Component<CheckBoxProps> {
  /**
   * Runs once, so later values of `checked` are not reported from here. A missing one is reported
   * as false.
   */
  override componentDidMount(): void {
    const { id, checked = false, propagateDefaultEvent, onChange } = this.props;
    if (propagateDefaultEvent && typeof onChange === 'function') onChange({ id, checked });
  }

  override render() {
    // The default of false keeps the input controlled: with undefined, React would leave the tick
    // to the browser.
    const { id, label, checked = false, disabled, isCheckBoxLeftSide, onChange } = this.props;
    return (
      <SwitchRow
        label={label}
        controlFirst={isCheckBoxLeftSide}
        className={disabled ? 'disabled' : undefined}
      >
        <input
          type="checkbox"
          className="checkbox"
          id={`id_${id}`}
          checked={checked}
          disabled={disabled}
          onChange={(event) => onChange?.({ id, checked: event.target.checked })}
        />
      </SwitchRow>
    );
  }
}
