/*
 * Declares the plug-ins for radio switches and dimmers and for Bluetooth lamps and plugs. Both are
 * put together from shared kinds: plug for what is switched, and dimmer for what has a brightness,
 * which in turn takes a capability made by dimming. The radio dimmers get theirs from slowDimming,
 * which adds a second action with a ramp time. The kinds are built once when the module loads and
 * then spread into the devices, so a change to one reaches each device that uses it. The dimming
 * and dimmer helpers are exported for other lamps.
 */
import { deviceVocabulary } from '../../../src/config/deviceVocabulary.ts';
import { inclusionVocabulary } from '../../../src/config/inclusionVocabulary.ts';
import type { MessageButton, MessageTemplate } from '../../../src/records/messageRecord.ts';
import type { SupportedDevice } from '../../../src/records/pluginRecord.ts';
import type { ActionDeclaration } from '../../../src/records/ruleDeclarations.ts';
import { adjustable, type Capability, level, light, onOffSwitch } from '../parts/capabilities.ts';
import { devicePlugin, type Entry, type Kind } from '../parts/devicePlugin.ts';
import { lightLook, sliderControl } from '../parts/deviceUi.tsx';
import { shared } from '../parts/host.ts';
import { LampPinPage, lampPinWords } from '../parts/inclusionPages.tsx';
import { steps, wordList } from '../parts/reports.ts';
import { selfMadeSetting } from '../parts/ruleParts.ts';
import { typeCategories } from '../parts/uses.ts';
import { rampTimeControl } from '../parts/valueEditors.tsx';

const { WENRA_DEVICES: wenra, HALVEX_BLE: halvex } = deviceVocabulary.PRODUCT_TYPE;

/**
 * Complete with its uses, so a device adds little more than a uid and a name. It has no 'more',
 * which lets devices set one after the spread without losing anything.
 */
const plug: Kind = {
  icon: 'plug',
  uses: typeCategories('TCLightId', 'TCClimateId', 'TCMusicId', 'TCOtherId'),
  capabilities: [onOffSwitch('SwitchActuator', 'onState')],
  reports: [
    wordList('SwitchActuator', 'onState', ['On and off', 'An und aus'], { true: 'On', false: 'Off' }),
  ],
};

/** A plug-in may have a text of its own for one kind of its devices. */
const leftOn = (kind: string, switchOff: Omit<MessageButton, 'Name'>): Record<string, MessageTemplate> => ({
  LeftOn: {
    Title: `${kind}LeftOnTitle`,
    Body: `${kind}LeftOnBody`,
    Actions: [{ Name: 'LeftOnSwitchOff', ...switchOff }],
  },
});

/** The state by its name alone would do, too, as it does for plugs. */
const switchLightOff: MessageButton['OnAction'] = ({ devices: [deviceId = ''] }) => {
  // Looked up inside the handler, so the state is the one at the time of the press and not at the
  // time the plug-in is declared.
  const { getCapabilityStateByDeviceId } = shared.sharedCapabilities();
  shared.capabilityStateChangeRequested(getCapabilityStateByDeviceId(deviceId, 'onState')!, false);
};

/**
 * Type and state name the capability to steer, so one description serves 'dimLevel' as well as
 * 'brightness'. The result carries a first action, 'DimTo', which slowDimming takes apart;
 * CompatibilityId is handed on to adjustable and may be left out.
 */
export const dimming = (type: string, state: string, CompatibilityId?: string) =>
  adjustable(
    level({
      type,
      state,
      klass: 'Dimming',
      name: ['Brightness', 'Helligkeit'],
      about: ['Lamps that can be dimmed: 0 % is off', 'Lampen, die sich dimmen lassen: 0 % ist aus'],
      compared: light,
      unit: 'Percent',
      summary: {
        DisplayType: 'Switch',
        PropertyType: 'integer',
        Max: 100,
        Min: 0,
        ShowValue: true,
        DisplayValues: { true: 'PercentOn', false: 'Off' },
      },
    }),
    'DimTo',
    ['dim to', 'dimmen auf'],
    CompatibilityId,
  );

/** Once stored, the two ways of dimming differ by this parameter alone. */
const hasRampTime = (expected: boolean): Pick<ActionDeclaration, 'JsMappingFunction'> => ({
  JsMappingFunction: {
    PropertyName: 'rampTime',
    // Compares presence with expectation, so a stored action fits exactly one of the two: with a
    // rampTime it is true for hasRampTime(true) and false for hasRampTime(false), and without one
    // the other way round. A rampTime that is present counts whatever it holds.
    EvaluateFunction: ({ rampTime }: { rampTime?: object }) => (rampTime !== undefined) === expected,
  },
});

/** The radio dimmers can take their time. One editor serves both kinds. */
function slowDimming(): Capability {
  const type = 'DimmerActuator';
  // Starts from plain dimming, so triggers, conditions and summary stay the same as for lamps
  // without a ramp time.
  const capability = dimming(type, 'dimLevel', 'DimTo');
  const { actions } = capability;
  // Relies on adjustable listing its action first. The editor of this action is used again for
  // FadeTo below.
  const [DimTo] = actions.Actions;
  // A level or a time not yet entered falls back to 50 and 5, so the action always carries both
  // parameters. A level of 0 is kept, as defaults stand in for undefined alone.
  const takeTime = selfMadeSetting('FadeTo', type, ({ dimLevel = 50, rampTime = 5 }, capabilityId) => {
    // The names of the variables become the names of the parameters: the defaults give {
    // parameterName: 'dimLevel', value: 50 } and { parameterName: 'rampTime', value: 5 }. Renaming
    // a variable here would change what is sent.
    const values = Object.entries({ dimLevel, rampTime });
    const value = values.map(([parameterName, each]) => ({ parameterName, value: each }));
    return shared
      .sharedScenarios()
      .createActionDTO({ actionUrl: 'SetState', namespace: 'core.ORX', value }, capabilityId);
  });
  // The setting comes from takeTime, with rampTimeControl put in as its control after the spread.
  // Its Id, 'FadeTo', is the one given to selfMadeSetting above, and its name needs the word added
  // below.
  const FadeTo: ActionDeclaration = {
    Id: 'FadeTo',
    Name: 'FadeTo',
    ActionUrl: 'SetState',
    CompatibilityId: 'FadeTo',
    SkipDefaultAction: true,
    Js: DimTo.Js,
    AdvancedSettings: [{ ...takeTime, JsControl: rampTimeControl }],
    ...hasRampTime(true),
  };
  // Builds new objects instead of changing what dimming returned. DimTo is told here to match
  // actions without a ramp time; left out, it could claim the stored FadeTo actions as well.
  return {
    ...capability,
    actions: { ...actions, Actions: [{ ...DimTo, ...hasRampTime(false) }, FadeTo] },
    words: { ...capability.words, FadeTo: ['dim slowly to', 'langsam dimmen auf'] },
  };
}

/**
 * Type and state are given again beside the capability and have to agree with it, because the
 * report and the slider find their values by them. The slider sits in 'more', so a device that
 * sets its own 'more' after the spread has to merge this one in.
 */
export const dimmer = (type: string, state: string, capability: Capability): Kind => ({
  icon: 'lamp',
  uses: typeCategories('TCLightId'),
  capabilities: [capability],
  reports: [steps(type, state, ['Brightness', 'Helligkeit'], '%', { DefaultType: 'list' })],
  more: {
    PropertiesUi: sliderControl({ type, state, title: 'Dimming', ...lightLook }),
  },
});

/**
 * One object for both radio dimmers, which differ in uid and name.
 */
const radioDimmer = dimmer('DimmerActuator', 'dimLevel', slowDimming());

/** The user finds each model in the catalogue, whatever its version. */
const byModel: Partial<SupportedDevice> = {
  DeviceCategories: ['CategoryLight'],
  PreDetection: { TimeOutPredetectHtmlTag: 'NothingFound' },
};

/**
 * The steps that follow the PIN page when the Bluetooth lamp is included, in the order of its
 * PreInclude list: location, use, name.
 */
const { PLUGIN_FWPAGE_ADD_LOCATION, PLUGIN_FWPAGE_ASSIGN_USE, PLUGIN_FWPAGE_NAME_DEVICE } =
  inclusionVocabulary;

/**
 * Plain dimming without a CompatibilityId: no ramp time is offered here, although the type and
 * state are those of the radio dimmers.
 */
const bluetoothDimmer = dimmer('DimmerActuator', 'dimLevel', dimming('DimmerActuator', 'dimLevel'));
/**
 * Same brightness texts and limits as above, but read from the 'Brightness' capability and its
 * 'brightness' state.
 */
const bluetoothLamp = dimmer('Brightness', 'brightness', dimming('Brightness', 'brightness'));

/** One module, two plug-ins: the radio devices and the Bluetooth ones belong to different products. */
export const radioLights = () =>
  devicePlugin({
    name: ['Switches and dimmers', 'Schalter und Dimmer'],
    product: wenra,
    category: 'CategoryLight',
    devices: [
      {
        uid: `${wenra}.HLL.1.0`,
        name: ['Plug switch', 'Zwischenstecker'],
        ...plug,
        more: { CustomMessages: leftOn('Plug', { StateName: 'onState', StateValue: false }) },
      },
      { uid: `${wenra}.ULL2.1.1`, name: ['Wall switch', 'Unterputz-Schalter'], ...plug },
      {
        uid: `${wenra}.HLZ.1.0`,
        name: ['Plug dimmer', 'Dimm-Zwischenstecker'],
        ...radioDimmer,
      },
      {
        uid: `${wenra}.ULZ2.1.0`,
        name: ['Wall dimmer', 'Unterputz-Dimmer'],
        ...radioDimmer,
      },
    ],
    words: {
      LeftOnSwitchOff: ['Switch off', 'Ausschalten'],
      LightLeftOnTitle: ['Light still on', 'Noch Licht an'],
      LightLeftOnBody: [
        '{DeviceName} ({LocationName}) has been on for {Hours}\u00a0h.',
        '{DeviceName} ({LocationName}) ist seit {Hours}\u00a0h an.',
      ],
      PlugLeftOnTitle: ['Still switched on', 'Noch eingeschaltet'],
      PlugLeftOnBody: [
        '{DeviceName} has been on for {Hours}\u00a0h.',
        '{DeviceName} ist seit {Hours}\u00a0h an.',
      ],
    },
    more: { Messages: leftOn('Light', { OnAction: switchLightOff }) },
  });

/**
 * Both versions get the same name and abilities; the version changes the end of the uid alone, so
 * '1.0' and '1.1' are two entries of the list.
 */
const bluetoothPlug = (version: string): Entry => ({
  uid: `${halvex}.BT-HLL.${version}`,
  name: ['Bluetooth plug', 'Bluetooth-Stecker'],
  ...plug,
  more: byModel,
});

/**
 * There is no category for the plug-in as a whole; byModel gives each device its own. For the
 * dimmer and the lamp, 'more' is merged from the kind first and byModel after it: byModel alone
 * would replace the kind's 'more' and take the slider away. The lamp's page name 'Pin' has to
 * match its key in JsPages.
 */
export const bluetoothLights = () =>
  devicePlugin({
    name: ['Bluetooth lamps and plugs', 'Bluetooth-Lampen und -Stecker'],
    product: halvex,
    words: lampPinWords,
    devices: [
      bluetoothPlug('1.0'),
      bluetoothPlug('1.1'),
      {
        uid: `${halvex}.BT-QQA.1.0`,
        name: ['Bluetooth dimmer', 'Bluetooth-Dimmer'],
        ...bluetoothDimmer,
        more: { ...bluetoothDimmer.more, ...byModel },
      },
      {
        uid: `${halvex}.BT-KWA.1.0`,
        name: ['Bluetooth lamp', 'Bluetooth-Lampe'],
        ...bluetoothLamp,
        more: {
          ...bluetoothLamp.more,
          ...byModel,
          PreInclude: {
            Content: [
              { JsPageName: 'Pin' },
              { FrameworkPage: PLUGIN_FWPAGE_ADD_LOCATION },
              { FrameworkPage: PLUGIN_FWPAGE_ASSIGN_USE },
              { FrameworkPage: PLUGIN_FWPAGE_NAME_DEVICE },
            ],
            PostDevicePendingTextTag: 'LampPending',
          },
          PostInclude: { Content: [{ HtmlTag: 'LampReady' }] },
          JsPages: { Pin: LampPinPage },
        },
      },
    ],
  });
