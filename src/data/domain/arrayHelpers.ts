import { isEqual } from 'es-toolkit';
import { compareNames } from '../../text/nameOrder.ts';

/** Look-ups in lists of records; handed to plug-ins as they are. */

type Row = Record<string, any>;

export const findObjectByKeyValue = <T extends Row>(
  list: readonly T[],
  key: string,
  value: unknown,
): T | undefined => list.find((row) => row[key] === value);

export const findIndexByKeyValue = (list: readonly Row[], key: string, value: unknown): number =>
  list.findIndex((row) => row[key] === value);

export const getObjectByName = <T extends Row>(list: readonly T[], name: string): T | undefined =>
  findObjectByKeyValue(list, 'name', name);

export const containsObject = (list: readonly unknown[], object: unknown): boolean =>
  list.some((entry) => isEqual(entry, object));

export const getIdListOfArrayElements = <T extends { id: unknown }>(list: readonly T[]): T['id'][] =>
  list.map(({ id }) => id);

/** Changes the target: an added row takes the place of the one with the same key. */
export function mergeArraysByUniqueKeys<T extends Row>(target: T[], added: readonly T[], key: string): void {
  const rows = new Map([...target, ...added].map((row) => [row[key], row]));
  target.splice(0, target.length, ...rows.values());
}

/** By title, then by description, in a new list. */
export const sortCheckBoxItems = <T extends { title?: string; description?: string }>(
  items: readonly T[],
): T[] =>
  items.toSorted(
    (one, other) =>
      compareNames(one.title ?? '', other.title ?? '') ||
      compareNames(one.description ?? '', other.description ?? ''),
  );
