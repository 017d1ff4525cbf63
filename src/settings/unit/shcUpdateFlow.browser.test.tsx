/*
 * Plays the update dialogue through in a browser, against a minimal store registered as 'shc' and
 * a listener that answers in the unit's place. Clicks make the component send actions; the
 * listener notes them in `heard` and changes the store, and the tests then set the store
 * themselves to tell what happens next. `heard` is shared by all tests, so what it holds, in
 * order, is the main check.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { setCurrentShc } from '../../data/domain/currentShc.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { actions, systemActions } from '../../data/stores/actionSets.ts';
import { Store } from '../../data/stores/store.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import { getUser } from '../../data/transport/accountOperations.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { redirectToTermsAndCondition } from '../../signIn/accountRedirects.ts';
import { ShcUpdateFlow } from './shcUpdateFlow.tsx';

// The real functions stay in place but are wrapped, so a test can set what `getUser` answers.
vi.mock('../../data/transport/accountOperations.ts', { spy: true });
vi.mock('../../signIn/accountRedirects.ts', () => ({ redirectToTermsAndCondition: vi.fn() }));

const shc = new Store(() => ({ updating: false, moving: false, settings: { osState: 'active' } }));
registerStore('shc', shc as never);
const heard: string[] = [];
/**
 * These two hold the callbacks of the latest reload, so that a test decides when and how it ends.
 */
let reloaded = () => {};
let failed = (_error: object) => {};
listenTo(
  {
    // As the unit's own store: before the call returns.
    onUpdateShc: () => {
      heard.push('update');
      shc.setState({ updating: true });
    },
    onMigrateShc: () => {
      heard.push('migrate');
      shc.setState({ moving: true });
    },
    onLogout: () => heard.push('logout'),
    onUpdateShcData: (onSuccess: () => void, onError: (error: object) => void) => {
      heard.push('reload');
      reloaded = onSuccess;
      failed = onError;
    },
  },
  actions,
  systemActions,
);
const onHide = () => heard.push('hide');
const button = (name: string) => page.getByRole('button', { name });
const accepted = (latestTaCAccepted: boolean) => ({ accountName: 'a', data: { latestTaCAccepted } });

beforeEach(() => {
  setCurrentShc('1.2', staticConfig.generalStatic.SHC_TYPE.QUOREL);
  vi.spyOn(NavigationHistoryCache, 'goBack').mockImplementation(() => heard.push('back'));
  // The reset also clears the count of calls and unused one-time answers. Unless a test says
  // otherwise, the terms are accepted.
  vi.mocked(getUser).mockReset().mockResolvedValue(accepted(true));
});
afterEach(() => {
  // The drawing goes first: a flow still on the page would take the store's return to `updating:
  // false` for the end of an update and call `onHide`.
  clearDrawing();
  shc.reset();
  heard.length = 0;
});

test('the flow follows the unit from the question to its return', async () => {
  draw(<ShcUpdateFlow onHide={onHide} />);
  // Only the first click meets this failure. It ends before the order is sent, so `heard` has a
  // single 'update' later on.
  vi.mocked(getUser).mockRejectedValueOnce({});
  await button('Update').click();
  const failure = page.getByText(/That did not work/);
  await expect.element(failure).toBeVisible();
  await button('Update').click();
  await expect.element(page.getByText('Your central unit is updating')).toBeVisible();
  shc.setState({ settings: { osState: 'shuttingDown' } });
  // The second click falls into the open reload and must not start another.
  await button('Connect again').dblClick();
  expect(heard).toEqual(['update', 'reload']);
  await expect.element(failure).not.toBeInTheDocument();
  failed({});
  await expect.element(failure).toBeVisible();
  await button('Connect again').click();
  reloaded();
  // `updating` is still true here, so 'hide' comes from the successful reload alone.
  await expect.poll(() => heard).toEqual(['update', 'reload', 'reload', 'hide']);
});

test('the flow ends with the update', async () => {
  draw(<ShcUpdateFlow onHide={onHide} />);
  await button('Update').click();
  await expect.element(page.getByText('Your central unit is updating')).toBeVisible();
  shc.setState({ updating: false });
  await expect.poll(() => heard).toEqual(['update', 'hide']);
});

test('nothing is updated once the question was closed, or without consent to the terms', async () => {
  let answer = (_user: object) => {};
  vi.mocked(getUser).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)) as never);
  draw(<ShcUpdateFlow onHide={onHide} />);
  await button('Update').dblClick();
  expect(getUser).toHaveBeenCalledOnce();
  await button('Cancel').click();
  // The consent arrives after the dialogue was cancelled, and must no longer start the update.
  answer(accepted(true));
  clearDrawing();

  vi.mocked(getUser).mockResolvedValue(accepted(false));
  draw(<ShcUpdateFlow onHide={onHide} />);
  await button('Update').click();
  await button('Not now').click();
  expect(heard).toEqual(['hide', 'hide']);
  clearDrawing();

  const reading = Promise.withResolvers<void>();
  // The first attempt to open the terms fails; the second stays open until `reading` is resolved.
  vi.mocked(redirectToTermsAndCondition)
    .mockRejectedValueOnce(new Error('The page could not be loaded'))
    .mockReturnValue(reading.promise);
  draw(<ShcUpdateFlow onHide={onHide} />);
  await button('Update').click();
  await button('Read and accept').click();
  await expect.element(page.getByText(/That did not work/)).toBeVisible();
  await button('Update').click();
  await button('Read and accept').click();
  // While the terms are being read the dialogue is gone, yet `onHide` is not called: the final
  // list has no third 'hide'.
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  reading.resolve();
  vi.mocked(getUser).mockResolvedValue(accepted(true));
  await button('Update').click();
  expect(heard).toEqual(['hide', 'hide', 'update']);
});

test.each([
  ['installation', 'logout'],
  ['migration', 'back'],
])(
  'as a page of the %s it is left by %s, and asks again only when the move has failed',
  async (fromMigration, way) => {
    draw(<ShcUpdateFlow params={{ fromMigration }} />);
    await button('Cancel').click();
    await expect.poll(() => heard).toEqual([way]);
    clearDrawing();
    draw(<ShcUpdateFlow params={{ fromMigration }} />);
    await button('Update').click();
    await expect.poll(() => heard).toEqual([way, 'migrate']);
    // The restart of the unit ends the overlay that lay over the page.
    clearDrawing();
    // `moving` is still true in the store, so a newly drawn page must pick up the running move
    // from there.
    draw(<ShcUpdateFlow params={{ fromMigration }} />);
    await expect.element(page.getByText('Your central unit is updating')).toBeVisible();
    await expect.element(page.getByRole('button')).not.toBeInTheDocument();
    // In `ShcStore`, a successful move calls `finishMigration` before `moving` ends, so a page
    // still open at this point has to offer the update again.
    shc.setState({ moving: false });
    await expect.element(button('Update')).toBeVisible();
  },
);
