/*
 * Lets the user enter name, description and category, and copies them into the view model that the
 * wizard's controller holds. Saving writes nothing itself: it goes on to the controller's next
 * link. While the entries are invalid or the name is blank, both ways to save are blocked.
 */
import { BackComponent } from '../../ruleEditor/backComponent.tsx';
import { ScenarioMetadataEditor } from '../../ruleEditor/rule/scenarioMetadataEditor.tsx';
import type { ScenarioMetadata } from '../../rules/model/scenario.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { FullbleedContainer, MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { getController } from '../templateControllerFactory.ts';
import { categoriesOf } from './templateCategories.ts';
import { asStepOfAny } from './wizardPageGuard.tsx';

interface AbstractScenarioMetadataPageProps {
  params: { templateId: string; step: string };
}

/** The last step of every wizard: what the new scenario is called. */
class AbstractScenarioMetadata extends StoreConnectedPage<
  AbstractScenarioMetadataPageProps,
  { isBlocked: boolean }
> {
  readonly #controller = getController(this.props.params.templateId);
  readonly #scenario = this.#controller.getScenario();

  constructor(props: AbstractScenarioMetadataPageProps) {
    super(props);
    // Tells the controller the step from the address before the first draw asks it for the
    // progress.
    this.#controller.setCurrentStep(props.params.step);
    this.state = { isBlocked: false };
  }

  /** Written down at once: a step back finds it there. */
  #changed = (isValid: boolean, { name, description, category }: ScenarioMetadata): void => {
    // The name is checked here as well: one of spaces alone blocks saving even if the editor
    // reports it as valid. The trimmed text serves the check alone, so ` Attic ` is stored with
    // its spaces.
    const isBlocked = !isValid || !name?.trim();
    // Changes the metadata object in place, so its other fields stay. Blocked entries aren't
    // copied, and the view model keeps the last good ones.
    if (!isBlocked) Object.assign(this.#controller.viewModel.metadata, { name, description, category });
    this.setState({ isBlocked });
  };

  /**
   * The controller must have a next link at this step, or there is nowhere to go.
   */
  #save = (): void => this.goTo(this.#controller.getNextLink()!);

  override render() {
    const { isBlocked } = this.state;
    // The form and the button of the container share the same handler and the same block, so
    // neither gets past the other.
    return (
      <InputForm noButton disabled={isBlocked} onSave={this.#save}>
        <FullbleedContainer
          buttonText={coreLocalise('CustomScenario_Save')}
          buttonDisabled={isBlocked}
          onButtonClick={this.#save}
        >
          <BackComponent
            title={this.#controller.title}
            redirectLink={this.getBackUrl()}
            showProgressBar
            progressBarPercentage={this.#controller.getProgressPercentage()}
          />
          <MainContentFrame>
            <ScenarioMetadataEditor
              metadata={this.#controller.viewModel.metadata}
              categories={categoriesOf(this.#controller)}
              scenario={this.#scenario}
              onMetadataChanged={this.#changed}
            />
          </MainContentFrame>
        </FullbleedContainer>
      </InputForm>
    );
  }
}

export const AbstractScenarioMetadataPage = asStepOfAny(AbstractScenarioMetadata);
