import { isEmptyObject, isEqual, pickBy, union, without } from 'es-toolkit';
import { staticConfig } from '../config/staticConfig.ts';
import { getDeviceCategoryList, isCameraDevice } from '../data/domain/deviceCategoryHelpers.ts';
import { isVariableActuator } from '../data/domain/variableActuators.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryOrder, CategoryStatus, Homepage, Shown } from '../data/storage/homepage.ts';
import { isEnergyDevice } from '../plugins/deviceReports.ts';
import type { SortedCategory } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';
import { getSortedCategories, isWaiting } from './categoryHelpers.ts';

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

export const removing =
  (id: string) =>
  ({ Show, Hide }: Shown): Shown => ({ Show: without(Show, id), ...(Hide && { Hide: without(Hide, id) }) });
const adding =
  (id: string) =>
  ({ Show, Hide }: Shown): Shown => ({ Show: union(Show, [id]), ...(Hide && { Hide: without(Hide, id) }) });

/** Stores nothing where the category's defaults say the same. */
function changeScenarios(categoryId: string, edit: (shown: Shown) => Shown): void {
  const shown = entityCache.homepage.scenarioVisibility[categoryId];
  if (shown) storeCategoryOptions('scenarioVisibility', { [categoryId]: edit(shown) });
}

export const addScenario = (categoryId: string, scenarioId: string): void =>
  changeScenarios(categoryId, adding(scenarioId));

/** Each user has a home screen of their own: rules that it shows move along when somebody gives them another category. */
export function followCategoriesOf(scenarios: readonly InteractionDto[]): void {
  const shown = entityCache.homepage.scenarioVisibility;
  for (const { id, tags } of scenarios) {
    const category: string | undefined = tags?.[CategoryTag];
    const places = Object.keys(shown).filter((each) => shown[each]!.Show.includes(id));
    if (!category || !shown[category] || !places.length || places.includes(category)) continue;
    for (const place of places) changeScenarios(place, removing(id));
    addScenario(category, id);
  }
}

/** The whole order: a single category that has a place comes before all others. */
export function storeCategoryOrder(categories: readonly SortedCategory[]): void {
  entityCache.homepage.categoryOrderAndVisibility = Object.fromEntries(
    // Nobody has hidden what still waits for its first device: that will show it.
    categories.map(({ id, category, visible }, Index) => [
      id,
      visible || !isWaiting(category) ? { Visibility: visible, Index } : { Index },
    ]),
  );
}

/** Something has come that the user wants to see there. */
export function showCategories(ids: readonly string[]): void {
  const { categories, homepage } = entityCache;
  const sorted = getSortedCategories(categories.all(), homepage.categoryOrderAndVisibility);
  if (!sorted.some(({ id, visible }) => !visible && ids.includes(id))) return;
  storeCategoryOrder(sorted.map((entry) => (ids.includes(entry.id) ? { ...entry, visible: true } : entry)));
}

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
 * new device from a hidden one.
 */
function joinAndLeave(deviceId: string, categories: readonly string[]): string[] {
  const { homepage } = entityCache;
  const shown = homepage.deviceVisibility;
  const changed: typeof shown = {};
  const joined: string[] = [];
  for (const [id, defaults] of Object.entries(homepage.defaultOptions)) {
    const known = defaults.ShowDevices ?? [];
    const stored = shown[id] ?? { Show: [] };
    const isIn = categories.includes(id);
    if (isIn ? known.includes(deviceId) : ![...known, ...stored.Show].includes(deviceId)) continue;
    const edit = isIn ? adding(deviceId) : removing(deviceId);
    homepage.setDefault({ [id]: { ...defaults, ShowDevices: edit({ Show: known }).Show } });
    changed[id] = edit(stored);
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
    undefined,
    cameraless.map((categoryID) => ({ categoryID, cameraDeviceID: device.id })),
    isFirstState
      ? [{ categoryID: 'StatesId', statusOption: { StatusOption: '', DeviceId: device.id } }]
      : undefined,
    isFirstMeter ? device.id : undefined,
  );
  showCategories(joined);
}
