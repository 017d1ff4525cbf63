/*
 * Lists the chosen sensors by label for the summary of the scenario. The heating is not named
 * here, and without sensors only the section title is left.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemMain } from '../../ui/lists/listItems.tsx';
import { SectionHeaderWithContent } from '../../ui/lists/sectionHeaders.tsx';
import type { WindowReductionViewModel } from './windowReductionViewModel.ts';

export const WindowReductionSummary = ({ viewModel }: { viewModel: WindowReductionViewModel }) => (
  <SectionHeaderWithContent title={coreLocalise('WindowReductionSensorsTag')}>
    {viewModel.selectedTriggersDevices.map(({ id, label }) => (
      <ListItemMain key={id} title={label} />
    ))}
  </SectionHeaderWithContent>
);
