import type { Texts } from './texts.ts';

/** A home moves to a new central unit. */
export const migrationTexts = {
  MigrationPageTitle: ['Move to a new central unit', 'Umzug auf eine neue Zentrale'],
  MigrationInfoHeader: ['Your home comes along', 'Ihr Zuhause zieht mit um'],
  MigrationPreparation: [
    'Have the new central unit and its box at hand. The move takes about half an hour.',
    'Halten Sie die neue Zentrale mit ihrer Verpackung bereit. Der Umzug dauert etwa eine halbe Stunde.',
  ],
  MigrationWarning: [
    'As soon as you start, your account leaves the old central unit. Until the new one is set up, the app cannot reach your home, and your guests have to be invited again.',
    'Sobald Sie beginnen, wird Ihr Konto von der alten Zentrale getrennt. Bis die neue eingerichtet ist, erreicht die App Ihr Zuhause nicht, und Sie müssen Ihre Gäste neu einladen.',
  ],
  MigrationCheckboxText: ['I have a new central unit', 'Ich habe eine neue Zentrale'],
  MigrationActionButtonTag: ['Start the move', 'Umzug beginnen'],

  'UpgradeNeeded.Headline': ['This device needs a central unit', 'Dieses Gerät braucht eine Zentrale'],
  'UpgradeNeeded.Text': [
    'It speaks by radio, and so far your home does without a central unit of its own.',
    'Es arbeitet mit Funk, und bisher kommt Ihr Zuhause ohne eigene Zentrale aus.',
  ],
  'UpgradeNeeded.Hint': [
    'With a central unit, your other devices go on working too.',
    'Mit einer Zentrale funktionieren auch Ihre anderen Geräte weiter.',
  ],
  'UpgradeNeeded.ButtonStart': ['Set up a central unit', 'Zentrale einrichten'],
  'UpgradeNeeded.ButtonBack': ['Choose another device', 'Anderes Gerät wählen'],
  'UpgradeNeeded.FinalRequest.Headline': ['Do you have it at hand?', 'Haben Sie sie zur Hand?'],
  'UpgradeNeeded.FinalRequest.Subline': [
    'If you go on, the app cannot reach your home until the central unit is set up, and your guests have to be invited again.',
    'Wenn Sie weitermachen, erreicht die App Ihr Zuhause erst wieder, wenn die Zentrale eingerichtet ist, und Sie müssen Ihre Gäste neu einladen.',
  ],
  'UpgradeNeeded.FinalRequest.Button': ['Set up now', 'Jetzt einrichten'],

  MigrationHomePageMainTitle: ['Welcome to the new home', 'Willkommen im neuen Zuhause'],
  MigrationHomePageSmallTitle: [
    'Your new central unit is there. A few steps are left.',
    'Ihre neue Zentrale ist da. Es fehlen nur noch ein paar Schritte.',
  ],
  MigrationUpdateShcTitle: ['Bring your home over', 'Zuhause übernehmen'],
  MigrationJustFewMoreThingsTitle: ['Before it starts', 'Bevor es losgeht'],
  MigrationWhatWillHappenTitle: ['What happens now', 'Was jetzt passiert'],
  MigrationWhatWillHappenBody: [
    'The central unit fetches its software, and then your rooms, devices and rules. More in the <span data-link="{helpUrl}">online help</span>.',
    'Die Zentrale holt sich ihre Software und danach Ihre Räume, Geräte und Regeln. Mehr in der <span data-link="{helpUrl}">Online-Hilfe</span>.',
  ],
  MigrationNotSupportedFeaturesTitle: ['What does not come along', 'Was nicht mit umzieht'],
  MigrationNotSupportedFeaturesBody: [
    'Your guests (please invite them again) and reports of the time before.',
    'Ihre Gäste (bitte laden Sie sie neu ein) und Berichte aus der Zeit davor.',
  ],
  MigrationNotSupportedDevicesTitle: ['Which devices stay behind', 'Welche Geräte zurückbleiben'],
  MigrationNotSupportedDevicesBody: ['Cameras of the first generation.', 'Kameras der ersten Generation.'],

  MigrationAccountInformationTitle: ['About you', 'Über Sie'],
  MigrationAccountInformationBody: [
    'The new central unit can reach you if something is wrong at home. Are these details still right?',
    'Die neue Zentrale kann Sie erreichen, wenn zu Hause etwas nicht stimmt. Sind diese Angaben noch richtig?',
  ],
  MigrationFirstNameTag: ['First name', 'Vorname'],
  MigrationLastNameTag: ['Last name', 'Nachname'],
  MigrationPhoneNumberTag: ['Mobile number', 'Mobilnummer'],
  NoThankYouButtonTag: ['Not now', 'Jetzt nicht'],

  MigrationLocationsTitle: ['Your rooms', 'Ihre Räume'],
  MigrationLocationsWithoutTypeTitle: ['What are they used for?', 'Wofür werden sie genutzt?'],
  MigrationLocationsWithoutTypeBody: [
    'If the app knows that, it can suggest what fits.',
    'Wenn die App das weiß, kann sie Passendes vorschlagen.',
  ],
  MigrationSetupLocationTypeTitle: ['Set up the room', 'Raum einrichten'],
  MigrationLocationNameTitle: ['Room', 'Raum'],
  MigrationMyLocationTag: ['My room', 'Mein Raum'],
  MigrationChooseLocationTypeTag: ['Choose the kind of room', 'Art des Raums wählen'],

  MigrationDevicesTitle: ['Your devices', 'Ihre Geräte'],
  MigrationDevicesWithoutTypeTitle: ['What do they do?', 'Was tun sie?'],
  MigrationDevicesWithoutTypeBody: [
    'A plug can be a lamp or a coffee machine. The app shows each of them where you look for it.',
    'Ein Zwischenstecker kann eine Lampe sein oder eine Kaffeemaschine. Die App zeigt jedes Gerät dort, wo Sie es suchen.',
  ],
  MigrationSetupDeviceTypeTitle: ['Set up the device', 'Gerät einrichten'],
  MigrationDeviceNameTitle: ['Name', 'Name'],
  MigrationMyDeviceTag: ['My device', 'Mein Gerät'],
  MigrationDeviceTypeTitle: ['Use', 'Verwendung'],
  MigrationChooseDeviceTypeTag: ['Choose the use', 'Verwendung wählen'],

  MigrationCompleteTitle: ['You have moved', 'Der Umzug ist geschafft'],
  MigrationCompleteBody: [
    'Your home is as you know it, only newer.',
    'Ihr Zuhause ist, wie Sie es kennen, nur neuer.',
  ],
  MigrationEnjoyButton: ['To your home', 'Zu Ihrem Zuhause'],
} satisfies Texts;
