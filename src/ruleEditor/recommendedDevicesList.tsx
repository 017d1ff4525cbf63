/*
 * Looks up a list of device ids and links the known ones to their introductions, below a text and
 * a header.
 */
import { getDevicePluginTempByDeviceUid } from '../data/domain/deviceHelpers.ts';
import { coreLocalise, metadataLocalise } from '../text/localisationHelpers.ts';
import { ListItemInfo, ListItemLink } from '../ui/lists/listItems.tsx';
import { SectionHeaderWithContent } from '../ui/lists/sectionHeaders.tsx';

interface RecommendedDevicesListProps {
  /** Tags. */
  description: string;
  header: string;
  /**
   * The ids serve as keys of the rows, so each should occur once.
   */
  deviceUidList: readonly string[];
}

/** Kinds of devices that the home lacks; each leads to its introduction. */
export function RecommendedDevicesList({ description, header, deviceUidList }: RecommendedDevicesListProps) {
  return (
    <>
      <ListItemInfo>{coreLocalise(description)}</ListItemInfo>
      <SectionHeaderWithContent title={coreLocalise(header)}>
        {deviceUidList.map((uid) => {
          // An id that is not found gives an empty object, so both parts are undefined and the row
          // is left out. The text and the header stay, even if no row remains.
          const { plugin, supportedDevice } = getDevicePluginTempByDeviceUid(uid) ?? {};
          if (!plugin || !supportedDevice) return null;
          return (
            <ListItemLink
              key={uid}
              title={metadataLocalise(plugin.localization, supportedDevice.Description)}
              link={`/deviceIntro/${plugin.id}/${uid}`}
            />
          );
        })}
      </SectionHeaderWithContent>
    </>
  );
}
