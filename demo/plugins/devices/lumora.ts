/*
 * Declares the plug-in of two lamps: a light strip that uses the common dimmer, and a lamp whose
 * upper and lower half are separate capabilities. For the second, one rule entry covers both
 * halves: an editor asks for two levels, and dimSide turns each into an action for its half. The
 * names are built by adding 'Top' or 'Bottom' to a stem, so the editors, actions, sliders and
 * texts depend on the same two endings. The summary, the page of moods and the driver's settings
 * come from the neighbouring modules.
 */
import type { BehaviourDeclaration, CapabilityDeclaration } from '../../../src/records/ruleDeclarations.ts';
import type { Capability } from '../parts/capabilities.ts';
import { devicePlugin } from '../parts/devicePlugin.ts';
import { lightLook, sliderControl } from '../parts/deviceUi.tsx';
import { shared } from '../parts/host.ts';
import { selfMadeSetting, type Values } from '../parts/ruleParts.ts';
import { typeCategories } from '../parts/uses.ts';
import { partsEditor } from '../parts/valueEditors.tsx';
import { levelText } from '../parts/valueTexts.ts';
import { dimmer, dimming } from './lights.ts';
import { LumoraDriverSettings, lumoraDriverWords, saveLumoraDriver } from './lumoraDriver.tsx';
import { LumoraMoods, LumoraSummary } from './lumoraMoods.tsx';

/**
 * Besides the plug-in's product and the start of the uids, this is the namespace of the actions
 * that dimSide makes.
 */
const product = 'Glow.Lumora';

/**
 * These endings have to fit the capability types ('BrightnessTop') and the keys of the texts
 * ('LampTop', 'HalfTop'). A new entry needs its words too.
 */
const sides = ['Top', 'Bottom'];
/**
 * The same range for trigger, condition and action: whole halves run from 0 to 100 percent.
 */
const setting: Omit<BehaviourDeclaration, 'Id'> = { SettingType: 'Percent', Min: 0, Max: 100 };
/**
 * Maps the name of each value to the key of its label: sidesEditor('brightness') passes {
 * brightnessTop: 'LampTop', brightnessBottom: 'LampBottom' }. The case of the stem matters, as it
 * ends up in the names of the values.
 */
const sidesEditor = (state: string) =>
  partsEditor(Object.fromEntries(sides.map((side) => [state + side, `Lamp${side}`])));
/**
 * The part that the interaction and the actions have in common, so both stay in the same class.
 */
const light: CapabilityDeclaration = {
  CapabilityClass: 'LampBrightness',
  CapabilityType: 'Brightness',
  Description: 'LampBrightnessDesc',
  StateSuffix: sides,
};

/** Each half of the lamp is a capability of its own, and gets an action of its own. */
const dimSide = (side: string) =>
  selfMadeSetting(`DimLamp${side}`, `Brightness${side}`, (values: Values, capabilityId) => {
    // The half's own value comes first, then a value by position, then one for the whole lamp.
    // With { BrightnessTop: 0, value: 40 } the upper half gets 0, since ?? passes over null and
    // undefined but not zero, and the lower half gets 40.
    const value = values[`Brightness${side}`] ?? values[`value${side}`] ?? values.value;
    // No level for this half means no action for it, rather than one without a value.
    if (value === undefined) return undefined;
    const spec = {
      actionUrl: 'SetState',
      namespace: product,
      value: [{ parameterName: 'brightness', value }],
    };
    // The parameter is called 'brightness' for either half; the capabilityId alone decides which
    // one is dimmed.
    return shared.sharedScenarios().createActionDTO(spec, capabilityId);
  });

/**
 * Triggers and conditions use the stem 'brightness', the action 'Brightness'. The latter has to
 * stay as it is, because dimSide looks for 'BrightnessTop' and 'BrightnessBottom'.
 */
const halves: Capability = {
  interaction: {
    ...light,
    StateName: 'brightness',
    EventType: 'StateChanged',
    Triggers: [{ Id: 'LampRisesAbove', Operator: 'Greater', ...setting, Js: sidesEditor('brightness') }],
    Conditions: [{ Id: 'LampIsAbove', Operator: 'Greater', ...setting, Js: sidesEditor('brightness') }],
  },
  actions: {
    ...light,
    Action: 'brightness',
    Actions: [
      {
        Id: 'DimLamp',
        Name: 'DimLamp',
        SkipDefaultAction: true,
        AdvancedSettings: sides.map(dimSide),
        ...setting,
        Js: sidesEditor('Brightness'),
      },
    ],
  },
  // The upper half stands in for the single value that levelText expects. It is set before the
  // spread, so a 'value' among the values replaces it: { BrightnessTop: 30 } is read as 30, {
  // BrightnessTop: 30, value: 50 } as 50.
  valueText: (values, id, stored) =>
    levelText('brightness', 'Percent', 0)({ value: values.BrightnessTop, ...values }, id, stored),
  words: {
    LampBrightness: ['Brightness of both halves', 'Helligkeit beider Hälften'],
    LampBrightnessDesc: ['Lamps that shine up and down', 'Lampen, die nach oben und unten leuchten'],
    LampRisesAbove: ['gets brighter than', 'heller wird als'],
    LampIsAbove: ['is brighter than', 'heller ist als'],
    DimLamp: ['dim to', 'dimmen auf'],
    LampTop: ['Above', 'Oben'],
    LampBottom: ['Below', 'Unten'],
  },
};

/**
 * 'Moods' has to be the same in three places: the link of the summary, the key of the page and the
 * words. The sliders are made from the sides, each bound to its own capability type.
 */
export const lumora = () =>
  devicePlugin({
    name: ['Lumora lamps', 'Lumora-Lampen'],
    product,
    type: 'AddIn',
    category: 'CategoryLight',
    devices: [
      {
        uid: `${product}.LightStrip.2.0`,
        name: ['Light strip', 'Lichtband'],
        ...dimmer('Brightness', 'brightness', dimming('Brightness', 'brightness')),
      },
      {
        uid: `${product}.Luminaire.2.0`,
        name: ['Lamp with two halves', 'Lampe mit zwei Hälften'],
        icon: 'lamp',
        uses: typeCategories('TCLightId'),
        capabilities: [halves],
        summary: [
          {
            DisplayType: 'Switch',
            Property: 'brightness',
            PropertyType: 'integer',
            Max: 100,
            Min: 0,
            ShowValue: true,
            DisplayValues: { true: 'PercentOn', false: 'Off' },
          },
        ],
        more: {
          CustomDeviceSummaryUi: { Js: LumoraSummary, LinkTo: 'Moods' },
          JsPages: { Moods: LumoraMoods },
          PropertiesUi: sliderControl(
            ...sides.map((side) => ({
              type: `Brightness${side}`,
              state: 'brightness',
              title: `Half${side}`,
              ...lightLook,
            })),
          ),
        },
      },
    ],
    words: {
      HalfTop: ['Light above', 'Licht oben'],
      HalfBottom: ['Light below', 'Licht unten'],
      Moods: ['Moods of light', 'Lichtstimmungen'],
      Reading: ['Reading', 'Lesen'],
      Evening: ['Evening', 'Abend'],
      Dark: ['Dark', 'Dunkel'],
      ...lumoraDriverWords,
    },
    more: {
      Info: {
        CustomUiJsPage: LumoraDriverSettings,
        JsSaveFunction: saveLumoraDriver,
        SpecificationOfServicesUrl: '{helpUrl}drivers/lumora',
        ReleaseNotesUrl: '{helpUrl}drivers/lumora/news',
      },
    },
  });
