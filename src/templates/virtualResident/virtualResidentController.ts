/*
 * Ties the virtual resident wizard to the shared controller and to the registry. The entry turns a
 * stored record into a view, or makes a fresh one, and wraps a view in a controller; the converter
 * does the translation both ways. The controller passes no list of links to its base class, so it
 * answers the questions about start, back and next itself.
 */
import type { Scenario } from '../../rules/model/scenario.ts';
import { getStoreScenario } from '../../rules/scenarioService.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { TemplateWizardController } from '../templateWizardController.ts';
import type { WizardEntry } from '../wizardEntry.ts';
import { virtualResidentConverter } from './virtualResidentConverter.ts';
import { VirtualResidentSummary } from './virtualResidentSummary.tsx';
import { VirtualResidentTimespanControl } from './virtualResidentTimespanControl.tsx';
import type { VirtualResidentViewModel } from './virtualResidentViewModel.ts';

const templateId = 'VirtualResident';

export class VirtualResidentController extends TemplateWizardController<VirtualResidentViewModel> {
  constructor(viewModel: VirtualResidentViewModel) {
    super({
      viewModel,
      templateId,
      title: coreLocalise('AbstractScenarioVirtualResidentTag'),
      numberOfSteps: 5,
      summaryViewPlaceholderControl: VirtualResidentSummary,
      editPlaceholderControl: VirtualResidentTimespanControl,
    });
  }

  /**
   * Takes category and position from the view and ignores the caller's arguments.
   */
  override getStartLink(): string {
    return `/virtualResidentIntroductionPage/${this.viewModel.categoryId}/${this.viewModel.position}`;
  }
  override getBackLink(): string {
    return '/virtualResidentTimespanPage';
  }
  /**
   * The same at every step, as is the way back: currentStep plays no part in either.
   */
  override getNextLink(): string {
    return `/updateAbstractScenario/${templateId}/save`;
  }

  getScenario(): Scenario {
    return virtualResidentConverter.toScenario(this.viewModel);
  }
}

export const VirtualResidentWizardEntry: WizardEntry = {
  templateId,
  // Without a record the converter gets undefined and makes a view with default texts.
  getView: (stored) => virtualResidentConverter.toViewModel(stored && getStoreScenario(stored)),
  // The cast holds only for views that this entry's getView has made.
  createController: (view) => new VirtualResidentController(view as VirtualResidentViewModel),
};
