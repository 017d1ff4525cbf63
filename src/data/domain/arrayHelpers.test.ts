/*
 * Runs the list look-ups, the merge by key and the tick-box order against small literal lists.
 * Where a result is compared with `toBe`, the very row of the list has to come back, not a copy.
 */
import { expect, test } from 'vitest';
import {
  containsObject,
  findIndexByKeyValue,
  findObjectByKeyValue,
  getIdListOfArrayElements,
  getObjectByName,
  mergeArraysByUniqueKeys,
  sortCheckBoxItems,
} from './arrayHelpers.ts';

const rows = [
  { id: 'a', name: 'Lamp' },
  { id: 'b', name: 'Plug' },
];

test('rows are found by a value', () => {
  expect(findObjectByKeyValue(rows, 'id', 'b')).toBe(rows[1]);
  expect(getObjectByName(rows, 'Lamp')).toBe(rows[0]);
  expect([findIndexByKeyValue(rows, 'id', 'b'), findIndexByKeyValue(rows, 'id', 'c')]).toEqual([1, -1]);
  // Equality is deep and whole: a copy of a row counts as contained, a part of it doesn't.
  expect([containsObject(rows, { ...rows[0] }), containsObject(rows, { id: 'a' })]).toEqual([true, false]);
  expect(getIdListOfArrayElements(rows)).toEqual(['a', 'b']);
});

test('an added row takes the place of the one with the same key, in the list itself', () => {
  // A copy, since the merge changes its target and `rows` is shared by the tests.
  const target = [...rows];
  const [lamp, door] = [
    { id: 'a', name: 'Floor lamp' },
    { id: 'c', name: 'Door' },
  ];
  // Key `a` keeps its first position but gets the new row, and `c` goes to the end although it is
  // handed in first.
  mergeArraysByUniqueKeys(target, [door, lamp], 'id');
  expect(target).toEqual([lamp, rows[1], door]);
});

test('ticks are listed by title without regard to capitals, then by description', () => {
  const items = [
    { title: 'b' },
    { title: 'A', description: 'Hall' },
    {},
    { title: 'a', description: 'Bath' },
  ];
  // A missing title counts as empty and so comes first; `a` and `A` tie, so Bath goes before Hall.
  expect(sortCheckBoxItems(items)).toEqual([items[2], items[3], items[1], items[0]]);
});
