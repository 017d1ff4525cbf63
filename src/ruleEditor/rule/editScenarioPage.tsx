/*
 * Shows a stored rule for editing, with a header to cancel, the list of its rules and the form
 * that saves or deletes it. The page follows the current scenario in the store and gives the same
 * object to the list and the form, so both show the same edits.
 */
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { withScenario } from '../steps/editorPageGuard.tsx';
import { WizardCancelHeader } from '../wizardCancelHeader.tsx';
import { EditScenarioForm } from './editScenarioForm.tsx';
import { ScenarioRulesList } from './scenarioRulesList.tsx';

/** The rules of a saved scenario. */
class EditScenario extends StoreConnectedPage<{}, { scenario: Scenario }> {
  constructor(props: {}) {
    super(props);
    // Comes before `connect`, so that what is put back is in place when the page first takes the
    // scenario.
    InteractionValueStore.putBackKeptFragments();
    // An empty store yields no new state here, rather than one with an undefined scenario.
    this.connect('currentScenario', ({ scenario }) => scenario && { scenario });
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // A step back leads here after a save, too: the pages behind this one come back by the edit mode.
    if (!this.state.scenario.isInEditMode) currentScenarioActions.setEditMode(true);
  }

  override render() {
    const { scenario } = this.state;
    return (
      <>
        <WizardCancelHeader
          title={scenario.name}
          redirectLink={this.getBackUrl('/cancelScenarioEdit')}
          showPopUpConfirmation
          setCancelButtonBottom
        />
        <MainContentFrame>
          <ScenarioRulesList scenario={scenario} disableUserActions={scenario.isPredefinedScenario} />
        </MainContentFrame>
        <EditScenarioForm scenario={scenario} />
      </>
    );
  }
}

export const EditScenarioPage = withScenario(EditScenario);
