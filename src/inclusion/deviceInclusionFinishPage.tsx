import { getCategoryIconsAndCategoryNames } from '../categories/categoryDeviceHelpers.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { deviceDetectionActions } from '../data/stores/actionSets.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { NoticePage } from '../ui/pages/noticePage.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { SuccessTick } from '../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { getSelectedDevice } from './selectedDevice.ts';
import './deviceInclusionFinishPage.css';

/** The end of the way: where the new device is found from now on. */
export class DeviceInclusionFinishPage extends StoreConnectedPage {
  readonly #deviceId = getSelectedDevice()?.id ?? '';

  constructor(props: object) {
    super(props);
    // After a pause the device may come later than this page.
    this.observe('devices', () => this.forceUpdate());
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
    const device = entityCache.devices.get(this.#deviceId);
    const categories = device ? getCategoryIconsAndCategoryNames(device) : [];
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
