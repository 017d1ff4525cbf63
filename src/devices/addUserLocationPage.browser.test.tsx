/*
 * Draws the page for a new room and checks what it hands back to the choice that opened it, and
 * how it takes a used name, a failed save and a missing opener. The last test looks at the choice
 * itself, whose entries link to this page. `beforeEach` provides one room named Kitchen and an
 * entry in `SelectionComponentStore`, without which the page would leave at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { addLocation } from '../data/domain/deviceLocationHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { clearDrawing, drawPage } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { SelectionComponentStore } from '../ui/choices/selectionComponentStore.ts';
import { AddUserLocationPage } from './addUserLocationPage.tsx';
import { getDeviceLocations } from './roomChoices.ts';

vi.mock('../data/domain/deviceLocationHelpers.ts', { spy: true });

/**
 * Plays the opener's callback; a call means that the room was handed over.
 */
const selected = vi.fn();
const open = () =>
  drawPage(<AddUserLocationPage params={{ locationTypeId: 'Kitchen', componentName: 'DeviceLocation' }} />);
const field = page.getByRole('textbox');
const ok = page.getByRole('button', { name: 'OK' });

beforeEach(() => {
  void entityCache.locations.set({ k: { id: 'k', config: { name: 'Kitchen', type: 'Kitchen' } } });
  SelectionComponentStore.set('DeviceLocation', { items: [], selectedCallback: selected });
});
afterEach(() => {
  clearDrawing();
  selected.mockReset();
});

test('a new room needs a name of its own, and goes back to who asked for it', async () => {
  vi.mocked(addLocation).mockResolvedValue();
  const rest = open();
  await expect.element(field).toHaveValue('Kitchen');
  // The page proposes the kind of room as its name, and here room `k` already bears it.
  await ok.click();
  await expect.element(page.getByText('There is already a room with this name.')).toBeVisible();
  await field.clear();
  await expect.element(ok).toBeDisabled();
  // Differs from the room `k` only in its capital, and is accepted as a name of its own.
  await field.fill('kitchen');

  rest(true);
  rest(false);
  await expect.element(field).toHaveValue('kitchen');
  // The first attempt used the button; this one saves by the Enter key, through the form.
  await field.click();
  await userEvent.keyboard('{Enter}');
  const id = expect.any(String);
  await expect.poll(() => selected).toHaveBeenCalledWith(undefined, id, -2, true);
  expect(addLocation).toHaveBeenCalledWith({ id, name: 'kitchen', type: 'Kitchen' });
});

test('a room that could not be saved keeps the page, with its name; the next try makes no second one', async () => {
  // The reset matters for `calls[0]` below, which must be the first call of this test.
  vi.mocked(addLocation).mockReset().mockRejectedValueOnce({ errorcode: 1 }).mockResolvedValue();
  open();
  await field.fill('Pantry');
  await ok.click();
  await expect.element(page.getByText(/could not be saved/)).toBeVisible();
  await expect.element(field).toHaveValue('Pantry');
  await expect.element(ok).toBeEnabled();
  expect(selected).not.toHaveBeenCalled();
  // It has come after all.
  const [first] = vi.mocked(addLocation).mock.calls[0]!;
  // The room now exists under the id of the failed try. The same name must still pass the check
  // for duplicates, because the room that bears it is the page's own.
  entityCache.locations.define(first.id, { id: first.id, config: { name: 'Pantry' } });
  await ok.click();
  await expect.poll(() => selected).toHaveBeenCalledWith(undefined, first.id, -2, true);
  // Id, name and type are all those of the first try, so the unit is asked for the same room
  // again.
  expect(addLocation).toHaveBeenLastCalledWith(first);
});

test('opened from outside, the page leaves at once', async () => {
  // Takes away the entry from `beforeEach`, so the page has nobody to hand a room to.
  SelectionComponentStore.clear();
  const goBack = vi.spyOn(NavigationHistoryCache, 'goBack').mockReturnValue();
  open();
  await expect.poll(() => goBack).toHaveBeenCalled();
});

test('the rooms stand by name, the kinds of room with "other" at the end', () => {
  // Has no name at all, and is listed under a text that says so.
  entityCache.locations.define('a', { id: 'a', config: {} });
  entityCache.locations.define('b', { id: 'b', config: { name: 'attic' } });
  const [rooms, kinds] = getDeviceLocations('DeviceLocation');
  // Case does not count in the order: by character codes Kitchen would stand before attic.
  expect(rooms!.children!.map(({ label }) => label)).toEqual(['attic', 'Kitchen', 'Without a name']);
  expect(kinds!.children!.at(0)!.label).toBe('Attic');
  // The link carries the two parameters from which the page takes its first name and finds its
  // opener.
  expect(kinds!.children!.at(-1)).toMatchObject({
    id: 'Other',
    link: { url: 'addUserLocation', params: { locationTypeId: 'Other', componentName: 'DeviceLocation' } },
  });
});
