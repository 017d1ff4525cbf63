/*
 * Wraps the control for days, times and lamps into a step of the wizard. The control writes to the
 * controller's view model and calls redraw after each change, which checks again here whether the
 * user can go on. The page is drawn both before and after the lamps are chosen, and the lamps in
 * the view model tell the two apart.
 */
import { NavigationHistoryCache } from '../../history/navigationHistoryCache.ts';
import { useRedraw, useWizardController, type WizardStartParams } from '../pages/wizardController.ts';
import { WizardFirstStep } from '../pages/wizardFirstStep.tsx';
import { asStepOf } from '../pages/wizardPageGuard.tsx';
import { getVirtualResidentController } from '../templateControllerFactory.ts';
import type { VirtualResidentController } from './virtualResidentController.ts';
import { virtualResidentHelpers } from './virtualResidentHelpers.ts';
import { VirtualResidentTimespanControl } from './virtualResidentTimespanControl.tsx';

/** The first step, and once the lamps are chosen the fourth. */
function VirtualResidentTimespans({ params }: { params: WizardStartParams }) {
  const controller = useWizardController<VirtualResidentController>(getVirtualResidentController, 1, params);
  const { viewModel } = controller;
  // Has to follow useWizardController, which is given step 1. It runs at each render, so the step
  // also moves to 4 when the user comes back with lamps.
  if (viewModel.lights.length > 0) controller.setCurrentStep(4);
  // Also for changes that leave the button as it is: the cross asks once something has changed.
  const redraw = useRedraw();
  // The number of steps is part of the path to the page that follows.
  const next = `/abstractScenarioMetadata/VirtualResident/${controller.getNumberOfSteps()}`;
  return (
    <WizardFirstStep
      controller={controller}
      redirectLink={NavigationHistoryCache.getBackUrl()}
      isNextDisabled={virtualResidentHelpers.isIncomplete(viewModel)}
      onNext={() => NavigationHistoryCache.goTo(next)}
    >
      <VirtualResidentTimespanControl viewModel={viewModel} onDataChangeHandler={redraw} />
    </WizardFirstStep>
  );
}

export const VirtualResidentTimespanStepPage = asStepOf('VirtualResident')(VirtualResidentTimespans);
