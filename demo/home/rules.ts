import { generalStatic } from '../../src/config/generalStatic.ts';
import type { InteractionDto, RuleDto } from '../../src/records/ruleRecords.ts';
import { Refusal } from '../server/answers.ts';
import { actions as actionTypes, runAction } from './actions.ts';
import { type Expression, valueOf } from './expressions.ts';
import type { Home } from './home.ts';

const { TRIGGER_TYPE } = generalStatic;

/** Two rules that start each other would never rest. */
const shortestRest = 100;

const isActive = ({ validFrom, validTo }: InteractionDto) =>
  !validFrom || !validTo || Date.parse(validTo) > Date.now();

const hold = (home: Home, conditions: Expression[] = [], properties?: Record<string, unknown>) =>
  conditions.every((condition) => valueOf(condition, { home, properties }) === true);

function runActions(home: Home, { actions = [] }: RuleDto): void {
  for (const { id: _sameEveryTime, tags: _editors, ...action } of actions) {
    try {
      runAction(home, action);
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

/** Runs the rules of the home when things happen there. */
export function followRules(home: Home): void {
  const resting = new Map<string, number>();

  home.onReport((source, properties) => {
    for (const interaction of home.interactions.values()) {
      if (!isActive(interaction)) continue;
      for (const rule of interaction.rules) {
        const fires = rule.triggers?.some(
          (trigger) =>
            trigger.type === TRIGGER_TYPE.EVENT &&
            trigger.source === source &&
            hold(home, trigger.conditions, properties),
        );
        if (!fires || (resting.get(rule.id) ?? 0) > Date.now()) continue;
        const rest = Math.max(shortestRest, (interaction.freezeTime ?? 0) * 1000 * home.schedule.factor);
        resting.set(rule.id, Date.now() + rest);
        home.schedule.after((rule.conditionsEvaluationDelay ?? 0) * 1000, () => {
          if (hold(home, rule.constraints as Expression[], properties)) runActions(home, rule);
        });
      }
    }
  });
}
