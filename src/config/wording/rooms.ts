import type { Texts } from './texts.ts';

/** Names of the room types. */
export const roomTexts = {
  Livingroom: ['Living room', 'Wohnzimmer'],
  Kitchen: ['Kitchen', 'Küche'],
  Bedroom: ['Bedroom', 'Schlafzimmer'],
  Childrensroom: ['Children’s room', 'Kinderzimmer'],
  Bathroom: ['Bathroom', 'Bad'],
  Hall: ['Hall', 'Flur'],
  Office: ['Office', 'Arbeitszimmer'],
  Diningroom: ['Dining room', 'Esszimmer'],
  Guestroom: ['Guest room', 'Gästezimmer'],
  Basement: ['Basement', 'Keller'],
  Attic: ['Attic', 'Dachboden'],
  Garage: ['Garage', 'Garage'],
  Garden: ['Garden', 'Garten'],
  Terrace: ['Terrace', 'Terrasse'],
  Other: ['Other room', 'Anderer Raum'],
} satisfies Texts;
