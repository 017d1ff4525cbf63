/*
 * Draws one rule for editing: an optional header, the part that says when it runs and the part
 * that says what it does. Each part shows a prompt while it is empty, and its interactions with a
 * row for adding more once it has some. Adding an interaction or a delay leads to another page,
 * whereas deleting the rule or adding another one goes straight to the current scenario.
 */
import { memoize } from 'es-toolkit';
import { type ReactNode, useId } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { getDelayText } from '../../data/domain/timeFormatting.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import {
  ScenarioCapabilityType,
  ScenarioInteractionVisibility,
} from '../../rules/model/scenarioCapabilityType.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import type { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import { findRule } from '../../rules/readyMade/templateLookups.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { SectionHeaderMain } from '../../ui/lists/sectionHeaders.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { SvgButton } from '../../ui/svgButton.tsx';
import { InteractionBlock } from '../steps/interactionBlock.tsx';
import { startInteraction } from '../steps/interactionRoad.ts';
import { deletes, DeletablePart } from './deletablePart.tsx';
import { EditorRow } from './editorRow.tsx';
import { RuleNotice } from './ruleNotice.tsx';
import { ThenList, WhenList } from './ruleParts.tsx';
import './ruleEditorBlock.css';

export interface RuleEditorBlockProps {
  rule: ScenarioRule;
  scenario: Scenario;
  /** Counted from 1. */
  ruleIndex: number;
  showRuleNameAndDeleteButton?: boolean;
  /**
   * Meant for the last rule of a scenario. The button still waits until the rule has an action.
   */
  showAddAnotherRuleButton?: boolean;
  /** Nothing can be added. */
  disableUserActions?: boolean;
}

const { DescriptionTag, System, TEMPLATE_ID, TEMPLATE_RULE_ID } = staticConfig.generalStatic;
const { ACTION, CONDITION } = ScenarioCapabilityType;

interface PromptProps {
  textTag: TextTag;
  buttonTag: TextTag;
  /**
   * Takes the weight from the button when another prompt is the one to answer first.
   */
  secondary?: boolean;
  onClick: () => void;
}

/**
 * The button text alone doesn't say what is to be built, so the sentence beside it is tied to the
 * button as its description. The id comes from useId because two prompts can be on the page at
 * once.
 */
function Prompt({ textTag, buttonTag, secondary, onClick }: PromptProps) {
  const id = useId();
  return (
    <ListItemMain>
      <span id={id}>{coreLocalise(textTag)}</span>
      <Button aria-describedby={id} look={secondary ? 'secondary' : 'main'} onClick={onClick}>
        {coreLocalise(buttonTag)}
      </Button>
    </ListItemMain>
  );
}

/** One rule in the editor: when it runs, and what it does then. Made anew for each rule. */
export class RuleEditorBlock extends PromiseTrackingPage<RuleEditorBlockProps> {
  /**
   * Keeps one click handler for each type, so a redraw passes the same function again. The rule id
   * is read at the click and not when the handler is made.
   */
  readonly #add = memoize((type: ScenarioCapabilityType) => () => {
    this.goTo(startInteraction(type, this.props.rule.id));
  });

  /**
   * A rule named "Rule" at position 2 is headed "Rule 2". If user actions are disabled, the
   * description from its tags takes that place, provided there is one. The delete button names the
   * rule too, so that several such buttons can be told apart.
   */
  #header(): ReactNode {
    const { rule, ruleIndex, disableUserActions } = this.props;
    const name = `${rule.name} ${ruleIndex}`;
    return (
      <div className="rule_header">
        <SectionHeaderMain>{(disableUserActions && rule.tags[DescriptionTag]) || name}</SectionHeaderMain>
        {!disableUserActions && (
          <SvgButton
            icon="delete"
            alt={deletes(name)}
            onClick={() => currentScenarioActions.deleteRule(rule.id)}
          />
        )}
      </div>
    );
  }

  /**
   * In a scenario made from a template the last interaction of a list can't be deleted, as that
   * part of the rule would be left empty. The lists count separately: with one trigger and one
   * condition neither can be deleted, with two triggers either can.
   */
  #draw = (interaction: ScenarioInteraction, all: readonly ScenarioInteraction[]): ReactNode => {
    const { scenario } = this.props;
    if (!scenario.isPredefinedScenario || all.length > 1) {
      return <DeletablePart interaction={interaction} scenario={scenario} />;
    }
    return (
      <InteractionBlock
        interaction={interaction}
        scenario={scenario}
        interactionConditionVisibility={ScenarioInteractionVisibility.ALL}
      />
    );
  };

  /**
   * Gives the row for the delay, or null where the template has no place for one.
   */
  #delay(): ReactNode {
    const { rule, scenario } = this.props;
    if (scenario.isPredefinedScenario) {
      // Only the first step of the template rule is looked at. If the template rule isn't found,
      // step is undefined and the row is shown all the same.
      const [step] = findRule(scenario.tags[TEMPLATE_ID], rule.tags[TEMPLATE_RULE_ID])?.Steps ?? [];
      if (step && !step.Delay) return null;
    }
    // A delay of 0 counts as none, and the row then offers to add one.
    const { delayTime } = rule;
    return (
      <EditorRow
        icon="GR_Icons_System_delay"
        className={delayTime ? 'delay added' : 'delay'}
        onClick={() => this.goTo(`/addDelay/${rule.id}`)}
      >
        {delayTime
          ? `${coreLocalise('CustomScenario_Delay').toLowerCase()} ${getDelayText(delayTime)}`
          : coreLocalise('CustomScenario_AddDelay')}
      </EditorRow>
    );
  }

  /**
   * Has three cases: nothing yet gives the prompt, conditions alone give the list under a notice,
   * and with a trigger the notice goes.
   */
  #when(): ReactNode {
    const { rule, disableUserActions } = this.props;
    const { triggers, conditions } = rule;
    if (triggers.length + conditions.length === 0) {
      // Starts with the type CONDITION, as does the row below the list. There is no separate way
      // for triggers here.
      return (
        <Prompt
          textTag="CustomScenario_DefineTriggers"
          buttonTag="CustomScenario_Build"
          onClick={this.#add(CONDITION)}
        />
      );
    }
    return (
      <>
        {triggers.length === 0 && <RuleNotice>{coreLocalise('CustomScenario_NoTriggersError')}</RuleNotice>}
        <WhenList triggers={triggers} conditions={conditions} delay={this.#delay()} draw={this.#draw} />
        {!disableUserActions && (
          <EditorRow icon={System.AddCondition} onClick={this.#add(CONDITION)}>
            {coreLocalise('CustomScenario_AddTriggerOrCondition')}
          </EditorRow>
        )}
      </>
    );
  }

  #then(): ReactNode {
    const { rule, showAddAnotherRuleButton, disableUserActions } = this.props;
    // While the first part is empty too, its prompt keeps the main button and this one is
    // secondary. As soon as there is a trigger or condition, this becomes the main one.
    if (rule.actions.length === 0) {
      return (
        <Prompt
          textTag="CustomScenario_DefineActions"
          buttonTag="CustomScenario_ActionBuild"
          secondary={rule.triggers.length + rule.conditions.length === 0}
          onClick={this.#add(ACTION)}
        />
      );
    }
    // With user actions disabled the actions are still listed, but the row for adding one is left
    // out.
    return (
      <>
        <ThenList actions={rule.actions} draw={this.#draw} />
        {!disableUserActions && (
          <EditorRow icon={System.AddCondition} onClick={this.#add(ACTION)}>
            {coreLocalise('CustomScenario_AddAction')}
          </EditorRow>
        )}
        {showAddAnotherRuleButton && (
          <Button look="secondary" className="add_rule" onClick={() => currentScenarioActions.addRule()}>
            {coreLocalise('CustomScenario_AddAnotherRule')}
          </Button>
        )}
      </>
    );
  }

  /**
   * Both headings stay even if their part is empty, so the prompts stand under the question they
   * answer.
   */
  override render() {
    return (
      <section className="rule_editor_block">
        {this.props.showRuleNameAndDeleteButton && this.#header()}
        <SectionHeaderMain>{coreLocalise('CustomScenario_When')}</SectionHeaderMain>
        {this.#when()}
        <SectionHeaderMain>{coreLocalise('CustomScenario_Then')}</SectionHeaderMain>
        {this.#then()}
      </section>
    );
  }
}
