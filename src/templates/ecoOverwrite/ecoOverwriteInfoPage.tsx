/*
 * Explains the template in a page of plain text between the choice of circuits and the scenario's
 * name and description.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { useWizardController } from '../pages/wizardController.ts';
import { asStepOf } from '../pages/wizardPageGuard.tsx';
import { WizardStep } from '../pages/wizardStep.tsx';
import { getEcoOverwriteController } from '../templateControllerFactory.ts';

function EcoOverwriteInfo() {
  const controller = useWizardController(getEcoOverwriteController, 3);
  // The next page gets its step number from the controller, which was set up with 4 steps, so the
  // link ends in 4.
  return (
    <WizardStep
      controller={controller}
      title={coreLocalise('AbstractScenarioEcoOverwriteInfoPage')}
      nextLink={`/abstractScenarioMetadata/EcoOverwrite/${controller.getNumberOfSteps()}`}
    >
      <ListItemInfo>{coreLocalise('AbstractScenarioEcoOverwriteInfoPageText')}</ListItemInfo>
    </WizardStep>
  );
}

export const EcoOverwriteInfoPage = asStepOf('EcoOverwrite')(EcoOverwriteInfo);
