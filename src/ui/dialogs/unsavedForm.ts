import { useEffect } from 'react';

let formsInView = 0;

/** A form has something unsaved: one in view, or one that was left for a choice. Those of the set-up keep it when left. */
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
