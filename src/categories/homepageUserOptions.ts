import { getDeviceCategoryList, isCameraDevice } from '../data/domain/deviceCategoryHelpers.ts';
import type { Device } from '../records/records.ts';
import { isVariableActuator } from '../data/domain/deviceHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { isEnergyDevice } from '../plugins/reportDefinitions.ts';

type Visibility = 'deviceVisibility' | 'scenarioVisibility';

/** A category without an entry stays without one. */
function changeShown(member: Visibility, categoryId: string, edit: (ids: string[]) => string[]): void {
  const { homepage } = entityCache;
  const ids: string[] | undefined = homepage[member][categoryId]?.Show;
  if (!ids) return;
  const changed = edit(ids);
  if (changed.length !== ids.length) homepage[member] = { [categoryId]: { Show: changed } };
}

const adding = (id: string) => (ids: string[]) => (ids.includes(id) ? ids : [...ids, id]);
const removing = (id: string) => (ids: string[]) => ids.filter((other) => other !== id);

export const addScenario = (categoryId: string, scenarioId: string): void =>
  changeShown('scenarioVisibility', categoryId, adding(scenarioId));
export const removeScenario = (categoryId: string, scenarioId: string): void =>
  changeShown('scenarioVisibility', categoryId, removing(scenarioId));
export const addDevice = (categoryId: string, deviceId: string): void =>
  changeShown('deviceVisibility', categoryId, adding(deviceId));
export const removeDevice = (categoryId: string, deviceId: string): void =>
  changeShown('deviceVisibility', categoryId, removing(deviceId));

/** Brings the home page in line with the categories of a device that came or changed. */
export function updateUserStorageCategoryOptionsForDevice(device: Device | undefined): void {
  if (!device || !entityCache.plugins.length()) return;
  const { homepage } = entityCache;
  const categories = getDeviceCategoryList(device);
  const options = homepage.categoryOptions;

  for (const categoryId of Object.keys(options)) {
    if (categories.includes(categoryId)) addDevice(categoryId, device.id);
    else removeDevice(categoryId, device.id);
  }

  const order = homepage.categoryOrderAndVisibility;
  const hidden = categories.filter((id) => order[id] && !order[id].Visibility);
  if (hidden.length) {
    const shown = hidden.map((id) => [id, { ...order[id], Visibility: true }]);
    homepage.categoryOrderAndVisibility = { ...order, ...Object.fromEntries(shown) };
  }

  if (isCameraDevice(device.id)) {
    const lacking = categories.filter((id) => {
      const camera = options[id]?.DefaultCamera;
      return options[id] && (!camera || camera === 'cameraId' || !entityCache.devices.has(camera));
    });
    if (lacking.length) {
      homepage.defaultCamera = Object.fromEntries(lacking.map((id) => [id, { Id: device.id }]));
    }
  }

  const { StatesId, EnergyId } = options;
  if (
    isVariableActuator(device) &&
    categories[0] === 'StatesId' &&
    StatesId &&
    !StatesId.Status?.StatusOption
  ) {
    homepage.categoryStatus = { StatesId: { StatusOption: '', DeviceId: device.id } };
  }
  if (EnergyId && !EnergyId.ReportDeviceId && isEnergyDevice(device)) {
    homepage.categoryReport = { EnergyId: { DeviceId: device.id } };
  }
}
