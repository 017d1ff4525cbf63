/*
 * Lets the user name a scenario and then saves it. Input flows from the editor into
 * #changedMetadata, which keeps the last valid version for saving and caches the latest version,
 * valid or not, for a return to the page. Saving works on a copy of the scenario: the name goes
 * into the current scenario first, then the copy is cleaned up and sent, and local storage is
 * updated after the save has succeeded. Success leads to a feedback page, failure to whatever
 * route the error calls for.
 */
import { entityCache } from '../data/storage/entityCache.ts';
import { deepCopy } from '../plugins/deepCopy.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { ErrorRecord } from '../records/records.ts';
import { currentScenarioActions } from '../rules/currentScenarioActions.ts';
import type { Scenario, ScenarioMetadata } from '../rules/scenario.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { InputForm } from '../ui/fields/inputForm.tsx';
import { FullbleedContainer, MainContentFrame } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { BackComponent } from './backComponent.tsx';
import { withScenario } from './editorPageGuard.tsx';
import { ScenarioMetadataEditor } from './scenarioMetadataEditor.tsx';
import { categoriesFor, dropUnfinishedInteractions, failureRoute, saveScenario } from './scenarioSaving.ts';

/** What was entered here outlives a step back and a pause of the phone. */
interface Entered {
  /**
   * Ties the entry to its scenario, since there is one cache key for all of them.
   */
  scenarioId: string;
  isValidMetadata: boolean;
  metadata: ScenarioMetadata;
}
const ENTERED = 'EnteredMetadata';

interface State {
  scenario: Scenario;
  categories: PluginRecord[];
  isValidMetadata: boolean;
  isSaving: boolean;
}

/** The last step to a new scenario: what it is called. */
class EditScenarioMetadata extends StoreConnectedPage<{}, State> {
  readonly #entered: Entered | undefined;
  /** The last that was valid. */
  #currentMetadata: ScenarioMetadata;

  constructor(props: {}) {
    super(props);
    // The cast covers scenario and categories, which are not there yet; the two connections below
    // supply them.
    this.state = { isValidMetadata: false, isSaving: false } as State;
    this.connect('categories', ({ plugins }) => ({ categories: plugins }));
    this.connect('currentScenario', ({ scenario }) => scenario && { scenario });
    // Read straight after connecting, so the connection has to fill the state at once, and a
    // current scenario must exist: scenario.id would throw without one.
    const { scenario } = this.state;
    const entered: Entered | undefined = entityCache.scenarioData.getObject(ENTERED);
    // An entry left from another scenario is ignored. If the cache holds text for scenario A and B
    // is being edited, B starts with its own metadata.
    if (entered?.scenarioId === scenario.id) this.#entered = entered;
    this.#currentMetadata = this.#entered?.metadata ?? scenario.getMetadata();
    // A restored entry may be invalid and is then in #currentMetadata too. Restoring its flag
    // keeps saving disabled until a valid change replaces it. With no entry the flag starts as
    // false.
    this.state = { ...this.state, isValidMetadata: this.#entered?.isValidMetadata ?? false };
  }

  #changedMetadata = (isValid: boolean, metadata: ScenarioMetadata): void => {
    // An empty name is invalid whatever the editor reports: isValid true with the name '' gives
    // false.
    const isValidMetadata = isValid && Boolean(metadata.name);
    if (isValidMetadata) this.#currentMetadata = metadata;
    this.setState({ isValidMetadata });
    // Invalid input is cached as well, so that a half-finished entry comes back as it was typed.
    const entered: Entered = { scenarioId: this.state.scenario.id, isValidMetadata, metadata };
    entityCache.scenarioData.addOrUpdateObject(ENTERED, entered);
  };

  #saveMetadata = (): void => {
    // Disables the form and the button, which keeps a second save from starting while this one
    // runs.
    this.setState({ isSaving: true });
    // Whatever becomes of the save, the name is there when the user comes back.
    currentScenarioActions.updateMetadata(this.#currentMetadata);
    // What follows changes the copy, so unfinished interactions stay in the scenario being edited
    // if the save fails.
    const scenario = deepCopy(this.state.scenario);
    // Set on the copy directly, so the saved name does not depend on the state having caught up
    // with the store.
    scenario.setMetadata(this.#currentMetadata);
    dropUnfinishedInteractions(scenario.rules);
    this.watch(saveScenario(scenario)).then(
      () => {
        currentScenarioActions.updateScenarioInStorage(scenario);
        this.goTo(`/positiveFeedback/valid/${scenario.id}`);
      },
      (error: ErrorRecord) => {
        // There may be no route for an error; then the page stays where it is.
        const route = failureRoute(scenario.id, error);
        if (route) this.goTo(route);
      },
    );
  };

  override render() {
    const { scenario, categories, isValidMetadata, isSaving } = this.state;
    const isDisabled = !isValidMetadata || isSaving;
    // A predefined scenario goes back to its summary, one's own to the page for new scenarios.
    const before = scenario.isPredefinedScenario ? `scenarioSummaryView/${scenario.id}` : 'newScenario';
    return (
      <InputForm
        noButton
        disabled={isDisabled}
        onSave={this.#saveMetadata}
        pending={isSaving}
        pendingTag="SavingChangesPendingModal"
      >
        <FullbleedContainer
          buttonText={coreLocalise('CustomScenario_Save')}
          buttonDisabled={isDisabled}
          onButtonClick={this.#saveMetadata}
        >
          <BackComponent
            title={coreLocalise('CustomScenario_YourScenario')}
            redirectLink={this.getFilteredBackUrl([before])}
          />
          <MainContentFrame>
            <ScenarioMetadataEditor
              metadata={this.#entered?.metadata ?? scenario.getMetadata()}
              categories={categoriesFor(scenario, categories)}
              scenario={scenario}
              onMetadataChanged={this.#changedMetadata}
            />
          </MainContentFrame>
        </FullbleedContainer>
      </InputForm>
    );
  }
}

export const EditScenarioMetadataPage = withScenario(EditScenarioMetadata);
