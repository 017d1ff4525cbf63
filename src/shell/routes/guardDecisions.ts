/** What the guards know of the app. */
export interface GuardState {
  loggedIn: boolean;
  online: boolean;
  /** The event stream. */
  connected: boolean;
  /** The pending overlay is on. */
  pending: boolean;
  hasShc: boolean;
  initialized: boolean;
  shcConnected: boolean;
  owner: boolean;
  migrating: boolean;
  migrated: boolean;
}

export type GuardModal = 'userOffline' | 'backendOffline' | 'shcOffline' | 'accessWarning';

export type Outcome =
  | { modal: GuardModal }
  | { overlay: true }
  /** `into` replaces the history entry and shows the pending overlay; `to` adds one and shows nothing. */
  | { into: string }
  | { to: string };

type Test = readonly [applies: (state: GuardState) => boolean, outcome: Outcome];

const signedOut: Test = [(state) => !state.loggedIn, { into: '/auth' }];
const userOffline: Test = [(state) => !state.online, { modal: 'userOffline' }];
const pending: Test = [(state) => state.pending, { overlay: true }];
const notOwner: Test = [(state) => !state.owner, { modal: 'accessWarning' }];

const ofTheUnit: Test[] = [
  signedOut,
  userOffline,
  [(state) => !state.hasShc, { into: '/getStart' }],
  pending,
  [(state) => !state.connected, { modal: 'backendOffline' }],
];

/** The first test that applies decides; when none does, the screen shows. */
const guardTests = {
  shcExclusive: ofTheUnit,
  shcOnline: [
    ...ofTheUnit,
    [(state) => !state.initialized, { to: '/loading' }],
    [(state) => !state.shcConnected, { modal: 'shcOffline' }],
  ],
  userExclusive: [
    signedOut,
    userOffline,
    pending,
    [(state) => state.hasShc && !state.connected, { modal: 'backendOffline' }],
  ],
  ftuExclusive: [signedOut, userOffline, [(state) => state.hasShc, { into: '/home' }], pending],
  onlineExclusive: [userOffline],
  guestExclusive: [[(state) => state.loggedIn, { into: '/home' }], userOffline],
  migrationExclusive: [signedOut, notOwner, [(state) => !state.migrating, { into: '/home' }], userOffline],
  migratedExclusive: [signedOut, notOwner, [(state) => !state.migrated, { into: '/home' }], userOffline],
} satisfies Record<string, Test[]>;

export type GuardName = keyof typeof guardTests;

export const decide = (guard: GuardName, state: GuardState): Outcome | undefined =>
  (guardTests[guard] as Test[]).find(([applies]) => applies(state))?.[1];
