/*
 * Checks restarts and resets of the central unit by the actions they raise. Storage and transport
 * are spied on and get harmless answers before each test, while the action sets are the real ones.
 * A shared list records overlay changes, sign-outs, relationships and takeovers in the order in
 * which they happen, so most expectations compare that sequence. Timers are fake, which lets a
 * test reach the end of the overlay by advancing the clock.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { currentSlot } from '../../data/domain/accountSlot.ts';
import { clearAppData } from '../../data/domain/storageReset.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { actions, systemActions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import { deleteRelationship, getRelationship } from '../../data/transport/accountOperations.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { postWriteAction } from '../../data/transport/homeOperations.ts';
import { log } from '../../log/log.ts';
import { platformAdapter } from '../../signIn/platformAdapter.ts';
import { rebootShc, resetFull, resetPartial } from './shcMaintenance.ts';

// With `spy: true` the exports keep their real implementation and can still be stubbed. What a
// test does not stub runs as written.
vi.mock('../../data/domain/storageReset.ts', { spy: true });
vi.mock('../../data/transport/accountOperations.ts', { spy: true });
vi.mock('../../data/transport/homeOperations.ts', { spy: true });

const { EXTRA_LONG_TIMEOUT } = staticConfig.generalStatic;
const heard: unknown[] = [];
// Booleans in the list are the overlay going on and off, arrays are relationships, and strings are
// the sign-out or the ids of takeovers.
listenTo(
  {
    onChangePendingState: (active: boolean) => heard.push(active),
    onLogout: () => heard.push('logout'),
    onSetRelationship: (relationships: unknown[]) => heard.push(relationships),
    onNewTakeOver: (id: string) => heard.push(id),
    onDeleteTakeOver: (id: string) => heard.push(`${id} withdrawn`),
  },
  actions,
  systemActions,
);
registerStore('shc', new Store(() => ({ device: { id: 'unit', product: 'core' } })) as never);
/**
 * Starts with the mark of a factory reset, so that the last test can see a failed reset take it
 * away.
 */
const restart = Object.assign(new Store(() => ({ isFactoryResetInitiated: true })), {
  expectReturn: vi.fn(),
  expectNoReturn: vi.fn(),
});
registerStore('restart', restart as never);
registerStore('appInitialization', new Store(() => ({})) as never);

beforeEach(() => {
  vi.useFakeTimers();
  // Emptied in place, because the listeners above push into this very array.
  heard.length = 0;
  for (const level of ['debug', 'warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  vi.mocked(clearAppData).mockResolvedValue();
  vi.mocked(deleteRelationship).mockResolvedValue('');
  vi.mocked(postWriteAction).mockResolvedValue({});
});
afterEach(() => vi.useRealTimers());

test.each<[string, () => void, unknown[]]>([
  ['ends by itself when nobody tells that the unit went', () => {}, [true, false]],
  ['is left to those who have seen the unit go', () => systemActions.shcDisconnected(), [true]],
  ['is left to the sign-out', () => actions.logout(), [true, 'logout']],
])('the overlay of a restart %s', async (_, meanwhile, expected) => {
  await rebootShc();
  meanwhile();
  // Exactly the time after which the overlay timer fires. A disconnection or a sign-out has
  // cleared that timer before, so no `false` follows in those two cases.
  await vi.advanceTimersByTimeAsync(EXTRA_LONG_TIMEOUT);
  expect(heard).toEqual(expected);
});

test('a restart that the unit refuses ends its overlay at once, and the user is told', async () => {
  // There is no `unitBackBy` here and it counts as 0, so the disconnection further down does not
  // clear the mark through the listener. The mark has to go by the result of the order itself.
  entityCache.slots.set({ '': { isRestartDue: true } as never });
  vi.mocked(postWriteAction).mockRejectedValue({});
  await rebootShc();
  expect(currentSlot().isRestartDue).toBe(true);
  expect(heard).toEqual([true, false, 'RestartRefused']);
  expect(restart.expectNoReturn).toHaveBeenCalledOnce();
  heard.length = 0;
  // Not awaited yet, so that the unit goes between the order and its rejection. The disconnection
  // clears the overlay timer, and the error branch reads the missing timer as a restart that has
  // begun: the order counts as taken although the request failed.
  const answer = rebootShc();
  systemActions.shcDisconnected();
  await answer;
  expect(heard).toEqual([true, false]);
  expect(currentSlot().isRestartDue).toBeUndefined();
  expect(vi.getTimerCount()).toBe(0);
});

test('a restart whose answer was lost counts once the unit goes', async () => {
  // The unit is still expected back at this moment. That is what lets the later disconnection
  // clear the mark and withdraw the takeover.
  entityCache.slots.set({ '': { isRestartDue: true, unitBackBy: Date.now() + EXTRA_LONG_TIMEOUT } as never });
  vi.mocked(postWriteAction).mockRejectedValue({ errorcode: staticConfig.errorCodes.brokenPipe });
  expect(await rebootShc()).toBe(false);
  // A broken pipe does not tell whether the order arrived, so the unit may still go and its return
  // stays expected.
  expect(restart.expectNoReturn).not.toHaveBeenCalled();
  systemActions.shcDisconnected();
  expect(heard).toEqual([true, false, 'RestartRefused', 'RestartRefused withdrawn']);
  expect(currentSlot().isRestartDue).toBeUndefined();
});

/**
 * A function and not a ready promise, so that the rejection arises when it is called and not
 * unhandled while the table is built.
 */
const refusal = () => Promise.reject(new Error('No value'));

// Leaving succeeds in all three rows and only the renewal of the token differs. The empty list is
// the relationship being cleared, and `false` is the end of the overlay.
test.each([
  ['goes on with a new token', async () => true, [[], false]],
  ['signs out when the token cannot be renewed', async () => false, [[], false, 'logout']],
  ['signs out when there is none to renew', refusal, [[], false, 'logout']],
])('an account without its unit %s', async (_, refreshToken, expected) => {
  vi.spyOn(platformAdapter, 'refreshToken').mockImplementation(refreshToken);
  for (const reset of [resetFull, resetPartial]) {
    heard.length = 0;
    expect(await reset()).toBe(expected.includes('logout') ? 'signedOut' : 'left');
    expect(heard).toEqual(expected);
  }
});

test('an account has left its unit also when only the answer was lost', async () => {
  vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue('7');
  vi.spyOn(platformAdapter, 'refreshToken').mockResolvedValue(true);
  vi.mocked(deleteRelationship).mockRejectedValue({ errorcode: staticConfig.errorCodes.brokenPipe });
  // The failed deletion alone decides nothing; the empty list of relationships shows that the
  // account is out.
  vi.mocked(getRelationship).mockResolvedValue([]);
  for (const reset of [resetFull, resetPartial]) expect(await reset()).toBe('left');
});

test('a unit that the account could not leave stays as it is, and the user is told; one that is away is loaded anew', async () => {
  // A serial number means that the account still has a unit. Without one, `leaveShc` would answer
  // 'left' even though the deletion failed.
  vi.spyOn(Credentials, 'serialNumber', 'get').mockReturnValue('7');
  vi.mocked(deleteRelationship).mockRejectedValue({});
  const refresh = vi.spyOn(platformAdapter, 'refreshToken').mockResolvedValue(false);
  expect(await resetFull()).toBe('kept');
  expect(clearAppData).not.toHaveBeenCalled();
  expect(refresh).not.toHaveBeenCalled();
  expect(await resetPartial()).toBe('kept');
  // The full reset stops at the failed leave, before anything is cleared or renewed. The partial
  // one goes on to clear the app's state and to renew the token, hence exactly one call after
  // both.
  expect(refresh).toHaveBeenCalledOnce();
  expect(heard).toEqual([false, 'UnitNotLeft', false, 'UnitNotLeft']);
  expect(restart.state.isFactoryResetInitiated).toBe(false);
});
