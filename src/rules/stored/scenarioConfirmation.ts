import { staticConfig } from '../../config/staticConfig.ts';
import { waitForInteractionUpdated } from '../../data/events/eventWaiters.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { listenTo } from '../../data/stores/actionSet.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { askBriefly } from '../../data/transport/askBriefly.ts';
import { Credentials } from '../../data/transport/credentials.ts';
import { getScenarioById } from '../../data/transport/homeOperations.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { beginEditOf, findEditOf, isSameSave } from './editedRecords.ts';

async function isStored(sent: InteractionDto, session: number): Promise<boolean> {
  const stored = await askBriefly(getScenarioById(sent.id));
  if (!stored || !isSameSave(sent, stored) || session !== Credentials.session) return false;
  systemActions.changeInteraction(stored);
  return true;
}

/**
 * Sends a rule set, and completes when the central unit has confirmed it. Its event may be lost with the stream: then it
 * counts what is stored, which a load of the home tells first.
 */
export async function sendAndConfirm(id: string, send: () => Promise<InteractionDto>): Promise<void> {
  const { session } = Credentials;
  const edit = findEditOf(id);
  let sent: InteractionDto | undefined;
  const confirmed = waitForInteractionUpdated(id);
  const sending = send().then((record) => (sent = record));
  const loaded = Promise.withResolvers<void>();
  const onInitialized = () => {
    if (sent && isSameSave(sent, entityCache.scenarios.get(sent.id))) loaded.resolve();
  };
  const stopListening = listenTo({ onInitialized }, systemActions);
  try {
    await Promise.all([sending, Promise.race([confirmed, loaded.promise])]);
  } catch (error: any) {
    if (error?.errorcode !== staticConfig.errorCodes.serviceTimeout) throw error;
    // A pause ends the wait while the request is still on its way.
    if (!(await isStored(await sending, session))) throw error;
  } finally {
    stopListening();
  }
  // The next edit is compared with what is stored now: the back end may have put it in its own form.
  const saved = await sending;
  if (findEditOf(id) !== edit) return;
  const stored = entityCache.scenarios.get(saved.id);
  beginEditOf(stored && isSameSave(saved, stored) ? stored : saved);
}
