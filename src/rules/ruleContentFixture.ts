import { staticConfig } from '../config/staticConfig.ts';
import type { RuleDto } from '../records/ruleRecords.ts';

const { GROUP_ID_TAG } = staticConfig.generalStatic;

/**
 * For tests: all parts of a rule, those of one interaction together, in an order of their own. Each save gives them a
 * new group id and may move them.
 */
export function contentOf({ triggers = [], constraints = [], actions = [] }: RuleDto): string[] {
  const groups = new Map<unknown, string[]>();
  for (const [kind, parts] of Object.entries({ triggers, constraints, actions })) {
    for (const part of parts) {
      const { [GROUP_ID_TAG]: groupId = part, ...tags } = part.tags ?? {};
      groups.set(
        groupId,
        [...(groups.get(groupId) ?? []), JSON.stringify({ kind, ...part, tags })].toSorted(),
      );
    }
  }
  return [...groups.values()].map((group) => group.join('\n')).toSorted();
}
