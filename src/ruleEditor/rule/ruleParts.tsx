/*
 * Puts the interactions of a rule in order, with a joining word between neighbours. How a single
 * one looks is left to the draw function of the caller, so the editor and the summary share the
 * same order and words.
 */
import { Fragment, type ReactNode } from 'react';
import type { TextTag } from '../../config/laterTexts.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import type { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import './ruleParts.css';

/**
 * The second argument is the list the interaction stands in, so the caller can tell a lone one
 * from one of several.
 */
type Draw = (interaction: ScenarioInteraction, all: readonly ScenarioInteraction[]) => ReactNode;

const Word = ({ tag }: { tag: TextTag }) => <p className="rule_word">{coreLocalise(tag).toLowerCase()}</p>;

/** Interactions with a word between them. */
const listed = (interactions: readonly ScenarioInteraction[], wordTag: TextTag, draw: Draw): ReactNode =>
  interactions.map((interaction, position) => (
    <Fragment key={interaction.id}>
      {position > 0 && <Word tag={wordTag} />}
      {draw(interaction, interactions)}
    </Fragment>
  ));

/**
 * Two triggers and one condition give: trigger, or, trigger, and, delay, condition.
 */
interface WhenListProps extends Pick<ScenarioRule, 'triggers' | 'conditions'> {
  /**
   * May be null, which leaves the row out and the words as they are.
   */
  delay: ReactNode;
  draw: Draw;
}

/** What begins a rule: one trigger or another, and all conditions, which are looked at after the delay. */
export const WhenList = ({ triggers, conditions, delay, draw }: WhenListProps) => (
  <>
    {listed(triggers, 'CustomScenario_Or', draw)}
    {conditions.length > 0 && <Word tag="CustomScenario_And" />}
    {delay}
    {listed(conditions, 'CustomScenario_And', draw)}
  </>
);

export const ThenList = ({ actions, draw }: Pick<ScenarioRule, 'actions'> & { draw: Draw }) =>
  listed(actions, 'CustomScenario_And', draw);
