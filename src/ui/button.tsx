/*
 * Draws a native button whose `look` picks its CSS classes and defaults to `main`; the caller's
 * attributes are spread last, so a passed `type` replaces "button".
 */
import type { ComponentProps } from 'react';
import { classes } from './classes.ts';

const looks = {
  main: 'positive',
  secondary: 'positive secondary',
  /** For what cannot be undone. */
  danger: 'positive danger',
  /** Removes something. */
  negative: 'negative',
  plain: '',
};

export type ButtonLook = keyof typeof looks;

interface ButtonProps extends ComponentProps<'button'> {
  look?: ButtonLook;
}

export const Button = ({ look = 'main', className, ...others }: ButtonProps) => (
  <button type="button" className={classes('button_square', looks[look], className)} {...others} />
);
