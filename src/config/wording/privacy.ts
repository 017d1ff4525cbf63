import type { Texts } from './texts.ts';

/** What the system records about the home, and how to be rid of it. */
export const privacyTexts = {
  SettingsDeviceLoggingTag: ['Data and privacy', 'Daten und Datenschutz'],
  SettingsDeviceLoggingTitle: ['What happens at home', 'Was zu Hause geschieht'],
  SettingsDeviceLoggingText: [
    'Your central unit can record when devices switch and what sensors measure. Reports and insights are made from that.',
    'Ihre Zentrale kann aufzeichnen, wann Geräte schalten und was Sensoren messen. Daraus entstehen Berichte und Einblicke.',
  ],
  SettingsPolicyLink: ['Privacy notice', 'Datenschutzhinweise'],
  SettingsEnableLogging: ['Record what happens', 'Verlauf aufzeichnen'],
  SettingsDeleteData: ['Delete', 'Löschen'],

  SettingsGeneralDeviceTitle: ['History of the devices', 'Verlauf der Geräte'],
  SettingsDeleteGeneralDataText: [
    'All that your devices have recorded so far',
    'Alles, was Ihre Geräte bisher aufgezeichnet haben',
  ],

  SettingsEnergyDataTitle: ['Energy data', 'Energiedaten'],
  SettingsEnergyDataText: ['What your meters have counted so far', 'Was Ihre Zähler bisher gezählt haben'],
  SettingsMonthlyEmail: ['E-mail every month', 'Jeden Monat eine E-Mail'],
  SettingsMonthlyEmailUnknown: [
    'Whether you get an e-mail every month cannot be read right now.',
    'Ob Sie jeden Monat eine E-Mail bekommen, lässt sich gerade nicht abrufen.',
  ],
  SettingsSendDataMail: ['Send an e-mail now', 'Jetzt eine E-Mail senden'],
  SettingsDeleteEnergyDataText: ['All readings of your meters', 'Alle Werte Ihrer Zähler'],
  SettingsSendingEmailTitle: ['Just a moment', 'Einen Moment'],
  SettingsSendingEmailBody: [
    'Your energy data is being put together.',
    'Ihre Energiedaten werden zusammengestellt.',
  ],
  SettingsEmailSentTitle: ['Done', 'Erledigt'],
  SettingsEmailSentBody: [
    'If there is energy data, it is on its way to you.',
    'Wenn es Energiedaten gibt, sind sie auf dem Weg zu Ihnen.',
  ],

  SettingsImageDataTitle: ['Camera pictures', 'Kamerabilder'],
  SettingsImageDataText: [
    'All pictures that your cameras have taken',
    'Alle Bilder, die Ihre Kameras aufgenommen haben',
  ],

  SettingsMemberDataTitle: ['Who was at home', 'Wer zu Hause war'],
  SettingsMemberDataText: [
    'When paired phones came and went, and when somebody was there',
    'Wann verbundene Telefone kamen und gingen, und wann jemand da war',
  ],
  SettingsDeleteMember: ['Delete my times', 'Meine Zeiten löschen'],
  SettingsDeleteMembers: ['Delete times without names', 'Zeiten ohne Namen löschen'],

  SettingsDeleteTitle: ['Delete this data?', 'Diese Daten löschen?'],
  SettingsDeleteMessage: [
    'What you delete here is gone for good.',
    'Was Sie hier löschen, ist endgültig weg.',
  ],
  SettingsSaveChanges: ['Save', 'Speichern'],
} satisfies Texts;
