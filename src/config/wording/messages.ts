import type { Texts } from './texts.ts';

/** The messages of the home, and which of them the phone shows while the app is closed. */
export const messageTexts = {
  NoMessages: ['No messages yet', 'Noch keine Nachrichten'],
  Accessibility_Message_Read: ['Read', 'Gelesen'],
  Accessibility_Message_Unread: ['Unread', 'Ungelesen'],
  Accessibility_Message_Alert: ['Warning', 'Warnung'],

  // Where a message names something that is not known any more
  DeletedRuleName: ['Deleted rule', 'Gelöschte Regel'],
  UnknownAppName: ['Unknown App Name', 'Unbekannter Name der App'],
  UnknownAppVersion: ['Unknown App Version', 'Unbekannte Version der App'],
  UnknownDeviceGroup: ['Unknown Device Group', 'Unbekannte Gerätegruppe'],
  UnknownDeviceType: ['Unknown Device Type', 'Unbekannter Gerätetyp'],
  UnknownHttpRequest: ['Unknown HTTP Request', 'Unbekannte HTTP-Anfrage'],
  UnknownMeterId: ['Unknown Meter ID', 'Unbekannte Zählernummer'],
  UnknownSerialNumber: ['Unknown Serial Number', 'Unbekannte Seriennummer'],
  UnknownSituationCode: ['Unknown Situation Code', 'Unbekannter Statuscode'],
  UnknownUrl: ['Unknown URL', 'Unbekannte Adresse'],

  SettingsPushNotificationsHeader: ['Notifications', 'Benachrichtigungen'],
  PushNotificationScenariosTag: ['Your rules', 'Ihre Regeln'],
  PushNotificationScenariosBody: ['What your rules have to tell you', 'Was Ihre Regeln Ihnen mitteilen'],
  BatteryWarningTag: ['Weak batteries', 'Schwache Batterien'],
  BatteryWarningBody: ['When a device needs a new one soon', 'Wenn ein Gerät bald eine neue braucht'],
  ConnectionIssuesTag: ['Unreachable devices', 'Nicht erreichbare Geräte'],
  ConnectionIssuesBody: [
    'When a device no longer answers your central unit',
    'Wenn ein Gerät Ihrer Zentrale nicht mehr antwortet',
  ],
  NotificationsNotAllowedTag: [
    'This phone cannot get notifications yet. Allow them in its settings, then close the app and open it again.',
    'Dieses Telefon kann noch keine Benachrichtigungen bekommen. Erlauben Sie das in seinen Einstellungen, schließen Sie dann die App und öffnen Sie sie wieder.',
  ],
} satisfies Texts;
