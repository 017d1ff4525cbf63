/*
 * Files a stored rule part as a fragment of its device and interaction, through the same save
 * functions that plug-ins' generators write to. Normally the part goes in unchanged, under an id
 * built from the behaviour, a setting and a suffix. If it was made together with others and the
 * behaviour has several settings, the generators run again instead and file the whole set from the
 * values.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { getDiscriminantNameByCapabilityType } from '../../plugins/supportedDeviceHelpers.ts';
import type { CapabilityConfig } from '../../records/records.ts';
import { newId } from '../../text/uniqueId.ts';
import { getGenerateFunction } from '../model/advancedSettings.ts';
import {
  saveActionData,
  saveConditionData,
  saveCustomTriggerData,
  saveTriggerData,
} from '../model/behaviourDataHelpers.ts';
import { type BehaviourItem, selectCallbackFunction } from '../model/behaviourItem.ts';
import type { InteractionKey } from '../model/interactionValueStore.ts';
import { endsWithSuffix } from '../model/stateSuffix.ts';
import type { RulePart } from './ruleLinkHelpers.ts';

const { TRIGGER_TYPE } = staticConfig.generalStatic;

const callbacks = {
  saveAction: saveActionData,
  saveCondition: saveConditionData,
  saveTrigger: saveTriggerData,
  saveCustomTrigger: saveCustomTriggerData,
};

/** A stored part, and where its fragment belongs. */
export interface StoredPart {
  part: RulePart;
  capability: CapabilityConfig;
  key: InteractionKey;
  suffixes: readonly string[];
}

/** Like capabilities of one device are told apart by a setting or by their suffix. */
function fragmentIdOf({ capability, suffixes }: StoredPart, { item, behaviourType }: BehaviourItem): string {
  const { type, config, id: deviceId } = capability;
  const kind = behaviourType === 'Actions' ? 'actions' : undefined;
  const discriminant = config?.[getDiscriminantNameByCapabilityType(type, deviceId, kind) ?? ''];
  // Triggers get no suffix in their id; actions and conditions take the first one that the
  // capability type ends with.
  const suffix =
    behaviourType === 'Triggers' ? undefined : suffixes.find((each) => endsWithSuffix(type, each));
  // Absent pieces are skipped: 'Dim' with no setting and the suffix 'Top' gives 'DimTop'.
  return [item!.id, discriminant, suffix].filter((each) => each !== undefined).join('');
}

/**
 * Files the part for the plug-in's editor pages. `together`: the plug-in made it along with other parts, and makes
 * them all again from the values.
 */
export function handleAdvanceSettings(stored: StoredPart, behaviour: BehaviourItem, together: boolean): void {
  const { part, key, capability } = stored;
  const { item, behaviourType } = behaviour;
  const deviceId = capability.id;
  const settings = item?.advancedSettings ?? [];
  if (together && settings.length > 1) {
    // One id for all fragments of this run. The behaviour must already hold the device's values,
    // because the generators are given those and not the part.
    const sharedId = newId();
    for (const { jsFunction, isCondition } of settings) {
      // Chosen for each setting, as one behaviour may file conditions next to its own kind.
      const save = behaviour.selectCallbackFunction(callbacks, isCondition);
      getGenerateFunction({ JsFunction: jsFunction })(
        behaviour.getDataValue(deviceId),
        deviceId,
        (device, id, value) => save(device, id, value, key),
        sharedId,
      );
    }
    return;
  }
  // Any stored trigger that is not an event trigger is filed as a custom one.
  const isCustom = behaviourType === 'Triggers' && part.type !== TRIGGER_TYPE.EVENT;
  const save = selectCallbackFunction(callbacks, behaviourType, isCustom);
  save(deviceId, fragmentIdOf(stored, behaviour), part, key);
}
