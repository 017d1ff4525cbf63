/*
 * Drives CurrentScenarioStore through its actions and compares two places: the state that screens
 * read, and the working list in entityCache. The tests hold on to earlier objects to prove that a
 * change goes into a copy, and check which actions also put that copy into the working list. The
 * store and the cache are shared by the tests, so both are emptied after each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { entityCache } from '../../data/storage/entityCache.ts';
import { log } from '../../log/log.ts';
import { BehaviourItem } from './behaviourItem.ts';
import { currentScenarioActions } from './currentScenarioActions.ts';
import { CurrentScenarioStore } from './currentScenarioStore.ts';
import { InteractionValueStore } from './interactionValueStore.ts';
import { Scenario } from './scenario.ts';
import { ScenarioCapabilityType } from './scenarioCapabilityType.ts';
import { ScenarioInteraction } from './scenarioInteraction.ts';
import { ScenarioRule } from './scenarioRule.ts';
import { provideScenarioSources } from './scenarioSources.ts';

vi.mock('../../data/storage/localDatabase.ts');

/**
 * The constructor ties the store to the actions, so the tests call these and not the store's own
 * handlers.
 */
const store = new CurrentScenarioStore();
const working = () => entityCache.scenarioData.scenarios as Scenario[];

function interaction(id: string, type: 'Triggers' | 'Actions', ruleId: string): ScenarioInteraction {
  const made = new ScenarioInteraction(ScenarioCapabilityType.CONDITION, ruleId);
  // The fixed id lets a test name the interaction it deletes. The behaviour has no item, only a
  // type.
  return Object.assign(made, { id, behaviour: new BehaviourItem(undefined, type) });
}

/** One rule with a trigger, an action and a delay. */
function scenario(): { scenario: Scenario; rule: ScenarioRule } {
  const made = new Scenario();
  const rule = new ScenarioRule();
  rule.delayTime = 30;
  rule.addOrUpdateInteraction(interaction('trigger', 'Triggers', rule.id));
  rule.addOrUpdateInteraction(interaction('action', 'Actions', rule.id));
  made.addRule(rule);
  made.freezeTime = 60;
  return { scenario: made, rule };
}

beforeEach(() => {
  // Unknown rules and scenarios are part of the tests, and the store warns about them.
  vi.spyOn(log, 'warn').mockImplementation(() => {});
});
afterEach(() => {
  store.reset();
  entityCache.scenarioData.clear();
});

test('a scenario on show never changes under the screen that holds it', () => {
  const { scenario: given, rule } = scenario();
  currentScenarioActions.updateScenario(given);
  const shown = store.state.scenario!;
  expect(shown).not.toBe(given);
  const forget = vi.spyOn(InteractionValueStore, 'deleteInteraction');

  // Nothing is found to delete, so the store must return before it touches the timers or the
  // fragments: the delay stays 30.
  currentScenarioActions.deleteInteraction(rule.id, 'unknown');
  expect(store.state.scenario!.getRule(rule.id)!.delayTime).toBe(30);
  expect(forget).not.toHaveBeenCalled();

  currentScenarioActions.deleteInteraction(rule.id, 'trigger');
  expect(store.state.scenario!.getRule(rule.id)!.triggers).toEqual([]);
  // The screen's old object still has its trigger, because the deletion worked on a deep copy.
  expect(shown.getRule(rule.id)!.triggers).toHaveLength(1);
  expect(forget).toHaveBeenCalledExactlyOnceWith(rule.id, 'trigger');
});

test('structure changes wait for the next kept change before they reach the working list', () => {
  currentScenarioActions.updateScenario(scenario().scenario);
  // Right after updateScenario the list and the state hold the same object. If addRule changed it
  // in place, this one would show two rules.
  const [first] = working();
  currentScenarioActions.addRule();
  currentScenarioActions.setFreezeTime(5);
  expect(working()).toEqual([first]);
  expect(first!.rules).toHaveLength(1);
  // setEditMode copies the scenario on show, which already has the new rule and the freeze time 5,
  // and puts that copy into the list in place of the entry with the same id.
  currentScenarioActions.setEditMode(true);
  expect(working()).toEqual([store.state.scenario]);
  expect(working()[0]).toMatchObject({ isInEditMode: true, freezeTime: 5, rules: [{}, {}] });
  currentScenarioActions.deleteScenario();
  expect(working()).toEqual([]);
  // Only the working list loses the scenario; the store goes on showing it.
  expect(store.state.scenario).toBeDefined();
});

test('a scenario is taken from the working list, else made from the stored rule, else none is shown', () => {
  const { scenario: stored } = scenario();
  Object.assign(stored, { id: 'stored', name: 'Evening', isInEditMode: true });
  // Asked only when the working list does not have the id.
  provideScenarioSources({ readStoredScenario: (id) => (id === 'stored' ? stored : undefined) });
  currentScenarioActions.setScenario('stored');
  expect(store.state.scenario).toMatchObject({ id: 'stored', name: 'Evening', isInEditMode: false });
  expect(working()).toHaveLength(1);
  currentScenarioActions.updateMetadata({ name: 'Night', isActive: true, showActive: true });
  currentScenarioActions.setScenario('stored');
  // The source would still say "Evening", since the new name went into a copy. "Night" therefore
  // comes from the working list.
  expect(store.state.scenario!.name).toBe('Night');

  // The store checks the rule before it copies anything, so an unknown one leaves the scenario as
  // it was.
  currentScenarioActions.addOrUpdateInteraction('unknown', interaction('x', 'Actions', 'unknown'));
  expect(store.state.scenario!.rules[0]!.interactions).toHaveLength(2);
  currentScenarioActions.setScenario('gone');
  expect(store.state.scenario).toBeUndefined();
  // With no scenario on show a change is dropped, and none is created.
  currentScenarioActions.setEditMode(true);
  expect(store.state.scenario).toBeUndefined();
});
