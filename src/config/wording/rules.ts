import type { Texts } from './texts.ts';

/** Rules, their parts and their wizards. */
export const ruleTexts = {
  CustomScenario_InvalidNotification: ['Something is missing in this rule', 'In dieser Regel fehlt etwas'],
  Accessibility_Play_Scenario: ['Run', 'Ausführen'],
  Accessibility_Sleeping_Scenario: ['Switched off', 'Ausgeschaltet'],

  UnknownOperator: ['Something this app does not know', 'Etwas, das diese App nicht kennt'],

  CalendarMondayTag: ['Monday', 'Montag'],
  CalendarTuesdayTag: ['Tuesday', 'Dienstag'],
  CalendarWednesdayTag: ['Wednesday', 'Mittwoch'],
  CalendarThursdayTag: ['Thursday', 'Donnerstag'],
  CalendarFridayTag: ['Friday', 'Freitag'],
  CalendarSaturdayTag: ['Saturday', 'Samstag'],
  CalendarSundayTag: ['Sunday', 'Sonntag'],
} satisfies Texts;
