import { useEffect } from 'react';

let formsInView = 0;

/** A form in view has something unsaved. One that was left for a choice, or during the set-up, keeps it. */
export const hasUnsavedForm = (): boolean => formsInView > 0;

/** Stands in a form while it has something unsaved. */
export function UnsavedForm(): null {
  useEffect(() => {
    formsInView++;
    return () => {
      formsInView--;
    };
  }, []);
  return null;
}
