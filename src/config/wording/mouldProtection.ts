import type { Texts } from './texts.ts';

/** The wizard that lets fresh air in. */
export const mouldProtectionTexts = {
  MouldProtectionTitleTag: ['Mold protection', 'Schimmelschutz'],
  MouldProtectionDescriptionTag: [
    'Lets fresh air in while it is drier outside.',
    'Sorgt für frische Luft, solange es draußen trockener ist.',
  ],
  MouldReductionSelectFanHeaderTag: ['Fan', 'Lüfter'],
  MouldReductionSelectFanDescriptionTag: [
    'Which fan should bring the fresh air in?',
    'Welcher Lüfter soll für frische Luft sorgen?',
  ],
  MouldReductionNoFanTag: ['No fan, notify me', 'Kein Lüfter, mich benachrichtigen'],
  MouldReductionSelectInsideHeaderTag: ['Air inside', 'Luft drinnen'],
  MouldReductionSelectInsideDescriptionTag: [
    'In which room should the air stay dry?',
    'In welchem Raum soll die Luft trocken bleiben?',
  ],
  MouldReductionSelectOutsideHeaderTag: ['Air outside', 'Luft draußen'],
  MouldReductionSelectOutsideDescriptionTag: [
    'Which sensor measures the air outside?',
    'Welcher Sensor misst die Luft draußen?',
  ],
  MouldReductionSetUpNotificationHeaderTag: ['Notification', 'Benachrichtigung'],
  MouldReductionSetUpNotificationDescriptionTag: [
    'You get this notification when the air outside is drier.',
    'Diese Benachrichtigung bekommen Sie, wenn es draußen trockener ist.',
  ],
  MouldReductionMissingDeviceTag: ['Not chosen', 'Nicht ausgewählt'],
  /** The parts that devices take in it. */
  Fan: ['Fan', 'Lüfter'],
  Inside: ['Air inside', 'Luft drinnen'],
  Outside: ['Air outside', 'Luft draußen'],
  Notification: ['Notification', 'Benachrichtigung'],
} satisfies Texts;
