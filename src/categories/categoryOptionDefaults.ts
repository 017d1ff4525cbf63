/*
 * Works out what each home category shows by default, from the cached devices, categories and
 * rules, and mends the user's choices when a device or a rule goes. Defaults are handed to
 * homepage.setDefault, the user's choices to setUserOptions and storeCategoryOptions, and the
 * getters read homepage.categoryOptions. The caches have to be filled before
 * refreshCategoryOptions runs, and followRules compares new rules with the defaults that are there
 * by then.
 */
import { difference, mapValues, without } from 'es-toolkit';
import { getDeviceCategoryList, isCameraDevice } from '../data/domain/deviceCategoryHelpers.ts';
import { getScenariosByCategoryIdForHomeScreen } from '../data/domain/scenarioQueries.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import { getDefaultVariableActuator, getVariableActuatorDevices } from '../data/domain/variableActuators.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryOptions } from '../data/storage/homepage.ts';
import { isEnergyDevice } from '../plugins/deviceReports.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';
import { getCategoryById } from './categoryDeviceHelpers.ts';
import {
  addScenario,
  followCategoriesOf,
  noCamera,
  removing,
  setUserOptions,
  storeCategoryOptions,
} from './homepageUserOptions.ts';

const offeredRules = (categoryId: string): string[] =>
  getScenariosByCategoryIdForHomeScreen(categoryId).map(({ id }) => id);

/** Works out what each category shows until the user says otherwise. */
export function refreshCategoryOptions(): void {
  const byCategory = new Map<string, string[]>();
  for (const device of entityCache.devices.getAll()) {
    for (const category of getDeviceCategoryList(device)) {
      // A device may stand in several categories. Each list keeps the order of the device cache,
      // which decides below which camera or energy device is the first and so becomes the default.
      byCategory.set(category, [...(byCategory.get(category) ?? []), device.id]);
    }
  }

  const defaults: Record<string, Partial<CategoryOptions>> = {};
  for (const { CategoryId, StatusOptions, Hidden } of entityCache.categories.all()) {
    const ids = byCategory.get(CategoryId) ?? [];
    // The states category doesn't go by the categories of devices: its devices are the variable
    // actuators, and it alone gets a device in its default status.
    const isStates = CategoryId === 'StatesId';
    defaults[CategoryId] = {
      Status: {
        StatusOption: StatusOptions?.Default,
        DeviceId: isStates ? getDefaultVariableActuator()?.id : undefined,
      },
      DefaultCamera: ids.find((id) => isCameraDevice(id)),
      ShowDevices: isStates ? getVariableActuatorDevices().map(({ id }) => id) : ids,
      ShowScenarios: offeredRules(CategoryId),
      Visibility: !Hidden,
      ReportDeviceId:
        CategoryId === 'EnergyId'
          ? ids.find((id) => isEnergyDevice(entityCache.devices.get(id)!))
          : undefined,
    };
  }
  entityCache.homepage.setDefault(defaults);
  // Removed while the app was closed. Caches that were just emptied, or an older copy, lack devices that are there.
  const { devices } = entityCache;
  if (devices.keys().length > 0 && !isUnread('devices')) dropChoices((id) => !devices.has(id));
}

/** Rules that have come or changed while the app runs. What somebody puts on the home screen comes to those of all. */
export function followRules(rules: readonly InteractionDto[]): void {
  const { homepage } = entityCache;
  for (const [categoryId, options] of Object.entries(homepage.defaultOptions)) {
    // Asked anew for each category, while options still holds the list from before. With [a]
    // before and [a, b] now, only b is new.
    const ShowScenarios = offeredRules(categoryId);
    homepage.setDefault({ [categoryId]: { ...options, ShowScenarios } });
    // A changed rule that was offered before isn't in this difference, so it is not added again
    // where the user has hidden it.
    const added = difference(ShowScenarios, options.ShowScenarios ?? []);
    // A category whose plug-in comes late knows none yet, and the user may have hidden the others.
    for (const { id } of rules) if (added.includes(id)) addScenario(categoryId, id);
  }
  followCategoriesOf(rules);
}

export function setDefaultCategoryStatusOption({ CategoryId, StatusOptions }: CategoryRecord): void {
  // Only the option goes back to the default; whatever else is stored in the status, such as its
  // device, stays.
  const stored = entityCache.homepage.categoryStatus[CategoryId];
  storeCategoryOptions('categoryStatus', {
    [CategoryId]: { ...stored, StatusOption: StatusOptions?.Default },
  });
}

/** Choices that name a device which the home doesn't have any more give way. */
export function dropChoices(isGone: (deviceId: string) => boolean): void {
  const options = entityCache.homepage.categoryOptions;
  const categories = Object.entries(options);
  // A lost camera gives way to noCamera, not to another camera of the category. noCamera itself is
  // no device id and must not be tested as one, or it would always look gone.
  const cameras = categories
    .filter(([, { DefaultCamera: camera }]) => camera && camera !== noCamera && isGone(camera))
    .map(([categoryID]) => ({ categoryID, cameraDeviceID: noCamera }));
  // A status without its device can't be told any more, so the category's default option takes its
  // place. Only the states category gets a new device along with it.
  const status = categories
    .filter(([, { Status }]) => Status?.DeviceId && isGone(Status.DeviceId))
    .map(([categoryID]) => ({
      categoryID,
      statusOption: {
        StatusOption: getCategoryById(categoryID)?.StatusOptions?.Default,
        DeviceId: categoryID === 'StatesId' ? getDefaultVariableActuator()?.id : undefined,
      },
    }));
  // Only the energy category is looked at, for it is the only one that gets a report device by
  // default.
  const report = options.EnergyId?.ReportDeviceId;
  setUserOptions(undefined, cameras, status, report && isGone(report) ? '' : undefined);
}

type OptionsByCategory = Record<string, CategoryOptions>;
/**
 * Read at each call and never kept, so that a getter sees the latest choices. A caller of
 * getShowDevicesByCategoryId may hand in options of its own instead.
 */
const currentOptions = (): OptionsByCategory => entityCache.homepage.categoryOptions;

/** @public */
export const getShowDevicesByCategoryId = (
  categoryId: string,
  options: OptionsByCategory = currentOptions(),
): string[] => options[categoryId]?.ShowDevices ?? [];

/** @public */
export const getShowScenariosByCategoryId = (categoryId: string): string[] =>
  currentOptions()[categoryId]?.ShowScenarios ?? [];

export const getDefaultCameraByCategoryId = (categoryId: string): string | undefined =>
  currentOptions()[categoryId]?.DefaultCamera;

/** @public */
export const getDefaultReportDeviceByCategoryId = (categoryId: string): string | undefined =>
  currentOptions()[categoryId]?.ReportDeviceId;

/** Takes a device or a rule from what all categories show, now and by default. */
export function removeFromHomepage(id: string): void {
  const { homepage } = entityCache;
  // The user's own lists and the defaults both have to lose the id. If it stayed in one of them,
  // the category could go on naming something that is gone.
  const devices = mapValues(homepage.deviceVisibility, removing(id));
  const scenarios = mapValues(homepage.scenarioVisibility, removing(id));
  // The other defaults of each category are carried over as they are. A category that had no list
  // gets an empty one.
  homepage.setDefault(
    mapValues(homepage.defaultOptions, ({ ShowDevices = [], ShowScenarios = [], ...others }) => ({
      ...others,
      ShowDevices: without(ShowDevices, id),
      ShowScenarios: without(ShowScenarios, id),
    })),
  );
  storeCategoryOptions('deviceVisibility', devices);
  storeCategoryOptions('scenarioVisibility', scenarios);
}
