/*
 * Checks how a choice of boxes becomes a permission and how a permission becomes boxes again,
 * where id '0' is the first right and '1' the second.
 */
import { expect, test } from 'vitest';
import { changePermission, getRightsOfPermission, getUserAccessRights } from './userAccessRights.ts';

const none = '';
const control = getUserAccessRights(['0']);
const both = getUserAccessRights(['0', '1']);

test.each([
  ['both', both, ['0', '1'], ['0', '1']],
  ['configuring taken away', both, ['0'], ['0']],
  ['controlling taken away', both, ['1'], []],
  ['configuring alone', none, ['1'], ['0', '1']],
  ['nothing', control, [], []],
])('choosing %s', (_, before, selected, chosen) => {
  // Selecting only '1' gives no rights when some were held before, but both rights when there were
  // none.
  const permission = changePermission(before, selected);
  expect(getRightsOfPermission(permission).map(({ id }) => id)).toEqual(chosen);
});

test('rights that the back end names otherwise', () => {
  const count = (permission: string) => getRightsOfPermission(permission).length;
  expect(['DeviceFull', 'DeviceFull, Other', 'Other,Another'].map(count)).toEqual([1, 2, 1]);
});
