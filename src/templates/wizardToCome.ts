/*
 * Makes an entry whose controller has no steps to offer: `getView` gives nothing to fill in, the
 * summary and edit controls draw nothing, and the links name just the category list and the page
 * given as `firstPage`.
 */
import { Scenario } from '../rules/scenario.ts';
import type { TemplateEntry } from './templateEntry.ts';
import { TemplateWizardController } from './templateWizardController.ts';

class WizardToComeController extends TemplateWizardController {
  getScenario = () => new Scenario();
}

/** Stands for a wizard that isn't built yet: its first page says so. */
export const wizardToCome = (templateId: string, firstPage: string): TemplateEntry => ({
  templateId,
  getView: () => undefined,
  createController: (viewModel) =>
    new WizardToComeController({
      viewModel,
      templateId,
      title: '',
      numberOfSteps: 1,
      links: ['/browsingByCategory', firstPage],
      summaryViewPlaceholderControl: () => null,
      editPlaceholderControl: () => null,
    }),
});
