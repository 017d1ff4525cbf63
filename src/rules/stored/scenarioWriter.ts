/*
 * Turns scenarios and rules of the editor's model into records for the central unit. For one rule,
 * writeRule builds the triggers, constraints and actions around one shared RecordGroups, and
 * afterwards judges from those groups whether something is lacking. One caller takes the record
 * from that result, the other the verdict. For a whole scenario, createInteractionDTO puts ready
 * rules before newly written ones and adds tags, times and validity.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { setActive } from '../../data/domain/scenarioDtoHelpers.ts';
import { createTimestamp } from '../../data/domain/shcTimeHelpers.ts';
import type { InteractionDto, RecordTags, RuleDto } from '../../records/ruleRecords.ts';
import { InteractionValueStore } from '../model/interactionValueStore.ts';
import type { Scenario } from '../model/scenario.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import type { ScenarioRule } from '../model/scenarioRule.ts';
import { addTag, initTags, type TaggedRecord } from './dtoTagHelpers.ts';
import { RecordGroups } from './recordGroups.ts';
import { createActionsDto } from './ruleActions.ts';
import { createConstraintDto } from './ruleConstraints.ts';
import { createCustomTriggersDto, createTriggerDto } from './ruleTriggers.ts';
import { handleViaUi } from './triggerDtoBuilders.ts';

const { AddToHomeScreenTag, CategoryTag, DescriptionTag, SPECIAL_DEVICES_IDS, TEMPLATE_RULE_ID } =
  staticConfig.generalStatic;

/**
 * Any falsy value gives an empty text, so undefined, 0 and false are written alike.
 */
export const getDtoTag = (name: string, value: unknown): Record<string, string> => ({
  [name]: value ? String(value) : '',
});

export function handleAddToHomeScreen(record: TaggedRecord, onHomeScreen: boolean): void {
  if (!onHomeScreen) return;
  initTags(record);
  addTag(record, AddToHomeScreenTag, 'true');
}

/**
 * Rule ids are compared and written in this form: 'a-b' becomes 'ab'.
 */
const withoutHyphens = (id: string): string => id.replaceAll('-', '');

type RuleSpec = Pick<ScenarioRule, 'id' | 'triggers' | 'conditions' | 'actions' | 'delayTime' | 'tags'>;

/** A trigger that a template leaves to the user. Without its value it would fire at every event of its devices. */
const isLeftOpen = (interaction: ScenarioInteraction): boolean =>
  interaction.optional && !interaction.storedParts && !interaction.isValid();

/** Complete for the user, and not or not all in the records. */
function isLacking(interaction: ScenarioInteraction, groups: RecordGroups): boolean {
  const { id, ruleId, capability, storedParts } = interaction;
  // A start by hand is a tag of the rule.
  if (storedParts || capability?.nameId === SPECIAL_DEVICES_IDS.ViaUiId) return false;
  // Parts that a plug-in has filed count as written, even when no record was begun for the
  // interaction itself.
  const isWritten = groups.begun.includes(interaction) || InteractionValueStore.hasParts(ruleId, id);
  // A failure or an incomplete device counts even if other records of the interaction exist. An
  // interaction that is not valid and has neither is not reported.
  return (
    InteractionValueStore.hasFailure(ruleId, id) ||
    groups.incomplete.has(interaction) ||
    (interaction.isValid() && !isWritten)
  );
}

interface WrittenRule {
  record: RuleDto;
  lacksParts: boolean;
}

function writeRule(model: RuleSpec): WrittenRule {
  const { id, conditions, actions, delayTime, tags } = model;
  const triggers = model.triggers.filter((trigger) => !isLeftOpen(trigger));
  // Made from the remaining triggers, so that one left open is not counted as lacking. All
  // builders share this instance, which ties a trigger to its constraints.
  const groups = new RecordGroups([...triggers, ...conditions, ...actions]);
  // The builders get the id as the model has it; only the record's id loses its hyphens.
  const rule: RuleDto = {
    id: withoutHyphens(id),
    triggers: [
      ...createTriggerDto(triggers, id, groups),
      ...groups.records('triggers', conditions),
      ...createCustomTriggersDto(triggers, id, groups),
    ],
    constraints: [...groups.records('constraints', triggers), ...createConstraintDto(conditions, id, groups)],
    actions: createActionsDto(actions, id, groups),
    conditionsEvaluationDelay: delayTime,
  };
  handleViaUi(triggers, rule);
  if (tags[TEMPLATE_RULE_ID]) {
    initTags(rule);
    addTag(rule, TEMPLATE_RULE_ID, tags[TEMPLATE_RULE_ID]);
  }
  const interactions = [...triggers, ...conditions, ...actions];
  // Must come after the builders, since it reads what they have noted in the groups.
  return { record: rule, lacksParts: interactions.some((each) => isLacking(each, groups)) };
}

export const createRuleDTO = (model: RuleSpec): RuleDto => writeRule(model).record;

/** Whether a plug-in has failed to write a part of it. Such a scenario must not be saved. */
export const lacksParts = ({ rules }: Scenario): boolean => rules.some((rule) => writeRule(rule).lacksParts);

/** A whole new record of a scenario, for the central unit. */
export function createInteractionDTO(scenario: Scenario): InteractionDto {
  const { name, description, category, isActive, showActive } = scenario.getMetadata();
  const now = createTimestamp();
  const ready = scenario.rulesDTO ?? [];
  // A ready record stands in for the model's rule of the same id: 'ab' here keeps 'a-b' from being
  // written again.
  const isReady = new Set(ready.map(({ id }) => id));
  // Later entries win, so a tag of the scenario replaces a description or category of the same
  // name.
  const tags: RecordTags = {
    ...getDtoTag(DescriptionTag, description),
    ...(category && getDtoTag(CategoryTag, category)),
    ...scenario.tags,
  };
  const record: InteractionDto = {
    // As it is: another app may have stored it with hyphens.
    id: scenario.id,
    name: name ?? '',
    tags,
    created: now,
    modified: now,
    freezeTime: scenario.freezeTime,
    rules: [
      ...ready,
      ...scenario.rules.filter(({ id }) => !isReady.has(withoutHyphens(id))).map(createRuleDTO),
    ],
  };
  handleAddToHomeScreen(record, scenario.addToHomeScreen);
  // An inactive scenario whose state is not shown is left as it is.
  if (showActive && !isActive) setActive(record, false);
  return record;
}
