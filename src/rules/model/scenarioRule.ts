import type { BehaviourType } from '../../records/ruleDeclarations.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { newId } from '../../text/uniqueId.ts';
import type { ScenarioInteraction } from './scenarioInteraction.ts';
import { findByTag, type Tags } from './tags.ts';

/** One rule of a scenario as the editor holds it. */
export class ScenarioRule {
  id = newId();
  readonly name: string = coreLocalise('CustomScenario_Rule');
  /** Triggers, conditions and actions, in the order in which they were added. */
  interactions: ScenarioInteraction[] = [];
  readonly tags: Tags = {};

  /** Seconds between the trigger and the look at the conditions. */
  delayTime = 0;
  /** What a ready-made template says of the delay. */
  delayDisplayTime?: any;
  delayRange?: any;
  delayReadOnly = false;

  get countInteractions(): number {
    return this.interactions.length;
  }
  get triggers(): ScenarioInteraction[] {
    return ofType(this, 'Triggers');
  }
  get conditions(): ScenarioInteraction[] {
    return ofType(this, 'Conditions');
  }
  get actions(): ScenarioInteraction[] {
    return ofType(this, 'Actions');
  }

  addTag(tags: Tags): void {
    Object.assign(this.tags, tags);
  }

  deleteTagByName(name: string): void {
    delete this.tags[name];
  }

  getInteractionByTag(tag: Tags): ScenarioInteraction | undefined {
    return findByTag(this.interactions, tag);
  }

  addInteraction(interaction: ScenarioInteraction): void {
    this.interactions.push(interaction);
  }

  addInteractionArray(interactions: readonly ScenarioInteraction[]): void {
    this.interactions = [...this.interactions, ...interactions];
  }

  addOrUpdateInteraction(interaction: ScenarioInteraction): void {
    const known = this.getInteraction(interaction.id);
    if (known) known.updateWith(interaction);
    else this.addInteraction(interaction);
  }

  getInteraction(interactionId: string): ScenarioInteraction | undefined {
    return this.interactions.find(({ id }) => id === interactionId);
  }

  deleteInteractionById(interactionId: string): boolean {
    const before = this.interactions.length;
    this.interactions = this.interactions.filter(({ id }) => id !== interactionId);
    return before - this.interactions.length === 1;
  }

  /** Only for ready-made rules. A rule of the user's own is judged by `ruleValidity`. */
  isValid(): boolean {
    const valid = this.interactions.filter((interaction) => interaction.isValid());
    const has = (type: BehaviourType) => valid.some(({ behaviour }) => behaviour?.behaviourType === type);
    return (
      this.interactions.every((interaction) => interaction.optional || valid.includes(interaction)) &&
      has('Triggers') &&
      has('Actions')
    );
  }
}

/** No private method of the rule: deep copies don't have those. */
const ofType = ({ interactions }: ScenarioRule, type: BehaviourType): ScenarioInteraction[] =>
  interactions.filter(({ behaviour }) => behaviour?.behaviourType === type);
