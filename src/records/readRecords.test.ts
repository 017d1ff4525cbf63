/*
 * Checks that the readers repair a record that arrives malformed, instead of passing on its faults
 * or rejecting it whole. Most cases run as tables: a reader gets a raw value, and the result is
 * compared with what should remain of it. Two records near the top are never asserted at run time;
 * they are there for the type checker, which reports an error if either shape becomes acceptable.
 * The last test goes one level up, to whole answers, where a count of repairs decides whether an
 * answer passes as complete.
 */
import { expect, test } from 'vitest';
import {
  answerOf,
  answersOf,
  isWhole,
  object,
  type Reader,
  readCapability,
  readDevice,
  readEntityState,
  readFriend,
  readInteraction,
  readLocation,
  readMessage,
  readPluginMetadata,
  readStates,
  readStorageEntry,
  record,
  text,
} from './readRecords.ts';

// @ts-expect-error The compiler lets no member have the reader of another type.
record<{ id: string }>({ id: object });
// @ts-expect-error And no list goes without one.
record<{ id: string; ids?: string[] }>({ id: text });

/**
 * Readers correct an object in place, so a row that needs a faulty device spreads this one into a
 * new object. The empty `config` matters too: a missing or null one is read as {}.
 */
const device = { id: 'd', product: 'P', type: 'T', version: '1', config: {} };

test.each<[what: string, read: Reader<unknown>, given: unknown, known: unknown]>([
  [
    'numbers for texts',
    readDevice,
    { ...device, id: 7, config: { name: 8, level: 9 } },
    { ...device, id: '7', config: { name: '8', level: 9 } },
  ],
  [
    'a text for a list, none for a record',
    readDevice,
    { ...device, capabilities: 'c', config: null },
    device,
  ],
  ['a link to nowhere', readCapability, { id: 'c', device: {}, config: {} }, { id: 'c', config: {} }],
  ['a record for a name', readLocation, { id: 'l', config: { name: {} } }, { id: 'l', config: {} }],
  ['no rules', readInteraction, { id: 'i', name: {}, rules: 'all' }, { id: 'i', name: '', rules: [] }],
  [
    'a rule with gaps',
    readInteraction,
    { id: 'i', rules: [null, { id: 'r', triggers: [7, { source: 's', conditions: {} }], actions: null }] },
    { id: 'i', name: '', rules: [{ id: 'r', triggers: [{ source: 's' }] }] },
  ],
  [
    'an empty operand, also deep inside',
    readInteraction,
    {
      id: 'i',
      name: '',
      rules: [
        {
          actions: [{ params: { gone: null, op: { params: { memberId: null, on: { type: 'Constant' } } } } }],
        },
      ],
    },
    {
      id: 'i',
      name: '',
      rules: [{ actions: [{ params: { op: { params: { on: { type: 'Constant' } } } } }] }],
    },
  ],
  [
    'a guest who calls himself a record',
    readFriend,
    { accountName: 'ben', config: { name: {}, permission: 7 } },
    { accountName: 'ben', config: { permission: '7' } },
  ],
  [
    'an unreadable detail',
    readMessage,
    { id: 'm', devices: ['a', {}], own: 1 },
    { id: 'm', devices: ['a'], own: 1 },
  ],
  [
    'a state without value',
    readEntityState,
    { id: 's', state: { on: null, dim: { value: 0 } } },
    { id: 's', state: { dim: { value: 0 } } },
  ],
  [
    'a plug-in without versions',
    readPluginMetadata,
    { a: null, b: { type: 't', versions: 1 } },
    { b: { type: 't' } },
  ],
  ['an id that all objects have', readDevice, { ...device, id: 'constructor' }, undefined],
  ['an id that changes all objects', readDevice, { ...device, id: '__proto__' }, undefined],
  ['no place of its own', readStorageEntry, { partition: 'p', value: 'v' }, undefined],
])('%s: only that is left out', (_what, read, given, known) => {
  // `toEqual` treats a member that is undefined like one that is absent, so this doesn't tell a
  // deleted member from an emptied one.
  expect(read(given)).toEqual(known);
});

test('a name loses the marks that turn the direction of writing, and keeps its letters', () => {
  // The id has to be there: without it the reader returns undefined, and no name would come out.
  const named = (name: string) => readLocation({ id: 'l', config: { name } })?.config.name;
  expect(named('\u202Eקומה\u2066 2\u2069')).toBe('קומה 2');
});

// Only a text that ends in digits, colons or dots after its "T" gets a "Z". A date alone has no
// "T", and JavaScript already reads it as UTC.
test.each([
  ['2026-01-05T10:00:00.123', '2026-01-05T10:00:00.123Z'],
  ['2026-01-05T10:00:00Z', '2026-01-05T10:00:00Z'],
  ['2026-01-05T10:00:00+01:00', '2026-01-05T10:00:00+01:00'],
  ['2026-01-05', '2026-01-05'],
])('the time "%s" is read as "%s"', (given, known) => {
  expect(readMessage({ timestamp: given })?.timestamp).toBe(known);
  expect(readStates({ on: { value: true, lastChanged: given } })?.on?.lastChanged).toBe(known);
});

test('a message that is "false"ly read is unread', () => {
  const read = [true, 'true', 'True', false, 'false', null].map(
    (given) => readMessage({ read: given })?.read,
  );
  // Null becomes the text "null", which is neither word, so the member is removed.
  expect(read).toEqual([true, true, true, false, false, undefined]);
});

test('an answer loses what is no record; one that is none at all fails, and nothing stays nothing', () => {
  const devices = answersOf(readDevice);
  const known = devices([null, device, 'x', {}, []]);
  expect(known).toEqual([device]);
  // The mark belongs to the returned list, not to the one handed in. Here four of five entries are
  // dropped, while a list with just the good device comes back unmarked.
  expect([isWhole(known), isWhole(devices([device]))]).toEqual([false, true]);
  expect(devices(null)).toBeNull();
  for (const answer of [{}, 'x', 7]) expect(() => devices(answer)).toThrow('cannot be read');
  // An array is no record, even an empty one.
  expect(() => answerOf(readDevice)([])).toThrow('cannot be read');
});
