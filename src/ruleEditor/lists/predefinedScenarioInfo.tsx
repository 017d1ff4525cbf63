/*
 * Draws one template as a row. A tap loads the setup module, has it create the scenario and work
 * out the route, notes the name under 'LoadingScenario' and then navigates. A failure on the way,
 * that of the load included, ends in the log.
 */
import { entityCache } from '../../data/storage/entityCache.ts';
import { lateFile } from '../../data/transport/lateFile.ts';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { log } from '../../log/log.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { ListItemAnchor } from '../../ui/lists/listItems.tsx';

export interface PredefinedScenarioInfoProps {
  name: string;
  /** The template. */
  plugin: ScenarioTemplate;
}

async function begin({ name, plugin }: PredefinedScenarioInfoProps): Promise<void> {
  // All wizards come with it.
  const { createScenarioLink } = await lateFile(() => import('./predefinedScenarioSetup.ts'));
  // Without categories this passes undefined, so the default '-1' of createScenarioLink applies;
  // the position stays at -1.
  const route = createScenarioLink(name, plugin, plugin.Categories?.[0]);
  entityCache.scenarioData.addOrUpdateObject('LoadingScenario', { name });
  NavigationHistoryCache.goTo(route);
}

/** A template in a list: a tap begins a scenario from it. */
export const PredefinedScenarioInfo = (props: PredefinedScenarioInfoProps) => (
  <ListItemAnchor
    title={props.name}
    opens="page"
    onClick={() => {
      begin(props).catch((error: unknown) => log.error('The template cannot be opened', error));
    }}
  />
);
