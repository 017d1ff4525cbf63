/*
 * Adds a new scenario under the given name and picks the route by the template: a concrete one
 * goes to its summary, an abstract one to the page for missing devices or to the start link of its
 * controller.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { addNewPredefinedScenario, getEditedScenario } from '../../rules/model/editorScenarioList.ts';
import { summaryRoute } from '../../rules/ruleRoutes.ts';
import { getController } from '../../templates/templateControllerFactory.ts';

const { TEMPLATE_ID } = staticConfig.generalStatic;

/** Begins a scenario from a template, and gives the route to where it is completed. */
export function createScenarioLink(
  name: string,
  { IsAbstract, ScenarioId }: ScenarioTemplate,
  categoryId = '-1',
  position = -1,
  hasMissingDevices = false,
): string {
  const id = addNewPredefinedScenario(undefined, true, name);
  if (!IsAbstract) {
    const scenario = getEditedScenario(id)!;
    scenario.addTag({ [TEMPLATE_ID]: ScenarioId });
    scenario.openedIn = categoryId;
    // Category 'LightingId' and position 2 end the path in /LightingId/2.
    return `${summaryRoute(id)}/${categoryId}/${position}`;
  }
  // Asked of abstract templates only; for a concrete one the flag changes nothing.
  if (hasMissingDevices) return `/abstractMissingDevices/${ScenarioId}/${categoryId}/${position}`;
  return getController(ScenarioId, undefined, true).getStartLink(categoryId, position);
}
