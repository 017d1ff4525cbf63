import { getScenarioCategoryList } from '../categories/categoryHelpers.ts';
import { removeScenario } from '../categories/homepageUserOptions.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { findScenarioRecord, getScenarioCategoryID } from '../data/domain/scenarioLookups.ts';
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
  for (const { id } of rules) {
    const category = getScenarioCategoryID(id);
    if (category) removeScenario(category, id);
  }
  await Promise.all(rules.map(({ id }) => deleteScenarioFromServer(id)));
}

/** Works only while the deleted rule is still stored. */
export function deleteUserStorageCategoryOptionsOf(scenarioId: string): void {
  const scenario = findScenarioRecord(scenarioId);
  if (!scenario) return;
  for (const { CategoryId } of getScenarioCategoryList(entityCache.categories.all(), scenario)) {
    removeScenario(CategoryId, scenarioId);
  }
}
