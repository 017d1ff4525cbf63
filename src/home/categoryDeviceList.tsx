/*
 * Shows the energy report preview of a category and below it up to two titled groups of devices,
 * as `getCategoryItems` divides them. The list is memoised with its own comparison, so a parent
 * that draws again with the same devices causes no new drawing here.
 */
import { memo } from 'react';
import { getCategoryItems } from '../categories/categoryDeviceHelpers.ts';
import type { Device } from '../records/records.ts';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import { DeviceListItem } from '../tiles/deviceListItem.tsx';
import { GrowingList } from '../ui/lists/growingList.tsx';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';
import { EnergyReportPreview, type EnergyReportPreviewProps } from './energyReportPreview.tsx';

type CategoryDeviceListProps = EnergyReportPreviewProps;

/**
 * Devices are compared by identity: a new array with the same objects in the same order counts as
 * equal, one replaced object doesn't.
 */
const isSameList = (one: readonly Device[], other: readonly Device[]): boolean =>
  one.length === other.length && one.every((device, position) => device === other[position]);

function Tiles({ title, devices }: { title: string; devices: Device[] }) {
  // An empty group shows no title either.
  if (!devices.length) return null;
  return (
    <>
      <SectionHeaderSmall>{title}</SectionHeaderSmall>
      <GrowingList
        className="category_devices"
        withIds
        items={devices}
        row={(device) => (
          <DeviceListItem
            device={device}
            extendedViewTag="False"
            locationHidden={device.type === 'VariableActuator'}
          />
        )}
      />
    </>
  );
}

/** The devices of a category, those behind the room climate in a group of their own. */
export const CategoryDeviceList = memo(
  function CategoryDeviceList(props: CategoryDeviceListProps) {
    // A prop that newly affects the drawing must also enter the comparison at the end, or its
    // change alone won't show.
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
