/*
 * Sums up the scenario for reading: a section for each circuit with its rooms, in ascending order,
 * then the rooms without one.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { SectionHeaderWithContent } from '../../ui/lists/sectionHeaders.tsx';
import type { EcoOverwriteViewModel, RoomClimate } from './ecoOverwriteViewModel.ts';
import { RoomClimateRow } from './roomClimateRow.tsx';

export function EcoOverwriteSummary({ viewModel }: { viewModel: EcoOverwriteViewModel }) {
  const unassigned = viewModel.getUnassignedRoomClimates();
  // The title is also the key, which works because the circuit number makes each one different.
  // Circuits come from grouping the rooms, so their sections are never empty; only the unassigned
  // rooms need the check for length.
  const section = (title: string, rooms: RoomClimate[]) => (
    <SectionHeaderWithContent key={title} title={title}>
      {rooms.map((room) => (
        <RoomClimateRow key={room.id} room={room} />
      ))}
    </SectionHeaderWithContent>
  );
  return (
    <>
      {viewModel
        .getRoomClimatesGroupedByCircuit()
        .map(([circuit, rooms]) =>
          section(`${coreLocalise('AbstractScenarioEcoOverwriteViewCircuit')} ${circuit}`, rooms),
        )}
      {unassigned.length > 0 &&
        section(coreLocalise('AbstractScenarioEcoOverwriteUnassignedRoomClimates'), unassigned)}
    </>
  );
}
