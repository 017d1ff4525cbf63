/*
 * Runs the stores of rooms and members through systemActions, to which both listen from their
 * construction. The state is read right after each action, so the handlers must publish
 * synchronously. Both stores keep their state from step to step.
 */
import { expect, test, vi } from 'vitest';
import { systemActions } from '../stores/actionSets.ts';
import { LocationsStore } from './locationsStore.ts';
import { MembersStore } from './membersStore.ts';

vi.mock('../storage/localDatabase.ts');

const locations = new LocationsStore();
const members = new MembersStore();

test('rooms and members are replaced by id, and a new map tells screens that something changed', () => {
  systemActions.addLocation({ id: 'hall', config: { name: 'Hall' } });
  const before = locations.state.locations;
  systemActions.changeLocation({ id: 'hall', config: { name: 'Entrance' } });
  expect(locations.state.locations).toEqual({ hall: { id: 'hall', config: { name: 'Entrance' } } });
  expect(locations.state.locations).not.toBe(before);
  systemActions.removeLocation('hall');
  expect(locations.state.locations).toEqual({});

  // Both have the id 'm', so Anna takes the place of Ann and one member is left.
  for (const name of ['Ann', 'Anna']) systemActions.changeMember({ id: 'm', config: { name } });
  systemActions.updateMemberState('stranger', { present: { value: true } });
  expect(members.state).toEqual({
    members: [{ id: 'm', config: { name: 'Anna' } }],
    states: { stranger: { present: { value: true } } },
  });
  systemActions.removeMembers(['m']);
  expect(members.state.members).toEqual([]);
});
