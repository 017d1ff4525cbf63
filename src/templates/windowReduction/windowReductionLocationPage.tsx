import { coreLocalise } from '../../text/localisationHelpers.ts';
import { LabelWithDescription } from '../../ui/lists/labelWithDescription.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { RowTitle } from '../../ui/lists/rowTitle.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { SingleSelectionList } from '../pages/singleSelectionList.tsx';
import { startWizard, type WizardStartParams } from '../pages/wizardController.ts';
import { WizardFirstStep } from '../pages/wizardFirstStep.tsx';
import { asFirstStepOf } from '../pages/wizardPageGuard.tsx';
import { getWindowReductionController } from '../templateControllerFactory.ts';
import type { WindowReductionController } from './windowReductionController.ts';
import type { RoomChoice } from './windowReductionHelpers.ts';

interface WindowReductionLocationPageProps {
  params: WizardStartParams;
}

/** The first step: the room. */
class WindowReductionLocation extends PromiseTrackingPage<
  WindowReductionLocationPageProps,
  { room?: RoomChoice }
> {
  readonly #controller = getWindowReductionController() as WindowReductionController;
  readonly #rooms = this.#controller.getLocations();

  constructor(props: WindowReductionLocationPageProps) {
    super(props);
    const { viewModel } = this.#controller;
    startWizard(this.#controller, props.params);
    const { categoryId } = props.params;
    // Not when the wizard was opened outside of the categories: the user may have chosen one since.
    if (categoryId === viewModel.categoryId) viewModel.metadata.category = categoryId;
    const chosen = viewModel.getLocationId();
    this.state = { room: this.#rooms.find(({ id }) => id === chosen) };
  }

  #next = (): void => {
    const { id, label } = this.state.room!;
    const { viewModel } = this.#controller;
    viewModel.setLocation(id, label);
    const name = coreLocalise('WindowReductionMetadataDefaultNameTag');
    viewModel.metadata.name = name.replace('{location}', () => label);
    this.goTo(this.#controller.getNextLink()!);
  };

  override render() {
    const { room } = this.state;
    return (
      <WizardFirstStep
        controller={this.#controller}
        redirectLink={this.getBackUrl()}
        hasChoice={room !== undefined}
        isNextDisabled={!room}
        onNext={this.#next}
      >
        <ListItemInfo>{coreLocalise('WindowReductionLocationDescriptionTag')}</ListItemInfo>
        <LabelWithDescription text="AbstractScenarioLocation_Tag" />
        <SingleSelectionList
          items={this.#rooms}
          selectedItem={room}
          onSelectionChanged={(chosen) => this.setState({ room: chosen })}
          itemPlaceHolderCallback={({ label }) => <RowTitle>{label}</RowTitle>}
        />
      </WizardFirstStep>
    );
  }
}

export const WindowReductionLocationPage = asFirstStepOf('WindowReduction')(WindowReductionLocation);
