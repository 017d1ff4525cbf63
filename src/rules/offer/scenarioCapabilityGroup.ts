/*
 * Merges capabilities that several device types declare alike into one entry. A group starts empty
 * and takes its wording from the first capability added; later ones join only if the comparison
 * function finds them like that first member. The group can then give one model per member, or a
 * single merged model whose deviceUid list spans the members' types.
 */
import { uniq } from 'es-toolkit';
import { ScenarioModelFactory } from '../model/scenarioModelFactory.ts';
import type { CapabilityModel } from '../model/scenarioModels.ts';
import type { ScenarioActionCapability, ScenarioConditionCapability } from './scenarioCapability.ts';

type Capability = ScenarioActionCapability | ScenarioConditionCapability;

export const scenarioCapabilityGroupingFunction = (first: Capability, other: Capability): boolean =>
  first.scenarioCapabilityType === other.scenarioCapabilityType &&
  first.capabilityClass === other.capabilityClass &&
  first.name === other.name;

/** What several types of devices offer alike: one entry of the capability list, told by its first member. */
export class ScenarioCapabilityGroup {
  readonly capabilities: Capability[] = [];
  name?: string;
  localizedName?: string;
  description?: string;
  localizedDescription?: string;
  capabilityClass?: string;
  readonly #areAlike: typeof scenarioCapabilityGroupingFunction;

  constructor(areAlike = scenarioCapabilityGroupingFunction) {
    this.#areAlike = areAlike;
  }

  setup(capability: Capability): void {
    const { name, description, capabilityClass, scenarioModel } = capability;
    this.name = name;
    this.localizedName = scenarioModel.name;
    this.description = description;
    this.localizedDescription = scenarioModel.description;
    this.capabilityClass = capabilityClass;
  }

  get isEmpty(): boolean {
    return this.capabilities.length === 0;
  }

  /**
   * An empty group accepts whatever comes. After that the candidate is compared with the first
   * member alone, so a custom comparison has to be transitive for all members to be alike.
   */
  canBeGrouped(capability: Capability): boolean {
    const [first] = this.capabilities;
    return !first || this.#areAlike(first, capability);
  }

  addToGroup(capability: Capability): boolean {
    // The wording can be set before the check because an empty group refuses nothing: a capability
    // that reaches setup is also pushed.
    if (this.isEmpty) this.setup(capability);
    if (!this.canBeGrouped(capability)) return false;
    this.capabilities.push(capability);
    return true;
  }

  get capabilityModels(): CapabilityModel[] {
    return this.capabilities.map(({ scenarioModel }) => scenarioModel);
  }

  /** What a new interaction takes: it covers the device types of all members. */
  get capabilityModel(): CapabilityModel | undefined {
    const [first] = this.capabilities;
    if (!first) return undefined;
    // Two members of one device type would name it twice; uniq keeps the first occurrence, and so
    // the order of joining.
    const deviceUid = uniq(this.capabilities.map(({ plugin }) => plugin.deviceUid));
    return { ...ScenarioModelFactory.fromCapability(first.toCapabilityByMapping), deviceUid };
  }
}
