import { mapValues } from 'es-toolkit';
import { getDeviceCategoryList, isCameraDevice } from '../data/domain/deviceCategoryHelpers.ts';
import { getScenariosByCategoryIdForHomeScreen } from '../data/domain/scenarioQueries.ts';
import { getDefaultVariableActuator, getVariableActuatorDevices } from '../data/domain/variableActuators.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryOptions } from '../data/storage/homepage.ts';
import { isEnergyDevice } from '../plugins/deviceReports.ts';
import { storeCategoryOptions } from './homepageUserOptions.ts';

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

type OptionsByCategory = Record<string, CategoryOptions>;
const currentOptions = (): OptionsByCategory => entityCache.homepage.categoryOptions;

export const getShowDevicesByCategoryId = (
  categoryId: string,
  options: OptionsByCategory = currentOptions(),
): string[] => options[categoryId]?.ShowDevices ?? [];

export const getShowScenariosByCategoryId = (categoryId: string): string[] =>
  currentOptions()[categoryId]?.ShowScenarios ?? [];

export const getDefaultCameraByCategoryId = (categoryId: string): string | undefined =>
  currentOptions()[categoryId]?.DefaultCamera;

export const getDefaultReportDeviceByCategoryId = (categoryId: string): string | undefined =>
  currentOptions()[categoryId]?.ReportDeviceId;

/** From what all categories show, now and by default. */
export function removeDeviceFromHomepage(deviceId: string): void {
  const { homepage } = entityCache;
  const others = (ids: string[] = []) => ids.filter((id) => id !== deviceId);
  const shown = mapValues(homepage.deviceVisibility, ({ Show }) => ({ Show: others(Show) }));
  homepage.setDefault(
    mapValues(homepage.defaultOptions, (options) => ({
      ...options,
      ShowDevices: others(options.ShowDevices),
    })),
  );
  storeCategoryOptions('deviceVisibility', shown);
}
