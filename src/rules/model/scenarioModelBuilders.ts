/*
 * Turns plug-in declarations, with their capitalised keys, into the camel-case models that the
 * rule screens work with. Triggers and conditions go through one builder and actions through
 * another; both take display names from the wording of the declaring plug-in, which is remembered
 * only for the length of one call. A line of the value page starts from a single kind of device,
 * and its nested entry comes from the smaller builder just before it. Values are handed on by
 * reference, not copied.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { getPlugInLocalisation } from '../../plugins/pluginLookup.ts';
import type {
  ActionDeclaration,
  ActionMappingDeclaration,
  AdvancedSettingDeclaration,
  BehaviourDeclaration,
} from '../../records/ruleDeclarations.ts';
import type { Wording } from '../../records/wording.ts';
import { coreLocalise, metadataLocalise } from '../../text/localisationHelpers.ts';
import type { AdvancedSettingModel, BehaviourModel } from './behaviourItem.ts';
import { ScenarioModelFactory } from './scenarioModelFactory.ts';

/** A trigger or condition with the plug-in that declares it. */
export interface BehaviourCandidate extends BehaviourDeclaration {
  plugInName: string;
}

/**
 * An action travels with the mapping it stands in, because the mapping supplies the capability
 * type and the last fallback for the state name.
 */
export interface ActionCandidate {
  action: ActionDeclaration;
  mapping: ActionMappingDeclaration;
  deviceUid: string;
  plugInName: string;
}

export interface ScenarioActionModel {
  actions: BehaviourModel[];
}

/** A kind of device, as a line of the value page that it shares. */
export interface ScenarioGroupedDevicesCapabilityDataModel {
  deviceUid: string;
  type?: string;
  value?: any;
  advancedSettings: AdvancedSettingModel[];
}

/** A line of the value page: devices that one setting serves. */
export interface ScenarioGroupedDevicesBySettingTypeModel {
  settingType: string;
  /**
   * Copied from the declaration independently of `range`, so a line may have these limits, a
   * range, both or neither.
   */
  min?: number;
  max?: number;
  range?: { min?: number; max?: number };
  behaviourId: string;
  stateName?: string;
  capabilityType: string;
  capabilityData: ScenarioGroupedDevicesCapabilityDataModel[];
  /** The first of its devices. */
  deviceId: string;
  js?: BehaviourDeclaration['Js'];
  jsFunction?: BehaviourDeclaration['JsFunction'];
  advancedSettings: AdvancedSettingModel[];
  /** Spelled so in what plug-ins are handed. */
  deviceUId: string;
  compatibilityId: string;
}

/**
 * A declaration without advanced settings gives an empty array, so callers can loop or read
 * `length` without a check. `ActionUrl` of a setting becomes `action` here, whereas that of an
 * action becomes `actionUrl`.
 */
const advancedSettingsOf = (declaration: {
  AdvancedSettings?: AdvancedSettingDeclaration[];
}): AdvancedSettingModel[] =>
  (declaration.AdvancedSettings ?? []).map(({ Id, JsControl, JsFunction, ActionUrl, isCondition }) => ({
    id: Id,
    jsControl: JsControl,
    jsFunction: JsFunction,
    action: ActionUrl,
    isCondition,
  }));

/** Of many behaviours most come from one plug-in. */
function wordings(): (plugInName: string) => Wording | undefined {
  const known = new Map<string, Wording | undefined>();
  return (plugInName) => {
    // Asks with `has`, not by the value, since `undefined` is a valid answer: a plug-in without
    // wording is looked up only once too.
    if (!known.has(plugInName)) known.set(plugInName, getPlugInLocalisation(plugInName));
    return known.get(plugInName);
  };
}

/** The ids of behaviours that no plug-in declares begin with a capability type. */
const nameOf = (id: string, wording: Wording | undefined): string =>
  id.includes(staticConfig.generalStatic.OPERATOR_UNKNOWN)
    ? coreLocalise(staticConfig.generalStatic.OPERATOR_UNKNOWN)
    : metadataLocalise(wording, id);

/**
 * Gives one model for each candidate, in the same order. Repeated ids are not removed here;
 * callers must do that first.
 */
export function createScenarioBehaviourModel(behaviours: readonly BehaviourCandidate[]): BehaviourModel[] {
  const wordingOf = wordings();
  return behaviours.map((behaviour) => ({
    id: behaviour.Id,
    name: nameOf(behaviour.Id, wordingOf(behaviour.plugInName)),
    value: behaviour.Value,
    type: behaviour.Type,
    isCustom: behaviour.IsCustom,
    domainModelTriggerType: behaviour.DomainModelTriggerType,
    settingType: behaviour.SettingType,
    operator: behaviour.Operator,
    js: behaviour.Js,
    skipDefaultAction: behaviour.SkipDefaultAction,
    dependentState: behaviour.DependentState,
    dependentCapabilityType: behaviour.DependentCapabilityType,
    noUiValue: behaviour.NoUiValue,
    advancedSettings: advancedSettingsOf(behaviour),
    plugInName: behaviour.plugInName,
    vrccRequiredDevices: behaviour.VrccRequiredDevices,
    jsFunction: behaviour.JsFunction,
  }));
}

/**
 * A new array for each call, so that adding to one empty model does not fill another.
 */
export const createEmptyScenarioActionModel = (): ScenarioActionModel => ({ actions: [] });

export function createScenarioActionModel(candidates: readonly ActionCandidate[]): ScenarioActionModel {
  const wordingOf = wordings();
  const actions = candidates.map(({ action, mapping, deviceUid, plugInName }): BehaviourModel => {
    const wording = wordingOf(plugInName);
    // An empty wording counts as none. The action then shows its `Name` as declared.
    const hasWording = wording !== undefined && Object.keys(wording).length > 0;
    const { JsMappingFunction } = action;
    // `stateName` is the first one declared of the action's `StateName`, its `Action` and the
    // mapping's `Action`: an action with neither, under a mapping with `Action: 'level'`, gets
    // `level`.
    return {
      id: action.Id,
      name: hasWording ? metadataLocalise(wording, action.Name) : action.Name,
      stateName: action.StateName ?? action.Action ?? mapping.Action,
      capabilityType: mapping.CapabilityType,
      compatibilityId: action.CompatibilityId,
      js: action.Js,
      actionUrl: action.ActionUrl,
      value: action.Value,
      noUiValue: action.NoUiValue,
      skipDefaultAction: action.SkipDefaultAction,
      namespace: action.Namespace,
      deviceUid,
      plugInName,
      ...(JsMappingFunction && {
        jsMappingFunction: {
          propertyName: JsMappingFunction.PropertyName,
          // Called through its object, so that `JsMappingFunction` stays the receiver. Without an
          // `EvaluateFunction` the call gives undefined.
          evaluateFunction: (params) => JsMappingFunction.EvaluateFunction?.(params),
        },
      }),
      advancedSettings: advancedSettingsOf(action),
    };
  });
  return { actions };
}

export const createScenarioGroupedDevicesCapabilityDataModel = (
  deviceUid: string,
  declaration: BehaviourDeclaration | ActionDeclaration,
): ScenarioGroupedDevicesCapabilityDataModel => ({
  deviceUid,
  type: declaration.Type,
  value: declaration.Value,
  advancedSettings: advancedSettingsOf(declaration),
});

/**
 * `deviceUid` names the kind and `deviceId` one device of it. The advanced settings are built
 * twice, for the line and for its entry in `capabilityData`, so a change to one array leaves the
 * other alone.
 */
export function createScenarioGroupedDevicesBySettingTypeModel(
  deviceUid: string,
  declaration: BehaviourDeclaration | ActionDeclaration,
  stateName: string | undefined,
  deviceId: string,
  capabilityType = '',
  compatibilityId = '',
): ScenarioGroupedDevicesBySettingTypeModel {
  // `range` is left out altogether if none is declared, while `min` and `max` are then present but
  // undefined.
  const { SettingType = '', Min, Max, Range, Id, Js, JsFunction } = declaration;
  return {
    settingType: SettingType,
    min: Min,
    max: Max,
    ...(Range && { range: { min: Range.Min, max: Range.Max } }),
    behaviourId: Id,
    stateName,
    capabilityType,
    capabilityData: [createScenarioGroupedDevicesCapabilityDataModel(deviceUid, declaration)],
    deviceId,
    js: Js,
    jsFunction: JsFunction,
    advancedSettings: advancedSettingsOf(declaration),
    deviceUId: deviceUid,
    compatibilityId,
  };
}

/**
 * Can be taken off its object because `fromDevices` does not use `this`.
 */
export const createScenarioDeviceModel = ScenarioModelFactory.fromDevices;
