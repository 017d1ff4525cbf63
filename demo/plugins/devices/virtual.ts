/*
 * Declares plug-ins for what has no hardware of its own to show: states that rules and people
 * switch, notifications, text messages, e-mails and the presence of phones. The senders exist for
 * their rule actions. Each such action comes from `selfMadeAction`, whose `valuesOf` turns what
 * the editor has stored into the values that the action gets, and an editor is added as `Js`. All
 * devices but the state are kept off the devices page.
 */
import { deviceVocabulary } from '../../../src/config/deviceVocabulary.ts';
import { homeVocabulary } from '../../../src/config/homeVocabulary.ts';
import type { Device } from '../../../src/records/records.ts';
import type { ActionDeclaration } from '../../../src/records/ruleDeclarations.ts';
import { type Capability, flagSwitch } from '../parts/capabilities.ts';
import { devicePlugin, type Kind } from '../parts/devicePlugin.ts';
import { core } from '../parts/host.ts';
import {
  mailEditor,
  messageText,
  messageWords,
  noticeEditor,
  RecipientsPage,
  textMessageEditor,
} from '../parts/messageEditors.tsx';
import { wordList } from '../parts/reports.ts';
import { selfMadeAction } from '../parts/ruleParts.ts';
import { typeCategories } from '../parts/uses.ts';

const { PRODUCT_TYPE, internalStateId } = deviceVocabulary;
const { VARIABLE_ACTUATOR } = PRODUCT_TYPE;

/**
 * `flagSwitch` supplies the switch on the tile, the triggers, the conditions and the actions
 * "switch on" and "switch off" for `value`. It is the variant without a timer, so rules can't
 * switch a state on for some minutes. The report uses the same tags, `On` and `Off`, as the
 * switch.
 */
export const states = () =>
  devicePlugin({
    name: ['States', 'Zustände'],
    product: VARIABLE_ACTUATOR,
    type: 'Virtual',
    devices: [
      {
        uid: `${VARIABLE_ACTUATOR}.VariableActuator.2.0`,
        name: ['State', 'Zustand'],
        icon: 'state',
        uses: typeCategories('TCStatesId'),
        capabilities: [
          flagSwitch('BooleanStateActuator', 'value', {
            klass: 'BooleanState',
            name: ['State', 'Zustand'],
            about: ['Vacation, guests, or what you like', 'Urlaub, Gäste oder was Sie möchten'],
          }),
        ],
        reports: [
          wordList('BooleanStateActuator', 'value', ['On and off', 'An und aus'], {
            true: 'On',
            false: 'Off',
          }),
        ],
        // The app's own states have a name in every language.
        more: {
          // A state whose tag says `Vacation` asks for `VacationName` and is called "Vacation" or
          // "Urlaub". One without the tag asks for `undefinedName`, which has no text in these
          // words. The name from `config` steps in only if the lookup gives null or undefined; an
          // empty string would stay.
          GetDeviceName: ({ config, tags }: Device) =>
            core.localize(`${tags?.[internalStateId]}Name`, false, true) ?? config.name,
        },
      },
    ],
    words: {
      StateTag: ['State', 'Zustand'],
      BooleanState: ['State', 'Zustand'],
      HomeAwayName: ['At home', 'Zu Hause'],
      VacationName: ['Vacation', 'Urlaub'],
    },
  });

/**
 * Product, start of the uid and namespace of the action: all three have to agree, so they share
 * this constant.
 */
const notices = 'NotificationSender.ORX';

/** Says a text to people, but not more often than they like. */
const sendNotice = selfMadeAction('SendNotice', 'NotificationMessage', {
  type: 'SendNotification',
  namespace: notices,
  // The defaults apply to values that are undefined, not to null. With nothing chosen, the result
  // is an empty text, no recipients and a limit of 10 per `Day`. One recipient may come as a bare
  // string: "a" becomes ["a"], while ["a", "b"] stays a flat list of two.
  valuesOf: ({
    notificationBody = '',
    recipientAccountNames = [],
    sendLimitCount = 10,
    sendLimitInterval = 'Day',
  }) => ({
    notificationBody,
    recipientAccountNames: [recipientAccountNames].flat(),
    sendLimitCount,
    sendLimitInterval,
  }),
});

/**
 * The interaction is hidden and has neither triggers nor conditions, so rules can send a
 * notification but not react to one. `messageText` gets the names of the two values that
 * `sendNotice` also reads; they have to match. `NoticeBody` is the same in both languages because
 * it is nothing but a placeholder.
 */
export const notificationSender = () =>
  devicePlugin({
    name: ['Notifications', 'Benachrichtigungen'],
    product: notices,
    type: 'VirtualAddIn',
    devices: [
      {
        uid: `${notices}.NotificationSender.1.0`,
        name: ['Notifications', 'Benachrichtigungen'],
        icon: 'speaker',
        uses: [],
        capabilities: [
          {
            interaction: {
              CapabilityClass: 'NotificationMessage',
              CapabilityType: 'NotificationMessage',
              IsHidden: true,
              Triggers: [],
              Conditions: [],
            },
            actions: {
              CapabilityClass: 'NotificationMessage',
              CapabilityType: 'NotificationMessage',
              Action: 'notificationBody',
              Description: 'NotificationMessageDesc',
              Actions: [{ ...sendNotice, Js: noticeEditor }],
            },
            valueText: messageText('notificationBody', 'recipientAccountNames'),
            words: {
              NotificationMessage: ['Notification', 'Benachrichtigung'],
              NotificationMessageDesc: [
                'Tell somebody on the phone',
                'Jemandem auf dem Telefon Bescheid geben',
              ],
              SendNotice: ['send a notification', 'Benachrichtigung senden'],
            },
          },
        ],
        more: { HideOnDevicesPage: true },
      },
    ],
    words: {
      ...messageWords,
      NoticeTitle: ['A rule has a message', 'Eine Regel meldet sich'],
      NoticeBody: ['{Text}', '{Text}'],
      NoticeWindowOpen: ['The kitchen window is still open.', 'Das Küchenfenster ist noch offen.'],
      NoticeMotionAway: ['Motion while nobody is at home.', 'Bewegung, obwohl niemand zu Hause ist.'],
    },
    more: {
      JsPages: { recipients: RecipientsPage },
      Messages: { RuleNotice: { Title: 'NoticeTitle', Body: 'NoticeBody' } },
    },
  });

const sender = 'MessageSender.ORX';
/**
 * `wayOut` uses these ids as class names and derives the tag of the description from them. The
 * words `SmsDesc` and `EmailDesc` further down fit only as long as the ids are `Sms` and `Email`.
 */
const { EMAIL_ID, SMS_ID } = homeVocabulary.SPECIAL_DEVICES_IDS;

/** A way to reach people outside of the app. */
function wayOut(
  klass: string,
  name: readonly [string, string],
  type: string,
  target: string,
  Js: ActionDeclaration['Js'],
): Capability {
  const send = selfMadeAction(type, klass, {
    type,
    namespace: sender,
    // `target` is the name of the value that says whom to reach. With "phoneNumber" and only the
    // text "Hi" filled in, this gives { text: "Hi", phoneNumber: "" }. Null and undefined become
    // empty strings, and other values are dropped.
    valuesOf: (values) => ({ text: values.text ?? '', [target]: values[target] ?? '' }),
  });
  return {
    actions: {
      CapabilityClass: klass,
      CapabilityType: klass,
      Action: 'text',
      Description: `${klass}Desc`,
      Actions: [{ ...send, Js }],
    },
    valueText: messageText('text', target),
    words: { [klass]: name, [type]: ['send', 'senden'] },
  };
}

/**
 * Spread first into both devices, so what they state themselves wins. They share the one `more`
 * object.
 */
const hidden: Kind = { icon: 'speaker', uses: [], more: { HideOnDevicesPage: true } };

/**
 * The two devices differ in class, action, target and editor; `wayOut` does the rest. It names a
 * description tag without giving its text, so those texts stand here. Both messages share
 * `SentBody` and have a title each.
 */
export const messageSenders = () =>
  devicePlugin({
    name: ['Text messages and e-mails', 'SMS und E-Mails'],
    product: sender,
    type: 'VirtualAddIn',
    devices: [
      {
        ...hidden,
        uid: `${sender}.Sms.1.0`,
        name: ['Text messages', 'SMS'],
        capabilities: [
          wayOut(SMS_ID, ['Text message', 'SMS'], 'SendTextMessage', 'phoneNumber', textMessageEditor),
        ],
      },
      {
        ...hidden,
        uid: `${sender}.Email.1.0`,
        name: ['E-mails', 'E-Mails'],
        capabilities: [wayOut(EMAIL_ID, ['E-mail', 'E-Mail'], 'SendMail', 'address', mailEditor)],
      },
    ],
    words: {
      ...messageWords,
      SmsDesc: ['Also reaches people without the app', 'Erreicht auch Menschen ohne die App'],
      EmailDesc: ['For things that can wait', 'Für Dinge, die warten können'],
      SentSmsTitle: ['Text message sent', 'SMS gesendet'],
      SentMailTitle: ['E-mail sent', 'E-Mail gesendet'],
      SentBody: ['To {Recipient}: {Text}', 'An {Recipient}: {Text}'],
    },
    more: {
      Messages: {
        TextMessageSent: { Title: 'SentSmsTitle', Body: 'SentBody' },
        MailSent: { Title: 'SentMailTitle', Body: 'SentBody' },
      },
    },
  });

const presence = 'Presence.ORX';

/**
 * Without capabilities or uses, the phone offers rules nothing here; the plug-in gives it a name
 * and an icon.
 */
export const presencePhones = () =>
  devicePlugin({
    name: ['Presence', 'Anwesenheit'],
    product: presence,
    type: 'Virtual',
    devices: [
      {
        uid: `${presence}.PresenceDevice.1.0`,
        name: ['Phone', 'Telefon'],
        icon: 'state',
        uses: [],
        more: { HideOnDevicesPage: true },
      },
    ],
  });
