import { log } from '../../log/log.ts';
import type { CapabilityConfig, ErrorRecord } from '../../records/records.ts';
import { waitForCapabilityUpdated } from '../events/eventWaiters.ts';
import { entityCache } from '../storage/entityCache.ts';
import { putCapability } from '../transport/homeOperations.ts';
import { updateCapabilityConfigOnClientSide } from './capabilityHelpers.ts';

/** The caches already hold the new settings; what the unit didn't confirm is read again. */
function restore(configs: readonly CapabilityConfig[]): void {
  for (const { capabilityId } of configs) {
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
  const configs = entityCache.capabilityConfigs.filter(({ capabilityId }) =>
    capabilityIds.includes(capabilityId),
  );
  if (!configs.length) throw new Error('No capabilities found to update.');

  const results: unknown[] = [];
  for (const { capabilityId: id, device, type, config } of configs) {
    // The event may come before the answer.
    const updated = waitForCapabilityUpdated(id);
    let retrying = false;
    try {
      await putCapability({ config, id, device, type }).catch((error: ErrorRecord) => {
        if (!error.retry) throw error;
        retrying = true;
        return error.retry(error.errorcode);
      });
      retrying = false;
      results.push(await updated);
    } catch (error) {
      restore(configs.slice(results.length));
      if (retrying) throw error;
      log.error(`Error: Unable to update capability: ${id}`, error);
      break;
    }
  }
  return results;
}
