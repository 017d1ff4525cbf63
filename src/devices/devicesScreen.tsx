import { isShc } from '../data/domain/shcDeviceHelpers.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { Device, Location } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { IconLink } from '../ui/iconLink.tsx';
import { MenuButton } from '../ui/pages/menuButton.tsx';
import { MainContentFrame, PageHeader } from '../ui/pages/pageElements.tsx';
import { ifChanged, StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { TabControl } from '../ui/pages/tabControl.tsx';
import { DevicesByRoom, DevicesByTypeCategory, type ScrollStates } from './deviceGroups.tsx';
import './devicesScreen.css';

interface State {
  legit: boolean;
  devices: Record<string, Device>;
  locations: Record<string, Location>;
  scrollState: ScrollStates;
  selectedTab?: string;
}

interface DevicesScreenTabsProps {
  devices: Device[];
  locations: Location[];
  scrollState: ScrollStates;
  selectedTab?: string;
}

function DevicesScreenTabs({ devices, locations, scrollState, selectedTab }: DevicesScreenTabsProps) {
  const tabs = [
    { id: 'location', title: coreLocalise('Location') },
    { id: 'deviceType', title: coreLocalise('DeviceTypeTitle') },
  ];
  const selected = Math.max(
    0,
    tabs.findIndex(({ id }) => id === selectedTab),
  );
  return (
    <TabControl tabs={tabs} selectedTab={selected} onChange={({ tab }) => actions.saveScrollPosition(tab.id)}>
      {selected === 0 ? (
        <DevicesByRoom devices={devices} locations={locations} scrollState={scrollState} />
      ) : (
        <DevicesByTypeCategory devices={devices} scrollState={scrollState} />
      )}
    </TabControl>
  );
}

/** All devices, by room or by use. */
export class DevicesScreen extends StoreConnectedPage<object, State> {
  constructor(props: object) {
    super(props);
    this.connect('user', ({ owner, friend }) => ({ legit: owner || friend }));
    this.connect('locations', ({ locations }) => ({ locations }));
    this.connect('devices', ({ devices }) => ({ devices }), ifChanged);
    this.connect(
      'scrollState',
      ({ categoryStatues, tab }) => ({ scrollState: categoryStatues, selectedTab: tab }),
      ifChanged,
    );
  }

  override render() {
    const { legit, devices, locations, scrollState, selectedTab } = this.state;
    const add = legit && <IconLink icon="add" to="/addDevice" />;
    return (
      <div className="sticky-header">
        <PageHeader title={coreLocalise('DevicesTag')} action={add}>
          <MenuButton />
        </PageHeader>
        <MainContentFrame>
          <DevicesScreenTabs
            devices={Object.values(devices).filter((device) => !isShc(device))}
            locations={Object.values(locations)}
            scrollState={scrollState}
            selectedTab={selectedTab}
          />
        </MainContentFrame>
      </div>
    );
  }
}
