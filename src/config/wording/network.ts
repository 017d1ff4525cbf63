import type { Texts } from './texts.ts';

/** How the central unit is connected. */
export const networkTexts = {
  'Settings.WlanConnected.Title': ['Network', 'Netzwerk'],
  'Settings.WlanConnected.Line1': ['Your central unit is on Wi-Fi.', 'Ihre Zentrale ist im WLAN.'],
  CHANGE_WIFI_NETWORK: ['Choose another Wi-Fi', 'Anderes WLAN wählen'],
  SWITCH_TO_LAN_CABLE: ['Use a network cable', 'Netzwerkkabel verwenden'],
  'Settings.WlanConnection.Line1': [
    'Your central unit is connected by network cable.',
    'Ihre Zentrale ist mit einem Netzwerkkabel verbunden.',
  ],
  'Settings.WlanConnection.Lan': ['LAN', 'LAN'],
  'Settings.WlanConnection.SwitchWlan': ['Use Wi-Fi', 'WLAN verwenden'],
  'Settings.WlanConnection.DeleteWlanSettings': ['Forget the Wi-Fi network', 'WLAN vergessen'],

  'Settings.NoInternetConnection.Line1': [
    'Your central unit is not connected to the internet.',
    'Ihre Zentrale ist nicht mit dem Internet verbunden.',
  ],
  'Settings.NoInternetConnection.Line2': [
    'Is it plugged in, and does the internet work for other devices?',
    'Ist sie eingesteckt, und haben andere Geräte Internet?',
  ],
  'Settings.NoInternetConnection.Line3': [
    'Then connect it anew. As soon as it is back, the app goes on by itself.',
    'Dann verbinden Sie sie neu. Sobald sie wieder da ist, geht es hier von selbst weiter.',
  ],
  CONFIGURE_WIFI_CONNECTION: ['Connect by Wi-Fi', 'Über WLAN verbinden'],
  CONFIGURE_WIRED_CONNECTION: ['Connect by cable', 'Mit Kabel verbinden'],

  'ConnectionStatus.ConnectedTag': ['Connected', 'Verbunden'],
  'ConnectionStatus.DisconnectedTag': ['Not connected', 'Nicht verbunden'],
  MACTag: ['MAC address', 'MAC-Adresse'],
  IPTag: ['IP address', 'IP-Adresse'],
  SSIDTag: ['Name', 'Name'],
  StatusTag: ['Status', 'Status'],
  SignalStrength: ['Signal', 'Signal'],
  'WifiSignalStrength.Poor': ['Weak', 'Schwach'],
  'WifiSignalStrength.Low': ['Fair', 'Ausreichend'],
  'WifiSignalStrength.Good': ['Good', 'Gut'],
  'WifiSignalStrength.Excellent': ['Very good', 'Sehr gut'],

  'FTU.Preparation.Title': ['Prepare the Wi-Fi', 'WLAN vorbereiten'],
  'FTU.Preparation.Line1': [
    'Press the button of the central unit. Your phone then talks to it over Bluetooth.',
    'Drücken Sie die Taste der Zentrale. Ihr Telefon spricht dann über Bluetooth mit ihr.',
  ],
  'FTU.Preparation.Line2': [
    'Stay close to it, and have your Wi-Fi password at hand.',
    'Bleiben Sie in der Nähe, und halten Sie Ihr WLAN-Passwort bereit.',
  ],
  'Settings.ConfigureWifi.Title': ['Set up the Wi-Fi', 'WLAN einrichten'],
  'Settings.ConfigureWifi.Line1': [
    'The Wi-Fi of the central unit is set up over Bluetooth.',
    'Das WLAN der Zentrale wird über Bluetooth eingerichtet.',
  ],
  'Settings.ConfigureWifi.Line2': [
    'For that, please open the app on a phone with Bluetooth.',
    'Öffnen Sie die App dafür bitte auf einem Telefon mit Bluetooth.',
  ],
  'Settings.ConfigureWifi.Line3': [
    'It also works without: connect the central unit to your router with a network cable.',
    'Es geht auch ohne: Verbinden Sie die Zentrale per Netzwerkkabel mit Ihrem Router.',
  ],

  'Settings.ConnectToTheInternet.Title': ['Connect the cable', 'Kabel anschließen'],
  'Settings.ConnectToTheInternet.Line1': [
    'Plug the network cable into the central unit, and its other end into your router.',
    'Stecken Sie das Netzwerkkabel in die Zentrale und das andere Ende in Ihren Router.',
  ],
  'Settings.ConnectToTheInternet.Line2': [
    'The central unit finds the way by itself. That can take a few minutes.',
    'Die Zentrale findet den Weg von selbst. Das kann einige Minuten dauern.',
  ],
  'Settings.ConnectToTheInternet.Line3': [
    'As soon as it is back, the app goes on by itself.',
    'Sobald sie wieder da ist, geht es hier weiter.',
  ],
  'Settings.Reconnected.Title': ['Back online', 'Wieder online'],
  'Settings.Reconnected.ShcBackOnline': [
    'Your central unit is connected again.',
    'Ihre Zentrale ist wieder verbunden.',
  ],
  'Settings.Reconnected.Button': ['To your home', 'Zu Ihrem Zuhause'],
  'Settings.ConnectedToTheInternet.Title': ['Connected', 'Verbunden'],
  'Settings.ConnectedToTheInternet.Line1': [
    'Your central unit has joined the Wi-Fi. You can pull out a network cable now.',
    'Ihre Zentrale ist im WLAN. Ein Netzwerkkabel können Sie jetzt abziehen.',
  ],
  BACK_TO_OVERVIEW: ['Back to the overview', 'Zurück zur Übersicht'],

  'Settings.SwitchToLan.Title': ['Connect the cable', 'Kabel anschließen'],
  'Settings.SwitchToLan.Line1': [
    'Plug the network cable into the central unit, and its other end into your router.',
    'Stecken Sie das Netzwerkkabel in die Zentrale und das andere Ende in Ihren Router.',
  ],
  'Settings.SwitchToLan.Line2': [
    'The central unit changes over, and the app goes on by itself.',
    'Die Zentrale stellt sich von selbst um, und hier geht es weiter.',
  ],
  'Settings.SwitchToLan.Link': [
    'Nothing happens? See the <span data-link="{helpUrl}">online help</span>.',
    'Es passiert nichts? Sehen Sie in der <span data-link="{helpUrl}">Online-Hilfe</span> nach.',
  ],
  'Settings.SwitchedToLan.Title': ['Connected by cable', 'Mit Kabel verbunden'],
  'Settings.SwitchedToLan.Line1': [
    'Your central unit uses the network cable now. It still knows your Wi-Fi.',
    'Ihre Zentrale nutzt jetzt das Netzwerkkabel. Sie kennt Ihr WLAN weiterhin.',
  ],

  'Settings.WlanConfigured.Title': ['Use Wi-Fi', 'WLAN verwenden'],
  'Settings.WlanConfigured.Line1': [
    'Pull the network cable out of the central unit.',
    'Ziehen Sie das Netzwerkkabel aus der Zentrale.',
  ],
  'Settings.WlanConfigured.Line2': [
    'It then joins <b>{WLAN_NAME}</b>, and the app goes on by itself.',
    'Sie verbindet sich dann von selbst mit <b>{WLAN_NAME}</b>, und hier geht es weiter.',
  ],
  'Settings.WlanConfigured.Link': ['Choose another Wi-Fi', 'Anderes WLAN wählen'],

  'Settings.DeleteWlanSettings.Title': ['Forget the Wi-Fi network', 'WLAN vergessen'],
  'Settings.DeleteWlanSettings.Line1': [
    'The central unit forgets name and password of the network. It stays connected by cable.',
    'Die Zentrale vergisst Namen und Passwort des Netzwerks. Mit dem Kabel bleibt sie verbunden.',
  ],
  'Settings.DeleteWlanSettings.DeleteButtonText': ['Forget', 'Vergessen'],
  'Settings.DeleteWlanSettings.PendingText': ['Forgetting the network …', 'Das Netzwerk wird vergessen …'],
  'Settings.WlanSettingsDeleted.Title': ['Forgotten', 'Vergessen'],
  'Settings.WlanSettingsDeleted.Line1': [
    'The central unit does not know the Wi-Fi any more.',
    'Die Zentrale kennt das WLAN nicht mehr.',
  ],
} satisfies Texts;
