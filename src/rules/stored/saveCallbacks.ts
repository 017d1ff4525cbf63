/*
 * Binds the functions that file rule fragments to one interaction key, so that the receiver of the
 * callbacks passes a device, a fragment id and the value, and cannot file under another
 * interaction.
 */
import type { SaveFragment } from '../../records/ruleDeclarations.ts';
import type { FilingCallbacks } from '../model/advancedSettings.ts';
import {
  saveActionData,
  saveConditionData,
  saveCustomTriggerData,
  saveTriggerData,
} from '../model/behaviourDataHelpers.ts';
import { type InteractionKey, InteractionValueStore } from '../model/interactionValueStore.ts';
import { addIdToAction } from './actionIdStore.ts';

/** What plug-ins are handed to file their parts of this interaction. */
export function createSaveCallbacks(key: InteractionKey): FilingCallbacks {
  const filing =
    (save: typeof saveActionData): SaveFragment =>
    (deviceId, fragmentId, value) =>
      save(deviceId, fragmentId, value, key);
  const fileAction = filing(saveActionData);
  return {
    saveAction: (deviceId, fragmentId, action) => {
      // Runs before the filing and on the same object that is filed next. The other kinds of
      // fragment have no such step.
      addIdToAction(key.interactionId, action);
      fileAction(deviceId, fragmentId, action);
    },
    saveCondition: filing(saveConditionData),
    saveTrigger: filing(saveTriggerData),
    saveCustomTrigger: filing(saveCustomTriggerData),
    // The store keeps failures, so the outcome is turned round: a part that was made is recorded
    // as false.
    tellOutcome: (deviceId, isMade) => InteractionValueStore.setFailure(deviceId, !isMade, key),
  };
}
