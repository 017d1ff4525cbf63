/*
 * Draws the home as one section per room, with a tile for each device in it. Three stores feed the
 * state of the component: the devices, the locations and the flag that the states have arrived. On
 * drawing, roomsWithDevices joins the three into a list of rooms. If that list is empty, the flag
 * decides between a notice that there are no devices and an animation that asks for patience.
 */
import { getLocationName } from '../data/domain/locationHelpers.ts';
import type { Device, Location } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { MenuButton } from '../ui/pages/menuButton.tsx';
import { NoticePage } from '../ui/pages/noticePage.tsx';
import { PageHeader } from '../ui/pages/pageElements.tsx';
import { MainContentPendingAnimation } from '../ui/pages/progress.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { roomsWithDevices } from '../tiles/deviceSummary.ts';
import { DeviceTile } from '../tiles/deviceTile.tsx';
import './homePage.css';

interface HomeState {
  devices: Record<string, Device>;
  locations: Record<string, Location>;
  /** The states arrive after the devices. */
  statesLoaded: boolean;
}

/** The rooms with their devices. */
export class HomePage extends StoreConnectedPage<{}, HomeState> {
  constructor(props: {}) {
    super(props);
    // The comparison goes by identity: a change made inside the same devices record, without a new
    // object, would count as none.
    this.connect(
      'devices',
      ({ devices }) => ({ devices }),
      (next, current) => next.devices !== current.devices,
    );
    this.connect('locations', ({ locations }) => ({ locations }));
    this.connect(
      'application',
      ({ statesLoaded }) => ({ statesLoaded }),
      (next, current) => next.statesLoaded !== current.statesLoaded,
    );
  }

  override render() {
    const { devices, locations, statesLoaded } = this.state;
    // A room may come without a location, hence the fallback for its key below; two such rooms
    // would share that key, while React needs the keys of siblings to differ.
    const rooms = roomsWithDevices(Object.values(devices), Object.values(locations), statesLoaded);
    return (
      <div className="home_page">
        <PageHeader title={coreLocalise('HomeTag')}>
          <MenuButton />
        </PageHeader>
        <div className="home_rooms">
          {rooms.map(({ location, devices: inRoom }) => (
            <section key={location?.id ?? ''} className="home_room">
              <h2>{getLocationName(location)}</h2>
              <div className="home_devices">
                {inRoom.map((device) => (
                  <DeviceTile key={device.id} device={device} />
                ))}
              </div>
            </section>
          ))}
        </div>
        {rooms.length === 0 &&
          (statesLoaded ? (
            <NoticePage
              picture={<SvgIcon iconName="GR_Icons_System_devices" />}
              title={coreLocalise('NoDevicesTag')}
              text={coreLocalise('NoDevicesBody')}
            />
          ) : (
            <MainContentPendingAnimation />
          ))}
      </div>
    );
  }
}
