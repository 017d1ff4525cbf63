import { getCategoryIconsAndCategoryNames } from '../categories/categoryDeviceHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { deviceDetectionActions } from '../data/stores/actionSets.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';

import { NoticePage } from '../ui/pages/noticePage.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { SuccessTick } from '../ui/pages/progress.tsx';
import { PromiseTrackingPage } from '../ui/pages/promiseTrackingPage.ts';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { getSelectedDevice } from './selectedDevice.ts';
import './deviceInclusionFinishPage.css';

/** The end of the way: where the new device is found from now on. */
export class DeviceInclusionFinishPage extends PromiseTrackingPage {
  readonly #categories = this.#findCategories();

  #findCategories(): ReturnType<typeof getCategoryIconsAndCategoryNames> {
    const device = entityCache.devices.get(getSelectedDevice()?.id ?? '');
    return device ? getCategoryIconsAndCategoryNames(device) : [];
  }

  #finish = () => {
    deviceDetectionActions.deviceInclusionFinished();
    this.goBackTo(NavigationHistoryCache.getBackUrlFrom('/deviceInclusionFinish', '/home'));
  };

  #addAnother = () => {
    deviceDetectionActions.deviceInclusionFinished();
    this.goTo('/addDevice');
  };

  override render() {
    const categories = this.#categories;
    return (
      <>
        <PageHeader title={coreLocalise('DeviceInclusionSuccessfulTag')} />
        <MainContentFrame>
          <NoticePage
            picture={<SuccessTick />}
            title={coreLocalise(`DeviceInclusionFinishForCategory${Math.min(categories.length, 2)}`)}
          >
            {categories.length > 0 && (
              <ul className="new_device_places">
                {categories.map(({ name, icon }) => (
                  <li key={name}>
                    <SvgIcon iconName={icon} />
                    {name}
                  </li>
                ))}
              </ul>
            )}
            <button type="button" className="button_square positive" onClick={this.#finish}>
              {coreLocalise('done')}
            </button>
            <button type="button" className="button_square positive secondary" onClick={this.#addAnother}>
              {coreLocalise('addMoreDevices')}
            </button>
          </NoticePage>
        </MainContentFrame>
      </>
    );
  }
}
