import { useDeferredValue, useEffect, useState } from 'react';
import { expiry } from '../../data/transport/promiseUtils.ts';

const moments = new Set<object>();

/** React may give up what it draws, without a word. */
const LONGEST = 1000;

function begin(): () => void {
  const moment = {};
  moments.add(moment);
  const end = () => void moments.delete(moment);
  expiry(end, LONGEST);
  return end;
}

/** Then a plug-in's order to set a state is one that nobody gives: no finger is that fast. */
export const isQuietMoment = (): boolean => moments.size > 0;

let isEchoing = false;

/** Whether a field tells its owner right now what the owner has given it. */
export const isEcho = (): boolean => isEchoing;

export function echo(tell: () => void): void {
  isEchoing = true;
  try {
    tell();
  } finally {
    isEchoing = false;
  }
}

/**
 * Stands before parts that may show old states: as they begin, their fields report these, and plug-ins make orders of the
 * reports. The moment lasts until their effects have run, and what these have drawn anew: a deferred value comes after that.
 */
export function QuietMoment(): null {
  const [end] = useState(begin);
  const isOver = useDeferredValue(true, false);
  useEffect(() => (isOver ? undefined : end), [isOver, end]);
  return null;
}
