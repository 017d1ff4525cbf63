import { chunk } from 'es-toolkit';
import { memo, startTransition, useEffect, useState } from 'react';
import { getCategoryItems } from '../categories/categoryDeviceHelpers.ts';
import type { Device } from '../records/records.ts';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import { DeviceListItem } from '../tiles/deviceListItem.tsx';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';
import { EnergyReportPreview, type EnergyReportPreviewProps } from './energyReportPreview.tsx';

type CategoryDeviceListProps = EnergyReportPreviewProps;

/** More than a window has room for. */
const tilesAtOnce = 12;

const isSameList = (one: readonly Device[], other: readonly Device[]): boolean =>
  one.length === other.length && one.every((device, position) => device === other[position]);

/** A change in one tile makes React go through all its neighbours: so few of them. */
const TileGroup = memo(
  function TileGroup({ devices }: { devices: Device[] }) {
    return devices.map((device) => (
      <li key={device.id} id={device.id}>
        <DeviceListItem
          device={device}
          extendedViewTag="False"
          locationHidden={device.type === 'VariableActuator'}
        />
      </li>
    ));
  },
  (before, next) => isSameList(before.devices, next.devices),
);

/** The first tiles come at once; hundreds would keep the finger waiting, so the others follow by and by. */
function Tiles({ title, devices }: { title: string; devices: Device[] }) {
  const [groupCount, setGroupCount] = useState(1);
  const groups = chunk(devices, tilesAtOnce);
  const isWhole = groupCount >= groups.length;
  useEffect(() => {
    if (isWhole) return;
    const timer = setTimeout(() => startTransition(() => setGroupCount(groupCount + 1)));
    return () => clearTimeout(timer);
  }, [groupCount, isWhole]);
  if (!devices.length) return null;
  return (
    <>
      <SectionHeaderSmall>{title}</SectionHeaderSmall>
      <ul role="list" className="category_devices">
        {groups.slice(0, groupCount).map((group, position) => (
          // Tiles move on from group to group when one before them goes.
          <TileGroup key={position} devices={group} />
        ))}
      </ul>
    </>
  );
}

/** The devices of a category, those behind the room climate in a group of their own. */
export const CategoryDeviceList = memo(
  function CategoryDeviceList(props: CategoryDeviceListProps) {
    const { category, devices } = props;
    const { categoryItems, subCategoryItems, cameraItems } = getCategoryItems(category, devices);
    const { localization, DevicesTitle, DevicesTitle2 } = category;
    return (
      <>
        <EnergyReportPreview {...props} />
        <Tiles
          title={metadataLocalise(localization, DevicesTitle)}
          devices={[...categoryItems, ...cameraItems]}
        />
        <Tiles title={metadataLocalise(localization, DevicesTitle2)} devices={subCategoryItems} />
      </>
    );
  },
  (before, next) =>
    before.category === next.category &&
    before.activeKey === next.activeKey &&
    before.options?.ReportDeviceId === next.options?.ReportDeviceId &&
    isSameList(before.devices, next.devices),
);
