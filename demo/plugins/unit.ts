/*
 * Describes the central unit as a plug-in: the messages it can show, the triggers it offers to
 * rules, and one supported device for each of its three types. The table of messages is read
 * twice, once for the words and once for the message templates, and both times the keys are formed
 * from the type of the message in the same way. centralUnit() puts everything together into a new
 * record on each call, while the declarations inside are shared.
 */
import { mapValues } from 'es-toolkit';
import { deviceVocabulary } from '../../src/config/deviceVocabulary.ts';
import { homeVocabulary } from '../../src/config/homeVocabulary.ts';
import type { MessageButton, MessageTemplate } from '../../src/records/messageRecord.ts';
import type { Exported, PluginRecord, SupportedDevice } from '../../src/records/pluginRecord.ts';
import type {
  BehaviourDeclaration,
  InteractionCapabilityDeclaration,
} from '../../src/records/ruleDeclarations.ts';
import { calendar, calendarText, calendarWords } from './calendar.ts';
import { core } from './parts/host.ts';
import { valueTexts } from './parts/valueTexts.ts';
import { type Words, wording } from './parts/wording.ts';

const { PRODUCT_TYPE, SHC_CLASSIC, SHC_QUOREL, SHC_VIRTUAL, SHC_TYPE } = deviceVocabulary;
const { SPECIAL_DEVICES_IDS } = homeVocabulary;

/** A device that was removed since is not among them. */
const showDevice: MessageButton['OnAction'] = ({ devices: [deviceId] }) =>
  core.links.goTo(deviceId ? `/device/${deviceId}` : '/devices');
/**
 * showDevice looks at the first device of the message only. With an id it opens that device's
 * page; when the list is empty, the id is undefined and the list of devices opens instead.
 */
const deviceLink: MessageButton[] = [{ Name: 'ShowDevice', OnAction: showDevice }];
/**
 * The Name is a key of texts, as it is for deviceLink, so a new button needs its words there.
 */
const updateLink: MessageButton[] = [
  { Name: 'ShowUpdate', OnAction: () => core.links.goTo('/softwareUpdate') },
];

/**
 * What differs from message to message. The type is not repeated inside, since it is the key in
 * the table.
 */
interface Template {
  /**
   * English first, then German, here and in body.
   */
  title: readonly [string, string];
  /**
   * Names in braces, such as {DeviceName}, stay in the text as placeholders and must be the same
   * in both languages.
   */
  body: readonly [string, string];
  icon?: string;
  /**
   * Set for smoke alone, the one message here that asks for this.
   */
  takeOver?: MessageTemplate['TakeOver'];
  actions?: MessageButton[];
}

/** All messages of the central unit. */
const messages: Record<string, Template> = {
  DeviceLowBattery: {
    title: ['Weak battery', 'Schwache Batterie'],
    body: [
      'The battery of {DeviceName} ({LocationName}) is almost empty.',
      'Die Batterie von {DeviceName} ({LocationName}) ist fast leer.',
    ],
    icon: 'GR_Icons_System_battery_low',
    actions: deviceLink,
  },
  DeviceUnreachable: {
    title: ['Device not reachable', 'Gerät nicht erreichbar'],
    body: [
      '{DeviceName} ({LocationName}) does not answer. Check whether it has power.',
      '{DeviceName} ({LocationName}) antwortet nicht. Prüfen Sie, ob das Gerät Strom hat.',
    ],
    icon: 'GR_Icons_System_connection_error',
    actions: deviceLink,
  },
  SmokeDetected: {
    title: ['Smoke!', 'Rauch!'],
    body: [
      '{DeviceName} ({LocationName}) has detected smoke.',
      '{DeviceName} ({LocationName}) hat Rauch erkannt.',
    ],
    takeOver: 'Security',
    icon: 'GR_Icons_Device_smoke',
  },
  ShcUpdateAvailable: {
    title: ['Update available', 'Aktualisierung verfügbar'],
    body: [
      'Version {Version} is ready for your central unit.',
      'Version {Version} steht für Ihre Zentrale bereit.',
    ],
    actions: updateLink,
  },
  ShcUpdateCompleted: {
    title: ['Update installed', 'Aktualisierung installiert'],
    body: ['Your central unit now runs version {Version}.', 'Ihre Zentrale hat jetzt Version {Version}.'],
  },
  ShcUpdateCanceled: {
    title: ['Update canceled', 'Aktualisierung abgebrochen'],
    body: [
      'The update was not installed. Try again later.',
      'Die Aktualisierung wurde nicht installiert. Versuchen Sie es später noch einmal.',
    ],
  },
  AppAddedToShc: {
    title: ['New in your home', 'Neu in Ihrem Zuhause'],
    body: ['{AppName} was installed.', '{AppName} wurde installiert.'],
  },
  AppUpdatedOnShc: {
    title: ['Updated', 'Aktualisiert'],
    body: ['{AppName} has a new version.', '{AppName} hat eine neue Version.'],
  },
};

/**
 * The last spread turns each message into two entries: SmokeDetected gives SmokeDetectedTitle and
 * SmokeDetectedBody. As later entries win, a calendar word or a message with the same key as an
 * earlier text would silently replace it. The key for "By hand" comes from the vocabulary, because
 * ruleVocabulary uses the same id as its CapabilityClass.
 */
const texts: Words = {
  ShowDevice: ['Show device', 'Gerät anzeigen'],
  ShowUpdate: ['Show update', 'Aktualisierung anzeigen'],
  Unit: ['Central unit', 'Zentrale'],
  ...calendarWords,
  [SPECIAL_DEVICES_IDS.ViaUiId]: ['By hand', 'Von Hand'],
  ViaUiDesc: ['When somebody starts the rule in the app', 'Wenn jemand die Regel in der App startet'],
  VirtualResident: ['Lived-in look', 'Anwesenheit vortäuschen'],
  VirtualResidentDesc: ['Times of its own choice', 'Zu wechselnden Zeiten'],
  VirtualResidentInitiator: ['switches on', 'einschaltet'],
  VirtualResidentFollower: ['switches off again', 'wieder ausschaltet'],
  RunFromUi: ['started in the app', 'in der App gestartet'],
  ...Object.fromEntries(
    Object.entries(messages).flatMap(([type, { title, body }]) => [
      [`${type}Title`, title],
      [`${type}Body`, body],
    ]),
  ),
};

/** Only the app's wizard writes these; the setting makes it find its times again. */
const lifelike = (Id: string, DomainModelTriggerType: string): BehaviourDeclaration => ({
  Id,
  DomainModelTriggerType,
  IsCustom: true,
  SkipDefaultAction: true,
  AdvancedSettings: [{ Id }],
});

/**
 * All three unit types share this list. RunFromUi is the trigger that the lightsOff template
 * relies on, so its Id must not change alone. VirtualResident is hidden, as its two triggers are
 * not for picking by hand; their Ids are also keys in texts.
 */
const ruleVocabulary: InteractionCapabilityDeclaration[] = [
  calendar,
  {
    CapabilityClass: SPECIAL_DEVICES_IDS.ViaUiId,
    CapabilityType: 'ViaUi',
    Description: 'ViaUiDesc',
    Triggers: [{ Id: 'RunFromUi', NoUiValue: true }],
    Conditions: [],
  },
  {
    CapabilityClass: 'VirtualResident',
    CapabilityType: 'VirtualResident',
    Description: 'VirtualResidentDesc',
    IsHidden: true,
    Triggers: [
      lifelike('VirtualResidentInitiator', 'Initiator'),
      lifelike('VirtualResidentFollower', 'Follower'),
    ],
    Conditions: [],
  },
];

/**
 * Passes on keys, not words, and they have to be formed exactly as in texts. Fields that a message
 * does not set end up as undefined.
 */
const template = (type: string, { icon, takeOver, actions }: Template): MessageTemplate => ({
  Title: `${type}Title`,
  Body: `${type}Body`,
  Icon: icon,
  TakeOver: takeOver,
  Actions: actions,
});

/**
 * mapValues keeps the keys of the table and passes each one along as the type. The DeviceUid must
 * match the unit group in templates.ts. valueTexts is spread last, so any field it returns takes
 * precedence over those above it.
 */
export const centralUnit = (): Exported<PluginRecord> => ({
  localization: wording(texts),
  SHCSupported: Object.values(SHC_TYPE),
  ProductType: PRODUCT_TYPE.CORE,
  AppName: 'Unit',
  Messages: mapValues(messages, (given, type) => template(type, given)),
  SupportedDevices: [SHC_QUOREL, SHC_VIRTUAL, SHC_CLASSIC].map((type): SupportedDevice => ({
    DeviceUid: `${PRODUCT_TYPE.CORE}.${type}.1.0`,
    Description: 'Unit',
    Icon: 'GR_Icons_Device_unit',
    HideOnDevicesPage: true,
    TypeCategories: [],
    DeviceSummary: [],
    InteractionCapabilities: ruleVocabulary,
    ActionMapping: [],
    ...valueTexts([{ interaction: calendar, valueText: calendarText, words: {} }]),
  })),
});
