/*
 * Works out what the user can choose for a category's status line, and how the present choice is
 * called. Both exported functions take the choice they are given, or else the stored one, and pass
 * it through selectedIn. That yields an option's key or a device's id, and only the StatusOption
 * "Device" tells which of the two it is.
 */
import { getCustomNameOf, getNameOf } from '../data/domain/deviceHelpers.ts';
import { getLocationNameForDevice } from '../data/domain/deviceLocationHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryStatus } from '../data/storage/homepage.ts';
import type { CategoryRecord, StatusOption } from '../records/categoryRecord.ts';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import { getCandidates } from './categorySummaries.ts';
import { getDeviceList } from './deviceLists.ts';
import { sortDevices } from './homeCategoryData.ts';

/**
 * A category without status options gives an empty object, so callers can count and walk through
 * it without a check.
 */
const optionsOf = ({ StatusOptions }: CategoryRecord): Record<string, StatusOption> =>
  StatusOptions?.Options ?? {};

/**
 * The option's key becomes part of the text's key: "ClimateId" with "Device" asks for
 * "ClimateIdDeviceTitle".
 */
const titleOf = ({ localization, CategoryId }: CategoryRecord, option: string): string =>
  metadataLocalise(localization, `${CategoryId}${option}Title`);

/** The key of an option, or the id of the one device that is shown. */
function selectedIn(
  { StatusOptions }: CategoryRecord,
  status: CategoryStatus | undefined,
): string | undefined {
  if (status?.StatusOption === 'Device') return status.DeviceId;
  // With "||" an empty option also falls back to the category's default, not just a missing one.
  return status?.StatusOption || StatusOptions?.Default;
}

/** As on its tile. */
function nameOf(deviceId: string): string {
  const device = entityCache.devices.get(deviceId);
  return device ? getCustomNameOf(device) : getNameOf(device);
}

interface Choice {
  label: string;
  subline?: string;
  value: string;
}

/** What the user can let the category's line say. */
export function getStatusSelectionSummary(
  category: CategoryRecord,
  chosen?: CategoryStatus,
): { deviceList: Choice[]; statusOptionList: Choice[]; selected: string | undefined } {
  const options = optionsOf(category);
  const stored = entityCache.homepage.categoryOptions[category.CategoryId];
  // The option of type "Device" is left out here because its devices are listed one by one in
  // deviceList. One of type "DeviceStatus" is offered only while some device qualifies for it.
  const isOffered = ([, option]: [string, StatusOption]) =>
    option.type !== 'Device' &&
    (option.type !== 'DeviceStatus' || getCandidates(category, option).length > 0);
  // Takes both: the category must know a "Device" option, and the stored settings must ask for
  // devices.
  const devices =
    options.Device && stored?.ShowDevices ? getDeviceList(category.CategoryId, options.Device) : [];
  return {
    selected: selectedIn(category, chosen ?? stored?.Status),
    statusOptionList: Object.entries(options)
      .filter(isOffered)
      .map(([value]) => ({ label: titleOf(category, value), value })),
    deviceList: sortDevices(devices).map(({ id }) => ({
      label: nameOf(id),
      subline: getLocationNameForDevice(id),
      value: id,
    })),
  };
}

/** The present choice, and whether there is nothing to choose between. */
export function getCategorySettingsSummary(
  category: CategoryRecord,
  chosen?: CategoryStatus,
): { hide: boolean; text: string } {
  const { CategoryId } = category;
  // The stored choice comes from categoryStatus here, while the selection above reads the Status
  // within categoryOptions.
  const status = chosen ?? entityCache.homepage.categoryStatus[CategoryId];
  const selected = selectedIn(category, status) ?? '';
  const options = optionsOf(category);
  const hasNoDevice = options.Device && getDeviceList(CategoryId, options.Device).length === 0;
  // A "Device" option without devices is no choice. Two options, one of them such a "Device",
  // count as 1 and are hidden; three count as 2 and stay.
  const count = Object.keys(options).length - (hasNoDevice ? 1 : 0);
  // "StatesId" is shown even with a single choice. The text must follow the same test as
  // selectedIn, or a device id would be looked up as an option's title.
  return {
    hide: count <= 1 && CategoryId !== 'StatesId',
    text: status?.StatusOption === 'Device' ? nameOf(selected) : titleOf(category, selected),
  };
}
