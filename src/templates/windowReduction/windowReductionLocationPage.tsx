/*
 * Lets the user choose the room and starts the wizard with the parameters of the page. The choice
 * stays in the component state until the user goes on; only then does it reach the view model,
 * together with a fitting default name. Going on leads to the sensors page, which reads its offer
 * from that room.
 */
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

/** Nothing without a room. */
const nameFor = (room: string): string =>
  room && coreLocalise('WindowReductionMetadataDefaultNameTag').replace('{location}', () => room);

interface WindowReductionLocationPageProps {
  params: WizardStartParams;
}

/** The first step: the room. */
class WindowReductionLocation extends PromiseTrackingPage<
  WindowReductionLocationPageProps,
  { roomId?: string }
> {
  /**
   * Fetched as a field, so it is there when the constructor body starts the wizard.
   */
  readonly #controller = getWindowReductionController() as WindowReductionController;

  constructor(props: WindowReductionLocationPageProps) {
    super(props);
    const { viewModel } = this.#controller;
    startWizard(this.#controller, props.params);
    const { categoryId } = props.params;
    // Not when the wizard was opened outside of the categories: the user may have chosen one since.
    if (categoryId === viewModel.categoryId) viewModel.metadata.category = categoryId;
    // Coming back to this step shows the room chosen before.
    this.state = { roomId: viewModel.getLocationId() };
  }

  /**
   * Takes the room over and moves on. The old default name is compared before setLocation, since
   * getLocationName would give the new room afterwards. A name that still equals the default for
   * the old room is replaced by the default for the new one; any other name is kept.
   */
  #goOn({ id, label }: RoomChoice): void {
    const { viewModel } = this.#controller;
    // What the user has written stays.
    if (viewModel.metadata.name === nameFor(viewModel.getLocationName()))
      viewModel.metadata.name = nameFor(label);
    viewModel.setLocation(id, label);
    // Comes last, because the next page reads the room from the view model as soon as it is built.
    this.goTo(this.#controller.getNextLink()!);
  }

  override render() {
    const rooms = this.#controller.getLocations();
    // A stored room that is no longer on offer, perhaps for want of sensors or heating, gives
    // undefined. Nothing is selected then and the way on is blocked, so onNext can count on a
    // room.
    const room = rooms.find(({ id }) => id === this.state.roomId);
    return (
      <WizardFirstStep
        controller={this.#controller}
        redirectLink={this.getBackUrl()}
        hasChoice={room !== undefined}
        isNextDisabled={!room}
        onNext={() => this.#goOn(room!)}
      >
        <ListItemInfo>{coreLocalise('WindowReductionLocationDescriptionTag')}</ListItemInfo>
        <LabelWithDescription text="AbstractScenarioLocation_Tag" />
        <SingleSelectionList
          items={rooms}
          selectedItem={room}
          onSelectionChanged={({ id }) => this.setState({ roomId: id })}
          itemPlaceHolderCallback={({ label }) => <RowTitle>{label}</RowTitle>}
        />
      </WizardFirstStep>
    );
  }
}

export const WindowReductionLocationPage = asFirstStepOf('WindowReduction')(WindowReductionLocation);
