/*
 * Shows the sensors on offer as a checkbox list and hands the ticked ones to the caller. It keeps
 * no selection of its own: what is ticked comes from the view model on each render, so the parent
 * has to store the new choice and render again.
 */
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { CheckBoxPanel } from '../../ui/choices/checkBoxPanel.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { createCheckBoxItems } from '../pages/checkBoxItems.ts';
import { NoDevices } from '../pages/templateDevicePickList.tsx';
import type { WindowReductionViewModel } from './windowReductionViewModel.ts';

interface SensorSelectionListProps {
  viewModel: WindowReductionViewModel;
  onChange: (sensors: ScenarioDeviceModel[]) => void;
  validationCallback?: () => void;
}

export function SensorSelectionList({ viewModel, onChange, validationCallback }: SensorSelectionListProps) {
  const { allTriggersDevices: offered, selectedTriggersDevices: chosen } = viewModel;
  return (
    <>
      <ListItemInfo>{coreLocalise('WindowReductionSensorsDescriptionTag')}</ListItemInfo>
      <CheckBoxPanel
        headerName={coreLocalise('WindowReductionSensorsTag')}
        defaultExpanded
        items={createCheckBoxItems(offered, chosen)}
        multipleSelection
        isSelectAllHide
        onChange={({ selectedIds }) => {
          // Ids are mapped back to the offered devices, so the result keeps the order of the
          // offer, not that of the clicks.
          onChange(offered.filter(({ id }) => selectedIds.includes(id)));
          // Runs after onChange, so that a validity check made here already sees the new choice.
          validationCallback?.();
        }}
      />
      {offered.length === 0 && <NoDevices />}
    </>
  );
}
