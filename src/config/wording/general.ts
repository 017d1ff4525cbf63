import type { Texts } from './texts.ts';

/** Words that many screens share. */
export const generalTexts = {
  OkTag: ['OK', 'OK'],
  CancelTag: ['Cancel', 'Abbrechen'],
  GoBackTag: ['Go back', 'Zurück'],
  HomeButtonTag: ['To the home screen', 'Zur Startseite'],
  ContinueButtonCaption: ['Continue', 'Weiter'],
  NextButtonCaption: ['Continue', 'Weiter'],
  ImgAlt_DeviceImg_Missing: ['The device', 'Das Gerät'],
  SavingChangesPendingModal: ['Saving …', 'Wird gespeichert …'],
  AccountErrorTag: [
    'That did not work. Please try again.',
    'Das hat nicht geklappt. Bitte versuchen Sie es noch einmal.',
  ],
  NoDataTag: ['No data', 'Keine Daten'],
  MyselfTag: ['Me', 'Ich'],
  HotlineUrl: ['tel:+4930555010', 'tel:+4930555010'],
} satisfies Texts;
