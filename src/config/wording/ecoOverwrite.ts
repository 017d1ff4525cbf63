import type { Texts } from './texts.ts';

/** The wizard that lets the rooms tell the heating system how warm to be. */
export const ecoOverwriteTexts = {
  AbstractScenarioEcoOverwriteTag: ['Heat only what you need', 'Nur heizen, was nötig ist'],
  AbstractScenarioEcoOverwriteName: ['Heat only what you need', 'Nur heizen, was nötig ist'],
  AbstractScenarioEcoOverwriteDescription: [
    'The heating system follows the warmest wish of your rooms.',
    'Die Heizungsanlage richtet sich nach dem wärmsten Wunsch Ihrer Räume.',
  ],
  AbstractScenarioEcoOverwriteInfo: [
    'Which heating circuit warms which room? Choose a room to change it.',
    'Welcher Heizkreis wärmt welchen Raum? Wählen Sie einen Raum, um das zu ändern.',
  ],
  AbstractScenarioEcoOverwriteAssignedRoomClimates: ['Rooms on a circuit', 'Räume mit Heizkreis'],
  AbstractScenarioEcoOverwriteUnassignedRoomClimates: ['Rooms without a circuit', 'Räume ohne Heizkreis'],
  /** These three are followed by its number. */
  AbstractScenarioEcoOverwriteHeatingCircuit: ['Circuit', 'Heizkreis'],
  AbstractScenarioEcoOverwriteSetupCircuit: ['Circuit', 'Heizkreis'],
  AbstractScenarioEcoOverwriteViewCircuit: ['Circuit', 'Heizkreis'],
  AbstractScenarioEcoOverwriteSetup: ['Heating circuit', 'Heizkreis'],
  AbstractScenarioEcoOverwriteSetupSelectCircuit: [
    'Which circuit should follow this room?',
    'Welcher Heizkreis soll sich nach diesem Raum richten?',
  ],
  AbstractScenarioEcoOverwriteSetupHeatingCircuit: ['Heating circuits', 'Heizkreise'],
  AbstractScenarioEcoOverwriteSetupNoCircuit: ['None', 'Keiner'],
  AbstractScenarioEcoOverwriteInfoPage: ['How it works', 'So funktioniert es'],
  AbstractScenarioEcoOverwriteInfoPageText: [
    'While a circuit runs by its plan, it follows the warmest wish of its rooms. When you turn the rooms down, it goes back to its plan. If you set the circuit by hand, it stays as it is.',
    'Solange ein Heizkreis nach Plan läuft, richtet er sich nach dem wärmsten Wunsch seiner Räume. Drehen Sie die Räume herunter, folgt er wieder seinem Plan. Stellen Sie ihn von Hand ein, bleibt er so.',
  ],
} satisfies Texts;
