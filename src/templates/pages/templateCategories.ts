import { getCategoryById } from '../../categories/categoryDeviceHelpers.ts';
import type { PluginRecord } from '../../records/pluginRecord.ts';
import type { TemplateWizardController } from '../templateWizardController.ts';

/** The home categories that the template may belong to. */
export const categoriesOf = (controller: TemplateWizardController<any>): PluginRecord[] =>
  (controller.getScenarioPlugin()?.Categories ?? [])
    .map(getCategoryById)
    .filter((category) => category !== undefined);
