/*
 * Makes the record for a full-screen notice out of no more than its id. The catalogue holds an
 * entry for each known id, with text tags, the key of an icon and what the buttons do; `getModal`
 * looks the entry up, translates it and hands out a record in which the actions are still
 * functions, run when a button is pressed. The keys of the catalogue are also merged into the
 * types of records/takeOver.ts, so adding an entry here makes its name known there.
 */
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { isShcOwner } from '../../data/domain/users.ts';
import { actions, systemActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { TakeOver, TakeOverName } from '../../records/takeOver.ts';
import { platformAdapter } from '../../signIn/platformAdapter.ts';
import { renewToken } from '../../signIn/signInEnd.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';

/**
 * An entry with neither `confirm` nor `reject` gives a notice without buttons, such as
 * `HeavyLoad`, which stays until something else deletes it.
 */
interface Entry {
  icon: keyof typeof staticConfig.generalStatic.System;
  title: TextTag;
  message: TextTag;
  errorCode?: keyof typeof staticConfig.errorCodes;
  /** Where the record is queued under another name. */
  id?: () => string;
  /**
   * Without an action the record has a button title but no `confirmAction`.
   */
  confirm?: [tag: TextTag, action?: () => void];
  reject?: [tag: TextTag, action: () => void];
}

/**
 * Wrapped in a function so that `actions.logout` is looked up at the press, and gets no arguments
 * from it.
 */
const signOut = () => actions.logout();

/** Before the first data load has ended only `initialize` starts one, afterwards only `reinitialize`. */
function loadAgain(): void {
  // Either action would do nothing in the other state, so the choice is made at the press and not
  // when the notice is made.
  if (getStore('application').state.initialized) systemActions.reinitialize();
  else systemActions.initialize(true);
}

/** A new token no longer names the home, and the guards lead to what an account without one can do. */
async function leaveLostHome(): Promise<void> {
  const outcome = await renewToken();
  // Only a refusal signs out. After any other outcome the notice is deleted and the way goes on.
  if (outcome === 'refused') return actions.logout();
  // Requests that were still under way with the former token may have put the notice up again.
  actions.deleteTakeOver(String(staticConfig.errorCodes.invalidTokenRequest));
  // Read after the renewal has ended, so that its result decides. Without a serial number there is
  // no home to load.
  if (Credentials.serialNumber) loadAgain();
}

function backToLanding(): void {
  NavigationHistoryCache.goTo('/landingScreenWizard');
  actions.logout();
}

/**
 * For an order that failed: a single button that does no more than close the notice. The title can
 * be replaced where the outcome is uncertain.
 */
const notDone = (message: TextTag, title: TextTag = 'RegistrationErrorTitle'): Entry => ({
  icon: 'OverlayError',
  title,
  message,
  confirm: ['OkTag'],
});

/**
 * The owner can start the update from here. Everybody else gets the entry below, with another text
 * and signing out as the only button.
 */
const updateByOwner: Entry = {
  icon: 'OverlayError',
  title: 'NotificationTitleShcMandatoryUpdate',
  message: 'NotificationBodyShcMandatoryUpdate',
  confirm: ['UpdateShcButtonTag', () => actions.shcUpdateTriggered()],
  reject: ['LogoutButtonTag', signOut],
};

const updateByOthers: Entry = {
  icon: 'OverlayError',
  title: 'NotificationTitleShcMandatoryUpdate',
  message: 'NotificationBodyShcMandatoryUpdateFriend',
  confirm: ['LogoutButtonTag', signOut],
};

/**
 * `satisfies` checks each entry but keeps the exact keys, from which the type below is taken.
 * Declared as a plain record, it would accept any string as a name.
 */
const catalogue = {
  SaveConfigError: {
    icon: 'Error',
    title: 'SaveDeviceErrorTitleTag',
    message: 'SaveDeviceErrorBodyTag',
    confirm: ['OkTag'],
    errorCode: 'invalidParameter',
  },
  DeviceCommunicationError: {
    icon: 'ConnectionFailed',
    title: 'CommunicationFailedDesc',
    message: 'CommunicationFailedMessage',
    confirm: ['ConnectButtonCaption'],
    errorCode: 'communicationFailed',
  },
  SessionNotFound: {
    icon: 'ConnectionFailed',
    title: 'SessionNotFoundModalTitle',
    message: 'SessionNotFoundModalBody',
    confirm: ['OkTag', signOut],
    errorCode: 'sessionNotFound',
  },
  InvalidTokenRequest: {
    // The same string that `leaveLostHome` deletes by. If one of the two changed alone, the notice
    // would not be found there.
    id: () => String(staticConfig.errorCodes.invalidTokenRequest),
    icon: 'ConnectionFailed',
    title: 'ForbiddenWarning',
    message: 'ForbiddenWarningMessage',
    confirm: ['OkTag', () => void leaveLostHome()],
    errorCode: 'invalidTokenRequest',
  },
  LoginError: {
    icon: 'OverlayError',
    title: 'LoginErrorModalTitle',
    message: 'LoginErrorModalBody',
    confirm: ['RetryingText', loadAgain],
    reject: ['OkTag', backToLanding],
  },
  ChangeNotMade: notDone('ChangeNotMadeBody'),
  UnitNotLeft: notDone('UnitNotLeftBody'),
  HomeSetupNotSaved: notDone('HomeSetupNotSavedBody'),
  RuleNotDeleted: notDone('RuleNotDeletedBody'),
  DeviceNotSwitched: notDone('DeviceNotSwitchedBody'),
  RuleNotSwitched: notDone('RuleNotSwitchedBody'),
  // The answer may be all that was lost.
  RuleNotStarted: notDone('RuleNotStartedBody', 'RuleNotStartedTitle'),
  DeviceNotConfirmed: notDone('DeviceNotConfirmedBody', 'DeviceNotConfirmedTitle'),
  ConfigureRightMissing: {
    icon: 'Lock',
    title: 'MissingConfigureRightTitle',
    message: 'MissingConfigureRightBody',
    confirm: ['OkTag'],
  },
  RestartRefused: notDone('RestartRefusedBody'),
  UpdateRefused: notDone('UpdateRefusedBody'),
  ApplicationOutdated: {
    icon: 'OverlayError',
    title: 'NotificationActionShcMandatoryUpdate',
    message: 'NotificationBodySoftwareMandatoryUpdate',
    confirm: ['UpdateAppButtonTag', () => platformAdapter.redirectTo.appStore()],
    reject: ['LogoutButtonTag', signOut],
  },
  VersionMismatch: {
    icon: 'OverlayError',
    title: 'AccessWarningTitle',
    message: 'AccessWarningBody',
    confirm: ['OkTag', signOut],
  },
  PrivateMode: {
    icon: 'OverlayError',
    title: 'PrivateModeErrorTitleTag',
    message: 'PrivateModeErrorBodyTag',
  },
  HeavyLoad: {
    icon: 'OverlayError',
    title: 'BackendCommunicationTag',
    message: 'BackendOfflineDescription',
  },
  // A getter, so that ownership is looked up each time a notice is made. A plain property would
  // settle it once, as this module loads.
  get ShcOutdated() {
    return isShcOwner() ? updateByOwner : updateByOthers;
  },
} satisfies Record<string, Entry>;

type Catalogue = typeof catalogue;

declare module '../../records/takeOver.ts' {
  interface NamedTakeOvers extends Catalogue {}
}

/**
 * For ids that the catalogue lacks. It is no entry of its own, so the type has no name for it.
 */
const loadFailed: Entry = {
  icon: 'OverlayError',
  title: 'NotificationTitleAppDataLoadFailed',
  message: 'NotificationBodyAppDataLoadFailed',
  confirm: ['OkTag', signOut],
};

/** Never fails: an unknown id stands for a failed data load. */
export function getModal(id: string): TakeOver {
  // Only own keys count: for "constructor" a plain lookup would find what every object inherits,
  // and no texts in it.
  const entry: Entry = Object.hasOwn(catalogue, id) ? catalogue[id as TakeOverName] : loadFailed;
  const { icon, title, message, errorCode, id: ownId, confirm, reject } = entry;
  // An unknown id is kept in the record, so the notice can be deleted by the id it was asked for
  // with. Texts are translated here, once: a record that is already waiting keeps its language.
  return {
    id: ownId?.() ?? id,
    type: 'GenericOverlay',
    errorCode: errorCode && staticConfig.errorCodes[errorCode],
    iconName: staticConfig.generalStatic.System[icon],
    title: coreLocalise(title),
    message: coreLocalise(message),
    buttonTitle: confirm && coreLocalise(confirm[0]),
    confirmAction: confirm?.[1],
    rejectButtonTitle: reject && coreLocalise(reject[0]),
    rejectAction: reject?.[1],
  };
}
