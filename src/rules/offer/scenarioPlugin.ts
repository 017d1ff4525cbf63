/*
 * Wraps the plug-in data of one kind of device and derives from it the capabilities for actions
 * and conditions, and the devices of that kind. Both sorts of capability take the same path: the
 * raw declarations become capability objects, these are split into visible and hidden ones, and
 * the visible ones are narrowed to those available. The wrapped data is the only state; each read
 * builds new capability objects, so compare them by capabilityClass and not by identity.
 */
import { getDevicesByDeviceUid, getIntegratedDevices } from '../../data/domain/deviceHelpers.ts';
import type { ScenarioPlugInData } from '../../plugins/pluginLookup.ts';
import type { Device } from '../../records/records.ts';
import type {
  ActionMappingDeclaration,
  InteractionCapabilityDeclaration,
} from '../../records/ruleDeclarations.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import {
  ScenarioActionCapability,
  type ScenarioCapability,
  ScenarioConditionCapability,
} from './scenarioCapability.ts';

const hidden = <C extends ScenarioCapability>(capabilities: C[]) =>
  capabilities.filter((each) => each.isHidden);
const visible = <C extends ScenarioCapability>(capabilities: C[]) =>
  capabilities.filter((each) => !each.isHidden);

/** One type of device as the rule editor sees it. Everything is worked out anew at each read: devices come and go. */
export class ScenarioPlugin {
  readonly data: ScenarioPlugInData;

  constructor(data: ScenarioPlugInData) {
    this.data = data;
  }

  get deviceUid(): string {
    return this.data.deviceUid;
  }
  get plugInName(): string {
    return this.data.plugInName;
  }
  get actionMapping(): ActionMappingDeclaration[] {
    // A plug-in without a mapping counts as one with no actions, so the getters built on this need
    // no check of their own.
    return this.data.actionMapping ?? [];
  }
  get interactionCapabilities(): InteractionCapabilityDeclaration[] {
    return this.data.interactionCapabilities ?? [];
  }

  getCapability(
    capabilityClass: string,
    type: ScenarioCapabilityType,
  ): ScenarioConditionCapability | ScenarioActionCapability | undefined {
    // Whatever is not CONDITION is looked up among the actions.
    return type === ScenarioCapabilityType.CONDITION
      ? this.getConditionCapability(capabilityClass)
      : this.getActionCapability(capabilityClass);
  }

  getActionCapability(capabilityClass: string): ScenarioActionCapability | undefined {
    // Searches the visible capabilities only: the class of a hidden one gives undefined. Of
    // several with the same class, the first is taken.
    return this.actionCapabilities.find((each) => each.capabilityClass === capabilityClass);
  }
  get allActionCapabilities(): ScenarioActionCapability[] {
    // Each capability receives this plug-in along with its declaration.
    return this.actionMapping.map((data) => new ScenarioActionCapability(this, data));
  }
  get actionCapabilities(): ScenarioActionCapability[] {
    return visible(this.allActionCapabilities);
  }
  get hiddenActionCapabilities(): ScenarioActionCapability[] {
    return hidden(this.allActionCapabilities);
  }
  get availableActionCapabilities(): ScenarioActionCapability[] {
    // Starts from the visible ones, so a hidden capability is missing here even when it is
    // available.
    return this.actionCapabilities.filter((each) => each.isAvailable);
  }

  getConditionCapability(capabilityClass: string): ScenarioConditionCapability | undefined {
    // Hidden conditions are not found this way; whoever needs them has to go through
    // allConditionCapabilities.
    return this.conditionCapabilities.find((each) => each.capabilityClass === capabilityClass);
  }
  get allConditionCapabilities(): ScenarioConditionCapability[] {
    return this.interactionCapabilities.map((data) => new ScenarioConditionCapability(this, data));
  }
  get conditionCapabilities(): ScenarioConditionCapability[] {
    return visible(this.allConditionCapabilities);
  }
  get hiddenConditionCapabilities(): ScenarioConditionCapability[] {
    return hidden(this.allConditionCapabilities);
  }
  get availableConditionCapabilities(): ScenarioConditionCapability[] {
    return this.conditionCapabilities.filter((each) => each.isAvailable);
  }

  get devices(): Device[] {
    return getDevicesByDeviceUid(this.deviceUid);
  }
  get hasDevice(): boolean {
    return this.devices.length > 0;
  }
  get integratedDevices(): Device[] {
    // Read once, so that the search and the fallback below work on the same list.
    const { devices } = this;
    const integrated = devices.flatMap(getIntegratedDevices);
    // One integrated device is enough for the list to consist of the integrated ones alone. Only
    // when none of, say, three devices yields any are those three returned themselves.
    return integrated.length ? integrated : devices;
  }
  get hasIntegratedDevices(): boolean {
    return this.integratedDevices.length > 0;
  }
}
