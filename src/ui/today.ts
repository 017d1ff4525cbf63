import { useSyncExternalStore } from 'react';
import { dayjs } from '../data/domain/time.ts';

const minute = 60_000;
const startOfToday = (): number => dayjs().startOf('day').valueOf();

/** Every minute: a phone that sleeps over midnight would miss the moment itself. */
function eachMinute(look: () => void): () => void {
  const timer = setInterval(look, minute);
  return () => clearInterval(timer);
}

/** When the present day began. Who asks is drawn anew once another one has. */
export const useToday = (): number => useSyncExternalStore(eachMinute, startOfToday);
