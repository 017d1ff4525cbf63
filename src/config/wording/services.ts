import type { Texts } from './texts.ts';

/** Services and drivers: what can be installed on the central unit. */
export const serviceTexts = {
  ServicesPageHeader: ['Services', 'Dienste'],
  'SmartCode.ServicesList.TitleTag': ['Services', 'Dienste'],
  NoServicesTag: ['No services yet', 'Noch keine Dienste'],
  NoServicesTextTag: [
    'As soon as there is one for your home, you can find it here.',
    'Sobald es einen für Ihr Zuhause gibt, finden Sie ihn hier.',
  ],
  ToHomeTag: ['To your home', 'Zu Ihrem Zuhause'],
  'SmartCode.ServiceDetails.TitleTag': ['Service', 'Dienst'],
  ActiveTag: ['Active', 'Aktiv'],
  InactiveTag: ['Not active', 'Nicht aktiv'],
  ServiceErrorTag: ['Has a problem', 'Hat ein Problem'],
  InfoTag: ['Information', 'Informationen'],
  ServiceSpecTag: ['What it does', 'Was er tut'],
  ServicesReleaseNotesTag: ['What is new', 'Was ist neu'],
  ServicesVersionTag: ['Version', 'Version'],
  CloseTag: ['Close', 'Schließen'],

  InstallingServiceTag: ['The service is being installed …', 'Der Dienst wird installiert …'],
  TimeNote5Mins: ['This can take up to five minutes.', 'Das kann bis zu fünf Minuten dauern.'],
  InsufficientMemoryTag: ['The service was not installed', 'Der Dienst wurde nicht installiert'],
  InsufficientMemoryDesc: [
    'Perhaps the central unit has no room left for it. Remove a service that you no longer need, then try again.',
    'Vielleicht hat die Zentrale keinen Platz mehr dafür. Entfernen Sie einen Dienst, den Sie nicht mehr brauchen, und versuchen Sie es noch einmal.',
  ],
  ServiceStillComingDesc: [
    'The central unit has not reported the service yet. It may still come, and is marked as active then. If not, try again in a few minutes.',
    'Die Zentrale hat den Dienst noch nicht gemeldet. Vielleicht kommt er noch, dann steht er hier als aktiv. Wenn nicht, versuchen Sie es in ein paar Minuten noch einmal.',
  ],
  ServicesUpdateButton: ['Update the service', 'Dienst aktualisieren'],
  UpdatingServiceTag: ['The service is being updated …', 'Der Dienst wird aktualisiert …'],
  UpdatingProductTag: ['The update is being installed …', 'Die Aktualisierung wird installiert …'],
  ServicesDeleteButton: ['Remove the service', 'Dienst entfernen'],
  ServiceDeletionModalTitleTag: ['Remove this service?', 'Dienst entfernen?'],
  ServiceDeleteConfirmBodyTag: [
    'Its settings are lost. You can install it again at any time.',
    'Seine Einstellungen gehen verloren. Sie können ihn jederzeit wieder installieren.',
  ],
  ProductDeletionConfirmationNo: ['Cancel', 'Abbrechen'],
  DeleteServicePendingModal: ['The service is being removed …', 'Der Dienst wird entfernt …'],

  SettingsDriversTag: ['Drivers', 'Treiber'],
  NoDriverInstalled: ['No drivers yet', 'Noch keine Treiber'],
  UpdateAvailable: ['Update available', 'Aktualisierung verfügbar'],
  DriversVersionTag: ['Version', 'Version'],
  UpdateDriversTag: ['Update all', 'Alle aktualisieren'],
  DriverUpdateButton: ['Update the driver', 'Treiber aktualisieren'],
  DriverUpdatingTag: ['Being updated …', 'Wird aktualisiert …'],
  DriverUpdateDescTag: [
    'This can take up to five minutes. Your devices go on working.',
    'Das kann bis zu fünf Minuten dauern. Ihre Geräte arbeiten weiter.',
  ],
  DriversDeleteButton: ['Remove the driver', 'Treiber entfernen'],
  UninstallProduct: ['Remove this driver?', 'Treiber entfernen?'],
  ProductDeletionTag: [
    'The devices that need it stop working until you install it again.',
    'Geräte, die ihn brauchen, arbeiten erst wieder, wenn Sie ihn neu installieren.',
  ],
  DeleteDriverPendingModal: ['The driver is being removed …', 'Der Treiber wird entfernt …'],
} satisfies Texts;
