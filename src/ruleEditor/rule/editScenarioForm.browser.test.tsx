/*
 * Drives the form of a stored rule in a browser, with the requests to the home and the waits for
 * its events under the control of the tests. They cover deleting, saving over somebody else's
 * change, the state of the save button and an answer that comes after the form is gone. A test
 * puts records into the stores, draws the form for the edited scenario and clicks as a user would.
 * The shared set-up clears the drawing and the stores but leaves mocks alone, so a test resets the
 * requests it sets up itself.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { errorCodes } from '../../config/errorCodes.ts';
import { waitForInteractionDeleted } from '../../data/domain/eventWaiters.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { getStore, resetStores } from '../../data/stores/storeRegistry.ts';
import { deleteScenario, getScenarioById, putScenario } from '../../data/transport/homeOperations.ts';
import { clearDrawing, draw, drawPage } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { addNewScenario, getEditedScenario } from '../../rules/model/editorScenarioList.ts';
import '../../rules/scenarioService.ts';
import { furnishSampleHome } from '../../rules/sampleRuleHome.ts';
import {
  createTriggerConditionDTO,
  createTriggerWithNoConditionsDTO,
} from '../../rules/stored/triggerDtoBuilders.ts';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { languageService } from '../../text/languageService.ts';
import { EditScenarioForm } from './editScenarioForm.tsx';

// With `spy: true` the modules keep their real code and merely record calls, so a function that a
// test doesn't mock still runs. Vitest lifts these calls above the imports, which is why the form
// gets the spied functions too.
vi.mock('../../data/domain/eventWaiters.ts', { spy: true });
vi.mock('../../data/transport/homeOperations.ts', { spy: true });

storeRegistration();

// The drawing goes first, so that no form of the test before is on the page while the stores are
// emptied. English has to be set because buttons and messages are found by their English text.
beforeEach(() => {
  clearDrawing();
  resetStores();
  languageService.setLanguage('en');
});

// The request succeeds at once, but the wait for the home's event is held open until the test
// resolves it. That leaves a gap in which the page can pause and come back in the middle of the
// deletion.
test('a pause while a rule is deleted does not bring it back', async () => {
  NavigationHistoryCache.goThrough(['/scenarios', '/editScenario'], true);
  // Replaced by a stub, so that the test stays where it is and can compare the routes asked for.
  const goBackTo = vi.spyOn(NavigationHistoryCache, 'goBackTo').mockReturnValue();
  vi.mocked(deleteScenario).mockReset().mockResolvedValue('');
  const { promise, resolve } = Promise.withResolvers<never>();
  vi.mocked(waitForInteractionDeleted).mockReturnValue(promise);
  const id = addNewScenario();
  const scenario = getEditedScenario(id)!;
  // The new rule is known to the editor alone so far. This puts a record with the same id into the
  // store, as if the home had it.
  systemActions.changeInteraction({ id, name: 'Evening', rules: [] });

  const rest = drawPage(<EditScenarioForm scenario={scenario} />);
  await page.getByRole('button', { name: 'Delete' }).click();
  // Looked up inside the dialog, since the form's own button has the same name.
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  rest(true);
  rest(false);
  await expect.element(page.getByText(/Saving/)).toBeVisible();
  // The home confirms only here. Up to this point the pending text has to stay, although the page
  // has paused and resumed.
  resolve(undefined as never);
  await expect.poll(() => goBackTo.mock.calls).toEqual([['/scenarios']]);
  expect(getEditedScenario(id)).toBeUndefined();
  // A second call would mean that coming back from the pause had started the deletion again.
  expect(deleteScenario).toHaveBeenCalledTimes(1);
});

// The request itself fails, so the form has to leave without any event from the home. The user is
// led back once, a takeover tells what happened, and the rule stays among the edited ones.
test('a rule that could not be deleted is not let go without a word', async () => {
  NavigationHistoryCache.goThrough(['/scenarios', '/editScenario'], true);
  const goBackTo = vi.spyOn(NavigationHistoryCache, 'goBackTo').mockReturnValue();
  vi.mocked(deleteScenario).mockReset().mockRejectedValue({ errorcode: errorCodes.shcInvalidOperation });
  // Never settles: the failure of the request alone must end the deletion.
  vi.mocked(waitForInteractionDeleted).mockReturnValue(new Promise(() => {}));
  const id = addNewScenario();
  systemActions.changeInteraction({ id, name: 'Evening', rules: [] });

  draw(<EditScenarioForm scenario={getEditedScenario(id)!} />);
  await page.getByRole('button', { name: 'Delete' }).click();
  await page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await expect.poll(() => goBackTo.mock.calls).toHaveLength(1);
  expect(getStore('takeOver').state.takeovers).toMatchObject([{ id: 'RuleNotDeleted' }]);
  expect(getEditedScenario(id)).toBeDefined();
});

// One drawn form goes through three cases: the stored rule is renamed, then removed, then differs
// by its validity times alone. The first two stop at a question, and cancelling sends nothing; the
// third is sent without asking.
test('what somebody else has made of the rule meanwhile is not replaced without a question', async () => {
  // The answer never comes, because the test merely counts whether a save was sent.
  vi.mocked(putScenario)
    .mockReset()
    .mockReturnValue(new Promise(() => {}));
  // Looks into the cache anew at each call, so the answer follows what the test has changed or
  // removed by then. A missing entry becomes the error `entityNotFound`.
  vi.mocked(getScenarioById)
    .mockReset()
    .mockImplementation(async (id) => {
      const found = entityCache.scenarios.get(id);
      if (!found) throw { errorcode: errorCodes.entityNotFound };
      return found;
    });
  furnishSampleHome();
  const warm = createTriggerConditionDTO('temperature', 1, 'Greater');
  const rule = {
    id: 'rule',
    triggers: [{ ...createTriggerWithNoConditionsDTO('bath-0'), conditions: [warm] }],
    actions: [{ type: 'SetState', target: '/capability/stove-1' }],
  };
  const stored = { id: 'set', name: 'Evening', rules: [rule], tags: { category: 'LightingId' } };
  systemActions.changeInteraction(stored);
  currentScenarioActions.setScenario('set');
  draw(<EditScenarioForm scenario={getEditedScenario('set')!} />);
  // Without `exact` a name would also match longer labels that contain it.
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).click();

  // The form was opened with "Evening", so "Night" can only come from somebody else.
  systemActions.changeInteraction({ ...stored, name: 'Night' });
  await tap('Save');
  await expect.element(page.getByText(/Somebody has changed this rule/)).toBeVisible();
  await tap('Cancel');
  systemActions.removeInteraction('set');
  await tap('Save');
  await expect.element(page.getByText(/Somebody has deleted it/)).toBeVisible();
  await tap('Cancel');
  // Covers both cancelled saves above, so it has to stand before the third one.
  expect(putScenario).not.toHaveBeenCalled();

  // Only switched, which a save leaves as it is.
  const past = '2000-01-01T00:00:00Z';
  systemActions.changeInteraction({ ...stored, validFrom: past, validTo: past });
  await tap('Save');
  await expect.poll(() => vi.mocked(putScenario).mock.calls.length).toBe(1);
});

// Draws the same scenario twice, first with the value of its trigger and then without it. The save
// button must be enabled in the first case and disabled in the second.
test('a stored ready-made rule can be saved only when each value is chosen', async () => {
  furnishSampleHome();
  const warm = createTriggerConditionDTO('temperature', 1, 'Greater');
  const triggers = [{ ...createTriggerWithNoConditionsDTO('bath-0'), conditions: [warm] }];
  const actions = [{ type: 'Boost', target: '/capability/stove-1' }];
  const tags = { category: 'LightingId' };
  systemActions.changeInteraction({
    id: 'readyMade',
    name: 'Evening',
    rules: [{ id: 'rule', triggers, actions }],
    tags,
  });
  currentScenarioActions.setScenario('readyMade');
  const scenario = getEditedScenario('readyMade')!;
  // Set by hand, because the record above carries a category but no tag of a template.
  scenario.isPredefinedScenario = true;
  const save = page.getByRole('button', { name: 'Save', exact: true });
  draw(<EditScenarioForm scenario={scenario} />);
  await expect.element(save).toBeEnabled();
  clearDrawing();
  // A change made straight on the object passes no store and so redraws nothing. That is why the
  // form is cleared before and drawn anew after it.
  delete scenario.rules[0]!.triggers[0]!.behaviour!.item!.dataValue;
  draw(<EditScenarioForm scenario={scenario} />);
  await expect.element(save).toBeDisabled();
});

// The save of "evening" is still open when its form goes away and "night" becomes the current
// scenario. The late answer must not put "evening" back into the store.
test('the answer to a save that was left changes nothing of the rule that is edited since', async () => {
  furnishSampleHome();
  const action = { type: 'SetState', target: '/capability/stove-1' };
  const rules = [{ id: 'rule', triggers: [createTriggerWithNoConditionsDTO('bath-0')], actions: [action] }];
  const [evening, night] = ['evening', 'night'].map((id) => ({
    id,
    name: id,
    rules,
    tags: { category: 'LightingId' },
  }));
  // The home still has the rule as it was opened, so the save goes on to `putScenario` without a
  // question.
  vi.mocked(getScenarioById).mockReset().mockResolvedValue(evening!);
  const { promise, resolve } = Promise.withResolvers<string>();
  vi.mocked(putScenario).mockReset().mockReturnValue(promise);
  for (const rule of [evening!, night!]) systemActions.changeInteraction(rule);
  currentScenarioActions.setScenario('evening');
  draw(<EditScenarioForm scenario={getEditedScenario('evening')!} />);
  await page.getByRole('button', { name: 'Save', exact: true }).click();
  await expect.poll(() => vi.mocked(putScenario).mock.calls.length).toBe(1);
  clearDrawing();
  currentScenarioActions.setScenario('night');
  resolve('');
  await promise;
  // A timer fires after the promise callbacks that are already queued, so a wrong update would
  // have happened before the expectation looks.
  await new Promise((settled) => setTimeout(settled));
  expect(getStore('currentScenario').state.scenario!.id).toBe('night');
});
