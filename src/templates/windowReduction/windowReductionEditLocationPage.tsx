/*
 * Lists the devices of the type chosen in the edit control and writes each change straight into
 * the view model. The controller supplies title, offer and selection on each render, so sensors
 * and heating share this one page. There is no separate confirm step: going back keeps what was
 * ticked.
 */
import { getLocationIdForDevice } from '../../data/domain/deviceLocationHelpers.ts';
import { BackComponent } from '../../ruleEditor/backComponent.tsx';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { CheckBoxPanel } from '../../ui/choices/checkBoxPanel.tsx';
import { ErrorBanner } from '../../ui/pages/errorBanner.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { createCheckBoxItems } from '../pages/checkBoxItems.ts';
import { asEditPageOf } from '../pages/wizardPageGuard.tsx';
import { getWindowReductionController } from '../templateControllerFactory.ts';
import type { WindowReductionController } from './windowReductionController.ts';

/** Chooses other sensors, or other heating devices, for a scenario. */
class WindowReductionEditLocation extends PromiseTrackingPage {
  readonly #controller = getWindowReductionController() as WindowReductionController;
  /**
   * The edit link is passed without its first character.
   */
  readonly #backLink = this.getFilteredBackUrl([this.#controller.getEditLink().slice(1)]);

  /**
   * Compares where the device is now with the room of the rule. Such a device is on offer only
   * because the stored rule has it, and it stays on offer after being unticked.
   */
  #wasMoved(deviceId: string): boolean {
    return getLocationIdForDevice(deviceId) !== this.#controller.viewModel.getLocationId();
  }

  override render() {
    const { title, allDevices, selectedDevices } = this.#controller.getDevicesObject();
    return (
      <>
        <BackComponent title={title} redirectLink={this.#backLink} />
        <MainContentFrame>
          <CheckBoxPanel
            headerName={title}
            defaultExpanded
            items={createCheckBoxItems(allDevices, selectedDevices)}
            multipleSelection
            allItemsLabel={coreLocalise('CustomScenario_AllDevices')}
            subnoteSection={(id) =>
              this.#wasMoved(id) && (
                <ErrorBanner text={coreLocalise('WindowReductionDeviceLocationWasChangedTag')} />
              )
            }
            onChange={({ selectedIds }) => {
              // Picks from the offer, so the order of the devices does not depend on the order of
              // the clicks.
              const chosen = allDevices.filter(({ id }) => selectedIds.includes(id));
              this.#controller.viewModel.setSelectedLocations(chosen);
              // The view model is no React state. Without this call the boxes would go on showing
              // the old selection.
              this.forceUpdate();
            }}
          />
        </MainContentFrame>
      </>
    );
  }
}

export const WindowReductionEditLocationPage = asEditPageOf('WindowReduction')(WindowReductionEditLocation);
