/*
 * Shows devices in panels, grouped by room or by type category. Both exported components build the
 * same kind of groups and pass them to `GroupPanels`, which drops those with nothing to list and
 * decides from the number left whether they start open. `GroupPanel` then draws the tiles of an
 * open group. Where no group is left, `EmptyNotice` takes over, and it waits while the home is
 * still being read.
 */
import { useState } from 'react';
import { getAllTypeCategories } from '../categories/categoryDeviceHelpers.ts';
import { getDevicesForTypeCategory } from '../categories/categoryHelpers.ts';
import { getSortedDevicesList } from '../data/domain/deviceHelpers.ts';
import { filterDevicesForLocation } from '../data/domain/deviceLocationHelpers.ts';
import { getLocationName, getSortedLocationList } from '../data/domain/locationHelpers.ts';
import { mayConfigure } from '../data/domain/users.ts';
import { isVariableActuator } from '../data/domain/variableActuators.ts';
import { entityCache } from '../data/storage/entityCache.ts';
import { actions } from '../data/stores/actionSets.ts';
import type { Device, Location } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { byName } from '../text/nameOrder.ts';
import { DeviceListItem } from '../tiles/deviceListItem.tsx';
import { Link } from '../ui/link.tsx';
import { GrowingList } from '../ui/lists/growingList.tsx';
import { ListItemPendingAnimation } from '../ui/lists/listItems.tsx';
import { Panel } from '../ui/lists/panel.tsx';
import { NoticePage } from '../ui/pages/noticePage.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { useStore, useUnread } from '../ui/useHome.tsx';

interface Group {
  id: string;
  name: string;
  devices: Device[];
}

/** With more groups than these, all start closed. */
const openAtFirst = 3;

/**
 * A device without a plug-in entry is listed; only an entry that asks for it hides the device.
 */
const isListed = ({ id }: Device): boolean =>
  !entityCache.devicePluginByDeviceId.get(id)?.supportedDevice?.HideOnDevicesPage;

const inOrder = (devices: Device[]): Device[] =>
  getSortedDevicesList(devices.filter(isListed)).map(({ device }) => device);

interface GroupPanelProps {
  group: Group;
  defaultExpanded: boolean;
}

/** Few groups stand open at each visit; of many the store knows which are. A closed one draws no tiles. */
function GroupPanel({ group: { id, name, devices }, defaultExpanded }: GroupPanelProps) {
  // Lives as long as the panel is mounted, so a group closed by hand is open again at the next
  // visit.
  const [own, setOwn] = useState(true);
  // A group the store has no entry for counts as closed.
  const isStoredOpen = useStore('scrollState', ({ categoryStatues }) =>
    categoryStatues.some((entry) => entry.categoryId === id && !entry.shouldCategoryCollapsed),
  );
  // `defaultExpanded` picks which of the two memories counts; `toggle` writes to both.
  const isOpen = defaultExpanded ? own : isStoredOpen;
  const toggle = () => {
    setOwn(!own);
    // `isOpen` is still the state before the click, so `true` means that the group is being
    // closed.
    actions.scrollStateChanged(isOpen, id);
  };
  return (
    <Panel header={name} headingLevel={2} className={id} expanded={isOpen} onToggle={toggle}>
      {isOpen && (
        <GrowingList
          items={inOrder(devices)}
          row={(device) => <DeviceListItem device={device} extendedViewTag="False" />}
        />
      )}
    </Panel>
  );
}

/** There is no group. The advice is for those who may follow it. */
function EmptyNotice({ title, advice }: { title: string; advice?: string }) {
  const legit = useStore('user', mayConfigure);
  // Read ahead of the condition below, where `useUnread` stands first: behind the `||` the hook
  // would be skipped in some renders, which React does not allow.
  const isLoading = useStore('restart', ({ checking }) => checking);
  // The phone may know the home as it was before its first device.
  if (useUnread('devices', 'locations') || isLoading) return <ListItemPendingAnimation />;
  // Without the right to configure, both the advice and the link to add a device are left out.
  return (
    <NoticePage picture={<SvgIcon iconName="GR_Icons_System_devices" />} title={title} text={legit && advice}>
      {legit && (
        <Link to="/addDevice" className="button_square positive">
          {coreLocalise('AddNewDeviceTag')}
        </Link>
      )}
    </NoticePage>
  );
}

function GroupPanels({ groups }: { groups: Group[] }) {
  // Only groups with a listed device count towards the limit: of five rooms with two empty, three
  // remain and all start open; with one empty, four remain and all start closed.
  const filled = groups.filter(({ devices }) => devices.some(isListed));
  if (filled.length === 0) return <EmptyNotice title={coreLocalise('NoDeviceInstalled')} />;
  return filled.map((group) => (
    <GroupPanel key={group.id} group={group} defaultExpanded={filled.length <= openAtFirst} />
  ));
}

export function DevicesByRoom({ devices, locations }: { devices: Device[]; locations: Location[] }) {
  // A home without rooms gets its own notice, with advice; rooms that merely have no listed
  // devices lead to the one in `GroupPanels`.
  if (locations.length === 0)
    return <EmptyNotice title={coreLocalise('NoLocationSet')} advice={coreLocalise('FirstLocationTag')} />;
  // A room without a name still gets a header, from the same text as the notice above.
  const groups = getSortedLocationList(locations).map(({ location }) => ({
    id: location.id,
    name: getLocationName(location) || coreLocalise('NoLocationSet'),
    devices: filterDevicesForLocation(devices, location),
  }));
  return <GroupPanels groups={groups} />;
}

export function DevicesByTypeCategory({ devices }: { devices: Device[] }) {
  // States have a list of their own.
  const others = devices.filter((device) => !isVariableActuator(device));
  // Sorted here by the name shown, while the rooms come already sorted from
  // `getSortedLocationList`.
  const groups = getAllTypeCategories()
    .map(({ id, name }) => ({ id, name, devices: getDevicesForTypeCategory(others, id) }))
    .toSorted(byName(({ name }) => name));
  return <GroupPanels groups={groups} />;
}
