import { staticConfig } from '../../config/staticConfig.ts';
import { deepCopy } from '../../plugins/deepCopy.ts';
import type { RuleDto } from '../../records/ruleRecords.ts';
import { newId } from '../../text/uniqueId.ts';
import { getBehaviourValue } from './behaviourDataHelpers.ts';
import type { BehaviourItem } from './behaviourItem.ts';
import { canBeSaved, isUnknown } from './ruleValidity.ts';
import type { ScenarioCapabilityType } from './scenarioCapabilityType.ts';
import type { CapabilityModel, ScenarioDeviceModel } from './scenarioModels.ts';
import type { Tags } from './tags.ts';

/** Parts of a stored rule, by the list that they stand in. */
export type StoredRuleParts = Pick<RuleDto, 'triggers' | 'constraints' | 'actions'>;

/** One trigger, condition or action of a rule. It may lack everything but its ids: the user fills it step by step. */
export class ScenarioInteraction {
  id = newId();
  readonly ruleId: string;
  readonly scenarioCapabilityType: ScenarioCapabilityType;
  capability?: CapabilityModel;
  devices: ScenarioDeviceModel[] = [];
  behaviour?: BehaviourItem;
  /** The behaviour applies to each device by itself. */
  deviceByDeviceSelected?: boolean;
  tags: Tags = {};

  /** What a ready-made template lays down. */
  predefinedStoreText?: string;
  singleSelection = false;
  optional = false;
  deviceReadOnly = false;
  behaviourValueReadOnly = false;
  behaviourBubbleReadOnly = false;
  /** Interactions with the same one share their devices. */
  syncId?: string;

  /** The records that it was read from. As long as nobody changes it, they are what a save writes. */
  storedParts?: StoredRuleParts;
  /**
   * A condition whose device has left the home. Without it the rule would always act: the user has to delete it before
   * saving the rule.
   */
  isLost = false;

  constructor(scenarioCapabilityType: ScenarioCapabilityType, ruleId: string) {
    this.scenarioCapabilityType = scenarioCapabilityType;
    this.ruleId = ruleId;
  }

  addTag(tags: Tags): void {
    Object.assign(this.tags, tags);
  }

  deleteTagByName(name: string): void {
    delete this.tags[name];
  }

  updateWith({ capability, behaviour, devices, deviceByDeviceSelected }: ScenarioInteraction): void {
    Object.assign(this, { capability, behaviour, devices, deviceByDeviceSelected });
    this.storedParts = undefined;
  }

  /** For the editor, which hands it back to `addOrUpdateInteraction`. */
  getCopy(): ScenarioInteraction {
    return Object.assign(deepCopy(this), {
      predefinedStoreText: undefined,
      storedParts: undefined,
      isLost: false,
    });
  }

  /** Whether the user has nothing more to choose. */
  isValid(): boolean {
    if (isUnknown(this)) return canBeSaved(this);
    // Started by hand: a tag of the rule says so, and no device does anything.
    if (this.capability?.nameId === staticConfig.generalStatic.SPECIAL_DEVICES_IDS.ViaUiId) return true;
    const [device] = this.devices;
    const { item, behaviourType } = this.behaviour ?? {};
    if (!device || !item || !behaviourType) return false;
    return (
      item.dataValue !== undefined ||
      Boolean(item.noUiValue) ||
      getBehaviourValue(device.id, this.ruleId, this.id, behaviourType).length > 0
    );
  }
}
