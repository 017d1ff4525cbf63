import { systemActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { fromBase64 } from '../../text/base64Text.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ShcOfflineModal } from '../../ui/dialogs/shcOfflineModal.tsx';
import { PendingAnimation } from '../../ui/pages/pendingAnimation.tsx';
import { ifChanged, StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import type { ScreenProps } from '../routes/routeTable.ts';

interface LoadingState {
  initialized: boolean;
  error: boolean;
  offline: boolean;
  progressValue: number;
}

function pageToOpen(redirect: string | undefined): string | undefined {
  const path = redirect && fromBase64(redirect);
  return path?.startsWith('/') ? path : undefined;
}

function enter(page = '/home'): void {
  // A link from outside may have named it, however much was tapped while the home was loaded.
  NavigationHistoryCache.getHistoryObj().hasUserTapped = false;
  // The page's back button needs an entry before it in the history.
  const needsHome = page !== '/home' && NavigationHistoryCache.currentIndex === 0;
  NavigationHistoryCache.goInto(needsHome ? '/home' : page);
  if (needsHome) NavigationHistoryCache.goTo(page);
}

/** Loads the home, then opens the page that was asked for. */
export class LoadingPage extends StoreConnectedPage<ScreenProps, LoadingState> {
  constructor(props: ScreenProps) {
    super(props);
    this.connect('application', ({ initialized }) => ({ initialized }), ifChanged);
    this.connect('appInitialization', ({ error, offline, progressValue }) => ({
      error,
      offline,
      progressValue,
    }));
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (this.state.initialized) this.#leave();
    // Not in the constructor: the stores publish at once, and would redraw the shell while this page is being drawn.
    if (getStore('shc').state.migration) systemActions.reinitialize();
    else systemActions.initialize(true);
  }

  override componentDidUpdate(_: ScreenProps, before: LoadingState): void {
    if (this.state.initialized && !before.initialized) this.#leave();
  }

  /** After the current call, when every store has heard that the home is loaded. */
  #leave(): void {
    const page = pageToOpen(this.props.params.redirect);
    // Else the history could hold the home screen twice in a row.
    if (!page) NavigationHistoryCache.clear();
    setTimeout(() => enter(page), 0);
  }

  override render() {
    const { initialized, error, offline, progressValue } = this.state;
    if (initialized) return null;
    if (error && offline) return <ShcOfflineModal />;
    return (
      <PendingAnimation
        show
        overlay
        text={coreLocalise('LoadingHomeTag')}
        progressValue={progressValue}
        progressThickness={8}
      />
    );
  }
}
