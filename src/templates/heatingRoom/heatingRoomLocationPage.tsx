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
class HeatingRoomLocation extends StoreConnectedPage<
  HeatingRoomLocationPageProps,
  { room?: ScenarioDeviceModel }
> {
  readonly #controller = getHeatingRoomController() as HeatingRoomController;

  constructor(props: HeatingRoomLocationPageProps) {
    super(props);
    startWizard(this.#controller, props.params);
    this.state = {};
  }

  #choose = (room: ScenarioDeviceModel): void => {
    const named = (tag: string) => [coreLocalise(tag), room.locationName].filter(Boolean).join(' ');
    Object.assign(this.#controller.viewModel.metadata, {
      name: named('AbstractScenarioHeatingRoomScenarioName'),
      description: named('AbstractScenarioHeatingRoomScenarioDescription'),
    });
    this.setState({ room });
  };

  #next = (): void => {
    this.#controller.viewModel.selectedDevice = this.state.room;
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
        <ListItemInfo>{coreLocalise('AbstractScenarioHeatingDescriptionTag')}</ListItemInfo>
        <LabelWithDescription text="AbstractScenarioLocation_Tag" />
        <TemplateDevicePickList
          devices={this.#controller.viewModel.devices}
          selectedDevice={room}
          onSelectionChanged={this.#choose}
        />
      </WizardFirstStep>
    );
  }
}

export const HeatingRoomLocationPage = asFirstStepOf('HeatingRoom')(HeatingRoomLocation);
