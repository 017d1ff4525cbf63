import type { Texts } from './texts.ts';

/** Words of the shared inputs, lists and pickers. */
export const inputTexts = {
  NoItemsTag: ['Nothing here yet', 'Hier ist noch nichts'],
  SaveButtonTag: ['Save', 'Speichern'],
  SelectCountryCode: ['Country code', 'Ländervorwahl'],
  DoubleTextBoxFromTag: ['From', 'Von'],
  DoubleTextBoxToTag: ['To', 'Bis'],

  PickerDateTag: ['Date', 'Datum'],
  PickerTimeTag: ['Time', 'Uhrzeit'],
  PickerDayTag: ['Day', 'Tag'],
  PickerMonthTag: ['Month', 'Monat'],
  PickerYearTag: ['Year', 'Jahr'],
  PickerHourTag: ['Hour', 'Stunde'],
  PickerMinuteTag: ['Minute', 'Minute'],
  PickerHalfOfDayTag: ['AM or PM', 'Vormittag oder Nachmittag'],
  PickerNextTag: ['next', 'weiter'],
  PickerPreviousTag: ['previous', 'zurück'],

  MonthJanuaryTag: ['January', 'Januar'],
  MonthFebruaryTag: ['February', 'Februar'],
  MonthMarchTag: ['March', 'März'],
  MonthAprilTag: ['April', 'April'],
  MonthMayTag: ['May', 'Mai'],
  MonthJuneTag: ['June', 'Juni'],
  MonthJulyTag: ['July', 'Juli'],
  MonthAugustTag: ['August', 'August'],
  MonthSeptemberTag: ['September', 'September'],
  MonthOctoberTag: ['October', 'Oktober'],
  MonthNovemberTag: ['November', 'November'],
  MonthDecemberTag: ['December', 'Dezember'],
} satisfies Texts;
