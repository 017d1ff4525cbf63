import { onDeInitialize } from '../../data/stores/cleanUps.ts';
import { deepCopy } from '../../plugins/deepCopy.ts';
import type { BehaviourType } from '../../records/ruleDeclarations.ts';

/** A part of a rule record that plug-in code or an editor page has prepared for one device. */
export interface Fragment {
  /** Unique among those of its device and kind. */
  id: string;
  interactionId: string;
  deviceId: string;
  /** The trigger, condition or action record. */
  value: any;
  /** Tells custom triggers from the others. */
  isCustom?: boolean;
}

/** Where a fragment belongs: the parameters of the editor's routes. */
export interface InteractionKey {
  ruleId: string;
  interactionId: string;
}

interface Filed {
  /** A device without a plug-in has none. */
  plugInName: string | undefined;
  /** "Failure": in place of what the plug-in should have made. Only the save asks for it. */
  behaviourType: BehaviourType | 'Failure';
  fragment: Fragment;
}

type SetData = (
  deviceId: string,
  fragmentId: string,
  value: any,
  plugInName: string | undefined,
  key: InteractionKey,
) => void;

/** By rule, in the order of filing. */
const rules = new Map<string, Filed[]>();
/** The fragments of the interaction that is being edited, as they were before. */
let before: (InteractionKey & { filed: Filed[] }) | undefined;

const ofRule = (ruleId: string): Filed[] => rules.get(ruleId) ?? [];

const isOf =
  (interactionId: string) =>
  ({ fragment }: Filed): boolean =>
    fragment.interactionId === interactionId;

/** One with the same id is replaced in its place. */
const setData =
  (behaviourType: Filed['behaviourType'], isCustom?: boolean): SetData =>
  (deviceId, id, value, plugInName, { ruleId, interactionId }) => {
    const fragment = { id, interactionId, deviceId, value, ...(isCustom !== undefined && { isCustom }) };
    const filed = [...ofRule(ruleId)];
    const known = filed.findIndex(
      (each) =>
        each.fragment.id === id &&
        each.fragment.deviceId === deviceId &&
        each.fragment.interactionId === interactionId &&
        each.behaviourType === behaviourType &&
        each.plugInName === plugInName,
    );
    filed.splice(known < 0 ? filed.length : known, 1, { plugInName, behaviourType, fragment });
    rules.set(ruleId, filed);
  };

const fragmentsOf = (ruleId: string, behaviourType: BehaviourType, isCustom?: boolean): Fragment[] =>
  ofRule(ruleId)
    .filter((each) => each.behaviourType === behaviourType && each.fragment.isCustom === isCustom)
    .map(({ fragment }) => fragment);

/** Parts of rule records that wait for the rule to be written. In memory only. */
export const InteractionValueStore = {
  setActionData: setData('Actions'),
  setTriggerData: setData('Triggers', false),
  setCustomTriggerData: setData('Triggers', true),
  setConditionData: setData('Conditions'),

  /** Whether the plug-in failed to make its parts for the device, the last time that it was asked. */
  setFailure: (deviceId: string, hasFailed: boolean, key: InteractionKey): void =>
    setData('Failure')(deviceId, '', hasFailed, undefined, key),
  hasFailure: (ruleId: string, interactionId: string): boolean =>
    ofRule(ruleId)
      .filter(isOf(interactionId))
      .some(({ behaviourType, fragment }) => behaviourType === 'Failure' && fragment.value),
  /** Of whatever kind: a plug-in may make conditions for a trigger. */
  hasParts: (ruleId: string, interactionId: string, deviceId?: string): boolean =>
    ofRule(ruleId)
      .filter(isOf(interactionId))
      .filter(({ fragment }) => deviceId === undefined || fragment.deviceId === deviceId)
      .some(({ behaviourType }) => behaviourType !== 'Failure'),

  getItemByRuleInteractionAndPlugInName: (
    ruleId: string,
    interactionId: string,
    plugInName: string | undefined,
    deviceId: string,
    behaviourType: BehaviourType,
  ): Fragment[] =>
    ofRule(ruleId)
      .filter(isOf(interactionId))
      .filter((each) => each.plugInName === plugInName && each.behaviourType === behaviourType)
      .map(({ fragment }) => fragment)
      .filter((fragment) => fragment.deviceId === deviceId),

  hasBehaviour: (
    deviceId: string,
    ruleId: string,
    interactionId: string,
    plugInName: string | undefined,
    behaviourType: BehaviourType,
  ): boolean =>
    InteractionValueStore.getItemByRuleInteractionAndPlugInName(
      ruleId,
      interactionId,
      plugInName,
      deviceId,
      behaviourType,
    ).length > 0,

  getActions: (ruleId: string): Fragment[] => fragmentsOf(ruleId, 'Actions'),
  getTriggers: (ruleId: string): Fragment[] => fragmentsOf(ruleId, 'Triggers', false),
  getCustomTriggers: (ruleId: string): Fragment[] => fragmentsOf(ruleId, 'Triggers', true),
  getConditions: (ruleId: string): Fragment[] => fragmentsOf(ruleId, 'Conditions'),

  deleteRule: (ruleId: string): void => void rules.delete(ruleId),
  /** `kept`: devices that stay in it. */
  deleteInteraction(ruleId: string, interactionId: string, kept: readonly string[] = []): void {
    const isHere = isOf(interactionId);
    const stays = (each: Filed) => !isHere(each) || kept.includes(each.fragment.deviceId);
    if (rules.has(ruleId)) rules.set(ruleId, ofRule(ruleId).filter(stays));
  },

  deleteDevice(deviceId: string): void {
    const isOther = ({ fragment }: Filed) => fragment.deviceId !== deviceId;
    for (const [ruleId, filed] of rules) rules.set(ruleId, filed.filter(isOther));
    if (before) before.filed = before.filed.filter(isOther);
  },

  /** Each page that edits an interaction calls it first: fragments change at once, its rule at the end. */
  keepFragments({ ruleId, interactionId }: InteractionKey): void {
    if (before?.ruleId === ruleId && before.interactionId === interactionId) return;
    before = { ruleId, interactionId, filed: deepCopy(ofRule(ruleId).filter(isOf(interactionId))) };
  },
  /** The edit has reached the rule. */
  forgetKeptFragments(): void {
    before = undefined;
  },
  /** The user has given the edit up. Does nothing after one that has reached the rule. */
  putBackKeptFragments(): void {
    if (!before) return;
    const { ruleId, interactionId, filed } = before;
    InteractionValueStore.deleteInteraction(ruleId, interactionId);
    rules.set(ruleId, [...ofRule(ruleId), ...filed]);
    before = undefined;
  },

  get: (): ReadonlyMap<string, readonly Filed[]> => rules,
  clearStore(): void {
    rules.clear();
    before = undefined;
  },
};

onDeInitialize(InteractionValueStore.clearStore);
