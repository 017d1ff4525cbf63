/*
 * These tests pin down how a ChangeTracker keeps edited values apart from stored ones. They cover
 * single edits and resets first, then sending, where edits become stored values only after a
 * successful write, and last the restart for another record or account. Several trackers are
 * created here, and restartTrackers reaches every one that is still alive, so each test builds its
 * own and relies on none left by another.
 */
import { expect, test } from 'vitest';
import { ChangeTracker, restartTrackers } from './changeTracker.ts';

// Comparison is by content: the second { read: true } is a new object, yet it equals the stored
// one, so the field stops counting as changed.
test('a value changed and changed back to an equal one is no change', () => {
  const tracker = new ChangeTracker<Record<string, any>>({ rights: { read: true }, name: 'Anna' });
  tracker.setChange('rights', { read: false });
  expect([tracker.isChanged('rights'), tracker.hasChanges]).toEqual([true, true]);
  tracker.setChange('rights', { read: true });
  expect([tracker.isChanged('rights'), tracker.hasChanges]).toEqual([false, false]);
});

// The constructor copies only the outer record, so the nested object is shared by both sides.
// Writing into it would alter the stored value too, and the edit would go unnoticed.
test('members are appended to a copy, also where nothing was', () => {
  const custom = { colour: 'red' };
  const tracker = new ChangeTracker<Record<string, any>>({ custom });
  tracker.appendChange('custom', 'size', 2);
  tracker.appendChange('tags', 'type', 'lamp');
  expect(custom).toEqual({ colour: 'red' });
  expect(tracker.getCurrent('custom')).toEqual({ colour: 'red', size: 2 });
  expect(tracker.getCurrent('tags')).toEqual({ type: 'lamp' });
  expect(tracker.isChanged('tags')).toBe(true);
  tracker.resetAll();
  expect(tracker.getCurrent('tags')).toBeUndefined();
});

test('a reset gives the stored value back, and the edit to who asks', () => {
  const tracker = new ChangeTracker({ name: 'Hall', on: false });
  tracker.toggle('on');
  expect([tracker.reset('on'), tracker.getCurrent('on')]).toEqual([true, false]);
});

test('only what was changed is sent, and counts as stored once it is written', async () => {
  const tracker = new ChangeTracker({ name: 'Ben', rights: 'all', phone: '1' });
  tracker.setChange('name', 'Benno');
  tracker.setChange('phone', '2');
  const sent: object[] = [];
  const refused = tracker.send((edits, stored) => {
    sent.push(edits);
    // Naming 'rights' has no effect, since it was not among the edits. 'phone' counts as stored
    // although the write fails right after, so the second send carries only the name.
    stored('phone', 'rights');
    throw new Error('refused');
  });
  await expect(refused).rejects.toThrow('refused');
  expect([tracker.isChanged('name'), tracker.isChanged('phone')]).toEqual([true, false]);
  await tracker.send((edits) => sent.push(edits));
  expect(tracker.hasChanges).toBe(false);
  expect(sent).toEqual([{ name: 'Benno', phone: '2' }, { name: 'Benno' }]);
});

const guest = { name: 'Ben', rights: 'all' };
type GuestForm = ChangeTracker<typeof guest>;

// Each row gives what happens during the write, then the expected current and stored values.
test.each<[string, (tracker: GuestForm) => void, typeof guest, typeof guest]>([
  [
    'he types on',
    (form) => form.setChange('name', 'B.'),
    { name: 'B.', rights: 'all' },
    { name: 'Benno', rights: 'all' },
  ],
  ['he takes it back', (form) => form.setChange('name', 'Ben'), guest, { name: 'Benno', rights: 'all' }],
  [
    'another phone changes both',
    (form) => {
      // The first call makes the stored name equal to the edit 'Benno', so the field is no longer
      // changed. The second can therefore replace both sides with 'Benjamin', and the finished
      // write leaves that newer value alone.
      form.setStored({ name: 'Benno', rights: 'none' });
      form.setStored({ name: 'Benjamin' });
    },
    { name: 'Benjamin', rights: 'none' },
    { name: 'Benjamin', rights: 'none' },
  ],
  ['he drops his edits', (form) => form.resetAll(), guest, guest],
  ['he signs out', restartTrackers, guest, guest],
  [
    'the form shows somebody else',
    (form) => {
      // Claiming begins a new round, so the late answer for 'Benno' is ignored.
      form.claim('clara');
      form.setStored({ name: 'Clara', rights: 'none' });
      form.setChange('name', 'Claire');
    },
    { name: 'Claire', rights: 'none' },
    { name: 'Clara', rights: 'none' },
  ],
])('while a name is being saved, %s', async (_, meanwhile, current, stored) => {
  // The tracker writes into the very record it is given, so a copy keeps guest intact for the
  // other rows.
  const tracker: GuestForm = new ChangeTracker({ ...guest });
  tracker.setChange('name', 'Benno');
  const answer = Promise.withResolvers<void>();
  const saved = tracker.send(() => answer.promise);
  meanwhile(tracker);
  answer.resolve();
  await saved;
  expect([tracker.currentValue, tracker.defaultValue]).toEqual([current, stored]);
});

test('the edits of one record or account never reach the next', () => {
  const rights = { read: true };
  const tracker = new ChangeTracker<Record<string, any>>({ rights, name: '' });
  const edit = () => {
    tracker.setStored({ name: 'Ben', phone: '1' });
    // This changes the nested object in place, behind the tracker's back. Only the deep copy made
    // at creation can bring { read: true } back.
    tracker.getCurrent('rights').read = false;
    tracker.setChange('name', 'Benjamin');
  };
  const fresh = { rights: { read: true }, name: '' };

  expect(tracker.claim('ben')).toBe(true);
  edit();
  // The same id again keeps the edits.
  expect(tracker.claim('ben')).toBe(false);
  expect(tracker.getCurrent('name')).toBe('Benjamin');
  expect(tracker.claim('clara')).toBe(true);
  expect([tracker.currentValue, tracker.defaultValue]).toEqual([fresh, fresh]);

  edit();
  restartTrackers();
  expect([tracker.currentValue, tracker.defaultValue]).toEqual([fresh, fresh]);
  expect(tracker.hasChanges).toBe(false);
});
