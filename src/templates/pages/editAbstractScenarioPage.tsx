/*
 * Shows the answers of a scenario for editing and keeps them in the view model of the template's
 * controller. The template's own control and the metadata editor change that view model, and the
 * page draws again to judge whether it may be saved. Saving first looks for another edit of the
 * same scenario and asks before replacing it. Both saving and deleting end in a change to an
 * update page, which gets the template id and the operation.
 */
import type { ReactNode } from 'react';
import { staticConfig } from '../../config/staticConfig.ts';
import { DeleteScenarioModal } from '../../ruleEditor/rule/deleteScenarioModal.tsx';
import { OtherEditModal } from '../../ruleEditor/rule/otherEditModal.tsx';
import { RuleNotice } from '../../ruleEditor/rule/ruleNotice.tsx';
import { ScenarioMetadataEditor } from '../../ruleEditor/rule/scenarioMetadataEditor.tsx';
import { WizardCancelHeader } from '../../ruleEditor/wizardCancelHeader.tsx';
import type { ScenarioMetadata } from '../../rules/model/scenario.ts';
import { findOtherEdit, type OtherEdit } from '../../rules/stored/editedRecords.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { ListItemLink, ListItemMain } from '../../ui/lists/listItems.tsx';
import { SectionHeaderMain, SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { getController } from '../templateControllerFactory.ts';
import { templateViewHolder } from '../templateViewHolder.ts';
import { categoriesOf } from './templateCategories.ts';
import { asStartOfEdit } from './wizardPageGuard.tsx';

const { EditView } = staticConfig.generalStatic.VIEW_TYPE;

interface EditAbstractScenarioPageProps {
  params: { templateId: string };
}

interface State {
  isMetadataValid: boolean;
  isSaving: boolean;
  /**
   * One field for both questions, so at most one of them is open at a time.
   */
  question?: 'delete' | 'replace';
  otherEdit?: OtherEdit;
}

/** Changes the answers that a scenario was made from. The template brings the part that is its own. */
class EditAbstractScenario extends PromiseTrackingPage<EditAbstractScenarioPageProps, State> {
  /**
   * Must stay above `#scenario`, which is read from it as the fields are set.
   */
  readonly #controller = getController(this.props.params.templateId);
  readonly #scenario = this.#controller.getScenario();

  constructor(props: EditAbstractScenarioPageProps) {
    super(props);
    // The metadata counts as valid until the editor reports otherwise.
    this.state = { isMetadataValid: true, isSaving: false };
  }

  #metadataChanged = (isMetadataValid: boolean, { name, description, category }: ScenarioMetadata): void => {
    // Invalid entries aren't copied, so the view model still holds the last valid ones. The flag
    // below then blocks saving, or those older values would be saved in place of what the user
    // sees.
    if (isMetadataValid) Object.assign(this.#controller.viewModel.metadata, { name, description, category });
    this.setState({ isMetadataValid });
  };

  #update(operation: 'save' | 'delete'): void {
    // For the mould protection a save leads to `/updateAbstractScenario/MouldProtection/save`. The
    // answers aren't part of the address; they stay in the view model.
    this.goTo(`/updateAbstractScenario/${this.props.params.templateId}/${operation}`);
  }

  #save = (): void => {
    // Shows the form as pending while the search for another edit runs.
    this.setState({ isSaving: true });
    void this.whileHere(findOtherEdit(this.#scenario.id)).then((otherEdit) => {
      // Ends the pending state in the same update that opens the question, so the user can answer
      // it. Without another edit the form stays pending while the page changes.
      if (otherEdit) this.setState({ isSaving: false, otherEdit, question: 'replace' });
      else this.#update('save');
    });
  };

  /**
   * Clears the question alone. `otherEdit` stays in the state, but the modal gets its `save`
   * handler just while the question is `replace`.
   */
  #hide = (): void => this.setState({ question: undefined });

  #location(): ReactNode {
    const { viewModel } = this.#controller;
    // The method is optional: a template without it has no location section, like one that answers
    // false.
    if (!viewModel.showLocationControl?.(EditView)) return null;
    const name = viewModel.getLocationName() || coreLocalise('NoLocationSet');
    const link = this.#controller.getEditLocationLink();
    // Without a link the location is shown but can't be changed here.
    return (
      <section>
        <SectionHeaderSmall>{coreLocalise('AbstractScenarioLocation_Tag')}</SectionHeaderSmall>
        {link ? <ListItemLink link={link} title={name} /> : <ListItemMain title={name} />}
      </section>
    );
  }

  override render() {
    const { viewModel } = this.#controller;
    // Behind a new one that was refused lie the steps of its wizard, which would go on with what is given up here.
    const exit = viewModel.isInEditMode ? this.getBackUrl() : this.getBackUrl('/deleteScenario');
    // Asked anew in each draw, because the controls change the view model in place and React
    // doesn't notice that. `validationCallback` forces the draw that brings the notice and the
    // save button up to date.
    const isInvalid: boolean = viewModel.isInvalid();
    const EditControl = this.#controller.getEditPlaceholderControl();
    // Optional, and its presence also decides about the notice. With such a control and no lost
    // device, an invalid answer blocks saving without the general notice; without the control, any
    // invalid answer shows it.
    const ValidationControl = this.#controller.getSaveValidationPlaceholderControl();
    // A template with a control of its own also refuses what isn't missing, such as times that overlap.
    const isLacking = isInvalid && (templateViewHolder.hasLostDevice || !ValidationControl);
    // Saving needs valid answers, valid metadata and a name. Deleting is offered in edit mode
    // alone, so a new scenario has no delete button.
    return (
      <InputForm
        className="scenario page_wrapper"
        saveText={coreLocalise('CustomScenario_Save')}
        disabled={isInvalid || !this.state.isMetadataValid || !viewModel.metadata.name}
        onSave={this.#save}
        pending={this.state.isSaving}
        pendingTag="SavingChangesPendingModal"
        deleteText={coreLocalise('DeleteScenarioButtonTag')}
        onDelete={viewModel.isInEditMode ? () => this.setState({ question: 'delete' }) : undefined}
      >
        <WizardCancelHeader
          title={viewModel.metadata.name}
          redirectLink={exit}
          showPopUpConfirmation
          setCancelButtonBottom
        />
        <MainContentFrame>
          {isLacking && <RuleNotice>{coreLocalise('CustomScenario_InvalidNotification')}</RuleNotice>}
          {this.#location()}
          <EditControl
            viewModel={viewModel}
            editLocationLink={this.#controller.getEditLocationLink()}
            validationCallback={() => this.forceUpdate()}
          />
          <SectionHeaderMain>{coreLocalise('InfoTag')}</SectionHeaderMain>
          <ScenarioMetadataEditor
            metadata={viewModel.metadata}
            categories={categoriesOf(this.#controller)}
            scenario={this.#scenario}
            onMetadataChanged={this.#metadataChanged}
          />
          {ValidationControl && <ValidationControl viewModel={viewModel} />}
        </MainContentFrame>
        <DeleteScenarioModal
          show={this.state.question === 'delete'}
          scenarioType={viewModel.metadata.name}
          onCancel={this.#hide}
          onDelete={() => this.#update('delete')}
        />
        <OtherEditModal
          found={this.state.otherEdit}
          save={this.state.question === 'replace' ? () => this.#update('save') : undefined}
          onClose={this.#hide}
        />
      </InputForm>
    );
  }
}

export const EditAbstractScenarioPage = asStartOfEdit(EditAbstractScenario);
