import { isEmptyObject, isEqual, pickBy } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { getDeviceCategoryList, isCameraDevice } from '../data/domain/deviceCategoryHelpers.ts';
import { isVariableActuator } from '../data/domain/variableActuators.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryOrder, CategoryStatus, Homepage } from '../data/storage/homepage.ts';
import { isEnergyDevice } from '../plugins/deviceReports.ts';
import type { Device } from '../records/records.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';

const { CategoryTag } = staticConfig.generalStatic;

/** Stored in place of a camera: none comes first. */
export const noCamera = 'cameraId';

type OptionMap =
  | 'defaultCamera'
  | 'categoryReport'
  | 'deviceVisibility'
  | 'scenarioVisibility'
  | 'categoryStatus';

/** Stores what is new: a category without a stored entry goes on following its defaults. */
export function storeCategoryOptions<M extends OptionMap>(member: M, entries: Homepage[M]): void {
  const { homepage } = entityCache;
  const current = homepage[member] as Record<string, unknown>;
  const changed = pickBy(entries as Record<string, unknown>, (entry, id) => !isEqual(entry, current[id]));
  if (!isEmptyObject(changed)) homepage[member] = changed as Homepage[M];
}

type Visibility = 'deviceVisibility' | 'scenarioVisibility';

/** A category without an entry stays without one. */
function changeShown(member: Visibility, categoryId: string, edit: (ids: string[]) => string[]): void {
  const ids = entityCache.homepage[member][categoryId]?.Show;
  if (ids) storeCategoryOptions(member, { [categoryId]: { Show: edit(ids) } });
}

const adding = (id: string) => (ids: string[]) => (ids.includes(id) ? ids : [...ids, id]);
const removing = (id: string) => (ids: string[]) => ids.filter((other) => other !== id);

export const addScenario = (categoryId: string, scenarioId: string): void =>
  changeShown('scenarioVisibility', categoryId, adding(scenarioId));
export const removeScenario = (categoryId: string, scenarioId: string): void =>
  changeShown('scenarioVisibility', categoryId, removing(scenarioId));
/** Each user has a home screen of his own: rules that it shows move along when somebody gives them another category. */
export function followCategoriesOf(scenarios: readonly InteractionDto[]): void {
  const shown = entityCache.homepage.scenarioVisibility;
  for (const { id, tags } of scenarios) {
    const category: string | undefined = tags?.[CategoryTag];
    const places = Object.keys(shown).filter((each) => shown[each]!.Show.includes(id));
    if (!category || !shown[category] || !places.length || places.includes(category)) continue;
    for (const place of places) removeScenario(place, id);
    addScenario(category, id);
  }
}
export const addDevice = (categoryId: string, deviceId: string): void =>
  changeShown('deviceVisibility', categoryId, adding(deviceId));
export const removeDevice = (categoryId: string, deviceId: string): void =>
  changeShown('deviceVisibility', categoryId, removing(deviceId));

/** Each part is stored only when it is given. */
export function setUserOptions(
  order?: CategoryOrder,
  cameras?: { categoryID: string; cameraDeviceID: string }[],
  status?: { categoryID: string; statusOption: CategoryStatus }[],
  reportDeviceId?: string,
): void {
  if (order) entityCache.homepage.categoryOrderAndVisibility = order;
  if (cameras) {
    const chosen = cameras.map(({ categoryID, cameraDeviceID }) => [categoryID, { Id: cameraDeviceID }]);
    storeCategoryOptions('defaultCamera', Object.fromEntries(chosen));
  }
  if (status) {
    const chosen = status.map(({ categoryID, statusOption }) => [categoryID, statusOption]);
    storeCategoryOptions('categoryStatus', Object.fromEntries(chosen));
  }
  if (reportDeviceId !== undefined) {
    storeCategoryOptions('categoryReport', { EnergyId: { DeviceId: reportDeviceId } });
  }
}

/**
 * The defaults know all devices of a category, the stored lists only those that the user wants to see. So they tell a
 * device that comes from one that he has hidden.
 */
function joinAndLeave(deviceId: string, categories: readonly string[]): string[] {
  const { homepage } = entityCache;
  const shown = homepage.deviceVisibility;
  const changed: typeof shown = {};
  const joined: string[] = [];
  for (const [id, defaults] of Object.entries(homepage.defaultOptions)) {
    const known = defaults.ShowDevices ?? [];
    const stored = shown[id]?.Show ?? [];
    const isIn = categories.includes(id);
    if (isIn ? known.includes(deviceId) : ![...known, ...stored].includes(deviceId)) continue;
    const edit = isIn ? adding(deviceId) : removing(deviceId);
    homepage.setDefault({ [id]: { ...defaults, ShowDevices: edit(known) } });
    changed[id] = { Show: edit(stored) };
    if (isIn) joined.push(id);
  }
  storeCategoryOptions('deviceVisibility', changed);
  return joined;
}

/** Brings the home page in line with the categories of a device that came or changed. */
export function updateUserStorageCategoryOptionsForDevice(device: Device | undefined): void {
  // Until its plug-in is there, nobody knows where a device belongs.
  if (!device || !entityCache.devicePluginByDeviceId.get(device.id)?.supportedDevice) return;
  const { homepage } = entityCache;
  const categories = getDeviceCategoryList(device);
  const joined = joinAndLeave(device.id, categories);
  const options = homepage.categoryOptions;

  const order = homepage.categoryOrderAndVisibility;
  const hidden = joined.filter((id) => order[id] && !order[id].Visibility);
  const shown = hidden.map((id) => [id, { ...order[id], Visibility: true }]);

  const lacksCamera = (id: string) => {
    const camera = options[id]?.DefaultCamera;
    return options[id] && (!camera || camera === noCamera || !entityCache.devices.has(camera));
  };
  // Only a new one: that no camera comes first may be the user's choice.
  const cameraless = isCameraDevice(device.id) ? joined.filter(lacksCamera) : [];

  const isFirstState =
    isVariableActuator(device) &&
    categories[0] === 'StatesId' &&
    options.StatesId &&
    !options.StatesId.Status?.StatusOption;
  const isFirstMeter =
    joined.includes('EnergyId') && !options.EnergyId?.ReportDeviceId && isEnergyDevice(device);

  setUserOptions(
    hidden.length ? { ...order, ...Object.fromEntries(shown) } : undefined,
    cameraless.map((categoryID) => ({ categoryID, cameraDeviceID: device.id })),
    isFirstState
      ? [{ categoryID: 'StatesId', statusOption: { StatusOption: '', DeviceId: device.id } }]
      : undefined,
    isFirstMeter ? device.id : undefined,
  );
}
