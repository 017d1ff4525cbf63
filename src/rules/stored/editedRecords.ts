import { isEqual, isPlainObject, mapValues, omit, pick, pickBy } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { askStored } from '../../data/domain/assure.ts';
import { getDeviceByCapabilityId } from '../../data/domain/deviceHelpers.ts';
import { leaveOutLost } from '../../data/domain/lostDevices.ts';
import { findScenarioRecord } from '../../data/domain/scenarioLookups.ts';
import { isUnread } from '../../data/domain/unreadParts.ts';
import { onDeInitialize } from '../../data/stores/cleanUps.ts';
import { getScenarioById } from '../../data/transport/homeOperations.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';

/** What edits began with, by id: the records as the home had them. */
const records = new Map<string, InteractionDto>();
onDeInitialize(() => records.clear());

/** Each edit has a record of its own, by which it is told from the next one. */
export const beginEditOf = (record: InteractionDto): void => void records.set(record.id, { ...record });

export const findEditOf = (id: string): InteractionDto | undefined => records.get(id);

const isEmpty = (value: unknown): boolean => !value || isEqual(value, {}) || isEqual(value, []);

/** The back end may leave out what is empty, or fill it in. */
export function withoutEmpty(value: unknown): unknown {
  if (Array.isArray(value)) return value.map(withoutEmpty);
  return isPlainObject(value) ? pickBy(mapValues(value, withoutEmpty), (part) => !isEmpty(part)) : value;
}

const isLost = (capabilityId: string): boolean =>
  !isUnread('devices') && !getDeviceByCapabilityId(capabilityId);

/**
 * What an edit replaces. A save leaves the switch and the place on the home screen as they are. That a phone has taken out
 * a device that is gone is no edit: this one does the same.
 */
const contentOf = (record: InteractionDto): unknown =>
  withoutEmpty({
    ...pick(leaveOutLost(record, isLost), ['name', 'freezeTime', 'rules']),
    tags: omit(record.tags ?? {}, [staticConfig.generalStatic.AddToHomeScreenTag]),
  });

/** The same save. Some back ends date the records themselves. */
export const isSameSave = (one: InteractionDto, other: InteractionDto | undefined): boolean =>
  other !== undefined &&
  ((one.modified !== undefined && one.modified === other.modified) ||
    isEqual(contentOf(one), contentOf(other)));

export type OtherEdit = 'changed' | 'deleted';

/** What somebody else has done to the rule since its edit began: right after a pause only the home knows. */
export async function findOtherEdit(id: string): Promise<OtherEdit | undefined> {
  const before = records.get(id);
  if (!before) return undefined;
  const answer = await askStored(() => getScenarioById(id));
  const stored = answer ? answer.stored : findScenarioRecord(id);
  if (!stored) return 'deleted';
  // Not every client dates its saves anew.
  return isEqual(contentOf(before), contentOf(stored)) ? undefined : 'changed';
}
