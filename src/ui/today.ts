import { useSyncExternalStore } from 'react';
import { currentShcTime, startOfDayAtHome } from '../data/domain/shcTimeHelpers.ts';
import { minute } from '../data/domain/time.ts';

/** Every minute: a phone that sleeps over midnight would miss the moment itself. */
function eachMinute(look: () => void): () => void {
  const timer = setInterval(look, minute);
  return () => clearInterval(timer);
}

/** What changes with time alone, such as the present week. Its component is drawn anew once that has changed. */
export const useTimely = (read: () => number): number => useSyncExternalStore(eachMinute, read);

const startOfToday = (): number => startOfDayAtHome(currentShcTime()).valueOf();

/** When the present day began at home. */
export const useToday = (): number => useTimely(startOfToday);
