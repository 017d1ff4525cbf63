import { expect, test, vi } from 'vitest';
import { entityCache } from '../../data/storage/entityCache.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import { beginEditOf, findOtherEdit } from './editedRecords.ts';
import { sendAndConfirm } from './scenarioConfirmation.ts';

vi.mock('../../data/storage/localDatabase.ts');
vi.mock('../../data/events/eventWaiters.ts', () => ({ waitForInteractionUpdated: async () => ({}) }));

const rule = {
  id: 'r',
  triggers: [],
  constraints: [],
  actions: [{ type: 'SetState', target: '/capability/c' }],
};
const opened: InteractionDto = { id: 'set', name: 'Evening', modified: 'then', rules: [rule] };
const store = (record: InteractionDto) => entityCache.scenarios.define('set', record);

test.each<[string, Partial<InteractionDto>, ReturnType<typeof findOtherEdit>]>([
  ['another name with the old date', { name: 'Night' }, 'changed'],
  ['another action with the old date', { rules: [{ ...rule, actions: [] }] }, 'changed'],
  ['the same content with a new date', { modified: 'now' }, undefined],
  [
    'empty parts left out or filled in',
    { rules: [{ id: 'r', actions: rule.actions, tags: {} }], freezeTime: 0 },
    undefined,
  ],
])('somebody else has saved %s', (_what, change, found) => {
  beginEditOf(opened);
  store({ ...opened, ...change });
  expect(findOtherEdit('set')).toBe(found);
});

test('after a save nobody is asked about the form that the back end has given it', async () => {
  beginEditOf(opened);
  await sendAndConfirm('set', async () => {
    store({ ...opened, modified: 'now', rules: [{ ...rule, id: 'R-1' }] });
    return { ...opened, modified: 'now' };
  });
  expect(findOtherEdit('set')).toBeUndefined();
  store({ ...opened, modified: 'now', name: 'Night' });
  expect(findOtherEdit('set')).toBe('changed');
});
