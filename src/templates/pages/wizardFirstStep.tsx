import type { ReactNode } from 'react';
import { WizardCancelHeader } from '../../ruleEditor/wizardCancelHeader.tsx';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { FullbleedContainer, MainContentFrame } from '../../ui/pages/pageElements.tsx';
import type { TemplateWizardController } from '../templateWizardController.ts';

interface WizardFirstStepProps {
  controller: TemplateWizardController<any>;
  /** Where the cross leads. */
  redirectLink: string;
  /** The cross asks before it gives up a choice that only the page has so far. */
  hasChoice?: boolean;
  isNextDisabled?: boolean;
  onNext: () => void;
  children?: ReactNode;
}

/** The step in which a wizard begins: its cross leads out of it. */
export const WizardFirstStep = (props: WizardFirstStepProps) => {
  const { controller, redirectLink, hasChoice, isNextDisabled, onNext, children } = props;
  return (
    <FullbleedContainer
      buttonText={coreLocalise('CustomScenario_Next')}
      buttonDisabled={isNextDisabled}
      onButtonClick={onNext}
    >
      <WizardCancelHeader
        title={controller.title}
        redirectLink={redirectLink}
        showPopUpConfirmation={hasChoice || controller.viewIsDirty()}
        setCancelButtonBottom
        showProgressBar
        progressBarPercentage={controller.getProgressPercentage()}
      />
      <MainContentFrame>{children}</MainContentFrame>
    </FullbleedContainer>
  );
};
