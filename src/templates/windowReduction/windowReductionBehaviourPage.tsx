import { useState } from 'react';
import { LabelWithDescription } from '../../ui/lists/labelWithDescription.tsx';
import { asStepOf } from '../pages/wizardPageGuard.tsx';
import { WizardStep } from '../pages/wizardStep.tsx';
import { getWindowReductionController } from '../templateControllerFactory.ts';

/** The third step tells what will happen. */
function WindowReductionBehaviour() {
  const [controller] = useState(() => {
    const made = getWindowReductionController();
    made.setCurrentStep(3);
    return made;
  });
  return (
    <WizardStep controller={controller} className="choose_behaviour">
      <LabelWithDescription
        text="WindowReductionTemperatureSettingsTag"
        description="WindowReductionTemperatureSettingsDescriptionTag"
      />
      <LabelWithDescription
        text="WindowReductionDelayTimeTag"
        description="WindowReductionDelayTimeDescriptionTag"
      />
    </WizardStep>
  );
}

export const WindowReductionBehaviourPage = asStepOf('WindowReduction')(WindowReductionBehaviour);
