import { mapValues, without } from 'es-toolkit';
import { getDeviceCategoryList, isCameraDevice } from '../data/domain/deviceCategoryHelpers.ts';
import { getScenariosByCategoryIdForHomeScreen } from '../data/domain/scenarioQueries.ts';
import { getDefaultVariableActuator, getVariableActuatorDevices } from '../data/domain/variableActuators.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryOptions } from '../data/storage/homepage.ts';
import { isEnergyDevice } from '../plugins/deviceReports.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import { getCategoryById } from './categoryDeviceHelpers.ts';
import { noCamera, removing, setUserOptions, storeCategoryOptions } from './homepageUserOptions.ts';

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
  // Removed while the app was closed. In caches that were just emptied no device is known, and none is gone for that.
  const { devices } = entityCache;
  if (devices.keys().length > 0) dropChoices((id) => !devices.has(id));
}

export function setDefaultCategoryStatusOption({ CategoryId, StatusOptions }: PluginRecord): void {
  const stored = entityCache.homepage.categoryStatus[CategoryId];
  storeCategoryOptions('categoryStatus', {
    [CategoryId]: { ...stored, StatusOption: StatusOptions?.Default },
  });
}

/** Choices that name a device which the home doesn't have any more give way. */
export function dropChoices(isGone: (deviceId: string) => boolean): void {
  const options = entityCache.homepage.categoryOptions;
  const categories = Object.entries(options);
  const cameras = categories
    .filter(([, { DefaultCamera: camera }]) => camera && camera !== noCamera && isGone(camera))
    .map(([categoryID]) => ({ categoryID, cameraDeviceID: noCamera }));
  const status = categories
    .filter(([, { Status }]) => Status?.DeviceId && isGone(Status.DeviceId))
    .map(([categoryID]) => ({
      categoryID,
      statusOption: {
        StatusOption: getCategoryById(categoryID)?.StatusOptions?.Default,
        DeviceId: categoryID === 'StatesId' ? getDefaultVariableActuator()?.id : undefined,
      },
    }));
  const report = options.EnergyId?.ReportDeviceId;
  setUserOptions(undefined, cameras, status, report && isGone(report) ? '' : undefined);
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
  const shown = mapValues(homepage.deviceVisibility, removing(deviceId));
  homepage.setDefault(
    mapValues(homepage.defaultOptions, (options) => ({
      ...options,
      ShowDevices: without(options.ShowDevices ?? [], deviceId),
    })),
  );
  storeCategoryOptions('deviceVisibility', shown);
}
