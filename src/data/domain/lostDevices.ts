import { isPlainObject, mapValues } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import type { ActionDto, EquationPart, InteractionDto, RuleDto } from '../../records/ruleRecords.ts';
import { getIdFromLinkPath } from './linkHelpers.ts';

/** Templates of rules that one wizard makes for several devices alike: they go on without one of them. */
const templates = ['WindowReduction', 'EcoOverwrite', 'VirtualResident'];

const isOfSeveralDevices = ({ tags }: InteractionDto): boolean =>
  templates.includes(tags?.[staticConfig.generalStatic.TEMPLATE_ID]);

/** Whatever part of a record it is. */
function namedBy(part: unknown): string[] {
  if (typeof part === 'string') return /^\/?capability\//.test(part) ? [getIdFromLinkPath(part)] : [];
  return Array.isArray(part) || isPlainObject(part) ? Object.values(part).flatMap(namedBy) : [];
}

/** The capabilities that such a rule needs. None of other rules. */
export const getSharedCapabilities = (scenario: InteractionDto): string[] =>
  isOfSeveralDevices(scenario) ? [...new Set(namedBy(scenario.rules))] : [];

type IsLost = (capabilityId: string) => boolean;

/** A heating circuit is as warm as the warmest wish. Its own alone is no reason for a rule. */
function followOthers(part: EquationPart, isLeft: (part: unknown) => boolean): EquationPart {
  if (part.type !== 'Max') return part;
  const wishes = Object.values(part.params ?? {}).filter(isLeft);
  if (wishes.length < 2) return part;
  return { ...part, params: Object.fromEntries(wishes.map((wish, index) => [`operand_${index + 1}`, wish])) };
}

function withoutLost(rule: RuleDto, isLost: IsLost): RuleDto {
  const isLeft = (part: unknown) => !namedBy(part).some(isLost);
  const { triggers = [], constraints = [], actions = [] } = rule;
  const follow = (action: ActionDto): ActionDto =>
    action.params
      ? { ...action, params: mapValues(action.params, (part) => followOthers(part, isLeft)) }
      : action;
  return {
    ...rule,
    triggers: triggers.filter(isLeft),
    constraints: constraints.filter(isLeft),
    actions: actions.map(follow).filter(isLeft),
  };
}

/**
 * The rule as its wizard would write it without the devices that are gone. The same record when none is, or when too
 * little is left for a rule.
 */
export function leaveOutLost(scenario: InteractionDto, isLost: IsLost): InteractionDto {
  if (!getSharedCapabilities(scenario).some(isLost)) return scenario;
  const rules = scenario.rules
    .map((rule) => withoutLost(rule, isLost))
    .filter(({ triggers, actions }) => triggers!.length && actions!.length);
  return rules.length ? { ...scenario, rules } : scenario;
}
