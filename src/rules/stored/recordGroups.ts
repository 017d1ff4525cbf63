import { staticConfig } from '../../config/staticConfig.ts';
import type { ActionDto, ConstraintDto, RecordTags, TriggerDto } from '../../records/ruleRecords.ts';
import { newId } from '../../text/uniqueId.ts';
import type { Fragment } from '../model/interactionValueStore.ts';
import { isUnknown } from '../model/ruleValidity.ts';
import type { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { addGroupBehaviourTag } from './dtoTagHelpers.ts';

const { GROUP_ID_TAG } = staticConfig.generalStatic;

interface Lists {
  triggers: TriggerDto;
  constraints: ConstraintDto;
  actions: ActionDto;
}

/** One save of a rule: all records that come from one interaction get the same fresh group id. */
export class RecordGroups {
  readonly #interactions: readonly ScenarioInteraction[];
  readonly #ids = new Map<string, string>();
  /** The interactions that have no record for one of their devices, as its value is missing. */
  readonly incomplete = new Set<ScenarioInteraction>();

  constructor(interactions: readonly ScenarioInteraction[]) {
    this.#interactions = interactions;
  }

  #idOf(interactionId: string): string {
    const id = this.#ids.get(interactionId) ?? newId();
    this.#ids.set(interactionId, id);
    return id;
  }

  /**
   * Parts that no plug-in knows have an interaction each, but stay in the group that they were stored with. Once the others
   * of it were changed, they have one of their own: a group is read as one behaviour.
   */
  #groupOfUnknown(groupId: string | undefined): string | undefined {
    const others = this.#interactions.find(({ id }) => id === groupId);
    return others && !others.storedParts ? `left of ${groupId}` : groupId;
  }

  /** The interactions that have records by now. */
  get begun(): ScenarioInteraction[] {
    return this.#interactions.filter(({ id }) => this.#ids.has(id));
  }

  /** A copy: the record may belong to the value store. */
  tagged<R extends { tags?: RecordTags }>(record: R, { id, deviceByDeviceSelected }: ScenarioInteraction): R {
    const copy = { ...record, tags: { ...record.tags } };
    addGroupBehaviourTag(copy, this.#idOf(id), deviceByDeviceSelected);
    return copy;
  }

  /**
   * The records of the interactions, built or, where nobody has changed the interaction since it was read, as they
   * were stored: the editor's model cannot hold everything that a rule may say.
   */
  records<L extends keyof Lists>(
    list: L,
    interactions: readonly ScenarioInteraction[],
    build: (interaction: ScenarioInteraction) => Lists[L][] = () => [],
  ): Lists[L][] {
    return interactions.flatMap((interaction) => {
      const { id, storedParts } = interaction;
      if (!storedParts) return build(interaction).map((record) => this.tagged(record, interaction));
      const stored = (storedParts[list] ?? []) as Lists[L][];
      const groupOf = ({ tags }: Lists[L]) =>
        (isUnknown(interaction) && this.#groupOfUnknown(tags?.[GROUP_ID_TAG])) || id;
      return stored.map((record) => ({
        ...record,
        tags: { ...record.tags, [GROUP_ID_TAG]: this.#idOf(groupOf(record)) },
      }));
    });
  }

  /** What plug-in code filed for the rule. The unchanged interactions hold their own. */
  filed(fragments: readonly Fragment[], owners: readonly ScenarioInteraction[] = []): any[] {
    const isUnchanged = new Set(
      this.#interactions.filter(({ storedParts }) => storedParts).map(({ id }) => id),
    );
    return fragments
      .filter(({ interactionId }) => !isUnchanged.has(interactionId))
      .map(({ interactionId, value }) => {
        const owner = owners.find(({ id }) => id === interactionId);
        return owner ? this.tagged(value, owner) : value;
      });
  }
}
