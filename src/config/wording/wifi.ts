import { illustrations } from '../illustrations.ts';
import type { Texts } from './texts.ts';

/** The central unit's way into a Wi-Fi network. */
export const wifiTexts = {
  'FTU.WlanSetupInstructions.Title': ['Prepare the Wi-Fi', 'WLAN vorbereiten'],
  'FTU.WlanSetupInstructions.Line1': [
    'Press the button of the central unit. As long as its light blinks, your phone can talk to it over Bluetooth.',
    'Drücken Sie die Taste der Zentrale. Solange ihr Licht blinkt, kann Ihr Telefon über Bluetooth mit ihr sprechen.',
  ],
  'FTU.WlanSetupInstructions.Line2': [
    'Stay close to it, and have your Wi-Fi password at hand.',
    'Bleiben Sie in der Nähe, und halten Sie Ihr WLAN-Passwort bereit.',
  ],
  'FTU.WlanSetupInstructions.Link': [
    'Which networks fit? See the <span data-link="{helpUrl}">online help</span>.',
    'Welche Netzwerke passen? Das steht in der <span data-link="{helpUrl}">Online-Hilfe</span>.',
  ],

  'FTU.BluetoothInstructions.Title': ['Bluetooth is needed', 'Bluetooth wird gebraucht'],
  'FTU.BluetoothInstructions.Line1': [
    'Open the settings of your phone, switch on Bluetooth, and allow the app to use it. Then come back here: the app goes on by itself.',
    'Öffnen Sie die Einstellungen Ihres Telefons, schalten Sie Bluetooth ein und erlauben Sie der App, es zu nutzen. Danach geht es hier von selbst weiter.',
  ],
  'FTU.BluetoothInstructions.Link1': [
    'The <span data-link="{helpUrl}">online help</span> shows where to find it.',
    'Wo Sie es finden, zeigt die <span data-link="{helpUrl}">Online-Hilfe</span>.',
  ],
  'FTU.BluetoothInstructions.Link2': [
    'You can also go back and use a network cable.',
    'Sie können auch zurückgehen und ein Netzwerkkabel verwenden.',
  ],

  'FTU.GeolocationServicesPermission.Title': ['Allow the search', 'Suche erlauben'],
  'FTU.GeolocationServicesPermission.Line1': [
    'To find your central unit over Bluetooth, your phone needs its location services.',
    'Um Ihre Zentrale über Bluetooth zu finden, braucht Ihr Telefon die Standortdienste.',
  ],
  'FTU.GeolocationServicesPermission.Line2': [
    'Switch them on, and allow the app to use them. Then the app goes on by itself.',
    'Schalten Sie sie ein und erlauben Sie der App, sie zu nutzen. Danach geht es von selbst weiter.',
  ],
  'FTU.GeolocationServicesPermission.Line3': [
    'The search does not use where you are.',
    'Die Suche verwendet Ihren Standort nicht.',
  ],

  'FTU.BluetoothConnectionEstablish': ['Looking for your central unit …', 'Ihre Zentrale wird gesucht …'],
  'FTU.DeviceNotSupported.title': ['Not possible with this phone', 'Mit diesem Telefon nicht möglich'],
  'FTU.DeviceNotSupported.message': [
    'This phone cannot set up the Wi-Fi of the central unit. Please use a network cable or another phone.',
    'Dieses Telefon kann das WLAN der Zentrale nicht einrichten. Bitte verwenden Sie ein Netzwerkkabel oder ein anderes Telefon.',
  ],
  'FTU.DeviceNotSupported.button': ['Back', 'Zurück'],

  'FTU.ShcScanTimeout.Title': ['Not found', 'Nicht gefunden'],
  'FTU.ShcScanTimeout.Line1': [
    'Your phone cannot reach the central unit over Bluetooth.',
    'Ihr Telefon erreicht die Zentrale nicht über Bluetooth.',
  ],
  'FTU.ShcScanTimeout.Line2': [
    'Press its button once more, go close to it, and try again.',
    'Drücken Sie noch einmal ihre Taste, gehen Sie nahe heran, und versuchen Sie es noch einmal.',
  ],
  'FTU.ShcScanTimeout.OnlineHelp': [
    'More in the <span data-link="{helpUrl}">online help</span>.',
    'Mehr in der <span data-link="{helpUrl}">Online-Hilfe</span>.',
  ],
  'FTU.ShcScanTimeout.Retry': ['Try again', 'Noch einmal versuchen'],

  'FTU.ShcHotspots.Title': ['Choose the central unit', 'Zentrale wählen'],
  'FTU.ShcHotspots.SelectShc': [
    'The serial number on the sticker tells which one is yours.',
    'Welche Ihre ist, verrät die Seriennummer auf dem Aufkleber.',
  ],
  'FTU.ShcHotspots.SelectShc.Link': [
    'Yours is missing? Press its button. More in the <span data-link="{helpUrl}">online help</span>.',
    'Ihre fehlt? Drücken Sie ihre Taste. Mehr in der <span data-link="{helpUrl}">Online-Hilfe</span>.',
  ],
  CentralUnit20: ['Central unit', 'Zentrale'],
  SerialNumberShort: ['No.', 'Nr.'],

  'FTU.HotspotWLANConnection.Title': ['Choose your Wi-Fi', 'WLAN wählen'],
  'FTU.HotspotWLANConnection.Line1': [
    'These networks are within reach of your central unit.',
    'Diese Netzwerke erreicht Ihre Zentrale.',
  ],
  'FTU.HotspotWLANConnection.Line2': ['Which one should it use?', 'Welches soll sie nutzen?'],
  'FTU.HotspotWLANConnection.Link': [
    'Yours is missing? The <span data-link="{helpUrl}">online help</span> knows why.',
    'Ihres fehlt? Woran das liegt, weiß die <span data-link="{helpUrl}">Online-Hilfe</span>.',
  ],
  'FTU.WLANConnection.AddNetwork': ['Another network', 'Anderes Netzwerk'],

  'FTU.ConnectToNetwork.Description': [
    'What is the password of <b>{connectionName}</b>?',
    'Welches Passwort hat <b>{connectionName}</b>?',
  ],
  HotspotConnectToNetworkPassword: ['Wi-Fi password', 'WLAN-Passwort'],
  'BT.WrongPasswordTag': [
    'The central unit could not join the network. Is the password right?',
    'Die Zentrale kommt nicht ins Netzwerk. Stimmt das Passwort?',
  ],
  'BT.NotWrittenTag': [
    'Your phone did not reach the central unit. Please go close to it and try again.',
    'Ihr Telefon hat die Zentrale nicht erreicht. Gehen Sie bitte nahe heran und versuchen Sie es noch einmal.',
  ],
  'FTU.ConnectingToCentralUnit': [
    'Your central unit is joining the network …',
    'Ihre Zentrale verbindet sich mit dem Netzwerk …',
  ],

  'FTU.SetupWlan.Line1': [
    'Some networks do not show their name. Enter it exactly as it is set in your router.',
    'Manche Netzwerke zeigen ihren Namen nicht. Geben Sie ihn genau so ein, wie er im Router steht.',
  ],
  NetworkNameTag: ['Name of the network', 'Name des Netzwerks'],
  NetworkNameMissingTag: [
    'Without a name, the network cannot be found.',
    'Ohne Namen lässt sich das Netzwerk nicht finden.',
  ],
  'FTU.SetupWlan.SelectEncryptionMethod': ['How is it secured?', 'Wie ist es gesichert?'],
  NoEncryptionTag: ['None', 'Gar nicht'],

  'FTU.ConnectToCentralUnit.Title': ['Join the central unit’s Wi-Fi', 'Mit dem WLAN der Zentrale verbinden'],
  'FTU.ConnectToCentralUnit.iframeResource': [illustrations.couldNotConnect, illustrations.couldNotConnect],
  'FTU.ConnectToCentralUnit.Line1': [
    'Open the Wi-Fi settings of your phone.',
    'Öffnen Sie die WLAN-Einstellungen Ihres Telefons.',
  ],
  'FTU.ConnectToCentralUnit.Line2': [
    'Choose the network whose name begins with “SHC”.',
    'Wählen Sie das Netzwerk, dessen Name mit „SHC“ beginnt.',
  ],
  'FTU.ConnectToCentralUnit.Line3': [
    'Come back here: the app goes on by itself.',
    'Kommen Sie zurück in die App. Es geht von selbst weiter.',
  ],
  'FTU.ConnectToCentralUnit.HotspotNotListed': [
    'The network is not in the list? Press the button of the central unit once more.',
    'Das Netzwerk ist nicht in der Liste? Drücken Sie noch einmal die Taste der Zentrale.',
  ],
} satisfies Texts;
