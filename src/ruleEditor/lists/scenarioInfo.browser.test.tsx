/*
 * Draws the rows and lists in a real browser against the registered stores, with the start of a
 * scenario and the navigation replaced by mocks. The tests press what a user would press, then
 * check the mocks, the texts on the page and the number of notices. Stores outlive a single test,
 * so some tests put back what they changed.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { triggerScenario } from '../../data/domain/scenarioQueries.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { actions, systemActions } from '../../data/stores/actionSets.ts';
import { getStore } from '../../data/stores/storeRegistry.ts';
import { clearDrawing, draw } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { CategoryRecord } from '../../records/categoryRecord.ts';
import type { InteractionDto, RuleDto } from '../../records/ruleRecords.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { languageService } from '../../text/languageService.ts';
import { CapabilityScenarioSummary } from './capabilityScenarioSummary.tsx';
import { ScenarioCategoryList } from './scenarioCategoryList.tsx';
import { ScenarioInfo } from './scenarioInfo.tsx';

// With spy the module keeps its real functions and records their calls; the answers of
// triggerScenario are then set before each test.
vi.mock('../../data/domain/scenarioQueries.ts', { spy: true });

// Runs once for the whole file, before a test draws anything or asks for a store.
storeRegistration();

/**
 * The tag is what lets it be started by hand, and the one empty action is enough for it to count
 * as complete. The tests below take away one or the other.
 */
const byHand = { id: 'r', tags: { RunFromUi: 'true' }, actions: [{}] } as unknown as RuleDto;
/**
 * Gives a new object at each call, but the default rule in it is shared: vary it by spreading, not
 * by changing it in place.
 */
const scenario = (more: Partial<InteractionDto> = {}): InteractionDto => ({
  id: 's',
  name: 'Film night',
  rules: [byHand],
  ...more,
});
const goTo = vi.fn();

beforeEach(() => {
  languageService.setLanguage('en');
  // The reset also drops one-time answers that an earlier test left unused, so the default answer
  // has to be set after it.
  vi.mocked(triggerScenario)
    .mockReset()
    .mockResolvedValue(undefined as never);
  goTo.mockReset();
  vi.spyOn(NavigationHistoryCache, 'goTo').mockImplementation(goTo);
});
afterEach(clearDrawing);

/**
 * A locator searches anew at each use, so this one serves all tests. The name matches because the
 * button's hidden text ends in the scenario's name.
 */
const play = page.getByRole('button', { name: /Film night/ });

test('the button runs it and opens nothing; the rest of the row opens it', async () => {
  draw(<ScenarioInfo scenario={scenario()} />);
  await play.click();
  expect(triggerScenario).toHaveBeenCalledOnce();
  // Holds because the button stops its click from reaching the row around it.
  expect(goTo).not.toHaveBeenCalled();
  await page.getByText('Film night', { exact: true }).click();
  await expect.poll(() => goTo.mock.calls).toEqual([['/scenarioSummaryView/s']]);
});

test('a double tap runs it once, a later tap once more', async () => {
  // Stays pending until the test settles it, so the second click of the double tap falls into a
  // run that is still open.
  const begun = Promise.withResolvers<never>();
  vi.mocked(triggerScenario).mockReturnValueOnce(begun.promise);
  draw(<ScenarioInfo scenario={scenario()} />);
  await play.dblClick();
  expect(triggerScenario).toHaveBeenCalledOnce();
  begun.resolve(undefined as never);
  // The run ends only after the highlight time; a click before that would be swallowed like the
  // second one.
  await expect.element(play).not.toHaveClass('triggered');
  await play.click();
  expect(triggerScenario).toHaveBeenCalledTimes(2);
  expect(goTo).not.toHaveBeenCalled();
});

test('a start that the home refuses is told, until the next try', async () => {
  // Applies to the first start only; the second click gets the default answer again.
  vi.mocked(triggerScenario).mockRejectedValueOnce({ errorcode: 1 });
  draw(<ScenarioInfo scenario={scenario()} />);
  await play.click();
  const notice = page.getByText('The rule was not started. Please try again.');
  await expect.element(notice).toBeVisible();
  // A refusal ends the run at once, without waiting for the rest of the highlight.
  await expect.element(play).not.toHaveClass('triggered');
  await play.click();
  // The new run clears the old answer as its first step, before the home has said anything.
  await expect.element(notice).not.toBeInTheDocument();
  // The word stands there only while the highlight lasts, because the end of the run clears the
  // answer.
  await expect.element(page.getByRole('status')).toHaveTextContent('Started');
});

test('a start that fails is told by a notice once the list has been left', async () => {
  const begun = Promise.withResolvers<never>();
  vi.mocked(triggerScenario).mockReturnValueOnce(begun.promise);
  draw(<ScenarioInfo scenario={scenario()} />);
  await play.click();
  // The row has to be gone before the refusal comes, or it would show the notice itself.
  clearDrawing();
  begun.reject({ errorcode: 1 });
  await expect
    .poll(() => getStore('takeOver').state.takeovers)
    .toEqual([expect.objectContaining({ id: 'RuleNotStarted' })]);
  // The store keeps the notice after the test, so it is emptied here.
  getStore('takeOver').reset();
});

test('the page of a rule is found by its id as it is', async () => {
  draw(<ScenarioInfo scenario={scenario({ id: '%2e%2e' })} />);
  await page.getByText('Film night', { exact: true }).click();
  // The percent sign itself is encoded as %25, so '%2e%2e' becomes '%252e%252e'. Put in unencoded,
  // the id could be read as '..' and lead to another path.
  await expect.poll(() => goTo.mock.calls).toEqual([['/scenarioSummaryView/%252e%252e']]);
});

test('an open list of the rules that use a device follows what others do to them', async () => {
  // The target names the capability that the list is asked about; without it the rule would not be
  // found.
  const uses = [{ ...byHand, actions: [{ type: 'SetState', target: '/capability/lamp' }] }];
  systemActions.changeInteraction(scenario({ rules: uses }));
  draw(<CapabilityScenarioSummary capabilityId="lamp" />);
  const rule = (name: string) => page.getByText(name, { exact: true });
  await expect.element(rule('Film night')).toBeVisible();
  systemActions.changeInteraction(scenario({ rules: uses, name: 'Cinema' }));
  await expect.element(rule('Cinema')).toBeVisible();
  // Changes reach the open list through the store; nothing is redrawn by hand in this test.
  systemActions.removeInteraction('s');
  await expect.element(rule('Cinema')).not.toBeInTheDocument();
});

// The columns are the end of the title, what differs from the default scenario, whether one notice
// is expected, and the text at the side of the row.
test.each<[string, Partial<InteractionDto>, boolean, string]>([
  ['without actions says so', { rules: [{ ...byHand, actions: [] }] }, true, ''],
  [
    'that is off says so',
    { validFrom: '2020-01-01T00:00:00Z', validTo: '2020-01-02T00:00:00Z' },
    false,
    'Off',
  ],
  [
    'that starts by itself',
    { rules: [{ ...byHand, tags: {}, triggers: [{}] } as unknown as RuleDto] },
    false,
    '',
  ],
])('one %s and cannot be run from here', async (_, more, isBroken, state) => {
  draw(<ScenarioInfo scenario={scenario(more)} />);
  await expect.element(page.getByText('Film night', { exact: true })).toBeVisible();
  // This looks once and does not wait, so the row has to be visible first; otherwise an empty page
  // would pass too.
  expect(play.elements()).toEqual([]);
  expect(document.querySelectorAll('.notification')).toHaveLength(isBroken ? 1 : 0);
  expect(document.querySelector('.content_action')!.textContent).toBe(state);
});

test('a rule says so when a device that it needs is gone, unless the home is being loaded', async () => {
  // A rule started by hand with one action per id: act('lamp', 'gone') acts on two devices.
  const act = (...ids: string[]) => ({
    ...byHand,
    actions: ids.map((id) => ({ type: 'SetState', target: `/capability/${id}` })),
  });
  // The action always targets the lamp, so that only the triggers decide whether the rule still
  // works.
  const startedBy = (...ids: string[]) => ({
    ...act('lamp'),
    triggers: ids.map((id) => ({ type: 'Event', source: `/capability/${id}` })),
  });
  // The lamp is the one device added here; 'gone' is never added and so counts as lost.
  systemActions.addOrUpdateDevice({ id: 'lamp', capabilities: ['/capability/lamp'], config: {} } as never);
  // A question for the state of the lost device, used below as a condition and as the value of an
  // action.
  const asks = {
    type: 'GetEntityStateProperty',
    params: { entityId: { type: 'Constant', value: '/capability/gone' } },
  };
  const condition = { type: 'Equal', params: { leftOp: asks } };
  const [trigger] = startedBy('lamp').triggers;
  // None of these may raise the notice: the second still has one target left, the third one
  // source. The condition of the last sits inside a trigger, where it is not looked at.
  const working = [
    act('lamp'),
    act('lamp', 'gone'),
    startedBy('lamp', 'gone'),
    // Another one may still start it.
    { ...act('lamp'), triggers: [trigger!, { ...trigger!, conditions: [condition] }] },
  ];
  const redraw = draw(<ScenarioInfo scenario={scenario({ rules: working })} />);
  const notices = () => document.querySelectorAll('.notification').length;
  await expect.element(play).toBeVisible();
  expect(notices()).toBe(0);
  // One dead rule is enough, although the other still works.
  redraw(<ScenarioInfo scenario={scenario({ rules: [act('lamp'), act('gone')] })} />);
  await expect.poll(notices).toBe(1);
  // Back to zero between the cases, so that each notice is known to come from its own rule and not
  // from the one before.
  redraw(<ScenarioInfo scenario={scenario({ rules: [act('lamp')] })} />);
  await expect.poll(notices).toBe(0);
  const asking = { ...act('lamp'), constraints: [condition] };
  const [action] = act('lamp').actions;
  const telling = { ...act('lamp'), actions: [{ ...action!, params: { value: asks } }] };
  // Three separate causes: no source left, a constraint that asks for the lost device, and an
  // action on the lamp whose value does.
  for (const rule of [startedBy('gone'), asking, telling]) {
    redraw(<ScenarioInfo scenario={scenario({ rules: [rule] })} />);
    await expect.poll(notices).toBe(1);
    redraw(<ScenarioInfo scenario={scenario({ rules: [act('lamp')] })} />);
    await expect.poll(notices).toBe(0);
  }
  // The row reads this flag while it renders and does not listen for it, so the redraw has to
  // follow.
  getStore('restart').setState({ checking: true });
  redraw(<ScenarioInfo scenario={scenario({ rules: [act('gone')] })} />);
  await expect.poll(notices).toBe(0);
  getStore('restart').setState({ checking: false });
});

test('by category, a rule of a category that the home does not have stands among those without', async () => {
  const categories = [{ CategoryId: 'LightingId' }] as unknown as CategoryRecord[];
  // The tag names a category, but not one of those in the list.
  const scenarios = [scenario({ tags: { category: 'GoneId' } })];
  draw(<ScenarioCategoryList scenarios={scenarios} categories={categories} legit />);
  await page.getByRole('button', { name: 'Without a category' }).click();
  await expect.element(page.getByText('Film night', { exact: true })).toBeVisible();
});

test('by category, only those who may write rules are offered more', async () => {
  const CategoryId = 'LightingId';
  // One template of this category is enough for the link to be offered.
  entityCache.predefinedScenarios.set([{ Categories: [CategoryId] }] as unknown as ScenarioTemplate[]);
  const list = {
    scenarios: [],
    categories: [{ CategoryId }] as unknown as CategoryRecord[],
  };
  // Marks the panel as open beforehand, so that its content is there without a click.
  actions.scrollStateChanged(true, CategoryId);
  const redraw = draw(<ScenarioCategoryList {...list} legit />);
  const more = page.getByRole('link', { name: 'Find a rule' });
  await expect.element(more).toBeVisible();
  redraw(<ScenarioCategoryList {...list} legit={false} />);
  await expect.element(more).not.toBeInTheDocument();
});
