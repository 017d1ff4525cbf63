/*
 * A labelled switch that holds its own state: the checked prop only sets the start, and each
 * toggle is reported to the owner with the id.
 */
import { Component, type ReactNode } from 'react';
import { Switch, SwitchRow } from './switch.tsx';

export interface SimpleSwitchProps {
  id: string;
  label?: ReactNode;
  /** Where it starts; later changes are not taken. */
  checked?: boolean;
  /** Report the start value too. */
  propagateDefaultEvent?: boolean;
  onChange?: (change: { id: string; checked: boolean }) => void;
}

export class SimpleSwitch extends Component<SimpleSwitchProps, { checked: boolean }> {
  override state = { checked: Boolean(this.props.checked) };

  override componentDidMount(): void {
    if (this.props.propagateDefaultEvent) this.#report();
  }

  #report = () => this.props.onChange?.({ id: this.props.id, checked: this.state.checked });

  /**
   * Reporting waits for the setState callback, because #report reads the state and would otherwise
   * send the value from before the toggle.
   */
  #toggle = () => this.setState(({ checked }) => ({ checked: !checked }), this.#report);

  override render() {
    return (
      <SwitchRow label={this.props.label}>
        <Switch id={`id_${this.props.id}`} checked={this.state.checked} onToggle={this.#toggle} />
      </SwitchRow>
    );
  }
}
