/*
 * Renders the third wizard step, which only explains what the rule does to the temperature and
 * when. There is nothing to choose here, so the step sets no condition for going on and leaves the
 * view model as it is.
 */
import { LabelWithDescription } from '../../ui/lists/labelWithDescription.tsx';
import { useWizardController } from '../pages/wizardController.ts';
import { asStepOf } from '../pages/wizardPageGuard.tsx';
import { WizardStep } from '../pages/wizardStep.tsx';
import { getWindowReductionController } from '../templateControllerFactory.ts';

/** The third step tells what will happen. */
function WindowReductionBehaviour() {
  const controller = useWizardController(getWindowReductionController, 3);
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

/**
 * The guard wraps the component under the same template id that the controller and the view model
 * use.
 */
export const WindowReductionBehaviourPage = asStepOf('WindowReduction')(WindowReductionBehaviour);
