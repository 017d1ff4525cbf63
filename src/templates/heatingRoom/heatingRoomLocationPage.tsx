/*
 * Lets the user choose the room and then leads on to the next step of the wizard. The choice lives
 * in the page's state as an id and reaches the shared view model when the user goes on. The
 * constructor starts the wizard first and takes the initial choice from the model afterwards.
 */
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { LabelWithDescription } from '../../ui/lists/labelWithDescription.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { StoreConnectedPage } from '../../ui/pages/storeConnectedPage.ts';
import { TemplateDevicePickList } from '../pages/templateDevicePickList.tsx';
import { startWizard, type WizardStartParams } from '../pages/wizardController.ts';
import { WizardFirstStep } from '../pages/wizardFirstStep.tsx';
import { asFirstStepOf } from '../pages/wizardPageGuard.tsx';
import { getHeatingRoomController } from '../templateControllerFactory.ts';
import type { HeatingRoomController } from './heatingRoomController.ts';

interface HeatingRoomLocationPageProps {
  params: WizardStartParams;
}

/** The first step: the room. */
class HeatingRoomLocation extends StoreConnectedPage<HeatingRoomLocationPageProps, { roomId?: string }> {
  /**
   * Set as soon as super returns, so the rest of the constructor can already use it.
   */
  readonly #controller = getHeatingRoomController() as HeatingRoomController;

  constructor(props: HeatingRoomLocationPageProps) {
    super(props);
    startWizard(this.#controller, props.params);
    // Preselects the room that the model has, as when a stored plan is edited.
    this.state = { roomId: this.#controller.viewModel.selectedDevice?.id };
  }

  #goOn(room: ScenarioDeviceModel): void {
    // Has to come before the change of page, since the steps share this model and the id in the
    // state ends with the page.
    this.#controller.viewModel.setSelectedLocations({ device: room });
    this.goTo(this.#controller.getNextLink()!);
  }

  override render() {
    const { devices } = this.#controller.viewModel;
    // Looked up anew at each drawing. An id that is no longer in the list gives no room and
    // disables the next step, which is why onNext may count on one.
    const room = devices.find(({ id }) => id === this.state.roomId);
    return (
      <WizardFirstStep
        controller={this.#controller}
        redirectLink={this.getBackUrl()}
        hasChoice={room !== undefined}
        isNextDisabled={!room}
        onNext={() => this.#goOn(room!)}
      >
        <ListItemInfo>{coreLocalise('AbstractScenarioHeatingDescriptionTag')}</ListItemInfo>
        <LabelWithDescription text="AbstractScenarioLocation_Tag" />
        <TemplateDevicePickList
          devices={devices}
          selectedDevice={room}
          onSelectionChanged={({ id }) => this.setState({ roomId: id })}
        />
      </WizardFirstStep>
    );
  }
}

export const HeatingRoomLocationPage = asFirstStepOf('HeatingRoom')(HeatingRoomLocation);
