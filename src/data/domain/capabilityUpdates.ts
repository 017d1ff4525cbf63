import { isEqual } from 'es-toolkit';
import { log } from '../../log/log.ts';
import type { CapabilityConfig, ErrorRecord } from '../../records/records.ts';
import { entityCache } from '../storage/entityCache.ts';
import { systemActions } from '../stores/actionSets.ts';
import { onDeInitialize } from '../stores/cleanUps.ts';
import { fetchCapability, putCapability } from '../transport/homeOperations.ts';
import { retryOnce } from './askAgain.ts';
import { assure } from './assure.ts';
import { hasSetting } from './capabilityConfigLookups.ts';
import { updateCapabilityConfigOnClientSide } from './capabilityHelpers.ts';
import { waitForCapabilityUpdated } from './eventWaiters.ts';

// How plug-ins change settings: first in the app's records, then in the home. The app itself uses `changeRecord`.

const { capabilityConfigs } = entityCache;

/** The records as they were, until the home has what a plug-in has changed in them. */
const formerConfigs = new Map<string, CapabilityConfig>();
onDeInitialize(() => formerConfigs.clear());

/** Changes the setting where a record has it, and gives the ids of the capabilities changed. */
export function setCapabilityConfig(
  configs: readonly CapabilityConfig[],
  { name, value }: { name: string; value: unknown },
): string[] {
  const changed = configs.filter((record) => hasSetting(record, name));
  for (const record of changed) {
    const { capabilityId, config } = record;
    if (!formerConfigs.has(capabilityId)) formerConfigs.set(capabilityId, record);
    const isSame = (other: CapabilityConfig) => other.capabilityId === capabilityId;
    capabilityConfigs.replaceOrPush({ ...record, config: { ...config, [name]: value } }, isSame);
  }
  return changed.map(({ capabilityId }) => capabilityId);
}

/** What the unit didn't take is as before, or as the home says by now. */
function restore(configs: readonly CapabilityConfig[]): void {
  for (const { capabilityId } of configs) {
    const former = formerConfigs.get(capabilityId);
    if (former) systemActions.changeCapability(former);
    formerConfigs.delete(capabilityId);
    updateCapabilityConfigOnClientSide(capabilityId).catch((error: unknown) =>
      log.warn(`The capability ${capabilityId} could not be read again`, error),
    );
  }
}

/**
 * Writes the cached settings of these capabilities to the back end, one after the other, and gives the events that
 * confirmed them. It ends at the first failure: fewer results than capabilities mean that not all were saved.
 */
export async function updateCapabilityConfigsOnServer(capabilityIds: readonly string[]): Promise<unknown[]> {
  const configs = capabilityConfigs.filter(({ capabilityId }) => capabilityIds.includes(capabilityId));
  if (!configs.length) throw new Error('No capabilities found to update.');

  const results: unknown[] = [];
  for (const { capabilityId: id, device, type, config } of configs) {
    const told = waitForCapabilityUpdated(id);
    let refusal: ErrorRecord | undefined;
    const send = () =>
      retryOnce(putCapability({ config, id, device, type })).catch((error: ErrorRecord) => {
        refusal = error;
        throw error;
      });
    try {
      const read = () => fetchCapability(id, true);
      const stored = await assure({ send, told, read, isIn: (now) => isEqual(now?.config, config) });
      formerConfigs.delete(id);
      results.push(stored ?? (await told));
    } catch (error) {
      restore(configs.slice(results.length));
      if (refusal) throw refusal;
      log.error(`Error: Unable to update capability: ${id}`, error);
      break;
    }
  }
  return results;
}
