import { expect, test } from 'vitest';
import {
  answerOf,
  answersOf,
  isWhole,
  type Reader,
  readCapability,
  readDevice,
  readEntityState,
  readInteraction,
  readLocation,
  readMessage,
  readPluginMetadata,
  readStorageEntry,
} from './readRecords.ts';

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
  ['no place of its own', readStorageEntry, { partition: 'p', value: 'v' }, undefined],
])('%s: only that is left out', (_what, read, given, known) => {
  expect(read(given)).toEqual(known);
});

test('an answer loses what is no record; one that is none at all fails, and nothing stays nothing', () => {
  const devices = answersOf(readDevice);
  const known = devices([null, device, 'x', {}, []]);
  expect(known).toEqual([device]);
  expect([isWhole(known), isWhole(devices([device]))]).toEqual([false, true]);
  expect(devices(null)).toBeNull();
  for (const answer of [{}, 'x', 7]) expect(() => devices(answer)).toThrow('cannot be read');
  expect(() => answerOf(readDevice)([])).toThrow('cannot be read');
});
