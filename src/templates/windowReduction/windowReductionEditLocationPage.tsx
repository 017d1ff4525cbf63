import { getLocationIdForDevice } from '../../data/domain/deviceLocationHelpers.ts';
import { BackComponent } from '../../ruleEditor/backComponent.tsx';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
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
  readonly #choice = this.#controller.getDevicesObject();
  /** The panel keeps its ticks in them. */
  readonly #items = createCheckBoxItems(this.#choice.allDevices, this.#choice.selectedDevices);
  readonly #backLink = this.getFilteredBackUrl([this.#controller.getEditLink().slice(1)]);
  /** Nothing before a change: the scenario may use devices that aren't on offer any more. */
  #chosen?: ScenarioDeviceModel[];

  override componentWillUnmount(): void {
    if (this.#chosen) this.#controller.viewModel.setSelectedLocations(this.#chosen);
    super.componentWillUnmount();
  }

  #wasMoved(deviceId: string): boolean {
    return getLocationIdForDevice(deviceId) !== this.#controller.viewModel.getLocationId();
  }

  override render() {
    const { title, allDevices } = this.#choice;
    return (
      <>
        <BackComponent title={title} redirectLink={this.#backLink} />
        <MainContentFrame>
          <CheckBoxPanel
            headerName={title}
            defaultExpanded
            items={this.#items}
            multipleSelection
            allItemsLabel={coreLocalise('CustomScenario_AllDevices')}
            subnoteSection={(id) =>
              this.#wasMoved(id) && (
                <ErrorBanner text={coreLocalise('WindowReductionDeviceLocationWasChangedTag')} />
              )
            }
            onChange={({ selectedIds }) => {
              this.#chosen = allDevices.filter(({ id }) => selectedIds.includes(id));
            }}
          />
        </MainContentFrame>
      </>
    );
  }
}

export const WindowReductionEditLocationPage = asEditPageOf('WindowReduction')(WindowReductionEditLocation);
