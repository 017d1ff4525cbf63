/*
 * Draws one part of a rule beside a button that removes it. The component keeps no state: a click
 * hands the rule's id and the part's own id to the shared actions of the current scenario. The
 * label of the button is built by `deletes`, which is exported, so the same wording can be had
 * elsewhere.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import { ScenarioInteractionVisibility } from '../../rules/model/scenarioCapabilityType.ts';
import type { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { SvgButton } from '../../ui/svgButton.tsx';
import { InteractionBlock } from '../steps/interactionBlock.tsx';
import './deletablePart.css';

export const deletes = (what: string): string => `${coreLocalise('SvgAlt_ButtonDelete')}: ${what}`;

interface DeletablePartProps {
  interaction: ScenarioInteraction;
  scenario: Scenario;
}

/** A trigger, condition or action of the edited rule, with a button that deletes it. */
export function DeletablePart({ interaction, scenario }: DeletablePartProps) {
  // `capability` may be missing. The label then falls back on the text for an unknown operator, so
  // that it doesn't end in "undefined".
  const { id, ruleId, capability } = interaction;
  return (
    <div className="rule_part">
      <InteractionBlock
        interaction={interaction}
        scenario={scenario}
        interactionConditionVisibility={ScenarioInteractionVisibility.ALL}
      />
      <SvgButton
        icon="delete"
        alt={deletes(capability?.name ?? coreLocalise(staticConfig.generalStatic.OPERATOR_UNKNOWN))}
        onClick={() => currentScenarioActions.deleteInteraction(ruleId, id)}
      />
    </div>
  );
}
