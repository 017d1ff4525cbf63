import type { ReactNode } from 'react';
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { BackComponent } from '../../ruleEditor/backComponent.tsx';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { FullbleedContainer, MainContentFrame } from '../../ui/pages/pageElements.tsx';
import type { TemplateWizardController } from '../templateWizardController.ts';

interface WizardStepProps {
  controller: TemplateWizardController<any>;
  /** Where a step has one of its own. */
  title?: string;
  nextLink?: string;
  /** Leads on in place of a link. */
  onNext?: () => void;
  className?: string;
  isNextDisabled?: boolean;
  children?: ReactNode;
}

export const openNextStep = (
  controller: TemplateWizardController<any>,
  link = controller.getNextLink()!,
): void => NavigationHistoryCache.goTo(link);

/** A step in the middle of a wizard, with its way back and its way on. */
export const WizardStep = ({ controller, isNextDisabled, children, ...own }: WizardStepProps) => (
  <FullbleedContainer
    className={own.className}
    buttonText={coreLocalise('CustomScenario_Next')}
    buttonDisabled={isNextDisabled}
    onButtonClick={own.onNext ?? (() => openNextStep(controller, own.nextLink))}
  >
    <BackComponent
      title={own.title ?? controller.title}
      redirectLink={NavigationHistoryCache.getBackUrl()}
      showProgressBar
      progressBarPercentage={controller.getProgressPercentage()}
    />
    <MainContentFrame>{children}</MainContentFrame>
  </FullbleedContainer>
);
