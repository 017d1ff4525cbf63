/*
 * Small look-ups that start from what a report, a state or a link carries, and lead to a
 * capability's config, its state entry or its id. They read the cache and send no request.
 */
import type { CapabilityConfig, CapabilityStateEntry } from '../../records/records.ts';
import { getIdFromLinkPath } from '../../text/linkHelpers.ts';
import { entityCache } from '../storage/entityCache.ts';
import { getCapabilityByDeviceIdAndCapabilityType } from './capabilityHelpers.ts';

export const getCapabilityForDeviceByReport = (
  deviceId: string,
  report: { PropertyType: string },
): CapabilityConfig | undefined => getCapabilityByDeviceIdAndCapabilityType(deviceId, report.PropertyType);

/**
 * Narrows the states down by capability first; the entry must then belong to the device, too.
 */
export const getDeviceCapabilityWithState = (
  deviceId: string,
  capabilityId: string,
): CapabilityStateEntry | undefined =>
  entityCache.deviceStates
    .filterBy('capabilityId', capabilityId)
    .find((entry: CapabilityStateEntry) => entry.id === deviceId);

/** False for a link to something else; an empty link comes back as it is. */
export function getCapabilityIdFromLinkDTO<L extends string | undefined | null>(link: L): string | false | L {
  if (!link) return link;
  // `/capability/1` gives `1`, while `/device/1` gives false.
  return link.includes('capability/') && getIdFromLinkPath(link);
}
