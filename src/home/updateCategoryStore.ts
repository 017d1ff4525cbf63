import { isEqual, xor } from 'es-toolkit';
import { getAllCameraItemsForCategory, getCategoryById } from '../categories/categoryDeviceHelpers.ts';
import { storeCategoryOptions } from '../categories/homepageUserOptions.ts';
import { getDevicesForCategory } from '../data/domain/deviceCategoryHelpers.ts';
import { getCurrentDeviceListForCategory } from '../data/domain/deviceHelpers.ts';
import {
  getCurrentScenarioListForCategory,
  getScenariosForCategory,
} from '../data/domain/scenarioLookups.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryStatus } from '../data/storage/homepage.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { isEnergyDevice } from '../plugins/deviceReports.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';

export interface EditedCategory {
  category?: PluginRecord;
  /** All that belong to the category, and those that it is to show. */
  devices: Device[];
  selectedDevices: Device[];
  scenarios: InteractionDto[];
  selectedScenarios: InteractionDto[];
  cameras: Device[];
  defaultCamera?: string;
  /** Devices with a report that the energy category can preview. */
  reports: Device[];
  selectedReport?: string;
  selectedStatus?: CategoryStatus;
}

const none = (): EditedCategory => ({
  category: undefined,
  devices: [],
  selectedDevices: [],
  scenarios: [],
  selectedScenarios: [],
  cameras: [],
  defaultCamera: undefined,
  reports: [],
  selectedReport: undefined,
  selectedStatus: undefined,
});

const idsOf = (list: readonly { id: string }[]): string[] => list.map(({ id }) => id);

const isSameChoice = (one: readonly { id: string }[], other: readonly { id: string }[]): boolean =>
  xor(idsOf(one), idsOf(other)).length === 0;

/** The home category being edited. Its choices are stored when the user leaves the editor. */
export class UpdateCategoryStore extends Store<EditedCategory> {
  /** As it was when the editor opened. */
  #initial = none();

  constructor() {
    super(none, actions);
  }

  override reset(): void {
    this.#initial = none();
    super.reset();
  }

  onEditCategory(categoryId: string): void {
    const category = getCategoryById(categoryId);
    // The way back from a choice leads here, too.
    if (category && this.state.category?.CategoryId === categoryId) return;
    this.#initial = category ? this.#load(category) : none();
    this.setState(this.#initial);
  }

  #load(category: PluginRecord): EditedCategory {
    const { CategoryId } = category;
    const { homepage } = entityCache;
    const options = homepage.categoryOptions[CategoryId] ?? {};
    const devices = getDevicesForCategory(entityCache.devices.getAll(), CategoryId);
    const scenarios = getScenariosForCategory(entityCache.scenarios.getAll(), CategoryId);
    return {
      category,
      devices,
      selectedDevices: getCurrentDeviceListForCategory(devices, options),
      scenarios,
      selectedScenarios: getCurrentScenarioListForCategory(scenarios, options),
      cameras: getAllCameraItemsForCategory(category, devices),
      defaultCamera: options.DefaultCamera,
      reports: devices.filter((device) => isEnergyDevice(device)),
      selectedReport: options.ReportDeviceId || undefined,
      selectedStatus: homepage.categoryStatus[CategoryId],
    };
  }

  onUpdateDevicesOfCategory(selectedDevices: Device[]): void {
    this.setState({ selectedDevices });
  }

  onUpdateScenariosOfCategory(selectedScenarios: InteractionDto[]): void {
    this.setState({ selectedScenarios });
  }

  onUpdateDefaultCameraOfCategory(defaultCamera?: string): void {
    this.setState({ defaultCamera });
  }

  /** Also raised when a new meter becomes the report device by itself. */
  onUpdateReportOfCategory(deviceId?: string): void {
    this.setState({ selectedReport: deviceId || undefined });
  }

  onSetStatusSelection(selectedStatus: CategoryStatus): void {
    this.setState({ selectedStatus });
  }

  /** Writes what the user has changed, and nothing else. */
  onSaveEditedCategory(): void {
    const { category, selectedDevices, selectedScenarios, defaultCamera, selectedReport, selectedStatus } =
      this.state;
    if (!category) return;
    const id: string = category.CategoryId;
    const before = this.#initial;
    if (!isSameChoice(selectedDevices, before.selectedDevices)) {
      storeCategoryOptions('deviceVisibility', { [id]: { Show: idsOf(selectedDevices) } });
    }
    if (!isSameChoice(selectedScenarios, before.selectedScenarios)) {
      storeCategoryOptions('scenarioVisibility', { [id]: { Show: idsOf(selectedScenarios) } });
    }
    if (defaultCamera && defaultCamera !== before.defaultCamera) {
      storeCategoryOptions('defaultCamera', { [id]: { Id: defaultCamera } });
    }
    if (selectedStatus && !isEqual(selectedStatus, before.selectedStatus)) {
      storeCategoryOptions('categoryStatus', { [id]: selectedStatus });
    }
    if (id === 'EnergyId' && selectedReport !== before.selectedReport) {
      storeCategoryOptions('categoryReport', { [id]: { DeviceId: selectedReport ?? '' } });
    }
  }

  /** In a later turn: whoever asks for it still reads the choices. */
  onResetEditedCategory(): void {
    setTimeout(() => this.reset());
  }
}

declare module '../data/stores/storeRegistry.ts' {
  interface NamedStores {
    updateCategory: UpdateCategoryStore;
  }
}
