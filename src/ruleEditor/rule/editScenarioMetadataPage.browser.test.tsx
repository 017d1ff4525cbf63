/*
 * Drives the last step to a new rule, where it gets its name and is saved for the first time. The
 * set-up makes a rule with one trigger and one action, lets the request succeed at once and holds
 * back the home's confirmation until `confirm` is called. The tests then change the stores while
 * the page is open, or before it is drawn, and watch the save button, the requests and the routes.
 * The last test draws the metadata editor without its page to see which category it picks.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { waitForInteractionUpdated } from '../../data/domain/eventWaiters.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { resetStores } from '../../data/stores/storeRegistry.ts';
import { postScenario } from '../../data/transport/homeOperations.ts';
import { clearDrawing, draw, drawPage } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { CategoryRecord } from '../../records/categoryRecord.ts';
import type { InteractionDto } from '../../records/ruleRecords.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { BehaviourItem } from '../../rules/model/behaviourItem.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { addNewScenario, getEditedScenario } from '../../rules/model/editorScenarioList.ts';
import { Scenario } from '../../rules/model/scenario.ts';
import { ScenarioCapabilityType } from '../../rules/model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from '../../rules/model/scenarioInteraction.ts';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { languageService } from '../../text/languageService.ts';
import { EditScenarioMetadataPage } from './editScenarioMetadataPage.tsx';
import { ScenarioMetadataEditor } from './scenarioMetadataEditor.tsx';
import { categoriesFor } from './scenarioSaving.ts';

vi.mock('../../data/domain/eventWaiters.ts', { spy: true });
vi.mock('../../data/transport/homeOperations.ts', { spy: true });

storeRegistration();

let id: string;
/**
 * Set anew for each test. The function given to a promise runs at once, so this is ready before
 * the test body starts.
 */
let confirm: () => void;

beforeEach(() => {
  clearDrawing();
  resetStores();
  languageService.setLanguage('en');
  NavigationHistoryCache.goThrough(['/scenarios', '/newScenario', '/editScenarioMetadata'], true);
  vi.mocked(postScenario).mockReset().mockResolvedValue('');
  vi.mocked(waitForInteractionUpdated).mockReturnValue(
    new Promise((resolve) => (confirm = () => resolve({} as never))),
  );
  id = addNewScenario();
  const [rule] = getEditedScenario(id)!.rules;
  // Both parts have the same capability type; the second argument of `BehaviourItem` is what makes
  // one a trigger and the other an action.
  for (const type of ['Triggers', 'Actions'] as const) {
    const part = new ScenarioInteraction(ScenarioCapabilityType.CONDITION, rule!.id);
    part.behaviour = new BehaviourItem({}, type);
    rule!.addInteraction(part);
  }
  currentScenarioActions.setScenario(id);
});

// While the page pauses, the rule it has just posted turns up in the store. On its return the page
// must neither take the rule for an old one and step back, nor post it again, but go on waiting
// and then show the result.
test('a pause while a rule is saved neither saves it twice nor hides how that went', async () => {
  const goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockReturnValue();
  const rest = drawPage(<EditScenarioMetadataPage params={{}} />);
  await page.getByLabelText('Name').fill('Evening');
  await page.getByRole('button', { name: 'Save' }).click();
  rest(true);
  // The home is loaded anew, with the rule in it.
  const [record] = vi.mocked(postScenario).mock.lastCall!;
  // The posted record itself is used, so the store now has an entry with the id of the edited
  // rule.
  systemActions.changeInteraction(record as InteractionDto);
  rest(false);
  await expect.element(page.getByText(/Saving/)).toBeVisible();
  // Ends the wait for the update, after which the route to the result is expected once.
  confirm();
  await expect.poll(() => goTo.mock.calls).toEqual([[`/positiveFeedback/valid/${id}`]]);
  expect(postScenario).toHaveBeenCalledTimes(1);
});

// The action is deleted through the shared actions while the page is drawn, so the page has to
// judge the rule again and not rely on its first verdict.
test('a rule that has lost its only action meanwhile cannot be saved', async () => {
  draw(<EditScenarioMetadataPage params={{}} />);
  await page.getByLabelText('Name').fill('Evening');
  const save = page.getByRole('button', { name: 'Save' });
  await expect.element(save).toBeEnabled();
  const [rule] = getEditedScenario(id)!.rules;
  currentScenarioActions.deleteInteraction(rule!.id, rule!.actions[0]!.id);
  await expect.element(save).toBeDisabled();
  await expect.element(page.getByText('Something is missing in this rule')).toBeVisible();
});

// The record is in the store before the page is drawn. The page therefore counts as done from the
// start and goes back as soon as it is mounted.
test('a step back to the page passes by when the rule is saved', async () => {
  const goBackTo = vi.spyOn(NavigationHistoryCache, 'goBackTo').mockReturnValue();
  systemActions.changeInteraction({ id, name: 'Evening', rules: [] } as unknown as InteractionDto);
  draw(<EditScenarioMetadataPage params={{}} />);
  await expect.poll(() => goBackTo.mock.calls).toEqual([['/scenarios']]);
});

// A row holds the end of the test's name, the template's categories, the one the rule was opened
// in and the expected one. In the second row the home lacks "GoneId", so "ClimateId" wins over
// "DoorsId" although it comes later in the list. In the third row "-1" matches nothing, and
// "DoorsId" is the first that the home has.
test.each([
  ['its first one', ['LightingId', 'ClimateId'], 'ClimateId', 'LightingId'],
  [
    'that under which it was opened, where the home lacks the first',
    ['GoneId', 'DoorsId', 'ClimateId'],
    'ClimateId',
    'ClimateId',
  ],
  ['any that is there', ['GoneId', 'DoorsId', 'ClimateId'], '-1', 'DoorsId'],
])('of the categories of a template a new rule belongs to %s', (_, Categories, openedIn, expected) => {
  entityCache.predefinedScenarios.set([{ ScenarioId: 'T', Categories }] as unknown as ScenarioTemplate[]);
  const scenario = Object.assign(new Scenario(), { isPredefinedScenario: true, openedIn });
  scenario.addTag({ [staticConfig.generalStatic.TEMPLATE_ID]: 'T' });
  const home = ['LightingId', 'DoorsId', 'ClimateId'].map(
    (CategoryId) => ({ CategoryId }) as unknown as CategoryRecord,
  );
  const changed = vi.fn();
  const categories = categoriesFor(scenario, home);
  draw(<ScenarioMetadataEditor {...{ scenario, categories }} metadata={{}} onMetadataChanged={changed} />);
  // Nobody has touched the fields and the metadata started empty, so the category in this call is
  // the editor's own choice.
  expect(changed.mock.lastCall![1]).toMatchObject({ category: expected });
});
