/*
 * Shows the rooms in two sections, those with a circuit and those without, and leaves out a
 * section that would be empty. It serves both the first step of the wizard and, through the
 * controller, the editing of a scenario. It keeps no state: the view model sorts and divides the
 * rooms at each rendering.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { SectionHeaderWithContent } from '../../ui/lists/sectionHeaders.tsx';
import { Markup } from '../../ui/markup.tsx';
import type { EcoOverwriteViewModel } from './ecoOverwriteViewModel.ts';
import { RoomClimateRow } from './roomClimateRow.tsx';

/** All rooms. Each leads to the choice of its circuit. */
export function EcoOverwriteEditControl({ viewModel }: { viewModel: EcoOverwriteViewModel }) {
  const assigned = viewModel.getAssignedRoomClimates();
  const unassigned = viewModel.getUnassignedRoomClimates();
  // The word before the number: a room on circuit 2 shows this text followed by 2. Unassigned
  // rooms get no such text, so that a 0 never appears.
  const circuit = coreLocalise('AbstractScenarioEcoOverwriteHeatingCircuit');
  return (
    <>
      <ListItemInfo>
        <Markup text={coreLocalise('AbstractScenarioEcoOverwriteInfo')} />
      </ListItemInfo>
      {assigned.length > 0 && (
        <SectionHeaderWithContent title={coreLocalise('AbstractScenarioEcoOverwriteAssignedRoomClimates')}>
          {assigned.map((room) => (
            <RoomClimateRow key={room.id} room={room} circuit={`${circuit} ${room.circuitId}`} isLinked />
          ))}
        </SectionHeaderWithContent>
      )}
      {unassigned.length > 0 && (
        <SectionHeaderWithContent title={coreLocalise('AbstractScenarioEcoOverwriteUnassignedRoomClimates')}>
          {unassigned.map((room) => (
            <RoomClimateRow key={room.id} room={room} isLinked />
          ))}
        </SectionHeaderWithContent>
      )}
    </>
  );
}
