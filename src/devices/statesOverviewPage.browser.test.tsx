/*
 * Checks the states page of an empty home, first for a user who may not add a state and then for
 * the owner.
 */
import { expect, test } from 'vitest';
import { page } from 'vitest/browser';
import { getStore } from '../data/stores/storeRegistry.ts';
import { draw } from '../gallery/draw.tsx';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { languageService } from '../text/languageService.ts';
import { StatesOverviewPage } from './statesOverviewPage.tsx';

storeRegistration();

test('a home without states says so, and offers to add one to who may', async () => {
  languageService.setLanguage('en');
  draw(<StatesOverviewPage />);
  // A locator searches anew at each use, so this one serves before and after the change of user.
  const add = page.getByRole('link', { name: 'Add a state' });
  await expect.element(page.getByRole('heading', { name: 'No states yet' })).toBeVisible();
  // This query does not wait. It follows the heading's check because it would also pass on a page
  // not yet drawn.
  expect(add.query()).toBe(null);
  getStore('user').setState({ owner: true });
  await expect.element(add).toBeVisible();
});
