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
  /** A guest who may configure. */
  friend: boolean;
  /** False until the home is loaded, and without a central unit. */
  knowsRights: boolean;
  migrating: boolean;
  migrated: boolean;
}

export type GuardModal = 'userOffline' | 'backendOffline' | 'shcOffline' | 'accessWarning';

/** "configure": the owner has it, and guests to whom the owner gave it. */
export type Right = 'configure' | 'owner';

export type Outcome =
  | { modal: GuardModal }
  /** Tells what right is missing. */
  | { lacks: Right }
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
  rightExclusive: [signedOut],
} satisfies Record<string, Test[]>;

export type GuardName = keyof typeof guardTests;

const withoutHome: Test = [({ hasShc }) => !hasShc, { into: '/getStart' }];

/** Rights that are not known yet count as given: the back end has the last word. */
const rightTests: Record<Right, Test[]> = {
  configure: [
    withoutHome,
    [({ knowsRights, owner, friend }) => knowsRights && !owner && !friend, { lacks: 'configure' }],
  ],
  owner: [withoutHome, [({ knowsRights, owner }) => knowsRights && !owner, { lacks: 'owner' }]],
};

export function decide(guard: GuardName, state: GuardState, needs?: Right): Outcome | undefined {
  const tests: Test[] = [...guardTests[guard], ...(needs ? rightTests[needs] : [])];
  return tests.find(([applies]) => applies(state))?.[1];
}
