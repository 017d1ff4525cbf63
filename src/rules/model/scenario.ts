import { staticConfig } from '../../config/staticConfig.ts';
import type { RuleDto } from '../../records/ruleRecords.ts';
import { newId } from '../../text/uniqueId.ts';
import type { ScenarioInteraction } from './scenarioInteraction.ts';
import type { ScenarioRule } from './scenarioRule.ts';
import { findByTag, type Tags } from './tags.ts';

export interface ScenarioMetadata {
  name?: string;
  description?: string;
  category?: string;
  isActive: boolean;
  showActive: boolean;
}

/** A rule set as the editor holds it. The store replaces it by a deep copy on every change: plain fields only. */
export class Scenario implements ScenarioMetadata {
  id = newId();
  name?: string;
  description?: string;
  /** The home category that it belongs to. */
  category?: string;
  /** The one under which its template was opened. */
  openedIn?: string;
  isActive = false;
  /** The editor offers the switch for `isActive`. */
  showActive = false;
  /** Its home category shows it. */
  addToHomeScreen = false;
  /** It is a stored one, not a new one. */
  isInEditMode = false;
  /** Made from a ready-made template. */
  isPredefinedScenario = false;
  tags: Tags = {};
  /** Seconds after a run in which it doesn't run again. */
  freezeTime = 0;
  rules: ScenarioRule[] = [];
  /** Ready records, written in place of the rules with the same ids. */
  rulesDTO?: RuleDto[];
  templateId?: string;

  addRule(rule: ScenarioRule): void {
    this.rules.push(rule);
  }

  addRules(rules: readonly ScenarioRule[]): void {
    this.rules = [...this.rules, ...rules];
  }

  getRule(ruleId: string): ScenarioRule | undefined {
    return this.rules.find(({ id }) => id === ruleId);
  }

  deleteRule(ruleId: string): boolean {
    const before = this.rules.length;
    this.rules = this.rules.filter(({ id }) => id !== ruleId);
    return before - this.rules.length === 1;
  }

  addTag(tags: Tags): void {
    Object.assign(this.tags, tags);
  }

  deleteTagByName(name: string): void {
    delete this.tags[name];
  }

  getRuleByTag(tag: Tags): ScenarioRule | undefined {
    return findByTag(this.rules, tag);
  }

  deleteInteractionFromRule(ruleId: string, interactionId: string): boolean {
    return this.getRule(ruleId)?.deleteInteractionById(interactionId) ?? false;
  }

  /** Times go with the last part: a part may be deleted only to put another in its place. */
  tryResetDelayOrFreezeTimers(ruleId: string): void {
    const rule = this.getRule(ruleId);
    if (rule?.countInteractions === 0) rule.delayTime = 0;
    if (this.rules.every(({ countInteractions }) => countInteractions === 0)) this.freezeTime = 0;
  }

  addInteractionToRule(ruleId: string, interaction: ScenarioInteraction): void {
    this.getRule(ruleId)?.addInteraction(interaction);
  }

  getInteractionFromRule(ruleId: string, interactionId: string): ScenarioInteraction | undefined {
    return this.getRule(ruleId)?.getInteraction(interactionId);
  }

  getMetadata(): ScenarioMetadata {
    const { name, description, category, isActive, showActive } = this;
    return { name, description, category, isActive, showActive };
  }

  setMetadata({ name, description, category, isActive, showActive }: ScenarioMetadata): void {
    Object.assign(this, { name, description, category, isActive, showActive });
  }

  /** Another app may have added something to a ready-made rule that the template has no sentence for. */
  isToldByTemplate({ tags }: ScenarioInteraction): boolean {
    return this.isPredefinedScenario && Boolean(tags[staticConfig.generalStatic.TEMPLATE_GROUP_ID]);
  }

  /** Only for the notice on the summary: whether each rule has a beginning and an end. */
  isValid(): boolean {
    return this.rules.every(({ triggers, actions }) => triggers.length > 0 && actions.length > 0);
  }

  hasInteraction(): boolean {
    return this.rules.some(({ triggers, actions }) => triggers.length > 0 || actions.length > 0);
  }

  hasInteractionWithCapabilityName(ruleId: string, nameId: string): boolean {
    return this.getRule(ruleId)!.interactions.some(({ capability }) => capability?.nameId === nameId);
  }
}
