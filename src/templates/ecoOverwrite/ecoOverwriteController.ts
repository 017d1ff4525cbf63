/*
 * Connects the wizard for heating circuits with the shared template machinery: its title, controls
 * and links, and the way from a stored scenario to a view model and back. The entry makes the view
 * model first and then the controller around it, while ecoOverwriteConverter does the conversion
 * both ways.
 */
import type { Scenario } from '../../rules/model/scenario.ts';
import { getStoreScenario } from '../../rules/scenarioService.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { TemplateWizardController } from '../templateWizardController.ts';
import type { WizardEntry } from '../wizardEntry.ts';
import { ecoOverwriteConverter } from './ecoOverwriteConverter.ts';
import { EcoOverwriteEditControl } from './ecoOverwriteEditControl.tsx';
import { EcoOverwriteSummary } from './ecoOverwriteSummary.tsx';
import type { EcoOverwriteViewModel } from './ecoOverwriteViewModel.ts';

const templateId = 'EcoOverwrite';

export class EcoOverwriteController extends TemplateWizardController<EcoOverwriteViewModel> {
  constructor(viewModel: EcoOverwriteViewModel) {
    super({
      viewModel,
      templateId,
      title: coreLocalise('AbstractScenarioEcoOverwriteTag'),
      numberOfSteps: 4,
      summaryViewPlaceholderControl: EcoOverwriteSummary,
      editPlaceholderControl: EcoOverwriteEditControl,
    });
  }

  override getStartLink(): string {
    return `/ecoOverwriteOverview/${this.viewModel.categoryId}/${this.viewModel.position}`;
  }
  override getBackLink(): string {
    return '/ecoOverwriteOverview';
  }
  override getNextLink(): string {
    return `/updateAbstractScenario/${templateId}/save`;
  }

  /**
   * Builds the scenario anew at each call, and its rules get new ids each time.
   */
  getScenario(): Scenario {
    return ecoOverwriteConverter.toScenario(this.viewModel);
  }
}

export const EcoOverwriteWizardEntry: WizardEntry = {
  templateId,
  // With nothing stored, the converter gets undefined and fills in a new scenario. The rules go
  // along in their stored form, because rooms and circuits are read from that.
  getView: (stored) =>
    ecoOverwriteConverter.toViewModel(
      stored && getStoreScenario(stored, { ignoreRules: true }),
      stored?.rules,
    ),
  createController: (view) => new EcoOverwriteController(view as EcoOverwriteViewModel),
};
