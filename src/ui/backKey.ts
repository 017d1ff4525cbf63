import { useEffect, useRef } from 'react';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';

/** While it is drawn, the phone's back key does this in place of leaving the page. Of several the last one counts. */
export function BackKey({ onPress }: { onPress: () => void }) {
  const press = useRef(onPress);
  useEffect(() => {
    press.current = onPress;
  });
  useEffect(() => NavigationHistoryCache.getHistoryObj().holdBack(() => press.current()), []);
  return null;
}
