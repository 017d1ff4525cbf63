import { airedWith, baseTemperature, type HeatingPlan, heatingPlans } from '../data/heatingPlans.ts';
import { linkOfRoom } from '../data/household.ts';
import { weekdayBit } from './localTime.ts';
import { derived, habit, lastChange, sampled, type SignalKind, steady } from './signals.ts';
import { hour } from './timeSpans.ts';
import { utcOffset } from './unitKinds.ts';

function targetAt(plan: HeatingPlan, time: number): number {
  const local = time + utcOffset('Europe/Berlin', new Date(time)) * 60_000;
  const clock = new Date(local).toISOString().slice(11, 19);
  const today = Object.keys(plan).find((mask) => Number(mask) & weekdayBit(local));
  return plan[Number(today)]?.findLast(([start]) => start <= clock)?.[1] ?? baseTemperature;
}

/** What one of the tables has for the room that the key of a signal begins with. */
const ofRoom = <T>(table: Record<string, T>, key: string): T | undefined =>
  Object.entries(table).find(([room]) => key.startsWith(`${linkOfRoom(room)}/`))?.[1];

/** In a room that has a heating plan, its rules have set the target until now. */
export const byPlan =
  (without: SignalKind): SignalKind =>
  (key) => {
    const plan = ofRoom(heatingPlans, key);
    return plan ? sampled((time) => targetAt(plan, time), hour / 4) : without(key);
  };

/** All others are set by hand. */
export const usualMode: SignalKind = (key) => steady(ofRoom(heatingPlans, key) ? 'Auto' : 'Manu')(key);

/** Whoever airs a room opens all its windows. */
export const airing = habit({ perDay: 4, hours: [6, 22], minutes: 14 });

/** Rules have turned the heating down whenever a window was open. For one that still is, they do so now. */
export const lowWhileOpen =
  (low: number) =>
  (usual: SignalKind): SignalKind =>
  (key) => {
    const now = Date.now();
    const target = usual(key);
    const windows = (ofRoom(airedWith, key) ?? []).map((room) => airing(`${linkOfRoom(room)}/isOpen`));
    const opening = derived(windows, (time) => windows.some((window) => window.at(time)));
    const end = opening.at(now) ? lastChange(opening, now) : now;
    return derived([target, opening], (time) => (time < end && opening.at(time) ? low : target.at(time)));
  };
