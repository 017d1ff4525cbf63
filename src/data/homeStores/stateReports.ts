import type { StateMap } from '../../records/records.ts';
import { onDeInitialize } from '../stores/cleanUps.ts';

// What came first to the phone, a report or a list. The times in them don't tell: the unit has a clock of its own, and its
// lists may name no time at all.

let moments = 0;

/** When each property was last reported, by its device or capability. */
const reports = new Map<string, number>();
onDeInitialize(() => reports.clear());

const keyOf = (id: string, name: string): string => `${id}/${name}`;

export function noteReport(id: string, properties: StateMap): void {
  moments++;
  for (const name of Object.keys(properties)) reports.set(keyOf(id, name), moments);
}

export interface Asked<T> {
  answer: T;
  /** The home may have put the answer together right then. */
  askedAt: number;
}

export async function withMoment<T>(ask: () => Promise<T>): Promise<Asked<T>> {
  const askedAt = moments;
  return { answer: await ask(), askedAt };
}

export const isReportedSince = (askedAt: number, id: string, name: string): boolean =>
  (reports.get(keyOf(id, name)) ?? 0) > askedAt;
