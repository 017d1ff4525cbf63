import { getDeviceCategoryList, getDevicesForCategory } from '../data/domain/deviceCategoryHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { onDeInitialize } from '../data/stores/cleanUps.ts';
import type { StatusOption } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';

const { devices, devicePluginByDeviceId } = entityCache;

/** Made anew when a device or its plug-in has changed: each state event asks for the devices of each category. */
let lists = new Map<string, readonly Device[]>();
let madeOf = '';
onDeInitialize(() => lists.clear());

function keptList(key: string, make: () => readonly Device[]): readonly Device[] {
  const present = `${devices.revision} ${devicePluginByDeviceId.revision}`;
  if (present !== madeOf) {
    lists = new Map();
    madeOf = present;
  }
  let list = lists.get(key);
  if (!list) lists.set(key, (list = make()));
  return list;
}

const devicesOf = (categoryId: string): readonly Device[] =>
  keptList(categoryId, () => getDevicesForCategory(devices.getAll(), categoryId));

/** Whether a change of the device may change what the category says of itself. */
export const isOfCategory = (device: Device, categoryId: string): boolean =>
  devicesOf(categoryId).includes(device);

/** The devices that an option looks at. */
export function getDeviceList(
  categoryId: string,
  { service, include, exclude }: StatusOption,
): readonly Device[] {
  const all = () => (service ? keptList('', () => devices.getAll()) : devicesOf(categoryId));
  if (!include && (service || !exclude)) return all();
  const isWanted = ({ type }: Device) =>
    (!include || include.includes(type)) && (service || !exclude?.includes(type));
  const key = JSON.stringify([!service && categoryId, include, !service && exclude]);
  return keptList(key, () => all().filter(isWanted));
}

/**
 * Where it can be damp or too cold. Outside it often is, and what stands in no room may have its sensor there. Only who asks
 * for the outside wants to know.
 */
export function getDevicesToWarnOf(categoryId: string, option: StatusOption): readonly Device[] {
  const list = getDeviceList(categoryId, option);
  const isWatched = (device: Device) =>
    device.location && (categoryId === 'OutsideId' || !getDeviceCategoryList(device).includes('OutsideId'));
  return keptList(JSON.stringify([categoryId, option]), () => list.filter(isWatched));
}
