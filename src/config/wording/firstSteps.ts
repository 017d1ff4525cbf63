/*
 * Holds the wording of the first setup as pairs, English first and German second, each under the
 * key by which a screen asks for it. The table is built once, when the module loads, and two of
 * its entries are addresses of illustrations instead of words. Some texts carry markup, and their
 * links hold placeholders such as {helpUrl} and {webShopUrl}, which are still unfilled here. Both
 * languages of a pair therefore need the same placeholders, spelled alike. The closing check
 * against the shared type reports a malformed entry at compile time, yet keeps the exact keys
 * known to the type checker.
 */
import { illustrations } from '../illustrations.ts';
import type { Texts } from './texts.ts';

/**
 * Puts one address into both language slots, because the illustration is the same in English and
 * German: for powerAnimation the result is a pair that holds that address twice. The const
 * assertion keeps the type a read-only tuple of exactly two; without it the result would widen to
 * an array of any length, and the type would no longer say that both languages are there. The
 * helper has to stand above the table, which calls it while the module loads; a const that is read
 * before its own line has run throws an error. If an illustration ever differs by language, write
 * its pair out instead.
 */
const everywhere = (address: string) => [address, address] as const;

/** From the first page of an account without a central unit to the unit that is found. */
export const firstStepsTexts = {
  GetStartedPageBody: [
    '<h1>Your home is one step away</h1><p>All it takes is a central unit. We set it up together, in about ten minutes.</p><p>A guest in another home? Tell its owner your user name, and wait here for the invitation.</p>',
    '<h1>Ihr Zuhause ist nur einen Schritt entfernt</h1><p>Es fehlt nur noch die Zentrale. Wir richten sie gemeinsam ein, das dauert etwa zehn Minuten.</p><p>Gast in einem anderen Zuhause? Nennen Sie dem Eigentümer Ihren Benutzernamen, und warten Sie hier auf die Einladung.</p>',
  ],
  GetStartedButtonCaption: ['Get started', 'Los geht’s'],
  GetStartedButtonText: ['Get started', 'Los geht’s'],
  'FTU.ScanningForSHC': ['Looking for your central unit …', 'Ihre Zentrale wird gesucht …'],

  'FTU.GettingStarted.Line1': ['Unpack your central unit', 'Packen Sie Ihre Zentrale aus'],
  'FTU.MigrationGettingStarted': ['Unpack your new central unit', 'Packen Sie Ihre neue Zentrale aus'],

  'FTU.SelectShc.Title': ['Which one is yours?', 'Welche ist Ihre?'],
  'FTU.SelectShc.HalvexTitle': ['The round central unit', 'Die runde Zentrale'],
  'FTU.SelectShc.ClassicTitle': ['The Classic with a display', 'Die Classic mit Display'],
  'FTU.SelectShc.StartSetup': ['Set up', 'Einrichten'],
  'FTU.SelectShc.BuyLink': [
    'No central unit yet? You can find one in our <span data-link="{webShopUrl}">shop</span>.',
    'Noch keine Zentrale? In unserem <span data-link="{webShopUrl}">Shop</span> finden Sie eine.',
  ],

  'FTU.StackingModules.Title': ['Put it together', 'Zusammensetzen'],
  'FTU.StackingModules.Line1': [
    'Set the central unit on its base until it clicks. It likes a place in the middle of your home, away from metal.',
    'Setzen Sie die Zentrale auf ihren Sockel, bis sie einrastet. Am liebsten steht sie mitten im Zuhause und nicht neben Metall.',
  ],
  'FTU.StackingModules.ShowMe': [
    'More about it in the <span data-link="{helpUrl}">online help</span>.',
    'Mehr dazu in der <span data-link="{helpUrl}">Online-Hilfe</span>.',
  ],

  'FTU.Power.Title': ['Plug it in', 'Strom anschließen'],
  'FTU.Power.Line1': [
    'Connect the central unit to power. Its light comes on after a moment.',
    'Verbinden Sie die Zentrale mit dem Strom. Nach einem Moment geht ihr Licht an.',
  ],

  'FTU.NetworkConnection.Title': ['Join the network', 'Ins Netzwerk'],
  'FTU.NetworkConnection.Description': [
    'How should your central unit reach the internet?',
    'Wie soll Ihre Zentrale ins Internet kommen?',
  ],
  CableNotIncluded: ['By Wi-Fi', 'Über WLAN'],
  CableIncluded: ['By network cable', 'Mit Netzwerkkabel'],
  'FTU.NetworkConnection.Link': [
    'A cable is the steadier way, if your router is near. <span data-link="{helpUrl}">Which one fits?</span>',
    'Steht Ihr Router in der Nähe, ist ein Kabel zuverlässiger. <span data-link="{helpUrl}">Welches passt?</span>',
  ],

  'FTU.LocalNetwork.Title': ['Connect the cable', 'Kabel anschließen'],
  'FTU.LocalNetwork.Line1': [
    'Connect the central unit to your router with the network cable, and to power.',
    'Verbinden Sie die Zentrale per Netzwerkkabel mit Ihrem Router, und schließen Sie sie an den Strom an.',
  ],

  'FTU.ConnectPowerCable.Title': ['Plug it in', 'Strom anschließen'],
  'FTU.ConnectPowerCable.iframeResource': everywhere(illustrations.powerAnimation),
  'FTU.ConnectPowerCable.Line1': [
    'Connect the central unit to power, and wait until its light shines orange.',
    'Verbinden Sie die Zentrale mit dem Strom, und warten Sie, bis ihr Licht orange leuchtet.',
  ],
  'FTU.ConnectPowerCableWeb.Line1': [
    'Connect the central unit to power.',
    'Verbinden Sie die Zentrale mit dem Strom.',
  ],
  'FTU.ConnectPowerCableWeb.Line2': [
    'Wait until its light shines orange.',
    'Warten Sie, bis ihr Licht orange leuchtet.',
  ],
  'FTU.DidntWork': [
    'It does not work? The <span data-link="{helpUrl}">online help</span> knows more.',
    'Es klappt nicht? Die <span data-link="{helpUrl}">Online-Hilfe</span> weiß mehr.',
  ],

  'FTU.SettingUpNetwork.Title': ['Join the network', 'Ins Netzwerk'],
  'FTU.SettingUpNetwork.iframeResource': everywhere(illustrations.prepareWifi),
  'FTU.SettingUpNetwork.Line1': [
    'Press the button of the central unit. It then opens a Wi-Fi network of its own, through which you set it up.',
    'Drücken Sie die Taste der Zentrale. Sie öffnet dann ein eigenes WLAN, über das Sie sie einrichten.',
  ],
  'FTU.SettingUpNetwork.SetupWired': ['Use a network cable', 'Lieber mit Netzwerkkabel'],
  'FTU.SettingUpNetwork.AlreadyConnected': ['It is connected already', 'Sie ist schon verbunden'],

  'FTU.ConnectLANCable.Title': ['Connect the cable', 'Kabel anschließen'],
  'FTU.ConnectLANCable.Line1': [
    'Plug the network cable into the central unit.',
    'Stecken Sie das Netzwerkkabel in die Zentrale.',
  ],
  'FTU.ConnectLANCable.Line2': [
    'Plug its other end into your router.',
    'Stecken Sie das andere Ende in Ihren Router.',
  ],

  'FTU.PreHomeSetup.Line1': [
    'Your central unit is ready. Now tell us a little about your home.',
    'Ihre Zentrale ist bereit. Erzählen Sie uns nun etwas über Ihr Zuhause.',
  ],
  'FTU.VShcSetup.Title': ['A home without a central unit', 'Ein Zuhause ohne Zentrale'],
  'FTU.VShcSetup.Line1': [
    'Devices with an internet connection of their own do without one. A virtual central unit looks after them.',
    'Geräte mit eigener Internetverbindung kommen ohne aus. Um sie kümmert sich eine virtuelle Zentrale.',
  ],

  // The search
  'FTU.PowerAndConnected.Title': ['Ready to look for it?', 'Bereit für die Suche?'],
  'FTU.PowerAndConnected.Line1': [
    'Your phone finds the central unit when both are on the same network.',
    'Ihr Telefon findet die Zentrale, wenn beide im selben Netzwerk sind.',
  ],
  'FTU.Updating.Title': ['Almost ready', 'Gleich bereit'],
  'FTU.Updating.Line1': [
    'Your central unit is fetching its newest software.',
    'Ihre Zentrale holt sich gerade die neueste Software.',
  ],
  'FTU.Updating.Line2': [
    'That can take ten minutes. Please leave it plugged in.',
    'Das kann zehn Minuten dauern. Bitte lassen Sie sie eingesteckt.',
  ],
  'FTU.Updating.TooLong': [
    'Still not ready? The <span data-link="{helpUrl}">online help</span> knows what to do. You can also enter the numbers from the sticker on the unit.',
    'Noch nicht fertig? Die <span data-link="{helpUrl}">Online-Hilfe</span> weiß Rat. Sie können auch die Nummern vom Aufkleber eingeben.',
  ],
  'FTU.Updating.ManualInclusion': ['Enter the numbers', 'Nummern eingeben'],
  'FTU.Updating.Line3': [
    'Wait until the light of the central unit blinks green.',
    'Warten Sie, bis das Licht der Zentrale grün blinkt.',
  ],
  'FTU.Updating.Line4': [
    'While it shines orange, the central unit is still starting.',
    'Solange es orange leuchtet, startet die Zentrale noch.',
  ],
  'FTU.CentralUnitFound.Title': ['Central unit found', 'Zentrale gefunden'],
  'FTU.CentralUnitFound.Line1': [
    'Press the button of the central unit. After a few seconds the app goes on by itself.',
    'Drücken Sie die Taste der Zentrale. Nach einigen Sekunden macht die App von selbst weiter.',
  ],
  'FTU.CentralUnitFound.Line2': [
    'If its light still shines orange, wait until it blinks green.',
    'Leuchtet ihr Licht noch orange, warten Sie, bis es grün blinkt.',
  ],
  'FTU.CentralUnitFound.DoesNotWork': ['Nothing happens', 'Es passiert nichts'],
  'FTU.CentralUnitFound.RegisterAnotherUnit': ['Set up another one', 'Eine andere einrichten'],
} satisfies Texts;
