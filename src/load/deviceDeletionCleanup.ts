import { staticConfig } from '../config/staticConfig.ts';
import { deleteScenarioFromServer } from '../data/domain/scenarioQueries.ts';
import { entityCache } from '../data/storage/entityCache.ts';

const { TEMPLATE_ID, ECO_OVERWRITE } = staticConfig.generalStatic;

/** Rules that override a heating system make no sense without it. Fails when a deletion does. */
export async function tryRemoveScenarios(deletedDeviceIds: readonly string[]): Promise<void> {
  const rules = entityCache.scenarios.filter(
    ({ tags }) =>
      tags?.[TEMPLATE_ID] === 'EcoOverwrite' &&
      deletedDeviceIds.includes(tags[ECO_OVERWRITE.HeatingSystemDeviceId]),
  );
  await Promise.all(rules.map(({ id }) => deleteScenarioFromServer(id)));
}
