import type { InteractionDto, RuleDto, TriggerDto } from '../../src/records/ruleRecords.ts';
import { chance } from './chance.ts';
import type { Home } from './home.ts';
import { offsetOf } from './localTime.ts';
import { timeOfDay } from './ruleTriggers.ts';
import { day } from './timeSpans.ts';

export type TriggerOfRule = [InteractionDto, RuleDto, TriggerDto];

/** The unit chooses the moments: an "Initiator" fires some times in its span, its "Follower" some time after it. */
export function followLifelikeTriggers(
  home: Home,
  triggersNow: () => Iterable<TriggerOfRule>,
  start: (interaction: InteractionDto, rule: RuleDto) => void,
): void {
  /** The days for which the moments of an initiator are chosen. */
  const chosen = new WeakMap<TriggerDto, number>();

  const followersOf = (id: unknown): TriggerOfRule[] =>
    [...triggersNow()].filter(
      ([, , { subtype, properties }]) => subtype === 'Follower' && properties?.masterTriggerId === id,
    );

  function initiate([interaction, rule, trigger]: TriggerOfRule): void {
    // It may have been changed or switched off meanwhile.
    if (![...triggersNow()].some(([, , each]) => each === trigger)) return;
    start(interaction, rule);
    for (const [, follower, { properties = {} }] of followersOf(trigger.properties?.id)) {
      const { minDelayTime: min = 0, maxDelayTime: max = min } = properties;
      const seconds = min + (max - min) * chance(`${follower.id}${Date.now()}`);
      home.schedule.after(seconds * 1000, () => start(interaction, follower));
    }
  }

  home.onClock((_from, now) => {
    const offset = offsetOf(home, now);
    const today = Math.floor((now + offset) / day);
    const time = (now + offset) % day;
    for (const found of triggersNow()) {
      const [, , trigger] = found;
      if (trigger.subtype !== 'Initiator' || chosen.get(trigger) === today) continue;
      const { startTime = '', endTime = '', maxSwitchCount = 1 } = trigger.properties ?? {};
      // A span may end at midnight.
      const end = timeOfDay(endTime, offset) || day;
      if (time < timeOfDay(startTime, offset) || time >= end) continue;
      chosen.set(trigger, today);
      const luck = `${found[1].id}${today}`;
      const times = Math.ceil(maxSwitchCount * chance(luck)) || 1;
      for (let index = 0; index < times; index++) {
        home.schedule.after((end - time) * chance(`${luck}/${index}`), () => initiate(found));
      }
    }
  });
}
