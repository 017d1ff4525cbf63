import { staticConfig } from '../config/staticConfig.ts';
import { newId } from '../data/domain/uniqueId.ts';

type Tags = Record<string, string>;
export type BehaviourType = 'Triggers' | 'Conditions' | 'Actions';

export interface ScenarioInteraction {
  id: string;
  ruleId: string;
  capability?: any;
  devices: any[];
  behaviour?: { behaviourType: BehaviourType; item?: any };
  deviceByDeviceSelected?: boolean;
  tags: Tags;
}

export interface ScenarioMetadata {
  name?: string;
  description?: string;
  category?: string;
  isActive: boolean;
  showActive: boolean;
}

/** No private method of the rule: deep copies don't have those. */
const ofType = ({ interactions }: ScenarioRule, type: BehaviourType): ScenarioInteraction[] =>
  interactions.filter(({ behaviour }) => behaviour?.behaviourType === type);

/** One rule of a scenario as the editor holds it. */
export class ScenarioRule {
  id = newId();
  delayTime = 0;
  readonly tags: Tags = {};
  interactions: ScenarioInteraction[] = [];

  get triggers(): ScenarioInteraction[] {
    return ofType(this, 'Triggers');
  }
  get conditions(): ScenarioInteraction[] {
    return ofType(this, 'Conditions');
  }
  get actions(): ScenarioInteraction[] {
    return ofType(this, 'Actions');
  }

  /** Started by events, or by hand when it is marked so. */
  get canRun(): boolean {
    const { RunFromUiTag } = staticConfig.generalStatic;
    return this.actions.length > 0 && (this.triggers.length > 0 || Boolean(this.tags[RunFromUiTag]));
  }

  addOrUpdateInteraction(interaction: ScenarioInteraction): void {
    const known = this.interactions.find(({ id }) => id === interaction.id);
    if (!known) return void this.interactions.push(interaction);
    const { capability, behaviour, devices, deviceByDeviceSelected } = interaction;
    Object.assign(known, { capability, behaviour, devices, deviceByDeviceSelected });
  }

  deleteInteractionById(interactionId: string): boolean {
    const before = this.interactions.length;
    this.interactions = this.interactions.filter(({ id }) => id !== interactionId);
    return before - this.interactions.length === 1;
  }
}

/** A rule set as the editor holds it. The store replaces it by a deep copy on every change: fields only. */
export class Scenario implements ScenarioMetadata {
  id = newId();
  name?: string;
  description?: string;
  category?: string;
  isActive = false;
  showActive = false;
  isInEditMode = false;
  isPredefinedScenario = false;
  freezeTime = 0;
  tags: Tags = {};
  rules: ScenarioRule[] = [];

  getRule(ruleId: string): ScenarioRule | undefined {
    return this.rules.find(({ id }) => id === ruleId);
  }

  addRule(rule: ScenarioRule): void {
    this.rules.push(rule);
  }

  deleteRule(ruleId: string): boolean {
    const before = this.rules.length;
    this.rules = this.rules.filter(({ id }) => id !== ruleId);
    return before - this.rules.length === 1;
  }

  deleteInteractionFromRule(ruleId: string, interactionId: string): boolean {
    return this.getRule(ruleId)?.deleteInteractionById(interactionId) ?? false;
  }

  /** Times that no longer have anything to wait for go back to none. */
  tryResetDelayOrFreezeTimers(ruleId: string): void {
    const rule = this.getRule(ruleId);
    if (rule && !rule.triggers.length && !rule.conditions.length) rule.delayTime = 0;
    if (!this.rules.some(({ canRun }) => canRun)) this.freezeTime = 0;
  }

  setMetadata({ name, description, category, isActive, showActive }: ScenarioMetadata): void {
    Object.assign(this, { name, description, category, isActive, showActive });
  }
}
