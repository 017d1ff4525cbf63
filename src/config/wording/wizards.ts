import type { Texts } from './texts.ts';

/** The wizards that make rules from a few answers. */
export const wizardTexts = {
  // What they share
  AbstractScenarioNoDevicesFoundTag: ['No suitable devices', 'Keine passenden Geräte'],
  AbstractScenarioNoItemsFoundTag: ['Nothing to choose from yet', 'Noch nichts zur Auswahl'],
  AbstractScenarioLocation_Tag: ['Room', 'Raum'],

  // Missing devices
  AbstractScenariosMissingDevicesHeader: [
    'Your home lacks a device for this rule. Add one, then start again.',
    'Für diese Regel fehlt in Ihrem Zuhause ein Gerät. Fügen Sie eines hinzu und beginnen Sie dann noch einmal.',
  ],
  AbstractScenarioMissingDevicesScenarioDescriptionTitle: ['What the rule does', 'Was die Regel tut'],
  AbstractScenarioMissingDevicesScenarioDescriptionHeatingRoom: [
    'Heats a room at the times you choose, and saves energy in between.',
    'Heizt einen Raum zu den Zeiten, die Sie wählen, und spart dazwischen Energie.',
  ],
  AbstractScenarioMissingDevicesScenarioDescriptionWindowReduction: [
    'Turns the heating of a room down while one of its windows or doors is open.',
    'Regelt die Heizung eines Raums herunter, solange dort ein Fenster oder eine Tür offen ist.',
  ],
  AbstractScenarioMissingDevicesScenarioDescriptionMouldProtection: [
    'Runs a fan, or tells you to open a window, while the air outside is drier.',
    'Lässt einen Lüfter laufen oder rät Ihnen zu lüften, solange die Luft draußen trockener ist.',
  ],
  AbstractScenarioMissingDevicesScenarioDescriptionVirtualResident: [
    'Switches lamps on and off as if somebody were at home.',
    'Schaltet Lampen ein und aus, als wäre jemand zu Hause.',
  ],
  AbstractScenarioMissingDevicesScenarioDescriptionEcoOverwrite: [
    'Tells the heating system how warm your rooms have to be, so that it heats no more than that.',
    'Sagt der Heizungsanlage, wie warm es in Ihren Räumen sein soll, damit sie nicht mehr heizt als nötig.',
  ],
  AbstractScenarioMissingDevicesRequiredDevices: ['What you need', 'Was Sie brauchen'],
  AbstractScenarioHeatingRoomRequiredDevicesDesc: ['One of these thermostats', 'Einen dieser Thermostate'],
  AbstractScenarioWindowReductionRequiredDevicesDesc: [
    'A sensor at the window or door',
    'Einen Sensor am Fenster oder an der Tür',
  ],
  AbstractScenarioWindowReductionMoreDevices: [
    'One of these thermostats in the same room',
    'Einen dieser Thermostate im selben Raum',
  ],
  AbstractScenarioVirtualResidentRequiredDevicesDesc: [
    'One of these lamps or switches',
    'Eine dieser Lampen oder einen dieser Schalter',
  ],
  AbstractScenarioMoldProtectionRequiredDevicesDesc: [
    'A switch for the fan, if you have one',
    'Einen Schalter für den Lüfter, falls Sie einen haben',
  ],
  AbstractScenarioMoldProtectionOutdoorAirenza: [
    'A sensor for the air outside',
    'Einen Sensor für die Luft draußen',
  ],
  AbstractScenarioMoldProtectionIndoorHumidity: [
    'One of these thermostats for the air inside',
    'Einen dieser Thermostate für die Luft drinnen',
  ],
  AbstractScenarioEcoOverwriteRequiredDeviceDesc: ['A heating system', 'Eine Heizungsanlage'],
  AbstractScenarioEcoOverwriteRequiredDevicesDesc: [
    'One of these thermostats in each room',
    'In jedem Raum einen dieser Thermostate',
  ],

  // Open windows
  WindowReductionTitleTag: ['Open windows', 'Offene Fenster'],
  /** "{location}" is the name of the room. */
  WindowReductionMetadataDefaultNameTag: ['{location}: open windows', '{location}: offene Fenster'],
  WindowReductionMetadataDefaultDescriptionTag: [
    'Turns the heating down while a window is open.',
    'Regelt die Heizung herunter, solange ein Fenster offen ist.',
  ],
  WindowReductionLocationDescriptionTag: [
    'In which room should the heating go down while a window or door is open?',
    'In welchem Raum soll die Heizung heruntergeregelt werden, solange ein Fenster oder eine Tür offen ist?',
  ],
  WindowReductionSensorsTag: ['Windows and doors', 'Fenster und Türen'],
  WindowReductionSensorsDescriptionTag: [
    'Which windows and doors should turn the heating down?',
    'Welche Fenster und Türen sollen die Heizung herunterregeln?',
  ],
  WindowReductionTemperatureSettingsTag: ['How far it goes down', 'Wie weit sie heruntergeregelt wird'],
  WindowReductionTemperatureSettingsDescriptionTag: [
    'The thermostats go to their lowest temperature. When everything is closed again, they go back to the temperature before.',
    'Die Thermostate gehen auf ihre niedrigste Temperatur. Wenn alles wieder geschlossen ist, kehren sie zur vorherigen zurück.',
  ],
  WindowReductionDelayTimeTag: ['When it begins', 'Wann es beginnt'],
  WindowReductionDelayTimeDescriptionTag: [
    'Soon after the window opens. You have nothing to set.',
    'Kurz nachdem das Fenster geöffnet wurde. Sie müssen nichts einstellen.',
  ],
  WindowReductionLocationTag: ['Heating', 'Heizung'],
  WindowReductionHeatingDevicesTag: ['Choose the heating', 'Heizung wählen'],
  WindowReductionHeatingDevicesDescriptionTag: [
    'What is turned down while a window is open',
    'Was bei offenem Fenster heruntergeregelt wird',
  ],
  WindowReductionWindowsSensorsTag: ['Sensors', 'Sensoren'],
  WindowReductionWindowsAndDoorsTag: ['Choose windows and doors', 'Fenster und Türen wählen'],
  WindowReductionWindowsSensorsDescriptionTag: [
    'What turns the heating down',
    'Was die Heizung herunterregelt',
  ],
  WindowReductionNoDevicesAvailableTag: [
    'There is no suitable device in this room any more.',
    'In diesem Raum gibt es kein passendes Gerät mehr.',
  ],
  NothingChosenTag: ['Nothing chosen yet', 'Noch nichts ausgewählt'],
  WindowReductionManageDevicesTag: ['Choose devices', 'Geräte wählen'],
  WindowReductionDeviceLocationWasChangedTag: [
    'This device is in another room now.',
    'Dieses Gerät ist inzwischen in einem anderen Raum.',
  ],

  // Heating plan
  AbstractScenarioHeatingARoomTag: ['Heating plan', 'Heizplan'],
  AbstractScenarioHeatingDescriptionTag: [
    'Which room should be heated by a plan?',
    'Welcher Raum soll nach Plan geheizt werden?',
  ],
  /** Both followed by the name of the room. */
  AbstractScenarioHeatingRoomScenarioName: ['Heating plan', 'Heizplan'],
  AbstractScenarioHeatingRoomScenarioDescription: ['Warm at the right times:', 'Zur richtigen Zeit warm:'],
  AbstractScenarioTimeControlSelectTimeSpanTag: [
    'When should the room be warm?',
    'Wann soll es im Raum warm sein?',
  ],
  AbstractScenarioTimeControlStepTag: ['Your week', 'Ihre Woche'],
  AbstractScenarioHeatingRoomSimpleTag: ['Every day alike', 'Jeden Tag gleich'],
  AbstractScenarioComplexitySimpleDescription: [
    'One plan for the whole week',
    'Ein Plan für die ganze Woche',
  ],
  AbstractScenarioHeatingRoomMediumTag: ['Weekdays and weekend', 'Montag bis Freitag und Wochenende'],
  AbstractScenarioComplexityMediumDescription: ['Two plans', 'Zwei Pläne'],
  AbstractScenarioHeatingRoomAdvancedTag: ['Each day by itself', 'Jeder Tag für sich'],
  AbstractScenarioComplexityComplexDescription: ['Seven plans', 'Sieben Pläne'],
  AbstractScenarioHeatingRoomEveryday: ['Every day', 'Jeden Tag'],
  AbstractScenarioHeatingRoomMondayToFriday: ['Monday to Friday', 'Montag bis Freitag'],
  AbstractScenarioHeatingRoomWeekends: ['Weekend', 'Wochenende'],
  /** Followed by its number. */
  AbstractScenarioTimeSpanTag: ['Warm time', 'Warme Zeit'],
  AbstractScenarioAddNewTimespanTag: ['Add a warm time', 'Warme Zeit hinzufügen'],
  Temperature: ['Temperature', 'Temperatur'],
  AbstractScenarioBaseTemperatureTag: ['Temperature in between', 'Temperatur dazwischen'],
  AbstractScenarioHeatingARoomOverlappingDetected: [
    'This time overlaps with another one.',
    'Diese Zeit überschneidet sich mit einer anderen.',
  ],
  AbstractScenarioHeatingARoomSameAsBaseTemperature: [
    'This is the temperature in between. Choose another one.',
    'Das ist die Temperatur dazwischen. Wählen Sie eine andere.',
  ],
  AbstractScenarioHeatingARoomEliminateOverlapping: [
    'Some times do not fit together yet. They are marked above.',
    'Manche Zeiten passen noch nicht zusammen. Sie sind oben markiert.',
  ],
  AbstractScenarioHeatingRoomUnreadable: [
    'This plan says more than the app can show. You can switch it off or delete it, but not change it.',
    'Dieser Plan enthält mehr, als die App zeigen kann. Sie können ihn ausschalten oder löschen, aber nicht ändern.',
  ],
  HeatingPlanNextChange: ['Next: {day}, {time}.', 'Als Nächstes: {day}, {time} Uhr.'],
  HeatingPlanToday: ['today', 'heute'],
  /** "Von 06:00 bis 08:00 Uhr"; in English nothing follows. */
  AbstractScenarioFrom: ['From', 'Von'],
  AbstractScenarioTo: ['to', 'bis'],
  AbstractScenarioHeatingRoomHourTag: ['\u00a0', 'Uhr'],
  AbstractScenarioTemperature: ['Temperature:', 'Temperatur:'],
  AbstractScenarioBaseTemperature: ['In between:', 'Dazwischen:'],
  /** Stands right after the number. */
  AbstractScenarioHeatingRoomHourTemperatureUnit: ['\u00a0°C', '\u00a0°C'],

  // Protection from mold
  MouldReductionSetUpNotificationMessageBoxTag: [
    'The air outside is drier. Time to open a window.',
    'Draußen ist es trockener. Zeit zum Lüften.',
  ],
} satisfies Texts;
