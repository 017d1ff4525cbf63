/*
 * Finds entries of a template's step by their id and tells whether an entry's value or bubble is
 * read-only. Both of these checks rest on definitionOf, which takes the entry's first behaviour of
 * the given type.
 */
import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import type {
  ScenarioTemplate,
  TemplateBehaviour,
  TemplateEntry,
  TemplateStep,
} from '../../records/scenarioTemplate.ts';
import { getTemplateBehaviourKey, getTemplateBehaviours } from './templateLookups.ts';

const withId = (entries: readonly TemplateEntry[] | undefined, id: string): TemplateEntry | undefined =>
  entries?.find(({ Id }) => Id === id);

/**
 * An id that occurs on both sides gives the entry from Then.
 */
export const getTemplateInteractionFromStepById = (
  { When, Then }: TemplateStep,
  entryId: string,
): TemplateEntry | undefined => withId(Then, entryId) ?? withId(When, entryId);

/** Looks at the first rule only. @public */
export function getTemplateInteractionByIdAndBehaviourType(
  { Rules }: ScenarioTemplate,
  entryId: string,
  behaviourType: BehaviourType,
): TemplateEntry | undefined {
  const step = Rules?.[0]?.Steps?.[0];
  return withId(behaviourType === 'Actions' ? step?.Then : step?.When, entryId);
}

/**
 * The key comes from the same map that is read here, so the map exists whenever there is a key.
 */
function definitionOf(entry: TemplateEntry, behaviourType: BehaviourType): TemplateBehaviour | undefined {
  const key = getTemplateBehaviourKey(entry, behaviourType);
  return key === undefined ? undefined : getTemplateBehaviours(entry, behaviourType)![key];
}

export const isBehaviourValueReadOnly = (entry: TemplateEntry, behaviourType: BehaviourType): boolean =>
  Boolean(definitionOf(entry, behaviourType)?.ReadOnly);

/**
 * Unlike the value, the bubble is read-only when there is no definition. A BubbleReadOnly of false
 * wins over a ReadOnly of true, since ?? passes over only null and undefined.
 */
export function isBehaviourBubbleReadOnly(entry: TemplateEntry, behaviourType: BehaviourType): boolean {
  const definition = definitionOf(entry, behaviourType);
  return !definition || Boolean(definition.BubbleReadOnly ?? definition.ReadOnly);
}
