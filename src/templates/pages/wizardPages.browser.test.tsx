import type { ComponentType } from 'react';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { errorCodes } from '../../config/errorCodes.ts';
import { replaceLostEvent } from '../../data/events/eventSequencer.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { getStore, resetStores } from '../../data/stores/storeRegistry.ts';
import { postScenario } from '../../data/transport/homeOperations.ts';
import { clearDrawing, draw, drawPage } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { RuleDto } from '../../records/ruleRecords.ts';
import { PositiveFeedbackPage } from '../../ruleEditor/rule/positiveFeedbackPage.tsx';
import { Scenario } from '../../rules/model/scenario.ts';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { languageService } from '../../text/languageService.ts';
import { templateViewHolder } from '../templateViewHolder.ts';
import type { TemplateViewModel } from '../templateViewModel.ts';
import { TemplateWizardController } from '../templateWizardController.ts';
import { AbstractScenarioMetadataPage } from './abstractScenarioMetadataPage.tsx';
import { AbstractScenarioSummaryPage } from './abstractScenarioSummaryPage.tsx';
import { EditAbstractScenarioPage } from './editAbstractScenarioPage.tsx';
import { TemplateDevicePickList } from './templateDevicePickList.tsx';
import { UpdateAbstractScenarioPage } from './updateAbstractScenarioPage.tsx';

// With spy the module keeps its real functions but records their calls; beforeEach then replaces
// postScenario, so that no test sends anything.
vi.mock('../../data/transport/homeOperations.ts', { spy: true });

interface View extends TemplateViewModel {
  rules: RuleDto[];
  getAction(): { notification?: object };
  selectedVariableActuator?: string;
  lamps?: ScenarioDeviceModel[];
}

/**
 * Made anew for each test, because tests change its mode, rules and answers in place. The
 * category, name and validity form a complete answer, so a test has to spoil just the one thing it
 * is about.
 */
const freshView = (): View => ({
  templateId: 'MouldProtection',
  categoryId: 'ClimateId',
  position: 0,
  isInEditMode: false,
  metadata: { name: 'Fresh air', isActive: true, showActive: true },
  isInvalid: vi.fn(() => false),
  // Without a notification the save page does not wait for a state device.
  getAction: () => ({}),
  rules: [],
});

class Controller extends TemplateWizardController<View> {
  /**
   * Builds a new Scenario on each call from the rules the view has at that moment, so a test may
   * set view.rules until the page opens.
   */
  getScenario = () => Object.assign(new Scenario(), { rulesDTO: this.viewModel.rules });
  override getScenarioWithVariableActuator = (id: string) => {
    this.viewModel.selectedVariableActuator = id;
    // Swaps in a rule that can run, as the answers are complete once the state device is known. A
    // test that starts with the idle rule can therefore be saved by this path and not by
    // getScenario alone.
    this.viewModel.rules = [working];
    return this.getScenario();
  };
}

/**
 * Set whenever the edit placeholder is drawn, so it can be called only after the edit page is on
 * screen.
 */
let validate: () => void;
// Vitest lifts this call above the imports, so the factory may run before freshView and Controller
// exist. They are therefore named only inside functions that are called later.
vi.mock('../templateRegistry.ts', () => ({
  getViewFromScenario: (stored?: object) => stored && { ...freshView(), isInEditMode: true },
  // Gives false for 'Unknown', which stands for a template without a controller.
  getControllerCreatorFromTemplateId: (templateId: string) =>
    templateId !== 'Unknown' &&
    ((viewModel: View) =>
      new Controller({
        viewModel,
        templateId: 'MouldProtection',
        title: 'Mold protection',
        numberOfSteps: 4,
        summaryViewPlaceholderControl: () => null,
        editPlaceholderControl: ({ viewModel: shown, validationCallback }) => {
          validate = validationCallback;
          return shown.lamps?.map(({ id, label }: ScenarioDeviceModel) => <p key={id}>{label}</p>);
        },
      })),
}));

const actions = [{ type: 'SetState', target: '/capability/fan' }];
const triggers = [{ type: 'Event', source: '/capability/sensor' }];
/**
 * One rule lacks actions and the next lacks triggers: the two ways in which the save page finds a
 * rule dead.
 */
const idle: RuleDto = { id: 'idle', triggers, actions: [] };
const unstarted: RuleDto = { id: 'unstarted', triggers: [], actions };
const working: RuleDto = { id: 'working', triggers, actions };

storeRegistration();

let view: View;
let goInto: ReturnType<typeof vi.spyOn>;
let giveWayTo: ReturnType<typeof vi.spyOn>;

beforeEach(() => {
  languageService.setLanguage('en');
  resetStores();
  // The mock outlives a test, so earlier calls and one-off answers are dropped before the default
  // answer is set.
  vi.mocked(postScenario).mockReset().mockResolvedValue('');
  goInto = vi.spyOn(NavigationHistoryCache, 'goInto').mockReturnValue();
  giveWayTo = vi.spyOn(NavigationHistoryCache, 'giveWayTo').mockReturnValue();
  view = freshView();
  templateViewHolder.setView(view);
});
afterEach(clearDrawing);

const open = (Page: ComponentType<any>, params: object = {}) =>
  drawPage(<Page params={{ templateId: 'MouldProtection', ...params }} />);
const save = () => open(UpdateAbstractScenarioPage, { operation: 'save' });
/**
 * Looks at the last route alone and polls, since the page may lead on some time after it was
 * opened.
 */
const led = (path: RegExp) => expect.poll(() => goInto.mock.lastCall?.[0]).toMatch(path);

test('a page without its view leads to where its wizard was begun', async () => {
  NavigationHistoryCache.goThrough(
    ['/home', '/browsingByCategory/ClimateId', '/mouldProtectionSelectFan'],
    true,
  );
  view.isInEditMode = true;
  open(AbstractScenarioMetadataPage, { step: '4' });
  await expect.poll(() => giveWayTo.mock.calls).toEqual([['/home']]);
  templateViewHolder.setView({ ...view, templateId: 'HeatingRoom' });
  open(EditAbstractScenarioPage);
  await expect.poll(() => giveWayTo.mock.calls).toEqual([['/home'], ['/home']]);
});

test('a rule that would never start or do nothing keeps all from being sent; a scenario may have none', async () => {
  // The dead rule stands beside a working one, which shows that a single such rule holds back the
  // whole scenario.
  for (const dead of [idle, unstarted]) {
    // Without this the second round could pass on the route that the first one left behind.
    goInto.mockClear();
    view.rules = [working, dead];
    save();
    await led(/^\/positiveFeedback\/error\/\w+\/Incomplete$/);
    expect(postScenario).not.toHaveBeenCalled();
    clearDrawing();
  }
  // With no rules there is none to be found dead, so the scenario is sent.
  view.rules = [];
  save();
  await expect.poll(() => vi.mocked(postScenario).mock.calls.length).toBe(1);
});

test('nothing is saved while the home is being loaded anew', async () => {
  view.rules = [working];
  getStore('restart').setState({ checking: true });
  save();
  // Polling for something absent would succeed at once, so the page first gets time to do it
  // wrongly.
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(postScenario).not.toHaveBeenCalled();
  getStore('restart').setState({ checking: false });
  await expect.poll(() => vi.mocked(postScenario).mock.calls.length).toBe(1);
  // The next load finds the page there.
  getStore('restart').setState({ checking: true });
  // The guard does not fall back once it has seen a loaded home, so the page is not made a second
  // time and the count stays at 1.
  getStore('restart').setState({ checking: false });
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(postScenario).toHaveBeenCalledTimes(1);
});

/** Gives what lets the page come back. */
async function refusedAtRest() {
  // Held open so that the page can be put to rest between the sending and the refusal.
  const sent = Promise.withResolvers<string>();
  vi.mocked(postScenario).mockReturnValue(sent.promise);
  view.rules = [working];
  const rest = save();
  await expect.poll(() => vi.mocked(postScenario).mock.calls.length).toBe(1);
  rest(true);
  sent.reject({ errorcode: errorCodes.invalidInteraction });
  await led(/^\/positiveFeedback\/error\/\w+$/);
  return rest;
}

test('a pause does not save a second time, and the outcome is told after it', async () => {
  const rest = await refusedAtRest();
  rest(false);
  // The page marks itself as begun, so mounting the same instance again starts no second save.
  expect(postScenario).toHaveBeenCalledTimes(1);
});

test('a save that fails while its page rests is told by the outcome alone', async () => {
  await refusedAtRest();
  clearDrawing();
  await new Promise((resolve) => setTimeout(resolve, 20));
  // The outcome route has told of the failure already; a takeover would tell it twice.
  expect(getStore('takeOver').state.takeovers).toEqual([]);
});

test('who has left the page that saves is told when that fails, and led nowhere', async () => {
  const sent = Promise.withResolvers<string>();
  vi.mocked(postScenario).mockReturnValue(sent.promise);
  view.rules = [working];
  save();
  await expect.poll(() => vi.mocked(postScenario).mock.calls.length).toBe(1);
  // The page must be gone before the refusal arrives. In the tests above it was merely at rest,
  // and there the outcome route is right.
  clearDrawing();
  sent.reject({ errorcode: errorCodes.invalidInteraction });
  await expect
    .poll(() => getStore('takeOver').state.takeovers)
    .toEqual([expect.objectContaining({ id: 'ChangeNotMade' })]);
  expect(goInto).not.toHaveBeenCalled();
});

test('a scenario that needs a state device waits for it, and for nothing else', async () => {
  // Sent at once, this rule would end at Incomplete, so reaching Unanswered below proves that the
  // page waited.
  view.rules = [idle];
  view.getAction = () => ({ notification: {} });
  save();
  // A reset carries no id key, and the page ignores it. The next change has the key with the value
  // undefined, which counts as an answer that there is no device.
  getStore('mouldProtection').reset();
  await new Promise((resolve) => setTimeout(resolve, 20));
  expect(goInto).not.toHaveBeenCalled();
  getStore('mouldProtection').setState({ id: undefined });
  await led(/^\/positiveFeedback\/error\/\w+\/Unanswered$/);

  // The failed answer sent nothing, so the page still listens and a later id leads to the save.
  getStore('mouldProtection').setState({ id: 'state' });
  await expect.poll(() => vi.mocked(postScenario).mock.calls.length).toBe(1);
  // The view now holds its state device, so a new page saves straight away although the
  // notification is still there.
  clearDrawing();
  // It is there now.
  save();
  await expect.poll(() => vi.mocked(postScenario).mock.calls.length).toBe(2);
  const ids = vi.mocked(postScenario).mock.calls.map(([{ id }]) => id);
  // Two separately built scenarios carry one id, because templateViewHolder settles it for both.
  expect(new Set(ids).size).toBe(1);
});

test('a step back from a refusal finds the answers, and one from what is saved leads past them', async () => {
  view.rules = [working];
  // Refuses just the first post; later ones get the default answer again.
  vi.mocked(postScenario).mockRejectedValueOnce({ errorcode: errorCodes.invalidInteraction });
  save();
  await led(/^\/positiveFeedback\/error\//);
  clearDrawing();
  open(AbstractScenarioMetadataPage, { step: '4' });
  await expect.element(page.getByLabelText('Name')).toHaveValue('Fresh air');
  expect(giveWayTo).not.toHaveBeenCalled();
  clearDrawing();
  // Reports the record back as the home's event, as a post that merely resolves would leave the
  // scenario unknown to the stores.
  vi.mocked(postScenario).mockImplementation(async (record) => {
    replaceLostEvent({ interactions: [record] });
    return '';
  });
  save();
  await led(/^\/positiveFeedback\/valid\//);
  clearDrawing();
  open(AbstractScenarioMetadataPage, { step: '4' });
  // A successful save clears the held view, so the step page finds none and gives way.
  await expect.poll(() => giveWayTo.mock.calls.length).toBe(1);
});

test('a step back from a discarded scenario leads past its answers', async () => {
  draw(<PositiveFeedbackPage params={{ status: 'error', scenarioId: 'refused' }} />);
  await page.getByRole('button', { name: 'Discard' }).click();
  expect(giveWayTo.mock.calls).toEqual([['/scenarios']]);
  clearDrawing();
  open(AbstractScenarioMetadataPage, { step: '4' });
  // The first call came from Discard itself, the second from the step page that no longer has a
  // view.
  await expect.poll(() => giveWayTo.mock.calls.length).toBe(2);
});

test('the way back from a new scenario passes by the page on which it was mended', async () => {
  NavigationHistoryCache.goThrough(['/home', '/editAbstractScenario/MouldProtection'], true);
  // With no summary in the history, the edit page expects the view of a new scenario, so one in
  // edit mode is turned away.
  view.isInEditMode = true;
  const Page = EditAbstractScenarioPage;
  draw(<Page params={{ templateId: 'MouldProtection' }} />);
  await expect.poll(() => giveWayTo.mock.calls).toEqual([['/home']]);
  clearDrawing();
  const summary = '/summaryViewAbstractScenario/MouldProtection/air';
  // The same view is accepted once a summary lies behind the page.
  NavigationHistoryCache.goThrough([summary, '/editAbstractScenario/MouldProtection'], true);
  draw(<Page params={{ templateId: 'MouldProtection' }} />);
  await expect.element(page.getByRole('button', { name: 'Save' })).toBeVisible();
});

test('a new scenario that was refused is given up with all its steps', async () => {
  const steps = ['/home', '/browsingByCategory/ClimateId', '/mouldProtectionSelectFan'];
  NavigationHistoryCache.goThrough([...steps, '/editAbstractScenario/MouldProtection'], true);
  const goBackTo = vi.spyOn(NavigationHistoryCache, 'goBackTo').mockReturnValue();
  open(EditAbstractScenarioPage);
  await page.getByRole('button', { name: 'Close' }).click();
  await page.getByRole('button', { name: 'OK' }).click();
  // The way out skips the category page and the wizard's steps, not just the last page.
  expect(goBackTo.mock.lastCall).toEqual(['/home']);
  expect(page.getByRole('button', { name: 'Delete' }).elements()).toEqual([]);
});

test('the edit page cannot save what does not fit together, or has no name', async () => {
  open(EditAbstractScenarioPage);
  const button = page.getByRole('button', { name: 'Save' });
  // Waiting for the button also makes sure that validate has been set.
  await expect.element(button).toBeEnabled();
  vi.mocked(view.isInvalid).mockReturnValue(true);
  validate();
  // A second call with the same result must leave the button disabled, not toggle it.
  validate();
  await expect.element(button).toBeDisabled();
  await expect.element(page.getByText('Something is missing in this rule')).toBeVisible();
  vi.mocked(view.isInvalid).mockReturnValue(false);
  validate();
  await expect.element(button).toBeEnabled();
  await page.getByLabelText('Name').fill('');
  await expect.element(button).toBeDisabled();
});

test('devices stand in the answers as they are now, also after a pause', async () => {
  const name = (id: string, label: string) =>
    systemActions.addOrUpdateDevice({ id, type: 'HLL', config: { name: label } } as never);
  const lamps = ['one', 'two', 'three'].map((id) => ({ id, deviceUid: 'HLL', label: id }));
  // The devices must be known to the home before the view names them, since answers whose device
  // is missing are removed.
  for (const { id } of lamps) name(id, id);
  templateViewHolder.setView({ ...view, lamps } as never);
  const rest = open(EditAbstractScenarioPage);
  const shown = () => [...document.querySelectorAll('p')].map(({ textContent }) => textContent).join();
  await expect.poll(shown).toBe('one,two,three');
  name('one', 'Floor lamp');
  systemActions.removeDevice('two');
  await expect.poll(shown).toBe('Floor lamp,three');
  rest(true);
  // Changed while the page rests: it has to catch up on both the new name and the removal when it
  // returns.
  name('one', 'Uplighter');
  systemActions.removeDevice('three');
  rest(false);
  await expect.poll(shown).toBe('Uplighter');
});

test('the summary outlasts the loading of the home, and closes when the scenario is deleted', async () => {
  const goBackTo = vi.spyOn(NavigationHistoryCache, 'goBackTo').mockReturnValue();
  const stored = { id: 'air', name: 'Fresh air', rules: [] };
  systemActions.addInteraction(stored);
  void entityCache.scenarios.clear();
  getStore('restart').setState({ checking: true });
  open(AbstractScenarioSummaryPage, { scenarioId: 'air' });
  // Time enough for the page to close wrongly while the scenario is missing from the emptied
  // cache.
  await new Promise((resolve) => setTimeout(resolve, 150));
  systemActions.addInteraction(stored);
  expect(document.querySelector('h1')).toBeNull();
  expect(goBackTo).not.toHaveBeenCalled();
  getStore('restart').setState({ checking: false });
  await page.getByRole('heading', { name: 'Fresh air' }).findElement();
  systemActions.removeInteraction('air');
  await expect.poll(() => goBackTo.mock.calls.length).toBe(1);
});

test('the summary of a template that the app does not know closes', async () => {
  const goBackTo = vi.spyOn(NavigationHistoryCache, 'goBackTo').mockReturnValue();
  // Spying on a method that is already spied on gives the same spy, so calls from an earlier test
  // are cleared.
  goBackTo.mockClear();
  open(AbstractScenarioSummaryPage, { templateId: 'Unknown', scenarioId: 'air' });
  await expect.poll(() => goBackTo.mock.calls.length).toBe(1);
});

test('a list of devices has a tick, arrows, or says that it is empty', async () => {
  const devices = ['Fan', 'Lamp'].map((label) => ({ id: label, label }));
  const icons = () => document.querySelectorAll('.content_action svg').length;
  const list = (outputIconMode?: string) => (
    <TemplateDevicePickList {...{ devices, outputIconMode }} selectedDevice={devices[0]} />
  );
  const redraw = draw(list());
  // Two rows but one icon, as only the chosen Fan has a tick; an undefined mode falls back to
  // 'Tick'. With arrows both rows have one, hence 2.
  await expect.poll(icons).toBe(1);
  redraw(list('Arrow'));
  await expect.poll(icons).toBe(2);
  redraw(<TemplateDevicePickList devices={[]} />);
  await expect.element(page.getByText('No suitable devices')).toBeVisible();
});
