import type { Texts } from './texts.ts';

/** The frame around the screens: sign-in, guards, menu, takeovers and banners. */
export const shellTexts = {
  // Landing and loading
  LandingEvening: ['Come home to light', 'Nach Hause kommen, und es ist hell'],
  LandingEvening_sub: [
    'Lamps, heating and shutters know when you are back.',
    'Licht, Heizung und Rollläden wissen, wann Sie zurück sind.',
  ],
  LandingRooms: ['Every room in your hand', 'Jeder Raum in Ihrer Hand'],
  LandingRooms_sub: [
    'See what is on, open or warm, and change it with a tap.',
    'Sehen, was an, offen oder warm ist, und es mit einem Tippen ändern.',
  ],
  LandingNight: ['Sleep, your home stays awake', 'Schlafen Sie, Ihr\u00A0Zuhause wacht'],
  LandingNight_sub: [
    'See from your bed whether the door is locked, and get word if something happens.',
    'Vom Bett aus sehen, ob die Tür verriegelt ist, und erfahren, falls etwas ist.',
  ],
  ImprintTag: ['Legal notice', 'Impressum'],
  SignupButtonTag: ['Create an account', 'Konto anlegen'],
  LoginButtonTag: ['Sign in', 'Anmelden'],
  AccountCreatedTitle: ['Your account is ready', 'Ihr Konto ist bereit'],
  AccountCreatedBody: [
    'Now sign in with the name and the password that you have chosen.',
    'Melden Sie sich jetzt mit dem Namen und dem Passwort an, die Sie gewählt haben.',
  ],
  LoginWithOAuthTag: ['Sign in on the web page', 'Auf der Webseite anmelden'],
  UserNameTag: ['User name', 'Benutzername'],
  PasswordTag: ['Password', 'Passwort'],
  ClearCacheTag: ['Empty the cache', 'Zwischenspeicher leeren'],
  ClearUserStorageTag: ['Empty the user storage', 'Benutzerspeicher leeren'],
  DeleteScenariosTag: ['Delete all rules', 'Alle Regeln löschen'],
  SmartappBannerPageTitle: ['Better with the app', 'Mit der App geht es besser'],
  SmartappBannerPageBody: [
    'The app opens faster and tells you when something happens at home.',
    'Die App ist schneller offen und meldet sich, wenn zu Hause etwas ist.',
  ],
  OpenOrGetAppButton: ['Open or get the app', 'App öffnen oder holen'],
  UseBrowser: ['Stay in the browser', 'Im Browser bleiben'],
  SignInFailedTitle: ['The sign-in did not work', 'Die Anmeldung hat nicht geklappt'],
  SignInFailedBody: ['Please try again.', 'Bitte versuchen Sie es noch einmal.'],
  SignInAgainButtonTag: ['Back to sign-in', 'Zurück zur Anmeldung'],
  LoadingHomeTag: ['Looking around your home …', 'Wir schauen uns in Ihrem Zuhause um …'],
  SlideTag: ['Page', 'Seite'],

  // What keeps a screen from showing
  UserOfflineTitle: ['You are offline', 'Sie sind offline'],
  UserOfflineDescription: [
    'Check your Wi-Fi or mobile data. The app goes on by itself.',
    'Bitte prüfen Sie WLAN oder mobile Daten. Dann geht es von selbst weiter.',
  ],
  BackendOfflineTitle: ['No connection right now', 'Gerade keine Verbindung'],
  BackendOfflineDescription: [
    'Our service does not answer. We keep trying, there is nothing for you to do.',
    'Unser Dienst antwortet nicht. Wir versuchen es weiter, Sie müssen nichts tun.',
  ],
  ShcOfflineTitle: ['Your central unit is offline', 'Ihre Zentrale ist offline'],
  ShcOfflineDescription: [
    'Check that it has power and is connected to your router. It may also be installing an update: please leave it switched on for 20 minutes. As soon as it is back, so is this page.',
    'Bitte prüfen Sie, ob sie Strom hat und mit dem Router verbunden ist. Vielleicht installiert sie auch gerade eine Aktualisierung: Lassen Sie sie 20 Minuten lang eingeschaltet. Sobald sie zurück ist, geht es hier weiter.',
  ],
  SystemSettings: ['Settings', 'Einstellungen'],
  AccessWarningTitle: ['Only for the owner', 'Nur für den Eigentümer'],
  AccessWarningBody: [
    'Only the owner of this home can move it to a new central unit. Please ask them to. OK signs you out.',
    'Nur der Eigentümer kann mit diesem Zuhause auf eine neue Zentrale umziehen. Bitte wenden Sie sich an ihn. Mit OK melden Sie sich ab.',
  ],
  MissingRightHeader: ['Your rights', 'Ihre Rechte'],
  MissingConfigureRightTitle: [
    'You may not configure this home',
    'Sie dürfen dieses Zuhause nicht einrichten',
  ],
  MissingConfigureRightBody: [
    'Its owner can give you the right to do so.',
    'Der Eigentümer kann Ihnen das Recht dazu geben.',
  ],
  MissingOwnerRightBody: [
    'Please ask the owner of this home.',
    'Bitte wenden Sie sich an den Eigentümer dieses Zuhauses.',
  ],
  DownloadingModalTitle: ['Your central unit is updating', 'Ihre Zentrale wird aktualisiert'],
  DownloadingModalBody: [
    'This takes about ten minutes. Please leave it switched on.',
    'Das dauert etwa zehn Minuten. Bitte lassen Sie sie eingeschaltet.',
  ],
  ShcRebootingModalTitle: ['Your central unit is restarting', 'Ihre Zentrale startet neu'],
  ShcRebootingModalBody: [
    'It will be back in a few minutes. This page goes on by itself.',
    'Sie ist in einigen Minuten wieder da. Hier geht es dann von selbst weiter.',
  ],
  LogoutButtonTag: ['Sign out', 'Abmelden'],

  // Side menu
  HomeTag: ['Home', 'Zuhause'],
  DevicesTag: ['Devices', 'Geräte'],
  ScenariosTag: ['Rules', 'Regeln'],
  ServicesTag: ['Services', 'Dienste'],
  ReportsTag: ['Reports', 'Berichte'],
  StatesTag: ['States', 'Zustände'],
  MessagesTag: ['Messages', 'Nachrichten'],
  SettingsTag: ['Settings', 'Einstellungen'],
  SupportTag: ['Help', 'Hilfe'],
  AbortInclusionTag: ['Leave without adding the device?', 'Verlassen, ohne das Gerät hinzuzufügen?'],

  // Takeovers
  UnknownAlarmTitle: ['Warning from your home', 'Warnung aus Ihrem Zuhause'],
  UnknownAlarmBody: [
    '{MessageType} ({MessageDate}, {MessageHour})',
    '{MessageType} ({MessageDate}, {MessageHour})',
  ],
  SaveDeviceErrorTitleTag: ['Not saved', 'Nicht gespeichert'],
  SaveDeviceErrorBodyTag: [
    'The settings of the device could not be saved. Please try again.',
    'Die Einstellungen des Geräts konnten nicht gespeichert werden. Bitte versuchen Sie es noch einmal.',
  ],
  CommunicationFailedDesc: ['The device does not answer', 'Das Gerät antwortet nicht'],
  CommunicationFailedMessage: [
    'Your central unit cannot reach it right now. Check whether it has power, and try again.',
    'Ihre Zentrale erreicht es gerade nicht. Bitte prüfen Sie, ob es Strom hat, und versuchen Sie es noch einmal.',
  ],
  ConnectButtonCaption: ['Continue', 'Weiter'],
  SessionNotFoundModalTitle: ['Please sign in again', 'Bitte melden Sie sich neu an'],
  SessionNotFoundModalBody: [
    'You have been signed out for your security.',
    'Zu Ihrer Sicherheit wurden Sie abgemeldet.',
  ],
  ForbiddenWarning: ['No access to this home', 'Kein Zugriff auf dieses Zuhause'],
  ForbiddenWarningMessage: [
    'Your account has no central unit, or the owner has taken back your access. In that case you need a new invitation.',
    'Zu Ihrem Konto gehört keine Zentrale, oder der Eigentümer hat Ihnen den Zugriff entzogen. Dann brauchen Sie eine neue Einladung.',
  ],
  LoginErrorModalTitle: ['Your home could not be loaded', 'Ihr Zuhause konnte nicht geladen werden'],
  LoginErrorModalBody: [
    'Try again, or choose OK to sign in anew.',
    'Versuchen Sie es noch einmal, oder melden Sie sich mit OK neu an.',
  ],
  StatesFailedTitle: ['Could not fetch states', 'Werte konnten nicht geladen werden'],
  StatesFailedBody: [
    'A problem occurred and states were not loaded. You can retry fetching or proceed without.',
    'Die Werte Ihrer Geräte fehlen. Sie können es noch einmal versuchen oder ohne sie weitermachen.',
  ],
  StatesRetryTag: ['Retry', 'Noch einmal versuchen'],
  StatesProceedTag: ['Proceed', 'Weiter'],
  ChangeNotMadeBody: [
    'One of your changes did not take effect. Please try again.',
    'Eine Ihrer Änderungen wurde nicht übernommen. Bitte versuchen Sie es noch einmal.',
  ],
  UnitNotLeftBody: [
    'Your account is still connected to the central unit. Please try again.',
    'Ihr Konto ist noch mit der Zentrale verbunden. Bitte versuchen Sie es noch einmal.',
  ],
  HomeSetupNotSavedBody: [
    'What you said about your home was not saved. Please try again.',
    'Ihre Angaben zum Zuhause wurden nicht gespeichert. Bitte versuchen Sie es noch einmal.',
  ],
  RuleNotDeletedBody: [
    'Your rule was not deleted. Please try again.',
    'Ihre Regel wurde nicht gelöscht. Bitte versuchen Sie es noch einmal.',
  ],
  RuleNotSwitchedBody: [
    'Your rule was not switched on or off. Please try again.',
    'Ihre Regel wurde nicht ein- oder ausgeschaltet. Bitte versuchen Sie es noch einmal.',
  ],
  RuleNotStartedTitle: ['Your rule may not have started', 'Ihre Regel wurde vielleicht nicht gestartet'],
  RuleNotStartedBody: [
    'Please have a look, and start it again if needed.',
    'Bitte sehen Sie nach, und starten Sie die Regel bei Bedarf noch einmal.',
  ],
  RestartRefusedBody: [
    'Your central unit was not restarted. Please try again.',
    'Ihre Zentrale wurde nicht neu gestartet. Bitte versuchen Sie es noch einmal.',
  ],
  DeviceNotSwitchedBody: [
    'The device has not confirmed this. Please try again.',
    'Das Gerät hat das nicht bestätigt. Bitte versuchen Sie es noch einmal.',
  ],
  DeviceNotConfirmedTitle: ['That may not have worked', 'Das hat vielleicht nicht geklappt'],
  DeviceNotConfirmedBody: [
    'The device has not confirmed this. Please have a look, and try again if needed.',
    'Das Gerät hat das nicht bestätigt. Bitte sehen Sie nach, und versuchen Sie es bei Bedarf noch einmal.',
  ],
  UpdateRefusedBody: [
    'The update of your central unit was not started. Please try again.',
    'Die Aktualisierung Ihrer Zentrale wurde nicht gestartet. Bitte versuchen Sie es noch einmal.',
  ],
  RetryingText: ['Try again', 'Noch einmal versuchen'],
  NotificationActionShcMandatoryUpdate: ['Update needed', 'Aktualisierung nötig'],
  NotificationBodySoftwareMandatoryUpdate: [
    'This version of the app no longer fits your home. Please install the new one.',
    'Diese Version der App passt nicht mehr zu Ihrem Zuhause. Bitte installieren Sie die neue.',
  ],
  UpdateAppButtonTag: ['Update the app', 'App aktualisieren'],
  NotificationTitleShcMandatoryUpdate: [
    'Your central unit needs an update',
    'Ihre Zentrale braucht eine Aktualisierung',
  ],
  NotificationBodyShcMandatoryUpdate: [
    'After that, it works with this app again. It takes about ten minutes.',
    'Danach arbeitet sie wieder mit dieser App zusammen. Es dauert etwa zehn Minuten.',
  ],
  NotificationBodyShcMandatoryUpdateFriend: [
    'Only the owner of this home can install it. Please ask them to.',
    'Nur der Eigentümer dieses Zuhauses kann sie installieren. Bitte wenden Sie sich an ihn.',
  ],
  UpdateShcButtonTag: ['Update now', 'Jetzt aktualisieren'],
  PrivateModeErrorTitleTag: ['Not in private mode', 'Nicht im privaten Modus'],
  PrivateModeErrorBodyTag: [
    'The app has to store data on this device. Please open it in a normal window.',
    'Die App muss Daten auf diesem Gerät speichern. Bitte öffnen Sie sie in einem normalen Fenster.',
  ],
  BackendCommunicationTag: ['A lot going on right now', 'Gerade ist viel los'],
  NotificationTitleAppDataLoadFailed: [
    'Your home could not be loaded',
    'Ihr Zuhause konnte nicht geladen werden',
  ],
  NotificationBodyAppDataLoadFailed: [
    'Please sign in again. If that does not help, our support will.',
    'Bitte melden Sie sich neu an. Wenn das nicht hilft, hilft unser Support.',
  ],

  // Banners
  InAppNotificationNewNotification: ['new messages', 'neue Nachrichten'],
  SvgAlt_ButtonClose: ['Close', 'Schließen'],

  // In place of a page that failed
  ScreenFailedTitle: ['This page could not be shown', 'Diese Seite konnte nicht gezeigt werden'],
  ScreenFailedBody: [
    'Something went wrong on our side. Your home is not affected.',
    'Das war unser Fehler. Ihr Zuhause ist davon nicht betroffen.',
  ],
  AppReplacedTitle: ['There is a new version of the app', 'Es gibt eine neue Version der App'],
  ReloadLosesBody: [
    'Load it to go on here. What you have not saved yet is lost.',
    'Laden Sie sie, um hier weiterzumachen. Was noch nicht gespeichert ist, geht verloren.',
  ],
  ReloadButtonTag: ['Load again', 'Neu laden'],
} satisfies Texts;
