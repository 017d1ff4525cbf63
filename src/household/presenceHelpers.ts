/*
 * Translates between the words of plug-ins and those of the back end, and wraps and unwraps single
 * state values. The functions keep nothing between calls.
 */
import type { StateItem } from '../data/transport/accountOperations.ts';
import type { StateMap } from '../records/records.ts';

/** Which way a member goes, as plug-ins say it. The back end calls it a direction. */
export type Transition = 'enter' | 'exit';

const directions: Record<Transition, string> = { enter: 'Approaching', exit: 'Departing' };
const locations: Record<number, string> = { 1: 'Home', 2: 'Vicinity', 3: 'Area', 4: 'Away' };

/**
 * 'enter' gives 'Approaching'; a word that is not in the table, such as 'leave', gives 'Unknown'
 * instead of failing.
 */
export const getDirection = (transition: unknown): string =>
  directions[transition as Transition] ?? 'Unknown';

/**
 * Searches the same table backwards; 'Unknown' is not in it and comes back as undefined.
 */
export const getTransition = (direction: unknown): Transition | undefined =>
  (Object.keys(directions) as Transition[]).find((transition) => directions[transition] === direction);

/** @public */
export const getLocation = (number: number): string => locations[number] ?? 'Unknown';

export const item = (name: string, value: unknown): StateItem => ({
  name,
  type: '/entity/Constant',
  constant: { value },
});

export const getStateValue = (map: StateMap | undefined, name: string): any => map?.[name]?.value;

/** One page of a presence history. */
export async function getData<Entry, Shown>(
  page: number,
  pageSize: number,
  start: string,
  end: string,
  fetch: (query: Record<string, string>) => Promise<Entry[]>,
  map: (entry: Entry) => Shown,
): Promise<Shown[]> {
  // The query takes texts only, so both numbers are converted.
  const entries = await fetch({ page: String(page), pageSize: String(pageSize), start, end });
  return entries.map((entry) => map(entry));
}
