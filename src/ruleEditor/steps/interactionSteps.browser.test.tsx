/*
 * Walks through the pages that build a trigger, condition or action, against a small home of two
 * lamps and two devices that send notifications. Navigation is mostly stubbed, so a test opens the
 * next page itself; what links one page to the next is the interaction in work, kept in the entity
 * cache. The plug-in editors here draw nothing but record their props, and a test plays the
 * plug-in by calling the events on them. Results are read in two places, which a finished step has
 * to fill alike: the rule in the currentScenario store and the entries of InteractionValueStore.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { staticConfig } from '../../config/staticConfig.ts';
import { entityCache } from '../../data/storage/entityCache.ts';
import { systemActions } from '../../data/stores/actionSets.ts';
import { getStore, resetStores } from '../../data/stores/storeRegistry.ts';
import { clearDrawing, drawPage } from '../../gallery/draw.tsx';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import type { BehaviourDeclaration } from '../../records/ruleDeclarations.ts';
import { BehaviourItem } from '../../rules/model/behaviourItem.ts';
import { currentScenarioActions } from '../../rules/model/currentScenarioActions.ts';
import { addNewScenario } from '../../rules/model/editorScenarioList.ts';
import { InteractionValueStore } from '../../rules/model/interactionValueStore.ts';
import { ScenarioCapabilityType } from '../../rules/model/scenarioCapabilityType.ts';
import { createScenarioDeviceModel } from '../../rules/model/scenarioModelBuilders.ts';
import type { ScenarioRule } from '../../rules/model/scenarioRule.ts';
import { furnish } from '../../rules/sampleHome.ts';
import { storeRegistration } from '../../shell/storeRegistration.ts';
import { languageService } from '../../text/languageService.ts';
import { getChoicePagePath } from '../../ui/choices/choicePage.ts';
import { getCurrentInteraction, startInteraction } from './interactionRoad.ts';
import { SpecifyActionPage } from './specifyActionPage.tsx';
import { SpecifyBehaviourPage } from './specifyBehaviourPage.tsx';
import { SpecifyBehaviourValuePage } from './specifyBehaviourValuePage.tsx';
import { SpecifyCapabilityPage } from './specifyCapabilityPage.tsx';
import { SpecifyDevicesPage } from './specifyDevicesPage.tsx';
import { AddDelayPage } from './timerPages.tsx';

// Runs once, before a test asks getStore for a store; beforeEach then only resets them.
storeRegistration();

const { OPERATOR_UNKNOWN, SPECIAL_DEVICES_IDS } = staticConfig.generalStatic;
/**
 * CONDITION also begins a trigger: the behaviour page offers both kinds, and the choice made there
 * decides which list of the rule the interaction joins.
 */
const { ACTION, CONDITION } = ScenarioCapabilityType;

/** What the plug-in's editors were given last, by device. */
const editors: Record<string, any> = {};
/**
 * The same for the advanced settings. They are kept apart because an editor and a setting are
 * drawn for the same device and would overwrite each other under its id.
 */
const settings: Record<string, any> = {};
/**
 * Each render replaces the record, so right after an event a test may still see the older props.
 * That is why several tests poll dataObject before they go on.
 */
const Js = (properties: any) => {
  editors[properties.deviceId] = properties;
  return null;
};
const JsControl = (properties: any) => {
  settings[properties.deviceId] = properties;
  return null;
};
/**
 * Plays the plug-in function that writes a value itself. It wraps what it was given, so the
 * entered data is found again under value.values in the store.
 */
const generateFunction = (values: object, device: string, save: any) => save(device, 'Dim', { values });

/**
 * Spread into the capability and into both action mappings of a lamp, so that its triggers,
 * conditions and actions all belong to the one line that the tests tap as Light.
 */
const light = { CapabilityClass: 'Light', CapabilityType: 'Level', StateName: 'level' };
const Dim = {
  Id: 'Dim',
  Name: 'Dim',
  CompatibilityId: 'Dim',
  SkipDefaultAction: true,
  Js,
  AdvancedSettings: [{ Id: 'Time', JsControl, JsFunction: { generateFunction } }],
};
/**
 * Both lamps share everything but their own triggers, and the tests on differing devices live on
 * that: WhenDim stands for 10 or 20, WhenBroken has a value only on the Lamp, and WhenTurned is
 * known only to the Spot.
 */
const lamp = (type: string, ...own: BehaviourDeclaration[]) => ({
  DeviceUid: `a.b.${type}.1`,
  InteractionCapabilities: [
    {
      ...light,
      Triggers: [
        { Id: 'WhenOff', Value: false },
        { Id: 'WhenChanged' },
        { Id: 'WhenSet', Js },
        ...own,
        {
          Id: 'WhenUsed',
          NoUiValue: true,
          IsCustom: true,
          SkipDefaultAction: true,
          JsFunction: { generateFunction },
        },
      ],
      Conditions: [
        { Id: 'WhileOff', Value: false },
        { Id: 'WhileAsWished', DependentState: 'wish', DependentCapabilityType: 'Level' },
      ],
    },
  ],
  ActionMapping: [
    { ...light, Action: 'level', Actions: [Dim, { Id: 'Off', Name: 'Off', Value: 0, NoUiValue: true }] },
    // The same class once more, as for an action without a value.
    { ...light, Actions: [{ Id: 'Stop', Name: 'Stop', NoUiValue: true }] },
  ],
});
/**
 * Each word is translated to itself, so a test finds a button by the id from the declarations
 * above.
 */
const words = [
  'Light',
  'Dim',
  'Off',
  'Stop',
  'Notice',
  'Siren',
  'ByHand',
  'WhenOff',
  'WhenUsed',
  'WhenTurned',
  'WhenDim',
  'WhenBroken',
  'WhenChanged',
  'WhenSet',
  'WhileAsWished',
  'WhileOff',
  'Send',
];
/**
 * Spread after the words, under ids that come from the configuration. The Kitchen gives the
 * notification id another name, Display, which tells the two notification lines apart.
 */
const names = {
  [SPECIAL_DEVICES_IDS.PUSH_NOTIFICATION_ID]: 'Notice',
  [SPECIAL_DEVICES_IDS.ViaUiId]: 'ByHand',
};

/**
 * A function, because each call reads the store anew: an expectation then sees the rule as it
 * stands, even if an action has put another object in its place.
 */
let rule: () => ScenarioRule;

// The order matters: stores and values are emptied first, then the home is furnished, and the
// scenario comes last. A reset after that would take away what the tests build on.
beforeEach(() => {
  clearDrawing();
  resetStores();
  InteractionValueStore.clearStore();
  languageService.setLanguage('en');
  const notice = { CapabilityClass: SPECIAL_DEVICES_IDS.PUSH_NOTIFICATION_ID, CapabilityType: 'Notice' };
  const siren = { CapabilityClass: 'Siren', CapabilityType: 'Notice' };
  const byHand = { CapabilityClass: SPECIAL_DEVICES_IDS.ViaUiId, CapabilityType: 'ViaUi' };
  // The first list declares what the plug-ins can do, the second names the devices of the home,
  // and the uid joins the two. Unit and Display both offer Send for notices, but for the siren one
  // has Wail and the other Hum: a class in common without an action in common.
  furnish(
    [
      {
        id: 'Home',
        localization: { en: { ...Object.fromEntries(words.map((word) => [word, word])), ...names } },
        SupportedDevices: [
          lamp('Lamp', { Id: 'WhenDim', Value: 10 }, { Id: 'WhenBroken', Value: true }),
          lamp(
            'Spot',
            { Id: 'WhenDim', Value: 20 },
            { Id: 'WhenBroken', NoUiValue: true },
            { Id: 'WhenTurned', NoUiValue: true },
          ),
          {
            DeviceUid: 'a.b.Unit.1',
            InteractionCapabilities: [{ ...byHand, Triggers: [{ Id: 'RunFromUi' }] }],
            ActionMapping: [
              { ...notice, Actions: [{ Id: 'Send', Name: 'Send', Js }] },
              { ...siren, Actions: [{ Id: 'Wail', Name: 'Wail', Js }] },
            ],
          },
        ],
      },
      {
        id: 'Kitchen',
        localization: { en: { [SPECIAL_DEVICES_IDS.PUSH_NOTIFICATION_ID]: 'Display' } },
        SupportedDevices: [
          {
            DeviceUid: 'a.b.Display.1',
            ActionMapping: [
              { ...notice, Actions: [{ Id: 'Send', Name: 'Send', Js }] },
              { ...siren, Actions: [{ Id: 'Hum', Name: 'Hum', Js }] },
            ],
          },
        ],
      },
    ],
    [
      { id: 'Lamp', uid: 'a.b.Lamp.1', capabilities: ['Level'] },
      { id: 'Spot', uid: 'a.b.Spot.1', capabilities: ['Level'] },
      { id: 'Unit', uid: 'a.b.Unit.1', capabilities: ['Notice'] },
      { id: 'Display', uid: 'a.b.Display.1', capabilities: ['Notice'] },
    ],
  );
  // A new scenario comes with a rule, which the tests fill. Being new, it has /newScenario as its
  // route, so that is where finished and abandoned steps are expected to lead.
  currentScenarioActions.setScenario(addNewScenario());
  rule = () => getStore('currentScenario').state.scenario!.rules[0]!;
});

/**
 * Records where a page wanted to go and stays where it is.
 */
const went = (method: 'goTo' | 'goBackTo') => vi.spyOn(NavigationHistoryCache, method).mockReturnValue();

/**
 * Every step is drawn at this one path. The test about choice pages puts the same path into the
 * history, to mark the page that is waited for.
 */
const place = { pathname: '/step', search: '' };

/** Opens a page for the interaction in work; with a type for a new one. */
function open(Page: any, type?: ScenarioCapabilityType) {
  // Without a type the interaction of the previous page goes on, which is how a test walks the
  // road. With one, a fresh interaction takes its place.
  if (type) startInteraction(type, rule().id);
  const { ruleId, id } = getCurrentInteraction()!;
  // The previous page is taken off first, so it does what it does on leaving, and its buttons are
  // not found beside those of the new one.
  clearDrawing();
  return drawPage(<Page location={place} params={{ ruleId, interactionId: id }} />);
}
/**
 * A plain string has to be the whole name. Where the name of a line goes on after its word, a test
 * passes a pattern such as /^Light/.
 */
const tap = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();

/**
 * Ends with both lamps chosen, goTo still stubbed and the devices page still on the screen; one
 * test goes on using that page.
 */
async function chooseLamps(type: ScenarioCapabilityType): Promise<void> {
  went('goTo');
  open(SpecifyCapabilityPage, type);
  await tap(/^Light/);
  open(SpecifyDevicesPage);
  await page.getByLabelText('All devices').click();
  await tap('Continue');
}

/** All but the value. */
async function dimLamps(): Promise<void> {
  await chooseLamps(ACTION);
  open(SpecifyActionPage);
  await tap('Dim');
}

async function leadsToRule(Page: any): Promise<void> {
  // Spying twice yields the same spy, so its calls are cleared first. The check below wants
  // exactly one call, also when a test comes here several times.
  const giveWayTo = vi.spyOn(NavigationHistoryCache, 'giveWayTo').mockClear().mockReturnValue();
  open(Page);
  await expect.poll(() => giveWayTo.mock.calls).toEqual([['/newScenario']]);
}

/**
 * Gives undefined as long as the rule has no action.
 */
const valuesOf = (device: string) => rule().actions[0]?.behaviour!.getDataValue(device);

test('one editor serves two devices, or each has its own; the rule changes only at the end', async () => {
  await chooseLamps(ACTION);
  open(SpecifyActionPage);
  // The frame moves the focus to the question only if it finds it on the h1, so this also shows
  // that the page had put it there first.
  expect(document.activeElement).toHaveTextContent('What is to happen?');
  await tap('Dim');
  open(SpecifyBehaviourValuePage);
  expect(document.activeElement).toHaveTextContent('Set the value');
  // No earlier test has drawn an editor, so the single key shows that the Lamp's editor stands for
  // both devices.
  expect(Object.keys(editors)).toEqual(['Lamp']);
  // Several reports of one turn.
  editors.Lamp.onStateChangeEvent({ name: 'level', value: 30 });
  // No render is awaited between the two reports. A page that added the seconds to the values of
  // its last render would lose the level 30.
  settings.Lamp.onStateChangeEvent({ name: 'seconds', value: 5 });
  editors.Lamp.pageIsValidEvent(true);

  await tap('Device by device');
  const values = [
    { name: 'level', value: 30 },
    { name: 'seconds', value: 5 },
  ];
  // The Spot had no editor until now and takes over what was entered for both, the seconds of the
  // setting included.
  expect([editors.Lamp.dataObject, editors.Spot.dataObject]).toEqual([values, values]);
  editors.Spot.onStateChangeEvent({ name: 'level', value: 90 });
  editors.Spot.pageIsValidEvent(false);
  // Editor and setting of one device are judged together: the valid setting must not make up for
  // the invalid editor.
  settings.Spot.pageIsValidEvent(true);
  const next = page.getByRole('button', { name: 'Continue' });
  await expect.element(next).toBeDisabled();

  // From here one entry counts for both again. The 90 and the invalid state of the Spot no longer
  // matter, so Continue is enabled and the Spot is written with 30.
  await tap('All devices at once');
  await expect.element(next).toBeEnabled();
  expect(rule().actions).toEqual([]);
  went('goBackTo');
  await next.click();
  expect([valuesOf('Lamp'), valuesOf('Spot')]).toEqual([
    { level: 30, seconds: 5 },
    { level: 30, seconds: 5 },
  ]);
  // Dim is saved by the function of its advanced setting, which has to run once for each device
  // with level and seconds together.
  expect(
    InteractionValueStore.getActions(rule().id).map(({ deviceId, value }) => [deviceId, value.values]),
  ).toEqual(['Lamp', 'Spot'].map((device) => [device, { level: 30, seconds: 5 }]));
});

test('a device that is removed while its action is built is no longer offered, nor written', async () => {
  await chooseLamps(ACTION);
  // The update passes another object with the same id and a new name. The box must stay ticked, so
  // the choice has to hang on the id.
  systemActions.addOrUpdateDevice({ ...entityCache.devices.get('Spot')!, config: { name: 'Spotlight' } });
  const spot = page.getByRole('checkbox', { name: /^Spotlight/ });
  await expect.element(spot).toBeChecked();
  open(SpecifyActionPage);
  await tap('Dim');
  open(SpecifyBehaviourValuePage);
  editors.Lamp.onStateChangeEvent({ name: 'level', value: 30 });
  // Removed after the value was entered but before it is written, so the chosen devices must be
  // compared with the home up to the last step.
  systemActions.removeDevice('Spot');
  went('goBackTo');
  await tap('Continue');
  expect(rule().actions.map(({ devices }) => devices.map(({ id }) => id))).toEqual([['Lamp']]);
  expect(InteractionValueStore.getActions(rule().id).map(({ deviceId }) => deviceId)).toEqual(['Lamp']);
  open(SpecifyDevicesPage);
  expect(spot.elements()).toEqual([]);

  // When its last device goes, an action that is already in the rule goes with it, instead of
  // staying with an empty list.
  systemActions.removeDevice('Lamp');
  expect(rule().actions).toEqual([]);
});

test('an action keeps its value when only its devices change', async () => {
  await dimLamps();
  getCurrentInteraction()!.behaviour!.setDataValue('Lamp', { level: 30, seconds: 5 });
  // The Spot has no value of its own, and the Lamp, which has one, is taken out. Choosing Dim
  // again has to hand the level 30 on.
  getCurrentInteraction()!.devices = getCurrentInteraction()!.devices.filter(({ id }) => id === 'Spot');
  open(SpecifyActionPage);
  await tap('Dim');
  open(SpecifyBehaviourValuePage);
  // The time is an advanced setting, whose editor begins anew.
  expect(editors.Spot.dataObject).toEqual([{ name: 'level', value: 30 }]);
});

test('lamps that differ still do when one of them goes or another one comes', async () => {
  await dimLamps();
  const { behaviour, devices } = getCurrentInteraction()!;
  behaviour!.setDataValue('Lamp', { level: 30, seconds: 5 });
  behaviour!.setDataValue('Left', { level: 60 });
  behaviour!.setDataValue('Spot', { level: 90 });
  // Three cases at once: Lamp and Spot have values that differ, Left has one but is not among the
  // devices, and New is chosen without one.
  getCurrentInteraction()!.devices = [...devices, { ...devices[0]!, id: 'New' }];
  open(SpecifyActionPage);
  await tap('Dim');
  // Left is dropped, and New gets nothing, since 30 and 90 leave no common value to hand on. The
  // seconds go because they belong to the advanced setting.
  expect(getCurrentInteraction()!.behaviour!.dataValue).toEqual({ Lamp: { level: 30 }, Spot: { level: 90 } });
  // Each shows its own.
  open(SpecifyBehaviourValuePage);
  expect([editors.Lamp.dataObject, editors.Spot.dataObject]).toEqual([
    [{ name: 'level', value: 30 }],
    [{ name: 'level', value: 90 }],
  ]);
});

test('an action that becomes another kind gets devices of that kind, and a step back ends in the rule', async () => {
  await dimLamps();
  open(SpecifyCapabilityPage);
  await tap(/^Siren/);
  open(SpecifyDevicesPage);
  // The lamps do not know the new class, so the choice of devices starts empty, and Continue waits
  // for one.
  await expect.element(page.getByRole('checkbox', { name: /^Unit/ })).not.toBeChecked();
  expect(page.getByRole('checkbox', { name: /Lamp|Spot/ }).elements()).toEqual([]);
  await expect.element(page.getByRole('button', { name: 'Continue' })).toBeDisabled();

  await leadsToRule(SpecifyActionPage);
  await leadsToRule(SpecifyBehaviourValuePage);
});

test('a step back from devices that were all taken out, or cannot do what was chosen, ends in the rule', async () => {
  await dimLamps();
  // Capability and action still say Light and Dim. First there is no device for them, then one
  // that has no such action.
  for (const devices of [[], createScenarioDeviceModel([entityCache.devices.get('Unit')!])]) {
    getCurrentInteraction()!.devices = devices;
    await leadsToRule(SpecifyBehaviourValuePage);
  }
});

test('a pause of the phone leaves what was entered, a way through other pages does not', async () => {
  await dimLamps();
  const rest = open(SpecifyBehaviourValuePage);
  editors.Lamp.onStateChangeEvent({ name: 'level', value: 30 });
  const entered = [{ name: 'level', value: 30 }];
  // Waits until the editor has been drawn with the value; otherwise the check after the pause
  // might read props from before it.
  await expect.poll(() => editors.Lamp.dataObject).toEqual(entered);
  // Resting and waking do not take the page off, so its entries stay. Opening it anew below does,
  // and what was never confirmed is gone.
  rest(true);
  rest(false);
  expect(editors.Lamp.dataObject).toEqual(entered);
  open(SpecifyBehaviourValuePage);
  expect(editors.Lamp.dataObject).toBeUndefined();
});

test('what was entered waits for a choice that an editor offers on a page of its own, and learns it', async () => {
  await dimLamps();
  open(SpecifyBehaviourValuePage);
  editors.Lamp.onStateChangeEvent({ name: 'level', value: 30 });
  settings.Lamp.onStateChangeEvent({ name: 'seconds', value: 5 });
  await expect.poll(() => editors.Lamp.dataObject).toHaveLength(2);
  const items = [place.pathname, getChoicePagePath('1', 'a', 'Colour')];
  // The history now stands on a choice page in front of the step. This must be in place before the
  // drawing is cleared, for it tells a page that is left for a choice, whose entries wait, from
  // one that is left for good.
  Object.assign(NavigationHistoryCache, { items, currentIndex: 1 });
  clearDrawing();
  // The step is no longer drawn, yet the choice arrives through the props it had handed out. Such
  // late reports have to join the entries that wait.
  editors.Lamp.onStateChangeEvent({ name: 'colour', value: 'red' });
  settings.Lamp.onStateChangeEvent({ name: 'curve', value: 'soft' });
  // Some plug-ins write it themselves.
  for (const { id } of getCurrentInteraction()!.devices)
    getCurrentInteraction()!.behaviour!.addDataValue(id, { scene: 'Night' });

  NavigationHistoryCache.currentIndex = 0;
  open(SpecifyBehaviourValuePage);
  // A setting gets only its own entries, as an object, while the main editor gets a list of names
  // and values.
  expect(settings.Lamp.dataObject).toEqual({ seconds: 5, curve: 'soft' });
  went('goBackTo');
  await tap('Continue');
  // Gathered from three sources: level and colour from the editor, seconds and curve from the
  // setting, and the scene written straight into the behaviour. None may push out another.
  const entered = { level: 30, seconds: 5, colour: 'red', curve: 'soft', scene: 'Night' };
  expect([valuesOf('Lamp'), valuesOf('Spot')]).toEqual([entered, entered]);
});

test('an action without a value of its own is written at once, for each device', async () => {
  await chooseLamps(ACTION);
  open(SpecifyActionPage);
  went('goBackTo');
  await tap('Off');
  // The declared value is 0, which must count as a value although it is falsy.
  expect([valuesOf('Lamp'), valuesOf('Spot')]).toEqual([{ value: 0 }, { value: 0 }]);
  await expect.poll(() => vi.mocked(NavigationHistoryCache.goBackTo).mock.calls).toEqual([['/newScenario']]);
});

test('a condition needs a trigger beside it', async () => {
  await chooseLamps(CONDITION);
  open(SpecifyBehaviourPage);
  await expect.element(page.getByRole('alert')).toBeVisible();
  const condition = page.getByRole('button', { name: 'WhileOff' });
  // Forced, because an ordinary click would wait for the button to become enabled. Even a click
  // that gets through must write nothing.
  await condition.click({ force: true });
  expect(rule().interactions).toEqual([]);
  await tap('WhenOff');
  expect(rule().triggers[0]!.behaviour!.dataValue).toEqual({
    Lamp: { value: false },
    Spot: { value: false },
  });

  // The only trigger cannot become a condition itself.
  open(SpecifyBehaviourPage);
  // The interaction in work is the trigger just written. As a condition it would leave the rule
  // without one.
  await condition.click({ force: true });
  expect(rule().conditions).toEqual([]);
  // Starts a second interaction, so the trigger stays in the rule and the condition has its
  // company.
  await chooseLamps(CONDITION);
  open(SpecifyBehaviourPage);
  await tap('WhileOff');
  expect(rule().conditions).toHaveLength(1);
});

test('a trigger that its plug-in writes is written for each device', async () => {
  await chooseLamps(CONDITION);
  open(SpecifyBehaviourPage);
  const goBackTo = went('goBackTo');
  await tap('WhenUsed');
  await expect.poll(() => goBackTo.mock.lastCall).toEqual(['/newScenario']);
  // WhenUsed has no value page: its function writes at the tap, and as it is marked IsCustom the
  // entries are found among the custom triggers.
  const written = InteractionValueStore.getCustomTriggers(rule().id);
  expect(written.map(({ deviceId }) => deviceId)).toEqual(['Lamp', 'Spot']);
});

test('a device that offers a class twice can be chosen once', async () => {
  await chooseLamps(ACTION);
  // Both action mappings of a lamp carry the class Light, so a list made from the mappings would
  // name each lamp twice.
  expect(getCurrentInteraction()!.devices.map(({ id }) => id)).toEqual(['Lamp', 'Spot']);
});

test('started by hand needs nothing else, and leaves nothing of what was there before', async () => {
  const goBackTo = went('goBackTo');
  open(SpecifyCapabilityPage, CONDITION);
  const { ruleId, id: interactionId } = getCurrentInteraction()!;
  // Leaves an entry under the id of this very interaction, which the choice below has to clear
  // away.
  InteractionValueStore.setTriggerData('Lamp', 'old', {}, 'Home', { ruleId, interactionId });
  await tap(/^ByHand/);
  expect(rule().triggers).toMatchObject([
    { capability: { nameId: SPECIAL_DEVICES_IDS.ViaUiId }, devices: [] },
  ]);
  expect(InteractionValueStore.getTriggers(ruleId)).toEqual([]);
  await expect.poll(() => goBackTo.mock.lastCall).toEqual(['/newScenario']);
});

// The first case sets only a range, of which the page shows and saves the lower end, 10. In the
// second, 86400 seconds are 24 times 3600 and read as 1 day, but must be saved as seconds again.
test.each([
  [10, '10 seconds', { delayRange: { min: [10], max: [60] } }],
  [86_400, '1 day', { delayTime: 86_400 }],
])(
  'a delay of %i seconds is saved as it was shown, and leads back to the rule',
  async (delay, text, before) => {
    const goBackTo = went('goBackTo');
    Object.assign(rule(), before);
    drawPage(<AddDelayPage params={{ ruleId: rule().id }} />);
    await expect.element(page.getByText(text)).toBeVisible();
    await tap('Save');
    await expect.poll(() => goBackTo.mock.lastCall).toEqual(['/newScenario']);
    expect(rule().delayTime).toBe(delay);
  },
);

test('a part of a rule sends one notification, whose text is there when it is chosen again', async () => {
  const goTo = went('goTo');
  open(SpecifyCapabilityPage, ACTION);
  await tap(/^Notice/);
  const notice = getCurrentInteraction()!;
  notice.behaviour!.setDataValue('phone', { value: 'Come!' });
  // Now the rule holds a notification, but it is the interaction being edited. It must not count
  // as a second one, so the next tap leads on as well.
  currentScenarioActions.addOrUpdateInteraction(rule().id, notice);
  await tap(/^Notice/);
  expect(goTo).toHaveBeenCalledTimes(2);
  expect(notice.behaviour!.getDataValue('phone')).toEqual({ value: 'Come!' });
  // One of a kind that this app does not know can be put right.
  notice.behaviour = new BehaviourItem({ id: OPERATOR_UNKNOWN }, 'Actions');
  await tap(/^Notice/);
  expect(notice.behaviour.item!.id).toBe('Send');

  // This one is new, and the rule has its notification already: the tap is refused and leaves the
  // interaction without a capability.
  open(SpecifyCapabilityPage, ACTION);
  await tap(/^Notice/);
  await expect.element(page.getByText('There is a notification already')).toBeVisible();
  expect(getCurrentInteraction()!.capability).toBeUndefined();
});

test('each plug-in that sends notifications has a line of its own, and none keeps the text of another', async () => {
  went('goTo');
  open(SpecifyCapabilityPage, ACTION);
  const notice = getCurrentInteraction()!;
  for (const [line, device] of [
    ['Notice', 'Unit'],
    ['Display', 'Display'],
  ] as const) {
    await tap(line);
    expect(notice.devices.map(({ id }) => id)).toEqual([device]);
    // Matters in the second round: the interaction still held the text for Unit when Display was
    // chosen, and both lines share one class.
    expect(notice.behaviour!.dataValue).toEqual({});
    notice.behaviour!.setDataValue(device, { value: 'Come!' });
    currentScenarioActions.addOrUpdateInteraction(rule().id, notice);
  }
});

test('devices that have no action in common say so', async () => {
  went('goTo');
  open(SpecifyCapabilityPage, ACTION);
  await tap(/^Siren/);
  open(SpecifyDevicesPage);
  await page.getByLabelText('All devices').click();
  await tap('Continue');
  open(SpecifyActionPage);
  // The page stays and explains itself here; it gives way to the rule only when it has no devices
  // to work with.
  await expect.element(page.getByText(/no action in common/)).toBeVisible();
});

test('a rule names only those of the chosen devices that know its trigger', async () => {
  await chooseLamps(CONDITION);
  open(SpecifyBehaviourPage);
  went('goBackTo');
  await tap('WhenTurned');
  expect(rule().triggers.map(({ devices }) => devices.map(({ id }) => id))).toEqual([['Spot']]);
  // Whoever steps back finds both.
  expect(getCurrentInteraction()!.devices).toHaveLength(2);
  // Both devices have to be still chosen for this. Each brings the number of its own declaration,
  // and as the interaction is the same, it replaces WhenTurned in the rule.
  await tap('WhenDim');
  const values = () => rule().triggers[0]!.behaviour!.dataValue;
  expect(values()).toEqual({ Lamp: { value: 10 }, Spot: { value: 20 } });
  // The event of the spot has no value to compare.
  open(SpecifyBehaviourPage);
  await tap('WhenBroken');
  expect(values()).toEqual({ Lamp: { value: true } });
});

test('a trigger or condition with nothing to choose is finished, one with an editor waits for its value', async () => {
  const next = page.getByRole('button', { name: 'Continue' });
  // The numbers are the parts in the rule after each round, since the earlier one stays. The
  // trigger comes first, because the condition needs it.
  const parts = { WhenChanged: 1, WhileAsWished: 2 };
  for (const [name, count] of Object.entries(parts)) {
    await chooseLamps(CONDITION);
    open(SpecifyBehaviourPage);
    await tap(name);
    open(SpecifyBehaviourValuePage);
    await next.click();
    expect(rule().interactions.map((part) => part.isValid())).toEqual(Array(count).fill(true));
  }
  await chooseLamps(CONDITION);
  open(SpecifyBehaviourPage);
  await tap('WhenSet');
  open(SpecifyBehaviourValuePage);
  // In the second round the Lamp already has its 30, and Continue is still disabled: every device
  // of the trigger needs a value.
  for (const each of ['Lamp', 'Spot']) {
    await expect.element(next).toBeDisabled();
    editors[each].onStateChangeEvent({ name: 'level', value: 30 });
    await expect.poll(() => editors[each].dataObject).toEqual([{ name: 'level', value: 30 }]);
  }
  await expect.element(next).toBeEnabled();
});

test('an action is not finished before its editor has told a value', async () => {
  went('goTo');
  open(SpecifyCapabilityPage, ACTION);
  await tap(/^Notice/);
  open(SpecifyBehaviourValuePage);
  const next = page.getByRole('button', { name: 'Continue' });
  await expect.element(next).toBeDisabled();
  // The editor never reports that it is valid; a first value is enough to enable the button.
  editors.Unit.onStateChangeEvent({ name: 'text', value: 'Come!' });
  await expect.element(next).toBeEnabled();
});
