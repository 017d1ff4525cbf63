/*
 * Checks which rules go with a deleted device, by filling the scenario cache and watching the
 * mocked deleteScenario at the far end of the call.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { deleteScenario } from '../data/transport/homeOperations.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';
import { tryRemoveScenarios } from './deviceDeletionCleanup.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/homeOperations.ts');

const { TEMPLATE_ID, ECO_OVERWRITE } = staticConfig.generalStatic;

const rule = (id: string, heating: string, template = 'EcoOverwrite'): InteractionDto => ({
  id,
  name: id,
  rules: [],
  tags: {
    [TEMPLATE_ID]: template,
    [ECO_OVERWRITE.HeatingSystemDeviceId]: heating,
  },
});

beforeEach(() => {
  vi.resetAllMocks();
  // 'other' names the same boiler but has another template, so it shows that the device alone
  // doesn't select a rule.
  const rules = [rule('other', 'boiler', 'HeatingRoom'), rule('first', 'boiler'), rule('second', 'boiler')];
  entityCache.scenarios.setWith(rules, ({ id }) => id);
});

const { accessNotAllowed } = staticConfig.errorCodes;

test('with a heating system go the rules that override it', async () => {
  await tryRemoveScenarios(['lamp']);
  expect(deleteScenario).not.toHaveBeenCalled();
  await tryRemoveScenarios(['lamp', 'boiler']);
  // One call for each rule, with nothing but its id.
  expect(vi.mocked(deleteScenario).mock.calls).toEqual([['first'], ['second']]);
  // A refused deletion has to reach the caller unchanged; removeDevices catches it there, logs it
  // and goes on.
  entityCache.scenarios.setWith([rule('third', 'boiler')], ({ id }) => id);
  vi.mocked(deleteScenario).mockRejectedValue({ errorcode: accessNotAllowed });
  await expect(tryRemoveScenarios(['boiler'])).rejects.toEqual({ errorcode: accessNotAllowed });
});
