import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import { log } from '../../log/log.ts';
import type { EquationPart, InteractionDto, RuleDto } from '../../records/ruleRecords.ts';
import { entityCache } from '../storage/entityCache.ts';
import { listenTo } from '../stores/actionSet.ts';
import { systemActions } from '../stores/actionSets.ts';
import * as homeOperations from '../transport/homeOperations.ts';
import { pendingScenarioTracker, updatePendingState } from './pendingScenarioTracker.ts';
import { filterScenarios, isActive, setActive } from './scenarioDtoHelpers.ts';
import { getCurrentScenarioListForCategory } from './scenarioLookups.ts';
import {
  changeStoredScenario,
  deleteScenarios,
  getScenariosByCapabilityId,
  getScenariosByDeviceId,
} from './scenarioQueries.ts';

vi.mock('../storage/localDatabase.ts');
vi.mock('../transport/homeOperations.ts');

const { errorCodes } = staticConfig;
const { MEDIUM_TIMEOUT } = staticConfig.generalStatic;
const { deleteScenario, getAllScenarios, getScenarioById, putScenario } = vi.mocked(homeOperations);

const removed = vi.fn();
const changed = vi.fn();
listenTo({ onRemoveInteraction: removed, onChangeInteraction: changed }, systemActions);

const scenario = (id: string, more: Partial<InteractionDto> = {}): InteractionDto => ({
  id,
  name: id,
  rules: [],
  ...more,
});
const store = (...scenarios: InteractionDto[]) => entityCache.scenarios.setWith(scenarios, ({ id }) => id);

const constant = (value: unknown): EquationPart => ({ type: 'Constant', value });
const stateOf = (link: string): EquationPart => ({
  type: 'GetEntityStateProperty',
  params: { entityId: constant(link), targetPropertyName: constant('isOpen') },
});

beforeEach(() => {
  vi.resetAllMocks();
  void entityCache.capabilityConfigs.set([
    { id: 'window', capabilityId: 'opening', device: '/device/window', type: 'T', config: {} },
  ]);
});
afterEach(() => {
  vi.useRealTimers();
  entityCache.scenarioData.clear();
});

const sensor = '/capability/opening';
const equal = (leftOp: EquationPart, rightOp: EquationPart) => ({
  type: 'Equal',
  params: { leftOp, rightOp },
});

test.each<[string, boolean, Partial<RuleDto>]>([
  ['the source of a trigger', true, { triggers: [{ type: 'E', source: sensor }] }],
  [
    'the right operand of a trigger',
    true,
    { triggers: [{ type: 'E', conditions: [equal(constant(1), stateOf(sensor))] }] },
  ],
  ['the state of a condition', true, { constraints: [equal(stateOf(sensor), constant(true))] }],
  ['what a condition compares with', true, { constraints: [equal(constant(1), stateOf(sensor))] }],
  [
    'a range',
    true,
    {
      constraints: [equal({ type: 'InBetween', params: { operand: stateOf(sensor) } }, constant(true))],
    },
  ],
  ['the target of an action', true, { actions: [{ type: 'SetState', target: sensor }] }],
  ['another link that ends alike', false, { actions: [{ type: 'SetState', target: '/device/opening' }] }],
  [
    'a condition without a left operand',
    false,
    { constraints: [{ type: 'Or', params: {} }, { type: 'Or' }] },
  ],
])('a rule set that uses a device by %s', (_, uses, rule) => {
  const found = scenario('found', { rules: [{ id: 'empty' }, { id: 'rule', ...rule }] });
  store(found, scenario('other'));
  expect(getScenariosByDeviceId('window')).toEqual(uses ? [found] : []);
  expect(getScenariosByCapabilityId('opening')).toEqual(uses ? [found] : []);
  found.tags = { uiManaged: 'yes' };
  expect(getScenariosByDeviceId('window', true)).toEqual([]);
});

test('lists leave out internal rule sets, and sort without regard to case', () => {
  const names = ['b', 'C', 'a'].map((name) => scenario(name));
  const internal = [scenario('i', { isInternal: true }), scenario('u', { tags: { uiManaged: 'x' } })];
  expect(filterScenarios([...names, ...internal]).map(({ name }) => name)).toEqual(['a', 'b', 'C']);
  const shown = getCurrentScenarioListForCategory(names, { ShowScenarios: ['C', 'gone', 'b'] });
  expect(shown.map(({ id }) => id)).toEqual(['C', 'b']);
});

test('a rule set is off while its whole validity lies in the past', () => {
  const record = scenario('s', { validTo: '2000-01-01T00:00:00.000Z' });
  expect(isActive(record)).toBe(true);
  setActive(record, false);
  expect(record.validTo).toMatch(/^2000-/);
  expect(isActive(record)).toBe(false);
  setActive(record, true);
  expect(record).toEqual(scenario('s'));
});

test('nothing else of a rule changes, whatever others have done meanwhile', async () => {
  const known = scenario('s', { rules: [{ id: 'r' }] });
  const stored = { ...known, name: 'New name' };
  const pause = () => changeStoredScenario('s', (rule) => void (rule.freezeTime = 60));
  store(known);
  getScenarioById.mockResolvedValueOnce(structuredClone(stored));
  await pause();
  expect(putScenario).toHaveBeenCalledExactlyOnceWith({ ...stored, freezeTime: 60 });

  // The app's own record serves where the home doesn't answer.
  getScenarioById.mockRejectedValueOnce({ errorcode: errorCodes.serviceTimeout });
  await pause();
  expect(putScenario).toHaveBeenLastCalledWith({ ...known, freezeTime: 60 });
  expect(entityCache.scenarios.get('s')).toEqual(known);

  getScenarioById.mockRejectedValueOnce({ errorcode: errorCodes.entityNotFound });
  await pause();
  expect(removed).toHaveBeenCalledExactlyOnceWith('s');
  expect(putScenario).toHaveBeenCalledTimes(2);
});

test("of the user's rule sets those go that can be deleted, at the second try too", async () => {
  const ofUser = ['a', 'b', 'c'].map((id) => scenario(id, { tags: { category: '' } }));
  getAllScenarios.mockResolvedValue([...ofUser, scenario('system')]);
  const retry = vi.fn(async () => {});
  deleteScenario.mockResolvedValueOnce(undefined as any);
  deleteScenario.mockRejectedValueOnce({ errorcode: 7, retry });
  deleteScenario.mockRejectedValueOnce({ errorcode: 8 });
  await deleteScenarios();
  expect(deleteScenario.mock.calls).toEqual([['a'], ['b'], ['c']]);
  expect(retry).toHaveBeenCalledExactlyOnceWith(7);
  expect(removed.mock.calls).toEqual([['a'], ['b']]);

  deleteScenario.mockRejectedValue({ errorcode: 7, retry: () => Promise.reject({ errorcode: 9 }) });
  await expect(deleteScenarios()).rejects.toEqual({ errorcode: 9 });
});

test('a change that no event confirms is read anew once', async () => {
  vi.useFakeTimers();
  vi.spyOn(log, 'error').mockImplementation(() => {});
  getScenarioById.mockImplementation(async (id) => {
    if (id === 'gone') throw new Error('gone');
    return scenario(id);
  });
  for (const id of ['a', 'confirmed', 'gone', 'a']) pendingScenarioTracker.addElement(id);
  updatePendingState('confirmed');
  await vi.advanceTimersByTimeAsync(MEDIUM_TIMEOUT);
  expect(changed.mock.calls).toEqual([[scenario('a')]]);
  expect(getScenarioById).toHaveBeenCalledTimes(2);
  expect(entityCache.scenarioData.getObject('PendingScenarios')).toEqual([]);
  expect(vi.getTimerCount()).toBe(0);
});
