import type { HTMLAttributes, KeyboardEvent, MouseEvent } from 'react';

type Tap = MouseEvent | KeyboardEvent;

/**
 * Makes any element a button for finger, keyboard and screen reader, also one that holds further controls.
 * A tap in a dialog that the element's content has opened is not a tap on the element.
 */
export function tappable(
  onTap: ((event: Tap) => void) | undefined,
  disabled = false,
): HTMLAttributes<HTMLElement> {
  if (!onTap) return {};
  return {
    role: 'button',
    tabIndex: disabled ? -1 : 0,
    'aria-disabled': disabled || undefined,
    onClick: (event) => {
      if (!disabled && event.currentTarget.contains(event.target as Node)) onTap(event);
    },
    onKeyDown: (event) => {
      if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return;
      event.preventDefault();
      if (!disabled) onTap(event);
    },
  };
}

/** Whether the tap is for a link within the element. It leads on by itself, or the whole app answers it. */
export const isForLink = ({ target, currentTarget }: MouseEvent): boolean =>
  currentTarget.contains((target as Element).closest('a, [data-link]'));
