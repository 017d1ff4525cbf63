/*
 * Lets the user edit the times and temperatures of the plan and holds back the next step while
 * they conflict. The view model keeps the plan, and this page makes sure on construction that
 * there is one. The edit control reports back through a callback that redraws the page, which
 * checks the plan again.
 */
import { Component } from 'react';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { InputForm } from '../../ui/fields/inputForm.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { asStepOf } from '../pages/wizardPageGuard.tsx';
import { openNextStep, WizardStep } from '../pages/wizardStep.tsx';
import { getHeatingRoomController } from '../templateControllerFactory.ts';
import type { HeatingRoomController } from './heatingRoomController.ts';
import { HeatingRoomEditControl } from './heatingRoomEditControl.tsx';
import { HeatingRoomOverlapError } from './heatingRoomOverlapError.tsx';

/** The third step: when it is how warm. */
class HeatingRoomTimespans extends Component {
  readonly #controller = getHeatingRoomController() as HeatingRoomController;

  constructor(props: object) {
    super(props);
    const { viewModel } = this.#controller;
    this.#controller.setCurrentStep(3);
    // Only an empty plan is filled with a proposal. One that was edited before or loaded with a
    // scenario stays as it is.
    if (!viewModel.timespans.length) {
      viewModel.timespans = this.#controller.getTimespans(viewModel.selectedTimeControlOption);
    }
  }

  override render() {
    const { viewModel } = this.#controller;
    // True if two times overlap or if a time has exactly the base temperature, such as 20 within a
    // base of 20. It blocks both the form and the button that leads on. The view model is not
    // React state, so it takes the forced update below for this to be worked out again.
    const isInvalid = viewModel.haveConflictingTimes();
    return (
      <InputForm noButton disabled={isInvalid} onSave={() => openNextStep(this.#controller)}>
        <WizardStep controller={this.#controller} isNextDisabled={isInvalid}>
          <ListItemInfo>{coreLocalise('AbstractScenarioTimeControlSelectTimeSpanTag')}</ListItemInfo>
          <HeatingRoomEditControl viewModel={viewModel} validationCallback={() => this.forceUpdate()} />
          <HeatingRoomOverlapError viewModel={viewModel} />
        </WizardStep>
      </InputForm>
    );
  }
}

export const HeatingRoomTimespanPage = asStepOf('HeatingRoom')(HeatingRoomTimespans);
