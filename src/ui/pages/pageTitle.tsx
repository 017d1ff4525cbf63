import { type ReactNode, useEffect, useRef } from 'react';
import { unbroken } from '../unbroken.tsx';

/** The page's one main heading. */
export function PageTitle({ children }: { children?: ReactNode }) {
  const heading = useRef<HTMLHeadingElement>(null);
  // The page before has taken the focus with it, or the menu still has it: a screen reader begins to read here.
  useEffect(() => {
    const focused = document.activeElement;
    if (!focused || focused === document.body || focused.closest('nav')) {
      heading.current!.focus({ preventScroll: true });
    }
  }, []);
  return (
    <h1 ref={heading} tabIndex={-1}>
      {unbroken(children)}
    </h1>
  );
}

/** When the element that had the focus is gone: keys and screen readers go on from the heading. */
export const focusPageTitle = (): void =>
  document.querySelector<HTMLElement>('h1[tabindex]')?.focus({ preventScroll: true });
