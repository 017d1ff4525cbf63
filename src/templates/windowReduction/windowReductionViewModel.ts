import { staticConfig } from '../../config/staticConfig.ts';
import { getLocationById } from '../../data/domain/locationHelpers.ts';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import type { TemplateViewModel } from '../templateViewModel.ts';
import { WizardView } from '../wizardView.ts';
import { windowReductionHelpers } from './windowReductionHelpers.ts';

const { VIEW_TYPE, WINDOW_REDUCTION_LOCATION_TYPE } = staticConfig.generalStatic;
const { Heating, WindowsAndDoors } = WINDOW_REDUCTION_LOCATION_TYPE;
const { getActions, getOffer, getTriggers } = windowReductionHelpers;

/** Which windows and doors of a room turn which of its heating devices down. */
export class WindowReductionViewModel extends WizardView implements TemplateViewModel {
  readonly templateId = 'WindowReduction';
  scenarioId?: string;
  location = { id: '', name: '' };
  /** The sensors, and the heating. */
  selectedTriggersDevices: ScenarioDeviceModel[] = [];
  selectedActionsDevices: ScenarioDeviceModel[] = [];
  /** Those of the stored rule. They stay on offer when they have moved to another room. */
  storedDevices: ScenarioDeviceModel[] = [];
  /** Which of the two the page for devices is about. */
  selectedLocationType?: string;
  /** The stored rule has them, but their plug-in is missing now: a save would leave them out. */
  unknownDevices: ScenarioDeviceModel[] = [];

  constructor() {
    super('DoorsId');
    this.metadata.showActive = false;
  }

  showLocationControl(viewType: string): boolean {
    return viewType !== VIEW_TYPE.EditView;
  }

  /** What there is to choose from. */
  get allTriggersDevices(): ScenarioDeviceModel[] {
    return getOffer(getTriggers, this.location.id, this.storedDevices);
  }
  get allActionsDevices(): ScenarioDeviceModel[] {
    return getOffer((room) => getActions(room), this.location.id, this.storedDevices);
  }

  getLocationId(): string {
    return this.location.id;
  }
  getLocationName(): string {
    return getLocationById(this.location.id)?.config.name ?? this.location.name;
  }
  getLocation(): { id: string; name: string } {
    return this.location;
  }
  setLocation(id: string, name: string): void {
    this.location = { id, name };
  }

  isInvalid(): boolean {
    return (
      this.hasUnreadDevices ||
      this.unknownDevices.length > 0 ||
      !this.selectedTriggersDevices.length ||
      !this.selectedActionsDevices.length
    );
  }

  setSelectedLocationType(type: string): void {
    this.selectedLocationType = type;
  }
  getSelectedLocationType(): string | undefined {
    return this.selectedLocationType;
  }

  getLocations(type = this.selectedLocationType): ScenarioDeviceModel[] {
    if (type === Heating) return this.allActionsDevices;
    return type === WindowsAndDoors ? this.allTriggersDevices : [];
  }

  getSelectedLocations(): ScenarioDeviceModel[] {
    if (this.selectedLocationType === Heating) return this.selectedActionsDevices;
    return this.selectedLocationType === WindowsAndDoors ? this.selectedTriggersDevices : [];
  }

  setSelectedLocations(devices: ScenarioDeviceModel[]): void {
    if (this.selectedLocationType === Heating) this.selectedActionsDevices = devices;
    if (this.selectedLocationType === WindowsAndDoors) this.selectedTriggersDevices = devices;
  }
}
