import type { Texts } from './texts.ts';

/** The wizard that makes the home look lived in. */
export const virtualResidentTexts = {
  AbstractScenarioVirtualResidentTag: ['Lived-in look', 'Anwesenheit vortäuschen'],
  AbstractScenarioVirtualResidentName: ['Lived-in look', 'Anwesenheit vortäuschen'],
  AbstractScenarioVirtualResidentDescription: [
    'Switches lamps as if somebody were at home.',
    'Schaltet Lampen, als wäre jemand zu Hause.',
  ],

  // Introduction
  AbstractScenarioVirtualResident_intro_Headline: ['Lived-in look', 'Anwesenheit vortäuschen'],
  AbstractScenarioVirtualResident_intro_Subline: [
    'Your lamps go on and off at changing times, as if you were at home.',
    'Ihre Lampen gehen zu wechselnden Zeiten an und aus, als wären Sie zu Hause.',
  ],
  AbstractScenarioVirtualResident_intro_Todo1Title: ['Choose the times', 'Zeiten wählen'],
  AbstractScenarioVirtualResident_intro_Todo1Text: [
    'In the morning, in the evening, or both.',
    'Morgens, abends oder beides.',
  ],
  AbstractScenarioVirtualResident_intro_Todo2Title: ['Choose the lamps', 'Lampen wählen'],
  AbstractScenarioVirtualResident_intro_Todo2Text: [
    'Ideally those that can be seen from the street.',
    'Am besten solche, die man von der Straße aus sieht.',
  ],
  AbstractScenarioVirtualResident_intro_TippTitle: ['Tip', 'Tipp'],
  AbstractScenarioVirtualResident_intro_TippText: [
    'Choose the dates of your vacation, and the rule ends by itself.',
    'Wählen Sie die Tage Ihres Urlaubs, dann endet die Regel von selbst.',
  ],
  AbstractScenarioVirtualResident_intro_Button: ['Begin', 'Beginnen'],

  // Times
  AbstractScenarioVirtualResident_Dates: ['Only on certain days', 'Nur an bestimmten Tagen'],
  AbstractScenarioVirtualResidentStartDateTag: ['First day', 'Erster Tag'],
  AbstractScenarioVirtualResidentEndDateTag: ['Last day', 'Letzter Tag'],
  AbstractScenarioVirtualResident_DatesOver: ['These days are over.', 'Diese Tage sind vorbei.'],
  AbstractScenarioVirtualResidentTimespans: ['Times of day', 'Tageszeiten'],
  AbstractScenarioVirtualResidentTimespanMorning: ['In the morning', 'Morgens'],
  AbstractScenarioVirtualResidentTimespanEvening: ['In the evening', 'Abends'],
  AbstractScenarioVirtualResident_TimespanGraphOn: ['On', 'An'],
  AbstractScenarioVirtualResident_TimespanGraphOff: ['Off', 'Aus'],

  // Lamps
  AbstractScenarioVirtualResident_Lights: ['Lamps', 'Lampen'],
  AbstractScenarioVirtualResident_AddLight: ['Choose lamps', 'Lampen wählen'],
  AbstractScenarioVirtualResident_AddLightsTag: ['Lamps', 'Lampen'],
  AbstractScenarioVirtualResident_Light: ['Which lamps?', 'Welche Lampen?'],
  AbstractScenarioVirtualResident_LightNotSupported: [
    'This rule cannot switch it.',
    'Diese Regel kann sie nicht schalten.',
  ],
  AbstractScenarioVirtualResident_LightDescription: [
    'Each of them goes on and off by itself.',
    'Jede geht für sich an und aus.',
  ],
  AbstractScenarioVirtualResident_Activations: ['How often?', 'Wie oft?'],
  AbstractScenarioVirtualResident_ActivationsDescription: [
    'How often each lamp goes on in the morning and in the evening.',
    'So oft geht jede Lampe morgens und abends an.',
  ],
  AbstractScenarioVirtualResident_ActivationsOnce: ['Once', 'Einmal'],
  AbstractScenarioVirtualResident_ActivationsOften: ['Up to ten times', 'Bis zu zehnmal'],
  AbstractScenarioVirtualResident_SwitchOnTime: ['How long?', 'Wie lange?'],
  AbstractScenarioVirtualResident_SwitchOnTimeDescription: [
    'The shortest and the longest time that a lamp stays on',
    'Wie lange eine Lampe mindestens und höchstens an bleibt',
  ],

  // Summary
  AbstractScenarioVirtualResident_TimespanOverview: ['Times of day', 'Tageszeiten'],
  /** First and last day */
  AbstractScenarioVirtualResident_SummaryDatesInfo: ['From {0} to {1}', 'Vom {0} bis zum {1}'],
  /** Two times of day */
  AbstractScenarioVirtualResident_SummaryTimespanInfo: ['Between {0} and {1}', 'Zwischen {0} und {1} Uhr'],
} satisfies Texts;
