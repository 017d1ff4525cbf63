import { staticConfig } from '../config/staticConfig.ts';
import { Scenario } from '../rules/model/scenario.ts';
import type { TemplateViewModel } from './templateViewModel.ts';

/** Without rules yet. A stored scenario keeps its id. */
export function createTemplateScenario({ templateId, scenarioId, metadata }: TemplateViewModel): Scenario {
  const scenario = new Scenario();
  if (scenarioId) scenario.id = scenarioId;
  scenario.setMetadata(metadata);
  scenario.isPredefinedScenario = true;
  scenario.addTag({ [staticConfig.generalStatic.TEMPLATE_ID]: templateId });
  return scenario;
}

/** What every view model takes over from the stored scenario that it is read from. */
export function takeOverScenario(view: TemplateViewModel, scenario: Scenario): void {
  view.metadata = scenario.getMetadata();
  view.scenarioId = scenario.id;
  view.isInEditMode = true;
}
