import { type JudgedRule, isRuleValid } from './ruleValidity.ts';

interface JudgedScenario {
  rules: readonly JudgedRule[];
}

/** Whether a scenario may be saved as it is. */
export const isValid = ({ rules }: JudgedScenario): boolean => rules.length > 0 && rules.every(isRuleValid);

export const haveValidRules = ({ rules }: JudgedScenario): boolean => rules.some(isRuleValid);

/** A scenario needs a name. It may lack a category, but not have an empty one. */
export const isValidMetadata = (metadata: { name?: string; category?: unknown } | undefined): boolean =>
  Boolean(metadata?.name?.trim()) && metadata?.category !== '';
