/*
 * Ties the window reduction wizard together: it gives the shared wizard controller the links, the
 * title and the controls for summary and editing, and turns stored scenarios into view models and
 * back through the converter. The wizard entry makes the view first and then a controller around
 * it. From then on the pages change that one view model, and getScenario reads it.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import type { Scenario } from '../../rules/model/scenario.ts';
import { getStoreScenario } from '../../rules/scenarioService.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { type DevicesObject, TemplateWizardController } from '../templateWizardController.ts';
import type { WizardEntry } from '../wizardEntry.ts';
import { windowReductionConverter } from './windowReductionConverter.ts';
import { WindowReductionEditControl } from './windowReductionEditControl.tsx';
import { type RoomChoice, windowReductionHelpers } from './windowReductionHelpers.ts';
import { WindowReductionSummary } from './windowReductionSummary.tsx';
import type { WindowReductionViewModel } from './windowReductionViewModel.ts';

const { windowReductionKeys } = staticConfig.generalStatic;

const templateId = 'WindowReduction';

export class WindowReductionController extends TemplateWizardController<WindowReductionViewModel> {
  constructor(viewModel: WindowReductionViewModel) {
    // The index of a link matches its step: the sensors page sets step 2 and the behaviour page
    // uses step 3. A step put in between shifts the later ones, the step count and the 4 in the
    // metadata link.
    super({
      viewModel,
      templateId,
      title: coreLocalise('WindowReductionTitleTag'),
      numberOfSteps: 4,
      links: [
        '/browsingByCategory',
        '/windowReductionLocationType',
        '/windowReductionSensors',
        '/windowReductionBehaviour',
        '/abstractScenarioMetadata/WindowReduction/4',
        '/updateAbstractScenario/WindowReduction/save',
      ],
      editLocationLink: '/windowReductionEditLocation/WindowReduction',
      summaryViewPlaceholderControl: WindowReductionSummary,
      editPlaceholderControl: WindowReductionEditControl,
    });
  }

  getLocations(): RoomChoice[] {
    return windowReductionHelpers.getLocations();
  }

  getScenario(): Scenario {
    return windowReductionConverter.toScenario(this.viewModel);
  }

  /**
   * Both lists follow the selected location type of the view model, so that has to be set first.
   * Without it they are empty.
   */
  override getDevicesObject(): DevicesObject {
    return {
      title: coreLocalise('WindowReductionManageDevicesTag'),
      description: '',
      allDevices: this.viewModel.getLocations(),
      selectedDevices: this.viewModel.getSelectedLocations(),
    };
  }
}

export const WindowReductionWizardEntry: WizardEntry = {
  templateId,
  // Without a stored scenario the undefined goes through to toViewModel, which then makes a fresh
  // view.
  getView: (stored) =>
    windowReductionConverter.toViewModel(
      stored && getStoreScenario(stored, { tags: Object.values(windowReductionKeys) }),
    ),
  createController: (view) => new WindowReductionController(view as WindowReductionViewModel),
};
