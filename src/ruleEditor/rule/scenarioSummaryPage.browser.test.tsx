/*
 * Draws the summary page in a real browser against real stores and a spied transport, and checks
 * what it shows as records, devices, plug-ins and rights change under it. Before each test the
 * stores are reset and the stored scenario 'evening' is drawn; a test that needs another start
 * clears that drawing, prepares its data and draws again. The order matters, since the page looks
 * up its stored record when it is constructed. Changes are then sent through systemActions or the
 * stores, and the assertions wait until the page has followed.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { errorCodes } from '../../config/errorCodes.ts';
import { staticConfig } from '../../config/staticConfig.ts';
import { getDeviceCapabilityArray } from '../../data/domain/capabilityHelpers.ts';
import { processMessage } from '../../data/events/eventSequencer.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { getStore, resetStores } from '../../data/stores/storeRegistry.ts';
import { getScenarioById, putScenario } from '../../data/transport/homeOperations.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { addNewPredefinedScenario, getEditedScenario } from '../../rules/model/editorScenarioList.ts';
import { Scenario } from '../../rules/model/scenario.ts';
import { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import { furnishSampleHome, remote } from '../../rules/sampleRuleHome.ts';
import { createConstraintConditionDTO } from '../../rules/stored/constraintDtoBuilders.ts';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { languageService } from '../../text/languageService.ts';
import { ScenarioSummaryPage } from './scenarioSummaryPage.tsx';

// With spy set, the module keeps its real functions and wraps them. The two calls that these tests
// rely on get their answers in beforeEach.
vi.mock('../../data/transport/homeOperations.ts', { spy: true });

const { TEMPLATE_ID, TEMPLATE_RULE_ID } = staticConfig.generalStatic;

// Runs once on loading, ahead of the first beforeEach, which already resets and reads the stores.
storeRegistration();

/**
 * The empty lists make a rule that lacks everything. The foreign tags, here and on the scenario,
 * let the switch test prove that a save hands back what the app itself did not write.
 */
const rule = { id: 'part', triggers: [], constraints: [], actions: [], tags: { foreign: 'kept' } };
const stored = { id: 'evening', name: 'Evening', tags: { foreign: 'kept' }, rules: [rule] } as InteractionDto;

beforeEach(async () => {
  languageService.setLanguage('en');
  resetStores();
  getStore('user').setState({ owner: true });
  entityCache.scenarioData.clear();
  // Has to come before the drawing: a page that finds no record at construction treats the
  // scenario as one that was never saved.
  systemActions.changeInteraction(stored);
  vi.mocked(putScenario).mockReset().mockResolvedValue('');
  vi.mocked(getScenarioById).mockReset().mockResolvedValue(stored);
  draw(<ScenarioSummaryPage params={{ scenarioId: 'evening' }} />);
  // The page loads its scenario in a deferred call after mounting, so without this wait a test
  // could start on the loading animation.
  await expect.element(page.getByRole('heading', { name: 'Evening' })).toBeVisible();
});
afterEach(clearDrawing);

const isOn = (checked: boolean) => expect.element(page.getByRole('switch', { checked })).toBeVisible();

test('what a rule still lacks is told under its headings', () => {
  // Triggers, constraints and actions are all empty, yet the text stands twice. Missing conditions
  // are not reported: the test further down that has two constraints also counts two.
  expect(page.getByText('Nothing yet').elements()).toHaveLength(2);
});

test('a template says at its top that something is still to be chosen', async () => {
  clearDrawing();
  // A rule without interactions is not valid, which both brings up the notice and disables the
  // button. The scenario is not among the stored ones, so it counts as open without edit mode.
  const scenario = Object.assign(new Scenario(), { isPredefinedScenario: true, rules: [new ScenarioRule()] });
  draw(<ScenarioSummaryPage params={{ scenarioId: addNewPredefinedScenario(scenario) }} />);
  await expect.element(page.getByText('Something is missing in this rule')).toBeVisible();
  await expect.element(page.getByRole('button', { name: 'Continue' })).toBeDisabled();
});

test('whoever has switched off the delay of a template can add one again', async () => {
  clearDrawing();
  // The template's step has a delay of 60, while the rule drawn below has none. That difference is
  // what the button is offered for.
  const Rules = [{ Description: 'One', Steps: [{ Delay: { Time: 60 } }] }];
  entityCache.predefinedScenarios.set([{ ScenarioId: 'Bath', Rules }] as unknown as ScenarioTemplate[]);
  const undelayed = new ScenarioRule();
  // The tag holds the Description of the template's rule, and the scenario's tag holds its
  // ScenarioId. Both have to match the template above for the two to be brought together.
  undelayed.addTag({ [TEMPLATE_RULE_ID]: 'One' });
  const scenario = Object.assign(new Scenario(), { isPredefinedScenario: true, rules: [undelayed] });
  scenario.addTag({ [TEMPLATE_ID]: 'Bath' });
  draw(<ScenarioSummaryPage params={{ scenarioId: addNewPredefinedScenario(scenario) }} />);
  await expect.element(page.getByRole('button', { name: 'Add a delay' })).toBeVisible();
});

test('a template has its service as soon as that is installed, also while it stands open', async () => {
  clearDrawing();
  furnishSampleHome();
  const lock = { Id: 't', PlugInGroup: { GroupId: 'service', ReadOnly: true }, Actions: { Lock: {} } };
  const template = {
    ScenarioId: 'Lock',
    localization: { en: { Then: '{t|[a service:^serviceName:the service]} locks the door' } },
    PlugInGroups: { service: { Filter: [remote], AutoSelect: {} } },
    Rules: [{ Description: 'One', Steps: [{ HyperLinkedThen: 'Then', Then: [lock] }] }],
  };
  entityCache.predefinedScenarios.set([template] as unknown as ScenarioTemplate[]);
  // The device and its capabilities are read before they are removed, because the same records are
  // put back later while the page stands open.
  const service = entityCache.devices.get('remote')!;
  const capabilities = getDeviceCapabilityArray('remote');
  systemActions.removeDevice('remote');
  systemActions.removeCapabilities(capabilities.map(({ capabilityId }) => capabilityId));
  const scenario = Object.assign(new Scenario(), { isPredefinedScenario: true });
  scenario.addTag({ [TEMPLATE_ID]: 'Lock' });
  draw(<ScenarioSummaryPage params={{ scenarioId: addNewPredefinedScenario(scenario) }} />);
  await expect.element(page.getByText('a service')).toBeVisible();
  systemActions.addOrUpdateDevice(service);
  capabilities.forEach(systemActions.changeCapability);
  await expect.element(page.getByText('the service')).toBeVisible();
});

test('a plug-in that comes late knows the rule that stands open', async () => {
  clearDrawing();
  furnishSampleHome();
  const plugins = [...entityCache.plugins.all()];
  // Emptied before the page is drawn, so that the constraint is first read without a plug-in that
  // knows it.
  entityCache.plugins.set([]);
  const warm = { stateName: 'temperature', capabilityId: 'bath-0', operator: 'Greater', value: 21 };
  const constraints = [createConstraintConditionDTO(warm)];
  systemActions.changeInteraction({ ...stored, id: 'bath', rules: [{ ...rule, constraints }] });
  draw(<ScenarioSummaryPage params={{ scenarioId: 'bath' }} />);
  await expect.element(page.getByText('Something this app does not know')).toBeVisible();
  // The cache is filled before the actions run, so that a page which loads again because of them
  // finds the plug-ins. The page does so only for a stored scenario that is not in edit mode.
  entityCache.plugins.set(plugins);
  systemActions.pluginsInstalled();
  systemActions.refreshProducts();
  await expect.element(page.getByText('Warm', { exact: true })).toBeVisible();
});

test('a template rule shows what another app has added, also a condition whose device is gone', async () => {
  clearDrawing();
  furnishSampleHome();
  const template = { ScenarioId: 'Bath', Rules: [{ Description: 'One', Steps: [{}] }] };
  entityCache.predefinedScenarios.set([template] as unknown as ScenarioTemplate[]);
  // No device of the sample home has this capability, whereas 'bath-0' in the next constraint
  // belongs to one. One condition thus stays unknown and the other gets its text.
  const gone = createConstraintConditionDTO({ stateName: 'open', capabilityId: 'gone' });
  const warm = { stateName: 'temperature', capabilityId: 'bath-0', operator: 'Greater', value: 21 };
  const constraints = [gone, createConstraintConditionDTO(warm)];
  const tags = { [TEMPLATE_ID]: 'Bath' };
  systemActions.changeInteraction({ ...stored, id: 'bath', tags, rules: [{ ...rule, constraints }] });
  draw(<ScenarioSummaryPage params={{ scenarioId: 'bath' }} />);
  // A locator is looked up anew at each use, so this one also serves after the deletion and on the
  // second drawing.
  const condition = page.getByText('Something this app does not know', { exact: true });
  await expect.element(condition.first()).toBeVisible();
  await expect.element(page.getByText('Warm', { exact: true })).toBeVisible();
  // Neither trigger nor action.
  expect(page.getByText('Nothing yet').elements()).toHaveLength(2);
  await page.getByRole('button', { name: 'Edit' }).click();
  await page.getByRole('button', { name: 'Delete: Something this app does not know' }).click();
  await expect.element(condition).not.toBeInTheDocument();
  // Back from a page that nothing was changed on.
  clearDrawing();
  // The deletion lives in the edited copy and was not saved. It outlasts the new drawing because
  // loading keeps the copy of a template scenario in edit mode as long as the user may write
  // rules.
  draw(<ScenarioSummaryPage params={{ scenarioId: 'bath' }} />);
  await expect.element(page.getByText('Warm', { exact: true })).toBeVisible();
  expect(condition.elements()).toEqual([]);
});

test('the switch changes nothing but the validity', async () => {
  await page.getByRole('switch').click();
  await expect.poll(() => vi.mocked(putScenario).mock.calls).toHaveLength(1);
  const [record] = vi.mocked(putScenario).mock.lastCall!;
  // The stored fields, foreign tags included, have to come back unchanged. Switching adds just the
  // two ends of the validity, whose values depend on the clock and are checked by type.
  expect(record).toMatchObject({ ...stored, validFrom: expect.any(String), validTo: expect.any(String) });
  // No switch is offered while the change is under way. It returns, switched off, after the new
  // record is in the store and the message has been processed.
  expect(page.getByRole('switch').elements()).toEqual([]);
  systemActions.changeInteraction(record);
  processMessage({ type: 'ConfigurationChanged', data: { interactions: [record] } });
  await isOn(false);
});

test('a switch that was refused goes back', async () => {
  // Held open by hand, so that the page can be left and drawn again before the answer comes.
  const refused = Promise.withResolvers<string>();
  vi.mocked(putScenario).mockReturnValue(refused.promise);
  await page.getByRole('switch').click();
  await expect.poll(() => vi.mocked(putScenario).mock.calls).toHaveLength(1);
  // Whoever comes back finds it on its way.
  clearDrawing();
  // The new page was not there for the tap, yet shows the progress: the pending change is not kept
  // in the page that started it.
  draw(<ScenarioSummaryPage params={{ scenarioId: 'evening' }} />);
  await expect.element(page.getByRole('progressbar')).toBeVisible();
  refused.reject({ errorcode: errorCodes.invalidInteraction });
  await isOn(true);
});

test('an edit that was given up is gone, and the page follows the stored rule', async () => {
  clearDrawing();
  // Done while no page is drawn, as if it came from another page. The scenario is not a template,
  // so loading drops the edited copy and 'Half an edit' does not appear.
  currentScenarioActions.setEditMode(true);
  currentScenarioActions.updateMetadata({ name: 'Half an edit', isActive: true, showActive: true });
  draw(<ScenarioSummaryPage params={{ scenarioId: 'evening' }} />);
  await expect.element(page.getByRole('heading', { name: 'Evening' })).toBeVisible();

  systemActions.changeInteraction({ ...stored, name: 'Night' });
  await expect.element(page.getByRole('heading', { name: 'Night' })).toBeVisible();

  // Replaced by a stub, so that the test sees the call without a real move through the history.
  const goBackTo = vi.spyOn(NavigationHistoryCache, 'goBackTo').mockReturnValue();
  systemActions.removeInteraction('evening');
  await expect.poll(() => goBackTo).toHaveBeenCalled();
});

test('an edit ends when the owner takes the right to write rules', async () => {
  // The form with the Save button is drawn on this page for a template scenario in edit mode, so
  // the edited copy is turned into one here.
  getEditedScenario('evening')!.isPredefinedScenario = true;
  currentScenarioActions.setEditMode(true);
  const save = page.getByRole('button', { name: 'Save' });
  await expect.element(save).toBeVisible();
  // Both values count: the page gives up the edit when the right to write is lost and the user has
  // at least one relationship. Loading then drops the copy, and the stored scenario is shown
  // again.
  getStore('user').setState({ owner: false, relationships: [{}] });
  await expect.element(save).not.toBeInTheDocument();
  await expect.element(page.getByRole('heading', { name: 'Evening' })).toBeVisible();
});
