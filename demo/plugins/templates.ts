/*
 * Builds five ready-made rule templates, each with its texts in English and German. Each exported
 * function hands an id, a table of words and the rules to template(), which merges them into one
 * new record. The parts find each other by plain strings: a token such as {Motion|...} names the
 * Id of an entry in the same step, HyperLinkedWhen and HyperLinkedThen name a text, and GroupId
 * names a key of PlugInGroups. Rename one side and the other has to follow. Groups like dimmers
 * and notices are single objects that several templates refer to, so a change there reaches all of
 * them.
 */
import { deviceVocabulary } from '../../src/config/deviceVocabulary.ts';
import { generalStatic } from '../../src/config/generalStatic.ts';
import type { Exported } from '../../src/records/pluginRecord.ts';
import type {
  PlugInGroup,
  ScenarioTemplate,
  TemplateEntry,
  TemplateBehaviour,
  TemplateBehaviours,
  TemplateRequirement,
} from '../../src/records/scenarioTemplate.ts';
import { uidsOf } from './parts/devicePlugin.ts';
import { type Words, wording } from './parts/wording.ts';

const { PRODUCT_TYPE, SHC_CLASSIC, SHC_QUOREL, SHC_VIRTUAL } = deviceVocabulary;
/**
 * These are the beginnings of device uids, which continue with the device type and an ending, as
 * in `${halvex}.BT-QQA.1.0`.
 */
const { WENRA_DEVICES: wenra, HALVEX_BLE: halvex, CORE } = PRODUCT_TYPE;
/**
 * Needed by two groups of lightsOff only, the light strip and the lamp with two halves.
 */
const lumora = 'Glow.Lumora';

/**
 * Takes types with their ending, so 'DYZ.1.0' is looked up as `${wenra}.DYZ.1.0`. flatMap puts
 * whatever uidsOf finds for the types into one flat list in the order of the arguments, which is
 * the form that Filter and Types take.
 */
const own = (...types: string[]) => types.flatMap((type) => uidsOf(`${wenra}.${type}`));

/**
 * The two fields left out are the ones template() fills from its own arguments, so a caller cannot
 * set them twice. Description stays allowed: template() spreads the rest last, so one given here
 * would win over the default key 'Description'. None of the templates gives one, which is why each
 * table of words has a Description entry.
 */
type Template = Omit<Exported<ScenarioTemplate>, 'localization' | 'ScenarioId'>;

/**
 * A ready-made set of rules. In its sentences a token ends at the next blank. The app itself says "When", "Then" and
 * the words between the parts.
 */
const template = (ScenarioId: string, texts: Words, rest: Template): Exported<ScenarioTemplate> => ({
  localization: wording(
    {
      MultipleValues: ['different values', 'verschiedene Werte'],
      Recipients: ['people', 'Personen'],
    },
    texts,
  ),
  ScenarioId,
  Description: 'Description',
  ...rest,
});

/**
 * Puts each class into an inner list of its own: needs('MotionDetection', 'Dimming') gives
 * [[MotionDetection], [Dimming]], each with Number 1. The outer lists must all be met, while
 * within an inner list one entry is enough, so this form asks for every class. Where one of
 * several will do, the entries have to share an inner list, as in lightsOff.
 */
const needs = (...classes: string[]): TemplateRequirement[][] =>
  classes.map((CapabilityClass) => [{ CapabilityClass, Number: 1 }]);

/** For what the plug-in writes into the rule itself. */
const selfMadeWith = (behaviourId: string, values: Record<string, unknown>): TemplateBehaviours => ({
  [behaviourId]: { AdvancedSettings: { [behaviourId]: values } },
});

/** One indoors or outdoors comes first, whatever the family calls it. The user may take another. */
const detectors = (first: 'DYZ' | 'DYZE'): PlugInGroup => ({
  Filter: own('DYZ.1.0', 'DYZE.1.0'),
  Selection: 'Single',
  AutoSelect: { Selection: 'First', Types: own(`${first}.1.0`) },
});
/**
 * Offered by lightOnMotion and lightsOff alike. There is no Selection: 'Single' as with the
 * detectors, and the sentences have a plural form for several lamps. ULZ2.1.0 has to stay in this
 * Filter for the lower brightness in lightOnMotion to have devices to apply to.
 */
const dimmers: PlugInGroup = {
  Filter: [...own('HLZ.1.0', 'ULZ2.1.0'), `${halvex}.BT-QQA.1.0`],
  AutoSelect: { TypeCategories: { TCLightId: {} } },
};

/** Both rules take the same detector and the same lamps. */
const seen = (Id: string): TemplateEntry => ({
  Id,
  PlugInGroup: { GroupId: 'detectors', SyncId: 'detector' },
  Behaviours: { Triggers: { WhenStateChanges: {} } },
});
/**
 * GroupId must be the key under which lightOnMotion lists its dimmers. SyncId ties the entries
 * Light and NoLight together; without it the second rule could switch off other lamps than the
 * first one switched on. The group called lamps in lightsOff has nothing to do with this constant.
 */
const lamps: TemplateEntry['PlugInGroup'] = { GroupId: 'dimmers', SyncId: 'lamps' };

/**
 * Two rules work as a pair. In the first, Motion triggers and Dark is an optional condition: it
 * spreads seen('Dark') for the group and SyncId, then replaces the trigger with a condition,
 * luminance below 30, so the order of the spread matters. Lamps go to 70, those matching ULZ2.1.0
 * to 40. The second rule listens to the same detector and, after a delay of 120 that the user may
 * change between 10 and 3600, dims the same lamps to 0. That 0 is read-only, since the rule's
 * sentence says "off".
 */
export const lightOnMotion = () =>
  template(
    'LightOnMotion',
    {
      LightOnMotion: ['Light on motion', 'Licht bei Bewegung'],
      Description: [
        'Lights your way, and switches off by itself.',
        'Leuchtet Ihnen den Weg und geht von selbst wieder aus.',
      ],
      LightOn: ['Light on', 'Licht an'],
      LightOnWhen: [
        '{Motion|[a detector:^pluginName]} sees somebody && it is darker than {Dark|[a certain value:^value]}',
        '{Motion|[ein Melder:^pluginName]} jemanden sieht && es dunkler ist als {Dark|[ein bestimmter Wert:^value]}',
      ],
      LightOnThen: [
        '{Light|[a dimmable lamp:^pluginName:^numPlugin dimmable lamps]} [goes:go] to {Light|[a brightness:^value]}',
        '[geht:gehen] {Light|[eine dimmbare Lampe:^pluginName:^numPlugin dimmbare Lampen]} auf {Light|[eine Helligkeit:^value]}',
      ],
      LightOff: ['Light off', 'Licht aus'],
      LightOffWhen: [
        '{LastMotion|[a detector:^pluginName]} has seen somebody',
        '{LastMotion|[ein Melder:^pluginName]} jemanden gesehen hat',
      ],
      LightOffThen: [
        '{NoLight|[a lamp:^pluginName:^numPlugin lamps]} [goes:go] off',
        '[geht:gehen] {NoLight|[eine Lampe:^pluginName:^numPlugin Lampen]} aus',
      ],
    },
    {
      Categories: ['LightingId'],
      PositionInCategory: 1,
      Image: '{resourceUrl}/light-on-motion.svg',
      RequiredPlugins: needs('MotionDetection', 'Dimming'),
      PlugInGroups: { detectors: detectors('DYZ'), dimmers },
      Rules: [
        {
          Description: 'LightOn',
          Steps: [
            {
              Id: 'LightOnStep',
              HyperLinkedWhen: 'LightOnWhen',
              HyperLinkedThen: 'LightOnThen',
              When: [
                seen('Motion'),
                {
                  ...seen('Dark'),
                  Optional: true,
                  Behaviours: { Conditions: { LuminanceIsBelow: { Values: { value: 30 } } } },
                },
              ],
              Then: [
                {
                  Id: 'Light',
                  PlugInGroup: lamps,
                  Actions: {
                    DimTo: {
                      Values: { value: 70 },
                      // On the ceiling they are brighter.
                      CustomValues: [{ Filter: own('ULZ2.1.0'), Values: { value: 40 } }],
                    },
                  },
                },
              ],
            },
          ],
        },
        {
          Description: 'LightOff',
          Steps: [
            {
              Id: 'LightOffStep',
              HyperLinkedWhen: 'LightOffWhen',
              HyperLinkedThen: 'LightOffThen',
              Delay: { Time: 120, ReadOnly: false, Range: { min: [10, 10], '50%': [60, 60], max: [3600] } },
              When: [seen('LastMotion')],
              Then: [
                {
                  Id: 'NoLight',
                  PlugInGroup: lamps,
                  Actions: { DimTo: { ReadOnly: true, Values: { value: 0 } } },
                },
              ],
            },
          ],
        },
      ],
    },
  );

/**
 * AutoSelect is empty, so it narrows nothing beyond the one uid in Filter. The function message
 * supplies what the sentence shows for ^_message: it takes the first stored behaviour and reads
 * the text from its notificationBody parameter. With nothing stored, or without that parameter, it
 * gives undefined instead of throwing.
 */
const notices: PlugInGroup = {
  Filter: ['NotificationSender.ORX.NotificationSender.1.0'],
  AutoSelect: {},
  BehaviourFunctions: { message: ([stored]) => stored?.value.params?.notificationBody?.value },
};

/** Tells the user who makes the rule; the text is one of the template's own. */
const notice = (text: string): TemplateEntry => ({
  Id: 'Notice',
  PlugInGroup: { GroupId: 'notices', ReadOnly: true },
  Actions: selfMadeWith('SendNotice', {
    notificationBody: `{${text}}`,
    recipientAccountNames: '^currentUser',
    sendLimitCount: 3,
    sendLimitInterval: 'Day',
  }),
});
/**
 * Used by openWindows and leakAlarm, whose Then part is the same entry made by notice(). All three
 * tokens name Notice, so the Id in notice() must keep that name. The German sentence begins with
 * its verb because it continues the app's own word for "Then"; the German Then sentences of the
 * other templates do the same.
 */
const noticeText: Words[string] = [
  '{Notice|[a service:^serviceName:the app]} says: {Notice|[a text:^_message]} (To: {Notice|[somebody:^recipientAccountNames]})',
  'meldet {Notice|[ein Dienst:^serviceName:die App]} Folgendes: {Notice|[ein Text:^_message]} (An: {Notice|[jemanden:^recipientAccountNames]})',
];

/**
 * One rule with one trigger and one notice. selfMadeWith nests the settings under the behaviour's
 * name twice, so the trigger becomes { WhenOpenForLonger: { AdvancedSettings: { WhenOpenForLonger:
 * { time: 900 } } } }. notice('WindowOpenText') puts '{WindowOpenText}' into the message, a
 * reference to the text of that name in this table, so the key must exist here. Filter admits
 * every listed sensor, but AutoSelect names the type TWindowId, so sensors of another type are not
 * chosen beforehand. Both capability classes must be present in the home.
 */
export const openWindows = () =>
  template(
    'OpenWindows',
    {
      OpenWindows: ['Tell me about open windows', 'Offene Fenster melden'],
      Description: [
        'Nobody heats the garden: you hear of windows that stay open.',
        'Niemand heizt den Garten: Sie erfahren, wenn ein Fenster offen bleibt.',
      ],
      WindowOpen: ['Window left open', 'Fenster offen geblieben'],
      WindowOpenWhen: [
        '{Window|[a window:^pluginName:one of ^numPlugin windows]} is open for longer than {Window|[a while:^value]}',
        '{Window|[ein Fenster:^pluginName:eines von ^numPlugin Fenstern]} länger offen ist als {Window|[eine Weile:^value]}',
      ],
      NoticeThen: noticeText,
      WindowOpenText: ['A window is still open.', 'Ein Fenster ist noch offen.'],
    },
    {
      Categories: ['DoorsId'],
      PositionInCategory: 1,
      Image: '{resourceUrl}/open-windows.svg',
      RequiredPlugins: needs('OpenCloseDetection', 'NotificationMessage'),
      PlugInGroups: {
        sensors: {
          Filter: [...own('DZL.1.0'), `${halvex}.BT-DZL.1.0`],
          AutoSelect: { TypeCategories: { TCWindowId: { Types: ['TWindowId'] } } },
        },
        notices,
      },
      Rules: [
        {
          Description: 'WindowOpen',
          Steps: [
            {
              Id: 'WindowOpenStep',
              HyperLinkedWhen: 'WindowOpenWhen',
              HyperLinkedThen: 'NoticeThen',
              When: [
                {
                  Id: 'Window',
                  PlugInGroup: { GroupId: 'sensors' },
                  Behaviours: { Triggers: selfMadeWith('WhenOpenForLonger', { time: 900 }) },
                },
              ],
              Then: [notice('WindowOpenText')],
            },
          ],
        },
      ],
    },
  );

/**
 * Built like openWindows, but the requirement names a kind of device instead of a capability
 * class, and does so without the ending 1.0 that the Filter uses. The word Leak plays two parts:
 * as a key of the texts it is the title of the rule, and as an Id it is the entry that the tokens
 * in LeakWhen refer to. WhenWet is read-only and has no value, so the sentence offers only the
 * sensor to choose.
 */
export const leakAlarm = () =>
  template(
    'LeakAlarm',
    {
      LeakAlarm: ['Water on the floor', 'Wasser auf dem Boden'],
      Description: [
        'You hear of a leak before your neighbors do.',
        'Sie erfahren von einem Leck, bevor es die Nachbarn tun.',
      ],
      Leak: ['Leak', 'Leck'],
      LeakWhen: [
        '{Leak|[a water sensor:^pluginName:one of ^numPlugin sensors]} finds water',
        '{Leak|[ein Wassermelder:^pluginName:einer von ^numPlugin Meldern]} Wasser findet',
      ],
      NoticeThen: noticeText,
      LeakText: ['There is water on the floor.', 'Auf dem Boden ist Wasser.'],
    },
    {
      Categories: ['SecurityId'],
      PositionInCategory: 2,
      Image: '{resourceUrl}/leak-alarm.svg',
      RequiredPlugins: [[{ Plugin: `${wenra}.WLS`, Number: 1 }]],
      PlugInGroups: { sensors: { Filter: own('WLS.1.0'), AutoSelect: {} }, notices },
      Rules: [
        {
          Description: 'Leak',
          Steps: [
            {
              Id: 'LeakStep',
              HyperLinkedWhen: 'LeakWhen',
              HyperLinkedThen: 'NoticeThen',
              When: [
                {
                  Id: 'Leak',
                  PlugInGroup: { GroupId: 'sensors' },
                  Behaviours: { Triggers: { WhenWet: { ReadOnly: true } } },
                },
              ],
              Then: [notice('LeakText')],
            },
          ],
        },
      ],
    },
  );

/**
 * Covers the three types of central unit with the same uids that centralUnit() in unit.ts declares
 * as DeviceUid. The two lists have to agree, or goodMorning and lightsOff find no device to carry
 * their triggers. Both templates mark the choice read-only, so the user never has to pick a unit.
 */
const unit: PlugInGroup = {
  Filter: [SHC_QUOREL, SHC_VIRTUAL, SHC_CLASSIC].map((type) => `${CORE}.${type}.1.0`),
  AutoSelect: {},
};

/**
 * Both rules of goodMorning use this for their Then part. The Id differs, Up and UpToo, because
 * each sentence looks for its own entry, while the SyncId keeps the chosen shutters the same in
 * both. 100 is fully open and read-only, matching the word "opens" in the sentences.
 */
const raised = (Id: string): TemplateEntry => ({
  Id,
  PlugInGroup: { GroupId: 'shutters', SyncId: 'shutters' },
  Actions: { MoveTo: { ReadOnly: true, Values: { value: 100 } } },
});

/**
 * Two independent rules raise the same shutters, one by the clock and one by brightness; whichever
 * comes second finds them at 100 already, unless somebody has moved them since. The start time is
 * left as the string '^getBackendTime(07:30)', to be worked out later. The texts repeat what the
 * settings say: half past seven stands in the Description and Monday to Friday is the title for
 * dayOfWeek 31, so change them together. LuminanceRisesAbove comes without a value on purpose,
 * unlike the condition in lightOnMotion with its 30. detectors('DYZE') puts the other detector
 * type first than lightOnMotion does.
 */
export const goodMorning = () =>
  template(
    'GoodMorning',
    {
      GoodMorning: ['Good morning', 'Guten Morgen'],
      Description: [
        'Lets the day in, at half past seven or with the sun.',
        'Lässt den Tag herein, um halb acht oder mit der Sonne.',
      ],
      Early: ['Monday to Friday', 'Montag bis Freitag'],
      EarlyWhen: [
        'it is {Time|[a certain time:^value]}',
        'es so weit ist: {Time|[eine bestimmte Zeit:^value]}',
      ],
      EarlyThen: [
        '{Up|[a shutter:^pluginName:^numPlugin shutters]} [opens:open]',
        '[öffnet sich:öffnen sich] {Up|[ein Rollladen:^pluginName:^numPlugin Rollläden]}',
      ],
      Bright: ['With the sun', 'Mit der Sonne'],
      BrightWhen: [
        '{Sun|[a detector:^pluginName]} finds it brighter than {Sun|[a certain value:^value]}',
        'es an {Sun|[einem Melder:^pluginName]} heller wird als {Sun|[ein bestimmter Wert:^value]}',
      ],
      BrightThen: [
        '{UpToo|[a shutter:^pluginName:^numPlugin shutters]} [opens:open]',
        '[öffnet sich:öffnen sich] {UpToo|[ein Rollladen:^pluginName:^numPlugin Rollläden]}',
      ],
    },
    {
      Categories: ['OutsideId'],
      PositionInCategory: 1,
      Image: '{resourceUrl}/good-morning.svg',
      Layer: generalStatic.LAYER_TYPE.ZELVIO,
      RequiredPlugins: needs('ShutterLevel'),
      PlugInGroups: {
        unit,
        shutters: { Filter: own('ULK2.1.0'), AutoSelect: {} },
        detectors: detectors('DYZE'),
      },
      Rules: [
        {
          Description: 'Early',
          Steps: [
            {
              Id: 'EarlyStep',
              HyperLinkedWhen: 'EarlyWhen',
              HyperLinkedThen: 'EarlyThen',
              Delay: { Time: 30, ReadOnly: true, DisplayTime: 30 },
              When: [
                {
                  Id: 'Time',
                  PlugInGroup: { GroupId: 'unit', ReadOnly: true },
                  Behaviours: {
                    Triggers: selfMadeWith('WhenPointInTime', {
                      startTime: '^getBackendTime(07:30)',
                      recurrenceInterval: 1,
                      dayOfWeek: 31,
                    }),
                  },
                },
              ],
              Then: [raised('Up')],
            },
          ],
        },
        {
          Description: 'Bright',
          Steps: [
            {
              Id: 'BrightStep',
              HyperLinkedWhen: 'BrightWhen',
              HyperLinkedThen: 'BrightThen',
              When: [
                {
                  Id: 'Sun',
                  PlugInGroup: { GroupId: 'detectors' },
                  // How bright, the user has to say.
                  Behaviours: { Triggers: { LuminanceRisesAbove: {} } },
                },
              ],
              Then: [raised('UpToo')],
            },
          ],
        },
      ],
    },
  );

/**
 * One object for the dimmable lamps, the bright ones and those with two halves. The last spreads
 * it and adds settings of its own; the other two refer to it directly, so it must not be changed
 * in place.
 */
const dark: TemplateBehaviour = { ReadOnly: true, Values: { value: 0 } };
/** Not every home has lamps of each kind. */
const off = (Id: string, GroupId: string, Actions: TemplateEntry['Actions']): TemplateEntry => ({
  Id,
  PlugInGroup: { GroupId },
  Optional: true,
  Actions,
});

/**
 * One trigger by hand and four optional actions, one for each kind of lamp. The four sentences
 * joined with ' && ' stand in the same order as the entries Dark, Dimmed, Bright and Halves, and a
 * new kind needs a group, a sentence in both languages and an entry. needs(...).flat() wrapped in
 * a list gives [[OnOffSwitch, Dimming]], so a home with either class gets the template. Lamps with
 * two halves get 0 for the whole and also for top and bottom.
 */
export const lightsOff = () =>
  template(
    'LightsOff',
    {
      LightsOff: ['Lights off', 'Licht aus'],
      Description: [
        'One tap in the app, and you can go to bed.',
        'Einmal in der App getippt, und Sie können schlafen gehen.',
      ],
      Off: ['Lights off', 'Licht aus'],
      // The app has nothing to fill in.
      OffWhen: ['somebody starts the rule in the app{Hand|}', 'jemand die Regel in der App startet{Hand|}'],
      OffThen: [
        [
          '{Dark|[a lamp:^pluginName:^numPlugin lamps]} [goes:go] off',
          '{Dimmed|[a dimmable lamp:^pluginName:^numPlugin dimmable lamps]} [goes:go] off',
          '{Bright|[another lamp:^pluginName:^numPlugin other lamps]} [goes:go] off',
          '{Halves|[a lamp with two halves:^pluginName:^numPlugin lamps with two halves]} [goes:go] off',
        ].join(' && '),
        [
          '[geht:gehen] {Dark|[eine Lampe:^pluginName:^numPlugin Lampen]} aus',
          '[geht:gehen] {Dimmed|[eine dimmbare Lampe:^pluginName:^numPlugin dimmbare Lampen]} aus',
          '[geht:gehen] {Bright|[eine weitere Lampe:^pluginName:^numPlugin weitere Lampen]} aus',
          '[geht:gehen] {Halves|[eine Lampe mit zwei Hälften:^pluginName:^numPlugin Lampen mit zwei Hälften]} aus',
        ].join(' && '),
      ],
    },
    {
      Categories: ['LightingId'],
      PositionInCategory: 2,
      Image: '{resourceUrl}/lights-off.svg',
      RequiredPlugins: [needs('OnOffSwitch', 'Dimming').flat()],
      PlugInGroups: {
        unit,
        lamps: { Filter: own('HLL.1.0', 'ULL2.1.1'), AutoSelect: { TypeCategories: { TCLightId: {} } } },
        dimmers,
        bright: { Filter: [`${lumora}.LightStrip.2.0`, `${halvex}.BT-KWA.1.0`], AutoSelect: {} },
        twoHalves: { Filter: [`${lumora}.Luminaire.2.0`], AutoSelect: {} },
      },
      Rules: [
        {
          Description: 'Off',
          Steps: [
            {
              Id: 'OffStep',
              HyperLinkedWhen: 'OffWhen',
              HyperLinkedThen: 'OffThen',
              When: [
                {
                  Id: 'Hand',
                  PlugInGroup: { GroupId: 'unit', ReadOnly: true },
                  Behaviours: { Triggers: { RunFromUi: { ReadOnly: true } } },
                },
              ],
              Then: [
                off('Dark', 'lamps', { SwitchOff: { ReadOnly: true } }),
                off('Dimmed', 'dimmers', { DimTo: dark }),
                off('Bright', 'bright', { DimTo: dark }),
                off('Halves', 'twoHalves', {
                  DimLamp: {
                    ...dark,
                    AdvancedSettings: { DimLampTop: { value: 0 }, DimLampBottom: { value: 0 } },
                  },
                }),
              ],
            },
          ],
        },
      ],
    },
  );
