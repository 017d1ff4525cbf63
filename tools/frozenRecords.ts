// In tests nobody may change a record of the home where it stands: a change that is not stored afterwards would stay, and
// pages that compare records would miss one that is.
import { isPlainObject } from 'es-toolkit';
import { memoryKeyStore } from '../src/data/storage/memoryKeyStore.ts';

const lists = new Set([
  'capabilityConfigs',
  'devices',
  'homeMembers',
  'locations',
  'products',
  'relationships',
  'scenarios',
]);
const single = new Set(['home', 'homeSetup']);

function freeze(value: unknown): void {
  if (Object.isFrozen(value) || !(isPlainObject(value) || Array.isArray(value))) return;
  Object.freeze(value);
  Object.values(value as object).forEach(freeze);
}

const { set } = memoryKeyStore;
memoryKeyStore.set = (key, value) => {
  if (single.has(key)) freeze(value);
  // The list itself grows.
  if (lists.has(key)) Object.values(value ?? {}).forEach(freeze);
  set(key, value);
};
