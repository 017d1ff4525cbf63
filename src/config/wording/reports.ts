import type { Texts } from './texts.ts';

/** Reports, meters and camera pictures. */
export const reportTexts = {
  TariffNightTag: ['Night', 'Nacht'],
  TariffDayTag: ['Day', 'Tag'],
  TariffEveningTag: ['Evening', 'Abend'],
  AllCameras: ['All cameras', 'Alle Kameras'],
} satisfies Texts;
