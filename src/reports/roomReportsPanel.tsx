/*
 * Shows one room as a foldable panel with a row for each device that has something recorded. The
 * same test, isReported, decides both whether a room has reports and which rows it gets, so a room
 * that passes hasReports has at least one row. The panel keeps no open state: a toggle goes to the
 * scroll state action under the panel's id, and the parent passes the result back as isOpen.
 */
import { staticConfig } from '../config/staticConfig.ts';
import { getDeviceCapabilityArray } from '../data/domain/capabilityHelpers.ts';
import { isCameraDevice } from '../data/domain/deviceCategoryHelpers.ts';
import { getDevicesForLocation } from '../data/domain/deviceLocationHelpers.ts';
import { getIconForDevice } from '../data/domain/deviceMetadataHelpers.ts';
import { getLocationName } from '../data/domain/locationHelpers.ts';
import { isVariableActuator } from '../data/domain/variableActuators.ts';
import { actions } from '../data/stores/actionSets.ts';
import { getDefaultReportForDevice, isUtilityDevice } from '../plugins/deviceReports.ts';
import { getReportTitle } from '../plugins/reportDefinitions.ts';
import type { Device, Location } from '../records/records.ts';
import { coreLocalise } from '../text/localisationHelpers.ts';
import { Link } from '../ui/link.tsx';
import { GrowingList } from '../ui/lists/growingList.tsx';
import { Panel } from '../ui/lists/panel.tsx';
import { RowTitle } from '../ui/lists/rowTitle.tsx';
import { MainContentWithSides } from '../ui/pages/pageElements.tsx';
import { SvgIcon } from '../ui/svgIcon.tsx';
import { DeviceReportPanel } from './deviceReportPanel.tsx';
import './roomReports.css';

/** Something of it is recorded, and can be shown. */
const isReported = (device: Device): boolean =>
  // States have a list of their own.
  !isVariableActuator(device) &&
  getDeviceCapabilityArray(device.id).some(({ config }) => config?.activityLogActive) &&
  (getDefaultReportForDevice(device) !== undefined || isCameraDevice(device.id) === true);
/**
 * Stops at the first device that qualifies; a room without devices gives false. Called without a
 * room, it asks about the devices that are in none.
 */
export const hasReports = (room?: Location): boolean => getDevicesForLocation(room).some(isReported);

function DeviceReportEntry({ device }: { device: Device }) {
  // Compared with true, as in isReported, so an answer that is not exactly true counts as no
  // camera.
  const isCamera = isCameraDevice(device.id) === true;
  // Can be undefined here: isReported lets a camera through without a default report. Hence the
  // optional access below.
  const report = getDefaultReportForDevice(device);
  // Decides where the panel goes. A list sits inside the link, so a tap on it opens the device's
  // report page. Other reports, and a camera's images even if its default type is a list, stand
  // below the link, where a tap does not navigate.
  const isList = !isCamera && report?.DefaultType === 'list';
  const panel = (
    <DeviceReportPanel
      deviceId={device.id}
      isCamera={isCamera}
      useUtility={isUtilityDevice(device)}
      inReportsPage
    />
  );
  return (
    <div className="room_report">
      <Link to={`/deviceReport/${device.id}`}>
        <MainContentWithSides
          side={<SvgIcon iconName={getIconForDevice(device)} />}
          action={<SvgIcon iconName={staticConfig.generalStatic.System.Next} />}
        >
          <RowTitle>{device.config?.name ?? ''}</RowTitle>
          <small>{isCamera ? coreLocalise('ImageArchiveTag') : getReportTitle(report, device)}</small>
          {isList && panel}
        </MainContentWithSides>
      </Link>
      {!isList && panel}
    </div>
  );
}

interface RoomReportsPanelProps {
  id: string;
  /** Without it, the devices that are in none. */
  room: Location | undefined;
  /**
   * Also decides whether the rows exist at all, not just whether they are visible.
   */
  isOpen: boolean;
}

/** The devices of a room with their latest reports. They are fetched only while it is open. */
export function RoomReportsPanel({ id, room, isOpen }: RoomReportsPanelProps) {
  return (
    <Panel
      className="room_reports"
      header={getLocationName(room)}
      headingLevel={2}
      expanded={isOpen}
      onToggle={(open) => actions.scrollStateChanged(open, id)}
    >
      {isOpen && (
        <GrowingList
          items={getDevicesForLocation(room).filter(isReported)}
          row={(device) => <DeviceReportEntry device={device} />}
        />
      )}
    </Panel>
  );
}
