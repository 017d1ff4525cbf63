import { generalStatic } from '../../src/config/generalStatic.ts';
import type { TriggerDto } from '../../src/records/ruleRecords.ts';
import { type Expression, valueOf } from './expressions.ts';
import type { Home, ThingEvent } from './home.ts';
import { offsetOf, weekdayBit } from './localTime.ts';
import { day } from './timeSpans.ts';
import { unitKinds } from './unitKinds.ts';

const { TRIGGER_TYPE } = generalStatic;

export const hold = (home: Home, conditions: Expression[] = [], properties?: Record<string, unknown>) =>
  conditions.every((condition) => valueOf(condition, { home, properties }) === true);

export const isEvent = (home: Home, trigger: TriggerDto, { type, source, properties }: ThingEvent): boolean =>
  trigger.type === TRIGGER_TYPE.EVENT &&
  trigger.source === source &&
  trigger.eventType === type &&
  hold(home, trigger.conditions, properties);

/** The state that a trigger waits for, and how long it has to last. */
export interface Vigil {
  source: string;
  state: string;
  value: unknown;
  seconds: number;
}

export function vigilOf({ type, source, properties = {} }: TriggerDto): Vigil | undefined {
  const { stateProperty, stateValue, delaySeconds } = properties;
  if (type !== TRIGGER_TYPE.CUSTOM || !source || !stateProperty) return undefined;
  return { source, state: stateProperty, value: stateValue, seconds: Number(delaySeconds ?? 0) };
}

/** Milliseconds since midnight at home. The oldest units keep the time in UTC, with its date. */
export function timeOfDay(startTime: string, offset: number): number {
  if (startTime.includes('T')) return (Date.parse(startTime) + offset) % day;
  const [hours = 0, minutes = 0, seconds = 0] = startTime.split(':').map(Number);
  return ((hours * 60 + minutes) * 60 + seconds) * 1000;
}

/** The other way round: as the rules of this home keep it. */
export const storedTime = (home: Home, time: number): string =>
  home.unit === unitKinds.classic21
    ? new Date(Date.UTC(2025, 2, 9) + time - offsetOf(home)).toISOString()
    : new Date(time).toISOString().slice(11, 19);

/** When the trigger's time of day came by last, on one of its days. */
export function lastDue(
  home: Home,
  { properties = {} }: TriggerDto,
  from: number,
  to: number,
): number | undefined {
  const { startTime, dayOfWeek } = properties;
  if (!startTime || dayOfWeek === undefined) return undefined;
  const offset = offsetOf(home, to);
  const time = timeOfDay(String(startTime), offset);
  for (let date = Math.floor((to + offset) / day); date * day + time > from + offset; date--) {
    const moment = date * day + time;
    if (moment <= to + offset && Number(dayOfWeek) & weekdayBit(moment)) return moment;
  }
  return undefined;
}
