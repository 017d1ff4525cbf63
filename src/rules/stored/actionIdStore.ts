import { onDeInitialize } from '../../data/stores/cleanUps.ts';
import type { ActionDto } from '../../records/ruleRecords.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { newId } from '../../text/uniqueId.ts';

/** Interaction id → id of the target capability → id of the stored action. */
const ids = new Map<string, Map<string, string>>();

/** Remembers the id of a stored action, so that writing the rule again keeps it. */
export function storeActionId(interactionId: string, targetId: string, actionId: string): void {
  const ofInteraction = ids.get(interactionId) ?? new Map<string, string>();
  ids.set(interactionId, ofInteraction.set(targetId, actionId));
}

/** The id that the same action had when the rule was read, else a new one. */
export function addIdToAction(interactionId: string, action: ActionDto): void {
  action.id = ids.get(interactionId)?.get(getIdFromLinkPath(action.target)) ?? newId();
}

onDeInitialize(() => ids.clear());
