/*
 * Changes the tag map of a record in place, so the caller's own object is altered.
 * addGroupBehaviourTag first makes sure that there is a map, then sets its two tags.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import type { RecordTags } from '../../records/ruleRecords.ts';

const { GROUP_ID_TAG, DEVICE_BY_DEVICE_TAG } = staticConfig.generalStatic;

export interface TaggedRecord {
  tags?: RecordTags;
}

export function initTags(record: TaggedRecord): asserts record is { tags: RecordTags } {
  record.tags ??= {};
}

export function addTag(record: { tags: RecordTags }, name: string, value: unknown): void {
  record.tags[name] = value;
}

export function removeTag(record: TaggedRecord, name: string): void {
  delete record.tags?.[name];
}

/** Both tags end the map, whether they were there before or not. */
export function addGroupBehaviourTag(record: TaggedRecord, groupId: string, deviceByDevice?: boolean): void {
  initTags(record);
  // Assigning to a key that exists keeps its old place; deleted first, it is added at the end.
  removeTag(record, GROUP_ID_TAG);
  addTag(record, GROUP_ID_TAG, groupId);
  removeTag(record, DEVICE_BY_DEVICE_TAG);
  addTag(record, DEVICE_BY_DEVICE_TAG, deviceByDevice ? 'true' : 'false');
}
