import { useDeferredValue, useEffect, useState } from 'react';
import { getInput } from '../../data/homeStores/taps.ts';
import { expiry } from '../../data/transport/promiseUtils.ts';

const moments = new Set<object>();

/** The tap that has opened these parts, if any: what they report at once comes while the app still deals with it. */
let opener: Event | undefined;
const noteOpener = (): void => void (opener = getInput());

/** React may give up what it draws, without a word. */
const LONGEST = 1000;

function begin(): () => void {
  const moment = {};
  noteOpener();
  moments.add(moment);
  const end = () => void moments.delete(moment);
  expiry(end, LONGEST);
  return end;
}

/** Then a plug-in's order to set a state is one that nobody gives, unless the app deals with a new tap right now. */
export function isQuietMoment(): boolean {
  const input = getInput();
  return moments.size > 0 && (!input || input === opener);
}

/**
 * Stands before parts that may show old states: as they begin, their fields report these, and plug-ins make orders of the
 * reports. The moment lasts until their effects have run, and what these have drawn anew: a deferred value comes after that.
 */
export function QuietMoment(): null {
  const [end] = useState(begin);
  const isOver = useDeferredValue(true, false);
  useEffect(() => {
    if (isOver) return undefined;
    // On a slow phone a tap may come before the effects: those of the parts run next, and nobody has tapped for them.
    noteOpener();
    return end;
  }, [isOver, end]);
  return null;
}
