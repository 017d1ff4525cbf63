import type { ReactNode } from 'react';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { BackComponent } from '../../ruleEditor/backComponent.tsx';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { FullbleedContainer, MainContentFrame } from '../../ui/pages/pageElements.tsx';
import type { TemplateWizardController } from '../templateWizardController.ts';

interface WizardStepProps {
  controller: TemplateWizardController<any>;
  className?: string;
  isNextDisabled?: boolean;
  children?: ReactNode;
}

export const openNextStep = (controller: TemplateWizardController<any>): void =>
  NavigationHistoryCache.goTo(controller.getNextLink()!);

/** A step in the middle of a wizard, with its way back and its way on. */
export const WizardStep = ({ controller, className, isNextDisabled, children }: WizardStepProps) => (
  <FullbleedContainer
    className={className}
    buttonText={coreLocalise('CustomScenario_Next')}
    buttonDisabled={isNextDisabled}
    onButtonClick={() => openNextStep(controller)}
  >
    <BackComponent
      title={controller.title}
      redirectLink={NavigationHistoryCache.getBackUrl()}
      showProgressBar
      progressBarPercentage={controller.getProgressPercentage()}
    />
    <MainContentFrame>{children}</MainContentFrame>
  </FullbleedContainer>
);
