/*
 * Builds the items that the home screen draws, one for each category passed in, and resolves icon
 * paths. loadData first picks what belongs to a category, then narrows it by the options stored
 * under the category's id and puts the devices in order with sortDevices. The totals are taken
 * before that narrowing. Nothing here is kept between calls.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { getDevicesForCategory } from '../data/domain/deviceCategoryHelpers.ts';
import { getCurrentDeviceListForCategory, getDeviceName } from '../data/domain/deviceHelpers.ts';
import { getLocationNameForDevice } from '../data/domain/deviceLocationHelpers.ts';
import {
  getCurrentScenarioListForCategory,
  getScenariosForCategory,
} from '../data/domain/scenarioLookups.ts';
import type { CategoryOptions } from '../data/storage/homepage.ts';
import type { CategoryRecord, SortedCategory } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';
import { compareNames } from '../text/nameOrder.ts';

/** What the home screen draws of one category. */
export interface CategoryItem {
  category: CategoryRecord;
  visible: boolean;
  status: any;
  devices: Device[];
  /**
   * Counted before the options are applied, so it may be larger than the length of `devices`.
   */
  totalDeviceCount: number;
  scenarios: InteractionDto[];
  totalScenarioCount: number;
}

/** By room, then by name. */
export function sortDevices(devices: readonly Device[]): Device[] {
  // Room and name are looked up once for each device, not in each comparison. The list passed in
  // keeps its order.
  return devices
    .map((device) => ({
      device,
      room: getLocationNameForDevice(device.id) ?? '',
      name: getDeviceName(device.id),
    }))
    .toSorted((a, b) => compareNames(a.room, b.room) || compareNames(a.name, b.name))
    .map(({ device }) => device);
}

export function loadData(
  categories: SortedCategory[],
  devices: Device[],
  scenarios: InteractionDto[],
  options: Record<string, CategoryOptions>,
  status: Record<string, any>,
): { categoryItems: CategoryItem[]; categoryCount: number } {
  const categoryItems = categories.map(({ id, category, visible }): CategoryItem => {
    const common = { category, visible, status: status[id] };
    // A hidden category keeps its place among the items, but nothing is looked up for it: its
    // zeros don't mean that it is empty.
    if (!visible) {
      return { ...common, devices: [], totalDeviceCount: 0, scenarios: [], totalScenarioCount: 0 };
    }
    const ofCategory = getDevicesForCategory(devices, id);
    const ownScenarios = getScenariosForCategory(scenarios, id);
    return {
      ...common,
      devices: sortDevices(getCurrentDeviceListForCategory(ofCategory, options[id] ?? {})),
      totalDeviceCount: ofCategory.length,
      scenarios: getCurrentScenarioListForCategory(ownScenarios, options[id] ?? {}),
      totalScenarioCount: ownScenarios.length,
    };
  });
  // Of three categories with one hidden, this gives three items and a count of 2.
  return { categoryItems, categoryCount: categoryItems.filter(({ visible }) => visible).length };
}

/** "@generalStatic.System.Check" names an icon of the configuration; plug-ins write so in their texts. */
export function getIcon(path: string): string | undefined {
  const [root, ...keys] = path.split('.');
  if (root !== '@generalStatic') return undefined;
  // A key that is missing on the way gives undefined instead of an error.
  return keys.reduce<any>((value, key) => value?.[key], staticConfig.generalStatic);
}
