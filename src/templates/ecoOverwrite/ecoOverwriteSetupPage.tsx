/*
 * Lets the user pick the heating circuit for one room, which is named by the device id in the
 * route. A choice is written to the shared view model at once and leads straight back to the list
 * of rooms, so the page has no button for going on. The list there then shows the room in its new
 * section.
 */
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { BackComponent } from '../../ruleEditor/backComponent.tsx';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { SectionHeaderLarge, SectionHeaderSmall } from '../../ui/lists/sectionHeaders.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { SingleSelectionList } from '../pages/singleSelectionList.tsx';
import { useWizardController } from '../pages/wizardController.ts';
import { asEditPageOf } from '../pages/wizardPageGuard.tsx';
import { getEcoOverwriteController } from '../templateControllerFactory.ts';
import type { EcoOverwriteController } from './ecoOverwriteController.ts';
import { ecoOverwriteHelpers } from './ecoOverwriteHelpers.ts';

/**
 * The first row is 0, labelled as no circuit, which is how a room is taken off its circuit. The
 * others carry their number, and the ids are the same numbers as text, to match the selected item
 * below.
 */
function getCircuitRows() {
  const circuit = coreLocalise('AbstractScenarioEcoOverwriteSetupCircuit');
  return ecoOverwriteHelpers.getHeatingCircuits().map(({ value }) => ({
    id: String(value),
    label: value ? `${circuit} ${value}` : coreLocalise('AbstractScenarioEcoOverwriteSetupNoCircuit'),
    value,
  }));
}

/** The circuit of one room. Also opened from the page that changes a stored scenario. */
function EcoOverwriteSetup({ params: { deviceId } }: { params: { deviceId: string } }) {
  const controller = useWizardController<EcoOverwriteController>(getEcoOverwriteController, 2);
  const { viewModel } = controller;
  const choose = ({ value }: { value: number }): void => {
    // The change has to come before the navigation, since the page that opens next reads the same
    // view model. It is not stored yet: that happens when the scenario is saved.
    viewModel.updateRoomClimateCircuit(deviceId, value);
    // The same page serves two flows, and the way back differs: editing a stored scenario returns
    // to its edit page, creating one returns to the first step.
    const start = viewModel.isInEditMode ? 'editAbstractScenario/EcoOverwrite' : 'ecoOverwriteOverview';
    NavigationHistoryCache.goBackTo(NavigationHistoryCache.getFilteredBackUrl([start]));
  };
  // A device id that is not among the rooms gives an empty heading, and the row for no circuit is
  // the selected one.
  return (
    <>
      <BackComponent
        title={coreLocalise('AbstractScenarioEcoOverwriteSetup')}
        redirectLink={NavigationHistoryCache.getBackUrl()}
        showProgressBar
        progressBarPercentage={controller.getProgressPercentage()}
      />
      <MainContentFrame>
        <SectionHeaderLarge>
          {viewModel.roomClimates.find(({ id }) => id === deviceId)?.label}
        </SectionHeaderLarge>
        <ListItemInfo>{coreLocalise('AbstractScenarioEcoOverwriteSetupSelectCircuit')}</ListItemInfo>
        <SectionHeaderSmall>
          {coreLocalise('AbstractScenarioEcoOverwriteSetupHeatingCircuit')}
        </SectionHeaderSmall>
        <SingleSelectionList
          items={getCircuitRows()}
          selectedItem={{ id: String(viewModel.getSelectedCircuit(deviceId)) }}
          onSelectionChanged={choose}
        />
      </MainContentFrame>
    </>
  );
}

export const EcoOverwriteSetupPage = asEditPageOf('EcoOverwrite')(EcoOverwriteSetup);
