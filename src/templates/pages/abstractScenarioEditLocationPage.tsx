/*
 * Offers the devices that the template's controller lists for the selected place and hands the
 * chosen one to the view model. Then it goes back to the edit page. The choice lives in the shared
 * view model, so nothing is saved here. The controller must bring `getDevicesObject`, which both
 * drawing and choosing call.
 */
import { BackComponent } from '../../ruleEditor/backComponent.tsx';
import type { ScenarioDeviceModel } from '../../rules/model/scenarioModels.ts';
import { LabelWithDescription } from '../../ui/lists/labelWithDescription.tsx';
import { ListItemInfo } from '../../ui/lists/listItems.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { PromiseTrackingPage } from '../../ui/pages/promiseTrackingPage.ts';
import { getController } from '../templateControllerFactory.ts';
import { TemplateDevicePickList } from './templateDevicePickList.tsx';
import { asEditPageOfAny } from './wizardPageGuard.tsx';

interface AbstractScenarioEditLocationPageProps {
  params: { templateId: string };
}

/** Puts another device into a scenario. */
class AbstractScenarioEditLocation extends PromiseTrackingPage<AbstractScenarioEditLocationPageProps> {
  readonly #controller = getController(this.props.params.templateId);
  /**
   * Needs `#controller`, so it must stay below it: fields are set in the order they are written.
   * The slice drops the first character of the link.
   */
  readonly #backLink = this.getFilteredBackUrl([this.#controller.getEditLink().slice(1)]);

  #choose = (device: ScenarioDeviceModel): void => {
    const { location } = this.#controller.getDevicesObject!();
    // The spread keeps the `locationId`, by which a view model such as that of the mould
    // protection knows which device to replace. It must happen before the page is left.
    this.#controller.viewModel.setSelectedLocations({ ...location, device });
    this.goBackTo(this.#backLink);
  };

  override render() {
    const { title, description, location, allDevices } = this.#controller.getDevicesObject!();
    return (
      <>
        <BackComponent title={title} redirectLink={this.#backLink} />
        <MainContentFrame>
          <ListItemInfo>{description}</ListItemInfo>
          <LabelWithDescription text={title} />
          <TemplateDevicePickList
            devices={allDevices}
            selectedDevice={location?.device}
            onSelectionChanged={this.#choose}
          />
        </MainContentFrame>
      </>
    );
  }
}

export const AbstractScenarioEditLocationPage = asEditPageOfAny(AbstractScenarioEditLocation);
