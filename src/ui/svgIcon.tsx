/*
 * Draws one symbol of the sprite and fits its accessibility to its use. With `onClick` it is a
 * button that can be focused, with a text alone it is an image, and with neither it is hidden from
 * screen readers.
 */
import { Component, type KeyboardEvent, type MouseEvent } from 'react';
import { coreLocalise } from '../text/localisationHelpers.ts';
import './svgIcon.css';

export interface SvgIconProps {
  /** Symbol of the sprite. */
  iconName?: string;
  /** Tag or text; without it the icon is mere decoration. */
  altText?: string;
  color?: string;
  onClick?: (event: MouseEvent | KeyboardEvent) => void;
}

export class SvgIcon extends Component<SvgIconProps> {
  #onClick = (event: MouseEvent) => this.props.onClick?.(event);

  /**
   * An SVG element does not turn keys into clicks as a button does, so Enter and space are handled
   * here. Without `preventDefault` the space bar would also scroll the page.
   */
  #onKeyDown = (event: KeyboardEvent) => {
    if (event.key !== 'Enter' && event.key !== ' ') return;
    event.preventDefault();
    this.props.onClick?.(event);
  };

  override render() {
    const { iconName, altText, color, onClick } = this.props;
    const role = onClick ? 'button' : altText ? 'img' : undefined;
    return (
      <svg
        className="icon"
        viewBox="0 0 60 60"
        style={color ? { fill: color, color } : undefined}
        role={role}
        aria-hidden={role ? undefined : true}
        onClick={this.#onClick}
        {...(onClick && { tabIndex: 0, onKeyDown: this.#onKeyDown })}
      >
        {altText && <title>{coreLocalise(altText, true)}</title>}
        <use href={`images/sprite.symbol.svg#${iconName}`} className={iconName} />
      </svg>
    );
  }
}
