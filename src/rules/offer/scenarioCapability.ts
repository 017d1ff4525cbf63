import {
  filterCapabilityByDeviceUnderlyingIds,
  getCapabilitiesByDeviceIdAndCapabilityTypes,
} from '../../data/domain/capabilityHelpers.ts';
import { getDiscriminantNameByCapabilityType } from '../../plugins/supportedDeviceHelpers.ts';
import type { CapabilityConfig, Device } from '../../records/records.ts';
import type {
  ActionMappingDeclaration,
  CapabilityDeclaration,
  InteractionCapabilityDeclaration,
} from '../../records/ruleDeclarations.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import { type CapabilityRecord, ScenarioModelFactory } from '../model/scenarioModelFactory.ts';
import type { CapabilityModel } from '../model/scenarioModels.ts';
import type { ScenarioPlugin } from './scenarioPlugin.ts';

/** Started in the app: no device has to be able to do it. */
const VIA_UI = 'ViaUi';

/** 0 is a channel like any other. */
const isSet = (setting: unknown): boolean => setting !== undefined && setting !== null && setting !== '';

/** Whether a setting tells it from the others of its type that the device may have: segments, channels, outlets. */
export function isToldApart(
  { type, config, id: deviceId }: CapabilityConfig,
  side: ScenarioCapabilityType,
): boolean {
  // Of what rules can only tell to do something, the actions alone name the setting.
  const ofActions = () => getDiscriminantNameByCapabilityType(type, deviceId, 'actions');
  const name =
    getDiscriminantNameByCapabilityType(type, deviceId) ??
    (side === ScenarioCapabilityType.ACTION ? ofActions() : undefined);
  return name !== undefined && isSet(config?.[name]);
}

/** Of several capabilities of one type only the first counts, when the device's settings tell them apart. */
function withoutRepeats(
  configs: readonly CapabilityConfig[],
  side: ScenarioCapabilityType,
): CapabilityConfig[] {
  const kept: CapabilityConfig[] = [];
  for (const config of configs) {
    if (!kept.some((each) => each.type === config.type && isToldApart(each, side))) kept.push(config);
  }
  return kept;
}

/** One thing that a type of device offers to rules, and the devices in this home that can do it. */
export abstract class ScenarioCapability<Data extends CapabilityDeclaration = CapabilityDeclaration> {
  abstract readonly scenarioCapabilityType: ScenarioCapabilityType;
  readonly plugin: ScenarioPlugin;
  readonly data: Data;

  constructor(plugin: ScenarioPlugin, data: Data) {
    this.plugin = plugin;
    this.data = data;
  }

  get capabilityClass(): string {
    return this.data.CapabilityClass;
  }
  get name(): string {
    return this.data.CapabilityClass;
  }
  get capabilityType(): string {
    return this.data.CapabilityType;
  }
  /** A tag of the plug-in's wording. */
  get description(): string | undefined {
    return this.data.Description;
  }
  get discriminantName(): string | undefined {
    return this.data.DiscriminantName;
  }
  get isHidden(): boolean {
    return this.data.IsHidden === true;
  }
  get stateSuffix(): string[] {
    return Array.isArray(this.data.StateSuffix) ? this.data.StateSuffix : [];
  }
  get suffixedCapabilityTypes(): string[] {
    const { capabilityType, stateSuffix } = this;
    return stateSuffix.length ? stateSuffix.map((suffix) => capabilityType + suffix) : [capabilityType];
  }
  get requiredDevices(): string[] {
    return Array.isArray(this.data.VrccRequiredDevices) ? this.data.VrccRequiredDevices : [];
  }
  get vrccRequiredDevices(): string[] {
    return this.requiredDevices;
  }
  get plugInName(): string {
    return this.plugin.plugInName;
  }
  get deviceUid(): string[] {
    return [this.plugin.deviceUid];
  }

  get availableDevices(): Device[] {
    return this.plugin.devices.filter((device) => isServedBy(this, device));
  }
  get hasAvailableDevices(): boolean {
    return this.plugin.devices.some((device) => isServedBy(this, device));
  }
  get isAvailable(): boolean {
    return this.hasAvailableDevices;
  }

  get scenarioModel(): CapabilityModel {
    return ScenarioModelFactory.fromCapability(this);
  }
  /** The declaration itself, for the model of a group. */
  abstract get toCapabilityByMapping(): CapabilityRecord;
}

/** Asks about one device alone, however many there are. */
export function isServedBy(capability: ScenarioCapability, device: Device): boolean {
  const { suffixedCapabilityTypes: types, scenarioCapabilityType } = capability;
  if (types.includes(VIA_UI)) return true;
  const configs = getCapabilitiesByDeviceIdAndCapabilityTypes(device.id, types);
  const distinct = withoutRepeats(configs, scenarioCapabilityType);
  return filterCapabilityByDeviceUnderlyingIds(distinct, device).length === types.length;
}

const declarationOf = (capability: ScenarioCapability) => ({
  name: capability.name,
  description: capability.description,
  deviceUid: capability.deviceUid,
  plugInName: capability.plugInName,
  vrccRequiredDevices: capability.requiredDevices,
  stateSuffix: capability.data.StateSuffix,
  capabilityType: capability.capabilityType,
});

/** Something that rules ask about: in triggers and conditions. */
export class ScenarioConditionCapability extends ScenarioCapability<InteractionCapabilityDeclaration> {
  readonly scenarioCapabilityType = ScenarioCapabilityType.CONDITION;

  get eventType(): string | undefined {
    return this.data.EventType;
  }
  get stateName(): string | undefined {
    return this.data.StateName;
  }
  get toCapabilityByMapping(): CapabilityRecord {
    return { ...declarationOf(this), eventType: this.eventType, stateName: this.stateName };
  }
}

/** Something that rules do. */
export class ScenarioActionCapability extends ScenarioCapability<ActionMappingDeclaration> {
  readonly scenarioCapabilityType = ScenarioCapabilityType.ACTION;

  /** The parameter that carries the value. */
  get action(): string | undefined {
    return this.data.Action;
  }
  get toCapabilityByMapping(): CapabilityRecord {
    return { ...declarationOf(this), action: this.action };
  }
}
