import { baseTemperature, type HeatingPlan, heatingPlans } from '../data/heatingPlans.ts';
import { linkOfRoom } from '../data/household.ts';
import { weekdayBit } from './localTime.ts';
import { sampled, type SignalKind } from './signals.ts';
import { hour } from './timeSpans.ts';
import { utcOffset } from './unitKinds.ts';

function targetAt(plan: HeatingPlan, time: number): number {
  const local = time + utcOffset('Europe/Berlin', new Date(time)) * 60_000;
  const clock = new Date(local).toISOString().slice(11, 19);
  const today = Object.keys(plan).find((mask) => Number(mask) & weekdayBit(local));
  return plan[Number(today)]?.findLast(([start]) => start <= clock)?.[1] ?? baseTemperature;
}

/** In a room that has a heating plan, its rules have set the target until now. */
export const byPlan =
  (without: SignalKind): SignalKind =>
  (key) => {
    const planned = Object.entries(heatingPlans).find(([room]) => key.startsWith(`${linkOfRoom(room)}/`));
    return planned ? sampled((time) => targetAt(planned[1], time), hour / 4) : without(key);
  };
