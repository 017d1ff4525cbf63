import { entityCache } from '../data/storage/entityCache.ts';

/** A category of messages that the user can have pushed, as the settings show it. */
export interface PushCategory {
  id: string;
  status: boolean;
}

/** Category → what the subscription calls it. */
const filterNames = new Map([
  ['Scenarios', 'Custom'],
  ['DeviceLowBattery', 'DeviceLowBattery'],
  ['DeviceUnreachable', 'DeviceUnreachable'],
]);

const categoryOf = (filterName: string): string => (filterName === 'Custom' ? 'Scenarios' : filterName);

/** The categories that this phone gets, as last read from the back end. */
export const getNotifications = (): PushCategory[] =>
  [entityCache.notificationInfo.get() ?? []]
    .flat()
    .filter((name) => name.length > 2)
    .map((name) => ({ id: categoryOf(name), status: true }));

export function getFilters(categories: readonly PushCategory[]): { filters: { type: string } } {
  const names = categories
    .filter(({ status }) => status)
    .map(({ id }) => filterNames.get(id))
    .filter((name) => name !== undefined);
  return { filters: { type: JSON.stringify(names) } };
}

export function parseFilters(text: string): string | string[] {
  try {
    return JSON.parse(text) as string | string[];
  } catch {
    return [text];
  }
}
