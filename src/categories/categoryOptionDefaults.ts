import { getDeviceCategoryList, isCameraDevice } from '../data/domain/deviceCategoryHelpers.ts';
import { getDefaultVariableActuator, getVariableActuatorDevices } from '../data/domain/deviceHelpers.ts';
import { getScenariosByCategoryIdForHomeScreen } from '../data/domain/scenarioQueries.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryOptions } from '../data/storage/homepage.ts';
import { isEnergyDevice } from '../plugins/reportDefinitions.ts';

/** Works out what each category shows until the user says otherwise. */
export function refreshCategoryOptions(): void {
  const byCategory = new Map<string, string[]>();
  for (const device of entityCache.devices.getAll()) {
    for (const category of getDeviceCategoryList(device)) {
      byCategory.set(category, [...(byCategory.get(category) ?? []), device.id]);
    }
  }

  const defaults: Record<string, Partial<CategoryOptions>> = {};
  for (const { CategoryId, StatusOptions, Hidden } of entityCache.categories.all()) {
    const ids = byCategory.get(CategoryId) ?? [];
    const isStates = CategoryId === 'StatesId';
    defaults[CategoryId] = {
      Status: {
        StatusOption: StatusOptions?.Default,
        DeviceId: isStates ? getDefaultVariableActuator()?.id : undefined,
      },
      DefaultCamera: ids.find((id) => isCameraDevice(id)),
      ShowDevices: isStates ? getVariableActuatorDevices().map(({ id }) => id) : ids,
      ShowScenarios: getScenariosByCategoryIdForHomeScreen(CategoryId).map(({ id }) => id),
      Visibility: !Hidden,
      ReportDeviceId:
        CategoryId === 'EnergyId'
          ? ids.find((id) => isEnergyDevice(entityCache.devices.get(id)!))
          : undefined,
    };
  }
  entityCache.homepage.setDefault(defaults);
}
