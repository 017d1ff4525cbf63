import { log } from '../../log/log.ts';
import type { TokenClaims } from './tokenClaims.ts';

let current: TokenClaims | undefined;
let signOuts = 0;
/** Dropped by the first "app-ready". */
let waiting: (() => void)[] | undefined = [];

// Tests of single modules run without a page.
globalThis.document?.addEventListener(
  'app-ready',
  () => {
    const callbacks = waiting ?? [];
    waiting = undefined;
    for (const callback of callbacks) {
      try {
        callback();
      } catch (error) {
        log.error('Work that waited for the app to be ready failed', error);
      }
    }
  },
  { once: true },
);

/** The tokens of the signed-in user. */
export const Credentials = {
  /** Without claims the holder is emptied. */
  setCredentials(claims?: TokenClaims): void {
    current = claims;
    if (!claims) signOuts++;
  },

  /** Tells one sign-in from the next, also of the same user. A renewed token belongs to the old one. */
  get session(): number {
    return signOuts;
  },

  /** For answers under way: the test fails once the user has signed out, when another one may be signed in. */
  untilSignOut(): () => boolean {
    const { session, accountName } = Credentials;
    return () => Credentials.session === session && Credentials.accountName === accountName;
  },

  /** Runs the callback once the phone is set up: later, or at once. */
  ready(callback: () => void): void {
    if (waiting) waiting.push(callback);
    else callback();
  },

  get permissionHex(): string {
    return current?.permissions || '';
  },
  get serialNumber(): string {
    return current?.serialNumber || '';
  },
  get accountName(): string {
    return current?.accountName || '';
  },
  /** Assigning does nothing, and must not throw either. */
  set accountName(_name: string) {},
  get isExpired(): boolean | undefined {
    return current?.isExpired;
  },
  get lifetime(): number | undefined {
    return current?.lifetime;
  },
  get accessToken(): string | undefined {
    return current?.accessKey;
  },
  get refreshToken(): string | undefined {
    return current?.refreshKey;
  },
};
