import { staticConfig } from '../config/staticConfig.ts';
import { resetQueue } from '../data/events/eventSequencer.ts';
import { clearAppData } from '../data/storage/storageReset.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { deleteRelationship } from '../data/transport/accountOperations.ts';
import { createShcAction } from '../data/transport/actionRecords.ts';
import { postWriteAction } from '../data/transport/homeOperations.ts';
import { platformAdapter } from '../signIn/platformAdapter.ts';
import { log } from '../log/log.ts';

const post = async (type: string, params?: Record<string, unknown>): Promise<unknown> =>
  postWriteAction(JSON.stringify(createShcAction(type, params)), staticConfig.generalStatic.MEDIUM_TIMEOUT);

export const restart = (): Promise<unknown> =>
  post('Restart', { reason: 'User requested to restart brivola controller.' });

export const factoryReset = (): Promise<unknown> => post('FactoryReset');

/** The pending overlay stays until the unit has gone and come back: the store "restart" takes it away. */
export async function rebootShc(): Promise<void> {
  actions.changePendingState(true);
  try {
    await restart();
    resetQueue();
  } catch (error) {
    log.warn('The central unit could not be restarted', error);
    actions.changePendingState(false);
  }
}

/** A connected unit: the account leaves it, and nothing of its home stays in the app. */
export async function resetFull(): Promise<void> {
  try {
    await deleteRelationship();
    await clearAppData({ clearAllAndHash: true, clearAppInitialization: true });
    await platformAdapter.refreshToken();
  } catch (error) {
    log.error('factoryReset error', error);
  } finally {
    actions.changePendingState(false);
  }
}

/** A unit that is away, about to be replaced. */
export async function resetPartial(): Promise<void> {
  try {
    await deleteRelationship().catch((error: unknown) => log.warn('The unit could not be left', error));
    getStore('appInitialization').reset();
    actions.deinitialize();
    await platformAdapter.refreshToken();
  } catch (error) {
    log.error('deleteUserFromShc error', error);
  } finally {
    actions.changePendingState(false);
  }
}
