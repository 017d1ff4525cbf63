/*
 * Checks how the sentences of ready-made rules are cut into pieces and filled with devices and
 * values. The first tests need only strings and device lists. The later ones build an interaction,
 * put values in its behaviour or in the shared value store, and compare the finished text.
 * Language, template, users and store are set afresh before each test, since the parser reads them
 * from global state.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { entityCache } from '../../data/storage/entityCache.ts';
import { log } from '../../log/log.ts';
import type { BehaviourType, TemplateValueText } from '../../records/ruleDeclarations.ts';
import type { ScenarioTemplate } from '../../records/scenarioTemplate.ts';
import { languageService } from '../../text/languageService.ts';
import { saveActionData, saveCustomTriggerData, saveTriggerData } from '../model/behaviourDataHelpers.ts';
import { BehaviourItem, type BehaviourModel } from '../model/behaviourItem.ts';
import { InteractionValueStore } from '../model/interactionValueStore.ts';
import { ScenarioCapabilityType } from '../model/scenarioCapabilityType.ts';
import { ScenarioInteraction } from '../model/scenarioInteraction.ts';
import { furnish } from '../sampleHome.ts';
import {
  behaviourCanBeModified,
  getBehaviourValueText,
  getDeviceText,
  getIdFromTemplateInteractionText,
  getStaticText,
  readTemplateSegment,
  splitTemplateInteractionText,
  splitTemplateTextInInteractionsText,
} from './templateTextParser.ts';

// Vitest hoists this call above the imports, so the modules that load the database get the mock.
vi.mock('../../data/storage/localDatabase.ts');

const uid = 'a.b.Lamp.1';
const devices = (...ids: string[]) => ids.map((id) => ({ id, label: id, deviceUid: uid }));

test('the sentences of a rule are cut into its parts, and these into pieces', () => {
  // The first text is cut at both "||" and "&&", the second at "&&" alone, which is why "|| E"
  // stays in the last part. Spaces around the cuts are kept.
  const parts = splitTemplateTextInInteractionsText('A {t1|x} || B {t2|y} && C {c1|z}', 'D {a1|w} || E');
  expect(parts).toEqual(['A {t1|x} ', ' B {t2|y} ', ' C {c1|z}', 'D {a1|w} || E']);
  expect(parts.map(getIdFromTemplateInteractionText)).toEqual(['t1', 't2', 'c1', 'a1']);
  expect(splitTemplateTextInInteractionsText(undefined, 'D')).toEqual(['D']);
  // The empty first piece keeps plain and braced pieces alternating; an empty one at the end is
  // dropped. A brace that is never closed counts as plain text.
  expect(splitTemplateInteractionText('{a|x} and {b|y}')).toEqual(['', '{a|x}', ' and ', '{b|y}']);
  expect(splitTemplateInteractionText('on {a|x')).toEqual(['on {a|x']);
  expect(getIdFromTemplateInteractionText('nothing to choose')).toBeUndefined();
  // What follows a second "|" is left out, here the "z".
  expect(readTemplateSegment('{a|[x:^serviceName:y]|z}')).toEqual({
    entryId: 'a',
    display: '[x:^serviceName:y]',
    kind: 'service',
  });
});

// The plural starts at two, so none reads like one. A choice with a single text serves for both,
// and an open bracket stays as it is.
test.each([
  ['[Light:Lights] on', ['Light on', 'Light on', 'Lights on']],
  ['[Light:Lights] [is:are] on', ['Light is on', 'Light is on', 'Lights are on']],
  ['[Light] on', ['Light on', 'Light on', 'Light on']],
  ['[Light', ['[Light', '[Light', '[Light']],
])('a plain piece "%s" has a singular and a plural', (segment, texts) => {
  expect([0, 1, 2].map((count) => getStaticText(segment, count))).toEqual(texts);
});

// The label "$& lamp" would be taken for a pattern by a plain string replacement and bring back
// the token. Two devices without a third text fall back to the second, so they show the label of
// the first device.
test.each([
  ['[none:^pluginName:^numPlugin lamps]', ['none', '$& lamp', '2 lamps']],
  ['[none:^pluginName]', ['none', '$& lamp', '$& lamp']],
  ['[none:one:many]', ['none', 'one', 'many']],
  ['[none]', ['none', 'none', 'none']],
  ['[none:^serviceName:Weather]', ['none', 'Weather', 'Weather']],
  ['[none:^serviceName]', ['none', '', '']],
  ['no choice', ['', '', '']],
])('the devices in "%s" are told by their number', (display, texts) => {
  const lamps = devices('$& lamp', 'b');
  expect([0, 1, 2].map((count) => getDeviceText(display, lamps.slice(0, count)))).toEqual(texts);
});

/**
 * "When" and "Then" are keys into the localisation, not sentences. The entry "lamp" leads to the
 * group "all", whose functions serve the tokens that begin with "^_".
 */
const template = {
  ScenarioId: 'T',
  localization: {
    en: {
      MultipleValues: 'several values',
      Recipients: 'people',
      When: '{sensor|[a:^pluginName]} {level|[x:^value]}',
      Then: '{lamp|[x:^numPlugin]} {cloud|[x:^serviceName]}',
    },
  },
  PlugInGroups: { all: { Filter: [], BehaviourFunctions: { own: () => 'own text', none: () => undefined } } },
  Rules: [
    {
      Description: 'r',
      Steps: [
        {
          HyperLinkedWhen: 'When',
          HyperLinkedThen: 'Then',
          Then: [{ Id: 'lamp', PlugInGroup: { GroupId: 'all' } }],
        },
      ],
    },
  ],
} as unknown as ScenarioTemplate;

test('a value can be changed where the sentences show one', () => {
  // "sensor" and "lamp" show only a device name or a number of devices, which don't count as
  // values. A service name does, hence "cloud".
  const found = ['sensor', 'level', 'lamp', 'cloud'].filter((id) => behaviourCanBeModified(template, id));
  expect(found).toEqual(['level', 'cloud']);
});

beforeEach(() => {
  languageService.setLanguage('en');
  vi.spyOn(log, 'error').mockImplementation(() => {});
  vi.spyOn(log, 'warn').mockImplementation(() => {});
  // The store is static and would carry values saved by one test into the next.
  InteractionValueStore.clearStore();
  // The group of an entry is looked up in the cache by the scenario id, so handing the template to
  // the parser isn't enough.
  entityCache.predefinedScenarios.set([template]);
  entityCache.user.set({ accountName: 'Ann.Berg' });
  // The first member has no account name, so the search by account must get past such a member.
  void entityCache.homeMembers.set([
    { id: 'child', config: { name: 'Mia' } },
    { id: 'ben', config: { name: 'Ben', accountName: 'Ben.Berg' } },
  ]);
});

function interaction(type: BehaviourType, item?: BehaviourModel, ids = ['lamp']): ScenarioInteraction {
  const made = new ScenarioInteraction(ScenarioCapabilityType.ACTION, 'rule');
  return Object.assign(made, {
    id: 'part',
    devices: devices(...ids),
    behaviour: new BehaviourItem(item, type),
  });
}
/**
 * Must agree with the rule and interaction ids set in interaction(), or the saved values aren't
 * found.
 */
const key = { ruleId: 'rule', interactionId: 'part' };
/**
 * The last argument is an entry of the template; that the default device has the same id is of no
 * importance to the lookup.
 */
const textOf = (display: string, part: ScenarioInteraction) =>
  getBehaviourValueText(display, part, template, 'lamp');

// Without devices the first text is shown although a value of 5 is there. A value of 0 is shown
// like any other. "[x]" stays because filled-in text isn't searched again. Buttons 0 and 2 are
// pressed and read "1,3", as counting starts at one for the user.
test.each<[string, string, BehaviourModel | undefined, string[]?]>([
  ['at [off:^value]', 'at off', { dataValue: { lamp: { value: 5 } } }, []],
  ['[a:b ^value °C:c]!', 'b 0 °C!', { dataValue: { lamp: { value: 0 } } }],
  ['[a:^value] [b:^value', '[x] [b:^value', { dataValue: { lamp: { value: '[x]' } } }],
  ['[a:button ^buttonValues]', 'button 1,3', { dataValue: { buttonValues: { lamp: { 0: 1, 1: 0, 2: 1 } } } }],
  ['[a:^_own !]', 'own text !', {}],
  ['[a:^_none !]', 'a', {}],
  ['[a:^_unknown !]', 'a', {}],
  ['[a:^value]', 'a', undefined],
])('"%s" reads "%s"', (display, text, item, ids) => {
  expect(textOf(display, interaction('Triggers', item, ids))).toBe(text);
});

// Each device is worked out in a copy that holds it alone. "to 1" and "to 2" differ and give the
// common text; twice "to 1" stays as it is.
test.each([
  [1, 2, 'several values'],
  [1, 1, 'to 1'],
])('devices that were given %i and %i by themselves read "%s"', (one, other, text) => {
  const part = interaction('Actions', { dataValue: { a: { value: one }, b: { value: other } } }, ['a', 'b']);
  part.deviceByDeviceSelected = true;
  expect(textOf('[a:to ^value]', part)).toBe(text);
});

const constant = (value: unknown) => ({ type: 'Constant', value });
// Only an empty string, null or a missing value brings the fallback, so 0 reads "0 %". A choice
// without a colon has no text to fill and gives nothing. Account names match in any case of
// letters; a list becomes a string, and its commas give the number of recipients.
test.each([
  [{ level: 0 }, '[a:^level %]', '0 %'],
  [{ level: 5 }, '[^level]', ''],
  [{ recipientAccountNames: 'ann.berg' }, '[a:to ^recipientAccountNames]', 'to Me'],
  [{ recipientAccountNames: ['ben.berg'] }, '[a:to ^recipientAccountNames]', 'to Ben'],
  [{ recipientAccountNames: [] }, '[a:to ^recipientAccountNames]', 'to '],
  [{ recipientAccountNames: 'x,y,z' }, '[a:to ^recipientAccountNames]', '3 people'],
  [{ recipientAccountNames: ['x', 'y'] }, '[a:to ^recipientAccountNames]', '2 people'],
  [{}, '[a:^level]', 'a'],
])('an action with %j reads "%s" as "%s"', (values, display, text) => {
  const params = Object.fromEntries(Object.entries(values).map(([name, value]) => [name, constant(value)]));
  saveActionData('lamp', 'x', { params }, key);
  expect(textOf(display, interaction('Actions', {}))).toBe(text);
});

test('a stored trigger gives its property or the value that it compares with, also 0', () => {
  const part = interaction('Triggers', {});
  // Builds the condition whose right side is the value compared with.
  const compare = (value: unknown) => ({ conditions: [{ params: { rightOp: constant(value) } }] });
  saveTriggerData('lamp', 'x', compare(0), key);
  expect(textOf('[a:^level]', part)).toBe('0');
  // Only the first stored value is read, so this save has to take the place of the one before.
  saveTriggerData('lamp', 'x', compare(7), key);
  expect(textOf('[a:^level]', part)).toBe('7');
  saveCustomTriggerData('lamp', 'x', { properties: { startTime: '06:00' } }, key);
  expect(textOf('[a:at ^startTime]', part)).toBe('at 06:00');
});

const localization = { en: {} };
/**
 * Furnishes a home where the device "lamp" belongs to a plug-in with the given function, since the
 * parser finds the function by the device id.
 */
const letPluginSay = (PredefinedScenarioJsValueFunction: TemplateValueText) =>
  furnish(
    [
      {
        id: 'Lamps',
        localization,
        SupportedDevices: [{ DeviceUid: uid, PredefinedScenarioJsValueFunction }],
      },
    ],
    [{ id: 'lamp', uid, capabilities: [] }],
  );

test('a plug-in says which button was chosen, not with which one its template began', () => {
  letPluginSay(({ default: buttons = {} }) => `button ${Object.keys(buttons).join(' and ')}`);
  // Both places hold a button: 0 under the device, 2 under buttonValues. The latter wins, and the
  // plug-in gets the bare index, without one added.
  const dataValue = { lamp: { 0: 1 }, buttonValues: { lamp: { 2: 1 } } };
  expect(textOf('[a:^value]', interaction('Triggers', { dataValue }))).toBe('button 2');
});

test("a plug-in says its devices' values itself, and may fail at it", () => {
  const PredefinedScenarioJsValueFunction = vi.fn(({ default: { value } = {} }) => `${value} °C`);
  letPluginSay(PredefinedScenarioJsValueFunction);
  const part = interaction('Actions', { id: 'On', dataValue: { lamp: { value: 21 } } });
  part.capability = { nameId: 'Light', deviceUid: [uid] };
  expect(textOf('[a:^value]', part)).toBe('21 °C');
  // The last argument is what the store holds for the interaction, empty because nothing was
  // saved.
  const args = [{ default: { value: 21 } }, 'Light', 'Actions', 'On', localization, []];
  expect(PredefinedScenarioJsValueFunction).toHaveBeenCalledExactlyOnceWith(...args);
  // A function that throws counts as one that said nothing, so the bare value 21 is shown without
  // its unit.
  PredefinedScenarioJsValueFunction.mockImplementation(() => {
    throw new Error('broken');
  });
  expect(textOf('[a:^value]', part)).toBe('21');
});
