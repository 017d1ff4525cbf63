import type { Texts } from './texts.ts';

/** Words of the shared components. */
export const uiTexts = {
  SvgAlt_ButtonBack: ['Back', 'Zurück'],
  SvgAlt_ButtonMenu: ['Menu', 'Menü'],
  SvgAlt_ButtonCancel: ['Close', 'Schließen'],
  SvgAlt_ButtonAdd: ['Add', 'Hinzufügen'],
  SvgAlt_ButtonEdit: ['Edit', 'Bearbeiten'],
  SvgAlt_ButtonShare: ['Share', 'Teilen'],
  SvgAlt_ButtonRefresh: ['Refresh', 'Aktualisieren'],
  SvgAlt_ButtonSettings: ['Settings', 'Einstellungen'],
  SvgAlt_ButtonSearch: ['Search', 'Suchen'],
  SvgAlt_ButtonLocation: ['Location', 'Standort'],
  SvgAlt_ButtonDelete: ['Delete', 'Löschen'],
  SvgAlt_ToggleVisibility: ['Show or hide the password', 'Passwort anzeigen oder verbergen'],
  SvgAlt_Tooltip: ['More information', 'Weitere Informationen'],
  PendingAltText: ['Please wait', 'Bitte warten'],
  SuccessAltText: ['Done', 'Fertig'],
  SliderLowestValue: ['Lowest value', 'Kleinster Wert'],
  SliderHighestValue: ['Highest value', 'Größter Wert'],

  UnsavedChangesWarning: ['Leave without saving?', 'Ohne Speichern verlassen?'],
  ChangesWillBeLostWarning: [
    'You have changed something here. Unless you save it, your changes are lost.',
    'Sie haben hier etwas geändert. Ohne Speichern gehen Ihre Änderungen verloren.',
  ],
  SaveChangesButtonCaption: ['Save', 'Speichern'],
  DiscardChangesButtonCaption: ['Discard changes', 'Änderungen verwerfen'],
} satisfies Texts;
