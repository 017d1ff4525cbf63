import { groupBy, isPlainObject, mapValues, uniq } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import type {
  ActionDto,
  ConstraintDto,
  EquationPart,
  InteractionDto,
  RuleDto,
} from '../../records/ruleRecords.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';

const { GROUP_ID_TAG, TEMPLATE_ID } = staticConfig.generalStatic;

/** Templates of rules that one wizard makes for several devices alike: they go on without one of them. */
const templates = ['WindowReduction', 'EcoOverwrite', 'VirtualResident'];

const isOfSeveralDevices = ({ tags }: InteractionDto): boolean => templates.includes(tags?.[TEMPLATE_ID]);

/** The capabilities that a part of a record needs, whatever part it is. */
export function namedBy(part: unknown): string[] {
  if (typeof part === 'string') return /^\/?capability\//.test(part) ? [getIdFromLinkPath(part)] : [];
  return Array.isArray(part) || isPlainObject(part) ? Object.values(part).flatMap(namedBy) : [];
}

/** One condition may ask the same of several devices, such as that all windows are closed. */
function getSharedConditions({ constraints = [] }: RuleDto): ConstraintDto[][] {
  const grouped = constraints.filter((each) => each.tags?.[GROUP_ID_TAG] && namedBy(each).length);
  const groups = Object.values(groupBy(grouped, ({ tags }) => tags![GROUP_ID_TAG]));
  return groups.filter((group) => uniq(namedBy(group)).length > 1);
}

/** The capabilities without which the rule may go on: all of a rule for several devices, else those of shared conditions. */
export const getSharedCapabilities = (scenario: InteractionDto): string[] =>
  uniq(namedBy(isOfSeveralDevices(scenario) ? scenario.rules : scenario.rules.map(getSharedConditions)));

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

/** Of a condition some device has to stay: without it the rule would always act. The same record when nothing goes. */
function withoutLostConditions(rule: RuleDto, isLost: IsLost): RuleDto {
  const going = getSharedConditions(rule).flatMap((group) => {
    const lost = group.filter((constraint) => namedBy(constraint).some(isLost));
    return lost.length < group.length ? lost : [];
  });
  if (!going.length) return rule;
  return { ...rule, constraints: rule.constraints!.filter((constraint) => !going.includes(constraint)) };
}

/**
 * The rule as its wizard would write it without the devices that are gone, or as the editor would. The same record when
 * none is, or when too little is left for a rule.
 */
export function leaveOutLost(scenario: InteractionDto, isLost: IsLost): InteractionDto {
  if (!getSharedCapabilities(scenario).some(isLost)) return scenario;
  if (!isOfSeveralDevices(scenario)) {
    const mended = scenario.rules.map((rule) => withoutLostConditions(rule, isLost));
    return mended.some((rule, index) => rule !== scenario.rules[index])
      ? { ...scenario, rules: mended }
      : scenario;
  }
  const rules = scenario.rules
    .map((rule) => withoutLost(rule, isLost))
    .filter(({ triggers, actions }) => triggers!.length && actions!.length);
  return rules.length ? { ...scenario, rules } : scenario;
}
