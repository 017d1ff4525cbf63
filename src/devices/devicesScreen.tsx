/*
 * Shows the devices in one of two groupings, chosen by tab. The chosen tab is not held here: a
 * click stores its id in the scroll state, and the screen draws again from there, so the choice
 * survives leaving the page. Devices and rooms come from the stores too, and the groups get them
 * as plain lists.
 */
import { isShc } from '../data/domain/shcDeviceHelpers.ts';
import { mayConfigure } from '../data/domain/users.ts';
import { actions } from '../data/stores/actionSets.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { IconLink } from '../ui/iconLink.tsx';
import { MenuButton } from '../ui/pages/menuButton.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { TabControl } from '../ui/pages/tabControl.tsx';
import { useStore } from '../ui/useHome.tsx';
import { DevicesByRoom, DevicesByTypeCategory } from './deviceGroups.tsx';

function DevicesScreenTabs() {
  const devices = Object.values(useStore('devices', (state) => state.devices)).filter((each) => !isShc(each));
  const locations = Object.values(useStore('locations', (state) => state.locations));
  const selectedTab = useStore('scrollState', ({ tab }) => tab);
  const tabs = [
    { id: 'location', title: coreLocalise('Location') },
    { id: 'deviceType', title: coreLocalise('DeviceTypeTitle') },
  ];
  // Without a stored tab, or with an unknown id, findIndex gives -1, which becomes 0: by room. For
  // 'deviceType' it gives 1.
  const selected = Math.max(
    0,
    tabs.findIndex(({ id }) => id === selectedTab),
  );
  return (
    <TabControl tabs={tabs} selectedTab={selected} onChange={({ tab }) => actions.saveScrollPosition(tab.id)}>
      {selected === 0 ? (
        <DevicesByRoom devices={devices} locations={locations} />
      ) : (
        <DevicesByTypeCategory devices={devices} />
      )}
    </TabControl>
  );
}

/** All devices, by room or by use. */
export function DevicesScreen() {
  const legit = useStore('user', mayConfigure);
  // For a user who may not configure this is false, which React draws as nothing.
  const add = legit && <IconLink icon="add" to="/addDevice" />;
  return (
    <div className="sticky-header">
      <PageHeader title={coreLocalise('DevicesTag')} action={add}>
        <MenuButton />
      </PageHeader>
      <MainContentFrame>
        <DevicesScreenTabs />
      </MainContentFrame>
    </div>
  );
}
