import type { Texts } from './texts.ts';

/** The home screen and its devices. */
export const homeTexts = {
  NoDevicesTag: ['No devices yet', 'Noch keine Geräte'],
  NoDevicesBody: ['What your central unit knows shows up here.', 'Hier erscheint, was Ihre Zentrale kennt.'],
  StateOnTag: ['On', 'An'],
  StateOffTag: ['Off', 'Aus'],
  StateOpenTag: ['Open', 'Offen'],
  StateClosedTag: ['Closed', 'Geschlossen'],
  HumidityTag: ['Humidity', 'Luftfeuchte'],
  BrightnessTag: ['Brightness', 'Helligkeit'],
  StateAlarmTag: ['Alarm', 'Alarm'],
  StateQuietTag: ['All quiet', 'Alles ruhig'],
  ZelvioManufacturer: ['Zelvio', 'Zelvio'],
} satisfies Texts;
