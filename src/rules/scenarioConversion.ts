import { staticConfig } from '../config/staticConfig.ts';
import { getScenarioById as getStoredScenario } from '../data/domain/scenarioLookups.ts';
import { Scenario } from './scenario.ts';
import { ScenarioRule } from './scenarioRule.ts';

/** Rule sets are switched off by a validity that lies in the past. */
const isSwitchedOff = (validTo: string | undefined): boolean =>
  Boolean(validTo) && new Date(validTo!) < new Date();

/** The editor's scenario of a stored rule set: metadata, tags and times. Nothing for an unknown id. */
export function getScenarioById(id: string): Scenario | undefined {
  const stored = getStoredScenario(id);
  if (!stored) return undefined;
  const { CategoryTag, DescriptionTag } = staticConfig.generalStatic;
  const scenario = new Scenario();
  Object.assign(scenario, {
    id: stored.id,
    name: stored.name,
    description: stored.tags?.[DescriptionTag],
    category: stored.tags?.[CategoryTag],
    isActive: !isSwitchedOff(stored.validTo),
    freezeTime: stored.freezeTime ?? 0,
    tags: { ...stored.tags },
  });
  scenario.rules = stored.rules.map((record) => {
    const rule = new ScenarioRule();
    Object.assign(rule, { id: record.id, delayTime: record.conditionsEvaluationDelay ?? 0 });
    Object.assign(rule.tags, record.tags);
    return rule;
  });
  return scenario;
}
