import type { InteractionDto } from '../records/ruleRecords.ts';
import type { TemplateViewModel } from './templateViewModel.ts';
import type { TemplateWizardController } from './templateWizardController.ts';

/** What the app knows of a template that has a wizard of the app's own. */
export interface WizardEntry {
  readonly templateId: string;
  /** The answers that a stored scenario was made from, or those that the wizard begins with. */
  getView(stored?: InteractionDto): TemplateViewModel | undefined;
  createController(view: TemplateViewModel): TemplateWizardController<any>;
}
