import type { ComponentType, ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { ShcOfflineModal } from '../../ui/dialogs/shcOfflineModal.tsx';
import { PendingAnimation } from '../../ui/pages/pendingAnimation.tsx';
import { RestingPage } from '../../ui/pages/restingPage.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { followingHome } from '../../ui/useHome.tsx';
import { UserOfflineModal } from '../frame/userOfflineModal.tsx';
import {
  type GuardModal,
  type GuardName,
  type GuardState,
  type Outcome,
  type Right,
  decide,
} from './guardDecisions.ts';
import { AccessWarningModal, BackendOfflineModal } from './guardModals.tsx';
import { MissingRightPage } from './missingRightPage.tsx';
import type { Guard, Screen, ScreenProps } from './routeTable.ts';

const modals: Record<GuardModal, ComponentType> = {
  userOffline: UserOfflineModal,
  backendOffline: BackendOfflineModal,
  shcOffline: ShcOfflineModal,
  accessWarning: AccessWarningModal,
};

/** Takes the place of the screen for a while. */
const noticeOf = (outcome: Outcome): ReactNode => {
  if (!('modal' in outcome)) return <PendingAnimation show overlay />;
  const Modal = modals[outcome.modal];
  return <Modal />;
};

/** These lead away from the screen for good. Behind all others it rests. */
const endsScreen = (outcome: Outcome): boolean =>
  !('overlay' in outcome || ('modal' in outcome && outcome.modal !== 'accessWarning'));

const ofTheUnit = ['loggedIn', 'online', 'connected', 'pending', 'hasShc'] as const;
const ofMigration = ['loggedIn', 'online', 'owner'] as const;

/** The fields whose change makes a guard decide anew. */
const followed: Record<GuardName, readonly (keyof GuardState)[]> = {
  shcExclusive: ofTheUnit,
  shcOnline: [...ofTheUnit, 'initialized', 'shcConnected'],
  // A new unit alone does not redraw: the screens of the first set-up stay until their own next step.
  userExclusive: ['loggedIn', 'online', 'connected', 'pending'],
  ftuExclusive: ofTheUnit,
  onlineExclusive: ['online'],
  guestExclusive: ['loggedIn', 'online'],
  migrationExclusive: [...ofMigration, 'migrating'],
  migratedExclusive: [...ofMigration, 'migrated'],
  rightExclusive: ['loggedIn'],
};
const ofRights = ['owner', 'friend', 'knowsRights'] as const;

const isLoading = (path: string) => path === '/loading' || path.startsWith('/loading/');

/**
 * Where the user wanted to be. The secure store opens with "app-ready" and not before. Without a sign-in in it nobody
 * comes back there: the page may be that of an account that was just deleted.
 */
function rememberPage(): void {
  const { pathname, search } = NavigationHistoryCache.getHistoryObj().location;
  if (isLoading(pathname)) return;
  Credentials.ready(() => {
    if (entityCache.credentials.get()) entityCache.pageLeftMemory.set(pathname + search);
  });
}

type GuardPageState = GuardState & { pendingRounds: number; isForPlugin?: boolean };

function guard(name: GuardName): Guard {
  return (Guarded: Screen, needs?: Right) => {
    const Page = followingHome(Guarded);
    return class RouteGuard extends StoreConnectedPage<ScreenProps, GuardPageState> {
      #redirect: Outcome | undefined;

      constructor(props: ScreenProps) {
        super(props);
        const hasChanged = (next: Partial<GuardState>, current: Partial<GuardState>) =>
          [...followed[name], ...(needs ? ofRights : [])].some((field) => next[field] !== current[field]);

        // The screen rests under the pending overlay, also when on and off come in one drawing: a data load that was cut
        // off starts again only so.
        let pendingRounds = 0;
        let wasPending = false;
        this.connect(
          'application',
          ({ loggedIn, online, connected, initialized, pending, serialNumber }) => {
            const isPending = pending?.active === true;
            if (isPending && !wasPending) pendingRounds += 1;
            wasPending = isPending;
            return {
              loggedIn,
              online,
              connected,
              initialized,
              pending: isPending,
              hasShc: Boolean(serialNumber),
              pendingRounds,
              isForPlugin: pending?.isForPlugin,
            };
          },
          hasChanged,
        );
        this.connect(
          'shc',
          ({ connected, migration, settings }) => ({
            shcConnected: connected,
            migrating: Boolean(migration),
            migrated: settings?.configState === staticConfig.generalStatic.SHC_CONFIG.MIGRATED,
          }),
          hasChanged,
        );

        this.connect(
          'user',
          ({ owner, friend, relationships }) => ({
            owner,
            friend,
            // A stored relationship may be that of a former guest: the token knows the owner earlier.
            knowsRights:
              relationships.length > 0 && Credentials.permissionHex !== staticConfig.generalStatic.fullOwner,
          }),
          hasChanged,
        );
      }

      override componentDidMount(): void {
        super.componentDidMount();
        this.#follow();
      }

      override componentDidUpdate(): void {
        this.#follow();
      }

      /** Once for each decision: the guard is drawn again while the redirect is on its way. */
      #follow(): void {
        const outcome = decide(name, this.state, needs);
        if (outcome === this.#redirect) return;
        this.#redirect = outcome;
        if (!outcome) return;
        if ('to' in outcome) this.goTo(outcome.to);
        if ('into' in outcome) {
          if (outcome.into === '/auth') rememberPage();
          this.goInto(outcome.into);
        }
      }

      override render() {
        const outcome = decide(name, this.state, needs);
        if (outcome && 'to' in outcome) return null;
        if (outcome && 'lacks' in outcome) return <MissingRightPage right={outcome.lacks} />;
        if (outcome && endsScreen(outcome)) return noticeOf(outcome);
        return (
          <RestingPage
            path={this.props.location.pathname}
            instead={outcome && noticeOf(outcome)}
            round={this.state.pendingRounds}
            isForPlugin={this.state.isForPlugin}
          >
            <Page {...this.props} />
          </RestingPage>
        );
      }
    };
  };
}

export const shcExclusive = guard('shcExclusive');
export const shcOnline = guard('shcOnline');
export const userExclusive = guard('userExclusive');
export const ftuExclusive = guard('ftuExclusive');
export const onlineExclusive = guard('onlineExclusive');
export const guestExclusive = guard('guestExclusive');
export const migrationExclusive = guard('migrationExclusive');
export const migratedExclusive = guard('migratedExclusive');
/** For routes that have no other guard. */
export const rightExclusive = guard('rightExclusive');
