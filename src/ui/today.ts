import { useSyncExternalStore } from 'react';
import { currentShcTime, startOfDayAtHome } from '../data/domain/shcTimeHelpers.ts';

const minute = 60_000;
const startOfToday = (): number => startOfDayAtHome(currentShcTime()).valueOf();

/** Every minute: a phone that sleeps over midnight would miss the moment itself. */
function eachMinute(look: () => void): () => void {
  const timer = setInterval(look, minute);
  return () => clearInterval(timer);
}

/** When the present day began at home. Who asks is drawn anew once another one has. */
export const useToday = (): number => useSyncExternalStore(eachMinute, startOfToday);
