/*
 * Builds the two pages on which the inside and the outside sensor are chosen. Both come from one
 * factory and differ in step, texts, offer and the member of the view model they write. The choice
 * goes straight into the view model, so it is still there when the user returns to the page.
 */
import { LabelWithDescription } from '../../ui/lists/labelWithDescription.tsx';
import { TemplateDevicePickList } from '../pages/templateDevicePickList.tsx';
import { useRedraw, useWizardController } from '../pages/wizardController.ts';
import { asStepOf } from '../pages/wizardPageGuard.tsx';
import { WizardStep } from '../pages/wizardStep.tsx';
import { getMouldProtectionController } from '../templateControllerFactory.ts';
import type { MouldProtectionController } from './mouldProtectionController.ts';
import type { MouldProtectionDevice } from './mouldProtectionHelpers.ts';

interface SensorStep {
  step: number;
  place: 'Inside' | 'Outside';
  getDevices: (controller: MouldProtectionController) => MouldProtectionDevice[];
}

/** Where the air is measured. The first sensor is chosen from the start, for most homes have one. */
function createSensorPage({ step, place, getDevices }: SensorStep) {
  // `as const` keeps the exact member name as the type. As a plain string it could not index the
  // view model.
  const member = `selected${place}Device` as const;

  function SensorPage() {
    const controller = useWizardController<MouldProtectionController>(getMouldProtectionController, step);
    const { viewModel } = controller;
    const redraw = useRedraw();
    const devices = getDevices(controller);
    // Keeps an earlier choice. With no devices the member stays undefined, which disables Next.
    viewModel[member] ??= devices[0];
    const choose = (device: MouldProtectionDevice): void => {
      // React does not notice a change of the view model, hence the redraw.
      viewModel[member] = device;
      redraw();
    };
    return (
      <WizardStep controller={controller} isNextDisabled={!viewModel[member]}>
        <LabelWithDescription
          text={`MouldReductionSelect${place}HeaderTag`}
          description={`MouldReductionSelect${place}DescriptionTag`}
        />
        <TemplateDevicePickList
          devices={devices}
          selectedDevice={viewModel[member]}
          onSelectionChanged={choose}
        />
      </WizardStep>
    );
  }
  return asStepOf('MouldProtection')(SensorPage);
}

export const MouldProtectionInsidePage = createSensorPage({
  step: 2,
  place: 'Inside',
  getDevices: (controller) => controller.getInsideDevices(),
});

export const MouldProtectionOutsidePage = createSensorPage({
  step: 3,
  place: 'Outside',
  getDevices: (controller) => controller.getOutsideDevices(),
});
