import type { Texts } from './texts.ts';

/** From "add a device" to a device that stands in its room. */
export const inclusionTexts = {
  // The search
  findDevice: ['Add a device', 'Gerät hinzufügen'],
  manualSelect: ['No device found', 'Kein Gerät gefunden'],
  selectToAdd: [
    'Tap the device that you want to add.',
    'Tippen Sie auf das Gerät, das Sie hinzufügen möchten.',
  ],
  lookForNewDevice: ['Looking for new devices …', 'Neue Geräte werden gesucht …'],
  noNewDevice: [
    'There is no new device nearby. Is it plugged in, and are its batteries in place?',
    'Es ist kein neues Gerät in der Nähe. Hat es Strom, und sind die Batterien eingelegt?',
  ],
  selectDeviceType: ['Choose the kind of device', 'Art des Geräts wählen'],
  DeviceDiscoveryErrorTag: ['A device could not be read', 'Ein Gerät wurde nicht erkannt'],
  DeviceDiscoveryErrorDescTag: [
    'The central unit has found something that it cannot add. Reset the device and search again. It was:',
    'Die Zentrale hat etwas gefunden, das sie nicht hinzufügen kann. Setzen Sie das Gerät zurück und suchen Sie noch einmal. Es war:',
  ],
  AbortInclusionDescriptionTag: [
    'You can add it later at any time.',
    'Sie können es auch später noch hinzufügen.',
  ],
  AbortInclusionButtonProceedTag: ['Keep searching', 'Weitersuchen'],
  AbortInclusionButtonCancelTag: ['Leave', 'Verlassen'],

  DiscoveryRefusedTag: ['The search has not started', 'Die Suche hat nicht begonnen'],

  // The catalogue and a device's introduction
  selectDeviceCategory: ['What would you like to add?', 'Was möchten Sie hinzufügen?'],
  selectDeviceCategoryDesc: ['Open the group that fits.', 'Öffnen Sie die Gruppe, die passt.'],
  selectDevice: ['Which device is it?', 'Welches Gerät ist es?'],
  selectDeviceDesc: [
    'Its name is on the device or in its manual.',
    'Der Name steht auf dem Gerät oder in der Anleitung.',
  ],
  AddNowTag: ['Add now', 'Jetzt hinzufügen'],
  InclusionCheckConfigurationPendingTag: ['One moment …', 'Einen Moment …'],
  'DeviceIntro.CentralUnitNeeded': [
    'Your central unit cannot work with this device. It needs another kind of central unit.',
    'Ihre Zentrale kann mit diesem Gerät nicht umgehen. Es braucht eine andere Art von Zentrale.',
  ],
  'DeviceIntro.CentralUnitMissingButton': ['Find out more', 'Mehr erfahren'],
  MissingLayerTag: ['The radio stick is missing', 'Der Funkstick fehlt'],
  MissingLayerDesc: [
    'Your central unit reaches this device only with a radio stick. Plug the stick into the central unit, then try again.',
    'Ihre Zentrale erreicht dieses Gerät nur mit einem Funkstick. Stecken Sie ihn in die Zentrale und versuchen Sie es noch einmal.',
  ],

  // Its driver
  CheckDriverInstalled: ['Looking for the driver …', 'Der Treiber wird gesucht …'],
  InstallingDriver: [
    'The driver is being installed. This takes up to two minutes.',
    'Der Treiber wird installiert. Das dauert bis zu zwei Minuten.',
  ],
  DriverInstallTextTag: [
    'Your central unit needs a driver to understand this device. It is installed once.',
    'Damit Ihre Zentrale dieses Gerät versteht, braucht sie einen Treiber. Er wird einmal installiert.',
  ],
  DriverInstalledTag: ['The driver is installed.', 'Der Treiber ist installiert.'],
  InstallNowTag: ['Install now', 'Jetzt installieren'],
  InstallationFailedTag: ['The driver was not found', 'Der Treiber wurde nicht gefunden'],
  InstallationFailedDesc: [
    'It is not on offer for your central unit at the moment.',
    'Für Ihre Zentrale wird er zurzeit nicht angeboten.',
  ],
  InstallationFailedDesc2: [
    'Nothing has changed. Please try again later.',
    'Es hat sich nichts geändert. Bitte versuchen Sie es später noch einmal.',
  ],
  InstallationRefusedTag: ['The driver was not installed', 'Der Treiber wurde nicht installiert'],
  InstallationRefusedDesc: [
    'The central unit could not take it.',
    'Die Zentrale konnte ihn nicht übernehmen.',
  ],
  InstallationTakesLongerTag: ['This takes longer than usual', 'Das dauert länger als sonst'],
  InstallationTakesLongerDesc: [
    'The central unit has not reported the driver yet. It may still come. Meanwhile you can look for other devices, or close this and try again.',
    'Die Zentrale hat den Treiber noch nicht gemeldet. Vielleicht kommt er noch. Sie können inzwischen andere Geräte suchen oder dies schließen und es noch einmal versuchen.',
  ],
  PrepareTag: ['One more step', 'Noch ein Schritt'],
  DriverInstallationRestartSHCTitleTag: ['Restart the central unit', 'Zentrale neu starten'],
  DriverInstallationRestartSHCDescriptionTag: [
    'The new driver works after a restart. It takes a few minutes. Meanwhile, the app cannot reach your home, and rules do not run.',
    'Der neue Treiber arbeitet erst nach einem Neustart. Dieser dauert einige Minuten. So lange erreicht die App Ihr Zuhause nicht, und Regeln laufen nicht.',
  ],
  DriverInstallationRestartSHCButtonTag: ['Restart', 'Neu starten'],

  // Pages that the device's plug-in brings
  CustomPrepareTag: ['Set up the device', 'Gerät einrichten'],
  InclusionTimeoutPrepareTag: ['Set up the device', 'Gerät einrichten'],
  DeviceInstallationNextTag: ['Continue', 'Weiter'],
  InclusionTimeoutPageTitleTag: ['No device found', 'Kein Gerät gefunden'],
  DeviceInclusionTimeoutButtonTag: ['Search again', 'Noch einmal suchen'],

  // Room, use and name
  LocateDeviceAtInclusion: ['Which room is it in?', 'In welchem Raum ist es?'],
  DeviceLocationAtInclusion: [
    'Choose a room, or make a new one.',
    'Wählen Sie einen Raum oder legen Sie einen neuen an.',
  ],
  InclusionNoLocationSet: [
    'Your home has no rooms yet. Make the first one.',
    'Ihr Zuhause hat noch keine Räume. Legen Sie den ersten an.',
  ],
  assignUse: ['What is it for?', 'Wofür ist es da?'],
  assignUseDesc: [
    'The app then shows it with the right symbol in the right place.',
    'Dann zeigt die App es mit dem passenden Symbol am richtigen Ort.',
  ],
  NameDevice: ['What is it called?', 'Wie heißt es?'],
  NameDeviceDesc: ['A name that everybody at home understands.', 'Ein Name, den alle zu Hause verstehen.'],
  NameAlreadyExists: [
    'There is a device of this name in the room already.',
    'In diesem Raum gibt es schon ein Gerät mit diesem Namen.',
  ],

  // The end
  PerformingInclusionTag: ['The device is being added …', 'Das Gerät wird hinzugefügt …'],
  InclusionFailedTag: ['The device was not added', 'Das Gerät wurde nicht hinzugefügt'],
  InclusionFailedDescriptionTag: [
    'Search for it again to have another try. If it does not show up, reset it first.',
    'Suchen Sie es für einen neuen Versuch noch einmal. Taucht es nicht auf, setzen Sie es zuerst zurück.',
  ],
  InclusionRejectedTag: [
    'Something that you have entered may be wrong, or the connection was lost.',
    'Vielleicht stimmt eine Ihrer Angaben nicht, oder die Verbindung war unterbrochen.',
  ],
  CheckEntriesTag: ['Check the entries', 'Angaben prüfen'],
  InclusionFailedDeviceLimitReachedTitle: ['Your home is full', 'Ihr Zuhause ist voll'],
  InclusionFailedDeviceLimitReachedMessage: [
    'The central unit cannot take in another device of this kind. Remove one that you no longer need.',
    'Die Zentrale kann kein weiteres Gerät dieser Art aufnehmen. Entfernen Sie eines, das Sie nicht mehr brauchen.',
  ],
  DeviceInclusionSuccessfulTag: ['The device is ready', 'Das Gerät ist bereit'],
  DeviceInclusionFinishForCategory0: ['You can find it under “Devices”.', 'Sie finden es unter „Geräte“.'],
  DeviceInclusionFinishForCategory1: [
    'You can find it on the home screen in this category:',
    'Sie finden es auf der Startseite in dieser Kategorie:',
  ],
  DeviceInclusionFinishForCategory2: [
    'You can find it on the home screen in these categories:',
    'Sie finden es auf der Startseite in diesen Kategorien:',
  ],
  done: ['Done', 'Fertig'],
  addMoreDevices: ['Add another device', 'Weiteres Gerät hinzufügen'],
} satisfies Texts;
