import type { Texts } from './texts.ts';

/** The rooms: their types, and how they are named and removed. */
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

  LocationType: ['Kind of room', 'Art des Raums'],
  LocationTypeTag: ['Kind of room', 'Art des Raums'],
  SelectLocationType: ['Kinds of rooms', 'Arten von Räumen'],

  SettingsMyLocations: ['Rooms', 'Räume'],
  NoLocationTag: ['No rooms yet', 'Noch keine Räume'],
  FirstLocationTag: [
    'You add a room together with its first device.',
    'Einen Raum legen Sie zusammen mit seinem ersten Gerät an.',
  ],
  LocationNameTag: ['Name', 'Name'],
  LocationNameError: [
    'There is already a room with this name.',
    'Einen Raum mit diesem Namen gibt es schon.',
  ],
  NumberOfDevicesAttchedTag: ['Devices in this room:', 'Geräte in diesem Raum:'],
  DeleteLocationButtonTag: ['Remove room', 'Raum entfernen'],
  LocationDeleteConfirmTitleTag: ['Remove this room?', 'Raum entfernen?'],
  LocationDeleteConfirmBodyTag: [
    'It is empty, so no device is affected.',
    'Er ist leer, kein Gerät ist davon betroffen.',
  ],
  DeletionErrorTag: ['This room is still in use', 'Dieser Raum wird noch gebraucht'],
  DeletionErrorBodyText: [
    'Give its devices another room first.',
    'Geben Sie seinen Geräten zuerst einen anderen Raum.',
  ],
} satisfies Texts;
