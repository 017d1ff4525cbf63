/*
 * Lets the user name a new rule and saves it for the first time. Whatever is entered goes to the
 * cache as well as to the page, and the constructor takes it from there when the user returns to
 * the same rule. A save works on a copy of the scenario that gets the last valid metadata and
 * loses its unfinished parts, and the inherited `save` then leads on to `onSaved`. If the rule
 * already has a record when the page is made, nothing is drawn and the page goes back.
 */
import { findScenarioRecord } from '../../data/domain/scenarioLookups.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { deepCopy } from '../../plugins/deepCopy.ts';
import type { CategoryRecord } from '../../records/categoryRecord.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import type { Scenario, ScenarioMetadata } from '../../rules/model/scenario.ts';
import { isValid } from '../../rules/model/scenarioValidity.ts';
import { outcomeRoute, summaryRoute } from '../../rules/ruleRoutes.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { FullbleedContainer, MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { BackComponent } from '../backComponent.tsx';
import { withScenario } from '../steps/editorPageGuard.tsx';
import { RuleNotice } from './ruleNotice.tsx';
import { ScenarioMetadataEditor } from './scenarioMetadataEditor.tsx';
import { categoriesFor, dropUnfinishedInteractions } from './scenarioSaving.ts';
import { ScenarioSavingPage } from './scenarioSavingPage.ts';

/** What was entered here outlives a step back. */
interface Entered {
  /**
   * Compared with the current scenario, so that an entry left by another rule is ignored.
   */
  scenarioId: string;
  isValidMetadata: boolean;
  /**
   * Kept even when it is invalid, so that the user finds the fields as they were.
   */
  metadata: ScenarioMetadata;
}
const ENTERED = 'EnteredMetadata';

interface State {
  scenario: Scenario;
  categories: CategoryRecord[];
  isValidMetadata: boolean;
  isSaving: boolean;
}

/** The last step to a new scenario: what it is called. */
class EditScenarioMetadata extends ScenarioSavingPage<{}, State> {
  readonly #entered: Entered | undefined;
  /** The last that was valid. */
  #currentMetadata: ScenarioMetadata;
  /** A step back leads here also after the save. The page is only for what isn't stored yet. */
  readonly #isDone: boolean;

  constructor(props: {}) {
    super(props);
    // The cast covers `scenario` and `categories`, which the two `connect` calls below add.
    this.state = { isValidMetadata: false, isSaving: false } as State;
    this.connect('categories', ({ plugins }) => ({ categories: plugins }));
    this.connect('currentScenario', ({ scenario }) => scenario && { scenario });
    // Can be read only after `connect` has put the current scenario into the state.
    const { scenario } = this.state;
    const entered: Entered | undefined = entityCache.scenarioData.getObject(ENTERED);
    if (entered?.scenarioId === scenario.id) this.#entered = entered;
    // This may start with an entry that wasn't valid. Its verdict is restored in the next line, so
    // the save stays off until a valid one replaces it.
    this.#currentMetadata = this.#entered?.metadata ?? scenario.getMetadata();
    this.state = { ...this.state, isValidMetadata: this.#entered?.isValidMetadata ?? false };
    // Looked up once and then kept. If it followed the store, the page would vanish in the middle
    // of its own save, as soon as the new record arrived.
    this.#isDone = findScenarioRecord(scenario.id) !== undefined;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    if (this.#isDone) this.goBackTo(this.getBackUrl('/deleteScenario'));
  }

  /**
   * A name of nothing but spaces is trimmed to an empty one and counts as invalid. Such an entry
   * doesn't replace `#currentMetadata`, but it is cached all the same.
   */
  #changedMetadata = (isValid: boolean, metadata: ScenarioMetadata): void => {
    const isValidMetadata = isValid && Boolean(metadata.name?.trim());
    if (isValidMetadata) this.#currentMetadata = metadata;
    this.setState({ isValidMetadata });
    const entered: Entered = { scenarioId: this.state.scenario.id, isValidMetadata, metadata };
    entityCache.scenarioData.addOrUpdateObject(ENTERED, entered);
  };

  #saveMetadata = (): void => {
    // Whatever becomes of the save, the name is there when the user comes back.
    currentScenarioActions.updateMetadata(this.#currentMetadata);
    // The copy keeps the scenario in the store whole: the unfinished parts are dropped from what
    // is sent and are still there if the save fails. The metadata is set on the copy too, so the
    // name is in it however soon the store passes on the update above.
    const scenario = deepCopy(this.state.scenario);
    scenario.setMetadata(this.#currentMetadata);
    dropUnfinishedInteractions(scenario.rules);
    this.save(scenario);
  };

  protected override onSaved(scenario: Scenario): void {
    currentScenarioActions.updateScenario(scenario);
    this.goTo(outcomeRoute('valid', scenario.id));
  }

  override render() {
    // There is nothing to show while the step back is under way.
    if (this.#isDone) return null;
    const { scenario, categories, isValidMetadata, isSaving } = this.state;
    // A device may have left the home since the last step.
    const isComplete = isValid(scenario);
    const isDisabled = !isComplete || !isValidMetadata || isSaving;
    // `slice(1)` takes off the leading slash, since the names of pages are given without one here,
    // as in "newScenario".
    const before = scenario.isPredefinedScenario ? summaryRoute(scenario.id).slice(1) : 'newScenario';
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
            {!isComplete && <RuleNotice>{coreLocalise('CustomScenario_InvalidNotification')}</RuleNotice>}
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

/**
 * The constructor reads `scenario.id` at once and would throw without a current scenario.
 */
export const EditScenarioMetadataPage = withScenario(EditScenarioMetadata);
