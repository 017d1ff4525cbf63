import { deepCopy } from '../../plugins/deepCopy.ts';
import type {
  AdvancedSettingDeclaration,
  BehaviourDeclaration,
  BehaviourType,
} from '../../records/ruleDeclarations.ts';

export interface AdvancedSettingModel {
  id: string;
  jsControl?: AdvancedSettingDeclaration['JsControl'];
  jsFunction?: AdvancedSettingDeclaration['JsFunction'];
  action?: string;
  isCondition?: boolean;
}

/** What the user chose for one device: by state name, or under one of the editor's own keys, such as "min". */
export type DeviceValues = Record<string, any>;

/** A trigger, condition or action that a plug-in declares, and the values that the user gave it. */
export interface BehaviourModel {
  /** The mapping id: that of the plug-in's declaration. */
  id?: string;
  name?: string;
  value?: any;
  stateName?: string;
  capabilityType?: string;
  noUiValue?: boolean;
  /** The plug-in writes the rule's records itself. */
  skipDefaultAction?: boolean;
  /** The plug-in's component for the value. */
  js?: BehaviourDeclaration['Js'];
  advancedSettings?: AdvancedSettingModel[];
  plugInName?: string;

  // Triggers and conditions
  type?: string;
  isCustom?: boolean;
  domainModelTriggerType?: string;
  settingType?: string;
  operator?: string;
  dependentState?: string;
  dependentCapabilityType?: string;
  vrccRequiredDevices?: string[];
  jsFunction?: BehaviourDeclaration['JsFunction'];

  // Actions
  actionUrl?: string;
  namespace?: string;
  compatibilityId?: string;
  deviceUid?: string;
  jsMappingFunction?: { propertyName?: string; evaluateFunction?: (...values: any[]) => any };

  /** By device id; "buttonValues" holds the pressed buttons of all devices. */
  dataValue?: Record<string, DeviceValues>;
}

/** Its plug-in adds conditions to the trigger, such as "only while it is dry". */
export const addsConditions = (trigger: BehaviourModel | undefined): boolean =>
  Boolean(trigger?.advancedSettings?.some(({ isCondition }) => isCondition));

/** One function for each kind of record that a plug-in may make of its settings. */
export interface SaveCallbacks<Save> {
  saveAction: Save;
  saveCondition: Save;
  saveTrigger: Save;
  saveCustomTrigger: Save;
}

export function selectCallbackFunction<Save>(
  callbacks: SaveCallbacks<Save>,
  behaviourType: BehaviourType,
  isCustom: boolean,
  isCondition = false,
): Save {
  const { saveAction, saveCondition, saveTrigger, saveCustomTrigger } = callbacks;
  if (behaviourType === 'Conditions') return isCustom ? saveCustomTrigger : saveCondition;
  if (behaviourType !== 'Triggers') return saveAction;
  if (isCondition) return saveCondition;
  return isCustom ? saveCustomTrigger : saveTrigger;
}

/** The behaviour that an interaction has chosen. */
export class BehaviourItem {
  static readonly TRIGGERS = 'Triggers';
  static readonly CONDITIONS = 'Conditions';
  static readonly ACTIONS = 'Actions';

  item: BehaviourModel | undefined;
  readonly behaviourType: BehaviourType;

  constructor(item: BehaviourModel | undefined, behaviourType: BehaviourType) {
    this.item = item;
    this.behaviourType = behaviourType;
  }

  get hasCustomItem(): boolean {
    return this.item?.isCustom === true;
  }

  get hasValueEditPage(): boolean {
    return Boolean(this.item?.js);
  }

  get hasAdvancedSettings(): boolean {
    return Boolean(this.item?.advancedSettings?.length);
  }

  get advancedSettings(): AdvancedSettingModel[] {
    return deepCopy(this.item?.advancedSettings ?? []);
  }

  get dataValue(): Record<string, DeviceValues> {
    return this.item?.dataValue ?? {};
  }

  getDataValue(deviceId: string): DeviceValues {
    return this.dataValue[deviceId] ?? {};
  }

  setDataValue(deviceId: string, values: DeviceValues): DeviceValues {
    if (this.item) this.item.dataValue = { ...this.dataValue, [deviceId]: values };
    return this.getDataValue(deviceId);
  }

  addDataValue(deviceId: string, values: DeviceValues): DeviceValues {
    return this.setDataValue(deviceId, { ...this.getDataValue(deviceId), ...values });
  }

  hasDataValue(deviceId: string): boolean {
    return Object.keys(this.getDataValue(deviceId)).length > 0;
  }

  clearDataValue(deviceId: string): DeviceValues {
    const { [deviceId]: _cleared, ...others } = this.dataValue;
    if (this.item) this.item.dataValue = others;
    return this.getDataValue(deviceId);
  }

  selectCallbackFunction<Save>(callbacks: SaveCallbacks<Save>, isCondition = false): Save {
    return selectCallbackFunction(callbacks, this.behaviourType, this.hasCustomItem, isCondition);
  }
}
