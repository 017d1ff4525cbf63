/*
 * Checks the page for the unit's name and time zone: what it saves, what it keeps while the user
 * is elsewhere, and how it takes over settings changed from outside. Saving is mocked and the
 * settings come from a small store, so a test can change them while the page is open or closed.
 * Each test starts with the page open on Berg and Europe/Vienna.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { saveConfig } from '../../data/domain/shcCommands.ts';
import { setTimeZone } from '../../data/domain/shcTimeZone.ts';
import { Store } from '../../data/stores/store.ts';
import { registerStore } from '../../data/stores/storeRegistry.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { SelectionComponentStore } from '../../ui/choices/selectionComponentStore.ts';
import { hasUnsavedForm } from '../../ui/dialogs/unsavedForm.ts';
import { restartTrackers } from '../../ui/pages/changeTracker.ts';
import { ShcDetailsPage } from './shcDetailsPage.tsx';

vi.mock('../../data/domain/shcCommands.ts', () => ({ saveConfig: vi.fn() }));
vi.mock('../../data/domain/shcTimeZone.ts', () => ({ setTimeZone: vi.fn() }));

const shc = new Store(() => ({ settings: { name: 'Berg', timeZone: 'Europe/Vienna' } as object }));
registerStore('shc', shc as never);
const tell = (change: object) => shc.setState({ settings: { ...shc.state.settings, ...change } });

const name = page.getByRole('textbox', { name: 'Name' });
const save = page.getByRole('button', { name: 'Save', exact: true });
const goBack = vi.fn();

const open = () => draw(<ShcDetailsPage />);
/** As after a walk to the list of time zones. */
const openAnew = (chosenGroup?: string) => {
  clearDrawing();
  if (chosenGroup) SelectionComponentStore.setSelectedItem('timezone', '1', chosenGroup);
  open();
};

beforeEach(() => {
  vi.spyOn(NavigationHistoryCache, 'goBack').mockImplementation(goBack);
  for (const mock of [saveConfig, setTimeZone]) vi.mocked(mock).mockReset();
  goBack.mockReset();
  open();
});
afterEach(() => {
  clearDrawing();
  // What was typed and chosen outlives a drawing, as openAnew relies on, so it has to be dropped
  // separately between tests.
  restartTrackers();
  SelectionComponentStore.clear();
  shc.reset();
});

test('what was saved stays saved, and what was not stays to be saved', async () => {
  await name.fill('Home');
  openAnew('TimeZone_London');
  vi.mocked(saveConfig).mockRejectedValueOnce({});
  await save.click();
  // The unit goes on telling its old settings.
  tell({ cpu: 3 });
  await expect.element(name).toHaveValue('Home');
  await expect.element(save).toBeEnabled();

  // This time the name is saved and the time zone fails. The first attempt never got as far as
  // setTimeZone, hence the single call below.
  vi.mocked(setTimeZone).mockRejectedValueOnce({});
  await save.click();
  await expect.poll(() => vi.mocked(setTimeZone).mock.calls).toEqual([['Europe/London']]);
  await save.click();
  await expect.poll(() => goBack.mock.calls.length).toBe(1);
  // The third save sends an empty change, because the name went through the second time and just
  // the time zone was still due.
  expect(vi.mocked(saveConfig).mock.calls).toEqual([[{ name: 'Home' }], [{ name: 'Home' }], [{}]]);
});

test('a time zone that another phone has changed is taken over, not changed back', async () => {
  tell({ timeZone: 'Europe/London' });
  await expect.element(page.getByRole('link', { name: /London/ })).toBeVisible();
  // The next change arrives while the page is closed. With nothing edited by the user, it is shown
  // on opening and leaves nothing to save.
  clearDrawing();
  tell({ timeZone: 'Europe/Athens' });
  open();
  await expect.element(page.getByRole('link', { name: /Athens/ })).toBeVisible();
  await expect.element(save).toBeDisabled();

  await name.fill('Home');
  tell({ timeZone: 'Europe/London' });
  await expect.element(page.getByRole('link', { name: /London/ })).toBeVisible();
  await expect.element(name).toHaveValue('Home');
});

test('a unit keeps a name, and leaving with a new one asks', async () => {
  await name.fill(' ');
  // News about something else must not replace the blank name. That name can't be saved, yet it
  // still counts as an unsaved change.
  tell({ cpu: 4 });
  await expect.element(save).toBeDisabled();
  await expect.element(page.getByText('Please enter a name.')).toBeVisible();
  await expect.poll(hasUnsavedForm).toBe(true);
  await name.fill('Home');
  await page.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'Discard changes' }).click();
  await expect.poll(() => goBack.mock.calls.length).toBe(1);
  // Discarding also drops the kept draft, so the page opens with the unit's own name again.
  openAnew();
  await expect.element(name).toHaveValue('Berg');
});
