import { staticConfig } from '../../config/staticConfig.ts';
import { changeSlot, currentSlot } from '../../data/domain/accountSlot.ts';
import { createShcAction } from '../../data/domain/actionRecords.ts';
import { clearAppData } from '../../data/domain/storageReset.ts';
import { resetQueue } from '../../data/events/eventSequencer.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { actions, systemActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { failureOf } from '../../data/transport/failureOf.ts';
import { postWriteAction } from '../../data/transport/homeOperations.ts';
import { log } from '../../log/log.ts';
import { platformAdapter } from '../../signIn/platformAdapter.ts';
import { deleteUserFromShc, leaveUnit } from '../../signIn/userHelpers.ts';

const { EXTRA_LONG_TIMEOUT, MEDIUM_TIMEOUT } = staticConfig.generalStatic;

const post = async (type: string, params?: Record<string, unknown>): Promise<unknown> =>
  postWriteAction(JSON.stringify(createShcAction(type, params)), MEDIUM_TIMEOUT);

export const restart = (): Promise<unknown> =>
  post('Restart', { reason: 'User requested to restart brivola controller.' });

export const factoryReset = (): Promise<unknown> => post('FactoryReset');

let overlayEnd: ReturnType<typeof setTimeout> | undefined;
function forgetOverlay(): void {
  clearTimeout(overlayEnd);
  overlayEnd = undefined;
}
/** A unit that goes while its restart is expected has begun it, also when the answer to the order was lost. */
function noteRestart(): void {
  forgetOverlay();
  if (Date.now() >= (currentSlot().unitBackBy ?? 0)) return;
  changeSlot({ isRestartDue: undefined });
  actions.deleteTakeOver('RestartRefused');
}
listenTo({ onShcDisconnected: noteRestart, onLogout: forgetOverlay }, actions, systemActions);

/**
 * The pending overlay stays until the unit is seen to go: the store "restart" takes it away then. The event that tells
 * so can get lost. Resolves with whether the unit has taken the order.
 */
export async function rebootShc(): Promise<boolean> {
  const unitWatch = getStore('restart');
  actions.changePendingState(true);
  unitWatch.expectReturn();
  forgetOverlay();
  overlayEnd = setTimeout(() => actions.changePendingState(false), EXTRA_LONG_TIMEOUT);
  let isTaken = true;
  try {
    await restart();
    resetQueue();
  } catch (error) {
    log.warn('The central unit could not be restarted', error);
    // The answer of a unit that is already on its way down can get lost.
    isTaken = overlayEnd === undefined;
    forgetOverlay();
    actions.changePendingState(false);
    if (!isTaken) {
      if (failureOf(error) !== 'unheard') unitWatch.expectNoReturn();
      actions.newTakeOver('RestartRefused');
    }
  }
  if (isTaken) changeSlot({ isRestartDue: undefined });
  return isTaken;
}

/**
 * Whether the account has left its unit or kept it. 'signedOut': it has left, but got no token without the unit, so the app
 * has signed out.
 */
export type Leaving = 'left' | 'kept' | 'signedOut';

/** `leave` tells whether the account has left its unit. */
async function leaveShc(
  leave: () => Promise<boolean>,
  clear: () => Promise<void> | void,
  failure: string,
): Promise<Leaving> {
  let hasLeft = false;
  let isRenewed = false;
  try {
    hasLeft = await leave();
    if (hasLeft) {
      systemActions.setRelationship([]);
      actions.clearNotifications();
    }
    await clear();
    isRenewed = await platformAdapter.refreshToken();
  } catch (error) {
    log.error(failure, error);
  }
  actions.changePendingState(false);
  if (!hasLeft && Credentials.serialNumber) {
    actions.newTakeOver('UnitNotLeft');
    // Its mark would keep the overlay of the next restart.
    getStore('restart').setState({ isFactoryResetInitiated: false });
    return 'kept';
  }
  // A load that was under way has met a closed door, and asks the user what to do.
  actions.clearTakeOvers('messages too');
  if (!hasLeft || isRenewed) return 'left';
  // Every load with a token that still names the lost unit would be refused.
  actions.logout();
  return 'signedOut';
}

/** A connected unit: nothing of its home stays in the app. */
export const resetFull = (): Promise<Leaving> =>
  leaveShc(
    async () => {
      await leaveUnit();
      return true;
    },
    () => clearAppData({ clearAllAndHash: true, clearAppInitialization: true }),
    'factoryReset error',
  );

/** A unit that is away, about to be replaced. */
export const resetPartial = (): Promise<Leaving> =>
  leaveShc(
    deleteUserFromShc,
    () => {
      getStore('appInitialization').reset();
      actions.deinitialize();
    },
    'deleteUserFromShc error',
  );
