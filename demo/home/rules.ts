import type { ActionDto, InteractionDto, RuleDto, TriggerDto } from '../../src/records/ruleRecords.ts';
import { Refusal } from '../server/answers.ts';
import { actions as actionTypes, runAction } from './actions.ts';
import { type Expression, valueOf } from './expressions.ts';
import type { Home, ThingEvent } from './home.ts';
import { followLifelikeTriggers, type TriggerOfRule } from './lifelikeTriggers.ts';
import { hold, isEvent, lastDue, vigilOf } from './ruleTriggers.ts';

/** Two rules that start each other would never rest. */
const shortestRest = 100;

const isActive = ({ validFrom, validTo }: InteractionDto) =>
  !validFrom || !validTo || Date.parse(validTo) > Date.now();

/** Parameters may be worked out from the states of the home. */
function withValues(home: Home, params: ActionDto['params'] = {}): ActionDto['params'] {
  return Object.fromEntries(
    Object.entries(params).map(([name, part]) => [
      name,
      { type: 'Constant', value: valueOf(part as Expression, { home }) },
    ]),
  );
}

function runActions(home: Home, { actions = [] }: RuleDto): void {
  for (const { id: _sameEveryTime, tags: _editors, ...action } of actions) {
    try {
      runAction(home, { ...action, params: withValues(home, action.params) }, true);
    } catch (error) {
      // A device may be gone, or the action unknown: the others still run.
      if (!(error instanceof Refusal)) throw error;
    }
  }
}

/** Somebody pressed the rule's button in the app. */
actionTypes.TriggerRule = (home, _id, { ruleId }) => {
  const rules = [...home.interactions.values()].flatMap(({ rules: all }) => all);
  const rule = rules.find(({ id }) => id === ruleId);
  if (!rule) throw new Refusal('entityNotFound', `There is no rule ${ruleId}`);
  runActions(home, rule);
  return {};
};

/** Runs the rules of the home when things happen there, and at their times. */
export function followRules(home: Home): void {
  const resting = new Map<string, number>();
  /** States that have to last for a while, by the triggers that wait for them. */
  const vigils = new Map<TriggerDto, () => void>();

  function start({ freezeTime = 0 }: InteractionDto, rule: RuleDto, properties?: ThingEvent['properties']) {
    if ((resting.get(rule.id) ?? 0) > Date.now()) return;
    const rest = Math.max(shortestRest, freezeTime * 1000 * home.schedule.factor);
    resting.set(rule.id, Date.now() + rest);
    home.schedule.after((rule.conditionsEvaluationDelay ?? 0) * 1000, () => {
      if (hold(home, rule.constraints as Expression[], properties)) runActions(home, rule);
    });
  }

  /** Begins to wait when the state comes, and gives up when it goes. */
  function watch(trigger: TriggerDto, { source, properties }: ThingEvent, fire: () => void): void {
    const vigil = vigilOf(trigger);
    if (vigil?.source !== source || !(vigil.state in properties)) return;
    const isHere = properties[vigil.state] === vigil.value;
    if (isHere && vigils.has(trigger)) return;
    vigils.get(trigger)?.();
    vigils.delete(trigger);
    if (!isHere) return;
    // It stays noted when it has fired: the same state reported again is nothing new.
    vigils.set(trigger, home.schedule.after(vigil.seconds * 1000, fire));
  }

  function* triggersNow(): Generator<TriggerOfRule> {
    for (const interaction of home.interactions.values()) {
      if (!isActive(interaction)) continue;
      for (const rule of interaction.rules) {
        for (const trigger of rule.triggers ?? []) yield [interaction, rule, trigger];
      }
    }
  }

  followLifelikeTriggers(home, triggersNow, start);
  home.onEvent((event) => {
    for (const [interaction, rule, trigger] of triggersNow()) {
      if (isEvent(home, trigger, event)) start(interaction, rule, event.properties);
      watch(trigger, event, () => {
        const isStored = home.interactions.get(interaction.id) === interaction;
        if (isStored && isActive(interaction)) start(interaction, rule);
      });
    }
  });
  home.onClock((from, to) => {
    const due = [...triggersNow()].flatMap(([interaction, rule, trigger]) => {
      const time = lastDue(home, trigger, from, to);
      return time === undefined ? [] : [{ time, interaction, rule }];
    });
    // The computer may have slept for a night: what was due last holds.
    for (const { interaction, rule } of due.toSorted((a, b) => a.time - b.time)) start(interaction, rule);
  });
}
