/*
 * Turns a list of device UIDs into links to the introductions of those devices, under a
 * description and a header. Each UID is looked up among the plug-ins, unknown ones drop out, and
 * entries with the same title are merged before drawing.
 */
import { uniqBy } from 'es-toolkit';
import type { TextTag } from '../../config/laterTexts.ts';
import { getDevicePluginTempByDeviceUid } from '../../data/domain/deviceHelpers.ts';
import { coreLocalise, metadataLocalise } from '../../text/localisationHelpers.ts';
import { ListItemInfo, ListItemLink } from '../../ui/lists/listItems.tsx';
import { SectionHeaderWithContent } from '../../ui/lists/sectionHeaders.tsx';

interface RecommendedDevicesListProps {
  description: TextTag;
  header: TextTag;
  deviceUidList: readonly string[];
}

interface Recommendation {
  title: string;
  link: string;
}

/**
 * Gives a list of one or none, so that `flatMap` leaves out a UID without a plug-in or a supported
 * device.
 */
function recommend(uid: string): Recommendation[] {
  const { plugin, supportedDevice } = getDevicePluginTempByDeviceUid(uid) ?? {};
  if (!plugin || !supportedDevice) return [];
  const title = metadataLocalise(plugin.localization, supportedDevice.Description);
  return [{ title, link: `/deviceIntro/${plugin.id}/${uid}` }];
}

/** Kinds of devices that the home lacks; each leads to its introduction. */
export function RecommendedDevicesList({ description, header, deviceUidList }: RecommendedDevicesListProps) {
  // One device may have a UID for each generation of units.
  const devices = uniqBy(deviceUidList.flatMap(recommend), ({ title }) => title);
  // Of entries with one title the first stays, so the order of `deviceUidList` decides which UID
  // the link leads to.
  return (
    <>
      <ListItemInfo>{coreLocalise(description)}</ListItemInfo>
      <SectionHeaderWithContent title={coreLocalise(header)}>
        {devices.map((device) => (
          <ListItemLink key={device.link} {...device} />
        ))}
      </SectionHeaderWithContent>
    </>
  );
}
