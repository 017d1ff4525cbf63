/*
 * Builds the plain records that a stored rule keeps for its triggers and their conditions. A
 * trigger points to its source by a capability path, and the conditions are built apart from it,
 * so a caller adds them to the list that starts empty. The custom kind carries its values and tags
 * as objects keyed by parameter name. While the builders return new objects, handleViaUi changes
 * the rule it is given.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import type { ConstraintDto, TriggerDto } from '../../records/ruleRecords.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { createConditionDTOWithTwoParams } from './constraintDtoBuilders.ts';
import { addTag, initTags, type TaggedRecord } from './dtoTagHelpers.ts';
import { createOperatorParameter } from './ruleParameterBuilders.ts';

const { EVENT_TYPE_STATE_TYPE, RunFromUiTag, SPECIAL_DEVICES_IDS, TRIGGER_TYPE } = staticConfig.generalStatic;

interface NamedValue {
  parameterName: string;
  value: unknown;
}

export interface CustomTriggerSpec {
  actionUrl?: string;
  namespace?: string;
  values?: NamedValue[];
  tags?: NamedValue[];
}

/** Fires at every event of that type. */
export const createTriggerWithNoConditionsDTO = (
  capabilityId: string,
  eventType?: string,
): TriggerDto & { conditions: ConstraintDto[] } => ({
  type: TRIGGER_TYPE.EVENT,
  source: `/capability/${capabilityId}`,
  eventType: eventType || EVENT_TYPE_STATE_TYPE,
  conditions: [],
});

/** A condition on the event itself. */
export const createTriggerConditionDTO = (
  stateName: string,
  value: unknown,
  operator?: string,
  onlyCheck = false,
): ConstraintDto =>
  createConditionDTOWithTwoParams(createOperatorParameter(operator), { stateName, onlyCheck }, value);

/**
 * A parameterName that occurs twice keeps its last value.
 */
const toRecord = (values: NamedValue[]): Record<string, unknown> =>
  Object.fromEntries(values.map(({ parameterName, value }) => [parameterName, value]));

/**
 * Without values or tags the key is left out; an empty array still gives an empty object. An empty
 * actionUrl counts as missing and becomes 'SetState'.
 */
export const createCustomTriggerDTO = (
  { actionUrl, namespace, values, tags }: CustomTriggerSpec,
  capabilityId: string,
): TriggerDto => ({
  type: TRIGGER_TYPE.CUSTOM,
  subtype: actionUrl || 'SetState',
  source: `/capability/${capabilityId}`,
  ...(values && { properties: toRecord(values) }),
  namespace,
  ...(tags && { tags: toRecord(tags) }),
});

/** Marks a rule that the user starts by hand. */
export function handleViaUi(triggers: readonly ScenarioInteraction[], rule: TaggedRecord): void {
  if (!triggers.some(({ capability }) => capability?.nameId === SPECIAL_DEVICES_IDS.ViaUiId)) return;
  initTags(rule);
  addTag(rule, RunFromUiTag, 'True');
}
