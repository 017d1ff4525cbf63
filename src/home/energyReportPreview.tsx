import { getAllCategoryDevices } from '../data/domain/deviceCategoryHelpers.ts';
import { getNameOf } from '../data/domain/deviceHelpers.ts';
import { getIconForDevice, getLocalisationByDeviceId } from '../data/domain/deviceMetadataHelpers.ts';
import type { CategoryOptions } from '../data/storage/homepage.ts';
import { getDefaultReportForDevice } from '../plugins/deviceReports.ts';
import type { PluginRecord } from '../records/pluginRecord.ts';
import type { Device } from '../records/records.ts';
import { DeviceReportPanel } from '../reports/deviceReportPanel.tsx';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import { ListItemLink } from '../ui/lists/listItems.tsx';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';

export interface EnergyReportPreviewProps {
  category: PluginRecord;
  options?: CategoryOptions;
  /** Those that the category shows. */
  devices: Device[];
  /** The category that the user has chosen. */
  activeKey?: string;
}

/** The report of the meter that the user has chosen for the energy category. */
export function EnergyReportPreview({ category, options, devices, activeKey }: EnergyReportPreviewProps) {
  const { CategoryId, IsEnergyModule, localization, DevicesTitle2 } = category;
  if (!IsEnergyModule || activeKey !== CategoryId || !options?.ReportDeviceId) return null;
  const device = getAllCategoryDevices(CategoryId, devices).find(({ id }) => id === options.ReportDeviceId);
  if (!device) return null;
  const name = getDefaultReportForDevice(device)?.Name;
  return (
    <>
      <SectionHeaderSmall>{metadataLocalise(localization, DevicesTitle2)}</SectionHeaderSmall>
      <ListItemLink
        link={`/deviceReport/${device.id}`}
        title={getNameOf(device)}
        description={name && metadataLocalise(getLocalisationByDeviceId(device.id), name)}
        side={<SvgIcon iconName={getIconForDevice(device)} />}
      />
      <div className="list_item">
        <DeviceReportPanel deviceId={device.id} useUtility inReportsPage themeType="homeTheme" showTooltip />
      </div>
    </>
  );
}
