import { staticConfig } from '../../config/staticConfig.ts';
import type { RuleDto } from '../../records/ruleRecords.ts';
import type { TemplateViewModel } from '../templateViewModel.ts';
import { WizardView } from '../wizardView.ts';
import type { MouldProtectionDevice, MouldProtectionNotification } from './mouldProtectionHelpers.ts';

const { Fan, Inside, Outside, Notification } = staticConfig.generalStatic.MOULD_PROTECTION_LOCATION_TYPE;

/** Stands where a device is missing. */
const blankDevice = { id: '0', label: '', locationName: '' };

type RoleDevice = MouldProtectionDevice | MouldProtectionNotification | typeof blankDevice;

/** One part that a device takes in the protection. */
export interface MouldProtectionRole {
  locationId: string;
  locationName: string;
  devices: RoleDevice[];
}

/** The device that the user wants to replace, or has chosen in its place. */
interface SelectedLocation {
  locationId: string;
  locationName?: string;
  device?: RoleDevice;
}

const capabilityIdOf = (device: MouldProtectionDevice | undefined, nameId: string): string | undefined =>
  device?.capabilities.find((capability) => capability.nameId === nameId)?.deviceCapabilityId;

/** What dries the air, or who is told, and where the air is measured. */
export class MouldProtectionViewModel extends WizardView implements TemplateViewModel {
  readonly templateId = 'MouldProtection';
  scenarioId?: string;
  selectedInsideDevice?: MouldProtectionDevice;
  selectedOutsideDevice?: MouldProtectionDevice;
  /** Without a fan: the state that is on while the air outside is drier. */
  selectedVariableActuator?: MouldProtectionDevice;
  /** It is there, but its plug-in is missing now: a save would make another one. */
  isStateUnknown = false;
  action: { fan?: MouldProtectionDevice; notification?: MouldProtectionNotification } = {};
  /** They also say who gets the notification. */
  storedRules: readonly RuleDto[] = [];
  selectedLocation?: SelectedLocation;

  constructor() {
    super('ClimateId');
  }

  isInvalid(): boolean {
    const { fan, notification } = this.action;
    const isComplete = (fan ?? notification) && this.selectedInsideDevice && this.selectedOutsideDevice;
    return this.isStateUnknown || !isComplete;
  }

  /** Somebody has removed its state. */
  isBroken(): boolean {
    return this.isInEditMode && Boolean(this.action.notification) && !this.selectedVariableActuator;
  }

  getInsideVRCC() {
    return {
      capability: {
        temperatureId: capabilityIdOf(this.selectedInsideDevice, 'ActualTemperature'),
        humidityId: capabilityIdOf(this.selectedInsideDevice, 'Humidity'),
      },
    };
  }
  getOutsideVRCC() {
    return {
      capability: {
        temperatureId: capabilityIdOf(this.selectedOutsideDevice, 'ActualTemperatureOutside'),
        humidityId: capabilityIdOf(this.selectedOutsideDevice, 'Humidity'),
      },
    };
  }
  getVariableActuatorAction(): string | undefined {
    return capabilityIdOf(this.selectedVariableActuator, 'BooleanState');
  }
  getVariableActuatorTrigger(): string | undefined {
    return this.getVariableActuatorAction();
  }

  showLocationControl(): boolean {
    return false;
  }

  getAction(): { fan?: MouldProtectionDevice; notification?: MouldProtectionNotification } {
    return this.action;
  }

  getLocations(): MouldProtectionRole[] {
    const { fan, notification } = this.action;
    const role = (name: string, device: RoleDevice = blankDevice) => ({
      locationId: name,
      locationName: name,
      devices: [device],
    });
    return [
      ...(notification ? [] : [role(Fan, fan)]),
      role(Inside, this.selectedInsideDevice),
      role(Outside, this.selectedOutsideDevice),
      ...(notification ? [role(Notification, notification)] : []),
    ];
  }

  setSelectedLocations(location: SelectedLocation): void {
    this.selectedLocation = location;
    if (!location.device || location.device.id === blankDevice.id) return;
    const device = location.device as MouldProtectionDevice;
    if (location.locationId === Fan) this.action.fan = device;
    if (location.locationId === Inside) this.selectedInsideDevice = device;
    if (location.locationId === Outside) this.selectedOutsideDevice = device;
  }
  getSelectedLocations(): SelectedLocation | undefined {
    return this.selectedLocation;
  }

  initState(): void {
    this.selectedInsideDevice = undefined;
    this.selectedOutsideDevice = undefined;
    this.selectedVariableActuator = undefined;
    this.isStateUnknown = false;
    this.selectedLocation = undefined;
    this.action = {};
  }
}
