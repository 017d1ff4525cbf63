/*
 * Asks for the room of the device that is being added and passes the answer to the device
 * detection actions before it moves on. The same choice handler serves the list on this page and,
 * through SelectionComponentStore, the page that makes a new room. The list is read afresh at each
 * render, and a change of the locations store triggers one.
 */
import { deviceDetectionActions } from '../data/stores/actionSets.ts';
import { getDeviceLocations } from '../devices/roomChoices.ts';
import { NavigationHistoryCache } from '../history/navigationHistoryCache.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { SelectionComponentStore } from '../ui/choices/selectionComponentStore.ts';
import { ListItemInfo } from '../ui/lists/listItems.tsx';
import { Header } from '../ui/pages/header.tsx';
import { MultiplePanelsPage } from '../ui/pages/multiplePanelsPage.tsx';
import { MainContentFrame } from '../ui/pages/pageElements.tsx';
import { StoreConnectedPage } from '../ui/pages/storeConnectedPage.ts';
import { nextInStage, type StageParams } from './inclusionPaths.ts';

const componentName = 'DeviceLocation';
const ownRooms = '1';
const newRooms = '2';

/** Where the new device stands. */
export class DeviceInclusionLocationPage extends StoreConnectedPage<{ params: StageParams }> {
  constructor(props: { params: StageParams }) {
    super(props);
    this.observe('locations', () => this.forceUpdate());
  }

  override componentDidMount(): void {
    super.componentDidMount();
    // Registered under the same name that getDeviceLocations receives. The items are a function,
    // so whoever calls it gets the rooms of that moment and not those of the mount.
    SelectionComponentStore.set(componentName, {
      items: () => getDeviceLocations(componentName),
      selectedItem: ownRooms,
      selectedCallback: this.#choose,
      cancelledCallback: this.#cancel,
      backPageText: coreLocalise('LocateDeviceAtInclusion'),
      newItemHeaderText: coreLocalise('DeviceLocationAtInclusion'),
    });
  }

  /** The page that makes a new room calls this, too, when this page has long gone. */
  #choose = (_parentId: string | undefined, locationId: string, _steps?: number, replace?: boolean) => {
    deviceDetectionActions.locationSelected(locationId);
    // The stage parameters decide the next step; when they yield none, the way goes on to the
    // choice of use.
    const next = nextInStage(this.props.params) ?? '/deviceAssignUse';
    // Callers that leave out the flag, such as a plain choice, get goTo; only a truthy flag takes
    // goInto.
    if (replace) NavigationHistoryCache.goInto(next);
    else NavigationHistoryCache.goTo(next);
  };

  #cancel = () => NavigationHistoryCache.goBack();

  override render() {
    const rooms = getDeviceLocations(componentName);
    // A group of own rooms without children counts as no rooms: it is then filtered out, the group
    // of new rooms is preselected and the text says that no location is set.
    const hasRooms = rooms.some(({ id, children }) => id === ownRooms && children?.length);
    return (
      <>
        <Header localisedTitle={coreLocalise('LocateDeviceAtInclusion')} onClick={this.#cancel} />
        <MainContentFrame>
          <ListItemInfo>
            {coreLocalise(hasRooms ? 'DeviceLocationAtInclusion' : 'InclusionNoLocationSet')}
          </ListItemInfo>
          <MultiplePanelsPage
            items={hasRooms ? rooms : rooms.filter(({ id }) => id !== ownRooms)}
            selectedItem={hasRooms ? ownRooms : newRooms}
            isSortedList
            hideChildItemIcon
            onItemSelected={this.#choose}
          />
        </MainContentFrame>
      </>
    );
  }
}
