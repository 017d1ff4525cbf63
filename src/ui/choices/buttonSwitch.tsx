/*
 * Draws a group of toggle buttons, any number of which may be pressed. The pressed state lives
 * here: `changedValues` fills it once, and later values of that prop have no effect. A press flips
 * one entry and then tells the owner first the change, then whether any item is still pressed.
 */
import { chunk } from 'es-toolkit';
import { Component, Fragment, type ReactNode } from 'react';
import { classes } from '../classes.ts';
import './buttonSwitch.css';

type Index = string | number;

interface Item {
  index: Index;
  /** The button's text. */
  value: ReactNode;
}

export interface ButtonSwitchProps {
  items: Item[];
  /** Which are pressed at the start, by item index. */
  changedValues?: Record<Index, any>;
  showCircleButtons?: boolean;
  deviceId?: string;
  onChange?: (change: { name: Index; value: 0 | 1; type: 'button' }) => void;
  /** Valid while at least one button is pressed. */
  onValidation?: (isValid: boolean, deviceId?: string) => void;
}

interface State {
  pressed: Record<Index, boolean>;
}

export class ButtonSwitch extends Component<ButtonSwitchProps, State> {
  override state: State = {
    pressed: Object.fromEntries(
      Object.entries(this.props.changedValues ?? {}).map(([index, value]) => [index, Boolean(value)]),
    ),
  };

  override componentDidMount(): void {
    this.#validate();
  }

  /**
   * Goes through the current items, so a start value whose index belongs to no item never makes
   * the group valid.
   */
  #validate(): void {
    const { items, deviceId, onValidation } = this.props;
    onValidation?.(
      items.some(({ index }) => this.state.pressed[index]),
      deviceId,
    );
  }

  /**
   * The new state is built from the one React passes in, so quick presses in a row all count. The
   * callback runs once the state is in place, which is why it can read the new value from
   * `this.state`.
   */
  #press(index: Index): void {
    this.setState(
      ({ pressed }) => ({ pressed: { ...pressed, [index]: !pressed[index] } }),
      () => {
        this.props.onChange?.({ name: index, value: this.state.pressed[index] ? 1 : 0, type: 'button' });
        this.#validate();
      },
    );
  }

  #button({ index, value }: Item): ReactNode {
    const pressed = Boolean(this.state.pressed[index]);
    return (
      <button
        key={index}
        type="button"
        className={pressed ? 'state_on' : 'state_off'}
        data-pressed={pressed ? 1 : 0}
        aria-pressed={pressed}
        onClick={() => this.#press(index)}
      >
        {value}
      </button>
    );
  }

  override render() {
    const { items, showCircleButtons } = this.props;
    if (showCircleButtons) {
      return (
        <div className="button_switch circle" role="group">
          {items.map((item) => this.#button(item))}
        </div>
      );
    }
    // Two items form one pair with a line break inside. Five are cut into 2, 2 and 1, so the last
    // pair has no second button.
    const isDual = items.length === 2;
    return (
      <div className={classes('button_switch', isDual ? 'dual' : 'multi')} role="group">
        {chunk(items, 2).map(([first, second]) => (
          <Fragment key={first!.index}>
            {this.#button(first!)}
            {isDual && <br />}
            {second && this.#button(second)}
          </Fragment>
        ))}
      </div>
    );
  }
}
