/*
 * Checks which differences findOtherEdit reports as somebody else's edit. The tests begin an edit
 * with one record and then store another in the scenario cache, from which the mocked
 * getScenarioById answers unless a test queues answers of its own.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { noteUnread } from '../../data/domain/unreadParts.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { getScenarioById } from '../../data/transport/homeOperations.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { beginEditOf, findOtherEdit, type OtherEdit } from './editedRecords.ts';

vi.mock('../../data/storage/localDatabase.ts');
vi.mock('../../data/transport/homeOperations.ts');

const rule = {
  id: 'r',
  triggers: [],
  constraints: [],
  actions: [{ type: 'SetState', target: '/capability/c' }],
};
const opened: InteractionDto = { id: 'set', name: 'Evening', modified: 'then', rules: [rule] };
const store = (record: InteractionDto) => entityCache.scenarios.define('set', record);

beforeEach(() => {
  // Reads the cache when it is called, so a record stored later in the test is what the home
  // answers.
  vi.mocked(getScenarioById).mockImplementation(async (id) => entityCache.scenarios.get(id)!);
});

// Each row is a change to the opened record and the result expected. The date plays no part in the
// comparison, and empty lists, an empty tag map and a freeze time of 0 drop out of both sides.
test.each<[string, Partial<InteractionDto>, OtherEdit | undefined]>([
  ['another name with the old date', { name: 'Night' }, 'changed'],
  ['another action with the old date', { rules: [{ ...rule, actions: [] }] }, 'changed'],
  ['the same content with a new date', { modified: 'now' }, undefined],
  [
    'empty parts left out or filled in',
    { rules: [{ id: 'r', actions: rule.actions, tags: {} }], freezeTime: 0 },
    undefined,
  ],
])('somebody else has saved %s', async (_what, change, found) => {
  beginEditOf(opened);
  store({ ...opened, ...change });
  expect(await findOtherEdit('set')).toBe(found);
});

test('that a phone has taken out a removed device is no edit', async () => {
  const tags = { [staticConfig.generalStatic.TEMPLATE_ID]: 'WindowReduction' };
  const withWindows = (...ids: string[]): InteractionDto => {
    const triggers = ids.map((id) => ({ type: 'Event', source: `/capability/${id}` }));
    return { ...opened, tags, rules: [{ ...rule, triggers }] };
  };
  // No device has the capability "gone". "c" is listed because the rule's action names it.
  const capabilities = ['c', 'left', 'new'].map((id) => `/capability/${id}`);
  entityCache.devices.define('d', { id: 'd', capabilities } as never);
  beginEditOf(withWindows('gone', 'left'));
  store(withWindows('left'));
  expect(await findOtherEdit('set')).toBeUndefined();
  store(withWindows('left', 'new'));
  // "new" belongs to a known device, so its trigger is a real addition.
  expect(await findOtherEdit('set')).toBe('changed');
  // Of an older list nobody knows what is gone: somebody may have added it just now.
  noteUnread('devices', true);
  // Registered before the expectation, so the flag is reset even when that fails.
  onTestFinished(() => noteUnread('devices', false));
  beginEditOf(withWindows('left'));
  // "later" has no known device either, but while the devices are unread nothing counts as lost.
  store(withWindows('left', 'later'));
  expect(await findOtherEdit('set')).toBe('changed');
});

test('what the home has is compared, and what the app knows when nobody answers', async () => {
  beginEditOf(opened);
  // The last call below times out and falls back on this record, which equals the opened one.
  store(opened);
  const { entityNotFound, serviceTimeout } = staticConfig.errorCodes;
  // Used up in this order, one for each call of findOtherEdit.
  vi.mocked(getScenarioById)
    .mockResolvedValueOnce({ ...opened, name: 'Night' })
    .mockRejectedValueOnce({ errorcode: entityNotFound })
    .mockRejectedValueOnce({ errorcode: serviceTimeout });
  expect(await findOtherEdit('set')).toBe('changed');
  expect(await findOtherEdit('set')).toBe('deleted');
  expect(await findOtherEdit('set')).toBeUndefined();
});
