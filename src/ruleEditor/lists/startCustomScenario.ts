import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { addNewScenario } from '../../rules/model/editorScenarioList.ts';

/** Begins a scenario of the user's own, and gives the route to its editor. */
export function startCustomScenario(): string {
  currentScenarioActions.setScenario(addNewScenario());
  return '/newScenario';
}
