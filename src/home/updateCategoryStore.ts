import { difference, isEqual, xor } from 'es-toolkit';
import { getAllCameraItemsForCategory, getCategoryById } from '../categories/categoryDeviceHelpers.ts';
import { noCamera, storeCategoryOptions } from '../categories/homepageUserOptions.ts';
import { getDevicesForCategory } from '../data/domain/deviceCategoryHelpers.ts';
import { getCurrentDeviceListForCategory } from '../data/domain/deviceHelpers.ts';
import {
  getCurrentScenarioListForCategory,
  getScenariosForCategory,
} from '../data/domain/scenarioLookups.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { CategoryOptions, CategoryStatus, Shown } from '../data/storage/homepage.ts';
import { actions } from '../data/stores/actionSets.ts';
import { Store } from '../data/stores/store.ts';
import { getStore } from '../data/stores/storeRegistry.ts';
import { isEnergyDevice } from '../plugins/deviceReports.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';

export interface EditedCategory {
  category?: CategoryRecord;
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

/** What comes later is in neither list, and neither is a rule that nobody has put on the home screen yet. */
const choiceOf = (selected: readonly { id: string }[], offered: readonly string[] = []): Shown => ({
  Show: idsOf(selected),
  Hide: difference(offered, idsOf(selected)),
});

/** What the user has ticked or unticked. Of all else the home may change its mind meanwhile. */
type Ticks = Record<string, boolean>;

/** Adds what has changed between two choices. */
function noteTicks(ticks: Ticks, before: readonly { id: string }[], now: readonly { id: string }[]): void {
  for (const id of difference(idsOf(before), idsOf(now))) ticks[id] = false;
  for (const id of difference(idsOf(now), idsOf(before))) ticks[id] = true;
}

const withTicks = (ids: readonly string[] = [], ticks: Ticks): string[] => [
  ...ids.filter((id) => ticks[id] !== false),
  ...difference(
    Object.keys(ticks).filter((id) => ticks[id]),
    ids,
  ),
];

interface Choices {
  devices: Ticks;
  scenarios: Ticks;
  camera?: string;
  report?: string;
  status?: CategoryStatus;
}

const noChoices = (): Choices => ({ devices: {}, scenarios: {} });

/**
 * The home category being edited: the home as it is now, with what the user has chosen laid over it. The choices are
 * stored when the editor is left.
 */
export class UpdateCategoryStore extends Store<EditedCategory> {
  #choices = noChoices();

  constructor() {
    super(none, actions);
    getStore('homepage').subscribe(() => this.#refresh());
  }

  override reset(): void {
    this.#choices = noChoices();
    super.reset();
  }

  onEditCategory(categoryId: string): void {
    const category = getCategoryById(categoryId);
    // The way back from a choice leads here, too.
    if (category && this.state.category?.CategoryId === categoryId) return;
    this.#choices = noChoices();
    this.setState(category ? this.#load(category) : none());
  }

  #refresh(): void {
    const { category } = this.state;
    // While the home is loaded anew, it has no categories for a moment.
    if (category) this.setState(this.#load(getCategoryById(category.CategoryId) ?? category));
  }

  #load(category: CategoryRecord, choices = this.#choices): EditedCategory {
    const { CategoryId } = category;
    const { homepage } = entityCache;
    const options: CategoryOptions = homepage.categoryOptions[CategoryId] ?? {};
    const devices = getDevicesForCategory(entityCache.devices.getAll(), CategoryId);
    const scenarios = getScenariosForCategory(entityCache.scenarios.getAll(), CategoryId);
    const { camera, report, status } = choices;
    const isGone = (id: string | undefined) => Boolean(id) && !entityCache.devices.has(id!);
    return {
      category,
      devices,
      selectedDevices: getCurrentDeviceListForCategory(devices, {
        ShowDevices: withTicks(options.ShowDevices, choices.devices),
      }),
      scenarios,
      selectedScenarios: getCurrentScenarioListForCategory(scenarios, {
        ShowScenarios: withTicks(options.ShowScenarios, choices.scenarios),
      }),
      cameras: getAllCameraItemsForCategory(category, devices),
      defaultCamera: camera && (camera === noCamera || !isGone(camera)) ? camera : options.DefaultCamera,
      reports: devices.filter((device) => isEnergyDevice(device)),
      selectedReport: (report === undefined || isGone(report) ? options.ReportDeviceId : report) || undefined,
      selectedStatus: status && !isGone(status.DeviceId) ? status : homepage.categoryStatus[CategoryId],
    };
  }

  onUpdateDevicesOfCategory(selected: Device[]): void {
    noteTicks(this.#choices.devices, this.state.selectedDevices, selected);
    this.#refresh();
  }

  onUpdateScenariosOfCategory(selected: InteractionDto[]): void {
    noteTicks(this.#choices.scenarios, this.state.selectedScenarios, selected);
    this.#refresh();
  }

  onUpdateDefaultCameraOfCategory(deviceId = noCamera): void {
    this.#choices.camera = deviceId;
    this.#refresh();
  }

  onUpdateReportOfCategory(deviceId = ''): void {
    this.#choices.report = deviceId;
    this.#refresh();
  }

  onSetStatusSelection(status: CategoryStatus): void {
    this.#choices.status = status;
    this.#refresh();
  }

  /** Writes what the user has changed, and nothing else. */
  onSaveEditedCategory(): void {
    const { category } = this.state;
    if (!category) return;
    const id: string = category.CategoryId;
    const before = this.#load(category, noChoices());
    const { selectedDevices, selectedScenarios, defaultCamera, selectedReport, selectedStatus } =
      this.#load(category);
    const { ShowDevices, ShowScenarios } = entityCache.homepage.defaultOptions[id] ?? {};
    if (!isSameChoice(selectedDevices, before.selectedDevices)) {
      storeCategoryOptions('deviceVisibility', { [id]: choiceOf(selectedDevices, ShowDevices) });
    }
    if (!isSameChoice(selectedScenarios, before.selectedScenarios)) {
      storeCategoryOptions('scenarioVisibility', { [id]: choiceOf(selectedScenarios, ShowScenarios) });
    }
    if (defaultCamera !== before.defaultCamera) {
      storeCategoryOptions('defaultCamera', { [id]: { Id: defaultCamera } });
    }
    if (selectedStatus && !isEqual(selectedStatus, before.selectedStatus)) {
      storeCategoryOptions('categoryStatus', { [id]: selectedStatus });
    }
    if (id === 'EnergyId' && selectedReport !== before.selectedReport) {
      storeCategoryOptions('categoryReport', { [id]: { DeviceId: selectedReport ?? '' } });
    }
    // Who left by the menu comes back to the same category, and finds what others have changed meanwhile.
    this.#choices = noChoices();
  }

  /** In a later turn: the page that asks for it still reads the choices in this one. */
  onResetEditedCategory(): void {
    setTimeout(() => this.reset());
  }
}
