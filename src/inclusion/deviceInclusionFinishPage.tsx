/*
 * Ends the adding of a device: it reports success, lists the categories in which the device
 * appears and offers to stop or to add another one. The page remembers which device was selected
 * and follows the devices store, so the list fills as soon as the record is there. Both buttons
 * report the inclusion as finished before they navigate.
 */
import { useState } from 'react';
import { getCategoryIconsAndCategoryNames } from '../categories/categoryDeviceHelpers.ts';
import { deviceDetectionActions } from '../data/stores/actionSets.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Button } from '../ui/button.tsx';
import { NoticePage } from '../ui/pages/noticePage.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { SuccessTick } from '../ui/pages/progress.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { useStore } from '../ui/useHome.tsx';
import { getSelectedDevice } from './selectedDevice.ts';
import './deviceInclusionFinishPage.css';

function finish(): void {
  deviceDetectionActions.deviceInclusionFinished();
  NavigationHistoryCache.goBackTo(NavigationHistoryCache.getBackUrlFrom('/deviceInclusionFinish', '/home'));
}

function addAnother(): void {
  deviceDetectionActions.deviceInclusionFinished();
  NavigationHistoryCache.goTo('/addDevice');
}

/** The end of the way: where the new device is found from now on. */
export function DeviceInclusionFinishPage() {
  // The initialiser runs for the first render only, so a selection that changes later does not
  // switch the page to another device.
  const [deviceId] = useState(() => getSelectedDevice()?.id ?? '');
  // After a pause the device may come later than this page.
  const device = useStore('devices', ({ devices }) => devices[deviceId]);
  // The number of categories also picks the title: none gives the text key ending in 0, one gives
  // 1, and three give Math.min(3, 2) = 2, the form for several.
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
          <Button onClick={finish}>{coreLocalise('done')}</Button>
          <Button look="secondary" onClick={addAnother}>
            {coreLocalise('addMoreDevices')}
          </Button>
        </NoticePage>
      </MainContentFrame>
    </>
  );
}
