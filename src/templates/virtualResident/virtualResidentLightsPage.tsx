/*
 * Lets the user tick the lamps the rule will switch. The list of lamps is read again at each
 * render and compared with those in the controller's view model to build the check boxes. A choice
 * goes back as lamp objects into the same view model, and a redraw then brings the boxes and the
 * next button up to date.
 */
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { CheckBoxPanel } from '../../ui/choices/checkBoxPanel.tsx';
import type { CheckBoxItem } from '../../ui/choices/checkBoxPanel.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { createCheckBoxItems } from '../pages/checkBoxItems.ts';
import { NoDevices } from '../pages/templateDevicePickList.tsx';
import { useRedraw, useWizardController } from '../pages/wizardController.ts';
import { asEditPageOf } from '../pages/wizardPageGuard.tsx';
import { WizardStep } from '../pages/wizardStep.tsx';
import { getVirtualResidentController } from '../templateControllerFactory.ts';
import type { VirtualResidentController } from './virtualResidentController.ts';
import { virtualResidentHelpers } from './virtualResidentHelpers.ts';
import type { VirtualResidentLight } from './virtualResidentViewModel.ts';

/** A lamp that the rule cannot switch would never go on, and be gone when the rule is opened again. */
function createLightItems(lights: VirtualResidentLight[], chosen: VirtualResidentLight[]): CheckBoxItem[] {
  const notSupported = coreLocalise('AbstractScenarioVirtualResident_LightNotSupported');
  // The items are matched to the lamps by index, so createCheckBoxItems has to keep their number
  // and order. A lamp without an action is disabled only while unchecked: one that is already
  // chosen must stay usable, or it could not be unticked.
  return createCheckBoxItems(lights, chosen).map((item, index) =>
    lights[index]!.action || item.checked ? item : { ...item, disabled: true, description: notSupported },
  );
}

/** The second step: which lamps. */
function VirtualResidentLights() {
  const controller = useWizardController<VirtualResidentController>(getVirtualResidentController, 2);
  const { viewModel } = controller;
  const redraw = useRedraw();
  const lights = virtualResidentHelpers.getLightDevices();
  // The panel reports ids, while the view model takes lamps. Filtering keeps the order of the
  // list, not of the clicks: with lamps a, b, c and the ids c, a it passes on a, c. An id that is
  // not in the list is dropped.
  const choose = ({ selectedIds }: { selectedIds: string[] }): void => {
    viewModel.addLights(lights.filter(({ id }) => selectedIds.includes(id)));
    // The view model is changed in place, which React does not notice by itself.
    redraw();
  };
  return (
    <WizardStep
      controller={controller}
      title={coreLocalise('AbstractScenarioVirtualResident_AddLightsTag')}
      isNextDisabled={viewModel.lights.length === 0}
      nextLink="/virtualResidentLightsSettings"
    >
      <ListItemInfo>{coreLocalise('AbstractScenarioVirtualResident_LightDescription')}</ListItemInfo>
      <CheckBoxPanel
        items={createLightItems(lights, viewModel.lights)}
        headerName={<strong>{coreLocalise('AbstractScenarioVirtualResident_Light')}</strong>}
        defaultExpanded
        multipleSelection
        isSelectAllHide
        onChange={choose}
      />
      {lights.length === 0 && <NoDevices />}
    </WizardStep>
  );
}

export const VirtualResidentLightsPage = asEditPageOf('VirtualResident')(VirtualResidentLights);
