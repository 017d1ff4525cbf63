import { useEffect } from 'react';
import { Credentials } from '../../data/transport/credentials.ts';

/** Runs once when the phone's secure values can be read, unless the screen has gone by then. */
export function useWhenReady(enter: () => void): void {
  useEffect(() => {
    let isShown = true;
    Credentials.ready(() => {
      if (isShown) enter();
    });
    return () => {
      isShown = false;
    };
    // oxlint-disable-next-line react-hooks/exhaustive-deps
  }, []);
}
