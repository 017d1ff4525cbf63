/*
 * Explains the notification that takes the place of a fan and shows its notice, with nothing to
 * choose on the page.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { useWizardController } from '../pages/wizardController.ts';
import { asStepOf } from '../pages/wizardPageGuard.tsx';
import { WizardStep } from '../pages/wizardStep.tsx';
import { getMouldProtectionController } from '../templateControllerFactory.ts';
import { MouldNotice } from './mouldNotice.tsx';

function MouldProtectionNotification() {
  // The sensor pages are steps 2 and 3, so this one follows them. The numbers have to stay in line
  // with each other.
  const controller = useWizardController(getMouldProtectionController, 4);
  return (
    <WizardStep controller={controller}>
      <ListItemInfo>{coreLocalise('MouldReductionSetUpNotificationDescriptionTag')}</ListItemInfo>
      <MouldNotice />
    </WizardStep>
  );
}

export const MouldProtectionNotificationPage = asStepOf('MouldProtection')(MouldProtectionNotification);
