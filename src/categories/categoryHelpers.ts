import { staticConfig } from '../config/staticConfig.ts';
import { callPlugin } from '../data/domain/pluginCalls.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryOrder } from '../data/storage/homepage.ts';
import type { CategoryRecord, SortedCategory } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';
import { metadataLocalise } from '../text/localisationHelpers.ts';

/** The plug-in takes it off the home screen for now. */
export const isDropped = (category: CategoryRecord): boolean =>
  Boolean(callPlugin(() => category.ShouldBeHidden?.()));

/** Hidden at first, until there is something for it. */
export function isWaiting({ CategoryId, Hidden }: CategoryRecord): boolean {
  const { ShowDevices, ShowScenarios } = entityCache.homepage.defaultOptions[CategoryId] ?? {};
  return Boolean(Hidden) && !ShowDevices?.length && !ShowScenarios?.length;
}

/**
 * The home categories in the user's order. Categories without a place of their own fill the gaps in the app's order.
 * Hidden ones stay in the list; those that their plug-in takes off the home screen do not.
 */
export function getSortedCategories(
  categories: CategoryRecord[],
  stored: CategoryOrder = {},
): SortedCategory[] {
  const dropped = new Set<SortedCategory>();
  const slots: (SortedCategory | undefined)[] = Array.from({ length: categories.length });
  const rest: SortedCategory[] = [];
  for (const category of categories) {
    const id = category.CategoryId as string;
    const { Visibility, Index } = stored[id] ?? {};
    const entry = {
      id,
      category,
      visible: typeof Visibility === 'boolean' ? Visibility : !isWaiting(category),
    };
    if (isDropped(category)) dropped.add(entry);
    // Two entries may claim one place: the later one then queues like a new one.
    if (typeof Index === 'number' && !slots[Index]) slots[Index] = entry;
    else rest.push(entry);
  }
  const { allCategories } = staticConfig.generalStatic;
  const rank = (entry: SortedCategory) => (dropped.has(entry) ? -1 : allCategories.indexOf(entry.id));
  const waiting = rest.toSorted((a, b) => rank(a) - rank(b));
  return [...slots]
    .map((slot) => slot ?? waiting.shift())
    .concat(waiting)
    .filter((entry): entry is SortedCategory => entry !== undefined && !dropped.has(entry));
}

export const getDevicesForTypeCategory = (devices: readonly Device[], typeCategoryId: string): Device[] =>
  devices.filter(({ tags }) => tags?.typeCategory === typeCategoryId);

export const getCategoryName = ({ localization, CategoryId }: CategoryRecord): string =>
  metadataLocalise(localization, CategoryId);

/** Above the category's devices, where one of them is to be chosen. */
export const getCategoryDeviceTitle = ({ localization, CategoryId }: CategoryRecord): string =>
  metadataLocalise(localization, `${CategoryId}DeviceTitle`);
