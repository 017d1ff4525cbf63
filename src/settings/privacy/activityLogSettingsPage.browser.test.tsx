/*
 * Draws the settings page in a browser and works its switches, while the transport calls give the
 * answers that a test has lined up. The three stores and the page's change tracker belong to
 * modules, so they outlast a drawing; the hook after a test puts most of that back. Tests act as
 * the unit by setting a store and as the server by resolving or rejecting a call. Absence is
 * checked only after something visible shows that the page has got that far.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { saveConfig } from '../../data/domain/shcCommands.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { Store } from '../../data/stores/store.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import { deleteHomePresenceData } from '../../data/transport/accountOperations.ts';
import * as dataServer from '../../data/transport/dataOperations.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { homeMemberModel } from '../../household/homeMemberModel.ts';
import { log } from '../../log/log.ts';
import { getDefaultReportForDevice } from '../../plugins/deviceReports.ts';
import type { Device } from '../../records/records.ts';
import { restartTrackers } from '../../ui/pages/changeTracker.ts';
import { ActivityLogSettingsPage } from './activityLogSettingsPage.tsx';

// With `spy: true` the modules keep their real functions and only record the calls, so a function
// needs a mocked answer before a test reaches it.
vi.mock('../../data/transport/accountOperations.ts', { spy: true });
vi.mock('../../data/transport/dataOperations.ts', { spy: true });
vi.mock('../../data/domain/shcCommands.ts', { spy: true });
vi.mock('../../plugins/deviceReports.ts', { spy: true });

const unit = { id: 'unit', config: { activityLogEnabled: true } };
const shc = new Store(() => ({ device: unit as object | undefined }));
const user = new Store(() => ({ owner: true }));
// The page connects to these stores by name in its constructor, so they have to be registered
// before the first drawing.
registerStore('shc', shc as never);
registerStore('user', user as never);
const members = new Store(() => ({ members: [] as object[] }));
registerStore('members', members as never);

/**
 * Exact, because a plain string would also match buttons that merely contain it.
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });
const recording = page.getByRole('switch', { name: 'Record what happens' });
const monthly = page.getByRole('checkbox', { name: 'E-mail every month' });
const goBack = vi.fn();

beforeEach(() => {
  // Failures are provoked on purpose here, and their log entries would only clutter the output.
  for (const level of ['warn', 'error'] as const) vi.spyOn(log, level).mockReturnValue();
  vi.spyOn(NavigationHistoryCache, 'goBack').mockImplementation(goBack);
  // The capital letter matters: the page compares types in lower case, so this subscription makes
  // the monthly box start out ticked.
  vi.mocked(dataServer.retrieveSubscription).mockResolvedValue([{ type: 'Utility' }]);
  vi.mocked(saveConfig).mockResolvedValue();
  vi.mocked(getDefaultReportForDevice).mockImplementation(
    ({ type }) => ({ DataSource: type && { SubscriptionName: type } }) as never,
  );
  // Power stands twice, so expecting it once in the calls further down shows that duplicates are
  // dropped.
  const meters = ['Power', 'Power', 'Water', ''].map((type, id) => ({ id: String(id), type }) as Device);
  vi.spyOn(entityCache.devices, 'getAll').mockReturnValue(meters);
});
afterEach(() => {
  clearDrawing();
  // Without this an unsaved choice of one test would be the starting value of the next, since the
  // tracker is not tied to a drawing.
  restartTrackers();
  shc.reset();
  user.reset();
  // One mock serves the whole module, and `toHaveBeenCalledOnce` would otherwise count the calls
  // of earlier tests.
  goBack.mockReset();
});

test('recording that could not be switched off is still to be saved', async () => {
  // With the subscriptions unreadable, the value of the monthly e-mail stays undefined and a line
  // of text takes the place of the box.
  vi.mocked(dataServer.retrieveSubscription).mockRejectedValue({});
  draw(<ActivityLogSettingsPage />);
  await expect.element(recording).toBeChecked();
  await expect.element(page.getByText(/every month cannot be read/)).toBeVisible();
  await expect.element(monthly).not.toBeInTheDocument();
  // Two clicks lead from on to off and back to on, which equals the stored value, so there is
  // nothing to save.
  await recording.click();
  await recording.click();
  await expect.element(button('Save')).toBeDisabled();
  await recording.click();

  // Only the first call fails; the second falls back to the success set before the test.
  vi.mocked(saveConfig).mockRejectedValueOnce({});
  await button('Save').click();
  await expect.element(page.getByText(/That did not work/)).toBeVisible();
  expect(goBack).not.toHaveBeenCalled();
  await button('Save').click();
  await expect.poll(() => goBack).toHaveBeenCalledOnce();
  // The same change goes out twice, so the failed attempt did not count it as saved.
  expect(vi.mocked(saveConfig).mock.calls).toEqual(Array(2).fill([{ activityLogEnabled: false }]));
});

test('after half a save the switch is measured by what the unit does', async () => {
  // Saving also moves the store, as a unit that reports its new setting would, and the page takes
  // its stored value from there.
  vi.mocked(saveConfig).mockImplementation(async (config) => shc.setState({ device: { ...unit, config } }));
  vi.mocked(dataServer.deleteSubscription).mockRejectedValueOnce({}).mockResolvedValue('');
  draw(<ActivityLogSettingsPage />);
  await expect.element(monthly).toBeChecked();
  // Both values go from true to false. The recording is sent first and succeeds, then the e-mail
  // fails, which leaves the save half done.
  await monthly.click();
  await recording.click();
  await button('Save').click();
  await expect.element(page.getByText(/That did not work/)).toBeVisible();
  // The unit now has false, so true is a change again. Measured against the true from the
  // beginning it would be none, and the last `saveConfig` would still carry false.
  await recording.click();
  await button('Save').click();
  await expect.poll(() => goBack).toHaveBeenCalledOnce();
  expect(saveConfig).toHaveBeenLastCalledWith({ activityLogEnabled: true });
});

test('only the monthly e-mail: its refusal is tried once more, and the unit is left alone', async () => {
  draw(<ActivityLogSettingsPage />);
  await expect.element(monthly).toBeChecked();
  await monthly.click();
  // The refusal brings its own `retry`, which is called with the error code and succeeds, so the
  // user sees no failure.
  const retry = vi.fn(() => Promise.resolve());
  vi.mocked(dataServer.deleteSubscription).mockRejectedValueOnce({ errorcode: 4, retry });
  await button('Save').click();
  await expect.poll(() => goBack).toHaveBeenCalledOnce();
  expect(retry).toHaveBeenCalledWith(4);
  // The recording was not touched, so its value reaches the save as undefined and no command goes
  // to the unit.
  expect(saveConfig).not.toHaveBeenCalled();

  // The second half draws the page anew with no subscription on the server, so the same click now
  // orders the e-mail instead of ending it.
  clearDrawing();
  vi.mocked(dataServer.retrieveSubscription).mockResolvedValue([]);
  vi.mocked(dataServer.createSubscription).mockResolvedValue('');
  draw(<ActivityLogSettingsPage />);
  await monthly.click();
  await button('Save').click();
  await expect
    .poll(() => vi.mocked(dataServer.createSubscription).mock.calls)
    .toEqual([['utility', ['Power', 'Water']]]);
});

test('where no meter is no e-mail is offered, and one that was ordered before can be ended', async () => {
  // With no meters, the box is there only because the stored value is true. It stays after the
  // click, since unticking changes the current value and not the stored one.
  vi.spyOn(entityCache.devices, 'getAll').mockReturnValue([]);
  draw(<ActivityLogSettingsPage />);
  await monthly.click();
  await expect.element(monthly).not.toBeChecked();
  expect(button('Send an e-mail now').elements()).toEqual([]);
  clearDrawing();
  // The tracker still holds the stored true and the unticked box; both must go before the page
  // starts from an empty list of subscriptions.
  restartTrackers();
  vi.mocked(dataServer.retrieveSubscription).mockResolvedValue([]);
  draw(<ActivityLogSettingsPage />);
  // While the answer is awaited there is no box either, so the check below means something only
  // once the waiting animation is gone.
  await expect.poll(() => document.querySelector('.list_item.pending')).toBeNull();
  expect(monthly.elements()).toEqual([]);
});

test('energy data is asked for piece by piece; who gets no e-mail is told so', async () => {
  draw(<ActivityLogSettingsPage />);
  // Held open by hand, so that the test can look at the page while the first piece is still under
  // way.
  const first = Promise.withResolvers<never>();
  // The first click fails at once. The second click meets the held promise for power and then a
  // plain success for water.
  vi.mocked(dataServer.extractOnetimeData)
    .mockRejectedValueOnce({ errorcode: 1 })
    .mockReturnValueOnce(first.promise)
    .mockResolvedValue('' as never);
  await button('Send an e-mail now').click();
  const failure = page.getByText(/That did not work/);
  await expect.element(failure).toBeVisible();
  await button('Send an e-mail now').click();
  await expect.element(page.getByText('Just a moment')).toBeVisible();
  await expect.element(failure).not.toBeInTheDocument();
  // The last call is still the one for power, which shows that water waits for its answer. The
  // names go out in lower case.
  expect(vi.mocked(dataServer.extractOnetimeData).mock.lastCall).toEqual(['utility', 'power']);
  first.resolve('' as never);
  await expect.element(page.getByText(/on its way to you/)).toBeVisible();
  expect(vi.mocked(dataServer.extractOnetimeData).mock.lastCall).toEqual(['utility', 'water']);
});

test('what could not be deleted is asked about again', async () => {
  draw(<ActivityLogSettingsPage />);
  // Waits for the page to stand, or the missing button below would prove nothing.
  await expect.element(recording).toBeChecked();
  await expect.element(button('Delete my times')).not.toBeInTheDocument();
  // The household comes after the home.
  vi.spyOn(homeMemberModel, 'self', 'get').mockReturnValue({} as never);
  // The page reads membership from the model, and this change of the store is what makes it read
  // again.
  members.setState({ members: [{}] });
  // With this code the request may have been carried out although no answer came, which is the
  // case that is repeated without asking the user.
  const lost = { errorcode: staticConfig.errorCodes.serviceTimeout };
  vi.mocked(deleteHomePresenceData)
    .mockRejectedValueOnce({})
    .mockRejectedValueOnce(lost)
    .mockResolvedValue('');
  await button('Delete times without names').click();
  // Looked up inside the dialog, because the page has delete buttons of its own.
  const proceed = page.getByRole('dialog').getByRole('button', { name: 'Delete' });
  await proceed.click();
  await expect.element(page.getByRole('dialog').getByText(/That did not work/)).toBeVisible();
  await proceed.click();
  await expect.element(page.getByRole('dialog')).not.toBeInTheDocument();
  // The first click makes one call, which fails openly. The second click makes two: the lost one
  // and its silent repetition.
  expect(deleteHomePresenceData).toHaveBeenCalledTimes(3);

  // Only the owner may delete for the whole household, while the button for one's own times stays.
  user.setState({ owner: false });
  await expect.element(button('Delete times without names')).not.toBeInTheDocument();
  await expect.element(button('Delete my times')).toBeVisible();
});
