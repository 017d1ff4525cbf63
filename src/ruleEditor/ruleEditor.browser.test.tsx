/*
 * Draws the rule editor's blocks, lists and guarded pages in a browser, on a sample home, and
 * compares what they show. Each test starts from one scenario with one empty rule; `add` puts
 * interactions into that rule, and a test may change them further before it draws. Where a click
 * or a guard leads elsewhere, navigation is spied on and only the requested route is checked. The
 * tests of copies and guards also go through the `currentScenario` store and the interaction being
 * edited.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { getStore, resetStores } from '../data/stores/storeRegistry.ts';
import { clearDrawing, draw } from '../gallery/draw.tsx';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import type { BehaviourType } from '../records/ruleDeclarations.ts';
import { BehaviourItem } from '../rules/model/behaviourItem.ts';
import { currentScenarioActions } from '../rules/model/currentScenarioActions.ts';
import { Scenario } from '../rules/model/scenario.ts';
import {
  ScenarioCapabilityType,
  ScenarioInteractionVisibility,
} from '../rules/model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from '../rules/model/scenarioInteraction.ts';
import { ScenarioRule } from '../rules/model/scenarioRule.ts';
import { furnishSampleHome, remote, sensor } from '../rules/sampleRuleHome.ts';
import { storeRegistration } from '../shell/storeRegistration.ts';
import { languageService } from '../text/languageService.ts';
import { ScenarioRulesList } from './rule/scenarioRulesList.tsx';
import { withInteraction, withRule } from './steps/editorPageGuard.tsx';
import { InteractionBlock } from './steps/interactionBlock.tsx';
import { editInteraction, getCurrentInteraction } from './steps/interactionRoad.ts';

const { OPERATOR_UNKNOWN, SPECIAL_DEVICES_IDS } = staticConfig.generalStatic;

storeRegistration();

let scenario: Scenario;
let rule: ScenarioRule;

// The language is fixed because the expected texts are English. A new scenario and rule keep what
// one test adds out of the next.
beforeEach(() => {
  languageService.setLanguage('en');
  resetStores();
  furnishSampleHome();
  scenario = new Scenario();
  rule = new ScenarioRule();
  scenario.addRule(rule);
});
afterEach(clearDrawing);

/** "Warmth: bath, rises, 21" unless said otherwise. */
function add(type: BehaviourType, ids = ['bath'], id = 'Rises', nameId = 'Warmth'): ScenarioInteraction {
  const { ACTION, CONDITION } = ScenarioCapabilityType;
  // Triggers and conditions share the capability type `CONDITION`; what tells them apart is the
  // behaviour type handed to `BehaviourItem` below.
  const interaction = new ScenarioInteraction(type === 'Actions' ? ACTION : CONDITION, rule.id);
  interaction.capability = { nameId, name: nameId, deviceUid: [sensor] };
  interaction.devices = ids.map((each) => ({ id: each, label: each, deviceUid: sensor }));
  // `['bath', 'hall']` gives `{ bath: { value: 21 }, hall: { value: 21 } }`. The devices start out
  // alike, and a test that needs them to differ changes one afterwards.
  const dataValue = Object.fromEntries(ids.map((each) => [each, { value: 21 }]));
  interaction.behaviour = new BehaviourItem({ id, name: id, js: () => null, dataValue }, type);
  rule.addInteraction(interaction);
  return interaction;
}

/**
 * Trimming also removes the no-break space of the placeholder, which therefore appears in the
 * results as an empty string.
 */
const texts = (selector: string) =>
  [...document.querySelectorAll(selector)].map(({ textContent }) => textContent?.trim());

const levels = ScenarioInteractionVisibility;
// A block shows a part only if the page's level is greater than that of the part. So the page of
// the capability shows nothing yet, and only `ALL` reaches the value.
test.each([
  [levels.CAPABILITY, []],
  [levels.CAPABILITY_AND_DEVICES, ['Warmth']],
  [levels.CAPABILITY_DEVICE_AND_BEHAVIOUR, ['Warmth', 'bath']],
  [levels.CAPABILITY_DEVICE_BEHAVIOUR_AND_VALUE, ['Warmth', 'bath', 'Rises']],
  [levels.ALL, ['Warmth', 'bath', 'Rises', '21']],
])('a page at level %i shows what was chosen before it', (level, shown) => {
  const interaction = add('Triggers');
  const props = { scenario, interaction, interactionConditionVisibility: level };
  draw(<InteractionBlock {...props} showEmptySection />);
  // The empty text at the end is the placeholder from `showEmptySection`. It is no button, so the
  // next check finds only the chosen parts.
  expect(texts('.scenario_block')).toEqual([...shown, '']);
  expect(texts('.scenario_block.editable')).toEqual(shown);
});

// The table holds functions, not interactions: it is read before `beforeEach` has run, when there
// is no rule yet to add to.
test.each([
  [
    'several devices',
    () => {
      const interaction = add('Triggers', ['bath', 'hall']);
      // `bath` stays at 21 while `hall` gets 22. Two different texts are left, and the block sums
      // them up instead of listing them.
      interaction.behaviour!.setDataValue('hall', { value: 22 });
      return interaction;
    },
    ['Warmth', '2 devices', 'Rises', 'different values'],
  ],
  [
    'several devices that were given the same value',
    () => add('Triggers', ['bath', 'hall']),
    ['Warmth', '2 devices', 'Rises', '21'],
  ],
  [
    'one value for several devices',
    () => Object.assign(add('Triggers', ['bath', 'hall']), { deviceByDeviceSelected: false }),
    ['Warmth', '2 devices', 'Rises', '21'],
  ],
  [
    'several devices with nothing to set',
    () => {
      const interaction = add('Triggers', ['bath', 'hall'], 'Opens');
      // The new item has neither `js` nor values, so the sentence ends with the behaviour.
      interaction.behaviour!.item = { id: 'Opens', name: 'Opens' };
      return interaction;
    },
    ['Warmth', '2 devices', 'Opens'],
  ],
  [
    'a notice, by what it says',
    () => add('Actions', ['bath'], 'Send', SPECIAL_DEVICES_IDS.PUSH_NOTIFICATION_ID),
    [SPECIAL_DEVICES_IDS.PUSH_NOTIFICATION_ID, '21'],
  ],
  [
    'a button that was just added, and the stored one',
    () => {
      const interaction = add('Triggers', ['remote'], 'Press', 'Button');
      interaction.devices[0]!.deviceUid = remote;
      // The device's own values hold button 1 only, `buttonValues` holds 1 and 3. Merged by name
      // they read `1,3`, with button 1 told once.
      interaction.behaviour!.item!.dataValue = { remote: { 1: 1 }, buttonValues: { remote: { 1: 1, 3: 1 } } };
      return interaction;
    },
    ['Button', 'remote', 'Press', '1,3'],
  ],
  [
    'an unknown comparison',
    () => add('Triggers', ['bath'], `Warmth_${OPERATOR_UNKNOWN}`),
    ['Warmth', 'bath', 'Something this app does not know'],
  ],
])('a block tells of %s', (_what, build, shown) => {
  draw(
    <InteractionBlock
      scenario={scenario}
      interaction={build()}
      interactionConditionVisibility={levels.ALL}
    />,
  );
  expect(texts('.scenario_block')).toEqual(shown);
});

test('what no plug-in knows can be given another meaning', async () => {
  const goTo = vi.spyOn(NavigationHistoryCache, 'goTo').mockReturnValue();
  const interaction = add('Actions', ['bath'], OPERATOR_UNKNOWN);
  // Without a capability there is nothing to choose devices for, so the device's button leads to
  // the choice of the capability.
  interaction.capability = undefined;
  const props = { scenario, interaction, interactionConditionVisibility: levels.ALL };
  draw(<InteractionBlock {...props} />);
  await page.getByRole('button', { name: 'bath' }).click();
  // `lastCall` is undefined until the click has been handled, hence the optional access and the
  // polling.
  await expect.poll(() => goTo.mock.lastCall?.[0]).toBe(`/specifyCapability/${rule.id}/${interaction.id}`);
});

test.each([
  ['a sentence below its topic', 'Warmth', 'Rises', 'Warmth\nbath Rises 21'],
  ['what happens here', SPECIAL_DEVICES_IDS.SUNRISE_SUNSET_ID, 'Sets', 'SunriseSunset\nhere Sets 21'],
  [
    'which device does what no plug-in knows',
    undefined,
    OPERATOR_UNKNOWN,
    'bath\nSomething this app does not know',
  ],
])('a rule that is only read tells %s', (_what, nameId, behaviour, told) => {
  const interaction = add('Triggers', ['bath'], behaviour, nameId);
  // An undefined `nameId` makes `add` fall back to its default `Warmth`, so the capability has to
  // be taken away afterwards.
  if (!nameId) interaction.capability = undefined;
  const props = { scenario, interaction, isReadonly: true, interactionConditionVisibility: levels.ALL };
  draw(<InteractionBlock {...props} />);
  // `innerText` follows the layout, so the line break after the topic is checked as well;
  // `textContent` would not have it.
  expect(document.querySelector<HTMLElement>('.scenario_block_area')!.innerText).toBe(told);
});

test('a rule that is only read lists its devices on demand', async () => {
  const interaction = add('Triggers', ['bath', 'hall']);
  const props = { scenario, interaction, isReadonly: true, interactionConditionVisibility: levels.ALL };
  draw(<InteractionBlock {...props} />);
  expect(texts('.editable')).toEqual([]);
  // The text itself is a plain span here. The button found is the one laid over it, which carries
  // the same words as its `aria-label`.
  await page.getByRole('button', { name: '2 devices' }).click();
  const dialog = page.getByRole('dialog');
  await expect.element(dialog.getByText('bath')).toBeVisible();
  await expect.element(dialog.getByText('hall')).toBeVisible();
});

test('the pages work on a copy, and a rule takes none of their later changes', () => {
  const original = add('Triggers');
  currentScenarioActions.updateScenario(scenario);
  editInteraction(original, 'specifyDevices');
  const copy = getCurrentInteraction()!;
  copy.devices = [];
  // A function, because each check has to read the store's state of that moment.
  const stored = () => getStore('currentScenario').state.scenario!.rules[0]!.interactions[0]!.devices.length;
  expect(stored()).toBe(1);
  currentScenarioActions.addOrUpdateInteraction(rule.id, copy);
  expect(stored()).toBe(0);
  // The copy has one device again, the stored rule still none: the two don't share their list,
  // even after the copy was handed over.
  copy.devices.push(...original.devices);
  expect(stored()).toBe(0);
});

// The guard settles its detour once, when it mounts, and goes there in an effect. Each case
// therefore prepares the state first, then draws, and polls for the route.
test('an editor page that lacks what it edits gives way', async () => {
  const goInto = vi.spyOn(NavigationHistoryCache, 'goInto').mockReturnValue();
  const Page = withInteraction(() => <p>editor</p>);
  const RulePage = withRule(() => <p>delay</p>);
  const interaction = add('Triggers');
  const params = { ruleId: rule.id, interactionId: interaction.id };

  // `beforeEach` has reset the stores, so there is no scenario at all and the list of scenarios
  // takes over.
  draw(<Page params={params} />);
  await expect.poll(() => goInto).toHaveBeenLastCalledWith('/scenarios');

  currentScenarioActions.updateScenario(scenario);
  // Now the scenario is there but no interaction is being edited, so the guard falls back to the
  // page of the scenario, here one that isn't in edit mode.
  entityCache.scenarioData.currentInteraction = undefined;
  draw(<Page params={params} />);
  await expect.poll(() => goInto).toHaveBeenLastCalledWith('/newScenario');
  expect(document.body).not.toHaveTextContent('editor');

  scenario.isInEditMode = true;
  currentScenarioActions.updateScenario(scenario);
  // The scenario is found but has no rule of this id. In edit mode the way back is
  // `/editScenario`.
  draw(<RulePage params={{ ruleId: 'unknown' }} />);
  await expect.poll(() => goInto).toHaveBeenLastCalledWith('/editScenario');

  // Makes the interaction the current one. Both its id and its rule now match the parameters, and
  // the page is drawn.
  editInteraction(interaction, 'specifyDevices');
  draw(<Page params={params} />);
  await expect.element(page.getByText('editor')).toBeVisible();
});

test('a rule says what it lacks, and offers more once it does something', async () => {
  add('Conditions');
  const redraw = draw(<ScenarioRulesList scenario={scenario} />);
  await expect
    .element(page.getByText('Conditions start nothing by themselves. Add a trigger.'))
    .toBeVisible();
  // Looks once without waiting, which is why the awaited text above has to come first.
  const isThere = (name: string | RegExp) => page.getByRole('button', { name }).elements().length > 0;
  expect([isThere('Add another part'), isThere(/Add a pause/), texts('h2').includes('Part 1')]).toEqual([
    false,
    false,
    false,
  ]);

  add('Triggers');
  add('Actions');
  // 90 seconds are told as 1 minute 30 seconds, and the 3600 of `freezeTime` as 01:00:00.
  rule.delayTime = 90;
  scenario.freezeTime = 3600;
  // A second rule brings the numbered headings. As it is empty and the last, the button for
  // another part stays away although the first rule now has an action.
  scenario.addRule(new ScenarioRule());
  redraw(<ScenarioRulesList scenario={scenario} />);
  expect(texts('h2').filter((text) => text?.startsWith('Part'))).toEqual(['Part 1', 'Part 2']);
  expect(isThere('after 1 minute 30 seconds')).toBe(true);
  expect(isThere('Pause after each run: 01:00:00')).toBe(true);
  // Only the last part has the button, and only when it does something.
  expect(isThere('Add another part')).toBe(false);
});
