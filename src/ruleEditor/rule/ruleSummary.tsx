/*
 * Tells one rule in words, for reading or for the few changes a template allows. The interactions
 * are filtered first and then drawn in the order that the editor uses too. What can be changed
 * depends on three things: whether the scenario comes from a template, whether it is stored and
 * whether it is in edit mode.
 */
import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { getDelayText } from '../../data/domain/timeFormatting.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import { ScenarioInteractionVisibility } from '../../rules/model/scenarioCapabilityType.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import type { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import { findStep } from '../../rules/readyMade/templateLookups.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { classes } from '../../ui/classes.ts';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { SectionHeaderMain, SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { InteractionBlock } from '../steps/interactionBlock.tsx';
import { DeletablePart } from './deletablePart.tsx';
import { EditorRow } from './editorRow.tsx';
import { ThenList, WhenList } from './ruleParts.tsx';
import { TemplateInteractionText } from './templateInteractionText.tsx';

const { DescriptionTag, TEMPLATE_ID, TEMPLATE_RULE_ID } = staticConfig.generalStatic;

/**
 * Asks the cache of the home's scenarios, so a scenario that exists only as an edited copy counts
 * as not stored.
 */
const isStored = ({ id }: Scenario): boolean => entityCache.scenarios.has(id);

export interface RuleSummaryProps {
  rule: ScenarioRule;
  /** Counted from 1. */
  ruleIndex: number;
  scenario: Scenario;
}

/** One rule in words. */
export class RuleSummary extends PromiseTrackingPage<RuleSummaryProps> {
  /** What a saved rule does without is offered when it is edited, and else would tell of a rule that isn't. */
  #told(interactions: ScenarioInteraction[]): ScenarioInteraction[] {
    const { scenario } = this.props;
    if (!isStored(scenario) || scenario.isInEditMode) return interactions;
    // A required interaction stays even without devices. An optional one needs at least one.
    return interactions.filter(({ optional, devices }) => !optional || devices.length > 0);
  }

  /**
   * The order of the cases matters. What the template tells in its own words comes first, in edit
   * mode too. Only then do interactions of a template become deletable while editing, and the rest
   * is read-only.
   */
  #draw = (interaction: ScenarioInteraction): ReactNode => {
    const { scenario } = this.props;
    if (scenario.isToldByTemplate(interaction)) {
      return <TemplateInteractionText scenario={scenario} interaction={interaction} />;
    }
    if (scenario.isPredefinedScenario && scenario.isInEditMode) {
      return <DeletablePart interaction={interaction} scenario={scenario} />;
    }
    return (
      <InteractionBlock
        interaction={interaction}
        scenario={scenario}
        isReadonly
        interactionConditionVisibility={ScenarioInteractionVisibility.ALL}
      />
    );
  };

  /**
   * The delay laid down by the template decides both whether a row is offered and how the time is
   * told. If the template lays down 300 and delayDisplayTime is 240, a delayTime of 300 is told as
   * 240. Once changed to 600 it is told as 600.
   */
  #delay(): ReactNode {
    const { scenario, rule } = this.props;
    const { delayTime, delayDisplayTime, delayReadOnly, tags } = rule;
    const laidDown = findStep(scenario.tags[TEMPLATE_ID], tags[TEMPLATE_RULE_ID])?.Delay;
    // The delay can be changed only in a scenario made from a template, before it is first stored
    // or while it is edited, and not if the rule marks it as read-only.
    const isOpen =
      !delayReadOnly && scenario.isPredefinedScenario && (!isStored(scenario) || scenario.isInEditMode);
    // Without a delay the row stays only as an offer to add one, which needs an open rule and a
    // template with a delay.
    if (delayTime <= 0 && !(isOpen && laidDown)) return null;
    // The template may say it in another way, as long as nobody has changed the time.
    const told = delayTime === laidDown?.Time ? (delayDisplayTime ?? delayTime) : delayTime;
    // Without a click handler the row only informs.
    return (
      <EditorRow
        icon="GR_Icons_System_delay"
        className={classes('delay', delayTime > 0 && (isOpen ? 'added' : 'saved'))}
        onClick={isOpen ? () => this.goTo(`/addDelay/${rule.id}`) : undefined}
      >
        {delayTime > 0
          ? `${coreLocalise('after')} ${getDelayText(told)}`
          : coreLocalise('CustomScenario_AddDelay')}
      </EditorRow>
    );
  }

  override render() {
    const { scenario, rule, ruleIndex } = this.props;
    // The lists are filtered before anything is drawn, so the joining words and the line for
    // "nothing" go by what is told. A single optional trigger without devices leaves an empty list
    // and gives that line.
    const triggers = this.#told(rule.triggers);
    const conditions = this.#told(rule.conditions);
    const actions = this.#told(rule.actions);
    const nothing = <ListItemMain title={coreLocalise('CustomScenario_Nothing')} />;
    // False or empty outside templates or without a description, and the heading then falls back
    // to name and number.
    const description = scenario.isPredefinedScenario && rule.tags[DescriptionTag];
    return (
      <section>
        <SectionHeaderMain>{description || `${rule.name} ${ruleIndex}`}</SectionHeaderMain>
        <SectionHeaderSmall>{coreLocalise('CustomScenario_When')}</SectionHeaderSmall>
        {triggers.length === 0 && nothing}
        <WhenList triggers={triggers} conditions={conditions} delay={this.#delay()} draw={this.#draw} />
        <SectionHeaderSmall>{coreLocalise('CustomScenario_Then')}</SectionHeaderSmall>
        {actions.length ? <ThenList actions={actions} draw={this.#draw} /> : nothing}
      </section>
    );
  }
}
