import { expect, test, vi } from 'vitest';
import { ChangeTracker, restartTrackers } from './changeTracker.ts';

test('a value changed and changed back to an equal one is no change', () => {
  const tracker = new ChangeTracker<Record<string, any>>({ rights: { read: true }, name: 'Anna' });
  tracker.setChange('rights', { read: false });
  expect([tracker.isChanged('rights'), tracker.hasChanges]).toEqual([true, true]);
  tracker.setChange('rights', { read: true });
  expect([tracker.isChanged('rights'), tracker.hasChanges]).toEqual([false, false]);
});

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

test('saving hands over each changed value once', () => {
  const tracker = new ChangeTracker({ name: 'Hall', on: false });
  tracker.toggle('on');
  const callbacks = { name: vi.fn(), on: vi.fn() };
  tracker.saveAll(callbacks);
  tracker.saveAll(callbacks);
  expect(callbacks.name).not.toHaveBeenCalled();
  expect(callbacks.on.mock.calls).toEqual([[true]]);
  tracker.setChange('name', 'Cellar');
  expect(tracker.reset('name')).toBe('Cellar');
  expect(tracker.getCurrent('name')).toBe('Hall');
});

test('the edits of one record or account never reach the next', () => {
  const rights = { read: true };
  const tracker = new ChangeTracker<Record<string, any>>({ rights, name: '' });
  const edit = () => {
    tracker.setDefault({ name: 'Ben', phone: '1' });
    tracker.getCurrent('rights').read = false;
    tracker.setChange('name', 'Benjamin');
  };
  const fresh = { rights: { read: true }, name: '' };

  expect(tracker.claim('ben')).toBe(true);
  edit();
  expect(tracker.claim('ben')).toBe(false);
  expect(tracker.getCurrent('name')).toBe('Benjamin');
  expect(tracker.claim('clara')).toBe(true);
  expect([tracker.currentValue, tracker.defaultValue]).toEqual([fresh, fresh]);

  edit();
  restartTrackers();
  expect([tracker.currentValue, tracker.defaultValue]).toEqual([fresh, fresh]);
  expect(tracker.hasChanges).toBe(false);
});
