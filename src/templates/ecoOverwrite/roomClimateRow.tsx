import { ListItemLink, ListItemMain } from '../../ui/lists/listItems.tsx';
import type { RoomClimate } from './ecoOverwriteViewModel.ts';

interface RoomClimateRowProps {
  room: RoomClimate;
  /** "Circuit 2" */
  circuit?: string;
  /** A tap leads to the choice of the circuit. */
  isLinked?: boolean;
}

export function RoomClimateRow({ room, circuit, isLinked }: RoomClimateRowProps) {
  const { id, label, locationName } = room;
  // Climate controls mostly have the name of their room.
  const details = [locationName !== label && locationName, circuit].filter(Boolean).join(', ');
  if (isLinked) return <ListItemLink link={`/ecoOverwriteSetup/${id}`} title={label} description={details} />;
  return <ListItemMain title={label}>{details && <p>{details}</p>}</ListItemMain>;
}
