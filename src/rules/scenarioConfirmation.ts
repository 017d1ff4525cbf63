import { staticConfig } from '../config/staticConfig.ts';
import { waitForInteractionUpdated } from '../data/events/eventWaiters.ts';
import { systemActions } from '../data/stores/actionSets.ts';
import { Credentials } from '../data/transport/credentials.ts';
import { getScenarioById } from '../data/transport/homeOperations.ts';
import { log } from '../log/log.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';

async function isStored({ id, modified }: InteractionDto, session: number): Promise<boolean> {
  try {
    const stored = await getScenarioById(id);
    if (!modified || stored.modified !== modified || session !== Credentials.session) return false;
    systemActions.changeInteraction(stored);
    return true;
  } catch (error) {
    log.warn('Nobody knows whether the rule is stored', error);
    return false;
  }
}

/**
 * Sends a rule set, and completes when the central unit has confirmed it. Its event may be lost with the stream: then it
 * counts what is stored.
 */
export async function sendAndConfirm(id: string, send: () => Promise<InteractionDto>): Promise<void> {
  const { session } = Credentials;
  const confirmed = waitForInteractionUpdated(id);
  const sending = send();
  try {
    await Promise.all([sending, confirmed]);
  } catch (error: any) {
    if (error?.errorcode !== staticConfig.errorCodes.serviceTimeout) throw error;
    // A pause ends the wait while the request is still on its way.
    if (!(await isStored(await sending, session))) throw error;
  }
}
