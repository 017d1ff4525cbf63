/*
 * Builds two tips for the app, each a row of slides with texts in English and German. A slide
 * holds no words itself, only keys into the localization next to it.
 */
import type { Exported } from '../../src/records/pluginRecord.ts';
import type { TipRecord, TipSlide } from '../../src/records/tipRecord.ts';
import { wording } from './parts/wording.ts';

/**
 * slide('More') refers to MoreTitle and MoreText, so a new slide needs both entries in its tip.
 */
const slide = (name: string): TipSlide => ({ Title: `${name}Title`, Description: `${name}Text` });

/**
 * The icon in braces is part of the text and has to stay intact in both languages.
 */
export const roomsTip = (): Exported<TipRecord> => ({
  localization: wording({
    RoomsTitle: ['Arrange it your way', 'Ihre Reihenfolge'],
    RoomsText: [
      'Hold a category to move it up, or to hide it.',
      'Halten Sie eine Kategorie gedrückt, um sie zu verschieben oder auszublenden.',
    ],
    MoreTitle: ['Let it grow', 'Mehr davon'],
    MoreText: [
      "With the right to configure, the plus {icon='@generalStatic.System.Add'} adds devices and rules.",
      "Wer einrichten darf, fügt mit dem Plus {icon='@generalStatic.System.Add'} Geräte und Regeln hinzu.",
    ],
  }),
  Slides: [slide('Rooms'), slide('More')],
});

export const rulesTip = (): Exported<TipRecord> => ({
  localization: wording({
    RulesTitle: ['Let your home work', 'Ihr Zuhause arbeiten lassen'],
    RulesText: [
      'A rule switches the light off when everybody has left.',
      'Eine Regel schaltet das Licht aus, wenn alle gegangen sind.',
    ],
  }),
  Slides: [slide('Rules')],
});
