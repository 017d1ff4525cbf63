import type { Texts } from './texts.ts';

/** The settings menu and the pages behind it. */
export const settingsTexts = {
  SettingsMenuUnitTag: ['Central unit', 'Zentrale'],
  SettingsMenuNetworkTag: ['Network and Wi-Fi', 'Netzwerk und WLAN'],
  SettingsMenuUpdateTag: ['Software update', 'Softwareaktualisierung'],
  SettingsMenuRoomsTag: ['Rooms', 'Räume'],
  SettingsMenuHomeTag: ['My home', 'Mein Zuhause'],
  SettingsMenuUsersTag: ['Users', 'Benutzer'],
  SettingsMenuDriversTag: ['Drivers', 'Treiber'],
  SettingsMenuPrivacyTag: ['Data and privacy', 'Daten und Datenschutz'],
  SettingsMenuGeneralTag: ['Language and notifications', 'Sprache und Benachrichtigungen'],
  SettingsLegalTag: ['Legal information', 'Rechtliches'],
  SettingsMenuRegistrationTag: ['Register a central unit', 'Zentrale registrieren'],
  SettingsMenuResetTag: ['Reset the central unit', 'Zentrale zurücksetzen'],

  AccessControlTag: ['Control', 'Steuern'],
  AccessControlDescription: [
    'Switch devices, run rules and see what is going on at home.',
    'Geräte schalten, Regeln ausführen und sehen, was zu Hause los ist.',
  ],
  AccessConfigureTag: ['Configure', 'Einrichten'],
  AccessConfigureDescription: [
    'Also add and remove devices, and write rules.',
    'Außerdem Geräte hinzufügen und entfernen sowie Regeln anlegen.',
  ],

  Logging1HourTag: ['1 hour', '1 Stunde'],
  Logging6HoursTag: ['6 hours', '6 Stunden'],
  Logging1DayTag: ['1 day', '1 Tag'],
  Logging3DaysTag: ['3 days', '3 Tage'],
  Logging1WeekTag: ['1 week', '1 Woche'],
} satisfies Texts;
