/*
 * Builds the two groups of a room chooser: the existing rooms, and the room types with a link for
 * adding one. The link carries the type and the name of the component that asked.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { byName } from '../text/nameOrder.ts';
import type { SelectionChild, SelectionParent } from '../ui/choices/selectionComponentStore.ts';

const byLabel = byName<SelectionChild>(({ label }) => label);

const isOther = ({ id }: SelectionChild): boolean => id === 'Other';

/** The rooms to choose from, and the kinds of room that can be added: each of these opens its own page. */
export function getDeviceLocations(componentName: string): SelectionParent[] {
  // An empty name is replaced too, since || passes over the empty string.
  const rooms = entityCache.locations
    .getAll()
    .map(({ id, config }) => ({ id, label: config?.name || coreLocalise('NameNotFound') }));
  const kinds = staticConfig.locationTypes.map((type) => ({
    id: type,
    label: coreLocalise(type),
    link: { url: 'addUserLocation', params: { locationTypeId: type, componentName } },
  }));
  // "Other" goes last: against another type it gives 1 - 0 = 1, while two ordinary types give 0
  // and fall through to the label order.
  return [
    { id: '1', label: coreLocalise('MyLocations'), children: rooms.toSorted(byLabel) },
    {
      id: '2',
      label: coreLocalise('AddLocations'),
      children: kinds.toSorted(
        (one, other) => Number(isOther(one)) - Number(isOther(other)) || byLabel(one, other),
      ),
    },
  ];
}
