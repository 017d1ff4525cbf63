/*
 * Lets the user choose the sensors of the room picked in the first step. On entry it sets the
 * heating to all that is on offer and drops sensors that no longer fit, so the view model matches
 * the room before the first render. Each later choice goes into the view model, followed by a new
 * render that checks whether the way on is open.
 */
import { Component } from 'react';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { asStepOf } from '../pages/wizardPageGuard.tsx';
import { WizardStep } from '../pages/wizardStep.tsx';
import { getWindowReductionController } from '../templateControllerFactory.ts';
import { SensorSelectionList } from './sensorSelectionList.tsx';
import type { WindowReductionController } from './windowReductionController.ts';

/** The second step: the windows and doors of the room. All of its heating is turned down. */
class WindowReductionSensors extends Component {
  readonly #controller = getWindowReductionController() as WindowReductionController;

  constructor(props: object) {
    super(props);
    const { viewModel } = this.#controller;
    this.#controller.setCurrentStep(2);
    // Runs on each entry, so a change of room in the first step also changes the heating.
    viewModel.selectedActionsDevices = viewModel.allActionsDevices;
    // Those of a room chosen earlier would go on unseen.
    const offered = new Set(viewModel.allTriggersDevices.map(({ id }) => id));
    this.#choose(viewModel.selectedTriggersDevices.filter(({ id }) => offered.has(id)));
  }

  /**
   * An arrow field is set up right after super returns, so the constructor can already call it,
   * and it can be passed on without binding.
   */
  #choose = (sensors: ScenarioDeviceModel[]): void => {
    this.#controller.viewModel.selectedTriggersDevices = sensors;
  };

  override render() {
    const { viewModel } = this.#controller;
    return (
      <WizardStep controller={this.#controller} isNextDisabled={viewModel.isInvalid()}>
        <SensorSelectionList
          viewModel={viewModel}
          onChange={this.#choose}
          validationCallback={() => this.forceUpdate()}
        />
      </WizardStep>
    );
  }
}

export const WindowReductionSensorsPage = asStepOf('WindowReduction')(WindowReductionSensors);
