/*
 * Checks how rule sets are found by device, listed, switched on and off, and deleted. The calls to
 * the home are mocks that each test answers, while the entity cache and the action sets are the
 * real ones. Two listeners on the action sets record which rule sets the app drops and which
 * notices the user gets. Switching is tested in full: read from the home, change, send, and wait
 * for the confirming event.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { staticConfig } from '../../config/staticConfig.ts';
import type { EquationPart, InteractionDto, RuleDto } from '../../records/ruleRecords.ts';
import { processMessage } from '../events/eventSequencer.ts';
import { entityCache } from '../storage/entityCache.ts';
import { listenTo } from '../stores/actionSet.ts';
import { actions, systemActions } from '../stores/actionSets.ts';
import * as homeOperations from '../transport/homeOperations.ts';
import { filterScenarios, isActive, setActive } from './scenarioDtoHelpers.ts';
import { getCurrentScenarioListForCategory } from './scenarioLookups.ts';
import { deleteScenarios, getScenariosByCapabilityId, getScenariosByDeviceId } from './scenarioQueries.ts';
import { findSwitching, switchScenario } from './scenarioSwitching.ts';

vi.mock('../storage/localDatabase.ts');
// Without `spy`, each operation gives undefined until a test sets an answer.
vi.mock('../transport/homeOperations.ts');

const { errorCodes } = staticConfig;
const { deleteScenario, getAllScenarios, getScenarioById, putScenario } = vi.mocked(homeOperations);

const removed = vi.fn();
const told = vi.fn();
// Registered once for all tests, so the recorded calls have to be emptied before each one.
listenTo({ onRemoveInteraction: removed }, systemActions);
listenTo({ onNewTakeOver: told }, actions);

const scenario = (id: string, more: Partial<InteractionDto> = {}): InteractionDto => ({
  id,
  name: id,
  rules: [],
  ...more,
});
const store = (...scenarios: InteractionDto[]) => entityCache.scenarios.setWith(scenarios, ({ id }) => id);

const constant = (value: unknown): EquationPart => ({ type: 'Constant', value });
/**
 * The expression with which a rule reads a state: the link sits two levels deep, inside a
 * constant, and the search has to get there.
 */
const stateOf = (link: string): EquationPart => ({
  type: 'GetEntityStateProperty',
  params: { entityId: constant(link), targetPropertyName: constant('isOpen') },
});

beforeEach(() => {
  // Also drops answers that were queued but not used, so they can't leak into the next test.
  vi.resetAllMocks();
  // Device 'window' has the capability 'opening'. As the two ids differ, a search by device only
  // succeeds if it goes through the capability.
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

// Each row puts the link in another place of a rule. The last two must not match: a device link
// ending in the same id, and conditions without operands, which must not make the search throw
// either.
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
  // The rule in front has no triggers, constraints or actions; the search has to get past it.
  const found = scenario('found', { rules: [{ id: 'empty' }, { id: 'rule', ...rule }] });
  store(found, scenario('other'));
  expect(getScenariosByDeviceId('window')).toEqual(uses ? [found] : []);
  expect(getScenariosByCapabilityId('opening')).toEqual(uses ? [found] : []);
  // The same rule set, now marked as internal: with `true` as second argument it is left out.
  entityCache.scenarios.define(found.id, { ...found, tags: { uiManaged: 'yes' } });
  expect(getScenariosByDeviceId('window', true)).toEqual([]);
});

test('lists leave out internal rule sets, and sort without regard to case', () => {
  const names = ['b', 'C', 'a'].map((name) => scenario(name));
  const internal = [scenario('i', { isInternal: true }), scenario('u', { tags: { uiManaged: 'x' } })];
  // Compared by character code, 'C' would come before 'a'.
  expect(filterScenarios([...names, ...internal]).map(({ name }) => name)).toEqual(['a', 'b', 'C']);
  const shown = getCurrentScenarioListForCategory(names, { ShowScenarios: ['C', 'gone', 'b'] });
  expect(shown.map(({ id }) => id)).toEqual(['C', 'b']);
});

test('a rule set is off while its whole validity lies in the past', () => {
  // An end in the past without a start does not switch a rule set off; both have to be there.
  const record = scenario('s', { validTo: '2000-01-01T00:00:00.000Z' });
  expect(isActive(record)).toBe(true);
  setActive(record, false);
  expect(record.validTo).toMatch(/^2000-/);
  expect(isActive(record)).toBe(false);
  // Switching on removes both ends, including the one that the record had at first.
  setActive(record, true);
  expect(record).toEqual(scenario('s'));
});

/**
 * Plays the home's part after a change: the store gets the new record, then the event reaches
 * those who wait for it.
 */
const confirm = (interaction: InteractionDto) => {
  systemActions.changeInteraction(interaction);
  processMessage({ type: 'ConfigurationChanged', data: { interactions: [interaction] } });
};

test('the switch changes nothing else of a rule, whatever others have done meanwhile', async () => {
  const known = scenario('s', { rules: [{ id: 'r' }] });
  store(known);
  // The home already has a newer name than the cache. What is sent must build on the home's
  // record, or the switch would undo the renaming.
  const stored = { ...known, name: 'New name' };
  getScenarioById.mockResolvedValue(stored);
  putScenario.mockResolvedValue('');
  // Not awaited, as it stays open until the confirmation below; meanwhile `findSwitching` gives
  // this very promise.
  const switching = switchScenario('s', false);
  expect(findSwitching('s')).toBe(switching);
  // The record is sent only after it has been read from the home, so the test polls for the call
  // before confirming.
  await expect.poll(() => putScenario.mock.calls).toHaveLength(1);
  const [sent] = putScenario.mock.lastCall!;
  expect(sent).toMatchObject(stored);
  expect(isActive(sent)).toBe(false);
  confirm(sent);
  await switching;
  expect(findSwitching('s')).toBeUndefined();
  expect(told).not.toHaveBeenCalled();
});

// The error code decides the notice, and exactly one is given.
test.each([
  ['the home refuses it', errorCodes.invalidInteraction, 'RuleNotSwitched'],
  ['the user may no longer configure the home', errorCodes.accessNotAllowed, 'ConfigureRightMissing'],
])(
  'a switch that goes back says so, also to those who have left the page: %s',
  async (_, errorcode, notice) => {
    store(scenario('s'));
    getScenarioById.mockResolvedValue(scenario('s'));
    putScenario.mockRejectedValue({ errorcode });
    await switchScenario('s', false);
    expect(told.mock.calls).toEqual([[notice]]);
  },
);

// Here the read already fails, as the home no longer knows the rule. It leaves the app without a
// notice, since nothing is left to switch.
test('a rule that somebody has deleted goes when it is switched', async () => {
  store(scenario('s'));
  getScenarioById.mockRejectedValue({ errorcode: errorCodes.entityNotFound });
  await switchScenario('s', false);
  expect(removed).toHaveBeenCalledExactlyOnceWith('s');
  expect(told).not.toHaveBeenCalled();
});

test("of the user's rule sets those go that can be deleted, at the second try too", async () => {
  // These three carry a category tag; 'system' has no tags and must not be deleted.
  const ofUser = ['a', 'b', 'c'].map((id) => scenario(id, { tags: { category: '' } }));
  getAllScenarios.mockResolvedValue([...ofUser, scenario('system')]);
  const retry = vi.fn(async () => {});
  // Three outcomes in order: 'a' goes at once, 'b' fails with 7 but goes when its `retry` is
  // called with that code, 'c' fails without a `retry` and stays. The call as a whole still
  // succeeds.
  deleteScenario.mockResolvedValueOnce(undefined as any);
  deleteScenario.mockRejectedValueOnce({ errorcode: 7, retry });
  deleteScenario.mockRejectedValueOnce({ errorcode: 8 });
  await deleteScenarios();
  expect(deleteScenario.mock.calls).toEqual([['a'], ['b'], ['c']]);
  expect(retry).toHaveBeenCalledExactlyOnceWith(7);
  expect(removed.mock.calls).toEqual([['a'], ['b']]);

  // Now the second try fails as well, and its error, 9 instead of the first 7, is what the caller
  // gets.
  deleteScenario.mockRejectedValue({ errorcode: 7, retry: () => Promise.reject({ errorcode: 9 }) });
  await expect(deleteScenarios()).rejects.toEqual({ errorcode: 9 });
});
