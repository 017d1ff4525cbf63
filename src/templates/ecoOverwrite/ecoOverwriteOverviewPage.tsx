/*
 * Opens the wizard with the list of rooms and leads on to the info page. The start parameters are
 * handed to the controller here, while the later steps ask for it without them.
 */
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { useWizardController, type WizardStartParams } from '../pages/wizardController.ts';
import { WizardFirstStep } from '../pages/wizardFirstStep.tsx';
import { asFirstStepOf } from '../pages/wizardPageGuard.tsx';
import { getEcoOverwriteController } from '../templateControllerFactory.ts';
import type { EcoOverwriteController } from './ecoOverwriteController.ts';
import { EcoOverwriteEditControl } from './ecoOverwriteEditControl.tsx';

/** The first step: the rooms with their circuits. */
function EcoOverwriteOverview({ params }: { params: WizardStartParams }) {
  const controller = useWizardController<EcoOverwriteController>(getEcoOverwriteController, 1, params);
  const { viewModel } = controller;
  const carousel = `browsingByCategory/${viewModel.categoryId}/${viewModel.position}`;
  // Going on needs at least one room with a circuit other than 0, because toScenario writes rules
  // only for assigned rooms. The way back looks for the category page from which the wizard was
  // entered.
  return (
    <WizardFirstStep
      controller={controller}
      redirectLink={NavigationHistoryCache.getFilteredBackUrl([carousel])}
      isNextDisabled={viewModel.getAssignedRoomClimates().length === 0}
      onNext={() => NavigationHistoryCache.goTo('/ecoOverwriteInfo')}
    >
      <EcoOverwriteEditControl viewModel={viewModel} />
    </WizardFirstStep>
  );
}

export const EcoOverwriteOverviewPage = asFirstStepOf('EcoOverwrite')(EcoOverwriteOverview);
