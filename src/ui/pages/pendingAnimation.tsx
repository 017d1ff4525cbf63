/*
 * Draws a `PendingVeil` with a paragraph of markup after the ring while `show` is set, and nothing
 * otherwise; the remaining props go to the veil.
 */
import { Markup } from '../markup.tsx';
import { PendingVeil, type PendingVeilProps } from './pendingVeil.tsx';

export interface PendingAnimationProps extends Omit<PendingVeilProps, 'children'> {
  show?: boolean;
  /** Markup: foreign text in it goes through `escapeMarkup`. */
  text?: string;
}

export function PendingAnimation({ show, text, ...veil }: PendingAnimationProps) {
  if (!show) return null;
  return (
    <PendingVeil {...veil}>
      <Markup as="p" text={text} />
    </PendingVeil>
  );
}
