import { isEqual, omit, pick } from 'es-toolkit';
import { staticConfig } from '../../config/staticConfig.ts';
import { onDeInitialize } from '../../data/deInitialisation.ts';
import { getStoredScenario } from '../../data/domain/scenarioLookups.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';

/** What edits began with, by id: the records as the home had them. */
const records = new Map<string, InteractionDto>();
onDeInitialize(() => records.clear());

export const beginEditOf = (record: InteractionDto): void => void records.set(record.id, record);

/** The same save. */
export const isSameSave = (one: InteractionDto, other: InteractionDto | undefined): boolean =>
  one.modified !== undefined && one.modified === other?.modified;

/** What an edit replaces. A save leaves the switch and the place on the home screen as they are. */
const contentOf = (record: InteractionDto): object => ({
  ...pick(record, ['name', 'freezeTime', 'rules']),
  tags: omit(record.tags ?? {}, [staticConfig.generalStatic.AddToHomeScreenTag]),
});

/** What somebody else has done to the rule since its edit began. */
export function findOtherEdit(id: string): 'changed' | 'deleted' | undefined {
  const before = records.get(id);
  if (!before) return undefined;
  const stored = getStoredScenario(id);
  if (!stored) return 'deleted';
  return isSameSave(before, stored) || isEqual(contentOf(before), contentOf(stored)) ? undefined : 'changed';
}
