/*
 * Fits the heating plan into the general template wizard. The entry at the end turns a stored
 * rule, or nothing, into a view model and builds the controller around it; getScenario later makes
 * a scenario of what that model then holds. Conversion is left to the converter and the builder,
 * so there are just texts, links and controls to set here.
 */
import type { Scenario } from '../../rules/model/scenario.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { type DevicesObject, TemplateWizardController } from '../templateWizardController.ts';
import type { WizardEntry } from '../wizardEntry.ts';
import { heatingRoomConverter } from './heatingRoomConverter.ts';
import { HeatingRoomEditControl } from './heatingRoomEditControl.tsx';
import type { Complexity } from './heatingRoomHelpers.ts';
import { HeatingRoomOverlapError } from './heatingRoomOverlapError.tsx';
import { heatingRoomScenarioBuilder } from './heatingRoomScenarioBuilder.ts';
import { HeatingRoomSummary } from './heatingRoomSummary.tsx';
import type { HeatingRoomViewModel, HeatingTimespan } from './heatingRoomViewModel.ts';

const templateId = 'HeatingRoom';

export class HeatingRoomController extends TemplateWizardController<HeatingRoomViewModel> {
  constructor(viewModel: HeatingRoomViewModel) {
    super({
      viewModel,
      templateId,
      title: coreLocalise('AbstractScenarioHeatingARoomTag'),
      numberOfSteps: 4,
      links: [
        '/browsingByCategory',
        '/heatingRoomSelectLocationPage',
        '/heatingRoomSelectTimeControlPage',
        '/heatingRoomSelectTimeSpanPage',
        '/abstractScenarioMetadata/HeatingRoom/4',
        '/updateAbstractScenario/HeatingRoom/save',
      ],
      editLocationLink: '/abstractScenarioEditLocation/HeatingRoom',
      summaryViewPlaceholderControl: HeatingRoomSummary,
      editPlaceholderControl: HeatingRoomEditControl,
      saveValidationPlaceholderControl: HeatingRoomOverlapError,
    });
  }

  getTimespans(complexity: Complexity | undefined): HeatingTimespan[] {
    // Without a complexity the list is empty, as no part of the week matches undefined.
    return heatingRoomConverter.getTimespans(complexity);
  }

  getScenario(): Scenario {
    const scenario = heatingRoomScenarioBuilder.toScenario(this.viewModel);
    // A category that the scenario already has stays; an empty text is replaced just like a
    // missing one.
    scenario.category ||= 'ClimateId';
    return scenario;
  }

  override getDevicesObject(): DevicesObject {
    // The same list serves as selection and as offer. The one room that the plan heats goes
    // separately, as the location.
    const { devices, selectedDevice } = this.viewModel;
    return {
      title: coreLocalise('AbstractScenarioLocation_Tag'),
      description: coreLocalise('AbstractScenarioHeatingDescriptionTag'),
      location: { device: selectedDevice },
      selectedDevices: devices,
      allDevices: devices,
    };
  }
}

export const HeatingRoomWizardEntry: WizardEntry = {
  templateId,
  getView: (stored) => heatingRoomConverter.toView(stored),
  // The cast isn't checked at run time, so the view has to be one that getView has made.
  createController: (view) => new HeatingRoomController(view as HeatingRoomViewModel),
};
