/*
 * Changes the name and other metadata of a stored rule, and saves, converts or deletes it. Both
 * ways of saving first look for an edit by somebody else; if there is one, the save is kept in the
 * state and handed to a dialog, otherwise it begins at once. The inherited page class carries out
 * the request, and `onSaved`, `onFailed` and `onDeleted` say what follows. An entry in the
 * scenario cache marks a ready-made rule that is becoming a custom one: it is set before that save
 * and taken out again when the save succeeds or fails.
 */
import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { CategoryRecord } from '../../records/categoryRecord.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import type { Scenario, ScenarioMetadata } from '../../rules/model/scenario.ts';
import { isValid, isValidMetadata } from '../../rules/model/scenarioValidity.ts';
import { outcomeRoute, summaryRoute } from '../../rules/ruleRoutes.ts';
import { findOtherEdit, type OtherEdit } from '../../rules/stored/editedRecords.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Button } from '../../ui/button.tsx';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { DeleteScenarioModal } from './deleteScenarioModal.tsx';
import { OtherEditModal } from './otherEditModal.tsx';
import { ScenarioMetadataEditor } from './scenarioMetadataEditor.tsx';
import { categoriesFor, withoutTemplate } from './scenarioSaving.ts';
import { ScenarioSavingPage } from './scenarioSavingPage.ts';
import { TurnIntoCustomModal } from './turnIntoCustomModal.tsx';

const { NoCategoryFlag } = staticConfig.generalStatic;

/** Says that a scenario is leaving its template: it is saved as one of the user's own. */
const TURNING = 'TurnIntoCustomScenario';
/**
 * The mark lies in the cache and not in the form's state, so it can be read without the form.
 */
export const isTurningIntoCustom = (): boolean => Boolean(entityCache.scenarioData.getObject(TURNING));

export interface EditScenarioFormProps {
  scenario: Scenario;
}

interface State {
  categories: CategoryRecord[];
  /** Or deleting. */
  isSaving: boolean;
  /**
   * Names the dialog that is open; undefined closes both.
   */
  question?: 'delete' | 'turn';
  /**
   * Closing the dialog drops `waitingSave` alone, so this keeps its value until another edit is
   * found.
   */
  otherEdit?: OtherEdit;
  /** Somebody else has changed the rule: this save waits for an answer. */
  waitingSave?: () => void;
}

/** The end of the page that edits a stored scenario: what it is called, saving and deleting it. */
export class EditScenarioForm extends ScenarioSavingPage<EditScenarioFormProps, State> {
  /**
   * The state is assigned before `connect`, which adds the categories to it; the other way round
   * they would be overwritten.
   */
  constructor(props: EditScenarioFormProps) {
    super(props);
    this.state = { categories: [], isSaving: false };
    this.connect('categories', ({ plugins }) => ({ categories: plugins }));
  }

  #hide = (): void => this.setState({ question: undefined });

  /**
   * The editor's own verdict is ignored. Even an invalid name goes into the current scenario,
   * where `#isComplete` finds it and blocks the save.
   */
  #changedMetadata = (_isValid: boolean, metadata: ScenarioMetadata): void => {
    // Somebody may have switched it since the fields were made.
    const { isActive } = this.props.scenario;
    currentScenarioActions.updateMetadata({ ...metadata, isActive });
  };

  get #isComplete(): boolean {
    const { scenario } = this.props;
    return isValidMetadata(scenario) && isValid(scenario);
  }

  /**
   * `begin` is either `#saveEdited` or `#turnIntoCustom`. It is wrapped in `save`, which checks
   * completeness when it runs and not when it is made, so the check also holds for a save that has
   * waited for the user's answer.
   */
  #saveUnlessChanged(begin: () => void): void {
    // A device may leave the home while the home or the user is asked.
    const save = () => (this.#isComplete ? begin() : this.setState({ isSaving: false }));
    // Shows the pending state while the search for another edit is still running, before anything
    // is sent.
    this.setState({ isSaving: true });
    void this.whileHere(findOtherEdit(this.props.scenario.id)).then((otherEdit) => {
      // The pending state has to end here, as the next step is up to the user.
      if (otherEdit) this.setState({ isSaving: false, otherEdit, waitingSave: save });
      else save();
    });
  }

  #saveEdited = (): void => {
    const { scenario } = this.props;
    // Whatever becomes of the save, all edits are there when the user comes back.
    currentScenarioActions.updateScenarioInStorage(scenario);
    this.save(scenario);
  };

  /** Also when the page is left. */
  protected override onFailed(): void {
    // A mark left behind would make the next plain save end as a conversion in `onSaved`.
    entityCache.scenarioData.popObject(TURNING);
  }

  /**
   * The editor's copy is brought up to date before the way on is chosen. `popObject` reads the
   * mark and removes it in one step: after a conversion the user goes on editing at
   * `/editScenario`, after a plain save the edit mode ends and a result or summary page follows.
   */
  protected override onSaved(scenario: Scenario): void {
    currentScenarioActions.updateScenario(scenario);
    if (entityCache.scenarioData.popObject(TURNING)) return this.goTo('/editScenario');
    currentScenarioActions.setEditMode(false);
    NavigationHistoryCache.giveWayTo(
      NoCategoryFlag ? outcomeRoute('valid', scenario.id) : summaryRoute(scenario.id),
    );
  }

  /**
   * The mark comes before the save, so that `isTurningIntoCustom` is already true while the
   * request runs and `onSaved` can find it.
   */
  #turnIntoCustom = (): void => {
    entityCache.scenarioData.addOrUpdateObject(TURNING, true);
    this.save(withoutTemplate(this.props.scenario));
  };

  #delete = (): void => {
    this.#hide();
    this.delete(this.props.scenario);
  };

  /**
   * Without a confirmation the way leads straight to the list of scenarios; with one, the history
   * is asked for the page to return to.
   */
  protected override onDeleted(isConfirmed: boolean): void {
    this.goBackTo(isConfirmed ? this.getBackUrl('/deleteScenario') : '/scenarios');
  }

  #dialogs(): ReactNode {
    const { question } = this.state;
    return (
      <>
        <DeleteScenarioModal show={question === 'delete'} onCancel={this.#hide} onDelete={this.#delete} />
        <TurnIntoCustomModal
          show={question === 'turn'}
          onCancel={this.#hide}
          onConfirm={() => {
            // Closes this question first, because the check that follows may open the dialog about
            // another edit.
            this.#hide();
            this.#saveUnlessChanged(this.#turnIntoCustom);
          }}
        />
        <OtherEditModal
          found={this.state.otherEdit}
          save={this.state.waitingSave}
          onClose={() => this.setState({ waitingSave: undefined })}
        />
      </>
    );
  }

  override render() {
    const { scenario } = this.props;
    const { isPredefinedScenario, rules } = scenario;
    // Worked out at each drawing. Saving a ready-made rule also needs `isValid()` of each of its
    // rules, while turning it into a custom one doesn't.
    const isComplete = this.#isComplete;
    return (
      <InputForm
        saveText={coreLocalise('CustomScenario_Save')}
        disabled={!isComplete || (isPredefinedScenario && !rules.every((rule) => rule.isValid()))}
        onSave={() => this.#saveUnlessChanged(this.#saveEdited)}
        deleteText={coreLocalise('DeleteScenarioButtonTag')}
        onDelete={() => this.setState({ question: 'delete' })}
        pending={this.state.isSaving}
        pendingTag="SavingChangesPendingModal"
        intermediate={
          isPredefinedScenario && (
            <Button
              look="secondary"
              disabled={!isComplete}
              onClick={() => this.setState({ question: 'turn' })}
            >
              {coreLocalise('TurnIntoCustomScenarioTag')}
            </Button>
          )
        }
      >
        <MainContentFrame>
          <ScenarioMetadataEditor
            metadata={scenario.getMetadata()}
            categories={categoriesFor(scenario, this.state.categories)}
            scenario={scenario}
            onMetadataChanged={this.#changedMetadata}
          />
        </MainContentFrame>
        {this.#dialogs()}
      </InputForm>
    );
  }
}
