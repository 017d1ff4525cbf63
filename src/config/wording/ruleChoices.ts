import type { Texts } from './texts.ts';

/** The pages on which the parts of a rule are chosen, and those of states. */
export const ruleChoiceTexts = {
  CustomScenario_ChooseCapability: ['What is it about?', 'Worum geht es?'],
  CustomScenario_AllDevices: ['All devices', 'Alle Geräte'],
  PredefinedScenario_ChooseDeviceSingleSelection: ['Choose a device', 'Gerät wählen'],
  PredefinedScenario_ChooseDeviceMultipleSelection: ['Choose devices', 'Geräte wählen'],
  PredefinedScenariosRecommendDevices: ['Devices that fit', 'Passende Geräte'],
  PredefinedScenarioOptionalDeviceHeader: [
    'You have no device for this yet. The rule also works without it.',
    'Dafür haben Sie noch kein Gerät. Die Regel funktioniert auch ohne.',
  ],
  PredefinedScenarioMandatoryDeviceHeader: [
    'The rule needs a device that you do not have yet.',
    'Die Regel braucht ein Gerät, das Sie noch nicht haben.',
  ],
  CustomScenario_NotificationErrorModalTitle: [
    'There is a notification already',
    'Es gibt schon eine Benachrichtigung',
  ],
  CustomScenario_NotificationErrorModalBody: [
    'Each part of a rule sends one notification. Delete it to write a new one, or add another part.',
    'Jeder Abschnitt einer Regel sendet eine Benachrichtigung. Löschen Sie sie, um eine neue zu schreiben, oder fügen Sie einen Abschnitt hinzu.',
  ],
  CustomScenario_CloseButtonTag: ['OK', 'OK'],

  CustomScenario_ChooseTriggerOrCondition: ['Trigger or condition?', 'Auslöser oder Bedingung?'],
  CustomScenario_Triggers: ['Triggers', 'Auslöser'],
  CustomScenario_Triggers_Note: [
    'The rule starts when this happens',
    'Die Regel startet, wenn das geschieht',
  ],
  CustomScenario_Conditions: ['Conditions', 'Bedingungen'],
  CustomScenario_Conditionss_Note: [
    'The rule only acts while this is so',
    'Die Regel handelt nur, solange das so ist',
  ],
  CustomScenario_ChooseBehaviour: ['What is to happen?', 'Was soll geschehen?'],
  CustomScenario_NoSharedAction: [
    'These devices have no action in common. Please choose fewer of them.',
    'Diese Geräte haben keine Aktion gemeinsam. Bitte wählen Sie weniger davon.',
  ],

  CustomScenario_Define: ['Set the value', 'Wert festlegen'],
  CustomScenario_AllDevicesAtOnce: ['All devices at once', 'Alle Geräte zugleich'],
  CustomScenario_DeviceByDevice: ['Device by device', 'Gerät für Gerät'],
  CustomScenario_AdvancedSettings: ['Advanced settings', 'Erweiterte Einstellungen'],
  SvgAlt_Ticked: ['Chosen', 'Ausgewählt'],

  AddDelay: ['Delay', 'Verzögerung'],
  AddDelayDescription: [
    'After the trigger the rule waits this long. Then it looks at the conditions and acts.',
    'Nach dem Auslöser wartet die Regel so lange. Dann prüft sie die Bedingungen und handelt.',
  ],
  AddFreeze: ['Pause', 'Pause'],
  AddFreezeDescription: [
    'Once it has acted, the rule does not start again for this long.',
    'Nachdem sie gehandelt hat, startet die Regel so lange nicht erneut.',
  ],
  TimeText: ['Duration', 'Dauer'],

  StatesPageHeader: ['States', 'Zustände'],
  NoStatesTag: ['No states yet', 'Noch keine Zustände'],
  StatesStateName: ['Name of the state', 'Name des Zustands'],
  AddStateIsNotReady: [
    'The central unit is preparing a new state …',
    'Die Zentrale bereitet einen neuen Zustand vor …',
  ],
  PendingTextTag: ['Saving …', 'Wird gespeichert …'],
} satisfies Texts;
