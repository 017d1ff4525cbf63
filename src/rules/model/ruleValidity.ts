import { staticConfig } from '../../config/staticConfig.ts';
import type { RuleDto } from '../../records/ruleRecords.ts';
import type { BehaviourItem } from './behaviourItem.ts';
import type { ScenarioInteraction } from './scenarioInteraction.ts';
import type { Tags } from './tags.ts';

interface Part extends Partial<Pick<ScenarioInteraction, 'storedParts' | 'isLost'>> {
  behaviour?: Pick<BehaviourItem, 'item'>;
}

/** A rule of the editor, or of a wizard that has its own. */
export interface JudgedRule {
  triggers?: readonly Part[];
  customTriggers?: readonly unknown[];
  conditions?: readonly Part[];
  actions?: readonly Part[];
  tags?: Tags;
}

const isFilled = (list: readonly unknown[] | undefined): boolean => Boolean(list?.length);

const hasTriggers = ({ triggers, customTriggers }: JudgedRule): boolean =>
  isFilled(triggers) || isFilled(customTriggers);

/** The user may start it in the app. */
const runsFromUi = (tags: Record<string, unknown> | undefined): boolean =>
  Boolean(tags?.[staticConfig.generalStatic.RunFromUiTag]);

/** No plug-in knows it, or its device is gone: the editor can only delete it. */
export const isUnknown = ({ behaviour }: Part): boolean =>
  Boolean(behaviour?.item?.id?.includes(staticConfig.generalStatic.OPERATOR_UNKNOWN));

/** What another app has made is saved as it was read. */
export const canBeSaved = (part: Part): boolean =>
  !isUnknown(part) || (part.storedParts !== undefined && !part.isLost);

/** Whether a rule may be saved as it is. */
export function isRuleValid(rule: JudgedRule): boolean {
  const { triggers = [], conditions = [], actions = [], tags } = rule;
  return (
    actions.length > 0 &&
    (hasTriggers(rule) || runsFromUi(tags)) &&
    [...triggers, ...conditions, ...actions].every(canBeSaved)
  );
}

/** The same question about a stored rule. */
export const isInteractionEntityRuleValid = ({ triggers, actions, tags }: RuleDto): boolean =>
  isFilled(actions) && (isFilled(triggers) || runsFromUi(tags));
