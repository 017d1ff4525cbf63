/*
 * Draws an editor block for each rule and below them a row for the rest time. That row appears
 * only once the rules are valid, and not for a scenario made from a template.
 */
import { convertNumberToTime } from '../../data/domain/timeFormatting.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import { haveValidRules } from '../../rules/model/scenarioValidity.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { EditorRow } from './editorRow.tsx';
import { RuleEditorBlock } from './ruleEditorBlock.tsx';

export interface ScenarioRulesListProps {
  scenario: Scenario;
  disableUserActions?: boolean;
}

/** All rules of the edited scenario, and how long it rests after a run. */
export class ScenarioRulesList extends PromiseTrackingPage<ScenarioRulesListProps> {
  override render() {
    const { scenario, disableUserActions } = this.props;
    const { rules, freezeTime, isPredefinedScenario } = scenario;
    // With three rules the blocks are numbered 1 to 3, each can be deleted, and only the third
    // offers to add another. A lone rule has no delete button, so a scenario can't lose its last
    // rule here. The key is the rule's id, so after a deletion the remaining blocks keep their
    // instances and only get new numbers.
    return (
      <>
        {rules.map((rule, position) => (
          <RuleEditorBlock
            key={rule.id}
            rule={rule}
            scenario={scenario}
            ruleIndex={position + 1}
            showRuleNameAndDeleteButton={rules.length > 1}
            showAddAnotherRuleButton={position === rules.length - 1 && !disableUserActions}
            disableUserActions={disableUserActions}
          />
        ))}
        {haveValidRules(scenario) && !isPredefinedScenario && (
          <EditorRow
            icon="GR_Icons_System_delay"
            className={freezeTime ? 'delay added' : 'delay'}
            onClick={() => this.goTo('/addFreezeTime')}
          >
            {freezeTime
              ? coreLocalise('CustomScenario_FreezeTime') + convertNumberToTime(freezeTime)
              : coreLocalise('CustomScenario_AddFreezeTime')}
          </EditorRow>
        )}
      </>
    );
  }
}
