/*
 * Checks which ids the search for lost devices takes out of a stored rule, and how often it asks
 * the home. Each test puts one rule into the entity cache but no device, so `mendRules` finds
 * 'left' and 'right' missing and turns to the mocked `fetchCapability`, whose answer decides what
 * counts as gone. The relationship with the permission 'All' lets the search begin at all.
 */
import { expect, test, vi } from 'vitest';
import { staticConfig } from '../config/staticConfig.ts';
import { namedBy } from '../data/domain/lostDevices.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { fetchCapability, getScenarioById, putScenario } from '../data/transport/homeOperations.ts';
import { log } from '../log/log.ts';
import { createConstraintConditionDTO } from '../rules/stored/constraintDtoBuilders.ts';
import { mendRules, mendRulesSoon } from './ruleMending.ts';

vi.mock('../data/storage/localDatabase.ts');
vi.mock('../data/transport/homeOperations.ts');
vi.mock('../data/domain/eventWaiters.ts');

const { entityNotFound, serviceBusy } = staticConfig.errorCodes;

test.each<[string, Record<string, number>, string[][]]>([
  ['goes on without one that is gone', { left: entityNotFound }, [['right']]],
  [
    'stays when both go at once: else the rule would always act',
    { left: entityNotFound, right: entityNotFound },
    [],
  ],
  ['stays while nobody can tell whether one is gone', { left: serviceBusy }, []],
])('a condition about two windows %s', async (_what, failures, sent) => {
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  const constraints = ['left', 'right'].map((capabilityId) => ({
    ...createConstraintConditionDTO({ stateName: 'isOpen', capabilityId, value: false }),
    tags: { [staticConfig.generalStatic.GROUP_ID_TAG]: 'windows' },
  }));
  const scenario = { id: 'set', name: 'Heat', rules: [{ id: 'rule', constraints }] };
  void entityCache.relationships.set([{ config: { permission: 'All' } }]);
  entityCache.scenarios.define('set', scenario);
  vi.mocked(getScenarioById).mockResolvedValue(scenario);
  // Drops the calls of the row before, for the check below reads all that were recorded.
  vi.mocked(putScenario).mockReset().mockResolvedValue('');
  vi.mocked(fetchCapability).mockImplementation(async (id) => {
    if (failures[id]) throw { errorcode: failures[id] };
    return { id } as never;
  });
  await mendRules();
  // One inner list for each write to the home: [['right']] is a single write that still names the
  // right window, [] is no write.
  expect(vi.mocked(putScenario).mock.calls.map(namedBy)).toEqual(sent);
});

test('devices that go one after the other are looked for in the rules once', async () => {
  vi.useFakeTimers();
  const actions = ['left', 'right'].map((id) => ({ type: 'SetState', target: `/capability/${id}` }));
  const tags = { [staticConfig.generalStatic.TEMPLATE_ID]: 'VirtualResident' };
  void entityCache.relationships.set([{ config: { permission: 'All' } }]);
  entityCache.scenarios.define('set', { id: 'set', name: 'Lights', tags, rules: [{ id: 'rule', actions }] });
  vi.mocked(fetchCapability)
    .mockReset()
    .mockResolvedValue({} as never);
  // The removals come at 0 and 500 ms, and the second starts the wait of 1000 ms anew, so one
  // search runs at 1500 ms. Two searches would each ask for both ids: four calls instead of two.
  for (const id of ['left', 'right']) {
    mendRulesSoon([id]);
    await vi.advanceTimersByTimeAsync(500);
  }
  await vi.advanceTimersByTimeAsync(1000);
  expect(vi.mocked(fetchCapability).mock.calls).toEqual([['left'], ['right']]);
  vi.useRealTimers();
});
