/*
 * Checks the editor's list of scenarios: how new ones join and leave it, which route opens one for
 * editing, and how interactions with a common syncId pass on their devices. Scenarios are added
 * first and then looked up by the id that adding returns. The list outlives a single test, so it
 * is cleared before each.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { BehaviourItem } from './behaviourItem.ts';
import {
  addNewPredefinedScenario,
  addNewScenario,
  clearScenarios,
  dropEditedScenario,
  getMappingIds,
  getEditedScenario,
  getScenarioEditRoute,
  syncInteractionsDevices,
} from './editorScenarioList.ts';
import { Scenario } from './scenario.ts';
import { ScenarioInteraction } from './scenarioInteraction.ts';
import { ScenarioRule } from './scenarioRule.ts';

vi.mock('../../data/storage/localDatabase.ts');

beforeEach(clearScenarios);

test('new scenarios join the list, each with what its kind begins with', () => {
  const custom = getEditedScenario(addNewScenario())!;
  const readyMade = getEditedScenario(addNewPredefinedScenario(undefined, true, 'Light'))!;
  expect(custom).toMatchObject({
    isPredefinedScenario: false,
    isActive: true,
    showActive: true,
    rules: [{}],
  });
  expect(readyMade).toMatchObject({
    isPredefinedScenario: true,
    name: 'Light',
    showActive: false,
    rules: [],
  });
  expect(getEditedScenario(undefined)).toBeUndefined();
  // The custom scenario is not in edit mode, so it gets the route for a new one; edit mode alone
  // makes the difference here.
  expect([custom, Object.assign(new Scenario(), { isInEditMode: true })].map(getScenarioEditRoute)).toEqual([
    '/newScenario',
    '/editScenario',
  ]);
  readyMade.isInEditMode = true;
  const summary = `/scenarioSummaryView/${readyMade.id}`;
  expect(getScenarioEditRoute(readyMade)).toBe(summary);
  // The summary was visited with more path parts and is now one step back in the history. That
  // full entry must win over the bare summary route.
  NavigationHistoryCache.items = [`${summary}/LightingId/2`, '/addDelay/1'];
  NavigationHistoryCache.currentIndex = 1;
  expect(getScenarioEditRoute(readyMade)).toBe(`${summary}/LightingId/2`);
  // The second drop finds nothing left to remove and says so with false.
  expect([custom.id, custom.id].map(dropEditedScenario)).toEqual([true, false]);
});

test('interactions that share their devices take them over', () => {
  const [rule, other] = [new ScenarioRule(), new ScenarioRule()];
  const interaction = (of: ScenarioRule, syncId?: string) => {
    const made = new ScenarioInteraction(1, of.id);
    const item = { id: `of ${syncId}`, dataValue: { lamp: { value: 1 } } };
    // storedParts begins as an object, so that the test can tell an interaction whose parts were
    // reset from one left alone.
    Object.assign(made, { syncId, storedParts: {}, behaviour: new BehaviourItem(item, 'Triggers') });
    of.addInteraction(made);
    return made;
  };
  const [changed, same, unrelated] = [interaction(rule, 's'), interaction(other, 's'), interaction(other)];
  const scenario = new Scenario();
  scenario.addRules([rule, other]);
  const devices = [{ id: 'plug', label: 'Plug', deviceUid: 'P' }];

  // The interaction that is named by its id is not in the result, only the others with its syncId,
  // even from another rule.
  expect(syncInteractionsDevices(scenario, changed.id, 's', devices)).toEqual([same]);
  expect(same).toMatchObject({ devices, storedParts: undefined });
  expect(unrelated).toMatchObject({ devices: [], storedParts: {} });
  // There is one inner list for each rule, in the order of the rules, and it is empty where a rule
  // has no such behaviour. "of undefined" is the interaction made without a syncId.
  expect(getMappingIds(scenario)).toEqual({
    trigger: [['of s'], ['of s', 'of undefined']],
    conditions: [[], []],
    actions: [[], []],
  });
});
