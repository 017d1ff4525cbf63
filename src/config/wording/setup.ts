import type { Texts } from './texts.ts';

/** Registering a central unit. */
export const setupTexts = {
  TaCErrorTitle: ['Your consent is missing', 'Ihre Zustimmung fehlt'],
  TaCErrorBody: [
    'Without the terms, your central unit cannot be registered. You can accept them the next time you sign in.',
    'Ohne die Nutzungsbedingungen lässt sich Ihre Zentrale nicht registrieren. Sie können ihnen bei der nächsten Anmeldung zustimmen.',
  ],
  FailedRegistrationTitle: ['Not registered', 'Nicht registriert'],
  FailedRegistrationBody: [
    'This account may not register the central unit. Please sign in with another account.',
    'Dieses Konto darf die Zentrale nicht registrieren. Bitte melden Sie sich mit einem anderen an.',
  ],
  ShcAlreadyRegisteredBody: [
    'This central unit already belongs to another account. Its owner has to reset it first.',
    'Diese Zentrale gehört schon zu einem anderen Konto. Der Eigentümer muss sie zuerst zurücksetzen.',
  ],
  InvalidTenantTitle: ['Another provider’s unit', 'Zentrale eines anderen Anbieters'],
  InvalidTenantBody: [
    'This central unit does not work with your account. Please use the app of the provider you bought it from.',
    'Diese Zentrale passt nicht zu Ihrem Konto. Bitte verwenden Sie die App des Anbieters, bei dem Sie sie gekauft haben.',
  ],
  RegistrationErrorBody: [
    'The central unit could not be registered. Check that it is connected, and try again.',
    'Die Zentrale konnte nicht registriert werden. Bitte prüfen Sie, ob sie verbunden ist, und versuchen Sie es noch einmal.',
  ],
  SetupCompleteTitle: ['All set', 'Alles bereit'],
  SetupCompleteBody: [
    'Your central unit is connected. Your home is waiting for you.',
    'Ihre Zentrale ist verbunden. Ihr Zuhause wartet auf Sie.',
  ],
  TryRegistrationTag: ['Try again', 'Noch einmal versuchen'],
  RegistrationLogoutButtonTag: ['Sign out', 'Abmelden'],
  BackToLandingScreenTag: ['Sign out', 'Abmelden'],

  // Its numbers
  'FTU.RegisterShcInfo.Title': ['Press the button', 'Taste drücken'],
  'FTU.RegisterShcInfo.Line1': [
    'When the light of your central unit blinks green, press its button. After a few seconds the app goes on by itself.',
    'Wenn das Licht Ihrer Zentrale grün blinkt, drücken Sie ihre Taste. Nach einigen Sekunden macht die App von selbst weiter.',
  ],
  'FTU.RegisterShcInfo.NotWorking': ['Enter the numbers instead', 'Lieber die Nummern eingeben'],
  'FTU.RegisterShc.Title': ['Enter the numbers', 'Nummern eingeben'],
  'FTU.RegisterShc.Line1': [
    'You can find both on the sticker under the central unit.',
    'Beide stehen auf dem Aufkleber unter der Zentrale.',
  ],
  Pin: ['PIN', 'PIN'],
  RegisterNow: ['Register', 'Registrieren'],
  SerialNotCorrectErrorText: [
    'No central unit has this number. Please compare it with the sticker.',
    'Keine Zentrale hat diese Nummer. Bitte vergleichen Sie sie mit dem Aufkleber.',
  ],
  PinNotCorrectErrorText: [
    'This PIN does not belong to the central unit. Please compare it with the sticker.',
    'Diese PIN gehört nicht zur Zentrale. Bitte vergleichen Sie sie mit dem Aufkleber.',
  ],
  'FTU.ApplySettings': ['Your central unit is getting to know you …', 'Ihre Zentrale lernt Sie kennen …'],
  RegisteringTag: ['Preparing your home …', 'Ihr Zuhause wird vorbereitet …'],

  // The settings of an earlier unit
  'FTU.ConfigAvailable.Title': ['Bring your settings along?', 'Einstellungen mitnehmen?'],
  'FTU.ConfigAvailable.KeepConfig': ['Bring them along', 'Mitnehmen'],
  'FTU.ConfigAvailable.SameConfig.Line2': ['Start from scratch', 'Ganz neu anfangen'],
  'FTU.ConfigAvailable.OldConfig.Warning': [
    'Some old devices and rules do not come along. Afterwards, you see at once what is missing.',
    'Einige alte Geräte und Regeln kommen nicht mit. Danach sehen Sie gleich, was fehlt.',
  ],
  'FTU.ConfigAvailable.OldConfig.Line2': ['To start from scratch, tap', 'Ganz neu anfangen? Tippen Sie'],
  HereTag: ['here', 'hier'],
  'FTU.ConfigAvailable.LossTitle': ['Start from scratch?', 'Ganz neu anfangen?'],
  'FTU.ConfigAvailable.LossBody': [
    'You lose the rooms, devices and rules of your last central unit for good.',
    'Die Räume, Geräte und Regeln Ihrer letzten Zentrale sind dann endgültig weg.',
  ],
  'FTU.ConfigIncompatible.Title': ['Your settings stay behind', 'Ihre Einstellungen bleiben zurück'],
  'FTU.ConfigIncompatible.Line1': [
    'We have kept the settings of your last central unit, but they do not fit this one.',
    'Wir haben die Einstellungen Ihrer letzten Zentrale aufbewahrt, aber sie passen nicht zu dieser.',
  ],
  'FTU.ConfigIncompatible.Line2': [
    'If you go on, you start from scratch, and the old settings are gone for good.',
    'Wenn Sie weitermachen, fangen Sie ganz neu an, und die alten Einstellungen sind endgültig weg.',
  ],
  CancelSetupCaption: ['Choose another central unit', 'Andere Zentrale wählen'],

  'FTU.VshcSetup.TryAgain.Headline': ['That did not work', 'Das hat nicht geklappt'],
  'FTU.VshcSetup.TryAgain.Subline': [
    'Your home could not be prepared. Please try again.',
    'Ihr Zuhause konnte nicht vorbereitet werden. Bitte versuchen Sie es noch einmal.',
  ],
  'FTU.VshcSetup.TryAgain.Button': ['Try again', 'Noch einmal versuchen'],

  'FTU.ConfigAvailable.SameConfig.Line1': [
    'We have kept the settings of your last central unit. Do you want to go on with them?',
    'Wir haben die Einstellungen Ihrer letzten Zentrale aufbewahrt. Möchten Sie damit weitermachen?',
  ],
  'FTU.ConfigAvailable.OldConfig.Line1': [
    'We have kept the settings of your old central unit. Most of them also work with the new one.',
    'Wir haben die Einstellungen Ihrer alten Zentrale aufbewahrt. Die meisten funktionieren auch mit der neuen.',
  ],

  InstallationUnpackBody: [
    '<p>Put the central unit not far from your radio devices: in the middle of your home, not behind metal.</p><p>You will need the sticker on its back later.</p>',
    '<p>Stellen Sie die Zentrale dort auf, wo es zu den Funkgeräten nicht weit ist: mitten im Zuhause, nicht hinter Metall.</p><p>Den Aufkleber auf der Rückseite brauchen Sie später noch.</p>',
  ],
  InstallationConnectBody: [
    '<p>Connect the central unit to your router with the network cable, and then to power.</p>',
    '<p>Verbinden Sie die Zentrale per Netzwerkkabel mit Ihrem Router, und schließen Sie sie danach an den Strom an.</p>',
  ],
  InstallationStartBody: [
    '<p>The central unit starts by itself. Go on as soon as its display says that it is ready; this can take ten minutes.</p>',
    '<p>Die Zentrale startet von selbst. Machen Sie weiter, sobald ihr Display meldet, dass sie bereit ist; das kann zehn Minuten dauern.</p>',
  ],
  // The classic unit
  SettingsRegisterShcTag: ['Register a Classic', 'Classic registrieren'],
  SettingsRegisterShcBodyTag: [
    'You have a Classic? We connect it to your account, step by step.',
    'Sie haben eine Classic? Wir verbinden sie Schritt für Schritt mit Ihrem Konto.',
  ],
  SettingsRegisterButton: ['Get started', 'Los geht’s'],
  InstallationTag: ['Set up your Classic', 'Classic einrichten'],
  RestoreConfigTag: ['Bring your settings along?', 'Einstellungen mitnehmen?'],
  RestoreConfigPageBodyText: [
    'We have kept the settings of your last central unit: rooms, devices and rules. Do you want to go on with them?',
    'Wir haben die Einstellungen Ihrer letzten Zentrale aufbewahrt: Räume, Geräte und Regeln. Möchten Sie damit weitermachen?',
  ],
  RestoreConfigButtonTag: ['Bring them along', 'Mitnehmen'],
  StartFreshButtonTag: ['Start from scratch', 'Ganz neu anfangen'],
  IdentificationStepBodyTag: [
    'You can find both numbers on the sticker of the new central unit.',
    'Beide Nummern stehen auf dem Aufkleber der neuen Zentrale.',
  ],
  IdentificationStepBodyTagShcClassic: [
    'You can find both numbers on the sticker at the back of the central unit.',
    'Beide Nummern stehen auf dem Aufkleber auf der Rückseite der Zentrale.',
  ],
  IdentificationStepFinalBodyTag: [
    'The central unit has to be switched on and connected.',
    'Die Zentrale muss eingeschaltet und verbunden sein.',
  ],
  IdentificationStepFinalBodyTagShcClassic: [
    'Its display says that it is ready? Then go on.',
    'Das Display der Zentrale meldet, dass sie bereit ist? Dann geht es weiter.',
  ],
  SerialNumberHeaderTag: ['Serial number', 'Seriennummer'],
  SerialNumberTextBoxDefaultText: ['12 digits', '12 Ziffern'],
  EnterPinHeaderTag: ['PIN', 'PIN'],
  EnterPinHeaderTagShcClassic: ['PIN', 'PIN'],
  EnterPinTextBoxDefaultText: ['8 digits', '8 Ziffern'],
  SerialOrPinNotCorrectErrorText: [
    'These numbers do not belong together. Please compare them with the sticker.',
    'Diese Nummern passen nicht zusammen. Bitte vergleichen Sie sie mit dem Aufkleber.',
  ],
  RegisteringShcPendingModal: [
    'Your central unit is getting to know you …',
    'Ihre Zentrale lernt Sie kennen …',
  ],
  ConnectionPendingModal: ['Almost there …', 'Gleich ist es so weit …'],
} satisfies Texts;
