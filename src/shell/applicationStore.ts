import { staticConfig } from '../config/staticConfig.ts';
import { noteSignIn } from '../data/domain/accountSlot.ts';
import { getShcUtcOffsetAsMinutes } from '../data/domain/shcDeviceHelpers.ts';
import { isShcOwner } from '../data/domain/users.ts';
import { closeConnection, isConnectionOpen, openWithoutWait } from '../data/events/webSocketConnection.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions, socketActions, systemActions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { getControllerStatus } from '../data/transport/homeOperations.ts';
import { cancelQueue, withoutQueue, withQueue } from '../data/transport/offlineQueue.ts';
import { idle, timeout } from '../data/transport/promiseUtils.ts';
import { askOnce } from '../data/transport/requestLayer.ts';
import { type LoginToken, TokenClaims } from '../data/transport/tokenClaims.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { AppInit } from '../load/appInit.ts';
import { readUnread } from '../load/catchUp.ts';
import { readPart } from '../load/homeParts.ts';
import { withdrawStatesQuestion } from '../load/missingStates.ts';
import { log } from '../log/log.ts';
import { isIOS, isLandscapeMode, isLargeScreen } from '../signIn/environmentChecks.ts';
import { closeInAppBrowser } from '../signIn/inAppBrowserFlows.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { abandonTokenRefresh } from '../signIn/tokenRefresh.ts';
import { loadUser, logout, readRightsAnew } from '../signIn/userHelpers.ts';
import { languageService } from '../text/languageService.ts';

export interface ApplicationState {
  language: string;
  /** The central unit's offset from UTC, in minutes. */
  utcOffset: number;
  credentials: LoginToken | undefined;
  /** Of the central unit. Empty: the account has none. */
  serialNumber: string | undefined;
  currentVersion: string;
  /** The account name in lower case. */
  currentUser: string | undefined;
  loggedIn: boolean;
  online: boolean;
  /** The home is loaded. */
  initialized: boolean;
  /** Not paused, be it by the phone or by a network loss. */
  active: boolean;
  inBackground: boolean;
  /** The event stream. */
  connected: boolean;
  landscape: boolean;
  /** Wide enough for the side menu to stand open always. */
  largeScreen: boolean;
  showMenu: boolean;
  /** The overlay over the whole app. */
  pending: { active?: boolean; text?: string; isForPlugin?: boolean };
  statesLoaded: boolean;
  pageTransition: any;
}

const settleTime = 500;
const onlinePollTime = 5000;
const questionPause = 15_000;

const isOnline = (): boolean => navigator.onLine;

/** For a load that may not begin: it has logged the reason itself. */
const refused = (): void => {};

function initialState(): ApplicationState {
  const { version } = staticConfig.constants;
  languageService.setLanguage(languageService.getCurrentLanguage());
  entityCache.appVersion.setDefault(version);
  return {
    language: languageService.getCurrentLanguage(),
    utcOffset: getShcUtcOffsetAsMinutes(),
    credentials: undefined,
    serialNumber: undefined,
    currentVersion: version,
    currentUser: undefined,
    loggedIn: false,
    online: isOnline(),
    initialized: false,
    active: true,
    inBackground: false,
    connected: true,
    landscape: isLandscapeMode(),
    largeScreen: isLargeScreen(),
    showMenu: false,
    pending: {},
    statesLoaded: false,
    pageTransition: undefined,
  };
}

/** Who is signed in, and whether the app is online, loaded, active or in the background. */
export class ApplicationStore extends Store<ApplicationState> {
  #appInit = new AppInit();
  /** When the app was last active. A pause that cuts off a resume leaves it, so that a long absence still counts as one. */
  #pauseStart: number | undefined;
  #onlinePoll: ReturnType<typeof setInterval> | undefined;
  #nextQuestion: ReturnType<typeof setTimeout> | undefined;
  #isAsking = false;
  #signingOut = false;
  /** The central unit is being reset: the overlay that says so stays over a pause. */
  #leavesUnit = false;

  constructor() {
    super(initialState, actions, socketActions, systemActions);
    this.#watchForNetwork();
  }

  override reset(): void {
    cancelQueue();
    abandonTokenRefresh();
    Credentials.setCredentials();
    entityCache.credentials.clear();
    this.#pauseStart = undefined;
    this.#leavesUnit = false;
    this.#isAsking = false;
    this.#abandonLoad();
    super.reset();
    this.#watchForNetwork();
  }

  getUtcOffset(): number {
    return this.state.utcOffset;
  }

  // Sign-in and sign-out

  /** Also runs at every token refresh. */
  onLogin(credentials: LoginToken): void {
    const claims = new TokenClaims(credentials);
    const currentUser = claims.accountName.toLowerCase();
    const { serialNumber } = claims;
    const isSameHome = currentUser === this.state.currentUser && serialNumber === this.state.serialNumber;
    const rights = Credentials.permissionHex;
    Credentials.setCredentials(claims);
    entityCache.credentials.set(credentials);
    this.setState({
      credentials,
      connected: true,
      serialNumber,
      currentUser,
      loggedIn: true,
      initialized: this.state.initialized && isSameHome,
    });
    entityCache.appVersion.setDefault(staticConfig.constants.version);
    const isDifferent = noteSignIn(claims);
    // Once set it holds until a load has completed.
    if (isDifferent || this.state.initialized) this.#appInit.setIsDifferentUser(isDifferent);
    if (rights !== Credentials.permissionHex && this.state.initialized) void readRightsAnew();
  }

  /** The requests of a sign-out may be refused, and a refusal asks for a sign-out again: there is one at a time. */
  onLogout(): void {
    if (this.#signingOut) return;
    this.#signingOut = true;
    // Its page belongs to the account that signs out.
    if (this.state.loggedIn) closeInAppBrowser();
    void this.#signOut().finally(() => {
      this.#signingOut = false;
    });
  }

  async #signOut(): Promise<void> {
    this.#abandonLoad();
    this.setState({ pending: { active: true } });
    // The capabilities take a while, and the app may be closed meanwhile. Their requests use the token in memory.
    entityCache.credentials.clear();
    closeConnection('Logout');
    // While offline it holds requests back, those of the capabilities too, and the sign-out would wait for them.
    cancelQueue();
    const signOffs = Object.values(platformAdapter.capabilities).map(async (capability) =>
      capability.logout(),
    );
    const limit = timeout(() => {}, staticConfig.generalStatic.SHORT_TIMEOUT);
    await Promise.race([Promise.allSettled(signOffs), limit.promise]);
    limit.cancel();
    // A token renewed for their requests has opened the stream again: the next account would listen on it.
    closeConnection('Logout');
    logout();
  }

  // Loading the home. Not during a sign-out, when timers may still ask for it: the home would show again.

  onInitialize(force = false): void {
    if (this.#signingOut) return;
    const { loggedIn, initialized } = this.state;
    if ((force || entityCache.user.get() || loggedIn) && !initialized) {
      this.#freshAppInit().initializeAppData().catch(refused);
    }
  }

  onReinitialize(): void {
    if (this.#signingOut) return;
    this.#freshAppInit().reinitializeAppData(true).catch(refused);
  }

  onInitialized(): void {
    // The answer of a load that began before the sign-out.
    if (!this.state.loggedIn) return;
    this.#markActive();
    this.setState({ initialized: true });
    const current = this.untilReset();
    // The home is drawn first.
    void idle().then(() => current() && !this.#signingOut && this.#signOn());
  }

  #signOn(): void {
    for (const capability of Object.values(platformAdapter.capabilities)) {
      capability.login().catch((error: unknown) => log.warn('A capability could not sign in', error));
    }
    loadUser().catch((error: unknown) => log.warn('The user could not be loaded', error));
  }

  onDeinitialize(): void {
    this.setState({ initialized: false });
  }

  onStatesLoaded(statesLoaded = true): void {
    this.setState({ statesLoaded });
  }

  onUpdateShcData(onSuccess?: () => void, onFailure?: (error?: any) => void): void {
    if (this.#signingOut) return;
    void this.#freshAppInit()
      .updateShcData()
      .then(
        () => onSuccess?.(),
        (error) => onFailure?.(error),
      );
  }

  /** A flow that runs is stopped, and its object with it. */
  #freshAppInit(): AppInit {
    if (this.#appInit.isInitStarted()) {
      const { isDifferentUser } = this.#appInit;
      this.#replaceAppInit('New (re)init flow will start, cancelling the old one.');
      this.#appInit.setIsDifferentUser(isDifferentUser);
    }
    return this.#appInit;
  }

  #abandonLoad(): void {
    this.#replaceAppInit('Logout');
  }

  #replaceAppInit(reason: string): void {
    this.#appInit.stopInit(reason);
    this.#appInit = new AppInit();
  }

  // Network and event stream

  onConnected(): void {
    if (!this.state.online) {
      this.setState({ connected: true });
      // `onAppConnected` also sends the requests that were held back.
      systemActions.appConnected();
    } else if (!this.state.connected) {
      this.#stopOnlinePoll();
      this.setState({ connected: true });
      setTimeout(() => this.#repeatFailedLoad(), settleTime);
    }
  }

  /** For other pages than "/loading", which does so itself: their question whether to try again would stay. */
  #repeatFailedLoad(): void {
    if (this.state.initialized || !this.#appInit.initFailed) return;
    const isAsking = getStore('takeOver').state.takeovers.some(({ id }) => id === 'LoginError');
    if (isAsking) this.onInitialize();
  }

  /** It counts as lost after three attempts. Until then there may be an alarm. */
  onOverdue(): void {
    if (this.state.connected && this.state.initialized) void readPart('messages');
  }

  onDisconnected(): void {
    if (this.state.connected) this.setState({ connected: false });
    void this.#askBackEnd();
  }

  /**
   * The event stream doesn't tell why it was refused. Any other request does: an expired token is then renewed. Some networks
   * let no stream through at all, and there may be an alarm. `failures`: of the questions before this one.
   */
  async #askBackEnd(failures = 0, isHeard = false): Promise<void> {
    clearTimeout(this.#nextQuestion);
    const { inBackground, initialized, online, serialNumber } = this.state;
    if (isConnectionOpen() || inBackground || !online || !serialNumber) return;
    if (this.#signingOut || this.#isAsking) return;
    this.#isAsking = true;
    const begun = Date.now();
    const isAnswered = await (initialized
      ? readPart('messages', failures)
      : askOnce(getControllerStatus).then(
          () => true,
          () => false,
        ));
    this.#isAsking = false;
    if (isAnswered && !isHeard && initialized) readUnread();
    // An outage is over. A single failure is none: where no stream gets through, its waits would begin anew for ever.
    if (isAnswered && failures > 1) openWithoutWait();
    // After an outage all phones would come back in the same moment.
    const pause = questionPause * (0.75 + Math.random() / 2);
    this.#nextQuestion = setTimeout(
      () => void this.#askBackEnd(isAnswered ? 0 : failures + 1, isHeard || isAnswered),
      begun + pause - Date.now(),
    );
  }

  onAppDisconnected(): void {
    if (!this.state.online) return;
    this.setState({ online: false });
    this.#watchForNetwork();
    // What has failed is repeated with the network. "OK" would sign out a user who cannot sign in again.
    actions.deleteTakeOver('LoginError');
    withdrawStatesQuestion();
    withQueue();
    systemActions.pause();
  }

  onAppConnected(): void {
    setTimeout(() => {
      if (this.state.online) return;
      this.setState({ online: true });
      this.#stopOnlinePoll();
      withoutQueue();
      systemActions.resume();
    }, settleTime);
  }

  /** An app that was started offline gets no "online" event: so it looks from time to time. */
  #watchForNetwork(): void {
    this.#stopOnlinePoll();
    if (this.state.online) return;
    this.#onlinePoll = setInterval(() => {
      if (!isOnline()) return;
      log.info('App back online [navigator.onLine = true]');
      systemActions.appConnected();
    }, onlinePollTime);
  }

  #stopOnlinePoll(): void {
    clearInterval(this.#onlinePoll);
    this.#onlinePoll = undefined;
  }

  // Pause and resume

  onPause(inBackground?: boolean): void {
    this.#logAppAction('Pause');
    const background = inBackground === undefined ? {} : { inBackground };
    if (!this.state.active) {
      if (inBackground !== undefined) this.setState(background);
      return;
    }
    if (inBackground) this.setState({ pending: { active: true } });
    this.#pauseStart = Date.now();
    closeConnection('Mobile app put in background');
    this.setState({ active: false, connected: true, ...background });
  }

  onResume(inBackground?: boolean): void {
    this.#logAppAction('Resume');
    // The home would show again and could be operated.
    if (this.#signingOut) return;
    if (inBackground !== undefined) this.setState({ inBackground });
    if (this.state.online !== isOnline()) {
      log.warn(`Resuming but states differ [onLine: ${isOnline()}]`);
      if (this.state.online) systemActions.appDisconnected();
      else systemActions.appConnected();
    } else if (this.state.loggedIn) {
      this.setState({ pending: { active: true } });
      this.#resume().catch(refused);
    } else {
      // Before the secure values are read nobody is signed in yet.
      Credentials.ready(() => void this.#resumeSignedOut());
    }
  }

  /** The key store may not have answered at the start, such as while the phone was locked: it is asked once more. */
  async #resumeSignedOut(): Promise<void> {
    this.#markActive();
    this.setState({ pending: {} });
    const { credentials } = entityCache;
    if (credentials.get()) return;
    try {
      await credentials.load();
    } catch (error) {
      log.warn('The stored sign-in cannot be read', error);
    }
    if (this.state.loggedIn || !credentials.get()) return;
    closeInAppBrowser();
    NavigationHistoryCache.goInto('/auth');
  }

  async #resume(): Promise<void> {
    if (!this.state.serialNumber) {
      this.setState({ pending: {} });
      return;
    }
    const { initialized, statesLoaded } = this.state;
    const mustLoad =
      (this.#pauseStart !== undefined &&
        Date.now() - this.#pauseStart > staticConfig.generalStatic.APP_MAX_IDLE_TIME) ||
      // The last load was cut off or has failed, and what it was to bring is still missing.
      (initialized && (!statesLoaded || this.#appInit.isInitStarted() || this.#appInit.initFailed));
    const appInit = this.#freshAppInit();
    await appInit.reinitializeAppData(mustLoad);
    // After a full load `onInitialized` does this.
    if (mustLoad || appInit !== this.#appInit) return;
    this.#markActive();
    this.setState({ pending: this.#leavesUnit ? { active: true } : {} });
    if (!isShcOwner()) void readRightsAnew();
  }

  #markActive(): void {
    this.setState({ active: true, connected: true });
  }

  #logAppAction(name: 'Pause' | 'Resume'): void {
    const { active, inBackground, online, loggedIn, initialized, connected, pending, pageTransition } =
      this.state;
    log.info(`App action: ${name}.`, {
      active,
      inBackground,
      online,
      navOnLine: isOnline(),
      loggedIn,
      initialized,
      connected,
      pending,
      pageTransition,
    });
  }

  // Language, time and screen

  onSetLanguage(code: string): void {
    languageService.setLanguage(code);
    this.setState({ language: languageService.getCurrentLanguage() });
  }

  onSetUtcOffset(utcOffset: number): void {
    entityCache.utcOffset.set(utcOffset);
    this.setState({ utcOffset });
  }

  onResetShc(): void {
    this.#leavesUnit = true;
  }

  onChangePendingState(active: boolean, text?: string, isForPlugin?: boolean): void {
    this.#leavesUnit &&= active;
    if (active) this.setState({ pending: { active, text, isForPlugin } });
    else if (this.state.pending.active) this.setState({ pending: {} });
  }

  onChangePageTransitionState(pageTransition?: any): void {
    if (pageTransition || this.state.pageTransition) this.setState({ pageTransition });
  }

  onShowMenu(): void {
    if (this.state.largeScreen || this.state.showMenu) return;
    // The web view there keeps the page's scroll movement going under the menu.
    if (isIOS()) window.scrollBy(0, -1);
    this.setState({ showMenu: true });
  }

  onHideMenu(): void {
    if (!this.state.largeScreen && this.state.showMenu) this.setState({ showMenu: false });
  }

  onOrientationChanged(): void {
    const landscape = isLandscapeMode();
    if (landscape !== this.state.landscape) this.setState({ landscape });
  }

  onSizeChanged(): void {
    const largeScreen = isLargeScreen();
    if (largeScreen !== this.state.largeScreen) {
      this.setState({ largeScreen, ...(largeScreen ? { showMenu: false } : {}) });
    }
  }
}
