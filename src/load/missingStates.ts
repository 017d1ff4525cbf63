import { staticConfig } from '../config/staticConfig.ts';
import { askAgainNow } from '../data/domain/askAgain.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import { isConnectionOpen } from '../data/events/webSocketConnection.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { isAppInForeground } from '../signIn/environmentChecks.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { readPart } from './homeParts.ts';

export const stateKinds = ['deviceStates', 'capabilityStates'] as const;
type StateKind = (typeof stateKinds)[number];

const question = 'StatesQuestion';
const PATIENCE = 15_000;

const areMissing = (): boolean => stateKinds.some(isUnread);

let waiting: ReturnType<typeof setTimeout> | undefined;

/** For a home that was opened without its states: after a while the user decides whether to wait for them. */
export function expectStates(): void {
  clearTimeout(waiting);
  if (!areMissing()) return;
  const isSameUser = Credentials.untilSignOut();
  waiting = setTimeout(() => {
    // Offline the user can only wait, and is told so.
    const isReachable = getStore('application').state.online && isAppInForeground();
    if (areMissing() && isSameUser() && isReachable) ask();
  }, PATIENCE);
}

function ask(): void {
  actions.newTakeOver({
    id: question,
    type: 'GenericOverlay',
    iconName: staticConfig.generalStatic.System.OverlayError,
    buttonTitle: coreLocalise('StatesRetryTag'),
    confirmAction: retry,
    rejectButtonTitle: coreLocalise('StatesProceedTag'),
    rejectAction: () => {},
    title: coreLocalise('StatesFailedTitle'),
    message: coreLocalise('StatesFailedBody'),
  });
}

export const withdrawStatesQuestion = (): void => actions.deleteTakeOver(question);

export async function loadStates(kind: StateKind): Promise<void> {
  // A load has waited for them: on a slow line another short try would be cut off, too.
  if (!(await readPart(kind, isUnread(kind) ? 1 : 0))) return;
  actions.refreshCapabilityStates();
  if (!areMissing()) withdrawStatesQuestion();
}

function retry(): void {
  askAgainNow();
  // Then nothing waits for another try.
  if (!isConnectionOpen()) stateKinds.filter(isUnread).forEach(loadStates);
  expectStates();
}
