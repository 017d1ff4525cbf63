/** Room types offered when a room is added; each is also the tag of its name. */
export const locationTypes = [
  'Livingroom',
  'Kitchen',
  'Bedroom',
  'Childrensroom',
  'Bathroom',
  'Hall',
  'Office',
  'Diningroom',
  'Guestroom',
  'Basement',
  'Attic',
  'Garage',
  'Garden',
  'Terrace',
  'Other',
] as const;
