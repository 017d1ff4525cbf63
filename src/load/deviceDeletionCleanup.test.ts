import { beforeEach, expect, test, vi } from 'vitest';
import { removeScenario } from '../categories/homepageUserOptions.ts';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { deleteScenario } from '../data/transport/homeOperations.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { InteractionDto } from '../records/ruleRecords.ts';
import { deleteUserStorageCategoryOptionsOf, tryRemoveScenarios } from './deviceDeletionCleanup.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/homeOperations.ts');
vi.mock('../categories/homepageUserOptions.ts');

const { TEMPLATE_ID, ECO_OVERWRITE, CategoryTag } = staticConfig.generalStatic;

const rule = (id: string, heating: string, template = 'EcoOverwrite'): InteractionDto => ({
  id,
  name: id,
  rules: [],
  tags: {
    [TEMPLATE_ID]: template,
    [ECO_OVERWRITE.HeatingSystemDeviceId]: heating,
    [CategoryTag]: 'ClimateId',
  },
});

beforeEach(() => {
  vi.resetAllMocks();
  const rules = [rule('other', 'boiler', 'HeatingRoom'), rule('first', 'boiler'), rule('second', 'boiler')];
  entityCache.scenarios.setWith(rules, ({ id }) => id);
  const categories = [{ CategoryId: 'ClimateId' }, { CategoryId: 'StatesId' }];
  entityCache.categories.set(categories as Partial<PluginRecord>[] as PluginRecord[]);
});

const { accessNotAllowed } = staticConfig.errorCodes;

test('with a heating system go the rules that override it', async () => {
  await tryRemoveScenarios(['lamp']);
  expect(deleteScenario).not.toHaveBeenCalled();
  await tryRemoveScenarios(['lamp', 'boiler']);
  expect(vi.mocked(removeScenario).mock.calls).toEqual([
    ['ClimateId', 'first'],
    ['ClimateId', 'second'],
  ]);
  expect(vi.mocked(deleteScenario).mock.calls).toEqual([['first'], ['second']]);
  entityCache.scenarios.setWith([rule('third', 'boiler')], ({ id }) => id);
  vi.mocked(deleteScenario).mockRejectedValue({ errorcode: accessNotAllowed });
  await expect(tryRemoveScenarios(['boiler'])).rejects.toEqual({ errorcode: accessNotAllowed });
});

test('a deleted rule leaves the home screen', () => {
  deleteUserStorageCategoryOptionsOf('unknown');
  expect(removeScenario).not.toHaveBeenCalled();
  deleteUserStorageCategoryOptionsOf('first');
  expect(removeScenario).toHaveBeenCalledExactlyOnceWith('ClimateId', 'first');
});
