/*
 * Shows the rules of a new scenario and leads on to the page where it gets its name. Nothing is
 * saved here: the next button merely changes the page, and cancelling drops the scenario from the
 * editor. The page follows the current scenario in the store.
 */
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import { isValid } from '../../rules/model/scenarioValidity.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { FullbleedContainer, MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { withScenario } from '../steps/editorPageGuard.tsx';
import { WizardCancelHeader } from '../wizardCancelHeader.tsx';
import { ScenarioRulesList } from './scenarioRulesList.tsx';

interface State {
  scenario: Scenario;
  isNextButtonDisabled: boolean;
}

/** The rules of a scenario that isn't saved yet. */
class NewScenario extends StoreConnectedPage<{}, State> {
  constructor(props: {}) {
    super(props);
    InteractionValueStore.putBackKeptFragments();
    // The scenario and the state of the button are set together, so the button can't lag behind. A
    // rule that loses a needed part disables it with the same update.
    this.connect(
      'currentScenario',
      ({ scenario }) => scenario && { scenario, isNextButtonDisabled: !isValid(scenario) },
    );
  }

  /**
   * Cancelling asks for confirmation only if the scenario has an interaction, as an empty one
   * holds no work to lose.
   */
  override render() {
    const { scenario, isNextButtonDisabled } = this.state;
    return (
      <FullbleedContainer
        buttonText={coreLocalise('CustomScenario_Next')}
        buttonDisabled={isNextButtonDisabled}
        onButtonClick={() => this.goTo('/editScenarioMetadata')}
      >
        <WizardCancelHeader
          title={coreLocalise('CustomScenario_YourScenario')}
          redirectLink={this.getFilteredBackUrl(['addScenario', 'home'])}
          showPopUpConfirmation={scenario.hasInteraction()}
          setCancelButtonBottom
          onButtonClicked={() => currentScenarioActions.deleteScenario()}
        />
        <MainContentFrame>
          <ScenarioRulesList scenario={scenario} />
        </MainContentFrame>
      </FullbleedContainer>
    );
  }
}

export const NewScenarioPage = withScenario(NewScenario);
