/*
 * Wraps its children in a div and calls onPress when a primary press is held for half a second, or
 * when the ContextMenu key goes down. Pointer down starts a timer, which lifting, cancelling or
 * moving too far clears. Once it has fired, a flag makes the click that follows stop here, before
 * the children get it.
 */
import { Component, type KeyboardEvent, type MouseEvent, type PointerEvent, type ReactNode } from 'react';

const longPress = 500;
/** Pixels that a resting finger moves. */
const tremble = 10;

interface LongPressAreaProps {
  /** What lies in here has presses of its own. */
  except: string;
  onPress: () => void;
  children?: ReactNode;
}

/** Answers a long press, and the keyboard's menu key. */
export class LongPressArea extends Component<LongPressAreaProps> {
  #timer: ReturnType<typeof setTimeout> | undefined;
  #start = { x: 0, y: 0 };
  #isPressed = false;

  override componentWillUnmount(): void {
    this.#stop();
  }

  /**
   * A match on the target itself counts too, not only one on its ancestors.
   */
  #isMeant = ({ target }: { target: EventTarget }): boolean =>
    !(target as Element).closest(this.props.except);

  #begin = (event: PointerEvent): void => {
    this.#stop();
    // A long press may end without a click; its flag would otherwise swallow the click of this
    // press.
    this.#isPressed = false;
    if (event.button !== 0 || !event.isPrimary || !this.#isMeant(event)) return;
    this.#start = { x: event.clientX, y: event.clientY };
    this.#timer = setTimeout(() => {
      this.#isPressed = true;
      this.props.onPress();
    }, longPress);
  };

  #move = ({ clientX, clientY }: PointerEvent): void => {
    // Measured from the start in a straight line: 6 across and 8 down give exactly 10 and still
    // count, 7 and 8 end the wait.
    if (Math.hypot(clientX - this.#start.x, clientY - this.#start.y) > tremble) this.#stop();
  };

  #stop = (): void => clearTimeout(this.#timer);

  /** Lifting the finger is a click, too. */
  #swallow = (event: MouseEvent): void => {
    if (!this.#isPressed) return;
    this.#isPressed = false;
    event.preventDefault();
    event.stopPropagation();
  };

  #onKeyDown = (event: KeyboardEvent): void => {
    if (event.key !== 'ContextMenu' || !this.#isMeant(event)) return;
    event.preventDefault();
    this.props.onPress();
  };

  override render() {
    return (
      <div
        className="long_press_area"
        onPointerDown={this.#begin}
        onPointerMove={this.#move}
        onPointerUp={this.#stop}
        onPointerCancel={this.#stop}
        onClickCapture={this.#swallow}
        onKeyDown={this.#onKeyDown}
        // The phone's own answer to a long press.
        onContextMenu={(event) => this.#isMeant(event) && event.preventDefault()}
      >
        {this.props.children}
      </div>
    );
  }
}
