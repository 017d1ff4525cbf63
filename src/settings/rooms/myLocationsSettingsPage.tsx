/*
 * Lists the rooms by name with their number of devices, each row leading to the page where that
 * room is edited. The rooms come from the locations store through a hook, so the list follows
 * changes there, and a notice with a way to add a device appears when the store has none.
 */
import { staticConfig } from '../../config/staticConfig.ts';
import { getDevicesForLocation } from '../../data/domain/deviceLocationHelpers.ts';
import { sortLocations } from '../../data/domain/locationHelpers.ts';
import type { Location } from '../../records/records.ts';
import { asSegment } from '../../text/linkHelpers.ts';
import { coreLocalise } from '../../text/localisationHelpers.ts';
import { Link } from '../../ui/link.tsx';
import { ListItemLink } from '../../ui/lists/listItems.tsx';
import { RowList } from '../../ui/lists/rowList.tsx';
import { Header } from '../../ui/pages/header.tsx';
import { NoticePage } from '../../ui/pages/noticePage.tsx';
import { MainContentFrame } from '../../ui/pages/pageElements.tsx';
import { SvgIcon } from '../../ui/svgIcon.tsx';
import { useStore } from '../../ui/useHome.tsx';

function LocationRow({ location }: { location: Location }) {
  // Same call, with the same second argument, as on the edit page, so both count the devices
  // alike.
  const count = getDevicesForLocation(location, true).length;
  return (
    <ListItemLink
      title={`${location.config?.name} (${count})`}
      link={`/editLocation/${asSegment(location.id)}`}
    />
  );
}

/** The rooms of the home. */
export function MyLocationsSettingsPage() {
  // The store keeps the rooms in an object, hence the conversion before sorting. The notice goes
  // by this whole list, while the rows leave out rooms without a name.
  const locations = sortLocations(Object.values(useStore('locations', (state) => state.locations)));
  return (
    <>
      <Header localisedTitle={coreLocalise('SettingsMyLocations')} />
      <MainContentFrame>
        {locations.length === 0 && (
          <NoticePage
            picture={<SvgIcon iconName={staticConfig.generalStatic.System.AddDevice} />}
            title={coreLocalise('NoLocationTag')}
            text={coreLocalise('FirstLocationTag')}
          >
            <Link to="/addDevice" className="button_square positive">
              {coreLocalise('AddNewDeviceTag')}
            </Link>
          </NoticePage>
        )}
        <RowList>
          {locations
            .filter(({ config }) => config?.name)
            .map((location) => (
              <LocationRow key={location.id} location={location} />
            ))}
        </RowList>
      </MainContentFrame>
    </>
  );
}
