import { getCapability, getDeviceCapabilityArray } from '../data/domain/capabilityHelpers.ts';
import { isUnread } from '../data/domain/unreadParts.ts';
import { getCapabilityStatesArrayWithIdByName } from '../data/homeStores/capabilityState.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import type { SummaryEntry } from '../records/pluginRecord.ts';
import type { CapabilityState } from '../records/records.ts';

const tellsNothing = (capabilityId: string): boolean =>
  !entityCache.deviceStates.firstBy('capabilityId', capabilityId)?.state?.length;

/**
 * What a control of the tile shows and changes: the states of the kind of capability that its entry names. If that kind has
 * none, those of kinds that begin with its name count, "LightTop" and "LightBottom" for "Light", and else all.
 *
 * A capability that tells nothing at all may have such a state all the same, and no other takes its place: that could be the
 * siren's. While the home's states can't be read, it is taken without a value, so that the device can be operated.
 */
export function getControlledStates(
  deviceId: string,
  { Property, CapabilityType }: SummaryEntry,
): CapabilityState[] {
  if (!Property) return [];
  const told = getCapabilityStatesArrayWithIdByName(deviceId, Property);
  const areUnread = isUnread('capabilityStates');
  // An event has told nothing but what has changed.
  const isUnheard = (capabilityId: string, type?: string) =>
    areUnread && type === CapabilityType && !told.some((state) => state.capabilityId === capabilityId);
  const any = () => true;
  const named = (type?: string) => type === CapabilityType;
  const alike = (type?: string) => type?.startsWith(CapabilityType!);
  for (const isMeant of CapabilityType ? [named, alike, any] : [any]) {
    const states = told.filter(({ capabilityId }) => isMeant(getCapability(capabilityId!)?.type));
    const silent = getDeviceCapabilityArray(deviceId).filter(
      ({ capabilityId, type }) =>
        isMeant(type) && (tellsNothing(capabilityId) || isUnheard(capabilityId, type)),
    );
    if (areUnread) {
      const blank = {
        pending: false,
        stateEntity: { [Property]: { value: undefined } },
        targetValue: undefined,
      };
      states.push(...silent.map(({ capabilityId }) => ({ ...blank, capabilityId })));
    }
    if (states.length || silent.length) return states;
  }
  return [];
}
