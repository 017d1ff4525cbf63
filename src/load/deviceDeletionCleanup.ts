import { getScenarioCategoryList } from '../categories/categoryHelpers.ts';
import { removeScenario } from '../categories/homepageUserOptions.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { findScenarioRecord, getScenarioCategoryID } from '../data/domain/scenarioLookups.ts';
import { deleteScenarioFromServer } from '../data/domain/scenarioQueries.ts';
import { entityCache } from '../data/storage/entityCache.ts';

const { TEMPLATE_ID, ECO_OVERWRITE } = staticConfig.generalStatic;

/** The rule that overrides a heating system makes no sense without it. Fails when the deletion does. */
export async function tryRemoveScenarios(deletedDeviceIds: readonly string[]): Promise<void> {
  const rule = entityCache.scenarios.first(
    ({ tags }) =>
      tags?.[TEMPLATE_ID] === 'EcoOverwrite' &&
      deletedDeviceIds.includes(tags[ECO_OVERWRITE.HeatingSystemDeviceId]),
  );
  if (!rule) return;
  const category = getScenarioCategoryID(rule.id);
  if (category) removeScenario(category, rule.id);
  await deleteScenarioFromServer(rule.id);
}

/** Works only while the deleted rule is still stored. */
export function deleteUserStorageCategoryOptionsOf(scenarioId: string): void {
  const scenario = findScenarioRecord(scenarioId);
  if (!scenario) return;
  for (const { CategoryId } of getScenarioCategoryList(entityCache.categories.all(), scenario)) {
    removeScenario(CategoryId, scenarioId);
  }
}
