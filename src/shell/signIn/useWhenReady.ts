import { useEffect } from 'react';
import { entityCache } from '../../data/storage/entityCache.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';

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

/**
 * For screens to sign in on: a user who is signed in already is led home. A link can start the app on such a screen
 * before the guards know of the stored sign-in.
 */
export function useWhenNobodyIsSignedIn(enter: () => void = () => {}): void {
  useWhenReady(() => {
    if (entityCache.credentials.get()) NavigationHistoryCache.goInto('/');
    else enter();
  });
}
