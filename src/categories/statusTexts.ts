import { staticConfig } from '../config/staticConfig.ts';
import { getDeviceName } from '../data/domain/deviceHelpers.ts';
import { getLocationNameForDevice } from '../data/domain/deviceLocationHelpers.ts';
import { format } from '../data/domain/validationHelpers.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';
import { escapeMarkup } from '../text/escapeMarkup.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { readingText } from '../text/localizedNumbers.ts';
import { isAboutOpenings } from './activityPredicates.ts';
import type { CurrentActivity } from './deviceActivity.ts';

const { allCategories } = staticConfig.generalStatic;

/** "On" stands alone, "on" within a sentence. */
const lowerFirst = (text: string): string => text.charAt(0).toLowerCase() + text.slice(1);

/** The lines are drawn as markup, and names may hold any character. */
export function fillIn(tag: string, { status, ...values }: Record<string, unknown>): string {
  const inSentence = typeof status === 'string' ? { ...values, status: lowerFirst(status) } : values;
  const escaped = Object.entries(inSentence).map(([name, value]) => [name, escapeMarkup(value)]);
  return format(coreLocalise(tag), Object.fromEntries(escaped));
}

export const nameAndRoom = (device: Device): { deviceName: string; locationName: string } => ({
  deviceName: getDeviceName(device.id),
  locationName: getLocationNameForDevice(device.id) ?? '',
});

/** A category that only its plug-in knows speaks of "devices", as the climate does. */
export const getCategoryTag = <Part extends string>({ CategoryId }: CategoryRecord, part: Part) =>
  `${allCategories.includes(CategoryId) ? CategoryId : 'ClimateId'}${part}` as const;

export function getCategoryStatusText(category: CategoryRecord, isActive: boolean): string {
  if (isAboutOpenings(category)) return coreLocalise(isActive ? 'Open' : 'Closed');
  return coreLocalise(isActive ? 'On' : 'Off');
}

/** Being "active" says nothing about these: they tell their state in a word of their own. */
const appliances = ['WashingMachine', 'TumbleDryer', 'Dishwasher'];

export const isAppliance = (type: string): boolean => appliances.includes(type);

export const getLockText = (isUnlocked: boolean): string => coreLocalise(isUnlocked ? 'unlocked' : 'locked');

export function getDeviceStatusText(
  category: CategoryRecord,
  { type }: Device,
  { isOn, value }: CurrentActivity,
): string {
  if (type === 'ULK2') return format(coreLocalise('AtPercent'), { value: readingText(value) });
  if (isAppliance(type)) return coreLocalise('UnknownTag');
  return getCategoryStatusText(category, isOn);
}
