/*
 * Shows one device's report as a preview inside the energy category, with the whole row linking to
 * the full report page. Nothing is drawn unless the category is the energy one, is open, and has a
 * chosen device that can still be found among its devices.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { getAllCategoryDevices } from '../data/domain/deviceCategoryHelpers.ts';
import { getNameOf } from '../data/domain/deviceHelpers.ts';
import { getIconForDevice, getLocalisationByDeviceId } from '../data/domain/deviceMetadataHelpers.ts';
import type { CategoryOptions } from '../data/storage/homepage.ts';
import { getDefaultReportForDevice } from '../plugins/deviceReports.ts';
import type { CategoryRecord } from '../records/categoryRecord.ts';
import type { Device } from '../records/records.ts';
import { DeviceReportPanel } from '../reports/deviceReportPanel.tsx';
import { metadataLocalise } from '../text/localisationHelpers.ts';
import { Link } from '../ui/link.tsx';
import { RowTitle } from '../ui/lists/rowTitle.tsx';
import { SectionHeaderSmall } from '../ui/lists/sectionHeaders.tsx';
import { MainContentWithSides } from '../ui/pages/pageElements.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';

export interface EnergyReportPreviewProps {
  category: CategoryRecord;
  /**
   * Its ReportDeviceId names the chosen meter; without options or without that id there is no
   * preview.
   */
  options?: CategoryOptions;
  /** The devices that the category shows. */
  devices: Device[];
  /** The open category. */
  activeKey?: string;
}

/** The report of the meter that the user has chosen for the energy category. */
export function EnergyReportPreview({ category, options, devices, activeKey }: EnergyReportPreviewProps) {
  const { CategoryId, IsEnergyModule, localization, DevicesTitle2 } = category;
  // These checks come before the search, so closed and ordinary categories don't pay for it.
  if (!IsEnergyModule || activeKey !== CategoryId || !options?.ReportDeviceId) return null;
  // The stored id may outlast its device. find() then gives undefined, and the preview is left out
  // together with its heading.
  const device = getAllCategoryDevices(CategoryId, devices).find(({ id }) => id === options.ReportDeviceId);
  if (!device) return null;
  const name = getDefaultReportForDevice(device)?.Name;
  // The words come from two sources: the heading is looked up in the category's localisation, the
  // report's name in that of the device. A device without a default report, or with an unnamed
  // one, gets no second line.
  return (
    <>
      <SectionHeaderSmall>{metadataLocalise(localization, DevicesTitle2)}</SectionHeaderSmall>
      <Link to={`/deviceReport/${device.id}`} className="list_item_tap">
        <div className="list_item linked device_report">
          <MainContentWithSides
            side={<SvgIcon iconName={getIconForDevice(device)} />}
            action={<SvgIcon iconName={staticConfig.generalStatic.System.Next} />}
          >
            <RowTitle>{getNameOf(device)}</RowTitle>
            {name && <p>{metadataLocalise(getLocalisationByDeviceId(device.id), name)}</p>}
          </MainContentWithSides>
          <DeviceReportPanel
            deviceId={device.id}
            useUtility
            inReportsPage
            themeType="homeTheme"
            showTooltip
          />
        </div>
      </Link>
    </>
  );
}
