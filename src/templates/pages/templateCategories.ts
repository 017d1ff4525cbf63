import { getCategoryById } from '../../categories/categoryDeviceHelpers.ts';
import type { CategoryRecord } from '../../records/categoryRecord.ts';
import type { TemplateWizardController } from '../templateWizardController.ts';

/** The home categories that the template may belong to. */
export const categoriesOf = (controller: TemplateWizardController<any>): CategoryRecord[] =>
  (controller.getScenarioPlugin()?.Categories ?? [])
    .map(getCategoryById)
    .filter((category) => category !== undefined);
